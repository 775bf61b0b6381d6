#include "state/store/Buyers.h"

#include "engine/core/Log.h"
#include "engine/data/JsonRange.h"
#include "engine/data/JsonWriter.h"
#include "engine/data/Preferences.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "net/session/VaneNetwork.h"

#include <algorithm>
#include <vector>

namespace {

constexpr const char* Key = "iapBuyers";
constexpr size_t Most = 100;  // of those some were begun and never paid

struct Entry {
    std::string Product{}, Payload{};
    Buyers::Buyer By{};
};

std::vector<Entry> All() {
    std::vector<Entry> all;
    const std::string text = VQPlayerPrefs::GetString(Key);
    if (text.empty()) return all;
    engine::Guard("who has bought what", [&] {
        const engine::Json kept = engine::Json::Parse(text);
        for (const engine::Json& each : kept.Elements())
            all.push_back({each["product"].TextOr(""),
                           each["payload"].TextOr(""),
                           {each["uid"].Int(), each["name"].TextOr("")}});
    });
    return all;
}

void Keep(const std::vector<Entry>& all) {
    engine::JsonWriter text;
    text.BeginArray();
    for (size_t i = all.size() - std::min(all.size(), Most); i < all.size(); ++i)
        text.BeginObject()
            .Member("product", all[i].Product)
            .Member("payload", all[i].Payload)
            .Member("uid", all[i].By.UserID)
            .Member("name", all[i].By.Name)
            .EndObject();
    VQPlayerPrefs::SetString(Key, text.EndArray().Text());
    engine::DevicePreferences().Save();
}

template <class Is>
std::optional<Buyers::Buyer> Find(const Is& isIt) {
    const std::vector<Entry> all = All();
    const auto found = std::ranges::find_if(all, isIt);
    return found == all.end() ? std::nullopt : std::optional(found->By);
}

}  // namespace

bool Buyers::Buyer::IsPlaying() const { return UserID == VaneNetwork::GetUserID(); }

void Buyers::Note(const std::string& product, const std::string& payload) {
    std::vector<Entry> all = All();
    const VaneNetwork* network = VaneNetwork::Instance.Get();
    all.push_back({product, payload, {VaneNetwork::GetUserID(), network ? network->Username : ""}});
    Keep(all);
}

void Buyers::Forget(const std::string& product, const std::string& payload) {
    std::vector<Entry> all = All();
    const auto isIt = [&](const Entry& one) { return one.Product == product && one.Payload == payload; };
    if (std::erase_if(all, isIt) > 0) Keep(all);
}

std::optional<Buyers::Buyer> Buyers::Of(const Purchase& purchase) {
    return Find(
        [&](const Entry& one) { return one.Product == purchase.Product && one.Payload == purchase.Payload; });
}

std::optional<Buyers::Buyer> Buyers::OfProduct(const std::string& product) {
    return Find([&](const Entry& one) { return one.Product == product; });
}
