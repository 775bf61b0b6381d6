#pragma once
#include "engine/net/Http.h"
#include "net/connector/VaneConnector.h"

#include <functional>

// Sends packages as HTTP requests. If the answer to an order with a number is lost or damaged, asks for the
// reply that the server has stored: twice, or for a while longer, see OrderRules. There is a short pause
// before each of these requests, except after a time-out.
class VaneConnectorHTTP : public VaneConnector {
  public:
    std::string ServerLoadDev{}, ServerLoadAlpha{}, ServerLoadBeta{}, ServerLoadLive{};
    using FormValues = std::vector<std::pair<std::string, std::string>>;

    std::string ServerLoadAddress() const;
    void OnCreated() override;
    void DoSend(const PackagePointer& package) override;

    // Calls back if the server answers that a lost order was not carried out, and never will be.
    void AskIfNeverDone(const VanePackage& lost, std::function<void()> never) const;
    // Sends a form to a page of the server, without the rules for packages. Returns false and sends nothing
    // while the server is down.
    bool SimpleSendPost(const std::string& path, FormValues values,
                        std::function<void(engine::HttpReply&)> done = {});
    // Sends a report, even while the server is down. Keeps it out of the HTTP client's log, or a
    // report that fails would report itself for ever.
    void EngineSend(const std::string& path, FormValues values);

  private:
    void Complete(const PackagePointer& package, engine::HttpReply& reply);
    engine::HttpRequest ForStoredReply(const VanePackage& package) const;
    void DoResendAfterTimeout(const PackagePointer& package);
    engine::Routine ResendLater(PackagePointer package, double seconds);
    void SendRequest(const PackagePointer& package, engine::HttpRequest request);
};
