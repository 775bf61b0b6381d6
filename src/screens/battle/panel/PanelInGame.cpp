#include "screens/battle/panel/PanelInGame.h"

#include "battle/board/BattleStory.h"
#include "battle/scene/LevelManager.h"
#include "cards/hand/GUICardListDiscard.h"
#include "cards/hand/GUICardListDisplay.h"
#include "cards/hand/GUICardListPlayerHand.h"
#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "foundation/look/EffectConfig.h"
#include "gui/buttons/GUIButton.h"
#include "gui/elements/UIFader.h"
#include "gui/screens/InGameMessage.h"
#include "screens/battle/panel/GUIConsumable.h"
#include "screens/battle/panel/GUIDeckAnimator.h"
#include "screens/battle/panel/GUIEndGameTips.h"
#include "screens/battle/panel/ScreenOfBattle.h"
#include "screens/shared/HeroStatsPanel.h"
#include "state/cards/ServerCard.h"

AUTHORED(PanelInGame, GUIScreen, ModalScreen, LabelClickToContinue, InterfacePanel, GameModeInterfacePanel,
         LoadingFader, TutorialIngameContainer, DreamOverlay, ButtonSkip, OverBoard, SmallOverBoard, Message,
         CardMessage, WaveMessage, BloodMessage, RulesMessage, GlowMessage, VictoryMessage, DefeatMessage,
         SelectInfoPanel, SelectedEffects, NextHeroFarCorner, PanelHeroInfo, PanelGameLog, PanelPauseMenu,
         GameLogText, GameLogScroll, DisplayCard, PlayerCardList, HandRoom, CastCardGlimmerContainer,
         ConsumableContainer, ConsumableHealGlow, ConsumableCards, DeckAnimator, ButtonMoveConfirm,
         ButtonEndTurn, ButtonEndTurnImage, GlowEndTurn, CornerButtonGlowColor, GameObjective, GameTimerLabel,
         HandLimit, PlayerDeckSize, PlayerDiscardSize, OpponentHandCount, OpponentCards, PluginWavesContainer,
         PluginWavesMoreNextTurn, PluginWavesLabelWaveCurrent, PluginWavesTimeCircleBack,
         PluginWavesTimeCircleFront, EndGameTips, LoadMessageRewardsPanel, LoadMessageRewardsBusy,
         LoadMessageRewardsRetryButton, LoadMessageRewardsLabel, ModalPanelContinueButtons,
         ModalInterfacesContainer, ModalPress, ModalClick, ClickPauseMenu, ClickMainMenu, ClickGameLog,
         ClickSkip, ClickNextHero, ClickEndTurn, ClickMoveConfirm, ClickLoadRewardsMessageRetry,
         ClickContinuePanelContinue, ClickContinuePanelModify);

engine::Ref<PanelInGame> PanelInGame::Instance;

void PanelInGame::OnAwake() {
    if (!engine::BecomeInstance(*this)) return;
    BattlePanel::Use(this);
    HideSelectPanel();
    DisplayCard->Host().SetActive(false);
    PlayerCardList->Init(*DisplayCard);
    DisplayCard->DisplayHide.Add(this, [] {
        if (LevelManager::Instance) LevelManager::Instance->Choice.MarkOwnTargets();
    });
    SelectInfoPanel->OnClickHeroInfo.Add(this, [this] { ClickHeroInfo(); });
}

// ---- from one battle to the next --------------------------------------------------------------------------

namespace {

int32_t LoadOfBoard() { return LevelManager::Instance ? LevelManager::Instance->Load() : 0; }

}  // namespace

bool PanelInGame::HasBattle() const {
    return _game && _load == LoadOfBoard() && RunningBattle::Instance().CurrentBattle() == _game->GameID;
}

bool PanelInGame::IsAway() const { return !IsVisible() && ScreenOfBattle() == this; }

bool PanelInGame::ShowResourcesBar() const { return HasBattle() && LevelManager::Instance->ShowsCurrency(); }

// Also called when the player comes back from another screen, such as the menu: then the same battle goes on.
void PanelInGame::OnShow(bool) {
    if (_game && _game == BattleBoard::Instance().Game() && _load == LoadOfBoard()) return;
    if (_game) EndBattle();
    BeginBattle();
    BattleBoard::Instance().ShowAndStart();
}

void PanelInGame::OnHide(bool) {
    if (!HasBattle()) EndBattle();
}

void PanelInGame::BeginBattle() {
    _game = BattleBoard::Instance().Game();
    _load = LoadOfBoard();
    _isOver = false;
    if (_game)
        _game->GameUpdated.Add(this, [this] {
            RefreshEndTurnButton(_endTurnEnabled);
            LiftHand();
        });
    LiftHand();
    if (LevelManager::Instance)
        PlayerCardList->SetList(MakeListObjects(LevelManager::Instance->Table.PlayerHand()));
    HideLeftovers();
    RefreshPluginWaves();
    ModalDisable();  // also enables End Turn
    RefreshUserGamesData();
    RefreshGameObjective();
    BattleStory::Instance().ClearTextBox();
    BattleStory::Instance().ClearBubbles(false);
    BattleStory::Instance().HideDialogue();
}

void PanelInGame::HideLeftovers() {
    Toasts.Clear();
    HideSelectPanel();
    DisplayCard->Hide();
    InterfacePanel->SetOpacity(0);
    ShowSkip(false);
    ShowLoadingFader(false);
    ShowInterfaces({.Dream = false});
    HideLoadRewards();
    ShowClickToContinue(false);
    ShowLine(GameTimerLabel, {});
    ModalPanelContinueButtons->SetActive(false);
    EndGameTips->Host().SetActive(false);
    DeckAnimator->Hide();
}

void PanelInGame::EndBattle() {
    if (_game) _game->GameUpdated.Remove(this);
    for (engine::Object* child : ModalInterfacesContainer->Children())
        for (GUIElement* element : child->GetAll<GUIElement>()) element->Hide();
    if (GUICardListDiscard::Instance) GUICardListDiscard::Instance->Forget();
    DisplayCard->Clear();
    PlayerCardList->Clear();
    _game = nullptr;
}

void PanelInGame::OnFrame() {
    _tapWait.Count(IsTold());
    ButtonMoveConfirm->SetActive(!!BoardChoice::OfBoard().Tile);
    Toasts.MakeRoom();
    _openCard.MakeRoom();
}

// ---- buttons ----------------------------------------------------------------------------------------------

void PanelInGame::ClickMainMenu() {
    if (LevelManager::Instance) LevelManager::Instance->LeaveGame({});
}

void PanelInGame::ClickSkip() {
    if (LevelManager::Instance) LevelManager::Instance->Queue.SkipActions();
}

void PanelInGame::ClickGameLog() {
    if (!LevelManager::Instance) return;
    const std::string log = LevelManager::Instance->Log.GetLog();
    GameLogText->SetText(log.empty() ? "Nothing has happened yet." : log);
    PanelGameLog->Show();
    engine::Layout::NowAll();  // gives the text its height, which SetVertical needs to find its end
    GameLogScroll->SetVertical(0);
}

// The music that the board names, at the board's volume or else at the screen's. If the board names none, the
// music of the screen.
std::optional<::Music> PanelInGame::GetMusic() const {
    const LevelManager* board = LevelManager::Instance.Get();
    const auto music =
        board && !board->MusicName.empty() ? EffectConfig::GetMusic(board->MusicName) : nullptr;
    if (!music) return GUIScreen::GetMusic();
    return ::Music(music,
                   board->MusicVolume < 1 ? MusicVolume : static_cast<float>(board->MusicVolume) / 100);
}
