// The player's name, his story, and his account with Google Play.
#include "engine/core/Scene.h"
#include "engine/device/SignIn.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "gui/boxes/LoadingBox.h"
#include "gui/boxes/MessageBox.h"
#include "gui/boxes/MessageBoxInput.h"
#include "gui/buttons/GUIButton.h"
#include "gui/counters/InfoBarCampaign.h"
#include "gui/screens/GUIRoot.h"
#include "screens/flow/options/GUIOptionsScreen.h"
#include "screens/shared/Offers.h"
#include "state/campaign/ServerCampaign.h"
#include "state/clan/ServerCache.h"
#include "state/hub/GameManager.h"
#include "state/player/ServerUser.h"

#include <functional>

using Quillvane::GameManager;

namespace {

// Limits what can be typed; the box also gets the network's own check of the name.
constexpr int LongestName = 14;
// Each text is used twice, while the request is under way and while the result settles, so the
// player sees one unbroken wait.
constexpr const char *ChangingName = "Changing name...", *ResettingStory = "Resetting story...";
constexpr double SecondsToSettle = 3;  // real seconds, as game time stands still in a paused battle

// OK must be held down, so a stray tap can neither spend gems nor take the player a step nearer to
// losing his story.
void Confirm(const std::string& title, const std::string& text, MessageBox::Callback confirmed) {
    MessageBox::Instance->Show(title, text, true, std::move(confirmed), {}, {.RequireOKLongPress = true});
}

}  // namespace

// ---- the platform's account -------------------------------------------------------------------------------

void GUIOptionsScreen::ClickConnectGooglePlay() { VaneNetwork::Instance->SignIn.Login_GooglePlay_Manual(); }

void GUIOptionsScreen::RefreshGooglePlay() {
    // Tests only the button: a layout that has it must have its caption, too.
    if (!ButtonConnectGooglePlay) return;
    ButtonConnectGooglePlay->Host().SetActive(engine::SignInService::Instance().Exists());
    const bool linked = VaneNetwork::Instance->HasLoginService("googleplay");
    // A linked account can't be linked again from here. Text and colour are set for both cases,
    // because this runs at every refresh and the state may have changed since.
    ButtonConnectGooglePlay->SetInteractable(!linked);
    ButtonConnectGooglePlayText->SetText(linked ? "Google\nPlay:\nLinked" : "Link to\nGoogle\nPlay");
    ButtonConnectGooglePlayText->SetColor(linked ? GooglePlayColor : engine::Color::White());
}

void GUIOptionsScreen::ServiceConnectionHandler(bool success, const std::string& errorCode,
                                                const std::string& message) {
    // The answer may come when the screen is closed. No box then opens over another screen, and
    // OnShow refreshes the button the next time.
    if (!Host().IsActiveInTree()) return;
    // Comes before the test for success, as a new link has to show on the button, too.
    RefreshOptions();
    if (success) return;
    // Known codes get a text of their own: 12501 reads as cancelled by the user. Any other code
    // falls back to the message that came with it.
    const std::string reason = errorCode == "12501"   ? "Cancelled by user."
                               : errorCode == "12502" ? "Sign-in already in progress."
                               : errorCode == "12500" ? "Sign-in failed."
                                                      : message;
    MessageBox::Instance->Show("Connect", "Connection to Google Play failed:\n" + reason);
}

// ---- requests about the player ----------------------------------------------------------------------------

// The loading box stays until the request ends. What became of a lost request may stay unknown for long: the
// player does not wait for that.
void GUIOptionsScreen::SendProfile(const PackagePointer& package, const char* waiting, Answered answered,
                                   Routine unknown) {
    package->ProcessingMessage = waiting;
    package->CallbackSuccess = [self = engine::Ref(*this), answered](VanePackage& reply) {
        // The reply may arrive after the screen is gone, so the reference is tested before the
        // member function is called through it.
        if (self) ((*self).*answered)(reply.ResponseJSON);
    };
    package->CallbackError = [self = engine::Ref(*this), unknown](VanePackage& refused) {
        // A lost order goes to the caller's routine if it gave one. A change of name gives none,
        // so its lost orders go on to the test below.
        if (self && unknown && refused.IsLostOrder()) {
            engine::StartRoutineFor(*self, ((*self).*unknown)());
            return;
        }
        // The error box belongs to the GUI root, so it can open even if this screen no longer
        // exists.
        if (refused.DisplayToUserError || refused.WasNeverDone())
            GUIRoot::Instance->ShowConnectionError(refused.ErrorText);
    };
    // Send can turn the package down at once. The player is told here, apart from the errors that
    // come back through the callback.
    if (!GameManager::Instance->Payments.Send(package))
        GUIRoot::Instance->ShowConnectionError("Your last change is still being saved.");
}

// ---- a new name -------------------------------------------------------------------------------------------

void GUIOptionsScreen::ClickChangeName() {
    // The cost is read once, as the box opens, and travels with the name through both submit steps
    // into the request. The amount checked against the gems is thus the amount sent as the shown
    // price.
    MessageBoxInput& box = *MessageBoxInput::Instance;
    box.Show(
        "Change Name", "Consider your new name wisely, as the cost of name changes increases.", "",
        [this, price = GameManager::Campaign()->NameChangeGemCost](const std::string& name) {
            SubmitNewName1(name, price);
        },
        true, &VaneNetwork::ValidateUsername);
    // The input box is a shared one, so this screen sets its own limit each time it opens it.
    box.InputText->CharacterLimit = LongestName;
}

void GUIOptionsScreen::SubmitNewName1(const std::string& name, int32_t price) {
    // With a price of 50 and 30 gems, 20 are missing and that many are offered for sale. With
    // exactly 50 nothing is missing and the confirmation opens.
    if (const int32_t missing = price - GameManager::Campaign()->Gold2; missing > 0) {
        if (!Offers::Instance().SellGems(missing))
            MessageBox::Instance->Show("Short on Gems!", "You cannot afford a new name.", true);
        // Ends the attempt even when the offer opened: after buying gems, the player has to enter
        // the name again.
        return;
    }
    Confirm("Confirm", "Please confirm your change of name to:\n" + name,
            [this, name, price] { SubmitNewName2(name, price); });
}

void GUIOptionsScreen::SubmitNewName2(const std::string& name, int32_t price) {
    engine::LogInfo("CHANGE NAME! " + name);
    const PackagePointer package = VanePackage::Make("play", OrderKind::Payment);
    package->AddValue("a", "profile");
    package->AddValue("type", "nameChange");
    package->AddValue("name", name);
    package->AddShownPrice(price);
    package->SyncLockKey = "changeName";
    SendProfile(package, ChangingName, &GUIOptionsScreen::SubmitNewName_Success);
}

void GUIOptionsScreen::SubmitNewName_Success(const engine::Json& reply) {
    // An answered request is not yet a new name: the server says in this field whether it took the
    // name.
    if (reply["nameChangeOK"].Int() == 1) {
        VaneNetwork& network = *VaneNetwork::Instance;
        // The name comes from the reply, not from what was typed. The network's copy is set first,
        // as the user's data are then filled from it, and the cached entry for the player is
        // dropped so that it can't bring back the old name.
        network.UpdateUsername(reply["uname"].TextOr(""));
        network.Save();
        if (const auto& user = GameManager::Instance->UserData) user->Name = network.Username;
        ServerCache::ClearUser(VaneNetwork::GetUserID());
        engine::StartRoutineFor(*this, TellNewName());
    } else {
        GUIRoot::Instance->ShowConnectionError("The game server has refused this name.");
    }
    // Runs after a refusal, too, so that the gems and the price on show match the campaign's
    // present state in both cases.
    InfoBarCampaign::Instance->UpdateCounters();
    RefreshNameCost();
}

engine::Routine GUIOptionsScreen::TellNewName() {
    const std::function<void()> uncover = LoadingBox::Instance->Show(ChangingName);
    co_await engine::RealSeconds(SecondsToSettle);
    // The loading box has to be taken away by this call before the message opens; nothing else in
    // the routine closes it.
    uncover();
    MessageBox::Instance->Show("Name Changed", "Your name has been changed!");
}

// ---- the story from its beginning -------------------------------------------------------------------------

void GUIOptionsScreen::ClickResetStory() {
    // First of three confirmations. Each opens the next from its own callback, and only the third
    // sends the request, so leaving any of them changes nothing.
    Confirm(
        "Confirm",
        "This will reset all your story progress and all choices made.\nYou will retain your heroes, gold, "
        "gems, war tokens, purchases and non-unique cards. This action is not reversible.",
        [this] { ClickResetStory1(); });
}

void GUIOptionsScreen::ClickResetStory1() {
    Confirm("Confirm Again",
            "Please confirm your decision to reset your story progress and all choices made.\nThis action is "
            "not reversible.",
            [this] { ClickResetStory2(); });
}

void GUIOptionsScreen::ClickResetStory2() {
    Confirm("And... Again",
            "The notary goblins require us to get your confirmation one last time. Are you sure you want to "
            "reset your story and choices?\nThis action is not reversible.",
            [this] { ClickResetStory3(); });
}

void GUIOptionsScreen::ClickResetStory3() {
    // Sent as a payment order, like the change of name, although no price goes with it.
    const PackagePointer package = VanePackage::Make("play", OrderKind::Payment);
    package->AddValue("a", "profile");
    package->AddValue("type", "resetStory");
    package->SyncLockKey = "resetStory";
    package->Shows.clear();
    // Loads no new data: they would be added to the old story. The scene starts again instead.
    SendProfile(package, ResettingStory, &GUIOptionsScreen::ResetStory_Success, &GUIOptionsScreen::BeginAnew);
    engine::LogInfo("RESET DONE!");
}

void GUIOptionsScreen::ResetStory_Success(const engine::Json& reply) {
    // BeginAnew has two ways in: this one, after a confirmed reset, and SendProfile's, after a
    // lost order. It must therefore not assume that the story really was reset.
    if (reply["resetStoryOK"].Int() == 1) engine::StartRoutineFor(*this, BeginAnew());
}

// The loading box stays until the new scene replaces this one.
engine::Routine GUIOptionsScreen::BeginAnew() {
    const std::function<void()> uncover = LoadingBox::Instance->Show(ResettingStory);
    // Cancelled before the wait, not after it, so that replies to older requests don't arrive for
    // the old story in those three seconds.
    VaneNetwork::Instance->CancelAllCurrentPackages();
    co_await engine::RealSeconds(SecondsToSettle);
    engine::Scenes::Load("maingame");
}
