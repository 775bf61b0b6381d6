#pragma once
#include "cards/AnsweredTap.h"
#include "cards/CardDiscard.h"
#include "engine/core/RectTransform.h"
#include "engine/core/Upward.h"
#include "foundation/codes/HeroClass.h"
#include "foundation/records/JSONSerializable.h"
#include "foundation/sound/MusicManager.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class GameHero;
class GUICardListDisplay;
class ServerCard;

// What the battle asks of the screen around it: taps, the selected hero, cards, buttons and counters. Without
// a screen every question and every wait for a tap answers itself in the next frame, so that whole battles
// run without a picture. Discarded cards leave the hand even without a screen.
class BattlePanel : public engine::Upward<BattlePanel> {
  public:
    using Callback = std::function<void()>;
    using Cards = RecordList<ServerCard>;

    virtual ~BattlePanel() = default;

    // ---- taps ----
    // Calls `tapped` once: at the next tap anywhere or, if `seconds` is above 0, after that many real
    // seconds. A new wait drops the callback of the last one. If `tapped` is empty, taps do nothing. Returns
    // the number of the wait.
    virtual int32_t ModalEnable(Callback tapped, float seconds);
    // Ends this wait; 0: the current one.
    virtual void ModalDisable(int32_t wait = 0);
    // An empty text stands for "Click to continue".
    virtual void ShowClickToContinue(bool /*show*/, const std::string& /*text*/ = {}) {}
    // Waits while the player reads something that lies over the board. With 0 seconds the panel says that it
    // waits for a tap.
    int32_t LetRead(Callback read, float seconds);

    // ---- heroes ----
    virtual void UpdateSelectInfo(bool /*newSelection*/, GameHero* = nullptr) {}  // none: the selected hero
    virtual void SelectNearestHero() {}
    virtual void ClickHeroInfo(GameHero* = nullptr) {}  // none: the selected hero
    virtual void ShowSelectForTalk(GameHero&) {}
    virtual void ShowSelectForTalk(const std::string& /*name*/, HeroClass, const std::string& /*portrait*/) {}
    virtual void HideSelectPanel() {}

    // ---- cards; without a screen there is no display ----
    virtual void ShowPlayerCards() {}
    virtual void HidePlayerCards(const std::string& /*message*/) {}
    virtual void DisplayCards(const Cards&) {}  // to be played by the selected hero
    virtual GUICardListDisplay* DisplayCardsInfo(const std::string& /*title*/, const Cards&) {
        return nullptr;
    }
    virtual GUICardListDisplay* DisplayCardsTrigger(const Cards&) { return nullptr; }
    virtual GUICardListDisplay* DisplayCardsDraw(const std::string& /*title*/, const Cards&) {
        return nullptr;
    }
    virtual GUICardListDisplay* DisplayCardsReplay(const Cards&) { return nullptr; }
    virtual GUICardListDisplay* CardDisplay() { return nullptr; }
    // The open display takes no more taps, shows how this card is cast, closes, and calls `done`. `complete`:
    // the player has nothing more to choose for the card. Returns false and does nothing if the card does not
    // lie on an open display.
    virtual bool CastDisplayedCard(const std::shared_ptr<ServerCard>&, bool /*complete*/, Callback /*done*/) {
        return false;
    }
    // The player discards `number` of these cards, or any number of them for -1.
    virtual void DisplayDiscardCards(std::function<void(const Cards&)> chosen, int32_t number, const Cards&);
    using Discard = CardDiscard;
    // Shows how cards are discarded: the player's own in his hand, all others and those of a replayed turn on
    // the card display.
    virtual void ReplayDiscardedCards(const Discard&, Callback done);
    virtual void AddDiscardToDeckCard(const std::shared_ptr<ServerCard>&) {}
    virtual engine::Object* GlimmerPlace() { return nullptr; }

    // ---- the look ----
    struct Interfaces {  // an empty member leaves its part as it is
        std::optional<bool> Play{}, GameMode{}, Tutorial{}, Dream{};
    };
    virtual void ShowInterfaces(const Interfaces&) {}
    virtual void ShowSkip(bool /*show*/) {}
    virtual void ShowLoadingFader(bool /*show*/) {}  // fades in slowly, disappears at once
    // Card: a note over the hand, such as why a tap fails. Victory and defeat: how the battle has ended.
    enum class ToastKind { Message, Wave, Blood, Rules, Glow, Card, Victory, Defeat };
    struct Toast {
        ToastKind Kind = ToastKind::Message;
        std::string Title{}, Text{};
        float Seconds = 0;               // of game time; 0: until it is hidden
        std::optional<int32_t> Sound{};  // the number of a sound of this kind of toast
        bool ViewLeaves = false;         // the view goes elsewhere at once: what it shows now may be covered
    };
    virtual void ShowToast(const Toast&) {}
    virtual void HideToast(ToastKind) {}
    virtual void EndPlay() {}  // the player has nothing to decide any more
    virtual void RefreshEndTurnButton(bool /*enabled*/) {}
    // True: the End Turn button spins until a call with false, as it does during the opponent's turn.
    virtual void RotateEndTurn(bool /*rotate*/) {}
    virtual void RefreshUserGamesData() {}
    virtual void RefreshGameObjective() {}
    virtual void RefreshPluginWaves() {}
    // The parent of texts that pop up over the board.
    virtual engine::Object* PopupPlace() { return nullptr; }
    // What lies over the board, in pixels of the screen.
    virtual std::vector<engine::Rect> Covered() const { return {}; }
    // The places of signs, messages and open cards: a figure may stand behind them, but notes must not cover
    // them.
    virtual std::vector<engine::Rect> Signs() const { return {}; }
    virtual std::optional<Music> GetMusic() { return {}; }  // the music of the board, or else of the screen

    // ---- the end of the battle ----
    virtual void ShowLoadRewards(const std::string& /*text*/) {}
    virtual void ShowLoadRewardsRetry(const std::string& text, Callback retry);
    virtual void ShowContinuePanel(Callback goOn, Callback modifyDeck);
    // True while the player looks at another screen during the battle.
    virtual bool IsAway() const { return false; }
    virtual void GoBack() {}  // called when the board was left without another place to go to

  private:
    AnsweredTap _tap{};
};
