#pragma once
#include "engine/core/Color.h"
#include "gui/elements/GUIElement.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {
class Button;
class Label;
class Material;
}  // namespace engine

// Pages to be read, on parchment, on stone or in glowing letters.
class ModalTextNote : public GUIElement {
  public:
    using Callback = std::function<void()>;
    using FontMaterial = std::shared_ptr<engine::Material>;
    static engine::Ref<ModalTextNote> Instance;

    std::string Style{};  // "glow", "stone"; anything else is parchment
    std::string Align{};  // "center"; anything else begins at the left

    // ---- set in the layout ----
    engine::Ref<engine::Label> Title{}, Text{}, Footer{};
    engine::Ref<engine::Button> ButtonPagePrev{}, ButtonPageNext{};
    engine::Ref<engine::Object> BackParchment{}, BackStone{};
    FontMaterial FontTitle{}, FontParchment{}, FontStone{}, FontGlow{};
    engine::Color TitleColorDefault{};

    void Show(const std::string& title, std::vector<std::string> pages, Callback callbackDone);
    int32_t PageCurrent() const { return _pageCurrent; }
    void Refresh();
    void ClickPage(int32_t direction);
    void ClickDone();

    void DoAwake() override;
    // If the player has not closed the note himself, it does not call back.
    void OnHide() override { _callbackDone = nullptr; }

  private:
    void ShowStyle();

    int32_t _pageCurrent = 0;
    std::vector<std::string> _pages{};
    Callback _callbackDone{};
};
