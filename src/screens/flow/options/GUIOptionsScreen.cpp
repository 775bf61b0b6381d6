/*
 * Shows the options held in the shared GameOptions and changes them there. A click on an option
 * writes the new value, saves it and then rewrites the labels from GameOptions, so the labels are
 * never a source of truth. The volume sliders take a slower path: they change the sound at once
 * but only mark the volume as moved, and the callback that DoStart registers saves it later. Two
 * hidden series of taps are counted apart from this, and OnFrame lets them lapse.
 */
#include "screens/flow/options/GUIOptionsScreen.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Untold.h"
#include "engine/device/Device.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "foundation/config/ClientBaseConfig.h"
#include "foundation/device/PanelDB.h"
#include "foundation/text/Util.h"
#include "gui/buttons/GUIButton.h"
#include "screens/flow/documents/ModalTextBox.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"
#include "state/player/GameOptions.h"
#include "state/player/GameUserData.h"
#include "state/rules/ServerRules.h"
#include "state/upward/GameView.h"

#include <fmt/format.h>

AUTHORED(GUIOptionsScreen, GUIElementHidden, ValueAccountID, ValueDebug, ValueDisplayCards, ValueGameSpeed,
         ValueHUD, ValueMarkers, ValueGraphicQuality, ValueDeckInterface, ValueZoomMode, ValueScreenClick,
         ValueLongpress, ValueChatSize, ValueServerOverride, ValueMusicVolume, ValueSoundVolume,
         ButtonConnectGooglePlay, ButtonConnectGooglePlayText, GooglePlayColor, ButtonRestorePurchases,
         ButtonDiscord, ButtonWiki, DebugScreen, LabelChangeNameGemCost, MiscOrder, ClickDisplayCards,
         ClickGameSpeed, ClickEnemyHUD, ClickEnemyMarkers, ClickGraphicQuality, ClickDeckInterface,
         ClickScreenClick, ClickLongpress, ClickChatSize, ClickZoomMode, ClickServer, ValueChangeMusicVolume,
         ValueChangeSoundVolume, ShowTermsOfService, ShowPrivacyPolicy, ShowDebugScreen, ClickDiscord,
         ClickWiki, ClickMisc, ClickMisc2, ClickConnectGooglePlay, ClickChangeName, ClickResetStory);

namespace {

// Each counted tap sets the wait back to this full time; it is not a limit for the whole series.
constexpr float SecondsToNextTap = 5;
constexpr int TapsForDebugLog = 6;

// Gives a reference without a test, so GameOptions must exist before the screen is used.
GameOptions& Options() { return *GameOptions::Instance; }

// The overloads for flags and enums end here, so this one test covers labels that a layout lacks.
void Tell(const engine::Ref<engine::Label>& label, const std::string& text) {
    if (label) label->SetText(text);
}
// The text must be made a std::string here. A plain character pointer converts to bool more
// readily than to std::string, so the call would pick this same overload and never end.
void Tell(const engine::Ref<engine::Label>& label, bool always) {
    Tell(label, std::string(always ? "Always" : "Selected"));
}
template <class Option>
requires std::is_enum_v<Option>
void Tell(const engine::Ref<engine::Label>& label, Option value) { Tell(label, engine::EnumName(value)); }

// An empty address does nothing. ShowLink hides the button in that case, but the rules can change
// between a refresh and a click.
void Open(const std::string& address) {
    if (!address.empty()) engine::Device::OpenLink(address);
}
void ShowLink(const engine::Ref<engine::Object>& button, const std::string& address) {
    if (button) button->SetActive(!address.empty());
}

// A series of taps starts again if the next one comes too late.
template <class Count>
void RunOut(float& time, Count& taps) {
    // Zero or less means that no series is running, so the count is cleared just once, in the
    // frame where the time runs out. Unscaled time keeps the wait the same when the game is paused
    // or sped up.
    if (time <= 0) return;
    time -= engine::Clock::UnscaledDelta();
    if (time <= 0) taps = 0;
}

}  // namespace

void GUIOptionsScreen::DoAwake() {
    GUIElementHidden::DoAwake();
    if (ButtonRestorePurchases) engine::Destroy(*ButtonRestorePurchases);
}

void GUIOptionsScreen::DoStart() {
    VaneNetwork& network = *VaneNetwork::Instance;
    // Both subscriptions lead to a refresh, since linking an account changes the caption and state
    // of the Google Play button.
    network.SignIn.SubscribeServiceConnectionUpdated.Subscribe(
        *this, [this](auto&&, bool success, auto&&, const std::string& code, const std::string& message,
                      bool) { ServiceConnectionHandler(success, code, message); });
    network.SignIn.SubscribeServiceIngameConnectionDone.Subscribe(*this, [this] { RefreshOptions(); });
    engine::Untold::Keep(*this, [this] {
        // Reads and clears the mark in one step, so a drag over many values ends in one save, and
        // a call with nothing moved saves nothing.
        if (std::exchange(_volumeMoved, false)) Options().SaveSettings(false);
    });
}

void GUIOptionsScreen::OnShow() {
    ShowDebugScreen(false);
    RefreshOptionsInitial();
}

// The only save in this file that passes true. The saves after a single change pass false, as the
// screen is still open then.
void GUIOptionsScreen::OnHideFromScreen() { Options().SaveSettings(true); }

void GUIOptionsScreen::OnFrame() {
    RunOut(_miscTime, _miscIndex);
    RunOut(_miscTime2, _miscIndex2);
}

// ---- showing the options ----------------------------------------------------------------------------------

void GUIOptionsScreen::RefreshOptionsInitial() {
    RefreshOptions();
    if (ValueMusicVolume) ValueMusicVolume->SetValue(static_cast<float>(Options().VolumeMusic));
    if (ValueSoundVolume) ValueSoundVolume->SetValue(static_cast<float>(Options().VolumeSoundFX));
}

void GUIOptionsScreen::RefreshOptions() {
    const GameOptions& options = Options();
    const VaneNetwork& network = *VaneNetwork::Instance;
    // The row is hidden through its parent, so the label's caption and button go with it.
    if (ValueServerOverride) ValueServerOverride->Host().Parent()->SetActive(options.IsGFidel);
    Tell(ValueAccountID, "Build: " + network.ClientVersion() + "\nAccount ID: " + network.AccountID);
    Tell(ValueDisplayCards, options.CardDisplaySpeed);
    Tell(ValueGameSpeed, options.AnimationSpeed);
    Tell(ValueHUD, options.ShowEnemyHud);
    Tell(ValueMarkers, options.ShowEnemyTargetCircles);
    Tell(ValueGraphicQuality, options.GraphicQuality);
    Tell(ValueDeckInterface, options.DeckInterface);
    // Shows the seconds that follow from the option, not the name of its value, unlike its
    // neighbours.
    Tell(ValueScreenClick, fmt::format("{:.1f} seconds", options.LongPressSeconds()));
    Tell(ValueLongpress, options.Longpress);
    Tell(ValueChatSize, options.ChatSize);
    Tell(ValueZoomMode, options.ZoomMode);
    Tell(ValueServerOverride, options.Server);
    // The config may not be there yet. The label then keeps its last text and state.
    if (const ClientBaseConfig* config = ClientBaseConfig::Instance.Get(); config && ValueDebug) {
        ValueDebug->Host().SetActive(config->IsServerOverride || config->Server != GameServer::Live);
        Tell(ValueDebug, "Server: " + engine::EnumName(config->Server));
    }
    RefreshGooglePlay();
    const ServerRules& rules = *Quillvane::GameManager::Rules();
    ShowLink(ButtonDiscord, rules.LinkDiscord);
    ShowLink(ButtonWiki, rules.LinkWiki);
    RefreshNameCost();
}

// Kept apart from RefreshOptions because a finished change of name calls it alone, to show the
// next price.
void GUIOptionsScreen::RefreshNameCost() {
    Tell(LabelChangeNameGemCost, Util::ToGUI(Quillvane::GameManager::Campaign()->NameChangeGemCost));
}

// ---- changing an option -----------------------------------------------------------------------------------

template <class Option>
void GUIOptionsScreen::Step(Option& option, CircularList<Option>& values) {
    // The option is a reference into GameOptions, so this line changes the setting itself. Its
    // present value must be in the list, as the step starts from the entry found for it.
    option = values.Get(option)->Next->Value;
    OptionSet();
}

// Also used by the two switches that have no list. The value must be written before this call, as
// both the save and the labels read it from GameOptions.
void GUIOptionsScreen::OptionSet() {
    Options().SaveSettings(false);
    RefreshOptions();
}

void GUIOptionsScreen::ClickDisplayCards() { Step(Options().CardDisplaySpeed, Options().cardDisplayOptions); }
void GUIOptionsScreen::ClickGameSpeed() { Step(Options().AnimationSpeed, Options().animationSpeedOptions); }
void GUIOptionsScreen::ClickGraphicQuality() {
    Step(Options().GraphicQuality, Options().graphicQualityOptions);
}
void GUIOptionsScreen::ClickDeckInterface() { Step(Options().DeckInterface, Options().deckInterfaceOptions); }
void GUIOptionsScreen::ClickScreenClick() { Step(Options().ScreenClick, Options().screenClickOptions); }
void GUIOptionsScreen::ClickChatSize() {
    Step(Options().ChatSize, Options().chatSizeOptions);
    GameView::Instance().RefreshChatPanel();  // the chat opens over the options, too
}
void GUIOptionsScreen::ClickZoomMode() { Step(Options().ZoomMode, Options().zoomModeOptions); }
void GUIOptionsScreen::ClickServer() { Step(Options().Server, Options().serverOptions); }

void GUIOptionsScreen::ClickLongpress() {
    Step(Options().Longpress, Options().longpressOptions);
    GameUserData::Instance->SetCounter("hint_lpa", 0);  // counts attacks by long press anew
}

void GUIOptionsScreen::ClickEnemyHUD() {
    Options().ShowEnemyHud = !Options().ShowEnemyHud;
    OptionSet();
}

void GUIOptionsScreen::ClickEnemyMarkers() {
    Options().ShowEnemyTargetCircles = !Options().ShowEnemyTargetCircles;
    OptionSet();
}

void GUIOptionsScreen::ValueChangeMusicVolume(float value) { VolumeMoved(Options().VolumeMusic, value); }
void GUIOptionsScreen::ValueChangeSoundVolume(float value) { VolumeMoved(Options().VolumeSoundFX, value); }

// Sliders report fractions, but the volume is whole: at 40, a move to 40.7 is cut to 40 and
// ignored, while 41.0 counts. The same test absorbs a report that comes from setting the slider in
// RefreshOptionsInitial.
void GUIOptionsScreen::VolumeMoved(int32_t& volume, float value) {
    if (volume == static_cast<int32_t>(value)) return;
    volume = static_cast<int32_t>(value);
    Options().UpdateAudioSettings();
    _volumeMoved = true;
    engine::Untold::TellSoon(*this);
}

// ---- documents and links ----------------------------------------------------------------------------------

void GUIOptionsScreen::ShowTermsOfService() { ModalTextBox::Instance->Show_TermsOfService(); }
void GUIOptionsScreen::ShowPrivacyPolicy() { ModalTextBox::Instance->Show_PrivacyPolicy(); }
void GUIOptionsScreen::ClickDiscord() { Open(Quillvane::GameManager::Rules()->LinkDiscord); }
void GUIOptionsScreen::ClickWiki() { Open(Quillvane::GameManager::Rules()->LinkWiki); }

// ---- the developers' options ------------------------------------------------------------------------------

void GUIOptionsScreen::ShowDebugScreen(bool show) {
    if (DebugScreen) DebugScreen->SetActive(show);
}

// Follows the order in MiscOrder. With 2, 0, 1, those three taps open the options, while a wrong
// tap goes back to the start and does not itself count as a first tap. The size is tested first,
// so an empty order is never read.
void GUIOptionsScreen::ClickMisc(int index) {
    if (_miscIndex >= MiscOrder.size() || MiscOrder[_miscIndex] != index) {
        _miscIndex = 0;
        return;
    }
    _miscTime = SecondsToNextTap;
    if (++_miscIndex < MiscOrder.size()) return;
    _miscIndex = 0;
    Options().SetGraphicFidelity();
    PanelDB::RefreshLogging();
    // Needed because the server row is shown or hidden by a flag in GameOptions.
    RefreshOptions();
}

void GUIOptionsScreen::ClickMisc2() {
    _miscTime2 = SecondsToNextTap;
    // Tests for exactly the sixth tap and leaves the count as it is. Further taps in the same
    // series make it 7, 8 and so on and do nothing; a pause of five seconds starts a new series.
    if (++_miscIndex2 != TapsForDebugLog) return;
    Options().SetDebugLog();
    PanelDB::RefreshLogging();
}
