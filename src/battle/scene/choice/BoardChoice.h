#pragma once
#include "battle/scene/tiles/TileManager.h"
#include "foundation/records/JSONSerializable.h"
#include "foundation/tiles/Coordinate.h"

#include <glm/vec2.hpp>
#include <memory>
#include <optional>
#include <string>

class CardPlay;
class GameHero;
class GameUnit;
class GUICard;
class GUICardListDisplay;
class LevelManager;
class ServerCard;

// What the player is choosing now, and what a tap on the board does. Code that handles taps, shows buttons or
// gives lessons asks this class, so that all agree.
//
// Its source files: BoardChoice (the player's choice, and putting cards away), BoardChoiceTaps (fingers on
// the board), BoardChoiceAhead (what the next tap would do), BoardChoiceCards (a card that is played: what it
// still needs, one thing after another).
class BoardChoice {
  public:
    using CardPointer = std::shared_ptr<ServerCard>;
    using Cards = RecordList<ServerCard>;

    enum class Step {
        Free,          // the player selects a hero, a way or a target
        ConfirmsWalk,  // a tile waits for its second tap
        ReadsCard,     // a card lies open to be played, or several to choose from
        AimsCard,      // the card waits for a hero or a tile as its target
        CastsCard,     // the card has all it needs and is on its way: no tap takes it back
        Discards,
        Watches,  // cards lie over the board that are only shown
    };
    struct State {
        Step What = Step::Free;
        CardPointer Card{};               // the card that is open, aimed or cast; the first of several
        engine::Ref<GUICard> Open{};      // the widget that shows the open card
        bool IsReady = false;             // a tap on the card, or on a hero whom it marks, plays it
        engine::Ref<OverlayTile> Tile{};  // the tile that waits for its second tap
        bool operator==(const State&) const = default;
    };

    explicit BoardChoice(LevelManager& board) : _board(board) {}
    State Now() const;
    static State OfBoard();  // Step::Free without a board

    // Closes cards, whether they are open, aimed or only shown: the hand comes back, and the selected hero
    // may walk and strike again.
    void PutCardsAway();
    // Puts the cards away because the player turns to something else; false while a card is on its way.
    bool TurnFromCards();
    // For the back key: puts away the cards that the player has opened, aims or discards; false without any.
    bool TakeCardsBack();

    // ---- taps ----
    void ClickDown();
    bool ClickDownLong();  // false: a long press does nothing of its own here, and counts as a tap
    void ConfirmTile();    // for the button beside a tile that was tapped once
    void NoteTap();        // called while actions play: SelectNoted then selects the tapped hero
    void SelectNoted();
    // What a tap or a long press on a unit leads to.
    enum class Deed {
        None,  // anything else, such as a refusal, or putting a card away
        Select,
        Inspect,
        Strike,
        PlayCard,  // plays the open or aimed card on the unit
    };
    // What the next tap or long press on this unit would do, if the finger hits it. For pointers that ask for
    // that tap. None for a long press that counts as a tap.
    Deed DeedOn(const GameHero& unit, bool longClick) const;
    // For MeansSomething: a number that is not 0 if the tile at this point of the screen was tapped once, and
    // a second tap would play a card there or cost more than the walk.
    size_t MeaningOfNextTap(glm::vec2 at) const;
    // True if the tile that waits for its second tap costs more than the walk: the player has seen that by
    // its colour.
    bool ConfirmsCostlyWalk() const;
    void SelectHero();  // shows where the selected hero can go and whom he can strike
    bool MoveOrAttackClicked(const OverlayTile& tile, GameUnit* unit, bool longClick);
    static void TellWhyNot(const std::string& reason);  // shows the reason for a moment, unless it is empty

    // ---- cards ----
    void OpenCards(const Cards& cards);
    void PlayCard(const CardPointer& card);
    CardPointer CardBeingPlayed() const;
    bool IsPlayingCard() const { return CardBeingPlayed() != nullptr; }
    // Marks only those whom the open card would hit. MarkOwnTargets marks again whom the selected hero can
    // strike.
    void MarkTargetsOf(const ServerCard* card);
    void MarkOwnTargets() const;
    // The hero on whom this tap or long press plays the open card, or none.
    GameHero* GetTapped(const ServerCard& card, bool longClick) const;
    bool IsTileTappedFor(const ServerCard& card, bool longClick) const;
    bool CardTargetHeroClicked(GameUnit* unit, bool longClick);
    bool CardTargetTileClicked(const Coordinate& pos, bool longClick);

  private:
    static State Among(const GUICardListDisplay& display);
    OverlayTile* TileTappedOnce() const;
    bool IsMyTurn() const;

    Deed DeedBesideCard(const GameHero& unit, const State& now, bool longClick) const;

    // BoardChoiceTaps.cpp
    static bool LongPressAttacks();  // a setting: long presses attack, and taps inspect
    // True for the gesture that strikes: taps or long presses, by a setting.
    static bool IsConfirming(bool longClick);
    bool IsOnWay() const;  // true if the finger is on a tile to which the hero can go
    void TapBoard(const State& now);
    void TapUnit(GameUnit& unit, const State& now);
    void TapBeside(const State& now);
    void TapBesideCard(const State& now);
    bool PressToStrike(const State& now);
    GameHero* HeroBelowFinger() const;
    // True if the hero below the finger can be struck after the walk that is shown.
    bool IsHitFrom(const State& shownWalk) const;
    bool IsOnCrossHair() const;
    // Why the tap does not hit the hero below the finger, with this card or without one. Empty if it hits, or
    // if the tap is no attack on him and no use of the card.
    std::string WhyNotHit(const ServerCard* card, bool longClick) const;
    static bool AttackClicked(GameHero& hero, GameHero& target, const OverlayTile& tile, bool longClick);
    static void AskForWeakAttack(GameHero& hero, GameHero& target, const std::optional<Coordinate>& tile);

    // BoardChoiceCards.cpp
    static bool IsComplete(const CardPlay& play);  // true if the player has chosen all that the card needs
    bool PlayAtMarked(const State& now, bool longClick);
    void AskNext();
    void Ask();
    void AskForDiscards(const CardPlay& play);
    void AskForTarget(GameHero& hero, const ServerCard& card, bool hasTargetHero);
    void ShowAllHit(const GameHero& hero, const ServerCard& card) const;
    template <class Then>
    auto WhileItIsPlayed(Then then);

    LevelManager& _board;
    engine::Ref<CardPlay> _play{};
    engine::Ref<GameHero> _player{};
    engine::Ref<GameHero> _noted{};
};
