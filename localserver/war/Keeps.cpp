#include "war/Keeps.h"

#include "base/Call.h"
#include "base/Files.h"
#include "play/Profile.h"
#include "war/Standing.h"

#include <algorithm>
#include <map>
#include <utility>

namespace {

using Standing::Week;

constexpr std::int64_t Hour = 3600;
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
// there now, and the week in which it was "paid".
bool IsPaid(const Json& time, std::int64_t now) { return time["paid"].Int(-1) == now / Week; }

std::int64_t SecondsLeft(const Json& time, std::int64_t total, std::int64_t now) {
    return std::max<std::int64_t>(total - time["spent"].Int() - (now - time["since"].Int(now)), 0);
}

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
    // He may have parted with some of its cards since.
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
            throw Refusal("WAR", "You do not own all cards of this defence.");
    }
    cards.resize(places.size());  // clients send more places than there are
    // Time stands still for whatever is taken away.
    Json& keep = player.Notes.Keep;
    for (const int card : CardsOf(player)) {
        Json& time = keep["times"][std::to_string(card)];
        time["spent"] = time["spent"].Int() + now - time["since"].Int(now);
        time.Remove("since");
    }
    keep.Merge({{"level", battlefield}, {"cards", Json::ListOf(cards)}});
    Begin(player, now);
    player.HasNews = player.HasNewKeep = true;
}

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
    for (const int card : CardsOf(player)) {
        const std::string key = std::to_string(card);
        const Json& time = KeepOf(player)["times"][key];
        if (EarningsOf(card).IsNull() || IsPaid(time, now) || (time.Has("since") && !time.Has("paid")))
            continue;
        const std::int64_t spent = time.Has("paid") ? 0 : time["spent"].Int();
        player.Notes.Keep["times"][key] = {{"spent", spent}, {"since", now}};
        player.HasNewKeep = true;
    }
}

void Keeps::Claim(Profile& player, int card, std::int64_t now) const {
    const Json& earnings = EarningsOf(card);
    const Json& time = KeepOf(player)["times"][std::to_string(card)];
    if (earnings.IsNull() || !time.Has("since") || IsPaid(time, now) ||
        SecondsLeft(time, earnings["hours"].Int() * Hour, now) > 0)
        throw Refusal("WAR", "This card has earned nothing yet.");
    player.AddCards(int(earnings["card"].Int()), int(earnings["n"].Int(1)));
    player.Notes.Keep["times"][std::to_string(card)] = {{"paid", now / Week}};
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
            kinds[kind][rarity]["at"] = earnings["hours"].Int() * Hour;
        }
    for (const auto& [card, time] : keep["times"].AsMembers()) {
        const Json& earnings = EarningsOf(std::stoi(card));
        if (earnings.IsNull() || (time.Has("paid") && !IsPaid(time, now))) continue;
        const std::int64_t total = earnings["hours"].Int() * Hour;
        times[card] = Reward(earnings);
        times[card]["ar"] = Json::List({SecondsLeft(time, total, now), total});
        if (time.Has("paid")) times[card]["cl"] = 1;
    }
    section["wDC"] = {{"t", kinds}, {"cs", times}};
    return section;
}
