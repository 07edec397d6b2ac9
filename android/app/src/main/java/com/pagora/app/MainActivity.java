package com.pagora.app;

import android.os.Bundle;
import android.webkit.WebResourceRequest;
import android.webkit.WebResourceResponse;
import android.webkit.WebSettings;
import android.webkit.WebView;
import com.getcapacitor.BridgeActivity;
import com.getcapacitor.BridgeWebViewClient;
import java.util.Map;

public class MainActivity extends BridgeActivity {

    @Override
    public void onCreate(Bundle savedInstanceState) {
        registerPlugin(PhoneAccessPlugin.class);
        super.onCreate(savedInstanceState);
        // Without a web view there is only a notice.
        if (bridge == null) return;
        // Every web page inside the app could set cookies for any host through it.
        bridge.getWebView().removeJavascriptInterface("CapacitorCookiesAndroidInterface");
        // The phone's own size of text, but no more than the pages have room for.
        WebSettings settings = bridge.getWebView().getSettings();
        settings.setTextZoom(Math.min(settings.getTextZoom(), 130));
        bridge.setWebViewClient(
            new BridgeWebViewClient(bridge) {
                /** A web page inside the app must run neither the app nor a file of the phone: they share an origin. */
                @Override
                public WebResourceResponse shouldInterceptRequest(WebView view, WebResourceRequest request) {
                    WebResourceResponse response = super.shouldInterceptRequest(view, request);
                    Map<String, String> headers = response == null ? null : response.getResponseHeaders();
                    if (headers != null && (!request.isForMainFrame() || isPhoneFile(request.getUrl().getPath()))) {
                        headers.putIfAbsent("Content-Security-Policy", "sandbox");
                    }
                    return response;
                }

                /** Encoded slashes let ".." or the mark of a file reach this far, and so leave an installed update. */
                private boolean isPhoneFile(String path) {
                    return path != null && (path.contains("/_capacitor_") || path.contains(".."));
                }
            }
        );
    }
}
