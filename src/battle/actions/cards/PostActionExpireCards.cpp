/*
 * Takes the cards that the data name out of play and lets the names of some of them rise over
 * heroes. OnPerform goes through all the data first, gathering names by hero, and then starts one
 * ShowRemoved routine per hero, so that the heroes' texts run side by side. With no names to show,
 * the action ends at once.
 */
#include "battle/actions/cards/PostActionExpireCards.h"

#include "battle/actions/cards/CardChange.h"
#include "battle/actions/log/LogActionMisc.h"
#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattleBoard.h"
#include "battle/board/BattlePanel.h"
#include "battle/board/CombatTexts.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "engine/core/Transform.h"
#include "foundation/look/GameConfig.h"
#include "foundation/text/Util.h"
#include "state/cards/ServerCard.h"

POST_ACTION("ex", PostActionExpireCards);

void PostActionExpireCards::OnPerform(bool) {
    engine::OrderedMap<int32_t, std::vector<std::string>> removed;  // names of cards, by the hero's id
    for (const auto& [key, told] : ActionData.Members())
        engine::Guard("an expired card", [&, id = key, isTold = told.Int() == 1] {
            const int32_t cardID = Util::ToInt(id);
            const auto card = CardChange::InPlay(cardID);
            // The name and the hero's id are taken before ExpireCardInPlay runs on the card. A
            // card that gets no text still expires.
            if (isTold && card && card->InPlayTargetID >= 0)
                removed[card->InPlayTargetID].push_back(card->NameShort());
            if (LevelManager::Instance) LevelManager::Instance->Table.ExpireCardInPlay(cardID);
        });
    BattlePanel::Instance().UpdateSelectInfo(false);
    if (removed.empty()) return ActionCompleted();
    const Callback done = Completion();  // called when the last ShowRemoved ends and drops its copy
    for (const auto& [heroID, names] : removed) {
        LogActionMisc::RecordExpire(heroID, names);
        engine::StartRoutineFor(*this, ShowRemoved(heroID, names, done));
    }
}

engine::Routine PostActionExpireCards::ShowRemoved(int32_t heroID, std::vector<std::string> names, Callback) {
    // Three names appear at heights 2, 1.25 and 0.5, with 0.6 seconds between them.
    float height = 2;
    for (const std::string& name : names) {
        // Looked up again for each name, since the hero may be gone after the wait.
        const GameHero* hero = BattleBoard::Instance().GetHero(heroID);
        if (!hero) co_return;
        CombatTexts::Instance().PopupSmallText(
            hero->GetAnchor().Transform().Position() + glm::vec3(0, height, 0), name,
            GameConfig::Instance ? GameConfig::Instance->TextRemCardColor : engine::Color());
        height -= 0.75F;
        co_await engine::Seconds(0.6);
    }
}
