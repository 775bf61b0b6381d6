#pragma once
#include "engine/core/Upward.h"

#include <functional>
#include <string>
#include <string_view>

// Boxes in which requests tell or ask the player something. The interface implements them; without an
// implementation nothing is shown, and no question is answered.
class NetBoxes : public engine::Upward<NetBoxes> {
  public:
    struct Message {
        std::string Title{}, Text{};
        bool HasOK = true, HasCancel = false, ClosesByTapBeside = false, OnParchment = false;
        bool EndsSession = false;  // this message drops all boxes that are open or waiting
        std::string OKLabel = "ok", CancelLabel = "cancel";
        std::function<void(bool accepted)> Done{};
    };
    struct Question {
        std::string Title{}, Text{}, Prefilled{};
        int CharacterLimit = 0;
        std::string Reason{};  // why the last answer was refused
        bool HasCancel = false, NeedsTerms = false;
        bool HasAgreed = false;  // the player has agreed to the terms before
        std::string CancelLabel = "cancel";
        // May trim the answer. Returns false to refuse it, with `error` to be shown.
        std::function<bool(std::string& answer, std::string& error)> Validate{};
        // After a cancel: false and an empty text.
        std::function<void(bool accepted, const std::string& answer)> Done{};
    };

    // The colour of errors in texts. On a dark box it is shown lighter.
    static constexpr std::string_view ErrorRed = "<#A31919FF>";
    static std::string InRed(std::string_view text) {
        return std::string(ErrorRed).append(text).append("</color>");
    }

    virtual ~NetBoxes() = default;
    // Covers the screen until the returned function is called or destroyed.
    [[nodiscard]] virtual std::function<void()> ShowLoading(const std::string& /*text*/) {
        return [] {};
    }
    virtual void RequestEnded() {}
    virtual void ShowMessage(const Message&) {}
    virtual void Ask(const Question&) {}
    // Shows a banner that disappears by itself.
    virtual void ShowConnectionError(const std::string& /*text*/) {}
};
