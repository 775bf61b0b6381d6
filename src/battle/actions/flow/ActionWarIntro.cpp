#include "battle/actions/flow/ActionWarIntro.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattleBoxes.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "state/battles/ServerGameUser.h"
#include "state/cards/ServerCard.h"

BATTLE_ACTION("wi", ActionWarIntro);

void ActionWarIntro::DoReadJSON(const engine::Json& element) {
    const engine::Json opponent = element["oppos"][0];
    _opponentID = opponent["uID"].Int();
    for (const char* kind : {"warLevel", "warBanner", "warLandmark", "warAlly"})
        for (const auto& card : JSONSerializable::ListFromJSON<ServerCard>(opponent["warCards"][kind]))
            _warCards.push_back(card);
    _heroIDs = JSONSerializable::SimpleListFromJSON_Int(opponent["heroIDs"]);
}

void ActionWarIntro::OnPerform(bool) {
    const auto opponent = Game->Players.Get(_opponentID);
    const LevelManager::Heroes heroes = LevelManager::Instance->GetHeroes(_heroIDs);
    BattleBoxes::Instance().ShowWarIntro({.Defender = opponent ? opponent->Name : "",
                                          .Heroes = {heroes.begin(), heroes.end()},
                                          .Defence = _warCards},
                                         Completion());
}
