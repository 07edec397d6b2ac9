// Read by Capacitor's command line when the phone projects are made or brought up to date.
const config = {
  appId: 'com.pagora.app',
  appName: 'Pagora',
  webDir: 'dist',
  backgroundColor: '#F5F8FC',
  plugins: {
    // The server is made for apps: it allows no other web page to call it, so calls go through the phone.
    CapacitorHttp: { enabled: true },
    SystemBars: { style: 'LIGHT', initialViewportFitValueHint: 'cover' },
    // The app hides the launch picture itself; the time is for one that never gets so far.
    SplashScreen: { launchShowDuration: 6000, launchFadeOutDuration: 200, backgroundColor: '#F5F8FC' },
    // A new package that does not start is taken back.
    LiveUpdate: { readyTimeout: 15000, autoDeleteBundles: true, autoBlockRolledBackBundles: true },
  },
}

export default config
