/*
 * Remembers on the device which player began which purchase, so that a payment can later be
 * matched to its buyer. The list is kept as JSON text under one preference key, and nothing is
 * cached: each call reads it anew, and Note and Forget write it back whole. Entries stand in the
 * order in which they were noted, which both the lookups and the limit on their number depend on.
 */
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
// Only the newest entries are kept, since an entry whose payment never ends is not removed otherwise.
constexpr size_t Most = 100;

struct Entry {
    std::string Product{}, Payload{};
    Buyers::Buyer By{};
};

std::vector<Entry> All() {
    std::vector<Entry> all;
    const std::string text = VQPlayerPrefs::GetString(Key);
    if (text.empty()) return all;
    // The list lives outside the guarded block, so entries read before a failure are still
    // returned.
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
    // Starts behind the oldest surplus entries: 103 entries begin at index 3, 40 at index 0.
    // Taking the minimum first keeps the unsigned subtraction from wrapping.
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

// Orders may have the same payload: the purchase belongs to the player who began to pay last.
std::vector<Entry>::iterator Last(std::vector<Entry>& all, const std::string& product,
                                  const std::string& payload) {
    const auto behind = std::find_if(all.rbegin(), all.rend(), [&](const Entry& one) {
        return one.Product == product && one.Payload == payload;
    });
    // base() points one place behind the element found, so a match at index 2 yields 3 and has to
    // be moved back by one. Callers get a forward iterator that erase accepts, or end() without a
    // match.
    return behind == all.rend() ? all.end() : std::prev(behind.base());
}

}  // namespace

bool Buyers::Buyer::IsPlaying() const { return UserID == VaneNetwork::GetUserID(); }

void Buyers::Note(const std::string& product, const std::string& payload) {
    std::vector<Entry> all = All();
    const VaneNetwork* network = VaneNetwork::Instance.Get();
    // Has to go to the end, since Last treats the hindmost match as the newest.
    all.push_back({product, payload, {VaneNetwork::GetUserID(), network ? network->Username : ""}});
    Keep(all);
}

void Buyers::Forget(const std::string& product, const std::string& payload) {
    std::vector<Entry> all = All();
    const auto last = Last(all, product, payload);
    if (last == all.end()) return;
    // Removes a single entry; earlier ones with the same product and payload stay and are found
    // next.
    all.erase(last);
    Keep(all);
}

std::optional<Buyers::Buyer> Buyers::Of(const Purchase& purchase) {
    std::vector<Entry> all = All();
    const auto last = Last(all, purchase.Product, purchase.Payload);
    return last == all.end() ? std::nullopt : std::optional(last->By);
}

std::optional<Buyers::Buyer> Buyers::OfProduct(const std::string& product) {
    const std::vector<Entry> all = All();
    // Compares no payload and searches from the front, so the oldest entry for the product
    // answers, unlike in Of.
    const auto first = std::ranges::find(all, product, &Entry::Product);
    return first == all.end() ? std::nullopt : std::optional(first->By);
}
