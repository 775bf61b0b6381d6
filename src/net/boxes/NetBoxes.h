#pragma once
#include <cstdint>
#include <functional>
#include <string>

// What requests show and ask the player. The interface implements it; without an implementation nothing is
// shown, nobody answers, and everything else works.
class NetBoxes {
  public:
    struct Message {
        std::string Title{}, Text{};
        bool HasOK = true, HasCancel = false, ClosesByTapBeside = false;
        std::string OKLabel = "ok";
        std::function<void(bool accepted)> Done{};
    };
    struct Question {
        std::string Title{}, Text{}, Prefilled{};
        int CharacterLimit = 0;
        bool HasCancel = false, NeedsTerms = false;
        // May trim the answer; a text refuses it and is shown.
        std::function<bool(std::string& answer, std::string& error)> Validate{};
        std::function<void(bool accepted, const std::string& answer)> Done{};
    };

    virtual ~NetBoxes() = default;
    virtual void ShowLoading(const std::string& /*text*/, bool /*autoHide*/) {}
    virtual void HideLoading() {}
    virtual void RequestEnded() {}  // hides the loading box if it hides by itself
    virtual void ShowMessage(const Message&) {}
    virtual void Ask(const Question&) {}
    virtual void ShowConnectionError(const std::string& /*text*/) {}  // a banner that goes by itself

    static NetBoxes& Instance();
    static void Use(NetBoxes* boxes);  // none: nothing is shown
};

// What a refused request gives back to the player's record. Whatever the server has told since the change is
// right already: each time it tells an amount anew, that amount gets a new edition, and changes of an earlier
// one are not given back.
class NetRollback {
  public:
    virtual ~NetRollback() = default;
    virtual uint32_t MoneyEdition() const { return 0; }
    virtual uint32_t CardEdition(int /*cardId*/) const { return 0; }
    static uint32_t NewEdition();  // no two are alike, whatever they are of
    virtual void GiveBack(int /*gold*/, int /*gems*/, int /*war*/, uint32_t /*edition*/) {}
    virtual void GiveBackCard(int /*cardId*/, int /*copies*/, int /*upgraded*/, uint32_t /*edition*/) {}

    static NetRollback& Instance();
    static void Use(NetRollback* record);
};
