#pragma once
#include "engine/data/EnumNames.h"
#include "gui/boxes/FadingBox.h"

#include <functional>
#include <string>

class GUIButtonHold;
namespace engine {
class Label;
}

// The box for messages and simple questions: title, text, OK and perhaps cancel.
class MessageBox : public FadingBox {
  public:
    enum class BackType { Dark, Parchment };
    using Callback = std::function<void()>;
    struct Look {
        BackType Back = BackType::Dark;
        std::string Type{};  // name of the icon that is shown
        bool ShowCancelButton = false;
        std::string OKButtonLabel = "ok", CancelButtonLabel = "cancel";
        bool ShowOKButton = true;
        bool RequireOKLongPress = false;
        bool SizeTall = false;
        bool IsNotice = false;  // the box asks nothing: OK and back do the same
        // The session ends with this message: it replaces all other questions, and nothing lies over it.
        bool IsLast = false;
    };
    static engine::Ref<MessageBox> Instance;

    engine::Ref<engine::Object> Content{};
    engine::Ref<engine::Object> Body{};  // the part of the box above the buttons
    engine::Ref<engine::Label> Title{}, Text{};
    engine::Ref<engine::Object> ButtonOK{}, ButtonCancel{};
    engine::Ref<engine::Object> WayOut{};  // tells how to answer "no" if there is no cancel button
    engine::Ref<GUIButtonHold> ButtonOKHold{};
    engine::Ref<engine::Object> BackDark{}, BackParch{};
    engine::Ref<engine::Object> TypeContainer{};  // holds an icon for each `Type`

    // A callback may show the box again. With `allowScreenClickCancel`, a tap beside the box and the back
    // button cancel it.
    void Show(const std::string& title, const std::string& text, bool allowScreenClickCancel = false,
              Callback clickOK = {}, Callback clickCancel = {});
    void Show(const std::string& title, const std::string& text, bool allowScreenClickCancel,
              Callback clickOK, Callback clickCancel, const Look& look);
    // Closes a question that is no longer needed, or drops it if it still waits. Neither callback is called.
    void TakeBack(const std::string& title);
    void ClickOK();
    void ClickOKHold();
    void ClickCancel();
    void ClickScreen();
    void OnBack() override { ClickScreen(); }
    bool HearsBack() const override { return _allowScreenClickCancel; }

    void DoAwake() override { Wake(*this); }
    void OnHide() override;

  private:
    void ComeBeforeAll();
    bool NeedsHold() const;
    void Close(Callback& answer);

    bool _allowScreenClickCancel = false;
    Callback _clickOKCallback{}, _clickCancelCallback{};
    std::string _question{};
};
ENUM_NAMES(MessageBox::BackType, Dark, Parchment)
