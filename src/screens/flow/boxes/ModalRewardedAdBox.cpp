/*
 * Offers a video for a reward and reports the outcome through one of two callbacks. ClickOK sets
 * _showingAd, which holds off further clicks and cancelling, and hands ServerAds the handlers for
 * the video. A reward closes the box through AdShowSucces; a failure only frees the buttons, so
 * the player can try again or cancel. The end of the video starts LetGo, which limits the wait for
 * the reward.
 */
#include "screens/flow/boxes/ModalRewardedAdBox.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "gui/buttons/GUIButton.h"
#include "gui/screens/GUIRoot.h"
#include "state/ads/ServerAds.h"
#include "state/hub/GameManager.h"

#include <utility>

AUTHORED(ModalRewardedAdBox, GUIElement, ButtonShowAd, ClickOK, ClickCancel);

engine::Ref<ModalRewardedAdBox> ModalRewardedAdBox::Instance;

void ModalRewardedAdBox::DoAwake() {
    if (engine::BecomeInstance(*this)) Host().SetActive(false);
}

void ModalRewardedAdBox::Show_UnlockRewardCard(int32_t gameID, Callback clickOKCallback,
                                               Callback clickCancelCallback) {
    _gameID = gameID;
    _clickOKCallback = std::move(clickOKCallback);
    _clickCancelCallback = std::move(clickCancelCallback);
    _showingAd = false;
    Host().SetActive(true);
    ButtonShowAd->SetActive(true);
    ButtonShowAd->SetEnabled(true, true);
    GUIRoot::Instance->RegisterModalScreen(*this);
}

void ModalRewardedAdBox::ClickOK() {
    if (_showingAd) return;
    _showingAd = true;
    ButtonShowAd->SetInteractable(false);
    ServerAds* ads = Quillvane::GameManager::Ads();
    // The handlers hold a Ref and test it, because they may run after the box is gone.
    const auto failed = [self = engine::Ref(*this)] {
        if (self) self->AdShowFailed();
    };
    const bool asked =
        ads && ads->ShowRewardedVideo(
                   "rwc", {.AddKeys = [id = _gameID](VanePackage& package) { package.AddValue("gid", id); },
                           .Failed = failed,
                           .Ended =
                               [self = engine::Ref(*this)](bool) {
                                   if (self) self->_letGo = self->StartRoutine(self->LetGo());
                               },
                           .Rewarded =
                               [self = engine::Ref(*this), failed, id = _gameID](bool rewarded) {
                                   // A late answer counts only if the box is still open for the
                                   // same game. If it was asked for game 7 and now shows game 8,
                                   // the answer is dropped.
                                   if (self && (!self->Host().IsActive() || self->_gameID != id)) return;
                                   if (!rewarded) return failed();
                                   if (self) self->AdShowSucces();
                               }});
    // No ads object or a refused request ends like a failed video, so the button works again.
    if (!asked) AdShowFailed();
}

// Runs from the end of the video. If the server's answer has not come after 30 seconds, the buttons work
// again.
engine::Routine ModalRewardedAdBox::LetGo() {
    constexpr double LongestWait = 30;
    co_await engine::RealSeconds(LongestWait);
    AdShowFailed();
}

void ModalRewardedAdBox::AdShowSucces() {
    // Stops the time limit, so it cannot fire into a later showing of the box.
    _letGo.Stop();
    _showingAd = false;
    Close(_clickOKCallback);
}

void ModalRewardedAdBox::AdShowFailed() {
    _letGo.Stop();
    _showingAd = false;
    ButtonShowAd->SetInteractable(true);
}

void ModalRewardedAdBox::ClickCancel() {
    if (!_showingAd) Close(_clickCancelCallback);
}

void ModalRewardedAdBox::Close(Callback& answer) {
    // Takes the callback out first, since answer refers to one of the two members cleared next. It
    // runs last, after the box has closed, so it may open the box again with new callbacks without
    // losing them.
    const Callback chosen = std::exchange(answer, nullptr);
    _clickOKCallback = _clickCancelCallback = nullptr;
    Hide();
    if (chosen) chosen();
}
