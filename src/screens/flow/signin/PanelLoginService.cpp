/*
 * Brings the player from no session to a connected one. OnShow either starts the platform sign-in
 * through ConnectToService or, if ChoosesSignIn is set, shows the retry panel with its choices.
 * From there ClickRetry tries the platform again, while ClickLocalService goes through
 * GoOnByDevice, Offer and Connect to a login of this device. Two subscriptions bring the results:
 * ServiceConnectionHandler deals with failures and may offer further logins, and
 * StatusUpdatedHandler leads to PanelReady once the status is connected.
 */
#include "screens/flow/signin/PanelLoginService.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/device/SignIn.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBox.h"
#include "gui/buttons/GUIButton.h"
#include "net/reporting/ErrorReporter.h"
#include "net/session/DeviceLogins.h"
#include "screens/flow/menu/PanelReady.h"
#include "screens/flow/signin/PanelUnregistered.h"

#include <algorithm>
#include <numeric>
#include <optional>
#include <utility>

AUTHORED(PanelLoginService, GUIScreen, ButtonRetry, LabelMain, LabelMessage, LabelRetryMessage,
         LabelRetryBigServiceMessage, LabelRetryLocalServiceMessage, PanelLoading, PanelRetry, PanelPlatform,
         ClickRetry, ClickLocalService);

namespace {

bool HasPlatform() { return engine::SignInService::Instance().Exists(); }

void Log(const std::string& action, const ErrorReporter::LogValues& values = {}) {
    ErrorReporter::SendLogAction("loginGPlay", action, values);
}

}  // namespace

void PanelLoginService::OnStart() {
    VaneNetwork::Instance->SignIn.SubscribeServiceConnectionUpdated.Subscribe(
        *this, [this](ServiceSignIn::ServiceTypes service, bool success, const std::string& status,
                      const std::string& code, const std::string& message,
                      bool) { ServiceConnectionHandler(service, success, status, code, message); });
    SetChoices();
}

// Asks for the platform anew on each call, so the texts and the platform's half of the panel agree
// with each other.
void PanelLoginService::SetChoices() {
    LabelRetryBigServiceMessage->SetText("Try again to log in with Google Play.");
    LabelRetryLocalServiceMessage->SetText(
        std::string(HasPlatform() ? "Continue without Google Play.\n" : "") +
        "Your account will only be available from this device.");
    PanelPlatform->SetActive(HasPlatform());
}

void PanelLoginService::OnShow(bool) {
    Log("show");
    // The screen starts in the waiting state; LetChoose below turns it round if the player is to
    // choose.
    ShowWaiting(true);
    if (ButtonRetry) ButtonRetry->Host().SetActive(false);
    LabelMain->SetText("");
    LabelMessage->SetText("");
    VaneNetwork::Instance->SubscribeStatusUpdated.Subscribe(
        *this, [this](ServerStatus status, auto&&...) { StatusUpdatedHandler(status); });
    if (VaneNetwork::Instance->ChoosesSignIn)
        LetChoose();
    else
        ConnectToService();
}

void PanelLoginService::ConnectToService() {
    VaneNetwork::Instance->SignIn.StartRegisterToService();
    // If the status is disconnected right after the start, there is no result to wait for, and the
    // login with e-mail opens instead.
    if (VaneNetwork::Instance->Status() != ServerStatus::disconnected) return;
    VaneNetwork::Instance->ChoosesSignIn = true;  // when he comes back, the player chooses how to sign in
    PanelUnregistered::Instance->Show();
}

void PanelLoginService::LetChoose() {
    VaneNetwork& network = *VaneNetwork::Instance;
    // The exchange tells whether the flag was still unset, so the network is saved just when the
    // value changes.
    if (!std::exchange(network.ChoosesSignIn, true)) network.Save();
    ShowWaiting(false);
    LabelRetryMessage->SetText("Choose how you want to sign in.");
    SetChoices();
}

// The two panels exclude each other: either the loading panel is active or the retry panel with
// the choices.
void PanelLoginService::ShowWaiting(bool waiting) {
    PanelLoading->SetActive(waiting);
    PanelRetry->SetActive(!waiting);
}

void PanelLoginService::ClickRetry() {
    Log("retry");
    ShowWaiting(true);
    ConnectToService();
}

// Asks first if this would switch the player to another account.
void PanelLoginService::ClickLocalService() {
    const VaneNetwork& network = *VaneNetwork::Instance;
    const bool hasPassword = network.SignedInBy == SignInKind::password;
    // Without a password or platform account there is nothing to switch away from, so the question
    // is skipped.
    if (!hasPassword && network.SignedInBy != SignInKind::platform) return GoOnByDevice();
    Ask((hasPassword ? "Log in with the password of " : "Sign in with Google Play as ") +
            network.ShownName() + " to keep these heroes and cards. Otherwise you play with another account.",
        hasPassword ? "Log in" : "Try again",
        [self = engine::Ref(*this), hasPassword] {
            // To stay with a password account the player must type the password, so the login form
            // opens. A platform account needs no more than another try.
            if (hasPassword)
                PanelUnregistered::Instance->Show();
            else if (self)
                self->ClickRetry();
        },
        [self = engine::Ref(*this)] {
            if (self) self->GoOnByDevice();
        });
}

void PanelLoginService::GoOnByDevice() {
    // Holds indexes into DeviceLogins::All(), in the order in which they will be offered.
    std::vector<size_t> places(DeviceLogins::All().size());
    std::iota(places.begin(), places.end(), 0);
    const std::optional<size_t> refused = VaneNetwork::Instance->SignIn.RefusedLogin();
    // Moves the refused login to the front and keeps the order of the others: with three logins
    // and number 2 refused, 0, 1, 2 becomes 2, 0, 1.
    if (refused) std::ranges::stable_partition(places, [&](size_t place) { return place == *refused; });
    // A single login that wasn't refused needs no question. After a refusal even an empty list
    // goes to Offer, which then signs up a new account.
    if (places.size() > 1 || refused)
        Offer(std::move(places));
    else
        Connect(&ServiceSignIn::GooglePlay_LoginByDevice);
}

// Offers one login after the other. If the player wants none of them, he chooses another way to sign in, or
// gets a new account if the server has refused his.
void PanelLoginService::Offer(std::vector<size_t> places) {
    const std::optional<size_t> refused = VaneNetwork::Instance->SignIn.RefusedLogin();
    const std::vector<DeviceLogins::Login> logins = DeviceLogins::All();
    // The logins are read again on each call, so an index may lie beyond the end if the list has
    // become shorter. That ends the offers just as an empty list does.
    if (places.empty() || places.front() >= logins.size()) {
        // Tells ServiceConnectionHandler that a failure to come concerns a new account. Without a
        // refusal nothing starts here, and the player is back at the choices of the screen.
        _signsUp = refused.has_value();
        if (_signsUp) Connect(&ServiceSignIn::SignUpByDevice);
        return;
    }
    const size_t place = places.front();
    // Shortens the list before the callback below copies it, so each "Other account" leads to the
    // next login. With places 1, 0 and login 1 refused, the player is asked about 1, then about 0,
    // and then gets a new account.
    places.erase(places.begin());
    const std::string& name = logins[place].Player;
    const std::string player = name.empty() ? "the player without a name" : Util::Foreign(name);
    // An empty optional equals no place, so without a refusal this is false for each login.
    const bool isRefused = refused == place;
    Ask(
        isRefused ? "The game server refused to sign in " + player + ". Try again, or use another account."
                  : "This device knows several players. Do you want to go on as " + player + "?",
        isRefused ? "Try again" : "Continue",
        [self = engine::Ref(*this), place] {
            if (self) self->Connect([place](ServiceSignIn& signIn) { signIn.LoginByDevice(place); });
        },
        [self = engine::Ref(*this), places] {
            if (self) self->Offer(places);
        });
}

void PanelLoginService::Ask(const std::string& text, const std::string& label, std::function<void()> stay,
                            std::function<void()> otherwise) {
    MessageBox::Instance->Show(
        "Another Account?", text, false, std::move(stay), std::move(otherwise),
        {.ShowCancelButton = true, .OKButtonLabel = label, .CancelButtonLabel = "Other account"});
}

void PanelLoginService::Connect(const std::function<void(ServiceSignIn&)>& byDevice) {
    Log("useLocal");
    ShowWaiting(true);
    // Callers pass a member function of ServiceSignIn or a lambda; std::function calls both with
    // the sign-in object.
    byDevice(VaneNetwork::Instance->SignIn);
}

void PanelLoginService::ServiceConnectionHandler(ServiceSignIn::ServiceTypes service, bool success,
                                                 const std::string& mainStatus, const std::string& code,
                                                 const std::string& message) {
    LabelMain->SetText(mainStatus);
    if (success) return;
    // Reads and resets the flag in one step, before the early return below, so that an abandoned
    // sign-up can't be taken for the cause of a later failure.
    const bool wasNew = std::exchange(_signsUp, false);
    if (mainStatus.empty()) {  // nothing has failed: the player has left the question for his name
        LetChoose();
        return;
    }
    ShowWaiting(false);
    Log("error", {{"err", code}, {"msg", message}});
    const bool platform = service == ServiceSignIn::ServiceTypes::Provider;
    LabelRetryMessage->SetText(std::string("There was a problem authenticating with the ") +
                               (platform ? "Google Play Games Service" : "Game Server") +
                               ":\n<color=#FF9900>" + code + ": " +
                               (platform ? Util::Foreign(message) : message));
    SetChoices();
    // After a refusal the device's other logins are offered. But if a new account was refused, the player
    // reads the reason.
    if (!platform && !wasNew && VaneNetwork::Instance->SignIn.RefusedLogin() &&
        DeviceLogins::All().size() > 1)
        GoOnByDevice();
}

void PanelLoginService::StatusUpdatedHandler(ServerStatus status) {
    // A change of status can also arrive while another screen is open, and must not pull the
    // player away from it.
    if (!IsVisible()) return;
    engine::LogInfo("LOGIN SERVICE SCREEN: " + engine::EnumName(status));
    if (status == ServerStatus::connected) StartRoutine(GoToMainScreen());
}

engine::Routine PanelLoginService::GoToMainScreen() {
    co_await engine::Seconds(2);
    // The server may have ended the session since, and the player may have gone somewhere else.
    if (VaneNetwork::Instance->Status() != ServerStatus::connected || !IsActive()) co_return;
    PanelReady::Instance->Show();
}
