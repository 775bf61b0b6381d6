#include "war/Keeps.h"

#include "base/Calendar.h"
#include "base/Call.h"
#include "base/authored/Authored.h"
#include "battle/cards/CardList.h"
#include "play/Debts.h"
#include "state/Profile.h"
#include "war/Standing.h"

#include <algorithm>
#include <map>
#include <numeric>
#include <set>
#include <utility>

namespace {

using Calendar::Hour, Calendar::Week;

constexpr const char *Battlefield = "wl", *Landmark = "wm", *Ally = "wa", *Banner = "wb";

const Json& KeepOf(const Profile& player) { return player.Notes.Keep; }

int DeckOf(const Profile& player) { return int(KeepOf(player)["deck"].Int(1)); }

bool IsLed(const Json& deck, const Profile& player) {
    return std::ranges::any_of(deck["heroes"].AsItems(),
                               [&](const Json& hero) { return player.Heroes.contains(int(hero.Int())); });
}

std::vector<int> CardsOf(const Profile& player) {
    std::vector<int> cards{int(KeepOf(player)["level"].Int())};
    for (const Json& card : KeepOf(player)["cards"].AsItems()) cards.push_back(int(card.Int()));
    std::erase(cards, 0);
    return cards;
}

// Equal ones share their time, and each earns.
std::int64_t CopiesOf(int card, const std::vector<int>& cards) { return std::ranges::count(cards, card); }

// A number among the "wa=1;wl=1" of a card.
int ModOf(const CardList::Card* card, std::string_view name) {
    if (!card) return 0;
    const std::string mods = ";" + card->Values["mods"].Text() + ";", key = ";" + std::string(name) + "=";
    const std::size_t at = mods.find(key);
    if (at == std::string::npos) return 0;
    const std::size_t begin = at + key.size();
    return int(Json(mods.substr(begin, mods.find(';', begin) - begin)).Int());
}

// Each card has its "time": the seconds "spent" there until it was taken away last, "since" when it stands
// there now, and the week in which it was "paid". Then the time of the next week is still to come.
bool IsPaid(const Json& time, std::int64_t now) { return time["paid"].Int(-1) == Week.NumberAt(now); }

std::int64_t NextWeek(std::int64_t now) { return now + Week.Left(now); }

std::int64_t TotalOf(const Json& earnings) { return earnings["hours"].Int() * Hour; }

// When it will have stood there long enough.
std::int64_t RipeAt(const Json& time, const Json& earnings) {
    return time["since"].Int() + std::max<std::int64_t>(TotalOf(earnings) - time["spent"].Int(), 0);
}

// Each copy keeps the time that it has spent there, the longest first: that is how they take their places.
// Those that stand there together have the mean of theirs.
void ChangeCopies(Json& time, std::int64_t before, std::int64_t after, std::int64_t now) {
    std::vector<std::int64_t> each;
    for (const Json& spent : std::as_const(time)["each"].AsItems()) each.push_back(spent.Int());
    const auto most = std::size_t(std::max(before, after));
    if (each.empty()) each.assign(most, std::as_const(time)["spent"].Int());  // an older server's
    each.resize(std::max(each.size(), most));
    const std::int64_t since = std::as_const(time)["since"].Int(now);
    for (std::int64_t copy = 0; copy < before; ++copy) each[std::size_t(copy)] += now - since;
    const std::int64_t shown = std::max<std::int64_t>(after, 1);
    time["spent"] = std::accumulate(each.begin(), each.begin() + shown, std::int64_t{0}) / shown;
    time["each"] = Json::ListOf(each);
}

std::int64_t SecondsLeft(const Json& time, const Json& earnings, std::int64_t now) {
    const std::int64_t total = TotalOf(earnings);
    if (!time.Has("since")) return std::max<std::int64_t>(total - time["spent"].Int(), 0);
    return std::clamp<std::int64_t>(RipeAt(time, earnings) - now, 0, total);
}

// What cards have earned that their owner has not taken from them.
struct Earned {
    void Add(const Json& earnings, std::int64_t when, std::int64_t copies) {
        Cards[int(earnings["card"].Int())] += int(earnings["n"].Int(1) * copies);
        Last = std::max(Last, when);
    }
    void Owe(Profile& player) const {
        Json rewards = Json::List();
        for (const auto& [card, number] : Cards) rewards.Add({{"t", "card"}, {"id", card}, {"n", number}});
        Debts::Note(player, Last, "The cards in your keep have earned this.", rewards);
    }

    std::map<int, int> Cards{};
    std::int64_t Last = 0;
};

}  // namespace

Keeps::Keeps(const std::filesystem::path& world, const CardList& cards)
    : _cards(cards),
      _battlefields(ReadAuthored(world / "keeps.json")),
      _earnings(ReadAuthored(world / "war.json")["earnings"]) {}

// ---- what stands there ------------------------------------------------------------------------------------

Json Keeps::CompanyOf(const Profile& player) {
    const auto deck = player.Decks.find(DeckOf(player));
    if (deck != player.Decks.end() && IsLed(deck->second, player)) return deck->second;
    Json company = KeepOf(player)["company"];
    // The player may have parted with some of the deck's cards since.
    const Json cards = std::as_const(company)["cards"];
    for (const auto& [card, copies] : cards.AsMembers())
        company["cards"][card] = std::min<std::int64_t>(copies.Int(), player.CountOf(std::stoi(card)));
    return company;
}

bool Keeps::IsReady(const Profile& player) const {
    return !LevelOf(player).IsNull() && IsLed(CompanyOf(player), player);
}

Json Keeps::LevelOf(const Profile& player) const {
    Json level = _battlefields[KeepOf(player)["level"].Text()];
    if (!level.IsNull()) level["keep"] = Json::ListOf(CardsOf(player));
    return level;
}

std::string Keeps::PictureOf(const Profile& player) const {
    const CardList::Card* card = _cards.Find(int(KeepOf(player)["level"].Int()));
    return card ? card->Values["image"].Text() : "";
}

int Keeps::GoldOf(const Profile& player) const {
    return ModOf(_cards.Find(int(KeepOf(player)["level"].Int())), "wg");
}

std::vector<std::string> Keeps::PlacesOf(int battlefield) const {
    const CardList::Card* card = _cards.Find(battlefield);
    std::vector<std::string> places(std::size_t(ModOf(card, "wl")), Landmark);
    places.insert(places.end(), std::size_t(ModOf(card, "wa")), Ally);
    places.emplace_back(Banner);
    return places;
}

// ---- changes ----------------------------------------------------------------------------------------------

void Keeps::Furnish(Profile& player, int battlefield, std::vector<int> cards, std::int64_t now) const {
    const auto typeOf = [&](int id) {
        const CardList::Card* card = _cards.Find(id);
        return card ? card->Type : std::string();
    };
    if (player.CountOf(battlefield) < 1 || typeOf(battlefield) != Battlefield)
        throw Refusal("WAR", "You do not own this battlefield.");
    const std::vector<std::string> places = PlacesOf(battlefield);
    for (std::size_t place = 0; place < cards.size(); ++place) {
        if (cards[place] == 0) continue;
        if (place >= places.size() || typeOf(cards[place]) != places[place])
            throw Refusal("WAR", "This battlefield has no place for such a card.");
        if (player.CountOf(cards[place]) < std::ranges::count(cards, cards[place]))
            throw Refusal("WAR", "You do not own all cards of this defense.");
    }
    cards.resize(places.size());  // clients send more places than there are
    // Time stands still for whatever is taken away.
    Json& keep = player.Notes.Keep;
    Earned earned;
    const std::vector<int> last = CardsOf(player);
    std::set<int> all(last.begin(), last.end());
    all.insert(cards.begin(), cards.end());
    all.insert(battlefield);
    for (const int card : all) {
        const Json& earnings = EarningsOf(card);
        if (earnings.IsNull()) continue;
        Json& time = keep["times"][std::to_string(card)];
        const std::int64_t before = CopiesOf(card, last);
        const std::int64_t after = card == battlefield ? 1 : CopiesOf(card, cards);
        if (before > 0 && after != before && SecondsLeft(time, earnings, now) == 0) {
            earned.Add(earnings, now, before);
            time = {{"paid", Week.NumberAt(now)}};
        }
        if (!IsPaid(time, now)) ChangeCopies(time, before, after, now);
        time.Remove("since");
    }
    earned.Owe(player);
    keep.Merge({{"level", battlefield}, {"cards", Json::ListOf(cards)}});
    Begin(player, now);
    player.HasNews = player.HasNewKeep = true;
}

bool Keeps::IsGuardedBy(const Profile& player, int deck) { return deck == DeckOf(player); }

void Keeps::Guard(Profile& player, int deck, const Json& next) {
    const auto own = player.Decks.find(deck);
    if (deck == DeckOf(player) && own != player.Decks.end() && IsLed(own->second, player) &&
        !IsLed(next, player))
        player.Notes.Keep["company"] = own->second;
}

void Keeps::SetDeck(Profile& player, int deck) {
    const auto own = player.Decks.find(deck);
    if (own == player.Decks.end() || !IsLed(own->second, player))
        throw Refusal("WAR", "Nobody leads this party. Put a hero into it first.");
    player.Notes.Keep["deck"] = deck;
    player.HasNews = true;
}

// ---- what the cards earn ----------------------------------------------------------------------------------

const Json& Keeps::EarningsOf(int card) const {
    static const std::map<std::string, const char*> Kinds{
        {Battlefield, "level"}, {Landmark, "landmark"}, {Ally, "ally"}, {Banner, "banner"}};
    static const Json None{};
    const CardList::Card* found = _cards.Find(card);
    if (!found || !Kinds.contains(found->Type)) return None;
    return _earnings[Kinds.at(found->Type)]["r" + std::to_string(found->Rarity)];
}

void Keeps::Begin(Profile& player, std::int64_t now) const {
    const std::string before = KeepOf(player)["times"].Print();
    Earned earned;
    const std::vector<int> cards = CardsOf(player);
    for (const int card : std::set(cards.begin(), cards.end())) {
        const Json& earnings = EarningsOf(card);
        if (earnings.IsNull()) continue;
        Json& time = player.Notes.Keep["times"][std::to_string(card)];
        if (!IsPaid(time, now)) time.Remove("paid");
        if (!time.Has("since")) time["since"] = IsPaid(time, now) ? NextWeek(now) : now;
        time["since"] = std::max(time["since"].Int(), now - Calendar::MostWeeks * Week.Length);
        for (std::int64_t ripe = 0; ripe = RipeAt(time, earnings), NextWeek(ripe) <= now;) {
            earned.Add(earnings, ripe, CopiesOf(card, cards));
            time = {{"since", NextWeek(ripe)}};
        }
    }
    earned.Owe(player);
    player.HasNewKeep |= KeepOf(player)["times"].Print() != before;
}

void Keeps::Claim(Profile& player, int card, std::int64_t now) const {
    const Json& earnings = EarningsOf(card);
    const Json& time = KeepOf(player)["times"][std::to_string(card)];
    if (earnings.IsNull() || !time.Has("since") || SecondsLeft(time, earnings, now) > 0) {
        // What the player has seen ripe has just been put aside for him.
        if (player.HasNewKeep)
            throw Refusal("PRICE", "A new week has begun. What this card had earned lies in your rewards.");
        throw Refusal("WAR", "This card has earned nothing yet.");
    }
    player.AddCards(int(earnings["card"].Int()), earnings["n"].Int(1) * CopiesOf(card, CardsOf(player)));
    player.Notes.Keep["times"][std::to_string(card)] = {{"paid", Week.NumberAt(now)},
                                                        {"since", NextWeek(now)}};
    player.HasNews = player.HasNewKeep = true;
}

Json Keeps::Reward(const Json& earnings) const {
    return {{"rwd", _cards.Record(int(earnings["card"].Int()))}, {"n", earnings["n"].Int(1)}};
}

Json Keeps::Section(const Profile& player, std::int64_t now) const {
    const Json& keep = KeepOf(player);
    Json section{{"wDeck", DeckOf(player)}, {"wLvl", keep["level"].Int()}, {"wMods", keep["cards"]}};
    while (section["wMods"].Size() < 3) section["wMods"].Add(0);
    if (!player.HasNewKeep) return section;

    Json kinds = Json::Object(), times = Json::Object();
    for (const auto& [kind, byRarity] : _earnings.AsMembers())
        for (const auto& [rarity, earnings] : byRarity.AsMembers()) {
            kinds[kind][rarity] = Reward(earnings);
            kinds[kind][rarity]["at"] = TotalOf(earnings);
        }
    const std::vector<int> cards = CardsOf(player);
    for (const auto& [card, time] : keep["times"].AsMembers()) {
        const Json& earnings = EarningsOf(std::stoi(card));
        if (earnings.IsNull() || (time.Has("paid") && !IsPaid(time, now))) continue;
        times[card] = Reward(earnings);
        times[card]["n"] = earnings["n"].Int(1) * std::max<std::int64_t>(CopiesOf(std::stoi(card), cards), 1);
        times[card]["ar"] = Json::List({SecondsLeft(time, earnings, now), TotalOf(earnings)});
        if (time.Has("paid")) times[card].Merge({{"cl", 1}, {"again", NextWeek(now) - now}});
    }
    section["wDC"] = {{"t", kinds}, {"cs", times}};
    return section;
}
