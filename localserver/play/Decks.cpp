#include "play/Decks.h"

#include "base/Call.h"
#include "base/Letters.h"
#include "battle/cards/CardList.h"
#include "play/Campaign.h"
#include "play/Request.h"
#include "play/World.h"
#include "war/Keeps.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <numeric>
#include <set>
#include <utility>

namespace {

constexpr std::size_t HeroesOfDeck = 3;
constexpr std::size_t PiecesWorn = 3;
constexpr std::size_t LongestName = 24;  // letters, as the field for it takes
constexpr int CopiesOfCard = 4;
constexpr int Mythic = 4;
constexpr int MythicsOfClass = 2;

[[noreturn]] void RefuseForm() { throw Refusal("REQUEST", "The server does not understand this request."); }

std::vector<std::string> Split(const std::string& text, char between) {
    std::vector<std::string> parts;
    for (std::size_t start = 0; start <= text.size() && !text.empty();) {
        const std::size_t end = std::min(text.find(between, start), text.size());
        parts.push_back(text.substr(start, end - start));
        start = end + 1;
    }
    return parts;
}

int Number(const std::string& text) {
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) RefuseForm();
    return number;
}

std::vector<int> ReadSlots(const std::string& text, std::size_t count) {
    std::vector<int> numbers = ReadNumbers(text);
    if (numbers.size() > count) RefuseForm();
    numbers.resize(count);
    return numbers;
}

// Card to copies.
std::map<int, int> ReadCards(const std::string& text, const CardList& list) {
    std::map<int, int> cards;
    std::map<std::string, int> mythics;
    for (const std::string& entry : Split(text, ',')) {
        const std::vector<std::string> pair = Split(entry, '=');
        if (pair.size() != 2) RefuseForm();
        const int id = Number(pair[0]), copies = Number(pair[1]);
        const CardList::Card* card = list.Find(id);
        if (!card || card->Type != "a") throw Refusal("DECK", "Only abilities belong in a deck.");
        if (copies < 1 || copies > CopiesOfCard || !cards.emplace(id, copies).second)
            throw Refusal("DECK", "A deck holds up to four copies of a card.");
        if (card->Rarity != Mythic) continue;
        int& mythicsOfClass = mythics[card->Class];
        mythicsOfClass += copies;
        if (mythicsOfClass > MythicsOfClass)
            throw Refusal("DECK", "A deck holds up to two mythic cards of a class.");
    }
    return cards;
}

std::vector<int> ReadHeroes(const std::string& text, const Profile& player) {
    std::vector<int> heroes = ReadSlots(text, HeroesOfDeck);
    std::set<int> seen;
    for (const int hero : heroes)
        if (hero != 0 && (!player.Heroes.contains(hero) || !seen.insert(hero).second))
            throw Refusal("DECK", "This hero does not travel with you.");
    return heroes;
}

// What the player has for heroes who were not in this deck, if it holds nothing for them.
std::map<int, int> BroughtAlong(const Json& deck, const Json& before, const Profile& player,
                                const World& world) {
    const auto classOf = [&](const Json& hero) { return world.Campaign->ClassOf(int(hero.Int())); };
    const auto classOfCard = [&](int card) {
        const CardList::Card* listed = world.Cards->Find(card);
        return listed ? listed->Class : std::string();
    };
    std::set<std::string> classes;
    for (const Json& hero : deck["heroes"].AsItems()) classes.insert(classOf(hero));
    for (const Json& hero : before["heroes"].AsItems()) classes.erase(classOf(hero));
    for (const auto& [card, copies] : deck["cards"].AsMembers()) classes.erase(classOfCard(Number(card)));
    std::map<int, int> brought;
    for (const auto& [card, copies] : player.Cards)
        if (classes.contains(classOfCard(card))) brought[card] = copies.Number;
    return brought;
}

std::set<std::string> ClassesOf(const Json& deck, const World& world) {
    std::set<std::string> classes;
    for (const Json& hero : deck["heroes"].AsItems())
        if (hero.Int() != 0) classes.insert(world.Campaign->ClassOf(int(hero.Int())));
    return classes;
}

// Clients send the cards of those who are in the party. What he has chosen for others waits for them, "kept",
// and comes back with them.
void KeepForOthers(Json& deck, const Json& before, const Profile& player, const World& world) {
    const std::set<std::string> classes = ClassesOf(deck, world), last = ClassesOf(before, world);
    if (classes.empty()) return;  // the player has cleared the party
    std::set<std::string> known;
    std::int64_t room = world.Rules["decksize_max"].Int();
    for (const auto& [id, copies] : std::as_const(deck)["cards"].AsMembers()) {
        known.insert(world.Cards->Find(Number(id))->Class);
        room -= copies.Int();
    }
    for (const char* from : {"kept", "cards"})
        for (const auto& [id, copies] : before[from].AsMembers()) {
            const CardList::Card* card = world.Cards->Find(Number(id));
            if (!card || card->Class == "x") continue;
            if (!classes.contains(card->Class)) deck["kept"][id] = copies;
            if (!classes.contains(card->Class) || last.contains(card->Class) || known.contains(card->Class))
                continue;
            const std::int64_t back = std::min<std::int64_t>({copies.Int(), player.CountOf(card->ID), room});
            if (back < 1) continue;
            deck["cards"][id] = back;
            room -= back;
        }
}

// Likewise what they have worn. A hero who comes with something keeps that.
void KeepGear(Json& deck, const Json& before, const Profile& player) {
    if (std::as_const(deck)["valid"].Int() != 1) return;  // he has cleared the party
    const auto wears = [](const Json& pieces) {
        return std::ranges::any_of(pieces.AsItems(), [](const Json& piece) { return piece.Int() != 0; });
    };
    std::map<std::string, Json> last;
    for (const auto& [hero, pieces] : before["gear"].AsMembers()) last[hero] = pieces;
    std::set<std::string> there;
    for (std::size_t slot = 0; slot < HeroesOfDeck; ++slot) {
        const std::string hero = before["heroes"].At(slot).Text();
        there.insert(hero);
        last[hero] = before["worn"].At(slot);
    }
    std::map<std::int64_t, int> used;
    for (const Json& pieces : std::as_const(deck)["worn"].AsItems())
        for (const Json& piece : pieces.AsItems()) ++used[piece.Int()];
    Json worn = Json::List();
    for (std::size_t slot = 0; slot < HeroesOfDeck; ++slot) {
        const std::string hero = std::as_const(deck)["heroes"].At(slot).Text();
        Json pieces = std::as_const(deck)["worn"].At(slot);
        if (!there.contains(hero) && last.contains(hero) && !wears(pieces)) {
            pieces = Json::List();
            for (const Json& piece : last[hero].AsItems()) {
                const bool isFree = player.CountOf(int(piece.Int())) > used[piece.Int()];
                if (isFree) ++used[piece.Int()];
                pieces.Add(isFree ? piece.Int() : 0);
            }
        }
        worn.Add(std::move(pieces));
        last.erase(hero);
    }
    deck["worn"] = std::move(worn);
    last.erase("0");
    for (const auto& [hero, pieces] : last)
        if (wears(pieces)) deck["gear"][hero] = pieces;
}

bool IsWearable(const CardList::Card* card) { return card && card->IsWorn(); }

}  // namespace

std::vector<int> ReadNumbers(const std::string& text) {
    std::vector<int> numbers;
    for (const std::string& part : Split(text, ',')) numbers.push_back(Number(part));
    return numbers;
}

int MostInDeck(const CardList::Card& card) { return card.Rarity == Mythic ? MythicsOfClass : CopiesOfCard; }

int SaveDeck(Profile& player, const Call& call, const World& world) {
    const int id = call.Int("deckID");
    if (id < 1 || id > Campaign::DecksOf(player)) throw Refusal("DECK", "You do not have this party.");
    const int before = Campaign::LevelOfOnlyParty(player);
    Json deck = ReadDeck(call, player, world);
    // The player may have chosen it on another device a moment ago.
    if (Keeps::IsGuardedBy(player, id) && ClassesOf(deck, world).empty() && deck["cards"].AsMembers().empty())
        throw Refusal("DECK", "This party guards your keep, and cannot be cleared.");
    KeepForOthers(deck, Json(player.Decks[id]), player, world);
    KeepGear(deck, Json(player.Decks[id]), player);
    FillDeck(deck, BroughtAlong(deck, player.Decks[id], player, world), world);
    Keeps::Guard(player, id, deck);
    player.Decks[id] = std::move(deck);
    if (Campaign::LevelOfOnlyParty(player) != before)
        player.ChangedAreas.merge(world.Campaign->OpenAreas(player));
    return id;
}

bool FillDeck(Json& deck, const std::map<int, int>& offered, const World& world) {
    std::set<std::string> classes = ClassesOf(deck, world);
    classes.insert("x");
    Json& cards = deck["cards"];
    std::int64_t room = world.Rules["decksize_min"].Int();
    for (const auto& [id, copies] : cards.AsMembers()) room -= copies.Int();

    // Each class in its turn, and one copy of each card before the second.
    std::map<std::string, std::vector<int>> waiting;
    for (int copy = 0; copy < CopiesOfCard; ++copy)
        for (const auto& [id, copies] : offered) {
            const CardList::Card* card = world.Cards->Find(id);
            if (copies > copy && card && card->Type == "a" && card->Rarity != Mythic &&
                classes.contains(card->Class))
                waiting[card->Class].push_back(id);
        }
    bool hasTaken = false;
    for (std::size_t turn = 0; room > 0 && !waiting.empty(); ++turn)
        std::erase_if(waiting, [&](const auto& ofClass) {
            if (turn >= ofClass.second.size()) return true;
            const std::string id = std::to_string(ofClass.second[turn]);
            const std::int64_t held = std::as_const(cards)[id].Int();
            if (room < 1 || held >= CopiesOfCard) return false;
            cards[id] = held + 1;
            --room;
            hasTaken = true;
            return false;
        });
    return hasTaken;
}

Json ReadDeck(const Call& call, const Profile& player, const World& world) {
    std::map<int, int> cards = ReadCards(call.Text("cards"), *world.Cards);
    // The workshop may have taken copies of which the player's client has not heard yet.
    for (auto& [card, copies] : cards) {
        if (!player.Cards.contains(card)) throw Refusal("DECK", "You do not have all cards of this deck.");
        copies = std::min(copies, player.CountOf(card));
    }
    std::erase_if(cards, [](const auto& entry) { return entry.second < 1; });
    const std::vector<int> heroes = ReadHeroes(call.Text("heroes"), player);
    std::map<int, int> used;
    Json worn = Json::List();
    for (std::size_t slot = 0; slot < HeroesOfDeck; ++slot) {
        const std::vector<int> pieces = ReadSlots(call.Text("heq" + std::to_string(slot)), PiecesWorn);
        for (const int piece : pieces) {
            if (piece == 0) continue;
            if (!IsWearable(world.Cards->Find(piece))) throw Refusal("DECK", "Heroes cannot wear this.");
            ++used[piece];
        }
        worn.Add(Json::ListOf(pieces));
    }
    for (const auto& [card, copies] : used)
        if (player.CountOf(card) < copies) throw Refusal("DECK", "You do not have all cards of this deck.");

    const int size = std::accumulate(cards.begin(), cards.end(), 0,
                                     [](int sum, const auto& entry) { return sum + entry.second; });
    const auto most = world.Rules["decksize_max"].Int();
    if (most > 0 && size > most) throw Refusal("DECK", "This deck has too many cards.");
    const bool hasHero = std::ranges::any_of(heroes, [](int hero) { return hero != 0; });

    Json deck{{"name", Letters::First(call.Text("name"), LongestName)},
              {"valid", int(hasHero)},
              {"heroes", Json::ListOf(heroes)},
              {"worn", worn},
              {"cards", Json::Object()}};
    for (const auto& [card, copies] : cards) deck["cards"][std::to_string(card)] = copies;
    return deck;
}

void BuyDeckPage(const Request& request) {
    Profile& player = request.Player;
    const Json& costs = std::as_const(request.Game.Rules)["deckpages_cost"];
    const auto pages = std::size_t(player.Notes.DeckPages);
    if (!player.Notes.IsPremium || pages >= costs.Size())
        throw Refusal("DECK", "There are no more pages for your parties.");
    request.PayGems(int(costs.At(pages).Int()));
    ++player.Notes.DeckPages;
}
