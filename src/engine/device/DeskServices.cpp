// The services of a phone, as a desktop computer offers them: no platform account, no videos, a store for
// play money.
#include "engine/core/Completions.h"
#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "engine/data/JsonRange.h"
#include "engine/data/JsonWriter.h"
#include "engine/data/Preferences.h"
#include "engine/device/Purchases.h"
#include "engine/device/Reporting.h"
#include "engine/device/RewardedVideo.h"
#include "engine/device/SignIn.h"
#include "engine/device/SignedPlayer.h"

#include <algorithm>
#include <set>
#include <utility>

namespace engine {
namespace {

constexpr int NoAccount = 1;
constexpr auto NoAccountText = "This device has no platform account";

// Refuses every sign-in, but still answers through Completions::Post, so that a caller waiting for
// its callback gets one.
class DeskSignIn : public SignInService {
  public:
    bool Exists() const override { return false; }
    bool IsAvailable() const override { return false; }
    void MakeAvailable(std::function<void(bool)> done) override {
        Completions::Post([done = std::move(done)] { done(false); });
    }
    void SignIn(const std::string&, std::function<void(const Answer&)> done) override {
        Completions::Post(
            [done = std::move(done)] { done({.ErrorCode = NoAccount, .ErrorText = NoAccountText}); });
    }
    std::string PlayerName() const override { return {}; }
    void SignOut() override {}
};

// Refuses like the sign-in above; a request for proof gets the same refusal, wrapped in a proof
// without further data.
class DeskSignedPlayer : public SignedPlayerService {
  public:
    bool IsSignedIn() const override { return false; }
    std::string PlayerID() const override { return {}; }
    std::string Alias() const override { return {}; }
    void SignIn(std::function<void(const Answer&)> done) override {
        Completions::Post([done = std::move(done)] { done(Refusal()); });
    }
    void Prove(std::function<void(const Proof&)> done) override {
        Completions::Post([done = std::move(done)] { done({.Result = Refusal()}); });
    }

  private:
    static Answer Refusal() { return {.ErrorCode = NoAccount, .ErrorText = NoAccountText}; }
};

// Plays through a purchase without money. Buy records it as unconfirmed in the device's
// preferences and tells the listener; Confirm removes the record. What was not confirmed before
// the program ended is told again after the next Initialise. The list is read from the preferences
// each time, so there is no second copy in memory to keep in step.
class DeskStore : public PurchaseService {
  public:
    void Initialise(std::vector<Product> products) override {
        Add(std::move(products));
        // Later calls only add products; the store reports itself ready once.
        if (std::exchange(_initialised, true)) return;
        Completions::Post([this] {
            // Set before the listener is called, so that IsReady already answers true inside
            // OnStoreReady.
            _ready = true;
            if (_listener) _listener->OnStoreReady(true);
            TellUnconfirmed();
        });
    }
    void TellUnconfirmed() override {
        Completions::Post([this] {
            // Goes through a list of its own, so a listener may call Confirm from OnBought without
            // disturbing the loop.
            for (const Purchase& purchase : Unconfirmed())
                if (_listener) _listener->OnBought(purchase);
        });
    }
    bool IsReady() const override { return _ready; }
    void Add(std::vector<Product> products) override {
        // A set, so a product that is added twice counts once.
        for (const Product& product : products) _products.insert(product.Id);
    }
    Price PriceOf(const std::string& product) const override {
        // An unknown product gets a default price.
        if (!_products.contains(product)) return {};
        return {true, "Free", 0, "PLY"};  // play money
    }
    uint64_t Buy(const std::string& product, const std::string& payload) override {
        // Handles start at 1; purchases that are read back from the preferences carry 0, as they
        // belong to no Buy of this run.
        const uint64_t handle = ++_lastHandle;
        // Captures copies of the product and payload, because the caller's strings may be gone
        // when the task runs.
        Completions::Post([this, handle, product, payload] {
            // Checked when the task runs, so a product added between the call and the task can
            // still be bought.
            if (!_products.contains(product)) {
                if (_listener) _listener->OnBuyFailed({handle, product, payload}, Failure::Unavailable);
                return;
            }
            // Product "gems" with payload "42" gets the receipt "desk:gems:42". Buying the same
            // again gives the same receipt.
            const Purchase purchase{handle, product, payload, "desk:" + product + ":" + payload};
            std::vector<Purchase> open = Unconfirmed();
            open.push_back(purchase);
            // Must come before OnBought: a listener that confirms at once has to find the record,
            // or the purchase would stay stored and be told again.
            Keep(open);
            if (_listener) _listener->OnBought(purchase);
        });
        return handle;
    }
    void Confirm(const Purchase& purchase) override {
        std::vector<Purchase> open = Unconfirmed();
        // Compares receipts, since handles are not stored. Of several equal receipts only the
        // first goes, so each purchase needs its own Confirm. An unknown receipt changes nothing.
        const auto bought = std::find_if(
            open.begin(), open.end(), [&](const Purchase& each) { return each.Receipt == purchase.Receipt; });
        if (bought == open.end()) return;
        open.erase(bought);
        Keep(open);
    }
    // Reports success without telling of any purchase; open ones come through TellUnconfirmed.
    void Restore() override {
        Completions::Post([this] {
            if (_listener) _listener->OnRestored(true);
        });
    }

  private:
    static constexpr const char* Key = "deskPurchases";

    static std::vector<Purchase> Unconfirmed() {
        std::vector<Purchase> open;
        const std::string text = DevicePreferences().GetString(Key);
        // A key that was not stored reads as empty text, which would be no valid JSON.
        if (text.empty()) return open;
        Guard("purchases that were not confirmed", [&] {
            const Json purchases = Json::Parse(text);
            for (const Json& each : purchases.Elements())
                open.push_back(
                    {0, each["product"].TextOr(""), each["payload"].TextOr(""), each["receipt"].TextOr("")});
        });
        return open;
    }
    // Replaces the whole stored list, without the handles, and saves at once so that an open
    // purchase outlasts a sudden end of the program.
    static void Keep(const std::vector<Purchase>& open) {
        JsonWriter writer;
        writer.BeginArray();
        for (const Purchase& each : open)
            writer.BeginObject()
                .Member("product", each.Product)
                .Member("payload", each.Payload)
                .Member("receipt", each.Receipt)
                .EndObject();
        writer.EndArray();
        DevicePreferences().SetString(Key, writer.Text());
        DevicePreferences().Save();
    }

    std::set<std::string> _products{};
    uint64_t _lastHandle = 0;
    bool _initialised = false, _ready = false;
};

// Has no video ready at any time. Show still calls back, with a failure, so that the caller can go
// on.
class DeskVideo : public RewardedVideoService {
  public:
    void Initialise(const std::string&) override {}
    bool IsReady(const std::string&) const override { return false; }
    bool IsShowing() const override { return false; }
    void Show(const std::string&, const std::string&, std::function<void(Outcome)> done) override {
        Completions::Post([done = std::move(done)] { done(Outcome::Failed); });
    }
};

// Takes events and drops them.
class DeskReporting : public ReportingService {
  public:
    void Initialise(const std::string&) override {}
    void Event(const std::string&, const Values&) override {}
};

// A type of its own although it adds nothing: Used keeps one service for each pair of types. With
// DeskReporting for both, attribution and analytics would be one object, and replacing one would
// replace the other.
class DeskAnalytics : public DeskReporting {};

// Tells callers that there is no network, and answers a sign-in with a failure and a text.
class DeskSocial : public SocialNetworkService {
  public:
    bool Exists() const override { return false; }
    void Initialise(const std::string&) override {}
    void Event(const std::string&, const Values&) override {}
    bool IsInitialised() const override { return false; }
    bool IsSignedIn() const override { return false; }
    std::string AccessToken() const override { return {}; }
    void SignIn(std::function<void(bool, const std::string&)> done) override {
        Completions::Post([done = std::move(done)] { done(false, "There is no social network here."); });
    }
    void SignOut() override {}
};

// The service in use: the device's, or one that a test or a script has set.
template <class Service, class OfDevice>
std::unique_ptr<Service>& Used() {
    // Each pair of template arguments has its own static, made at first use. The pointer is
    // returned by reference so that Replace can exchange it.
    static std::unique_ptr<Service> service = std::make_unique<OfDevice>();
    return service;
}
template <class Service, class OfDevice>
void Replace(std::unique_ptr<Service> service) {
    // Null brings back the device's own service. The service before it is destroyed, so a
    // reference from an earlier Instance must not be used after this.
    Used<Service, OfDevice>() = service ? std::move(service) : std::make_unique<OfDevice>();
}

}  // namespace

// Instance and Use must name the same pair of types; with different ones, Use would set a service
// that Instance does not return.
SignInService& SignInService::Instance() { return *Used<SignInService, DeskSignIn>(); }
void SignInService::Use(std::unique_ptr<SignInService> service) {
    Replace<SignInService, DeskSignIn>(std::move(service));
}
SignedPlayerService& SignedPlayerService::Instance() {
    return *Used<SignedPlayerService, DeskSignedPlayer>();
}
void SignedPlayerService::Use(std::unique_ptr<SignedPlayerService> service) {
    Replace<SignedPlayerService, DeskSignedPlayer>(std::move(service));
}
// A new DeskStore knows no products and is not ready until Initialise has been called and its task
// has run.
PurchaseService& PurchaseService::Instance() { return *Used<PurchaseService, DeskStore>(); }
void PurchaseService::Use(std::unique_ptr<PurchaseService> service) {
    Replace<PurchaseService, DeskStore>(std::move(service));
}
RewardedVideoService& RewardedVideoService::Instance() { return *Used<RewardedVideoService, DeskVideo>(); }
void RewardedVideoService::Use(std::unique_ptr<RewardedVideoService> service) {
    Replace<RewardedVideoService, DeskVideo>(std::move(service));
}
ReportingService& Reporting::Attribution() { return *Used<ReportingService, DeskReporting>(); }
SocialNetworkService& Reporting::Social() { return *Used<SocialNetworkService, DeskSocial>(); }
// Differs from Attribution only in the second type, which is what keeps the two services apart.
ReportingService& Reporting::Analytics() { return *Used<ReportingService, DeskAnalytics>(); }
void Reporting::UseAttribution(std::unique_ptr<ReportingService> service) {
    Replace<ReportingService, DeskReporting>(std::move(service));
}
void Reporting::UseSocial(std::unique_ptr<SocialNetworkService> service) {
    Replace<SocialNetworkService, DeskSocial>(std::move(service));
}
void Reporting::UseAnalytics(std::unique_ptr<ReportingService> service) {
    Replace<ReportingService, DeskAnalytics>(std::move(service));
}

}  // namespace engine
