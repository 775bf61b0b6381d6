#pragma once
#include "engine/core/Upward.h"
#include "foundation/records/JSONSerializable.h"
#include "state/codes/HelpTrigger.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

class ServerCard;

// What the records need from the screens, whose code lies above theirs. Without screens, as in tests, the
// defaults below hold.
class GameView : public engine::Upward<GameView> {
  public:
    virtual ~GameView() = default;

    virtual int32_t BattleOfPremiumOffer() { return 0; }  // battle whose summary offers premium; 0: none
    virtual void ShowMainMenu() {}
    virtual void RegisterHelpTrigger(HelpTrigger) {}
    virtual void ShowNextHelp(const std::function<void()>& done) {  // calls `done` at once if no help waits
        if (done) done();
    }
    virtual void ShowHelp(HelpTrigger) {}  // shows the help now, even if the player has seen it before
    // Announces a completed quest, then calls `done`. Not to be called during another announcement.
    virtual void ShowQuestCompleted(const std::string& /*title*/, const std::string& /*text*/,
                                    const std::function<void()>& /*done*/) {}
    virtual bool IsQuestCompletedPlaying() { return false; }
    virtual void ShowAdOverlay(bool /*show*/) {}
    // Shows cards that the player has got without seeing them.
    virtual void TurnOver(const RecordList<ServerCard>&) {}
    // Renders the faces of cards that will soon be shown.
    virtual void QueueCardFaces(const RecordList<ServerCard>&) {}
    virtual void SetTapTiming(float /*seconds*/, float /*distanceSquared*/) {}
    virtual void RefreshChatPanel() {}
    virtual bool IsChatOpen() { return false; }
};
