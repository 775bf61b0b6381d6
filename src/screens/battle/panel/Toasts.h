#pragma once
#include "battle/board/BattlePanel.h"
#include "engine/core/Ref.h"

#include <optional>
#include <string>
#include <vector>

class InGameMessage;

// The messages that appear over a battle by themselves. Each kind has a widget.
class Toasts {
  public:
    // What the toasts need of their screen. All of it is set in the layout.
    struct Screen {
        using ToastPart = engine::Ref<InGameMessage>;
        ToastPart Message{}, CardMessage{}, WaveMessage{}, BloodMessage{}, RulesMessage{}, GlowMessage{};
        ToastPart VictoryMessage{}, DefeatMessage{};
        engine::Ref<engine::Object> HandRoom{};  // the part of the board that the hand covers
    };
    explicit Toasts(const Screen& screen) : _screen(screen) {}

    void Show(const BattlePanel::Toast& toast);
    void ShowInPlaceOfHand(const std::string& text);  // until a toast of the kind `Card` is hidden
    void Hide(BattlePanel::ToastKind kind);
    void Clear();         // removes all toasts immediately
    void ClearPassing();  // removes the toasts that have a time limit
    void MakeRoom();      // called in each frame: toasts keep off speech

  private:
    InGameMessage* Of(BattlePanel::ToastKind kind) const;
    std::vector<Screen::ToastPart> All() const;
    void PlaceNote(bool isOverHand);

    const Screen& _screen;
    std::optional<float> _inPlaceOfHand{};  // the height of CardMessage in the layout
};
