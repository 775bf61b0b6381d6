/*
 * Manages the keep that a player defends in the war: its battlefield, cards and deck, and what the
 * cards earn each week. A card's `CardTime` is a clock that runs from `Since`, and `Spent` holds
 * the time gathered before. `Furnish` stops the clocks and calls `Begin` to start those of the new
 * cards, `Claim` pays a ripe card, and `Begin` turns earnings left from ended weeks into debts.
 * `Section` shows the result, with the earnings only while `HasNewKeep` is set, so changes to the
 * times have to set this flag.
 */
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

int DeckOf(const Profile& player) { return player.Notes.Keep.Deck; }

bool IsLed(const PlayerDeck& deck, const Profile& player) {
    return std::ranges::any_of(deck.Heroes, [&](int hero) { return player.Heroes.contains(hero); });
}

// Puts the battlefield first and drops the zeros of empty places, so the positions no longer match
// `PlacesOf`.
std::vector<int> CardsOf(const Profile& player) {
    std::vector<int> cards = player.Notes.Keep.Cards;
    cards.insert(cards.begin(), player.Notes.Keep.Battlefield);
    std::erase(cards, 0);
    return cards;
}

// How many copies of the card are in the keep. All copies earn at the same time, each the full amount.
std::int64_t CopiesOf(int card, const std::vector<int>& cards) { return std::ranges::count(cards, card); }

// A number from the card's modifiers, such as "wa=1;wl=1".
int ModOf(const CardList::Card* card, std::string_view name) {
    if (!card) return 0;
    // The added semicolons let a name match only as a whole and give the last entry an end. In
    // ";wa=1;wl=1;" the key ";wl=" leads to the text between it and the next semicolon, "1".
    const std::string mods = ";" + card->Values["mods"].Text() + ";", key = ";" + std::string(name) + "=";
    const std::size_t at = mods.find(key);
    if (at == std::string::npos) return 0;
    const std::size_t begin = at + key.size();
    return int(Json(mods.substr(begin, mods.find(';', begin) - begin)).Int());
}

// Whether the card has brought its earnings of this week. Its time for the next ones begins with the next
// week.
bool IsPaid(const CardTime& time, std::int64_t now) { return time.Paid == Week.NumberAt(now); }

std::int64_t NextWeek(std::int64_t now) { return now + Week.Left(now); }

std::int64_t TotalOf(const Json& earnings) { return earnings["hours"].Int() * Hour; }

// The time at which the card has stood in the keep for long enough to earn something.
std::int64_t RipeAt(const CardTime& time, const Json& earnings) {
    // With 10 hours needed and 4 spent, a card is ripe 6 hours after `Since`. If more than enough
    // is spent, it is ripe at `Since` itself.
    return time.Since.value_or(0) + std::max<std::int64_t>(TotalOf(earnings) - time.Spent, 0);
}

// Updates the time of each copy when the number of copies in the keep changes. Copies with the longest time
// are used first, and those in the keep share the average of their times.
void ChangeCopies(CardTime& time, std::int64_t before, std::int64_t after, std::int64_t now) {
    // With one copy at 10 hours that has run for 2 more, adding a second makes [12, 0] and `Spent`
    // 6. If one is taken away 3 hours later, [15, 3] gives `Spent` 15. Copies at the front run
    // whenever later ones do, so the longest times stay in front.
    std::vector<std::int64_t>& each = time.Each;
    const auto most = std::size_t(std::max(before, after));
    if (each.empty()) each.assign(most, time.Spent);  // data of an older server
    each.resize(std::max(each.size(), most));
    const std::int64_t since = time.Since.value_or(now);
    for (std::int64_t copy = 0; copy < before; ++copy) each[std::size_t(copy)] += now - since;
    // With no copy left, the time of the first one is remembered, and the division never meets 0.
    const std::int64_t shown = std::max<std::int64_t>(after, 1);
    time.Spent = std::accumulate(each.begin(), each.begin() + shown, std::int64_t{0}) / shown;
}

std::int64_t SecondsLeft(const CardTime& time, const Json& earnings, std::int64_t now) {
    const std::int64_t total = TotalOf(earnings);
    if (!time.Since) return std::max<std::int64_t>(total - time.Spent, 0);
    // After a claim, `Since` lies in the next week. If that begins in 20 hours and the card needs
    // 10, it is ripe in 30, but 10 are shown.
    return std::clamp<std::int64_t>(RipeAt(time, earnings) - now, 0, total);
}

// Earnings that the player has not claimed.
struct Earned {
    void Add(const Json& earnings, std::int64_t when, std::int64_t copies) {
        Cards[int(earnings["card"].Int())] += int(earnings["n"].Int(1) * copies);
        Last = std::max(Last, when);
    }
    void Owe(Profile& player) const {
        Json rewards = Json::List();
        for (const auto& [card, number] : Cards) rewards.Add({{"t", "card"}, {"id", card}, {"n", number}});
        Debts::Note(player, Last, "Earned by the cards in your keep.", rewards);
    }

    std::map<int, int> Cards{};
    std::int64_t Last = 0;
};

}  // namespace

Keeps::Keeps(const std::filesystem::path& world, const CardList& cards)
    : _cards(cards),
      _battlefields(ReadAuthored(world / "keeps.json")),
      _earnings(ReadAuthored(world / "war.json")["earnings"]) {}

// ---- defenders and level ----------------------------------------------------------------------------------

PlayerDeck Keeps::CompanyOf(const Profile& player) {
    const auto deck = player.Decks.find(DeckOf(player));
    if (deck != player.Decks.end() && IsLed(deck->second, player)) return deck->second;
    PlayerDeck company = player.Notes.Keep.Company.value_or(PlayerDeck());
    // The player may own fewer copies of the deck's cards by now.
    const CardCounts cards = company.Cards;
    // The loop needs the copy `cards`, as `Set` changes `company.Cards` on the way. With 3 copies
    // in the company and 2 owned, 2 remain.
    for (const auto& [card, copies] : cards) company.Cards.Set(card, std::min(copies, player.CountOf(card)));
    return company;
}

bool Keeps::IsReady(const Profile& player) const {
    return !LevelOf(player).IsNull() && IsLed(CompanyOf(player), player);
}

Json Keeps::LevelOf(const Profile& player) const {
    Json level = _battlefields[std::to_string(player.Notes.Keep.Battlefield)];
    if (!level.IsNull()) level["keep"] = Json::ListOf(CardsOf(player));
    return level;
}

std::string Keeps::PictureOf(const Profile& player) const {
    const CardList::Card* card = _cards.Find(player.Notes.Keep.Battlefield);
    return card ? card->Values["image"].Text() : "";
}

int Keeps::GoldOf(const Profile& player) const {
    return ModOf(_cards.Find(player.Notes.Keep.Battlefield), "wg");
}

// The index in this list is the index in the keep's cards: landmarks first, then allies, and one
// banner last. "wa=1;wl=1" gives landmark, ally, banner; an unknown battlefield has only the
// banner.
std::vector<CardType> Keeps::PlacesOf(int battlefield) const {
    const CardList::Card* card = _cards.Find(battlefield);
    std::vector<CardType> places(std::size_t(ModOf(card, "wl")), CardType::Landmark);
    places.insert(places.end(), std::size_t(ModOf(card, "wa")), CardType::Ally);
    places.push_back(CardType::Banner);
    return places;
}

// ---- changes ----------------------------------------------------------------------------------------------

void Keeps::Furnish(Profile& player, int battlefield, std::vector<int> cards, std::int64_t now) const {
    const auto typeOf = [&](int id) {
        const CardList::Card* card = _cards.Find(id);
        return card ? card->Type : CardType::None;
    };
    // The checks come before the first change, so a refusal leaves the keep as it was.
    if (player.CountOf(battlefield) < 1 || typeOf(battlefield) != CardType::Battlefield)
        throw Refusal("WAR", "You do not own this battlefield.");
    const std::vector<CardType> places = PlacesOf(battlefield);
    for (std::size_t place = 0; place < cards.size(); ++place) {
        if (cards[place] == 0) continue;
        if (place >= places.size() || typeOf(cards[place]) != places[place])
            throw Refusal("WAR", "This battlefield has no place for such a card.");
        // Counts equal cards in the request: the same ally in two places needs two owned copies.
        if (player.CountOf(cards[place]) < std::ranges::count(cards, cards[place]))
            throw Refusal("WAR", "You do not own all cards of this defense.");
    }
    cards.resize(places.size());  // clients may send more places than the battlefield has
    // Cards that are taken away keep the time that they have spent in the keep.
    KeepRecord& keep = player.Notes.Keep;
    Earned earned;
    const std::vector<int> last = CardsOf(player);
    std::set<int> all(last.begin(), last.end());
    all.insert(cards.begin(), cards.end());
    all.insert(battlefield);
    for (const int card : all) {
        const Json& earnings = EarningsOf(card);
        if (earnings.IsNull()) continue;
        CardTime& time = keep.Times[card];
        const std::int64_t before = CopiesOf(card, last);
        const std::int64_t after = card == battlefield ? 1 : CopiesOf(card, cards);
        // A ripe card whose number of copies changes is paid now for the old number, so that new
        // copies do not share in it and removed ones lose nothing. If the number stays, the card
        // remains ripe and can still be claimed.
        if (before > 0 && after != before && SecondsLeft(time, earnings, now) == 0) {
            earned.Add(earnings, now, before);
            time = {.Paid = Week.NumberAt(now)};
        }
        // The `Since` of a card paid this week can lie in the next one, which would add negative
        // time to its copies.
        if (!IsPaid(time, now)) ChangeCopies(time, before, after, now);
        // `Begin` sets it again for the cards in the new keep; the clocks of those taken away stay
        // stopped.
        time.Since.reset();
    }
    earned.Owe(player);
    keep.Battlefield = battlefield;
    keep.Cards = std::move(cards);
    Begin(player, now);
    player.HasNews = player.HasNewKeep = true;
}

bool Keeps::IsGuardedBy(const Profile& player, int deck) { return deck == DeckOf(player); }

// Has to run before `next` is stored, since the old party is read from the player's decks. If the
// guarding deck loses its last owned hero, the old party is kept as `Company`, to which
// `CompanyOf` then turns.
void Keeps::Guard(Profile& player, int deck, const PlayerDeck& next) {
    const auto own = player.Decks.find(deck);
    if (deck == DeckOf(player) && own != player.Decks.end() && IsLed(own->second, player) &&
        !IsLed(next, player))
        player.Notes.Keep.Company = own->second;
}

void Keeps::SetDeck(Profile& player, int deck) {
    const auto own = player.Decks.find(deck);
    if (own == player.Decks.end() || !IsLed(own->second, player))
        throw Refusal("WAR", "This party is empty. Add a hero to it first.");
    player.Notes.Keep.Deck = deck;
    player.HasNews = true;
}

// ---- earnings ---------------------------------------------------------------------------------------------

const Json& Keeps::EarningsOf(int card) const {
    static const std::map<CardType, const char*> Kinds{{CardType::Battlefield, "level"},
                                                       {CardType::Landmark, "landmark"},
                                                       {CardType::Ally, "ally"},
                                                       {CardType::Banner, "banner"}};
    // Has to outlive the call, because a reference to it is returned for cards that earn nothing.
    static const Json None{};
    const CardList::Card* found = _cards.Find(card);
    if (!found || !Kinds.contains(found->Type)) return None;
    return _earnings[Kinds.at(found->Type)]["r" + std::to_string(found->Rarity)];
}

void Keeps::Begin(Profile& player, std::int64_t now) const {
    const std::map<int, CardTime> before = player.Notes.Keep.Times;
    Earned earned;
    const std::vector<int> cards = CardsOf(player);
    for (const int card : std::set(cards.begin(), cards.end())) {
        const Json& earnings = EarningsOf(card);
        if (earnings.IsNull()) continue;
        CardTime& time = player.Notes.Keep.Times[card];
        if (!IsPaid(time, now)) time.Paid.reset();
        // `Paid` is still set here only if it is of this week. A new clock then starts with the
        // next week, otherwise at once.
        const std::int64_t since = time.Since.value_or(time.Paid ? NextWeek(now) : now);
        // Limits how many past weeks the loop below goes through after a long absence.
        time.Since = std::max(since, now - Calendar::MostWeeks * Week.Length);
        // Stops at a card that ripens in a week which is not over yet, since that one is left for
        // `Claim`. If earnings need two days and the clock started with week 5, a player who
        // returns in week 7 is owed weeks 5 and 6, and the clock runs on from the start of week 7.
        for (std::int64_t ripe = 0; ripe = RipeAt(time, earnings), NextWeek(ripe) <= now;) {
            earned.Add(earnings, ripe, CopiesOf(card, cards));
            time = {.Since = NextWeek(ripe)};
        }
    }
    earned.Owe(player);
    player.HasNewKeep |= player.Notes.Keep.Times != before;
}

void Keeps::Claim(Profile& player, int card, std::int64_t now) const {
    const Json& earnings = EarningsOf(card);
    CardTime& time = player.Notes.Keep.Times[card];
    // A card that was taken out of the keep has no `Since` and is refused as well.
    if (earnings.IsNull() || !time.Since || SecondsLeft(time, earnings, now) > 0) {
        // A new week has just moved this card's earnings to the player's rewards.
        if (player.HasNewKeep)
            throw Refusal(
                "PRICE",
                "A new week has begun. What this card earned is under \"Rewards\" in the main menu.");
        throw Refusal("WAR", "This card has earned nothing yet.");
    }
    player.AddCards(int(earnings["card"].Int()), earnings["n"].Int(1) * CopiesOf(card, CardsOf(player)));
    // The next clock starts with the next week, so a second claim in this week finds time left and
    // is refused.
    time = {.Since = NextWeek(now), .Paid = Week.NumberAt(now)};
    player.HasNews = player.HasNewKeep = true;
}

Json Keeps::ShownReward(const Json& earnings) const {
    return {{"rwd", _cards.Record(int(earnings["card"].Int()))}, {"n", earnings["n"].Int(1)}};
}

Json Keeps::Section(const Profile& player, std::int64_t now) const {
    const KeepRecord& keep = player.Notes.Keep;
    Json section{{"wDeck", keep.Deck}, {"wLvl", keep.Battlefield}, {"wMods", Json::ListOf(keep.Cards)}};
    while (section["wMods"].Size() < 3) section["wMods"].Add(0);
    if (!player.HasNewKeep) return section;

    Json kinds = Json::Object(), times = Json::Object();
    for (const auto& [kind, byRarity] : _earnings.AsMembers())
        for (const auto& [rarity, earnings] : byRarity.AsMembers()) {
            kinds[kind][rarity] = ShownReward(earnings);
            kinds[kind][rarity]["at"] = TotalOf(earnings);
        }
    const std::vector<int> cards = CardsOf(player);
    for (const auto& [card, time] : keep.Times) {
        const Json& earnings = EarningsOf(card);
        // A card taken away after its payment keeps the old `Paid`; once that week is over, it is
        // not listed.
        if (earnings.IsNull() || (time.Paid && !IsPaid(time, now))) continue;
        Json& told = times[std::to_string(card)];
        told = ShownReward(earnings);
        // Cards outside the keep can be in `Times` too; they show the amount of one copy.
        told["n"] = earnings["n"].Int(1) * std::max<std::int64_t>(CopiesOf(card, cards), 1);
        told["ar"] = Json::List({SecondsLeft(time, earnings, now), TotalOf(earnings)});
        if (time.Paid) told.Merge({{"cl", 1}, {"again", NextWeek(now) - now}});
    }
    section["wDC"] = {{"t", kinds}, {"cs", times}};
    return section;
}
