import AuthenticationServices
import AVFoundation
import Capacitor
import CoreLocation
import Photos
import WebKit

class AppViewController: CAPBridgeViewController {
    override func capacitorDidLoad() {
        bridge?.registerPluginInstance(PhoneAccessPlugin())
        guard let handler = (bridge as? CapacitorBridge)?.webViewDelegationHandler else { return }
        handler.contentController.removeScriptMessageHandler(forName: "bridge")
        handler.contentController.add(MainFrameOnly(handler), name: "bridge")
    }
}

/// Capacitor answers every frame; a web page inside the app must not reach the phone.
private class MainFrameOnly: NSObject, WKScriptMessageHandler {
    private weak var handler: WebViewDelegationHandler?

    init(_ handler: WebViewDelegationHandler) {
        self.handler = handler
    }

    func userContentController(_ controller: WKUserContentController, didReceive message: WKScriptMessage) {
        guard message.frameInfo.isMainFrame else { return }
        handler?.userContentController(controller, didReceive: message)
    }
}

/// What iOS allows the app, the ways to change it, and signing in with Apple.
@objc(PhoneAccessPlugin)
class PhoneAccessPlugin: CAPPlugin, CAPBridgedPlugin {
    let identifier = "PhoneAccessPlugin"
    let jsName = "PhoneAccess"
    let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "status", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "locationServicesOn", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "openAppSettings", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "openLocationSettings", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "exitApp", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "signInWithApple", returnType: CAPPluginReturnPromise)
    ]

    private var signIn: CAPPluginCall?

    /// The phone's files lie on the app's own origin: a web page inside the app must not open one as a page.
    override func shouldOverrideLoad(_ navigationAction: WKNavigationAction) -> NSNumber? {
        let inFrame = navigationAction.targetFrame?.isMainFrame == false
        return inFrame && navigationAction.request.url?.scheme == bridge?.config.localURL.scheme ? true : nil
    }

    @objc func status(_ call: CAPPluginCall) {
        func answer(_ status: Int) {
            call.resolve(["status": status])
        }
        switch call.getString("kind") {
        case "location":
            answer(Int(CLLocationManager().authorizationStatus.rawValue))
        case "camera":
            answer(AVCaptureDevice.authorizationStatus(for: .video).rawValue)
        case "photoLibrary":
            answer(PHPhotoLibrary.authorizationStatus(for: .readWrite).rawValue)
        case "photoAdding":
            answer(PHPhotoLibrary.authorizationStatus(for: .addOnly).rawValue)
        default:
            call.reject("Unknown kind of access")
        }
    }

    @objc func locationServicesOn(_ call: CAPPluginCall) {
        call.resolve(["on": CLLocationManager.locationServicesEnabled()])
    }

    @objc func openAppSettings(_ call: CAPPluginCall) {
        DispatchQueue.main.async {
            if let settings = URL(string: UIApplication.openSettingsURLString) {
                UIApplication.shared.open(settings)
            }
            call.resolve()
        }
    }

    /// iOS lets an app open no other page than its own, from which the others are two taps away.
    @objc func openLocationSettings(_ call: CAPPluginCall) {
        openAppSettings(call)
    }

    @objc func exitApp(_ call: CAPPluginCall) {
        exit(0)
    }

    @objc func signInWithApple(_ call: CAPPluginCall) {
        signIn?.reject("cancel")
        signIn = call
        let request = ASAuthorizationAppleIDProvider().createRequest()
        request.requestedScopes = [.email]
        let controller = ASAuthorizationController(authorizationRequests: [request])
        controller.delegate = self
        DispatchQueue.main.async {
            controller.performRequests()
        }
    }
}

extension PhoneAccessPlugin: ASAuthorizationControllerDelegate {
    func authorizationController(
        controller: ASAuthorizationController,
        didCompleteWithAuthorization authorization: ASAuthorization
    ) {
        if let credential = authorization.credential as? ASAuthorizationAppleIDCredential,
           let token = credential.identityToken,
           let identityToken = String(data: token, encoding: .utf8) {
            signIn?.resolve(["user": credential.user, "identityToken": identityToken])
        } else {
            signIn?.reject("No identity token")
        }
        signIn = nil
    }

    func authorizationController(controller: ASAuthorizationController, didCompleteWithError error: Error) {
        signIn?.reject(error.localizedDescription)
        signIn = nil
    }
}
