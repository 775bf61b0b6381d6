#pragma once
#include "engine/core/Color.h"
#include "gui/screens/GUIElementHidden.h"
#include "net/package/VanePackage.h"
#include "net/session/VaneNetwork.h"

#include <string>
#include <vector>

class GUIButton;
template <class T>
class CircularList;
namespace engine {
class Label;
class Slider;
}  // namespace engine

// What the player sets as he likes: speed, sound and picture, his name, and the story from its beginning. The
// game has one of it, which the menu's options and the pause menu take in by turns. Values hold and are
// stored at once; the picture follows when the screen around it hides.
class GUIOptionsScreen : public GUIElementHidden {
  public:
    using LabelPart = engine::Ref<engine::Label>;
    using Part = engine::Ref<engine::Object>;

    // ---- set in the layout: what it has no place for does not show ----
    LabelPart ValueAccountID{};  // with the build
    LabelPart ValueDebug{};      // the server, unless it is the live one
    LabelPart ValueDisplayCards{}, ValueGameSpeed{}, ValueHUD{}, ValueMarkers{}, ValueGraphicQuality{},
        ValueDeckInterface{}, ValueZoomMode{}, ValueScreenClick{}, ValueLongpress{}, ValueChatSize{};
    LabelPart ValueServerOverride{};  // a developer's; hidden with what is around it
    engine::Ref<engine::Slider> ValueMusicVolume{}, ValueSoundVolume{};  // per cent
    engine::Ref<GUIButton> ButtonConnectGooglePlay{};
    LabelPart ButtonConnectGooglePlayText{};
    engine::Color GooglePlayColor{};  // of its caption, once linked
    Part ButtonRestorePurchases{};    // purchases restore themselves
    Part ButtonDiscord{}, ButtonWiki{};
    Part DebugScreen{};  // what the support asks the player for
    LabelPart LabelChangeNameGemCost{};
    // The hidden buttons that open a developer's options, in their order. Empty: none does.
    std::vector<int> MiscOrder{};

    void RefreshOptionsInitial();
    void RefreshOptions();

    void ClickDisplayCards();
    void ClickGameSpeed();
    void ClickEnemyHUD();
    void ClickEnemyMarkers();
    void ClickGraphicQuality();
    void ClickDeckInterface();
    void ClickScreenClick();
    void ClickLongpress();
    void ClickChatSize();
    void ClickZoomMode();
    void ClickServer();
    void ValueChangeMusicVolume(float value);
    void ValueChangeSoundVolume(float value);
    void ShowTermsOfService();
    void ShowPrivacyPolicy();
    void ShowDebugScreen(bool show);
    void ClickDiscord();
    void ClickWiki();
    void ClickMisc(int index);
    void ClickMisc2();

    // ---- the player himself (GUIOptionsScreenPlayer.cpp) ----
    void ClickConnectGooglePlay();
    void ClickChangeName();
    void ClickResetStory();

    void DoAwake() override;
    void DoStart() override;
    void OnShow() override;
    void OnNews() override { RefreshOptions(); }
    void OnHideFromScreen() override;
    void OnFrame() override;

  private:
    using Answered = void (GUIOptionsScreen::*)(const engine::Json& reply);
    using Routine = engine::Routine (GUIOptionsScreen::*)();

    template <class Option>
    void Step(Option& option, CircularList<Option>& values);
    void OptionSet();
    void VolumeMoved(int32_t& volume, float value);
    void RefreshGooglePlay();
    void RefreshNameCost();
    void ServiceConnectionHandler(bool success, const std::string& errorCode, const std::string& message);
    void SubmitNewName1(const std::string& name, int32_t price);
    void SubmitNewName2(const std::string& name, int32_t price);
    void SubmitNewName_Success(const engine::Json& reply);
    engine::Routine TellNewName();
    void ClickResetStory1();
    void ClickResetStory2();
    void ClickResetStory3();
    void ResetStory_Success(const engine::Json& reply);
    engine::Routine BeginAnew();
    // `unknown`: when nobody can say what became of it.
    void SendProfile(const PackagePointer& package, const char* waiting, Answered answered,
                     Routine unknown = nullptr);

    bool _volumeMoved = false;  // and not stored yet
    size_t _miscIndex = 0;
    int _miscIndex2 = 0;
    float _miscTime = -1, _miscTime2 = -1;  // seconds left for the next tap
};
