#include "screens/battle/panel/PanelInGame.h"

#include "battle/board/BattleBoard.h"
#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/ui/Label.h"
#include "gui/elements/UIFader.h"
#include "gui/screens/InGameMessage.h"
#include "state/battles/ServerGame.h"

AUTHORED(PanelInGame, GUIScreen, ModalScreen, LabelClickToContinue, InterfacePanel, GameModeInterfacePanel,
         LoadingFader, TutorialIngameContainer, DreamOverlay, ButtonSkip, Message, CardMessage, WaveMessage,
         BloodMessage, RulesMessage, GlowMessage, LoadMessageRewardsPanel, LoadMessageRewardsBusy,
         LoadMessageRewardsRetryButton, LoadMessageRewardsLabel, ModalPanelContinueButtons,
         ModalInterfacesContainer, ModalClick, ClickLoadRewardsMessageRetry, ClickContinuePanelContinue,
         ClickContinuePanelModify);

engine::Ref<PanelInGame> PanelInGame::Instance;

void PanelInGame::OnAwake() {
    if (engine::BecomeInstance(*this)) BattlePanel::Use(this);
}

// It also comes back from the screens below it, and the battle goes on.
void PanelInGame::OnShow(bool) {
    if (_game) return;
    _game = BattleBoard::Instance().Game();
    InterfacePanel->SetOpacity(0);
    ShowSkip(false);
    ShowLoadingFader(false);
    ShowInterfaces({.Dream = false});
    for (const ToastPart& toast :
         {Message, CardMessage, WaveMessage, BloodMessage, RulesMessage, GlowMessage})
        toast->Hide();
    HideLoadRewards();
    ModalPanelContinueButtons->SetActive(false);
    ShowClickToContinue(false);
    ModalDisable();
    BattleBoard::Instance().ShowAndStart();
}

void PanelInGame::OnHide(bool) {
    for (engine::Object* child : ModalInterfacesContainer->Children())
        for (GUIElement* element : child->GetAll<GUIElement>()) element->Hide();
    _game = nullptr;
}
