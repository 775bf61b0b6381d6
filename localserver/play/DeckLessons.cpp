/*
 * Decides whether a tutorial about the deck is due after a battle, and keeps it available. The
 * tags of the battle's level name the lesson, and the deck that fought must still lack cards or
 * gear. Next packs the battle and its claim under two keys, and Repeat expects the same keys in
 * the profile's stored lesson. Next reads what Claims::Close clears, so it has to be called before
 * that.
 */
#include "play/DeckLessons.h"

#include "battle/cards/CardList.h"
#include "battle/rules/Rulebook.h"
#include "battle/told/Fight.h"
#include "play/Decks.h"
#include "play/HeroList.h"
#include "play/Request.h"
#include "play/World.h"

#include <algorithm>
#include <map>
#include <utility>
#include <vector>

namespace {

constexpr int CardsToHave = 6;

// The deck is taken by value, as FillDeck changes it: this is a trial that leaves the player's
// deck alone.
bool LacksCards(const Request& request, PlayerDeck deck) {
    int held = 0;
    std::map<int, int> others;
    for (const auto& [card, copies] : request.Player.Cards) {
        const int inDeck = deck.Cards.Of(card);
        held += inDeck;
        // What is left to add: of 3 copies with 1 in the deck, 2 remain.
        others[card] = copies.Number - inDeck;
    }
    return held < CardsToHave && FillDeck(deck, others, request.Game);
}

// Whether a hero has an empty place for gear, and the player has a fitting piece that no hero of the deck
// wears.
bool LacksGear(const Request& request, const PlayerDeck& deck) {
    // Counts worn copies over all heroes of the deck: a piece owned twice and worn twice is not
    // free for a third hero.
    std::map<int, int> worn;
    for (const std::vector<int>& pieces : deck.Worn)
        for (const int piece : pieces) ++worn[piece];
    const auto fits = [&](const auto& own, std::size_t slot) {
        const CardList::Card* card = request.Game.Cards->Find(own.first);
        const int hero = deck.Heroes[slot];
        if (!card || !card->IsWorn() || hero == 0 || own.second.Number <= worn[own.first]) return false;
        const std::size_t place = card->Type == CardType::Weapon ? 0 : 1;
        // Class "x" fits every hero. The list of worn pieces may be shorter than the place asked
        // for, which also means empty, so its size is tested before the access.
        return (card->Class == "x" || card->Class == request.Game.Heroes->ClassOf(hero)) &&
               (deck.WornAt(slot).size() <= place || deck.WornAt(slot)[place] == 0);
    };
    for (std::size_t slot = 0; slot < deck.Heroes.size(); ++slot)
        if (std::ranges::any_of(request.Player.Cards, [&](const auto& own) { return fits(own, slot); }))
            return true;
    return false;
}

// Whether the tutorial after this battle is due. Clients decide by the same tags of the level.
bool IsDue(const Request& request, const Json& battle) {
    const auto deck = request.Player.Decks.find(Occasion::Of(battle).Deck);
    if (deck == request.Player.Decks.end()) return false;
    const std::string tags = battle["level"]["tags"].Text();
    return (tags.find("tut1D") != tags.npos && LacksCards(request, deck->second)) ||
           (tags.find("tut2D") != tags.npos && LacksGear(request, deck->second));
}

}  // namespace

namespace DeckLessons {

bool AreDue(const Request& request) { return IsDue(request, request.Player.Battle); }

Json Next(const Request& request) {
    const Json &battle = request.Player.Battle, &claim = request.Player.Spoils.Summary;
    if (claim["next"]["action"].Text() != "level" || !IsDue(request, battle)) return {};
    // Works on a fight rebuilt from the saved battle, so the player's own battle stays as it is.
    Fight last(*request.Game.Rulebook, *request.Game.Cards, battle);
    last.SkipToQuestion();
    return {{"battle", last.Save()}, {"claim", claim}};
}

void Repeat(Request& request) {
    Profile& player = request.Player;
    if (player.Spoils.Lesson.IsNull() || !player.Battle.IsNull()) return;
    // Taken out before the check, so a lesson that is no longer due is dropped.
    const Json lesson = std::exchange(player.Spoils.Lesson, {});
    if (!IsDue(request, lesson["battle"])) return;
    player.Battle = lesson["battle"];
    player.Spoils.Summary = lesson["claim"];
}

}  // namespace DeckLessons
