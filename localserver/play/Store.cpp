/*
 * Fills shelves for each player from the lists in store.json and sells from them. Time is cut into
 * periods of equal length, and a shelf carries the number of the period in which it was filled.
 * Shelf compares that number with the present one each time that it is read and fills the shelf
 * anew if they differ, so no timer is needed. Section tells the client the goods; Trade either
 * sells one through Buy or fills a shelf early for gems. The state lies in the player's notes,
 * while the Store itself stays as it was read.
 */
#include "play/Store.h"

#include "base/authored/Authored.h"
#include "battle/cards/CardList.h"
#include "play/Campaign.h"
#include "play/Experience.h"
#include "play/Request.h"
#include "play/Rewards.h"
#include "play/World.h"

#include <algorithm>
#include <utility>

namespace {

// Buy gives the copies one by one, and unlimited stock sets no bound of its own.
constexpr int MostAtOnce = 1000;

// A price is a list of a code and an amount. Any code but these two counts as gold.
const char* MoneyOf(const Json& price) {
    const std::string code = price.At(0).Text();
    return code == "G" ? "gems" : code == "W" ? "goldw" : "gold";
}

// The type is compared as well as the id: packs have no id, so two packs of one type count as the
// same good.
bool LiesIn(const Json& places, const Json& good) {
    return std::ranges::any_of(places.AsItems(), [&](const Json& there) {
        return there["id"].Int() == good["id"].Int() && there["tt"].Text() == good["tt"].Text();
    });
}

Json Replace(const Json& list, std::size_t place, const Json& item) {
    Json replaced = Json::List();
    for (std::size_t i = 0; i < list.Size(); ++i) replaced.Add(i == place ? item : list.At(i));
    return replaced;
}

// A card that teaches nothing never counts here. For one that teaches, a player without heroes
// gets true.
bool TeachesNobody(const CardList& cards, const Profile& player, const Json& good) {
    const CardList::Card* card = cards.Find(int(good["id"].Int()));
    return card && card->Values.Has("teaches") && std::ranges::none_of(player.Heroes, [](const auto& hero) {
               return Experience::CanLearn(hero.second);
           });
}

}  // namespace

Store::Store(const std::filesystem::path& world, const CardList& cards)
    : _cards(cards), _authored(ReadAuthored(world / "store.json")) {
    // At least one hour, since FillingAt divides by the period: 4 hours give 14400 seconds, and 0
    // gives 3600.
    _period = std::max<std::int64_t>(std::as_const(_authored)["stockingHours"].Int(), 1) * 3600;
}

Json Store::Section(Request& request) const {
    Json shelves = Json::Object();
    for (const auto& [name, authored] : _authored["shelves"].AsMembers()) {
        shelves[name] = Json::List();
        for (const Json& entry : Shelf(request, name).AsItems()) {
            Json told = request.Game.Campaign->Rewards(Json::List({entry})).At(0);
            told["a"] = entry["a"];
            told.Remove("n");  // the client expects one copy for each purchase
            shelves[name].Add(std::move(told));
        }
    }
    // Stores the new number and fetches the one told last time. "r" is 1 only if the player was
    // told another number before: 0, then 120 gives 0; 120, then 121 gives 1. A filling paid with
    // gems keeps the number and leaves "r" at 0.
    const std::int64_t filling = FillingAt(request.Now);
    const std::int64_t before = std::exchange(request.Player.Notes.ShelvesTold, filling);
    return {{"cards", shelves},
            {"mtxt", _authored["merchant"]},
            {"rcost", _authored["stockingCost"]},
            {"refresh", _period - request.Now % _period},
            {"filling", filling},
            {"r", int(before != 0 && before != filling)},
            {"iap", Products(request)}};
}

// Whether this is a card for the keep that the player owns already. The shop offers each of them only once.
bool Store::HasForGood(const Profile& player, const Json& good) const {
    const int id = int(good["id"].Int());
    const CardList::Card* card = _cards.Find(id);
    return card && card->Values["main"].Text() == "w" && player.CountOf(id) > 0;
}

// ---- shelves ----------------------------------------------------------------------------------------------

const Json& Store::Shelf(Request& request, const std::string& name) const {
    Goods& goods = request.Player.Notes.Shelves[name];
    if (goods.Filling != FillingAt(request.Now)) Fill(request, name);
    return goods.Places;
}

// Draws without putting back, so that no entry of the list is drawn twice. Goods that are now on
// the shelf only get a turn when the others have run out: with six goods, four places and four
// goods lying there, both new ones are placed and then two of the known four. Too few goods leave
// the shelf shorter.
void Store::Fill(Request& request, const std::string& name) const {
    const Json& authored = _authored["shelves"][name];
    Goods& shelf = request.Player.Notes.Shelves[name];
    Json::Items others, known;  // goods that are not on the shelf, and those that are
    for (const Json& good : authored["from"].AsItems())
        if (!HasForGood(request.Player, good) && !TeachesNobody(_cards, request.Player, good))
            (LiesIn(shelf.Places, good) ? known : others).push_back(good);
    Json places = Json::List();
    for (std::int64_t free = authored["places"].Int(); free > 0; --free) {
        Json::Items& goods = others.empty() ? known : others;
        if (goods.empty()) break;
        const auto chosen = goods.begin() + request.Player.Roll(int(goods.size()));
        places.Add(*chosen);
        goods.erase(chosen);
    }
    // A filling for gems gets the number of the current period too, so it lasts only until the
    // next free one.
    shelf = {.Filling = FillingAt(request.Now), .Places = std::move(places)};
}

Json Store::Trade(Request& request) const {
    if (request.Text("type") == "Buy") return Buy(request);
    const std::string shelf = request.Text("li");
    if (request.Text("type") != "Refresh" || !_authored["stockingCost"].Has(shelf))
        throw Refusal("STORE", "The server does not understand this order.");
    // Checked before the gems are taken. A call that does not name the filling skips this check.
    if (request.Call.Has("filling") && request.Int("filling") != FillingAt(request.Now))
        throw Refusal("STORE", "The Shop has just got new goods for free.");
    request.PayGems(int(_authored["stockingCost"][shelf].Int()));
    Fill(request, shelf);
    return {{"store", Section(request)}};
}

Json Store::Buy(Request& request) const {
    const std::string shelf = request.Text("li");
    // At least 1: a negative number would turn the price into a gain, as -10 * -3 adds 30.
    const int slot = request.Int("slot"), number = std::max(request.Int("number"), 1);
    if (!_authored["shelves"].Has(shelf)) throw Refusal("STORE", "The Shop has no such section.");
    // This may fill the shelf at this moment, so the slot can hold other goods than the client
    // showed. The comparison below finds that out.
    const Json places = Shelf(request, shelf);
    // A negative slot is caught before the cast, which would make a huge index of it.
    Json entry = slot < 0 ? Json() : places.At(std::size_t(slot));
    // Packs have no id: another price shows that the goods have changed.
    if (entry.IsNull() || entry["id"].Int() != request.Int("cardID") ||
        !request.HasSeen(std::as_const(entry)["c"].At(1).Int()))
        throw Refusal("STORE", "The Shop has new goods: this one is gone.");
    // Fill leaves out such goods, and those of the next check, but the player or his heroes may
    // have changed since the shelf was filled.
    if (HasForGood(request.Player, entry)) throw Refusal("STORE", "You already own this.");
    if (TeachesNobody(_cards, request.Player, entry))
        throw Refusal("STORE", "None of your heroes can learn anything more.");
    const std::int64_t stock = entry["a"].Int();
    if (number > MostAtOnce || (stock >= 0 && stock < number)) throw Refusal("STORE", "This is sold out.");
    if (const Json& price = std::as_const(entry)["c"]; !price.IsNull())
        request.Player.AddMoney(MoneyOf(price), -price.At(1).Int() * number);
    // Unlimited stock stays at -1, and an empty one was refused above. With 3 in stock, buying 2
    // leaves 1.
    if (stock > 0) entry["a"] = stock - number;
    request.Player.Notes.Shelves[shelf].Places = Replace(places, std::size_t(slot), entry);

    Json bought{{"li", shelf}, {"slot", slot}};
    entry.Remove("n");  // each purchase brings one copy
    Json cards = Json::List();
    for (int i = 0; i < number; ++i)
        for (const Json& card : Rewards::Give(request, entry).AsItems()) cards.Add(card);
    // Only packs and crates return cards, so the reply for other goods has neither key.
    if (cards.Size() > 0)
        bought.Merge({{"pack", entry["tt"]}, {"cards", request.Game.Campaign->Rewards(cards)}});
    return {{"storeaction", bought}};
}
