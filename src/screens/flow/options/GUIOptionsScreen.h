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

// The player's settings: speed, sound and picture, his name, and the reset of his story. There is one
// instance, which the menu's options and the pause menu both show. A change is stored at once, a new volume a
// second later. Some changes take effect only when the screen closes, such as the quality of the picture.
class GUIOptionsScreen : public GUIElementHidden {
  public:
    using LabelPart = engine::Ref<engine::Label>;
    using Part = engine::Ref<engine::Object>;

    // ---- set in the layout: a part that the layout lacks is not shown ----
    LabelPart ValueAccountID{};  // also shows the client's build
    LabelPart ValueDebug{};      // names the server; hidden for the live one, unless chosen by an override
    LabelPart ValueDisplayCards{}, ValueGameSpeed{}, ValueHUD{}, ValueMarkers{}, ValueGraphicQuality{},
        ValueDeckInterface{}, ValueZoomMode{}, ValueScreenClick{}, ValueLongpress{}, ValueChatSize{};
    LabelPart ValueServerOverride{};  // for developers; to hide it, hide its parent
    engine::Ref<engine::Slider> ValueMusicVolume{}, ValueSoundVolume{};  // per cent
    engine::Ref<GUIButton> ButtonConnectGooglePlay{};
    LabelPart ButtonConnectGooglePlayText{};
    engine::Color GooglePlayColor{};  // the caption's colour once the account is linked
    Part ButtonRestorePurchases{};    // removed, as purchases restore themselves
    Part ButtonDiscord{}, ButtonWiki{};
    Part DebugScreen{};  // texts that the support asks the player for
    LabelPart LabelChangeNameGemCost{};
    // The order in which hidden buttons are tapped to open the developer's options. Empty: they can't be
    // opened.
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
    // Sends a request about the player. `unknown` runs if no answer tells whether the server has carried out
    // the request.
    void SendProfile(const PackagePointer& package, const char* waiting, Answered answered,
                     Routine unknown = nullptr);

    bool _volumeMoved = false;  // volume has changed since the last save
    size_t _miscIndex = 0;
    int _miscIndex2 = 0;
    float _miscTime = -1, _miscTime2 = -1;  // seconds left for the next tap
};
