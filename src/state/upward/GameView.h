#pragma once
#include "engine/core/Upward.h"
#include "foundation/records/JSONSerializable.h"
#include "state/codes/HelpTrigger.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

class ServerCard;

// What the records need from the screens, which lie above them. Without an implementation these functions do
// nothing.
class GameView : public engine::Upward<GameView> {
  public:
    virtual ~GameView() = default;

    virtual int32_t BattleOfPremiumOffer() { return 0; }  // whose summary offers the premium account
    virtual void ShowMainMenu() {}
    virtual void RegisterHelpTrigger(HelpTrigger) {}
    virtual void ShowNextHelp(const std::function<void()>& done) {  // at once if none waits
        if (done) done();
    }
    virtual void ShowHelp(HelpTrigger) {}  // now, whether the player has seen it or not
    // Not to be called while one is playing. `done` is called when it has ended.
    virtual void ShowQuestCompleted(const std::string& /*title*/, const std::string& /*text*/,
                                    const std::function<void()>& /*done*/) {}
    virtual bool IsQuestCompletedPlaying() { return false; }
    virtual void ShowAdOverlay(bool /*show*/) {}
    // Shows cards that the player has got without seeing them.
    virtual void TurnOver(const RecordList<ServerCard>&) {}
    // Renders the faces ahead, as they are shown soon.
    virtual void QueueCardFaces(const RecordList<ServerCard>&) {}
    virtual void SetTapTiming(float /*seconds*/, float /*distanceSquared*/) {}
    virtual void RefreshChatPanel() {}
    virtual bool IsChatOpen() { return false; }
};
