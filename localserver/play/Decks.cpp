/*
 * Turns the comma lists of a request into a checked deck, and merges it with the deck stored under
 * the same number. ReadDeck parses and refuses before the stored deck is touched. SaveDeck then
 * compares new and old: cards and gear of heroes who have left are put aside within the deck,
 * those of returning heroes come back, and a new class that still has no cards is filled from the
 * player's collection. These steps read the old deck, so it is overwritten last. In slots for
 * heroes and gear, 0 means empty.
 */
#include "play/Decks.h"

#include "base/Call.h"
#include "base/Letters.h"
#include "battle/cards/CardList.h"
#include "play/Campaign.h"
#include "play/HeroList.h"
#include "play/Request.h"
#include "play/World.h"
#include "war/Keeps.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <set>
#include <utility>

namespace {

constexpr std::size_t HeroesOfDeck = 3;
constexpr std::size_t PiecesWorn = 3;
constexpr std::size_t LongestName = 24;  // letters, as in the client's text field
constexpr int CopiesOfCard = 4;
constexpr int Mythic = 4;
constexpr int MythicsOfClass = 2;

[[noreturn]] void RefuseForm() { throw Refusal("REQUEST", "The server does not understand this request."); }

// Empty text gives no parts, but "a," gives "a" and "", because the loop still runs when start
// equals the size.
std::vector<std::string> Split(const std::string& text, char between) {
    std::vector<std::string> parts;
    for (std::size_t start = 0; start <= text.size() && !text.empty();) {
        const std::size_t end = std::min(text.find(between, start), text.size());
        parts.push_back(text.substr(start, end - start));
        start = end + 1;
    }
    return parts;
}

// Refuses empty text, numbers too large for int, and anything after the digits, as in "12a". A
// minus sign passes, so callers must check the range.
int Number(const std::string& text) {
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) RefuseForm();
    return number;
}

// A short list is filled up with zeros for empty slots: "5,7" with a count of 3 gives 5, 7, 0.
std::vector<int> ReadSlots(const std::string& text, std::size_t count) {
    std::vector<int> numbers = ReadNumbers(text);
    if (numbers.size() > count) RefuseForm();
    numbers.resize(count);
    return numbers;
}

// Number of copies by card.
std::map<int, int> ReadCards(const std::string& text, const CardList& list) {
    std::map<int, int> cards;
    std::map<std::string, int> mythics;
    for (const std::string& entry : Split(text, ',')) {
        const std::vector<std::string> pair = Split(entry, '=');
        if (pair.size() != 2) RefuseForm();
        const int id = Number(pair[0]), copies = Number(pair[1]);
        const CardList::Card* card = list.Find(id);
        if (!card || card->Type != CardType::Ability)
            throw Refusal("DECK", "Only abilities belong in a deck.");
        // emplace fails if the card was named before, so "12=2,12=2" is refused although the sum
        // would be four.
        if (copies < 1 || copies > CopiesOfCard || !cards.emplace(id, copies).second)
            throw Refusal("DECK", "A deck holds up to four copies of a card.");
        if (card->Rarity != Mythic) continue;
        // Copies are summed over all mythic cards of the class: one each of two cards reaches the
        // limit.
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
            throw Refusal("DECK", "You do not have this hero.");
    return heroes;
}

// The player's cards of each class that is new among the deck's heroes and has no cards in the deck.
std::map<int, int> BroughtAlong(const PlayerDeck& deck, const PlayerDeck& before, const Profile& player,
                                const World& world) {
    const auto classOfCard = [&](int card) {
        const CardList::Card* listed = world.Cards->Find(card);
        return listed ? listed->Class : std::string();
    };
    // Example: the old party has class A, the new one A and B. If the deck has no cards of B, B is
    // left.
    std::set<std::string> classes;
    for (const int hero : deck.Heroes) classes.insert(world.Heroes->ClassOf(hero));
    for (const int hero : before.Heroes) classes.erase(world.Heroes->ClassOf(hero));
    for (const auto& [card, copies] : deck.Cards) classes.erase(classOfCard(card));
    std::map<int, int> brought;
    for (const auto& [card, copies] : player.Cards)
        if (classes.contains(classOfCard(card))) brought[card] = copies.Number;
    return brought;
}

std::set<std::string> ClassesOf(const PlayerDeck& deck, const World& world) {
    std::set<std::string> classes;
    for (const int hero : deck.Heroes)
        if (hero != 0) classes.insert(world.Heroes->ClassOf(hero));
    return classes;
}

// Clients send only the cards of heroes in the party. The cards that the player has chosen for other heroes
// are stored, and come back with them.
void KeepForOthers(PlayerDeck& deck, const PlayerDeck& before, const Profile& player, const World& world) {
    const std::set<std::string> classes = ClassesOf(deck, world), last = ClassesOf(before, world);
    if (classes.empty()) return;  // the player has cleared the party
    // Classes for which the request names cards. Collected before the loop, or the first card
    // brought back would keep out the rest of its class.
    std::set<std::string> known;
    for (const auto& [card, copies] : deck.Cards) known.insert(world.Cards->Find(card)->Class);
    int room = int(world.Rules["decksize_max"].Int()) - deck.Cards.Sum();
    // The old deck comes second, so that its newer count replaces an older one put aside for the
    // same card.
    for (const CardCounts* from : {&before.CardsOfOthers, &before.Cards})
        for (const auto& [id, copies] : *from) {
            const CardList::Card* card = world.Cards->Find(id);
            if (!card || card->Class == "x") continue;
            if (!classes.contains(card->Class)) deck.CardsOfOthers.Set(id, copies);
            // If a hero of the class was there before, or the request names cards of it, the
            // player's present choice stands.
            if (!classes.contains(card->Class) || last.contains(card->Class) || known.contains(card->Class))
                continue;
            // With 3 copies chosen, 2 owned and room for 1, one comes back.
            const int back = std::min({copies, player.CountOf(id), room});
            if (back < 1) continue;
            deck.Cards.Set(id, back);
            room -= back;
        }
}

// Stores what other heroes have worn, and gives it back when they return. A hero for whom the request names
// gear gets that.
void KeepGear(PlayerDeck& deck, const PlayerDeck& before, const Profile& player) {
    if (!deck.IsValid) return;  // the player has cleared the party
    const auto wears = [](const std::vector<int>& pieces) {
        return std::ranges::any_of(pieces, [](int piece) { return piece != 0; });
    };
    std::map<int, std::vector<int>> last = before.WornByOthers;
    std::set<int> there;
    for (std::size_t place = 0; place < HeroesOfDeck; ++place) {
        there.insert(before.HeroAt(place));
        last[before.HeroAt(place)] = before.WornAt(place);
    }
    std::map<int, int> used;
    for (const std::vector<int>& pieces : deck.Worn)
        for (const int piece : pieces) ++used[piece];
    for (std::size_t place = 0; place < HeroesOfDeck; ++place) {
        const int hero = deck.HeroAt(place);
        std::vector<int>& pieces = deck.Worn[place];
        // A hero who was in the party before and now wears nothing has taken his gear off, so he
        // gets none back.
        if (!there.contains(hero) && last.contains(hero) && !wears(pieces)) {
            pieces = last[hero];
            // If the player owns one copy and another hero wears it, the slot becomes 0.
            for (int& piece : pieces)
                if (player.CountOf(piece) > used[piece])
                    ++used[piece];
                else
                    piece = 0;
        }
        last.erase(hero);
    }
    // Empty slots of the old party have left an entry for hero 0.
    last.erase(0);
    std::erase_if(last, [&](const auto& worn) { return !wears(worn.second); });
    deck.WornByOthers = std::move(last);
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
    PlayerDeck deck = ReadDeck(call, player, world);
    PlayerDeck& own = player.Decks[id];
    // The client refuses this, too, but the player may just have chosen the party for his keep on another
    // device.
    if (Keeps::IsGuardedBy(player, id) && ClassesOf(deck, world).empty() && deck.Cards.IsEmpty())
        throw Refusal("DECK", "This party guards your keep, and cannot be cleared.");
    // Has to run before BroughtAlong: cards that come back here count as cards of their class, so
    // the filling leaves that class alone. A new class for which nothing came back is filled.
    KeepForOthers(deck, own, player, world);
    KeepGear(deck, own, player);
    FillDeck(deck, BroughtAlong(deck, own, player, world), world);
    Keeps::Guard(player, id, deck);
    deck.Newer = own.Newer;
    own = std::move(deck);
    if (Campaign::LevelOfOnlyParty(player) != before) player.ChangedAreas.merge(world.Areas->OpenTo(player));
    return id;
}

bool FillDeck(PlayerDeck& deck, const std::map<int, int>& offered, const World& world) {
    std::set<std::string> classes = ClassesOf(deck, world);
    // Cards of class "x" fit any party, even if no hero has that class.
    classes.insert("x");
    std::int64_t room = world.Rules["decksize_min"].Int() - deck.Cards.Sum();

    // Classes take turns. Within a class, each card is added once before the second copy of any.
    std::map<std::string, std::vector<int>> waiting;
    // Example: two copies of card 7 and one of card 9 are offered, both of one class. Round 0
    // queues 7 and 9, round 1 just 7, so the queue is 7, 9, 7.
    for (int copy = 0; copy < CopiesOfCard; ++copy)
        for (const auto& [id, copies] : offered) {
            const CardList::Card* card = world.Cards->Find(id);
            if (copies > copy && card && card->Type == CardType::Ability && card->Rarity != Mythic &&
                classes.contains(card->Class))
                waiting[card->Class].push_back(id);
        }
    bool hasTaken = false;
    // A turn takes the entry at the same index from each class. With 1 and 2 queued for one class,
    // 5 for another and room for two, the deck gets 1 and 5.
    for (std::size_t turn = 0; room > 0 && !waiting.empty(); ++turn)
        std::erase_if(waiting, [&](const auto& ofClass) {
            if (turn >= ofClass.second.size()) return true;
            const int card = ofClass.second[turn], held = deck.Cards.Of(card);
            // Room can run out in the middle of a turn. A card that is full is passed over, but
            // its class stays for the next turn.
            if (room < 1 || held >= CopiesOfCard) return false;
            deck.Cards.Set(card, held + 1);
            --room;
            hasTaken = true;
            return false;
        });
    return hasTaken;
}

PlayerDeck ReadDeck(const Call& call, const Profile& player, const World& world) {
    std::map<int, int> cards = ReadCards(call.Text("cards"), *world.Cards);
    // The workshop may have used copies that the client still shows.
    for (auto& [card, copies] : cards) {
        // A card missing from the collection is refused, while a number too high is cut: 3 named
        // and 2 owned gives 2.
        if (!player.Cards.contains(card)) throw Refusal("DECK", "You do not have all cards of this deck.");
        copies = std::min(copies, player.CountOf(card));
    }
    std::erase_if(cards, [](const auto& entry) { return entry.second < 1; });
    PlayerDeck deck;
    deck.Name = Letters::First(call.Text("name"), LongestName);
    deck.Heroes = ReadHeroes(call.Text("heroes"), player);
    deck.IsValid = std::ranges::any_of(deck.Heroes, [](int hero) { return hero != 0; });
    // Summed over all heroes of the deck: a piece worn by two of them needs two copies.
    std::map<int, int> used;
    for (std::size_t slot = 0; slot < HeroesOfDeck; ++slot) {
        // An empty text gives three empty slots. Worn gets one list for each place, with or
        // without a hero, and KeepGear relies on that when it indexes by place.
        const std::vector<int> pieces = ReadSlots(call.Text("heq" + std::to_string(slot)), PiecesWorn);
        for (const int piece : pieces) {
            if (piece == 0) continue;
            if (!IsWearable(world.Cards->Find(piece))) throw Refusal("DECK", "Heroes cannot wear this.");
            ++used[piece];
        }
        deck.Worn.push_back(pieces);
    }
    for (const auto& [card, copies] : used)
        if (player.CountOf(card) < copies) throw Refusal("DECK", "You do not have all cards of this deck.");

    for (const auto& [card, copies] : cards) deck.Cards.Set(card, copies);
    // Checked after the cuts above, so copies that are gone do not count. A maximum of 0 means no
    // limit here.
    const auto most = world.Rules["decksize_max"].Int();
    if (most > 0 && deck.Cards.Sum() > most) throw Refusal("DECK", "This deck has too many cards.");
    return deck;
}

void BuyDeckPage(const Request& request) {
    Profile& player = request.Player;
    const Json& costs = request.Game.Rules["deckpages_cost"];
    // The number of pages bought is also the index of the next price: after one page, costs.At(1)
    // is due. The list's length is thus the most pages one can buy.
    const auto pages = std::size_t(player.Notes.DeckPages);
    if (!player.Notes.IsPremium || pages >= costs.Size())
        throw Refusal("DECK", "There are no more pages for your parties.");
    request.PayGems(int(costs.At(pages).Int()));
    ++player.Notes.DeckPages;
}
