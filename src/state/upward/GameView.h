#pragma once
#include "engine/core/Upward.h"
#include "foundation/records/JSONSerializable.h"
#include "state/codes/HelpTrigger.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

class ServerCard;

// What the records ask of the screens, which lie above them. Without an implementation it does nothing. More
// is added here by the record that needs it.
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
    // Not while one is playing; `done` when it has played to its end.
    virtual void ShowQuestCompleted(const std::string& /*title*/, const std::string& /*text*/,
                                    const std::function<void()>& /*done*/) {}
    virtual bool IsQuestCompletedPlaying() { return false; }
    virtual void ShowAdOverlay(bool /*show*/) {}
    // The player has got them, and does not know it.
    virtual void TurnOver(const RecordList<ServerCard>&) {}
    virtual void QueueCardFaces(const RecordList<ServerCard>&) {}  // they are shown soon
    virtual void SetTapTiming(float /*seconds*/, float /*distanceSquared*/) {}
    virtual void RefreshChatPanel() {}
    virtual bool IsChatOpen() { return false; }
};
