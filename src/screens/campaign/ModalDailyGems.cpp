/*
 * Shows the gems of the day and claims them from the server. Show reads the event's id and the
 * amount from a JSON message; Claim sends the order and at once books the gems and counts the
 * number in the box down to 0. The box closes by itself when both the answer and the count are
 * done, in either order. A refusal takes the gems back and allows another try.
 */
#include "screens/campaign/ModalDailyGems.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/Tween.h"
#include "engine/data/Json.h"
#include "engine/ui/Label.h"
#include "foundation/sound/AudioUtil.h"
#include "foundation/sound/SoundConfig.h"
#include "foundation/text/Util.h"
#include "gui/buttons/GUIButton.h"
#include "gui/screens/GUIRoot.h"
#include "net/connector/VaneConnector.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"
#include "state/upward/CurrencyBar.h"

#include <cmath>
#include <utility>

AUTHORED(ModalDailyGems, GUIElement, LabelTimeLeft, LabelGemCount, SoundShow, Claim, ClickScreen);

engine::Ref<ModalDailyGems> ModalDailyGems::Instance;

namespace {

constexpr float CountSeconds = 2;

}  // namespace

void ModalDailyGems::Show(const std::string& message, std::function<void()> done) {
    engine::LogInfo("DAILY GEMS: " + message);
    Host().SetActive(true);
    FadeIn(true);
    _doneCallback = std::move(done);
    AudioUtil::PlayClip2D(SoundShow, 1);
    _claiming = _claimOK = _animOK = false;
    Hold(false);
    _eventID = {};
    _gems = 0;
    int timeLeft = 0;
    // The fields are cleared before this, so whatever the message does not yield stays empty or 0.
    engine::Guard("daily gems", [&] {
        const engine::Json text = engine::Json::Parse(message);
        _eventID = text["claim"]["id"].TextOr("");
        _gems = text["rws"]["v"].Int();
        timeLeft = text["tl"].Int();
    });
    MayHide(_eventID.empty());  // without an id there is nothing to claim
    UpdateGems(_gems);
    LabelTimeLeft->SetText(Util::ToGUI(timeLeft));
}

void ModalDailyGems::UpdateGems(int count) {
    LabelGemCount->SetText(Util::ToGUI(count) + "\n<size=-80>Gems");
}

// ---- the claim --------------------------------------------------------------------------------------------

void ModalDailyGems::Claim() {
    // Ignores further taps during a claim and after a success. A refusal leaves both flags false,
    // so the player can try again.
    if (_claiming || _claimOK) return;
    engine::LogInfo("CLAIM DAILY GEMS");
    const PackagePointer package = VanePackage::Make("play", OrderKind::Payment);
    package->AddValue("a", "timedEvent");
    package->AddValue("do", "claim");
    package->AddValue("teid", _eventID);
    package->SyncLockKey = "gemsTime";
    package->CallbackSuccess = [self = engine::Ref(*this)](VanePackage&) {
        if (self) self->Claimed();
    };
    package->CallbackError = [self = engine::Ref(*this)](VanePackage& refused) {
        // The refusal, the rollback and the currency bar concern the player's balance, so they
        // come before the test whether the box still exists.
        VaneConnector::ShowRefusal(refused, "Claim Failed");
        refused.DoRollback();
        CurrencyBar::Instance().RefreshCurrencies();
        if (!self) return;
        // After a lost answer, the player's data bring the gems or offer them again.
        if (refused.IsLostOrder())
            self->Claimed();
        else
            self->ClaimFailed();
    };
    // Books the gems and notes the opposite for DoRollback: 30 gems add 30 to Gold2 and -30 to
    // RollbackGems. The lambda captures locals by reference, so it must not be called after Claim
    // has returned.
    const bool isSent = Quillvane::GameManager::Instance->Payments.Send(package, [&] {
        Quillvane::GameManager::Campaign()->Gold2 += _gems;
        package->RollbackGems += -_gems;
    });
    if (!isSent) return;
    _claiming = true;
    _animOK = false;
    Hold(true);
    MayHide(false);
    SoundConfig::Play(&SoundConfig::LootGemsSound);
    CurrencyBar::Instance().RefreshCurrencies();
    engine::Tweens::Value(*this, "gems", static_cast<float>(_gems), 0, CountSeconds,
                          [this](float left) { UpdateGems(static_cast<int>(std::lround(left))); },
                          {.Curve = engine::Ease::CubicOut, .Done = [this] { AnimDone(); }});
}

void ModalDailyGems::Claimed() {
    if (!std::exchange(_claiming, false)) return;  // the box has been closed meanwhile
    _claimOK = true;
    ClaimDone();
}

void ModalDailyGems::AnimDone() {
    _animOK = true;
    ClaimDone();
}

// Reached from the answer and from the end of the count; whichever comes second finds both flags
// set and closes the box.
void ModalDailyGems::ClaimDone() {
    const auto print = [](bool is) { return is ? "True" : "False"; };
    engine::LogInfo(std::string("ClaimDone! ") + print(_claimOK) + " " + print(_animOK));
    if (_claimOK && _animOK) Hide();
}

void ModalDailyGems::ClaimFailed() {
    _claiming = false;
    MayHide(true);
    engine::Tweens::Stop(Host(), "gems");
    // The count never changes _gems, so the full amount can return from wherever the number stood.
    UpdateGems(_gems);
}

// ---- its end ----------------------------------------------------------------------------------------------

void ModalDailyGems::MayHide(bool may) {
    _canHide = may;
    // HearsBack depends on _canHide, so the standard buttons must be refreshed with each change.
    GUIRoot::Instance->RefreshStandardButtons();
}

void ModalDailyGems::ClickScreen() {
    if (HearsBack()) Hide();
}

void ModalDailyGems::OnHide() {
    _claiming = false;
    // The callback is taken out before the call, so it runs once, and a new one set by a Show
    // inside it is kept.
    if (const auto done = std::exchange(_doneCallback, nullptr)) done();
}
