#pragma once
#include "gui/screens/GUIScreen.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

class ServerDeck;
namespace engine {
class Label;
}

// Every battle is loaded behind this screen: it shows a tip, requests the battle once it has faded in, and
// opens the battle when the board is complete.
class PanelLoadLevel : public GUIScreen {
  public:
    static engine::Ref<PanelLoadLevel> Instance;

    // ---- set in the scene ----
    engine::Ref<engine::Object> PanelLoad{};
    engine::Ref<engine::Object> PanelResync{};  // shown instead while a running battle is loaded again
    engine::Ref<engine::Label> LoadingTip{};
    engine::Ref<GUIScreen> BattleScreen{};

    void ShowAndLoad_NewGameSingle(int32_t areaID, int32_t deckID, const std::string& challengeMode = {});
    // The next battle in the player's current area. `updateDeck`: a deck that he has changed since the last
    // battle, or none.
    void ShowAndLoad_NewGameNextInArea(int32_t fromGameID, const std::shared_ptr<ServerDeck>& updateDeck = {},
                                       int32_t deckID = -1);
    void ShowAndLoad_NewGameWar(int32_t opponentUserID, int32_t deckID, bool testGame);
    void ShowAndLoad_ExistingGame(int32_t gameID);
    void ShowAndLoad_ResyncGame(int32_t gameID);
    void LevelLoadSucces();  // called when the board is complete
    bool IsLoading() const { return _loadCall || IsVisible(); }

    void OnAwake() override;
    void OnShowPre() override;
    void OnAnimateShowDone() override;

  private:
    void ShowAndLoad(std::function<void()> loadCall, bool resyncing = false);
    void ShowNextTip();
    void TryShowLevel();
    void ShowLevel();
    void LevelLoadFailed(bool nice, const std::string& error);

    size_t _loadingTipCounter = 0;
    std::function<void()> _loadCall{};
    bool _resyncing = false;
    bool _animateDone = false;  // this screen has faded in, and the battle is requested
    bool _levelLoaded = false;
};
