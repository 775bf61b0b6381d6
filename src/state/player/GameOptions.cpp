/*
 * Keeps the player's choices as fields and applies them to sound, graphics and touch. They are
 * stored in two records: OnStarted reads the device's record at once, while the player's has the
 * user ID in its key and is read on connecting. SaveSettings writes both from the fields, and
 * `_loadedUser` tells whose settings the fields hold, so that one player's choices don't overwrite
 * another's record. The Update methods hand the fields to the mixer, the shaders, the window and
 * the view, which see no change before that. The static methods also answer without an Instance,
 * from fixed defaults.
 */
#include "state/player/GameOptions.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/OneOnly.h"
#include "engine/data/Preferences.h"
#include "engine/render/Shader.h"
#include "engine/render/Window.h"
#include "foundation/device/SaveObject.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "foundation/look/GameConfig.h"
#include "foundation/sound/MusicManager.h"
#include "foundation/text/Util.h"
#include "net/session/VaneNetwork.h"
#include "state/upward/GameView.h"
#include "state/upward/RunningBattle.h"

#include <glm/common.hpp>

AUTHORED(GameOptions, Component, ShowEnemyHud, GraphicQuality, DeckInterface);

namespace {

// Settings are found again by these keys: if one is changed, what devices have stored under the
// old one is no longer read.
constexpr auto DeviceRecord = "gOpt";
constexpr auto DeveloperKey = "y86_IRTo";
constexpr auto ServerKey = "ex23u_KKDV";

// The key is built anew for each call, so it follows the user who is signed in at that moment.
std::string PlayerRecord() { return "uOpt" + std::to_string(VaneNetwork::GetUserID()); }
// Without a GameConfig the screen counts as not small.
bool IsSmallScreen() {
    return GameConfig::Instance && GameConfig::Instance->DeviceScreenSize == GameConfig::ScreenSize::Small;
}

// Maps a volume in percent to the mixer's decibels: 100 gives 0, 50 gives -8.5 and 1 about -16.8.
// Zero doesn't continue this line but drops to -80, as muting does. Volumes above 100 are clamped
// to 0 decibels.
float Decibels(bool mute, int32_t volume) {
    if (mute || volume <= 0) return -80;
    return glm::mix(-17.0F, 0.0F, glm::clamp(static_cast<float>(volume) / 100, 0.0F, 1.0F));
}

}  // namespace

engine::Ref<GameOptions> GameOptions::Instance;

void GameOptions::OnCreated() {
    // A further component that doesn't become the Instance stops here, with its lists left
    // unfilled.
    if (!engine::BecomeInstance(*this)) return;
    cardDisplayOptions = cardDisplayOptions.CreateFromEnum();
    animationSpeedOptions = animationSpeedOptions.CreateFromEnum();
    graphicQualityOptions = graphicQualityOptions.CreateFromEnum();
    deckInterfaceOptions = deckInterfaceOptions.CreateFromEnum();
    screenClickOptions = screenClickOptions.CreateFromEnum();
    longpressOptions = longpressOptions.CreateFromEnum();
    chatSizeOptions = chatSizeOptions.CreateFromEnum();
    zoomModeOptions = zoomModeOptions.CreateFromEnum();
    serverOptions = serverOptions.CreateFromEnum();
}

void GameOptions::OnStarted() {
    LoadDeviceSettings();
    // Must come before a player's record is read: LoadPlayer falls back on this value if the
    // record names no zoom mode.
    ZoomMode = IsSmallScreen() ? ZoomModeOption::Dynamic : ZoomModeOption::Far;
    UpdateAudioSettings();
    UpdateVisualSettings();
    if (!VaneNetwork::Instance) return;
    // Runs at each change to `connected`, thus also when another player signs in while the game is
    // running.
    VaneNetwork::Instance->SubscribeStatusUpdated.Subscribe(*this, [this](ServerStatus status, auto&&...) {
        if (status != ServerStatus::connected) return;
        LoadSettings();
        // The connection changes no volume, but UpdateAudioSettings does nothing without a
        // MusicManager. If there was none in OnStarted, the volumes are applied here.
        UpdateAudioSettings();
    });
}

// ---- stored settings --------------------------------------------------------------------------------------

void GameOptions::LoadDeviceSettings() {
    // Without a record the fields keep the defaults from the header. Where a record exists, a
    // volume that it lacks keeps the field's present value.
    const std::optional<SaveObject> record = SaveObject::Load(DeviceRecord);
    if (!record) return;
    engine::LogInfo("LOAD SETTINGS GLOBAL: " + record->ToString());
    MuteMusic = record->GetBool("mMus");
    MuteSoundFX = record->GetBool("mSFX");
    VolumeMusic = record->GetInt("vMus", VolumeMusic);
    VolumeSoundFX = record->GetInt("vSFX", VolumeSoundFX);
    GraphicQuality = Util::String2Enum(record->GetString("gfxq"), DefaultGraphicQuality);
    DeckInterface = Util::String2Enum(record->GetString("di"), DeckInterfaceOption::Option1);
    ScreenClick = Util::String2Enum(record->GetString("click"), ScreenClick);
}

void GameOptions::LoadSettings() {
    // Forgets whose settings were read, so that LoadPlayer reads the record again even if the same
    // user has reconnected.
    _loadedUser = 0;
    LoadPlayer();
    IsGFidel = VQPlayerPrefs::GetInt(DeveloperKey) == 1;
    Server = Util::String2Enum(VQPlayerPrefs::GetString(ServerKey), ServerOption::None);
}

void GameOptions::LoadPlayer() {
    // Makes repeated calls cheap and keeps them from replacing changes that the player has made
    // since the record was read.
    if (_loadedUser == VaneNetwork::GetUserID()) return;
    // Set even if no record is found: the user counts as loaded, and SavePlayer may then write a
    // first record for him.
    _loadedUser = VaneNetwork::GetUserID();
    const std::optional<SaveObject> record = SaveObject::Load(PlayerRecord());
    if (!record) return;
    ShowEnemyTargetCircles = record->GetBool("tCircles");
    ShowEnemyHud = record->GetBool("hud");
    MuteChatClan = record->GetBool("mutecc");
    MuteChatClanOfficer = record->GetBool("mutecco");
    CardDisplaySpeed = Util::String2Enum(record->GetString("cardSpd"), CardDisplaySpeedOption::Slow);
    AnimationSpeed = Util::String2Enum(record->GetString("animSpd"), AnimationSpeedOption::Normal);
    // The fallback is the field itself and no constant, so that the choice made by screen size in
    // OnStarted survives.
    ZoomMode = Util::String2Enum(record->GetString("zoom"), ZoomMode);
    Longpress = Util::String2Enum(record->GetString("longpr"), LongpressOption::Attack);
    ChatSize = Util::String2Enum(record->GetString("chatsz"), ChatSizeOption::Normal);
    GameView::Instance().RefreshChatPanel();
}

// Stores everything, but shows the effects only with `autoRefresh`. Volumes aren't passed to the
// mixer in either case: for that, UpdateAudioSettings has to be called.
void GameOptions::SaveSettings(bool autoRefresh) {
    // Asks the stored switch and not IsGFidel. SetGraphicFidelity writes it at once, so a server
    // can be stored in the same session.
    if (VQPlayerPrefs::GetInt(DeveloperKey) == 1) {
        // None is stored by removing the key; LoadSettings has None as its fallback.
        if (Server == ServerOption::None)
            VQPlayerPrefs::Delete(ServerKey);
        else
            VQPlayerPrefs::SetString(ServerKey, engine::EnumName(Server));
    }
    SaveObject device(DeviceRecord);
    device.SetBool("mMus", MuteMusic);
    device.SetBool("mSFX", MuteSoundFX);
    device.SetInt("vMus", VolumeMusic);
    device.SetInt("vSFX", VolumeSoundFX);
    device.SetString("gfxq", engine::EnumName(GraphicQuality));
    device.SetString("di", engine::EnumName(DeckInterface));
    device.SetString("click", engine::EnumName(ScreenClick));
    device.Save();
    SavePlayer();
    // Stands after SavePlayer so that one call covers both records. If SavePlayer has returned
    // early, the device's settings are still saved.
    engine::DevicePreferences().Save();

    if (!autoRefresh) return;
    UpdateVisualSettings();
    GameView::Instance().RefreshChatPanel();
    SettingsUpdated.Raise();
}

void GameOptions::SavePlayer() {
    // Until this player's record was read, the fields hold another player's settings.
    if (_loadedUser != VaneNetwork::GetUserID() && SaveObject::Load(PlayerRecord())) return;
    // The user had no record, or his was read already. From here on the fields count as his, and
    // LoadPlayer won't read over them.
    _loadedUser = VaneNetwork::GetUserID();
    SaveObject player(PlayerRecord());
    player.SetBool("tCircles", ShowEnemyTargetCircles);
    player.SetBool("hud", ShowEnemyHud);
    player.SetString("cardSpd", engine::EnumName(CardDisplaySpeed));
    player.SetString("animSpd", engine::EnumName(AnimationSpeed));
    player.SetString("zoom", engine::EnumName(ZoomMode));
    player.SetString("longpr", engine::EnumName(Longpress));
    player.SetString("chatsz", engine::EnumName(ChatSize));
    player.SetBool("mutecc", MuteChatClan);
    player.SetBool("mutecco", MuteChatClanOfficer);
    player.SetBool("hSel", HeroAutoselect);
    player.Save();
}

void GameOptions::SetInitialOptions(const engine::Json& options) {
    // Reads the player's record first. Otherwise SavePlayer would refuse to write over a record
    // that exists, and the other fields could be those of another player. The server's choice is
    // set afterwards, so it wins over the stored one.
    LoadPlayer();
    // If the server says nothing about the long press, the choice stays as it is. 1 means Attack,
    // and every other number Inspect.
    if (options.Has("longPress"))
        Longpress = options["longPress"].Int() == 1 ? LongpressOption::Attack : LongpressOption::Inspect;
    SaveSettings(true);
}

void GameOptions::SetGraphicFidelity() {
    IsGFidel = true;
    // SaveSettings and LoadSettings both look for exactly this 1 under the key.
    VQPlayerPrefs::SetInt(DeveloperKey, 1);
    engine::DevicePreferences().Save();
}

void GameOptions::SetDebugLog() {
    engine::LogInfo("ENABLE DEBUG");
    IsDebugLog = true;
    VQPlayerPrefs::SetInt("optDebugLog", 1);
    engine::DevicePreferences().Save();
}

// ---- effects of the options -------------------------------------------------------------------------------

void GameOptions::UpdateAudioSettings() {
    // The mixer is reached through the MusicManager, so without one there is nothing to set. The
    // fields keep their values for a later call.
    if (!MusicManager::Instance) return;
    engine::AudioMixer& mixer = *MusicManager::Instance->MasterMixer;
    mixer.SetFloat("VolumeMusic", Decibels(MuteMusic, VolumeMusic));
    mixer.SetFloat("VolumeSound", Decibels(MuteSoundFX, VolumeSoundFX));
}

void GameOptions::UpdateVisualSettings() {
    engine::Window::Instance().SetFrameLimit(30);
    const bool fancy = GraphicQuality == GraphicQualityOption::High;
    // The two keywords are always set as opposites: one left over from the former quality would
    // leave both on.
    engine::Shader::SetKeyword("FANCY_STUFF_ON", fancy);
    engine::Shader::SetKeyword("FANCY_STUFF_OFF", !fancy);
    // High gives level 3, Medium 2 and Low 0; level 1 is not used.
    engine::Window::Instance().SetQuality(fancy ? 3 : GraphicQuality == GraphicQualityOption::Medium ? 2 : 0);

    constexpr float DistanceSquared = 25 * 25;  // a finger that strays further neither taps nor holds
    // The limit is a squared distance, so a factor of 4 doubles the distance itself: 25 on a small
    // screen, and 50 on others, passed as 2500. The press length is handed over here too, so a new
    // ScreenClick reaches the view only through this method.
    GameView::Instance().SetTapTiming(LongPressSeconds(), DistanceSquared * (IsSmallScreen() ? 1 : 4));
}

float GameOptions::LongPressSeconds() {
    // Indexed by ScreenClickOption, so there must be one entry for each option, in the order of
    // the enum. Option1 gives 0.5 seconds, Option2 0.7 and Option7 1.7. Without an Instance,
    // Option2 is assumed, which is also the field's default.
    constexpr float Seconds[] = {0.5F, 0.7F, 0.9F, 1.1F, 1.3F, 1.5F, 1.7F};
    return Seconds[static_cast<int>(Instance ? Instance->ScreenClick : ScreenClickOption::Option2)];
}

float GameOptions::GetAnimationSpeed(float normal, float fast) {
    const bool hurries = Instance && Instance->AnimationSpeed == AnimationSpeedOption::Fast;
    // The battle is asked only if the player has chosen Fast; otherwise `normal` is returned
    // without looking at it.
    return hurries && RunningBattle::Instance().BattleMayHurry() ? fast : normal;
}

float GameOptions::GetCardDisplayTime(float slow, float fast) {
    // Unlike GetAnimationSpeed, this doesn't depend on a battle. Without an Instance, cards are
    // shown for the `slow` time.
    const auto speed = Instance ? Instance->CardDisplaySpeed : CardDisplaySpeedOption::Slow;
    // Has to be sorted out first, since the next line would treat Manual like Fast.
    if (speed == CardDisplaySpeedOption::Manual) return -1;
    return speed == CardDisplaySpeedOption::Slow ? slow : fast;
}
