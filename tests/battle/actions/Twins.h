/*
 * Writes what a battle would show as lines of text into one shared string, so that a test can
 * compare the order of events across panels, story, boxes, exits and network messages. Each twin
 * registers itself with its base class when constructed, through Use, and withdraws with Forget
 * when destroyed, so its lifetime decides how long it is in use. Most methods that receive a
 * callback tell their line first and then pass the callback to the base class, whose default
 * answers. An override that does not pass it on has to see to the callback itself, or whatever
 * waits for it will not go on.
 */
#pragma once
#include "battle/board/BattleBoard.h"
#include "battle/board/BattleBoxes.h"
#include "battle/board/BattleExits.h"
#include "battle/board/BattlePanel.h"
#include "battle/board/BattleStory.h"
#include "battle/board/CombatTexts.h"
#include "net/boxes/NetBoxes.h"
#include "state/battles/ServerGame.h"
#include "state/cards/ServerCard.h"

#include <fmt/format.h>

#include <string>
#include <utility>

// Stand-ins for the screens around a battle: they write down what they should show, and answer with the
// defaults of a client without screens. A test can derive from one to answer otherwise.
namespace Twins {

// Being inline, this is one string for all source files that include the header. Nothing here
// empties it, so lines pile up until a test clears them.
inline std::string Lines;

// Each entry ends in a line break, which expected texts must therefore include, as in "trigger
// Oath\n".
inline void Tell(const std::string& line) { Lines += line + "\n"; }
inline std::string Names(const RecordList<ServerCard>& cards) {
    std::string names;
    // The comma depends on names being empty before the append, so the first name gets none: Curse
    // and Ward give "Curse, Ward", and an empty list gives "".
    for (const auto& card : cards) names += (names.empty() ? "" : ", ") + card->NameShort();
    return names;
}

struct Panel : BattlePanel {
    Panel() { Use(this); }
    ~Panel() override { Forget(*this); }
    GUICardListDisplay* DisplayCardsInfo(const std::string& title, const Cards& cards) override {
        Tell("cards " + title + ": " + Names(cards));
        // No display is built, so the caller gets null, as from the other three methods that
        // display cards.
        return nullptr;
    }
    GUICardListDisplay* DisplayCardsTrigger(const Cards& cards) override {
        Tell("trigger " + Names(cards));
        return nullptr;
    }
    GUICardListDisplay* DisplayCardsDraw(const std::string& title, const Cards& cards) override {
        Tell("draw " + title + ": " + Names(cards));
        return nullptr;
    }
    GUICardListDisplay* DisplayCardsReplay(const Cards& cards) override {
        Tell("replay " + Names(cards));
        return nullptr;
    }
    void ReplayDiscardedCards(const Discard& discard, Callback done) override {
        // Told before the base class gets the callback: if that runs at once and tells more, the
        // lines still stand in the order of events.
        Tell("discard " + Names(discard.Which));
        BattlePanel::ReplayDiscardedCards(discard, std::move(done));
    }
    void AddDiscardToDeckCard(const std::shared_ptr<ServerCard>& card) override {
        Tell("into the deck " + card->NameShort());
    }
    void ShowToast(const Toast& toast) override {
        // A toast without text gives its title alone, without the slash.
        Tell(toast.Text.empty() ? toast.Title : toast.Title + " / " + toast.Text);
    }
    // The fader, the skip button and the turning end-turn button are states, not events: the last
    // value is kept and no line is written, so they don't disturb the expected texts.
    void ShowLoadingFader(bool show) override { Fader = show; }
    void ShowSkip(bool show) override { Skip = show; }
    void RotateEndTurn(bool rotate) override { Rotates = rotate; }
    // Needs a game on the board. The objective is copied at this moment, so a later change in the
    // game shows up only after another refresh.
    void RefreshGameObjective() override { Objective = BattleBoard::Instance().Game()->Objective; }
    void ShowLoadRewards(const std::string& text) override { Tell("load " + text); }
    void ShowLoadRewardsRetry(const std::string& text, Callback retry) override {
        Tell("retry " + text);
        BattlePanel::ShowLoadRewardsRetry(text, std::move(retry));
    }
    void ShowContinuePanel(Callback goOn, Callback modifyDeck) override {
        Tell("continue?");
        BattlePanel::ShowContinuePanel(std::move(goOn), std::move(modifyDeck));
    }
    // Leaving is only noted; the base class is not called.
    void GoBack() override { Tell("back"); }

    bool Fader = false, Skip = false, Rotates = false;
    std::string Objective{};
};

struct Texts : CombatTexts {
    Texts() { Use(this); }
    ~Texts() override { Forget(*this); }
    void ShowHit(GameHero&, const AttackRecord::TargetAttack& hit) override {
        Tell(fmt::format("hit {} by {}", hit.TargetID, hit.FinalDamage));
    }
    void PopupSmallText(glm::vec3, const std::string& text, engine::Color) override { Tell("text " + text); }
    void PopupText(glm::vec3, const std::string& text, engine::Color, const std::string&) override {
        // "Bump!" is told, a plain "3" is not.
        if (text.ends_with('!')) Tell(text);  // other texts are numbers
    }
    // The element appears as the number of its enum value: type 2 with code "ew" and damage 1
    // gives "element 2 ew 1".
    void PopupElement(glm::vec3, ElementType element, const std::string& code, int32_t damage) override {
        Tell(fmt::format("element {} {} {}", static_cast<int>(element), code, damage));
    }
};

struct Story : BattleStory {
    Story() { Use(this); }
    ~Story() override { Forget(*this); }
    // Holds the text alone. Who is speaking can be seen from the lines of a panel that tells it.
    void ShowBubble(const Bubble& bubble) override { Tell("says " + bubble.Text); }
    void ShowTextBox(const std::string& text) override { Tell("box " + text); }
    void ShowNote(const Note& note, Callback closed) override {
        Tell("note " + note.Title);
        BattleStory::ShowNote(note, std::move(closed));
    }
    void ShowTimer(const std::string& title, const std::string&, float seconds) override {
        // A whole number of seconds is written without decimals, such as "timer Closed 50".
        Tell(fmt::format("timer {} {}", title, seconds));
    }
    void ShowDialogue(const std::string& lastText, const engine::Json& options, int32_t forced,
                      Choice chosen) override {
        // The forced option is not part of the line, though the base class receives it. A test
        // that needs to see it has to override this method.
        Tell("dialogue " + lastText);
        BattleStory::ShowDialogue(lastText, options, forced, std::move(chosen));
    }
    void ShowDialogueInitiate(const engine::Json& options, Choice chosen) override {
        Tell("questions");
        BattleStory::ShowDialogueInitiate(options, std::move(chosen));
    }
    void ShowDialogueNextLevel(const engine::Json& options, Choice chosen) override {
        Tell("next level?");
        BattleStory::ShowDialogueNextLevel(options, std::move(chosen));
    }
};

struct Boxes : BattleBoxes {
    Boxes() { Use(this); }
    ~Boxes() override { Forget(*this); }
    // The offered cards are listed in the order in which they came, before the base class makes
    // its choice.
    void PickCard(const CardPick& pick, std::function<void(const CardPointer&)> picked) override {
        Tell("pick " + pick.Title + ": " + Names(pick.Offered));
        BattleBoxes::PickCard(pick, std::move(picked));
    }
    void Pay(const Price& price, std::function<void(bool)> answered) override {
        Tell(fmt::format("pay {}", price.Gems));
        BattleBoxes::Pay(price, std::move(answered));
    }
    // There is no callback to serve here, so nothing goes on to the base class; the same holds for
    // ShopBought and OpenPack.
    void BuyGems(int32_t amount) override { Tell(fmt::format("buy {} gems", amount)); }
    void ShuffleDeck(const Shuffle& shuffle, Callback done) override {
        Tell("shuffle " + Names(shuffle.Added));
        BattleBoxes::ShuffleDeck(shuffle, std::move(done));
    }
    void ShowWarIntro(const WarIntro& intro, Callback done) override {
        Tell("war " + intro.Defender);
        BattleBoxes::ShowWarIntro(intro, std::move(done));
    }
    void ShowTips(const std::vector<std::string>& tips, Callback done) override {
        Tell(fmt::format("tips {}", fmt::join(tips, ", ")));
        BattleBoxes::ShowTips(tips, std::move(done));
    }
    void ShowShop(const Shop& shop) override {
        Tell("shop " + shop.Title + ": " + Names(shop.Offered));
        BattleBoxes::ShowShop(shop);
    }
    void ShopBought(int32_t slot, const Cards&) override { Tell(fmt::format("bought {}", slot)); }
    void OpenPack() override { Tell("pack"); }
    void ShowPackCards(const Cards& cards, Callback done) override {
        Tell("in the pack " + Names(cards));
        BattleBoxes::ShowPackCards(cards, std::move(done));
    }
};

// Apart from ShowSummary, which has a callback to pass on, these methods stop at their line: no
// battle is loaded and no other screen opened. A test that wants to play on overrides NextBattle
// or ReloadBattle.
struct Exits : BattleExits {
    Exits() { Use(this); }
    ~Exits() override { Forget(*this); }
    void ReloadBattle(int32_t gameID) override { Tell(fmt::format("reload {}", gameID)); }
    void ShowSummary(const engine::Json& claim, Callback completed) override {
        Tell("summary");
        BattleExits::ShowSummary(claim, std::move(completed));
    }
    void ShowMap(bool) override { Tell("map"); }
    void ShowWar() override { Tell("war map"); }
    void ShowHub() override { Tell("hub"); }
    void NextBattle(int32_t after) override { Tell(fmt::format("next battle after {}", after)); }
    void EditDeck(int32_t deckID, int32_t, const std::vector<int32_t>&) override {
        Tell(fmt::format("deck {}", deckID));
    }
};

// Neither method calls the base class, and ShowMessage leaves message.Done alone, so a message
// that waits for an answer gets one only from a derived twin.
struct Banners : NetBoxes {
    Banners() { Use(this); }
    ~Banners() override { Forget(*this); }
    void ShowConnectionError(const std::string& text) override { Tell("failed: " + text); }
    void ShowMessage(const Message& message) override { Tell("message " + message.Title); }
};

}  // namespace Twins
