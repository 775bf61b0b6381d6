#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/data/EnumNames.h"
#include "engine/data/Json.h"
#include "foundation/collections/CircularList.h"

enum class CardDisplaySpeedOption { Manual, Slow, Fast };
ENUM_NAMES(CardDisplaySpeedOption, Manual, Slow, Fast)
enum class AnimationSpeedOption { Normal, Fast };
ENUM_NAMES(AnimationSpeedOption, Normal, Fast)
enum class GraphicQualityOption { Low, Medium, High };
ENUM_NAMES(GraphicQualityOption, Low, Medium, High)
enum class DeckInterfaceOption { Option1, Option2, Option3 };
ENUM_NAMES(DeckInterfaceOption, Option1, Option2, Option3)
enum class ScreenClickOption { Option1, Option2, Option3, Option4, Option5, Option6, Option7 };
ENUM_NAMES(ScreenClickOption, Option1, Option2, Option3, Option4, Option5, Option6, Option7)
enum class ZoomModeOption { Far, Close, Dynamic };
ENUM_NAMES(ZoomModeOption, Far, Close, Dynamic)
enum class LongpressOption { Attack, Inspect };
ENUM_NAMES(LongpressOption, Attack, Inspect)
enum class ChatSizeOption { Normal, Large };
ENUM_NAMES(ChatSizeOption, Normal, Large)
enum class ServerOption { None, Alpha, Beta, Live };
ENUM_NAMES(ServerOption, None, Alpha, Beta, Live)

// The settings. Volumes, graphics, DeckInterface, the length of a press and the developers' options belong to
// this device; the others to each player who signs in on it. Screens change the fields and call SaveSettings.
class GameOptions : public engine::Component {
  public:
    static engine::Ref<GameOptions> Instance;

    engine::Event<> SettingsUpdated{};
    bool ShowEnemyTargetCircles = false, ShowEnemyHud = false;
    DeckInterfaceOption DeckInterface = DeckInterfaceOption::Option1;
    // A press is long from 0.7 seconds on: many taps last half a second.
    ScreenClickOption ScreenClick = ScreenClickOption::Option2;
    ZoomModeOption ZoomMode = ZoomModeOption::Far;
    LongpressOption Longpress = LongpressOption::Inspect;
    bool HeroAutoselect = true;
    ChatSizeOption ChatSize = ChatSizeOption::Normal;
    bool MuteChatClan = false, MuteChatClanOfficer = false;
    CardDisplaySpeedOption CardDisplaySpeed = CardDisplaySpeedOption::Slow;
    AnimationSpeedOption AnimationSpeed = AnimationSpeedOption::Normal;
    GraphicQualityOption GraphicQuality = GraphicQualityOption::Medium;
    GraphicQualityOption DefaultGraphicQuality = GraphicQualityOption::Medium;
    bool MuteMusic = false, MuteSoundFX = false;
    int32_t VolumeMusic = 100, VolumeSoundFX = 100;
    ServerOption Server = ServerOption::None;
    bool IsDebugLog = false;
    bool IsGFidel = false;  // the developer's switch: Server is stored only with it

    // What the buttons of the options screen step through.
    CircularList<CardDisplaySpeedOption> cardDisplayOptions{};
    CircularList<AnimationSpeedOption> animationSpeedOptions{};
    CircularList<GraphicQualityOption> graphicQualityOptions{};
    CircularList<DeckInterfaceOption> deckInterfaceOptions{};
    CircularList<ScreenClickOption> screenClickOptions{};
    CircularList<LongpressOption> longpressOptions{};
    CircularList<ChatSizeOption> chatSizeOptions{};
    CircularList<ZoomModeOption> zoomModeOptions{};
    CircularList<ServerOption> serverOptions{};

    void SaveSettings(bool autoRefresh);
    void SetInitialOptions(const engine::Json& options);  // the server's settings for a new player
    void UpdateAudioSettings();
    void UpdateVisualSettings();
    // A press that is released earlier than this counts as a tap. Only clan quests always take 0.7 seconds.
    static float LongPressSeconds();
    void SetGraphicFidelity();
    void SetDebugLog();

    // Returns `fast` only if the player has chosen it and a battle is being fought, not in a story scene.
    static float GetAnimationSpeed(float normal, float fast);
    static float GetCardDisplayTime(float slow, float fast);  // -1: the card stays until the player taps

    void OnCreated() override;
    void OnStarted() override;

  private:
    void LoadDeviceSettings();
    void LoadSettings();
    void LoadPlayer();  // reads the player's settings, before they are first changed or written
    void SavePlayer();

    int32_t _loadedUser = 0;
};
