package com.pagora.app;

import android.os.Bundle;
import android.webkit.WebResourceRequest;
import android.webkit.WebResourceResponse;
import android.webkit.WebView;
import com.getcapacitor.BridgeActivity;
import com.getcapacitor.BridgeWebViewClient;

public class MainActivity extends BridgeActivity {

    @Override
    public void onCreate(Bundle savedInstanceState) {
        registerPlugin(PhoneAccessPlugin.class);
        super.onCreate(savedInstanceState);
        // Without a web view there is only a notice.
        if (bridge == null) return;
        bridge.setWebViewClient(
            new BridgeWebViewClient(bridge) {
                /** The phone's files lie on the app's own origin: one that is opened as a page must stay inert. */
                @Override
                public WebResourceResponse shouldInterceptRequest(WebView view, WebResourceRequest request) {
                    WebResourceResponse response = super.shouldInterceptRequest(view, request);
                    String path = request.getUrl().getPath();
                    // An encoded slash lets ".." reach this far, and so leave the folder of an installed update.
                    boolean isPhoneFile = path != null && (path.startsWith("/_capacitor_") || path.contains(".."));
                    if (response != null && isPhoneFile) {
                        response.getResponseHeaders().putIfAbsent("Content-Security-Policy", "sandbox");
                    }
                    return response;
                }
            }
        );
    }
}
