#pragma once
#include "battle/board/BattlePanel.h"
#include "engine/core/Color.h"
#include "engine/core/Event.h"
#include "gui/screens/GUIScreen.h"
#include "screens/battle/panel/OpenCardPlace.h"
#include "screens/battle/panel/TapWait.h"
#include "screens/battle/panel/Toasts.h"

#include <memory>
#include <string>
#include <utility>
#include <vector>

class GUIButton;
class GUICardListPlayerHand;
class GUIConsumable;
class GUIDeckAnimator;
class GUIEndGameTips;
class HeroStatsPanel;
class ServerGame;
class UIFader;
namespace engine {
class Image;
class Label;
class ScrollView;
}  // namespace engine

// The screen around a battle. The board tells it through BattlePanel what to show, and gets the player's
// taps. It has no rules of the game.
//
// Its source files: PanelInGame (the screen), PanelInGameTaps (taps on the board), PanelInGameHeroes (the
// hero whom the player looks at), PanelInGameCards (hand, card display, potions), PanelInGameTurn (end of
// turn and counters), PanelInGameLook (parts that the board shows and hides), PanelInGameEnd (after the last
// turn).
class PanelInGame : public GUIScreen,
                    public BattlePanel,
                    public TapWait::Screen,
                    public OpenCardPlace::Screen,
                    public Toasts::Screen {
  public:
    using Part = engine::Ref<engine::Object>;
    using LabelPart = engine::Ref<engine::Label>;
    using ImagePart = engine::Ref<engine::Image>;
    using Fader = engine::Ref<UIFader>;
    static engine::Ref<PanelInGame> Instance;

    engine::Event<> OnHeroSelectionChanged{};  // also raised when the selected hero's numbers change

    // ---- set in the layout, together with what the three `Screen` classes above have ----
    Fader InterfacePanel{}, GameModeInterfacePanel{};
    Fader LoadingFader{};  // shown when the answer to the player's order takes long
    Part TutorialIngameContainer{}, DreamOverlay{}, ButtonSkip{};
    std::vector<Part> OverBoard{};       // opaque parts: no figure is visible behind them
    std::vector<Part> SmallOverBoard{};  // figures may stand behind these small parts; hints keep off them

    engine::Ref<HeroStatsPanel> SelectInfoPanel{};
    LabelPart SelectedEffects{};  // the cards that lie on the selected hero; to hide it, hide its parent
    Part NextHeroFarCorner{};     // next-hero buttons: from the hero nearest to this corner to the farthest
    engine::Ref<GUIScreen> PanelHeroInfo{}, PanelGameLog{}, PanelPauseMenu{};
    LabelPart GameLogText{};
    engine::Ref<engine::ScrollView> GameLogScroll{};

    engine::Ref<GUICardListPlayerHand> PlayerCardList{};
    Part CastCardGlimmerContainer{};
    Part ConsumableContainer{}, ConsumableHealGlow{};  // the glow invites the player to heal
    std::vector<engine::Ref<GUIConsumable>> ConsumableCards{};
    engine::Ref<GUIDeckAnimator> DeckAnimator{};

    Part ButtonMoveConfirm{};  // shown while a tile waits for its second tap
    engine::Ref<GUIButton> ButtonEndTurn{};
    ImagePart ButtonEndTurnImage{};
    std::vector<Part> GlowEndTurn{};        // shown when the player's heroes have nothing left to do
    engine::Color CornerButtonGlowColor{};  // End Turn's colour in the enemy's turn, or while a hero can act
    LabelPart GameObjective{}, GameTimerLabel{}, HandLimit{};  // to hide one, hide its parent
    LabelPart PlayerDeckSize{}, PlayerDiscardSize{};
    LabelPart OpponentHandCount{};  // hidden while the opponent has no cards in hand
    Part OpponentCards{};           // card backs: one shows for each card in the opponent's hand
    Part PluginWavesContainer{}, PluginWavesMoreNextTurn{};
    LabelPart PluginWavesLabelWaveCurrent{};
    ImagePart PluginWavesTimeCircleBack{}, PluginWavesTimeCircleFront{};

    engine::Ref<GUIEndGameTips> EndGameTips{};
    Part LoadMessageRewardsPanel{}, LoadMessageRewardsBusy{}, LoadMessageRewardsRetryButton{};
    LabelPart LoadMessageRewardsLabel{};
    Part ModalPanelContinueButtons{};
    Part ModalInterfacesContainer{};  // holds the shop, the deck shuffle and similar boxes

    // ---- the screen ----
    void OnAwake() override;
    void OnShow(bool wasVisible) override;
    void OnHide(bool wasVisible) override;
    void OnFrame() override;
    void OnTimerEachSecond() override;
    void OnDestroyed() override { BattlePanel::Forget(*this); }
    // Whether this screen's battle is still on the board, even if the player looks at another screen.
    bool HasBattle() const;
    bool IsAway() const override;
    bool ShowResourcesBar() const override;
    std::optional<::Music> GetMusic() const override;
    std::optional<::Music> GetMusic() override { return std::as_const(*this).GetMusic(); }
    void GoBack() override { GUIScreen::ClickBack(); }
    void ClickBack() override { ClickPauseMenu(); }
    void ClickBackKey() override;
    void ClickPauseMenu() { PanelPauseMenu->Show(); }
    void ClickMainMenu();
    void ClickGameLog();
    void ClickSkip();

    // ---- taps ----
    int32_t ModalEnable(Callback tapped, float seconds) override;
    int32_t CurrentWait() const { return _tapWait.Current(); }
    void ModalDisable(int32_t wait = 0) override;
    void ModalPress();
    void ModalClick() { _tapWait.Tap(IsTold()); }
    void ShowClickToContinue(bool show, const std::string& text = {}) override {
        _tapWait.ShowClickToContinue(show, text);
    }
    void DoClick() override;
    size_t MeaningOfClick(glm::vec2 at) const override;
    bool ClickOnlyLeadsOn() const override;
    bool DoLongClick() override;
    void DoHoldDown() override;
    void StopHoldDown() override;

    // ---- heroes ----
    void UpdateSelectInfo(bool newSelection, GameHero* hero = nullptr) override;
    void SelectNearestHero() override;
    void ClickNextHero(bool enemy);
    void ClickHeroInfo(GameHero* hero = nullptr) override;
    engine::Ref<GameHero> HeroOfInfo{};  // the hero that the hero info shows; none: the selected one
    void ShowSelectForTalk(GameHero& hero) override;
    void ShowSelectForTalk(const std::string& name, HeroClass heroClass,
                           const std::string& portrait) override;
    void HideSelectPanel() override;

    // ---- cards ----
    void ShowPlayerCards() override;
    void HidePlayerCards(const std::string& message) override;
    void PlayerCardListEnabled(bool enabled);
    void DisplayCards(const Cards& cards) override;
    GUICardListDisplay* DisplayCardsInfo(const std::string& title, const Cards& cards) override;
    GUICardListDisplay* DisplayCardsTrigger(const Cards& cards) override;
    GUICardListDisplay* DisplayCardsDraw(const std::string& title, const Cards& cards) override;
    GUICardListDisplay* DisplayCardsReplay(const Cards& cards) override;
    GUICardListDisplay* CardDisplay() override { return DisplayCard.Get(); }
    bool CastDisplayedCard(const std::shared_ptr<ServerCard>& card, bool complete, Callback done) override;
    void DisplayDiscardCards(std::function<void(const Cards&)> chosen, int32_t number,
                             const Cards& cards) override;
    void ReplayDiscardedCards(const Discard& discard, Callback done) override;
    void AddDiscardToDeckCard(const std::shared_ptr<ServerCard>& card) override;
    engine::Object* GlimmerPlace() override { return CastCardGlimmerContainer.Get(); }
    void RefreshConsumableCards();
    void ClickConsumable(const std::string& group);

    // ---- the turn ----
    void RefreshEndTurnButton(bool enabled) override;
    void RotateEndTurn(bool rotate) override;
    void ClickEndTurn();
    void ClickMoveConfirm();  // counts as the second tap on the tile
    void RefreshUserGamesData() override;
    void RefreshGameObjective() override;
    void RefreshPluginWaves() override;

    // ---- the look ----
    void ShowInterfaces(const Interfaces& shown) override;
    void ShowSkip(bool show) override;
    void ShowLoadingFader(bool show) override;
    void ShowToast(const Toast& toast) override { Toasts.Show(toast); }
    void HideToast(ToastKind kind) override { Toasts.Hide(kind); }
    ::Toasts Toasts{*this};
    void EndPlay() override;
    engine::Object* PopupPlace() override;
    std::vector<engine::Rect> Covered() const override;
    std::vector<engine::Rect> Signs() const override;

    // ---- after the last turn ----
    void ShowLoadRewards(const std::string& text) override;
    void ShowLoadRewardsRetry(const std::string& text, Callback retry) override;
    void HideLoadRewards();
    void ClickLoadRewardsMessageRetry();
    void ShowContinuePanel(Callback goOn, Callback modifyDeck) override;
    void ClickContinuePanelContinue();
    void ClickContinuePanelModify();

  private:
    void BeginBattle();
    void EndBattle();
    void HideLeftovers();
    void ShowHero(GameHero& hero);
    void ShowEffectsOn(const GameHero& hero);
    void ShowSpeaker();
    void FilterHand(GameHero* hero);
    void OpenHand(bool open);
    void LiftHand();  // in the enemies' turn the hand is down, so that it hides no heroes
    bool IsHandNeeded() const;
    void TellOfUselessPotion(const Cards& cards);
    bool IsTold() const;
    void DoEndTurn();
    void ShowHandLimit(bool show);
    // an empty text hides the label's parent
    static void ShowLine(const LabelPart& label, const std::string& text);
    void LeaveContinuePanel(Callback PanelInGame::*answer);

    std::shared_ptr<ServerGame> _game{};  // the battle, until it has left the board
    int32_t _load = 0;
    bool _endTurnReady = false, _endTurnEnabled = true, _isOver = false;
    bool _isHandOpen = true;
    Callback _loadMessageRetryCallback{};
    Callback _callbackContinueContinue{}, _callbackContinueModify{};

    TapWait _tapWait{*this};
    OpenCardPlace _openCard{*this};
};
