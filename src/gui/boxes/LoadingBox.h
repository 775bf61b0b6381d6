#pragma once
#include "gui/elements/GUIElement.h"
#include "gui/elements/IGUIModalScreen.h"

#include <functional>
#include <map>
#include <string>

namespace engine {
class Label;
}

// Covers everything while the player has to wait, and goes with the last order that needs it.
class LoadingBox : public GUIElement, public IGUIModalScreen {
  public:
    static engine::Ref<LoadingBox> Instance;
    engine::Ref<engine::Label> TextLabel{};

    // Until the caller ends it by what is returned, or drops that. The player reads the latest title.
    [[nodiscard]] std::function<void()> Show(const std::string& title);
    bool IsNeeded() const { return !_titles.empty(); }
    void OnSubmit() override {}
    void OnBack() override;
    void OnHide() override;
    void DoAwake() override;

  private:
    void Refresh();

    std::map<int, std::string> _titles{};  // of all that is under way
    int _shown = 0;
};
