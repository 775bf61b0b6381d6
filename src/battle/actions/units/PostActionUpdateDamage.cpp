/*
 * Applies damage entry by entry and shows the cards that play a part in it. `HurtAll` awaits each
 * `Hurt` before the next, so every entry starts from the life that the one before has left. Within
 * an entry the order is fixed: the condition that brings death, the new life value, the cards of
 * `kc1`, the record of the kill, and the cards of `kc2`.
 */
#include "battle/actions/units/PostActionUpdateDamage.h"

#include "battle/actions/cards/CardChange.h"
#include "battle/actions/log/LogActionMisc.h"
#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattleBoard.h"
#include "battle/board/BattlePanel.h"
#include "battle/board/CombatTexts.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/camera/BoardView.h"
#include "engine/core/Transform.h"
#include "state/cards/ServerCard.h"

POST_ACTION("dmg", PostActionUpdateDamage);

namespace {

constexpr float ToDying = 1;  // times the camera's usual speed

// The entry is a list: a code, the element's name and, for the code "ew" alone, a number.
void ShowElement(const GameHero& hero, const engine::Json& element) {
    const std::string code = element[0].TextOr("");
    CombatTexts::Instance().PopupElement(hero.Host().Transform().Position() + glm::vec3(0, 1, 0),
                                         engine::EnumFromText(element[1].View(), ElementType::Fire), code,
                                         code == "ew" ? element[2].Int() : 0);
}

}  // namespace

void PostActionUpdateDamage::OnPerform(bool) { engine::StartRoutineFor(*this, HurtAll(Completion())); }

engine::Routine PostActionUpdateDamage::HurtAll(Callback done) {
    int32_t previous = -1;
    for (const engine::Json& entry : ActionData.Elements()) {
        const HeroRef hero = BattleBoard::Instance().GetHero(entry["ID"].Int());
        if (!hero) continue;
        // Compares with the last hero found, not with all earlier ones: for the heroes 5, 5, 8, 5
        // only the second entry counts as a repetition.
        const bool isAgain = hero->HeroID == previous;
        previous = hero->HeroID;
        engine::RoutineHandle hurt = engine::StartRoutineFor(*this, Hurt(entry, hero, isAgain));
        co_await hurt;
    }
    BattlePanel::Instance().UpdateSelectInfo(false);
    done();
}

// Takes its parameters by value, so the coroutine has its own copies across the waits.
engine::Routine PostActionUpdateDamage::Hurt(engine::Json entry, HeroRef hero, bool isAgain) {
    const int32_t damage = entry["fd"].Int();
    const int32_t former = hero->Life();
    // May fall below 0: 4 life and 6 damage give -2, so the tests for death use `<= 0`. Negative
    // damage raises life; it is applied below but not recorded as damage.
    const int32_t life = former - damage;
    if (entry.Has("el")) ShowElement(*hero, entry["el"]);
    if (damage > 0 && !hero->IgnoreDamage) LogActionMisc::RecordDamage(hero->HeroID, damage);

    // Looked up only if this entry brings the hero to 0 or less, and shown while he still has his
    // former life.
    const CardPointer condition =
        entry.Has("kc0") && life <= 0 ? CardChange::InPlay(entry["kc0"].Int()) : nullptr;
    if (condition) {
        BoardView::Instance().ShowDeed({BoardView::Instance().PlaceOf(*hero)}, Tracked(), ToDying);
        while (IsCallbackBusy()) co_await engine::NextFrame();
        engine::RoutineHandle shown =
            engine::StartRoutineFor(*this, ShowTriggerCard(condition, hero, Trigger::DeathCondition));
        co_await shown;
    }
    if (damage != 0) {
        if (isAgain) co_await engine::Seconds(0.2);  // lets the player see both numbers
        // Tested again because the hero may have gone during the waits above.
        if (hero) hero->UpdateStat(Stat::Life, life);
    }
    // Does not depend on `life`: these cards are shown whenever the entry lists them.
    if (entry.Has("kc1")) {
        engine::RoutineHandle shown =
            engine::StartRoutineFor(*this, ShowTriggers(entry["kc1"], hero, Trigger::BeforeDeath));
        co_await shown;
    }
    if (life > 0) co_return;
    // `former` was read before the update. A hero who was already at 0 is not recorded as killed a
    // second time when more damage follows.
    if (former > 0 && hero) LogActionMisc::RecordKill(hero->HeroID);
    if (entry.Has("kc2")) {
        engine::RoutineHandle shown =
            engine::StartRoutineFor(*this, ShowTriggers(entry["kc2"], hero, Trigger::Kill));
        co_await shown;
    }
}

engine::Routine PostActionUpdateDamage::ShowTriggers(engine::Json cards, HeroRef hero, Trigger trigger) {
    co_await engine::Seconds(0.5);
    for (const engine::Json& id : cards.Elements()) {
        const CardPointer card = CardChange::InPlay(id.Int());
        if (!card) continue;
        // Comes on top of the half second above, so the first card of a kill waits 0.55 seconds.
        if (trigger == Trigger::Kill) co_await engine::Seconds(0.05);
        engine::RoutineHandle shown = engine::StartRoutineFor(*this, ShowTriggerCard(card, hero, trigger));
        co_await shown;
        // The loop waits for this reaction before the next card, so here the effects run one after
        // another.
        React(hero, *card, "damage", Tracked());
        while (IsCallbackBusy()) co_await engine::NextFrame();
    }
}
