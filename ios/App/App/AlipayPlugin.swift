import Capacitor
#if canImport(AlipaySDK)
import AlipaySDK
#else
#warning("Nobody can pay with Alipay: its kit, AlipaySDK, is not in the project")
#endif

/// Pays an order with Alipay's library, and returns the status code of the payment.
@objc(AlipayPlugin)
class AlipayPlugin: CAPPlugin, CAPBridgedPlugin {
    let identifier = "AlipayPlugin"
    let jsName = "Alipay"
    let pluginMethods: [CAPPluginMethod] = [CAPPluginMethod(name: "pay", returnType: CAPPluginReturnPromise)]

    #if canImport(AlipaySDK)
    private var payment: CAPPluginCall?

    override func load() {
        NotificationCenter.default.addObserver(self, selector: #selector(comeBack(_:)), name: .capacitorOpenURL, object: nil)
    }

    @objc func pay(_ call: CAPPluginCall) {
        DispatchQueue.main.async {
            self.payment = call
            AlipaySDK.defaultService().payOrder(call.getString("order", ""), fromScheme: "quendryalipay") { self.end($0) }
        }
    }

    /// Reads the outcome of the payment from the address with which Alipay opens the app again.
    @objc private func comeBack(_ notification: Notification) {
        guard let object = notification.object as? [String: Any], let url = object["url"] as? URL, url.host == "safepay" else { return }
        AlipaySDK.defaultService().processOrder(withPaymentResult: url) { self.end($0) }
    }

    /// Returns the outcome once. The library may report it twice: to `pay` and to `comeBack`.
    private func end(_ result: [AnyHashable: Any]?) {
        payment?.resolve(["status": result?["resultStatus"] as? String ?? ""])
        payment = nil
    }
    #else
    @objc func pay(_ call: CAPPluginCall) {
        call.unavailable()
    }
    #endif
}
