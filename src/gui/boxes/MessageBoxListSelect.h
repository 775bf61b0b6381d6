#pragma once
#include "engine/core/Routine.h"
#include "gui/boxes/FadingBox.h"

#include <functional>
#include <string>
#include <vector>

namespace engine {
class Label;
}

// A box in which the player chooses one of several texts.
class MessageBoxListSelect : public FadingBox {
  public:
    using DoneCallback = std::function<void(int index, const std::string& item)>;
    static engine::Ref<MessageBoxListSelect> Instance;

    engine::Ref<engine::Object> ListItemTemplate{};  // a button with a label
    engine::Ref<engine::Label> Title{};
    engine::Ref<engine::Object> ListContent{};  // holds the items, in a scroll view

    void Show(const std::string& title, const std::vector<std::string>& items, DoneCallback done,
              const std::string& disabledOption = {});
    void ClickScreen() { Hide(); }
    void OnBack() override { Hide(); }
    void DoAwake() override { Wake(*this); }
    void OnHide() override;

  private:
    engine::Routine Fill(std::vector<std::string> items, std::string disabledOption);
    void AddEntry(int index, const std::string& item, bool enabled);
    void Choose(int index, const std::string& item);

    DoneCallback _doneCallback{};
    engine::RoutineHandle _filling{};
};
