#pragma once
#include "gui/elements/GUIElement.h"
#include "gui/elements/IGUIModalScreen.h"

#include <functional>
#include <map>
#include <string>

namespace engine {
class Label;
}

// Covers the screen while the player has to wait, until the last request that needs it has ended.
class LoadingBox : public GUIElement, public IGUIModalScreen {
  public:
    static engine::Ref<LoadingBox> Instance;
    engine::Ref<engine::Label> TextLabel{};

    // Stays until the returned function is called or destroyed. Of several titles the latest is shown.
    [[nodiscard]] std::function<void()> Show(const std::string& title);
    bool IsNeeded() const { return !_titles.empty(); }
    void OnSubmit() override {}
    void OnBack() override;
    void OnHide() override;
    void DoAwake() override;

  private:
    void Refresh();

    std::map<int, std::string> _titles{};  // titles of all waits that have not ended
    int _shown = 0;
};
