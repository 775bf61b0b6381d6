#pragma once
#include "engine/core/Color.h"
#include "gui/boxes/FadingBox.h"

#include <functional>
#include <string>

class ColorGroup;
class RichTextLinkHandler;
namespace engine {
class Image;
class Label;
class LayoutElement;
class TextInput;
}  // namespace engine

// Asks for a text, which may have to pass a check, and perhaps for consent to the terms.
class MessageBoxInput : public FadingBox {
  public:
    // May change the text. Returns false to refuse it, with the reason in `error`.
    using ValidateTextHandler = std::function<bool(std::string& text, std::string& error)>;
    using DoneCallback = std::function<void(const std::string& text)>;
    static engine::Ref<MessageBoxInput> Instance;

    engine::Ref<engine::Label> Title{}, Text{};
    engine::Ref<engine::TextInput> InputText{};
    engine::Ref<engine::LayoutElement> InputTextLayout{};
    engine::Ref<engine::Object> CheckboxContainer{};
    engine::Ref<engine::Image> CheckmarkImage{};
    engine::Ref<engine::Label> CheckboxText{};
    engine::Ref<RichTextLinkHandler> CheckboxTextLinkHandler{};
    engine::Color ColorCheckmarkInactive{}, ColorCheckmarkActive{};
    engine::Ref<ColorGroup> ColorCheckmarkGlow{};  // colour 0 is the normal one, colour 1 a warning
    engine::Ref<engine::Label> LabelError{};       // shown and hidden with its parent
    engine::Ref<engine::Object> ExtraButtonsContainer{};
    engine::Ref<engine::Object> ButtonCancel{};  // shown only if the player may cancel

    void Show(const std::string& title, const std::string& text, const std::string& inputText,
              DoneCallback done, bool allowCancel = true, ValidateTextHandler validate = {});
    void ShowMultiLine(const std::string& title, const std::string& text, const std::string& inputText,
                       int maxLength, DoneCallback done, bool allowCancel = true,
                       ValidateTextHandler validate = {});
    // Keeps an answer that was refused: it is filled in when the player is asked the same again.
    static void KeepAnswer(const std::string& title, const std::string& inputText, const std::string& answer);
    // Call the next four right after showing the box.
    void EnableCheckBoxTOSandPrivacy(bool hasAgreed = false);
    // Shows why the answer was refused, until the player changes the answer or sets the checkmark.
    void ShowReason(const std::string& text);
    void SetCancelLabel(const std::string& label);  // lasts until the box is shown again
    void TellCancelled(std::function<void()> cancelled) { _cancelled = std::move(cancelled); }

    void ClickOK();
    void ClickCancel();
    void ClickCheckmark();
    void Show_TermsOfService();
    void Show_Privacy();
    void OnSubmit() override;
    void OnBack() override { ClickCancel(); }
    bool HearsBack() const override { return _allowCancel; }
    void Hide() override;
    void DoAwake() override;

  private:
    void Open(const std::string& title, const std::string& text, const std::string& inputText,
              DoneCallback done, bool allowCancel, ValidateTextHandler validate);
    void SetField(int maxLength, bool multiLine, float height);
    void ShowErrorLine(bool show);
    void RefreshCheckmark();

    std::string _question{};
    ValidateTextHandler _validateFunction{};
    DoneCallback _doneCallback{};
    std::function<void()> _cancelled{};
    bool _checkmarkChecked = false, _requireCheckmark = false, _allowCancel = true;
    std::string _requireCheckmarkErrorText{};
};
