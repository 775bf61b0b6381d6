#include "screens/battle/rewards/RewardScreen.h"

#include "state/battles/ServerGame.h"

#include <utility>

bool RewardScreen::ShouldShow(const std::shared_ptr<ServerGame>& game, const engine::Json& claim) {
    Game = game;
    RewardJSON = claim;
    return ShouldShow();
}

void RewardScreen::Show(Callback done) {
    _callback = std::move(done);
    _completed = false;
    DoShow();
}

void RewardScreen::Complete() {
    _completed = true;
    CancelCalls();
    const Callback callback = std::exchange(_callback, nullptr);
    if (callback) callback();
}
