#pragma once
#include "gui/boxes/FadingBox.h"

#include <functional>
#include <string>

namespace engine {
class Label;
}

// A text with one OK button. The back button does the same as OK.
class MessageBoxInfo : public FadingBox {
  public:
    static engine::Ref<MessageBoxInfo> Instance;
    engine::Ref<engine::Label> Title{}, Text{};

    void Show(const std::string& title, const std::string& text, std::function<void()> done);
    void ClickOK();
    void OnBack() override { ClickOK(); }
    void DoAwake() override { Wake(*this); }

  private:
    std::function<void()> _doneCallback{};
};
