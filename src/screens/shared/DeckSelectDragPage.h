#pragma once
#include "engine/core/Curve.h"
#include "gui/elements/GUIElement.h"

class DeckSelector;
namespace engine {
class Image;
}

// The edge of a deck selector: a deck that is dragged there, and held, turns the page.
class DeckSelectDragPage : public GUIElement {
  public:
    // ---- set in the layout ----
    engine::Ref<::DeckSelector> DeckSelector{};
    int PageMod = 1;  // pages to turn; -1: to the previous page
    float TimeForPageSwitch = 0.8F,
          TimeForPageSwitchExtra = 0.4F;  // in seconds; TimeForPageSwitchExtra is added for each further page
    engine::Ref<engine::Image> ImageActive{};
    engine::Curve ImageActiveAlpha{};  // opacity, by the part of the waiting time that is left

    bool CanBeDragged = false;  // there is a page on this side

    void OnPointerEnter(float extraTime);
    void OnPointerLeave();

    void OnCreated() override { OnPointerLeave(); }
    void OnDisabled() override { OnPointerLeave(); }
    void OnFrame() override;

  private:
    float _countdown = -1;
};
