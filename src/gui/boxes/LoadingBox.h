#pragma once
#include "gui/elements/GUIElement.h"
#include "gui/elements/IGUIModalScreen.h"

#include <functional>
#include <map>
#include <string>

namespace engine {
class Label;
}

// Covers everything while the player has to wait, and goes with the last one for whom he does.
class LoadingBox : public GUIElement, public IGUIModalScreen {
  public:
    static engine::Ref<LoadingBox> Instance;
    engine::Ref<engine::Label> TextLabel{};

    // Until the end that is returned is called, or its last copy is gone. The latest title is read.
    [[nodiscard]] std::function<void()> Show(const std::string& title);
    bool IsNeeded() const { return !_titles.empty(); }
    void OnSubmit() override {}
    void OnBack() override;
    void OnHide() override;
    void DoAwake() override;

  private:
    void Refresh();

    std::map<int, std::string> _titles{};  // of all who wait
    int _shown = 0;
};
