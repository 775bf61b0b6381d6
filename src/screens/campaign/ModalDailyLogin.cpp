/*
 * Counts the days of a daily login and hands out the reward on the fifth. Show resets the box,
 * Read takes the day and the reward from the message, and Present plays today's step. On earlier
 * days a tap then closes the box; on the fifth the claim button appears. ClickClaim sends the
 * order, and FinishClaim waits for both the answer and the card's flare before it deals the cards
 * and closes. The callbacks and the routine work together through _claiming, _claimOK and
 * _rewardCards.
 */
#include "screens/campaign/ModalDailyLogin.h"

#include "cards/widget/CardExtraEffect.h"
#include "cards/widget/CardGlowManager.h"
#include "cards/widget/GUICard.h"
#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/Tween.h"
#include "engine/data/Json.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "foundation/look/CardConfig.h"
#include "foundation/sound/AudioUtil.h"
#include "foundation/text/UtilString.h"
#include "gui/buttons/GUIButton.h"
#include "gui/screens/GUIRoot.h"
#include "net/connector/VaneConnector.h"
#include "screens/shared/PackCards.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"

#include <utility>

AUTHORED(ModalDailyLogin, GUIElement, RewardAnchor, ClaimButton, GlowKnobs, GlowSlider, LabelInfo, WayOn,
         SoundShow, SoundProgress, SoundFull, ClickClaim, ClickScreen);

engine::Ref<ModalDailyLogin> ModalDailyLogin::Instance;

namespace {

constexpr float GiftWidth = 339;
// The bar stands at 0 after the first day and at 0.8 after the fifth; Present then fills the last
// step.
constexpr float StepOfBar = 1.0F / ModalDailyLogin::Days;

void Glow(GUICard& card, CardGlowManager::GlowAnimationOption animation, float opacity) {
    card.GlowManager->SetGlowStyle(CardGlowManager::GlowColorOption::Yellow, animation, opacity);
    card.SetGlowing(true);
}

}  // namespace

// ---- today ------------------------------------------------------------------------------------------------

void ModalDailyLogin::Show(const std::string& message, std::function<void()> done) {
    engine::LogInfo("DAILY LOGIN: " + message);
    Host().SetActive(true);
    FadeIn(true);
    _doneCallback = std::move(done);
    _claiming = _claimOK = false;
    Hold(false);
    MayHide(false);
    _rewardCards.clear();
    for (engine::Object* child : RewardAnchor->Children()) engine::Destroy(*child);
    _rewardCard = {};
    LabelInfo->SetText("");
    ClaimButton->SetActive(false);
    // Read must run after the anchor has been cleared, because it puts the new card there.
    StartRoutine(Present(Read(message)));
}

bool ModalDailyLogin::Read(const std::string& message) {
    bool isKnown = false;
    engine::Guard("a daily login", [&] {
        const engine::Json rewards = engine::Json::Parse(message)["rws"];
        for (const auto& [left, reward] : rewards.Members()) {
            if (left.size() != 1 || left[0] < '0' || left[0] >= '0' + Days) continue;
            // The key is the number of days left after today: "4" gives 0 days done and "0" gives
            // 4. The test above keeps the result from 0 to 4, a valid index for the knobs.
            _progress = Days - 1 - (left[0] - '0');
            ShowReward(ServerCard::CreateCardFromReward(reward));
            isKnown = true;
        }
    });
    return isKnown;
}

void ModalDailyLogin::ShowReward(const std::shared_ptr<ServerCard>& reward) {
    // A day without a usable reward still counts; FinishClaim copes with the missing card.
    if (!reward) return;
    _rewardCard = GUICard::InstantiateCardOnObjectAndInit(*CardConfig::Instance->CardTemplateBase,
                                                          *RewardAnchor, GiftWidth, reward, 0, {}, {});
    _rewardCard->ButtonEnabled(false);  // a tap on the card counts for the box
    Glow(*_rewardCard, CardGlowManager::GlowAnimationOption::Slow, 0.6F);
}

engine::Routine ModalDailyLogin::Present(bool isKnown) {
    if (!isKnown) {
        // The wait makes sure that `done` is called after Show has returned, not from within it.
        co_await engine::NextFrame();
        Hide();
        co_return;
    }
    AudioUtil::PlayClip2D(SoundShow, 1);
    // With 2 days done, knobs 0 and 1 are Done, knob 2 is Next, and knobs 3 and 4 are Ahead.
    for (int day = 0; day < Days; ++day)
        Turn(day, day < _progress ? Knob::Done : day == _progress ? Knob::Next : Knob::Ahead);
    GlowSlider->SetValue(StepOfBar * static_cast<float>(_progress - 1));
    co_await engine::RealSeconds(1.2);
    // From here on today is included, so today's knob is _progress - 1. If 2 becomes 3, the bar
    // moves from 0.2 to 0.4.
    ++_progress;
    MoveBar(StepOfBar * static_cast<float>(_progress - 1));
    AudioUtil::PlayClip2D(SoundProgress, 1);
    co_await engine::RealSeconds(0.2);
    Turn(_progress - 1, Knob::Done);
    co_await engine::RealSeconds(0.5);
    // Only before the fifth day is there a next knob to turn. With 3 days done, knob 3 is Next and
    // 2 days are left.
    if (_progress < Days) {
        Turn(_progress, Knob::Next);
        const int left = Days - _progress;
        LabelInfo->SetText("Next reward in " + std::to_string(left) + UtilString::Plural(" day", left));
        MayHide(true);
        co_return;
    }
    MoveBar(1);
    co_await engine::RealSeconds(0.4);
    AudioUtil::PlayClip2D(SoundFull, 1);
    if (_rewardCard) Glow(*_rewardCard, CardGlowManager::GlowAnimationOption::Fast, 1);
    // MayHide is not called on the fifth day, so a tap beside the button does not close the box
    // before a claim.
    ClaimButton->SetActive(true);
    LabelInfo->SetText("Claim your reward!");
}

void ModalDailyLogin::MoveBar(float to) {
    const float from = GlowSlider->Value();
    // The distance is also the duration: a step of 0.2 takes 0.2 seconds, as long as Present waits
    // before it turns the knob. Unscaled time keeps the two in step.
    engine::Tweens::Value(*this, "bar", from, to, to - from,
                          [this](float value) { GlowSlider->SetValue(value); }, {.Unscaled = true});
}

void ModalDailyLogin::Turn(int day, Knob state) const {
    GlowKnobs[static_cast<size_t>(day)]->SetInt("State", static_cast<int>(state));
}

// ---- the fifth day ----------------------------------------------------------------------------------------

void ModalDailyLogin::ClickClaim() {
    const PackagePointer package = VanePackage::Make("play", OrderKind::Payment);
    package->AddValue("a", "timedEvent");
    package->AddValue("do", "claim");
    package->AddValue("teid", "l");
    package->SyncLockKey = "dailyLogin";
    package->BringsPack = true;
    package->CallbackSuccess = [self = engine::Ref(*this)](VanePackage& reply) {
        engine::LogInfo("CLAIMED OK!");
        if (!self) return;
        const engine::Json cards = reply.ResponseJSON["claim"]["ris"];
        // The cards named in the answer win; without them, a card made from the one in the box
        // takes their place.
        if (cards)
            self->_rewardCards = ServerCard::CreateCardsFromRewards(cards);
        else if (self->_rewardCard && self->_rewardCard->Card)
            self->_rewardCards = {std::make_shared<ServerCard>(*self->_rewardCard->Card, true)};
        // If the claim was still waiting, FinishClaim deals the cards. Otherwise that has to
        // happen here.
        const bool waits = std::exchange(self->_claiming, false);
        self->_claimOK = true;
        if (!waits) self->Deal();  // the box has been closed meanwhile
    };
    package->CallbackError = [self = engine::Ref(*this)](VanePackage& refused) {
        engine::LogInfo("CLAIMED FAIL!");
        VaneConnector::ShowRefusal(refused, "Claim Failed");
        if (!self) return;
        // Ends the wait in FinishClaim. A plain refusal brings the button back there; a lost
        // answer closes the box without dealing, as _rewardCards is still empty.
        self->_claiming = false;
        // After a lost answer, the player's data bring the reward or offer it again.
        self->_claimOK = refused.IsLostOrder();
    };
    if (!Quillvane::GameManager::Instance->Payments.Send(package)) return;
    ClaimButton->SetActive(false);
    Hold(true);
    MayHide(false);
    // Must be set before the routine starts, or its wait could end before the answer has come.
    _claiming = true;
    StartRoutine(FinishClaim());
}

engine::Routine ModalDailyLogin::FinishClaim() {
    // Without a card there is no flare to wait for.
    _claimAnimationDone = !_rewardCard;
    if (_rewardCard)
        CardExtraEffect::AddToCard(*CardConfig::Instance->GlowExtraEffectHookIn, *_rewardCard)
            ->PlayFlareUp({}, [self = engine::Ref(*this)] {
                if (self) self->_claimAnimationDone = true;
            });
    co_await engine::Until([this] { return !_claiming && _claimAnimationDone; });
    if (!_claimOK) {
        // The player may try again, or leave it: the reward comes back with his next login.
        ClaimButton->SetActive(true);
        // Called after the button is back, because MayHide and HearsBack look at it: WayOn stays
        // hidden, and Back works.
        MayHide(true);
        co_return;
    }
    if (!_rewardCards.empty()) {
        Deal();
        co_await engine::RealSeconds(1);
    }
    Hide();
}

// Empties the list as it hands it over, so the same reward is not dealt twice.
void ModalDailyLogin::Deal() { PackCards::Instance->ShowCards(std::exchange(_rewardCards, {}), {}); }

// ---- its end ----------------------------------------------------------------------------------------------

void ModalDailyLogin::MayHide(bool may) {
    _canHide = may;
    WayOn->SetActive(may && !ClaimButton->IsActive());
    GUIRoot::Instance->RefreshStandardButtons();
}

// Back only works after a refused claim, or when no answer comes: then the box shows no other way out.
bool ModalDailyLogin::HearsBack() const { return IsLetGo() || (_canHide && ClaimButton->IsActive()); }

void ModalDailyLogin::OnBack() {
    if (HearsBack()) Hide();
}

void ModalDailyLogin::ClickScreen() {
    // Allows more than HearsBack: on the days without a claim, a tap closes the box although Back
    // does not.
    if (_canHide || IsLetGo()) Hide();
}

void ModalDailyLogin::OnHide() {
    // Tells a late success that it has to deal the cards itself.
    _claiming = false;
    // Cleared before the call, so closing again cannot call it twice.
    if (const auto done = std::exchange(_doneCallback, nullptr)) done();
}
