/*
 * Connects the player's records with the screens: each method forwards to a screen or box if that
 * exists, and otherwise does nothing or returns a neutral value such as 0 or false. On start it
 * also registers the answers for test scripts and reports screen changes to ScreenWatch. Only the
 * quest popup is created here, as a copy of a template.
 */
#include "screens/flow/view/ShownGameView.h"

#include "cards/face/CardScreenGrabber.h"
#include "engine/authored/Registry.h"
#include "gui/boxes/PopupAnimText.h"
#include "gui/screens/GUIRoot.h"
#include "gui/screens/GUIScreen.h"
#include "net/status/ScreenWatch.h"
#include "screens/battle/rewards/PanelGameSummary.h"
#include "screens/flow/boxes/ModalAdPanel.h"
#include "screens/flow/help/Tutorial.h"
#include "screens/flow/menu/PanelReady.h"
#include "screens/flow/view/BattleQuestions.h"
#include "screens/flow/view/PlayerQuestions.h"
#include "screens/shared/PackCards.h"
#include "screens/social/chat/ModalChatPanel.h"

AUTHORED(ShownGameView, Component, QuestPopup);

void ShownGameView::OnStarted() {
    BattleQuestions::Answer();
    PlayerQuestions::Answer();
    // The handler is added under `this` as its owner but captures nothing, since ScreenWatch::Tell
    // needs only the screen.
    if (GUIRoot::Instance)
        GUIRoot::Instance->OnScreenChanged.Add(this, [](GUIScreen* screen) { ScreenWatch::Tell(screen); });
}

int32_t ShownGameView::BattleOfPremiumOffer() {
    // 0 means that there is no summary panel and therefore no battle to name.
    return PanelGameSummary::Instance ? PanelGameSummary::Instance->GetGameIDForPremium() : 0;
}

void ShownGameView::ShowMainMenu() {
    if (PanelReady::Instance) PanelReady::Instance->Show();
}

void ShownGameView::RegisterHelpTrigger(HelpTrigger trigger) { Tutorial::RegisterTrigger(trigger); }

void ShownGameView::ShowNextHelp(const std::function<void()>& done) {
    // Without a Tutorial the base class receives `done`, so the callback is not simply dropped
    // here.
    if (Tutorial::Instance)
        Tutorial::Instance->ShowTutorial(done);
    else
        GameView::ShowNextHelp(done);
}

void ShownGameView::ShowHelp(HelpTrigger trigger) {
    if (Tutorial::Instance) Tutorial::Instance->ForceShowTutorial(trigger);
}

void ShownGameView::ShowQuestCompleted(const std::string& title, const std::string& text,
                                       const std::function<void()>& done) {
    engine::Object* place = Host().Find("OverBoxes");
    // While one popup is playing, a second request is ignored, not queued, and its `done` is not
    // stored. The same holds if the template or the place is missing.
    if (!QuestPopup || !place || IsQuestCompletedPlaying()) return;
    _questPopup = engine::Copy(QuestPopup->Host(), place).Get<PopupAnimText>();
    // The callback is set before Init, so it is already in place when the popup gets its texts.
    _questPopup->DoneCallback = done;
    _questPopup->Init(title, text);
}

// Also false before the first popup, when the reference is still empty.
bool ShownGameView::IsQuestCompletedPlaying() { return _questPopup && _questPopup->IsPlaying; }

void ShownGameView::ShowAdOverlay(bool show) {
    if (!ModalAdPanel::Instance) return;
    if (show)
        ModalAdPanel::Instance->Show();
    else
        ModalAdPanel::Instance->Hide();
}

void ShownGameView::TurnOver(const RecordList<ServerCard>& cards) {
    if (PackCards::Instance) PackCards::Instance->ShowCards(cards, {});
}

void ShownGameView::QueueCardFaces(const RecordList<ServerCard>& cards) {
    if (CardScreenGrabber::Instance) CardScreenGrabber::Instance->EnqueueCards(cards);
}

// The distance is squared, so a limit of 20 is passed as 400.
void ShownGameView::SetTapTiming(float seconds, float distanceSquared) {
    if (!GUIRoot::Instance) return;
    GUIRoot::Instance->ClickCutoffTimer = seconds;
    GUIRoot::Instance->ClickCutoffDistance = distanceSquared;
}

void ShownGameView::RefreshChatPanel() {
    if (ModalChatPanel::Instance) ModalChatPanel::Instance->RefreshOptions();
}

// The panel can exist while it is closed, so its host must be active as well.
bool ShownGameView::IsChatOpen() {
    return ModalChatPanel::Instance && ModalChatPanel::Instance->Host().IsActive();
}
