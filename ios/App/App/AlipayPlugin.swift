import Capacitor
#if canImport(AlipaySDK)
import AlipaySDK
#else
#warning("Nobody can pay with Alipay: its kit, AlipaySDK, is not in the project")
#endif

/// Hands an order to Alipay's kit, and gives the code with which it answers.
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

    /// The address by which Alipay opens the app again tells the kit how the payment has ended.
    @objc private func comeBack(_ notification: Notification) {
        guard let object = notification.object as? [String: Any], let url = object["url"] as? URL, url.host == "safepay" else { return }
        AlipaySDK.defaultService().processOrder(withPaymentResult: url) { self.end($0) }
    }

    /// The kit may tell both of its callers.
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
