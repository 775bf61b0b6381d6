/*
 * Finds out where a speaker's words come from and which portrait goes with them. Both questions
 * try the unit first; only without one do the position and the details from the JSON count.
 */
#include "battle/actions/story/Speaker.h"

#include "battle/board/BattleBoard.h"
#include "battle/board/BattlePanel.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/level/GameMapObjectTag.h"
#include "battle/scene/level/GameObstacle.h"
#include "battle/scene/level/ReadTile.h"
#include "state/codes/ServerConst.h"

void Speaker::Read(const engine::Json& element) {
    // Without `hid` the ID stays at -1.
    if (element.Has("hid")) _heroID = element["hid"].Int();
    _pos = ReadTile(element["pos"].View());
    _details = element["d"];
}

engine::Object* Speaker::Find() const {
    // From the most exact place to the least: the unit's speech position, a part of the obstacle
    // tagged "speech", then the tile itself. An obstacle without such a tag falls through to its
    // tile.
    if (const GameHero* hero = BattleBoard::Instance().GetHero(_heroID)) return &hero->SpeechPosition();
    if (!_pos) return nullptr;
    const LevelManager& board = *LevelManager::Instance;
    if (const GameObstacle* obstacle = board.GetObstacle(*_pos))
        for (GameMapObjectTag* tag : obstacle->Host().GetAllBelow<GameMapObjectTag>(engine::Parts::All))
            if (tag->Label == "speech") return &tag->Host();
    OverlayTile* tile = board.TileManager->GetTile(*_pos);
    return tile ? &tile->Host() : nullptr;
}

// Shows nothing for a speaker who is neither a unit nor has details; the talk itself can still go
// on.
void Speaker::Introduce() const {
    BattlePanel& panel = BattlePanel::Instance();
    if (GameHero* hero = BattleBoard::Instance().GetHero(_heroID))
        panel.ShowSelectForTalk(*hero);
    else if (_details)
        panel.ShowSelectForTalk(_details["n"].TextOr(""), ServerConst::ToHeroClass(_details["c"].View()),
                                _details["p"].TextOr(""));
}
