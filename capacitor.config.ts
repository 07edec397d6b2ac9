// Read by Capacitor's command line when the phone projects are made or brought up to date.
const config = {
  appId: 'com.pagora.app',
  appName: 'Pagora',
  webDir: 'dist',
  backgroundColor: '#F5F8FC',
  plugins: {
    // The server sends no CORS headers, so requests go through the phone's own HTTP client.
    CapacitorHttp: { enabled: true },
    SystemBars: { style: 'LIGHT', initialViewportFitValueHint: 'cover' },
    // The app hides the splash screen itself; the duration is the fallback for a start that fails. Fading it out
    // crashes Android 12 and 13 when the starting app is left and resumed.
    SplashScreen: { launchShowDuration: 6000, launchFadeOutDuration: 0, backgroundColor: '#F5F8FC' },
    // An update that does not start is rolled back.
    LiveUpdate: { readyTimeout: 15000, autoDeleteBundles: true, autoBlockRolledBackBundles: true },
  },
}

export default config
