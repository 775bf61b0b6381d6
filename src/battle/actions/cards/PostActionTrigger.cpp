/*
 * Shows a card that does something in play, with lines to its hero, a glow and a text, and lets
 * the card's effect on the hero react. ShowTriggerCard takes its style from a table by the kind of
 * trigger and runs as a routine with several waits. The display is fetched anew at each use,
 * because it may be missing.
 */
#include "battle/actions/cards/PostActionTrigger.h"

#include "battle/board/BattlePanel.h"
#include "battle/figures/effects/GameUnitEffectManager.h"
#include "battle/figures/units/GameHero.h"
#include "cards/hand/GUICardListDisplay.h"
#include "cards/widget/CardGlowManager.h"
#include "cards/widget/GUICard.h"
#include "state/cards/ServerCard.h"
#include "state/player/GameOptions.h"
#include "state/player/GameUserData.h"

#include <array>

namespace {

using Color = CardGlowManager::GlowColorOption;
using Animation = CardGlowManager::GlowAnimationOption;

// How one kind of trigger looks; the defaults are what a plain effect or kill falls back on where
// its row sets nothing.
struct Look {
    const char* Lines = "";  // colour of the lines to the hero; empty: the usual one
    Color Glow = Color::Gold;
    Animation GlowAnimation = Animation::Fast;
    float Opacity = 1;
    bool ShowsMarkers = false;  // the text waits 0.8 seconds if the markers change
    bool LightsUp = false;      // the card's glow turns golden in the end
    void (GUICardListDisplay::*Text)() = &GUICardListDisplay::PlayCardActive;
};
// Indexed by the value of Trigger, so the rows must keep the order of its enumerators: Effect is
// 0, Activation 1, DeathCondition 2, BeforeDeath 3, Kill 4.
constexpr std::array Looks{
    Look{.ShowsMarkers = true},
    Look{.GlowAnimation = Animation::Slow, .Opacity = 0.5F, .ShowsMarkers = true, .LightsUp = true},
    Look{.Lines = "#B972FF", .Glow = Color::Death, .Text = &GUICardListDisplay::PlayDeathCondition},
    Look{},
    Look{.Lines = "#FF7D47", .Glow = Color::Red, .Text = &GUICardListDisplay::PlayKillTrigger},
};

void SetGlow(Color color, Animation animation, float opacity) {
    GUICardListDisplay* display = BattlePanel::Instance().CardDisplay();
    if (!display) return;
    for (GUICard* card : display->GetCards()) {
        if (card->GlowManager) card->GlowManager->SetGlowStyle(color, animation, opacity);
        card->SetGlowing(true);
    }
}

// How many seconds the card shows; 0 or less: until the player taps.
float TimeToSee(const ServerCard& card) {
    // The first sight of a card is recorded here and gives 0. Later ones, or a missing
    // GameUserData, take the time from the options.
    GameUserData* seen = GameUserData::Instance.Get();
    if (!seen || seen->HasSeendCardBefore(card.RealCardID, "T"))
        return GameOptions::GetCardDisplayTime(4, 2.1F);
    seen->HasSeendCard(card.RealCardID, "T");
    return 0;
}

}  // namespace

engine::Routine PostActionTrigger::ShowTriggerCard(CardPointer card, HeroRef hero, Trigger trigger) {
    // The table has static storage, so this reference stays valid across the waits.
    const Look& look = Looks[static_cast<size_t>(trigger)];
    if (GUICardListDisplay* display = BattlePanel::Instance().CardDisplay(); display && hero)
        display->DisplayGlowLines(hero->RangeTarget ? hero->RangeTarget.Get() : &hero->Host(), look.Lines);
    co_await engine::Seconds(0.2);

    BattlePanel::Instance().DisplayCardsTrigger({card});
    SetGlow(look.Glow, look.GlowAnimation, look.Opacity);
    // The loop below keeps the card up for as long as IsCallbackBusy holds.
    BattlePanel::Instance().LetRead(Tracked(), TimeToSee(*card));

    if (look.ShowsMarkers && card->Markers != card->MarkersTemp) co_await engine::Seconds(0.8);
    if (GUICardListDisplay* display = BattlePanel::Instance().CardDisplay()) (display->*look.Text)();
    // With changed markers, an activation gets its text after 0.2 + 0.8 = 1 second and turns
    // golden at 1.6.
    if (look.LightsUp) {
        co_await engine::Seconds(0.6);
        SetGlow(Color::Gold, Animation::Fast, 1);
    }
    while (IsCallbackBusy()) co_await engine::NextFrame();
    BattlePanel::Instance().ShowClickToContinue(false);
    if (GUICardListDisplay* display = BattlePanel::Instance().CardDisplay()) display->Hide();
}

void PostActionTrigger::React(const HeroRef& hero, const ServerCard& card, std::string_view type,
                              Callback done) {
    // Without a hero or his effects manager, done is called here, so that a caller waiting for it
    // goes on.
    if (hero && hero->EffectsManager)
        hero->EffectsManager->TriggerEffectFromCard(card, type, std::move(done));
    else
        done();
}
