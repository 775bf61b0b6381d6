#include "screens/battle/rewards/RewardScreen.h"

#include "engine/core/Log.h"
#include "gui/models/ModelDisplayer.h"
#include "gui/screens/GUIScreen.h"
#include "state/battles/ServerGame.h"

#include <utility>

bool RewardScreen::ShouldShow(const std::shared_ptr<ServerGame>& game, const engine::Json& claim) {
    Game = game;
    RewardJSON = claim;
    bool shows = false;
    engine::Guard("reading rewards", [&] { shows = ShouldShow(); });
    if (!shows) Complete();
    return shows;
}

void RewardScreen::Show(Callback done) {
    _callback = std::move(done);
    _completed = false;
    // A page that fails must not keep the player from what follows.
    if (!engine::Guard("showing rewards", [this] { DoShow(); })) Complete();
}

void RewardScreen::Complete() {
    _completed = true;
    CancelCalls();
    const Callback callback = std::exchange(_callback, nullptr);
    if (callback) callback();
}

void RewardScreen::Hide() {
    _callback = nullptr;
    CancelCalls();
    Host().SetActive(false);
    if (ModelDisplayer::Instance) ModelDisplayer::Instance->Disable(Host().GetAbove<GUIScreen>());
}
