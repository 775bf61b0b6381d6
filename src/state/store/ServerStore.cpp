/*
 * Keeps the shop's stock: shelves of cards, and products for real money. A full stock comes in
 * through UpdateFromJSON, either as the answer to RefreshStore or inside a small update that came
 * with another reply. OnFrame asks for new stock when the refresh timer has run out or a planned
 * try is due; `Ready`, `Loading` and `_nextTry` keep these requests from overlapping.
 * `Products_All` owns the products by id together with the gem and misc lists, which point to the
 * same objects. Products go to the Purchaser, whose OnProductsUpdated leads back to
 * RefreshProductInfo, because the comparison of offers needs the platform's prices.
 */
#include "state/store/ServerStore.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/data/Preferences.h"
#include "engine/data/Random.h"
#include "foundation/device/PanelDB.h"
#include "foundation/device/SaveObject.h"
#include "foundation/time/Timer.h"
#include "net/session/VaneNetwork.h"
#include "state/campaign/ServerCampaign.h"
#include "state/upward/GameView.h"
#include "state/upward/Records.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

AUTHORED(ServerStore, Component, IAPInterstitialInterval, IAPInterstitialMinScreensShown,
         PromotionProgressMin, PromotionDurationMins, ServiceMail);

namespace {

constexpr const char* GeneralShelf = "G";
constexpr size_t GeneralShelfSize = 5;
constexpr float FullWait = 3 * 86400;  // full length of `RefreshTimer`, in seconds; nothing reads it
constexpr int FirstProgressForOffers = 4;
constexpr int PromotionCycle = 30;  // minutes

// One record for each user, so that players who share a device don't share what they have seen.
std::string RecordKey() { return "shp" + std::to_string(VaneNetwork::GetUserID()); }

template <class T>
void QueueFaces(const RecordList<T>& cards) {
    GameView::Instance().QueueCardFaces({cards.begin(), cards.end()});
}

// Stable, so cards with equal amounts keep the order in which they came.
RecordList<ServerCard> ByAmount(RecordList<ServerCard> cards) {
    std::ranges::stable_sort(cards, {}, [](const auto& card) { return card->TextNumberValue; });
    return cards;
}

RecordList<ServerIAPProduct> ToList(const RecordTable<ServerIAPProduct>& products) {
    RecordList<ServerIAPProduct> list;
    for (const auto& [id, product] : products) list.push_back(product);
    return list;
}

// Without a campaign the progress is 0, which is too low for GetProductInterstitial to offer
// anything.
int Progress() { return Records::Campaign() ? Records::Campaign()->CampaignProgress : 0; }

}  // namespace

void ServerStore::OnCreated() {
    // The member hides the class of the same name, hence the leading colons. It may stay null, so
    // its users test it.
    Purchaser = Host().Get<::Purchaser>();
    _promoRandom = engine::Random::Int(0, 15);
}
void ServerStore::OnStarted() {
    if (Purchaser) Purchaser->OnProductsUpdated.Add(this, &ServerStore::RefreshProductInfo);
}

// ---- what the player has seen -----------------------------------------------------------------------------

void ServerStore::Initialize() {
    // Stands if there is no saved record: the stock then counts as viewed from now on.
    LastViewed = engine::Clock::UtcNow();
    if (const std::optional<SaveObject> record = SaveObject::Load(RecordKey())) {
        LastNewInventory = record->GetDateTime("inv").Ticks;
        LastViewed = record->GetDateTime("view").Ticks;
    }
}
void ServerStore::Save() const {
    SaveObject record(RecordKey());
    record.SetDateTime("inv", {LastNewInventory, DateTime::Kind::Utc});
    record.SetDateTime("view", {LastViewed, DateTime::Kind::Utc});
    record.Save();
    engine::DevicePreferences().Save();
}
void ServerStore::MarkAsViewed() {
    LastViewed = engine::Clock::UtcNow();
    Save();
    StoreViewed.Raise();
}

// ---- shelves ----------------------------------------------------------------------------------------------

void ServerStore::UpdateFromJSON(const engine::Json& section, const JSONOptions&) {
    if (section.Has("iap"))
        engine::Guard("the products of the store", [&] { UpdateIAPFromJSON(section["iap"]); });
    LastUpdated = engine::Clock::UtcNow();
    // The shelves are replaced as a whole, so one that the section leaves out is gone. The
    // products, by contrast, stay as they are when "iap" is missing.
    StoreCards.Clear();
    for (const auto& [shelf, entries] : section["cards"].Members()) ReadShelf(std::string(shelf), entries);
    UnlockText = section["mtxt"].TextOr("");
    RefreshCostGeneral = section["rcost"]["G"].Int();
    RefreshCostWar = section["rcost"]["W"].Int();
    Filling = section["filling"].Int();
    // Without a time left the timer keeps its old end, and StoreInfoReceived then puts off the
    // next request.
    if (const float left = section["refresh"].Float(); left > 0) RefreshTimer->StartTimer(FullWait, left);
    // This stock may have come with another reply while a request was running or planned. It
    // serves as well as the requested one, so both states end here.
    Ready = true;
    Loading = false;
    _nextTry.Drop();
    if (section["r"].Int() == 1) {
        LastNewInventory = LastUpdated;
        Save();
    }
    StoreUpdated.Raise();
}

void ServerStore::ReadShelf(const std::string& shelf, const engine::Json& entries) {
    RecordList<ServerCard> cards = ServerCard::CreateCardsFromRewards(entries);
    int32_t place = 0;
    for (const auto& card : cards) {
        // The number is the place in the server's list, and a null card takes a place too: card,
        // null, card get 0, none and 2.
        if (card) card->UniqueID = place;
        ++place;
    }
    // Fills the general shelf up to five with text cards, so three cards from the server get two
    // more. A longer shelf isn't cut. The added cards come after the numbering and get no place
    // from it.
    if (shelf == GeneralShelf)
        while (cards.size() < GeneralShelfSize)
            cards.push_back(std::make_shared<ServerCard>(ServerCard::CardType::Text));
    // Must come before the next line, which moves the cards away.
    QueueFaces(cards);
    StoreCards.Set(shelf, std::move(cards));
}

void ServerStore::SmallUpdateFromJSON(const engine::Json& update) {
    // The full stock goes first, since it clears the table of products; the changes under "iap"
    // would be lost if they came before it.
    if (update.Has("full")) UpdateFromJSON(update["full"]);
    if (update.Has("iap")) SmallUpdateIAPFromJSON(update["iap"]);
    StoreUpdated.Raise();
}

// A planned try takes precedence over the timer, so after a failure the pause is kept even though
// the timer has long run out.
void ServerStore::OnFrame() {
    const double now = engine::Clock::UnscaledTime();
    const bool due =
        _nextTry.IsPlanned() ? _nextTry.IsDue() : Ready && now > static_cast<double>(RefreshTimer->EndTime);
    if (due && !Loading) RefreshStore();
}

// Returns false if a request is already running or there is nothing to send it with; the state is
// then unchanged.
bool ServerStore::RefreshStore() {
    if (Loading || !VaneNetwork::Instance || !Records::Instance) return false;
    engine::LogInfo("STORE - REQUESTING NEW INVENTORY");
    Ready = false;
    Loading = true;
    _nextTry.Drop();
    StoreUpdating.Raise();
    const PackagePointer package = VanePackage::Make("play", OrderKind::Refresh);
    package->AddValue("a", "storeupdate");
    package->CallbackSuccess = [self = engine::Ref(*this)](VanePackage& reply) {
        if (self) self->StoreInfoReceived(reply);
    };
    package->CallbackError = [self = engine::Ref(*this)](VanePackage&) {
        if (self) self->Failed();
    };
    // Goes through the queue of the purchases: the new stock reflects all purchases that were made before
    // this request, and none that are made after it.
    Records::Instance->Send(package);
    return true;
}

void ServerStore::StoreInfoReceived(const VanePackage& reply) {
    if (!reply.Error && reply.ResponseJSON.Has("store")) UpdateFromJSON(reply.ResponseJSON["store"]);
    // If the stock has come without a new refresh time, OnFrame would ask for it again at once.
    const bool stillDue = engine::Clock::UnscaledTime() > static_cast<double>(RefreshTimer->EndTime);
    // UpdateFromJSON clears `Loading`. If it is still set, the reply was an error or brought no
    // stock, and counts as a failure.
    if (Loading)
        Failed();
    else if (stillDue)
        _nextTry.Wait();
}

void ServerStore::Failed() {
    Loading = false;
    if (Ready) return;  // the new stock has come with another reply
    _nextTry.Fail(*this);
    StoreUpdated.Raise();
}

// ---- products ---------------------------------------------------------------------------------------------

void ServerStore::UpdateIAPFromJSON(const engine::Json& products) {
    Products_All.Clear();
    // -1 means that there is no such product. AddSpecial sets the ids again if the server sends
    // the products.
    _premiumAccountID = _starterPackID = -1;
    // A list of owned products replaces the former one; if none is sent, the former one stays.
    if (const engine::Json owned = products["OWN"]["a"]) {
        _ownedProducts.clear();
        for (const engine::Json& id : owned.Elements()) _ownedProducts.insert(id.TextOr(""));
    }
    Products_Gems = JSONSerializable::UpdateFromJSON(Products_All, products["GMS"]);
    std::ranges::stable_sort(Products_Gems, {}, [](const auto& product) { return product->TextNumberValue; });
    Products_Misc = JSONSerializable::UpdateFromJSON(Products_All, products["MSC"]);
    // The special products are appended to `Products_Misc`, so they must follow the assignment
    // above, which would throw them away.
    AddSpecial(products["PRM"], _premiumAccountID);
    AddSpecial(products["STP"], _starterPackID);
    if (const auto starter = Product_StarterPack())
        PanelDB::AddLine("iap", fmt::format("Load Starter Pack canBuy={}", int(starter->CanBuy)));
    if (!Purchaser) return;
    // A fault in the platform's store is logged and goes no further, so the rest of the stock is
    // still taken in.
    try {
        Purchaser->InitializePurchasing(ToList(Products_All));
    } catch (const std::exception& fault) {
        engine::LogException(engine::Fault(std::string("ERROR INITIALIZING IAP:\n") + fault.what()));
    }
    QueueFaces(Products_Gems);
    QueueFaces(Products_Misc);
}

void ServerStore::AddSpecial(const engine::Json& node, int32_t& id) {
    if (!node) return;
    const auto product = std::make_shared<ServerIAPProduct>(node);
    id = product->ProductID;
    Products_All.Set(id, product);
    Products_Misc.push_back(product);
}

// The order matters: new products come first, so that "showAfterWin" can name one of them, and
// removal comes last, so an id under both "new" and "rm" ends up removed.
void ServerStore::SmallUpdateIAPFromJSON(const engine::Json& products) {
    if (products.Has("new")) {
        const auto updated = JSONSerializable::UpdateFromJSONKeys(Products_All, products["new"]);
        // An update may name a product that is listed already; the search keeps it from appearing
        // twice.
        for (const auto& product : updated)
            if (product->TypeIAP != "gems" &&
                std::ranges::find(Products_Misc, product) == Products_Misc.end())
                Products_Misc.push_back(product);
        if (Purchaser && !updated.empty()) Purchaser->AddProducts(updated);
        QueueFaces(updated);
    }
    // An unknown id leaves the former choice. The pointer is shared, so a product chosen here
    // lives on even if the loop below removes it from the table.
    if (const auto shown = Products_All.Get(products["showAfterWin"].Int())) _productShowAfterWin = shown;
    for (const engine::Json& id : products["rm"].Elements()) {
        const auto removed = Products_All.Get(id.Int());
        if (!removed) continue;
        std::erase(Products_Misc, removed);
        Products_All.Remove(id.Int());
    }
    // After the removals, since the worst offer, against which the others are measured, may have
    // been among them.
    if (products.Has("new") || products.Has("rm")) RefreshProductInfo();
}

// Finds the offer with the highest price per gem and tells how many per cent more gems each other
// one gives for the same money. With 500 gems for 5 and 1200 for 10, the worst price is 0.01 a
// gem; 0.01 * 1200 * 100 / 10 - 100 gives 20 for the second.
void ServerStore::RefreshProductInfo() {
    const ServerIAPProduct* worst = nullptr;
    for (const auto& [id, product] : Products_All) {
        // Replaces the server's own "xtr" value as well. Products without gems or without a known
        // price stay at 0.
        product->Extra = 0;
        product->GemRatio = 0;
        const double price = product->PriceDecimal();
        if (price < 0) continue;
        if (product->GemsTotal > 0 && price > 0) {
            product->GemRatio = static_cast<float>(price) / static_cast<float>(product->GemsTotal);
            if (!worst || product->GemRatio > worst->GemRatio) worst = product.get();
        }
    }
    for (const auto& [id, product] : Products_All) {
        // A ratio above 0 proves that `worst` was set and that the price isn't 0, so the lines
        // below can rely on both.
        if (product->GemRatio <= 0 || product.get() == worst) continue;
        const float extra = worst->GemRatio * static_cast<float>(product->GemsTotal) * 100 /
                                static_cast<float>(product->PriceDecimal()) -
                            100;
        product->Extra = static_cast<int32_t>(std::nearbyint(extra));
    }
}

RecordList<ServerCard> ServerStore::GetGemProductsAsCards() const {
    return ByAmount(ServerIAPProduct::ListToCards(Products_Gems));
}
RecordList<ServerCard> ServerStore::GetMiscProductsAsCards() const {
    return ByAmount(ServerIAPProduct::ListToCards(Products_Misc));
}

// ---- offers -----------------------------------------------------------------------------------------------

std::shared_ptr<Timer> ServerStore::LowestTimer() const {
    std::shared_ptr<Timer> next;
    for (const auto& [id, product] : Products_All) {
        const auto& timer = product->ExpireTimer;
        if (timer && timer->IsRunning() && product->CanBuy && product->PriceDecimal() >= 0 &&
            (!next || timer->EndDateTime < next->EndDateTime))
            next = timer;
    }
    return next;
}

// The flag belongs to one user and one product: user 7 and product 12 have "hideIAP_7_12".
bool ServerStore::IsHidden(const ServerIAPProduct& product) const {
    return engine::DevicePreferences().GetInt(
               fmt::format("hideIAP_{}_{}", VaneNetwork::GetUserID(), product.ProductID)) == 1;
}

std::shared_ptr<ServerIAPProduct> ServerStore::GetProductInterstitial(const std::string& location) {
    const auto note = [&](const std::string& why) {
        PanelDB::AddLine("IAP", "INTERSTITIAL " + location + why);
    };
    note("");
    const double now = engine::Clock::UnscaledTime();
    // With an interval of 300, a last offer at 1000 and the time at 1100, 200 seconds are left. A
    // last time of 0 means that nothing was shown yet, so there is no wait.
    const double left = _lastProductInterstitial + static_cast<double>(IAPInterstitialInterval) - now;
    // The tests run in this order, and a request is counted only when it gets as far as the last
    // one. With a minimum of 3, three such requests fail and the fourth looks for a product.
    // Finding one doesn't reset the count.
    if (Progress() < FirstProgressForOffers)
        note(" FAIL: Low progress");
    else if (Products_All.empty())
        note(" FAIL: No products");
    else if (_lastProductInterstitial > 0 && left > 0)
        note(fmt::format(" FAIL: Too short time {}", left));
    else if (_productInterstitialRequests < IAPInterstitialMinScreensShown)
        note(fmt::format(" FAIL: Too few requests {} < {}", _productInterstitialRequests++,
                         IAPInterstitialMinScreensShown));
    else
        for (const auto& [id, product] : Products_All) {
            // Only products with a timer are offered here, and the first fitting one in the
            // table's order wins.
            if (!product->ExpireTimer || product->IsOver() || !product->CanBuy || IsHidden(*product))
                continue;
            _lastProductInterstitial = now;
            return product;
        }
    return nullptr;
}

// Starts a full interval and the count of requests anew, as if an offer had just been shown.
void ServerStore::ResetProductInterstitial() {
    _lastProductInterstitial = engine::Clock::UnscaledTime();
    _productInterstitialRequests = 0;
}

std::shared_ptr<ServerIAPProduct> ServerStore::GetFrontPromotionProduct() const {
    auto starter = Product_StarterPack();
    const engine::Clock::Ticks minutes = engine::Clock::UtcNow() / (60 * engine::Clock::TicksPerSecond) % 60;
    // The offset shifts the cycle for this component. At 25 minutes past the hour with an offset
    // of 10, (25 + 10) % 30 is 5. With a duration of 10 the promotion shows while this value is 0
    // to 10, the last minute included.
    const int64_t minute = (minutes + _promoRandom) % PromotionCycle;
    // Implies that there is a starter pack, so the product returned below isn't null.
    const bool canBuy = starter && starter->CanBuy;
    const auto note = [](const std::string& line) { PanelDB::AddLine("iap", "PROMO: " + line); };
    note(fmt::format("GetFrontPromotionProduct startpack canBuy={}", int(canBuy)));
    if (!::Purchaser::IsInitialized())
        note("FAIL - purchaser not initialized");
    else if (Progress() < PromotionProgressMin)
        note(fmt::format("FAIL - progress {}", Progress()));
    else if (PromotionDurationMins < static_cast<float>(minute))
        note(fmt::format("FAIL - time {} {}", _promoRandom, minute));
    else if (!canBuy)
        note("FAIL - no product");
    else {
        note("OK - starter pack");
        return starter;
    }
    return nullptr;
}
