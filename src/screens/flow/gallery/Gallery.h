#pragma once
#include "gui/screens/GUIScreen.h"

#include <string>

class FilterRangeInt;
class GUICounter;
class GUIElementHidden;
class GUILevelBadge;
class GUILevelBar;
class PopupAnimText;
class ItemList;
class RichTextLinkHandler;
class ScrollInfinite;
namespace engine {
class Animator;
class Label;
}  // namespace engine

// A page of the gallery: opens boxes, fills lists, counts up gold and experience, or plays music.
class Gallery : public GUIScreen {
  public:
    static std::string Title(std::string name);  // returns the name with a capital first letter

    engine::Ref<engine::Label> Answer{};  // what the player has answered or chosen last
    engine::Ref<ItemList> Row{};
    engine::Ref<ScrollInfinite> Column{};
    engine::Ref<GUIElementHidden> Guest{};
    engine::Ref<engine::Object> PopupTemplate{}, PopupPlace{};

    engine::Ref<GUICounter> Gold{}, Gems{};
    engine::Ref<GUILevelBar> Experience{};
    engine::Ref<GUILevelBadge> Badge{};
    engine::Ref<FilterRangeInt> Range{};
    engine::Ref<RichTextLinkHandler> Links{};

    void Win();  // adds gold, gems and experience
    void TellRange();
    void ShowMessage();
    void ShowParchment();
    void ShowHold();
    void ShowInfo();
    void ShowInput();
    void ShowMultiLine();
    void ShowTerms();
    void ShowList();
    void ShowPay();
    void ShowGuest();
    void ShowLoading();
    void ShowToast();
    void ShowBanner();
    void ShowPopup();
    void FillColumn(int entries);
    void PlayMusic(const std::string& name);  // fades from the last piece to this one
    void PlayOnce(const std::string& name);   // the music returns afterwards
    void SetMusicVolume(float volume);
    void SetSoundVolume(float volume);
    void SwitchAmbience();

    void OnStart() override;

  private:
    void Say(const std::string& answer);

    int _experience = 60;
};
