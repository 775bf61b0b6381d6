#pragma once
#include "engine/core/Upward.h"

#include <functional>
#include <string>
#include <string_view>

// What requests show and ask the player. The interface implements it; without an implementation nothing is
// shown, nobody answers, and everything else works.
class NetBoxes : public engine::Upward<NetBoxes> {
  public:
    struct Message {
        std::string Title{}, Text{};
        bool HasOK = true, HasCancel = false, ClosesByTapBeside = false, OnParchment = false;
        bool EndsSession = false;  // nothing of what was asked before matters any more
        std::string OKLabel = "ok", CancelLabel = "cancel";
        std::function<void(bool accepted)> Done{};
    };
    struct Question {
        std::string Title{}, Text{}, Prefilled{};
        int CharacterLimit = 0;
        std::string Reason{};  // why the last answer was not taken
        bool HasCancel = false, NeedsTerms = false;
        bool HasAgreed = false;  // to the terms, the last time
        std::string CancelLabel = "cancel";
        // May trim the answer; a text refuses it and is shown.
        std::function<bool(std::string& answer, std::string& error)> Validate{};
        std::function<void(bool accepted, const std::string& answer)> Done{};  // cancelled: false and no text
    };

    // How a text marks what went wrong; a dark box lightens it.
    static constexpr std::string_view ErrorRed = "<#A31919FF>";
    static std::string InRed(std::string_view text) {
        return std::string(ErrorRed).append(text).append("</color>");
    }

    virtual ~NetBoxes() = default;
    // Covers everything until the caller ends it by what is returned, or drops that.
    [[nodiscard]] virtual std::function<void()> ShowLoading(const std::string& /*text*/) {
        return [] {};
    }
    virtual void RequestEnded() {}
    virtual void ShowMessage(const Message&) {}
    virtual void Ask(const Question&) {}
    virtual void ShowConnectionError(const std::string& /*text*/) {}  // a banner that goes by itself
};
