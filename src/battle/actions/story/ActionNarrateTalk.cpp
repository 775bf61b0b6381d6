#include "battle/actions/story/ActionNarrateTalk.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattleBoard.h"
#include "battle/board/BattlePanel.h"
#include "battle/board/BattleStory.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/camera/BoardView.h"
#include "battle/scene/level/GameMapObjectTag.h"
#include "battle/scene/level/GameObstacle.h"
#include "battle/scene/level/ReadTile.h"
#include "engine/input/Input.h"
#include "foundation/text/UtilString.h"
#include "state/codes/ServerConst.h"
#include "state/upward/GameView.h"

BATTLE_ACTION("nt", ActionNarrateTalk);

void ActionNarrateTalk::DoReadJSON(const engine::Json& element) {
    if (element.Has("hid")) _heroID = element["hid"].Int();
    _pos = ReadTile(element["pos"].View());
    _text = UtilString::WithLineBreaks(element["txt"].View());
    _lang = element["lan"].TextOr("");
    _details = element["d"];
}

void ActionNarrateTalk::OnPerform(bool) {
    engine::Object* speaker = FindSpeaker();
    if (!speaker) return ActionCompleted();
    ShowSpeaker();
    BattleStory::Instance().ShowBubble({.Speaker = *speaker, .Text = _text, .Style = _lang});
    BoardView::Instance().ShowSpeaker(*speaker);
    _allowSkip = true;
    BattlePanel::Instance().ModalEnable(Completion(), 0);
}

engine::Object* ActionNarrateTalk::FindSpeaker() const {
    if (const GameHero* hero = BattleBoard::Instance().GetHero(_heroID)) return &hero->SpeechPosition();
    if (!_pos) return nullptr;
    const LevelManager& board = *LevelManager::Instance;
    if (const GameObstacle* obstacle = board.GetObstacle(*_pos))
        for (GameMapObjectTag* tag : obstacle->Host().GetAllBelow<GameMapObjectTag>(engine::Parts::All))
            if (tag->Label == "speech") return &tag->Host();
    OverlayTile* tile = board.TileManager->GetTile(*_pos);
    return tile ? &tile->Host() : nullptr;
}

void ActionNarrateTalk::ShowSpeaker() const {
    BattlePanel& panel = BattlePanel::Instance();
    if (GameHero* hero = BattleBoard::Instance().GetHero(_heroID))
        panel.ShowSelectForTalk(*hero);
    else if (_details)
        panel.ShowSelectForTalk(_details["n"].TextOr(""), ServerConst::ToHeroClass(_details["c"].View()),
                                _details["p"].TextOr(""));
}

void ActionNarrateTalk::OnFrame() {
    const bool isTyping = GameView::Instance().IsChatOpen();
    if (_allowSkip && !isTyping && engine::Input::WentDown(engine::Key::Space)) ActionCompleted();
}

void ActionNarrateTalk::OnSkip(bool) {
    BattleStory::Instance().ClearBubbles(true);
    BattlePanel::Instance().HideSelectPanel();
}

void ActionNarrateTalk::OnEnded() {
    if (!std::exchange(_allowSkip, false)) return;
    BattleStory::Instance().ClearBubbles(true);
    // The speaker's panel stays while the talk goes on.
    if (NextAction && !dynamic_cast<ActionNarrateTalk*>(NextAction.Get()))
        BattlePanel::Instance().HideSelectPanel();
}
