/*
 * Declares the battle's side of CardTable: two card lists which the battle's code changes, and the
 * overrides through which card widgets ask about them and act on them. The lists hold pointers to
 * records, and replacing a card alters the record in place. The object keeps a reference to its
 * board, so the board must outlive it.
 */
#pragma once
#include "cards/CardTable.h"
#include "engine/data/Json.h"

#include <cstdint>
#include <string>

class GameHero;
class LevelManager;

// The player's hand and the cards that lie on the board, with all that card widgets ask of the battle.
class BattleCards : public CardTable {
  public:
    using Cards = RecordList<ServerCard>;

    explicit BattleCards(LevelManager& board) : _board(board) {}
    // Empties both lists without raising the hand's events or refreshing effects.
    void Clear();
    void ReadCardsInHand(const engine::Json& cards);
    void ReadCardsInPlay(const engine::Json& cards);

    // The list itself, not a copy: adding or removing cards while looping over it can invalidate
    // the loop.
    const Cards& PlayerHand() const { return _playerHand; }
    void AddCardToHand(const CardPointer& card);
    void ReplaceCardInHand(const ServerCard& card);

    const Cards& CardsInPlay() const { return _cardsInPlay; }
    CardPointer GetCardInPlay(int32_t cardID) const;
    void AddCardToPlay(const CardPointer& card, bool skipEffectRefresh = false);
    void ExpireCardInPlay(int32_t cardID);
    void ReplaceCardInPlay(const ServerCard& card);
    // Rebuilds RealCardIDsOnHero from the cards in play. The other methods here leave those ids
    // alone, so it must be called after cards in play have changed.
    void RefreshHeroCards();

    // ---- what card widgets ask ----
    int32_t HandSize() const override { return static_cast<int32_t>(_playerHand.size()); }
    CardPlayer* SelectedHero() const override;
    bool HitsAnybody(const CardPlayer& player, const ServerCard& card) const override;
    std::string WhyNoUse(const CardPlayer& player, const ServerCard& card) const override;
    void PlayCard(const CardPointer& card) override;
    void RemoveCardFromHand(int32_t cardID) override;
    int32_t ModalEnable(std::function<void()> tapped, float seconds) override;
    int32_t LetRead(std::function<void()> read, float seconds) override;
    void ModalDisable(int32_t wait = 0) override;
    void DisplayCards(const Cards& cards) override;
    GUICardListDisplay* DisplayCardsInfo(const std::string& title, const Cards& cards) override;
    engine::Object* GlimmerPlace() override;

  private:
    // The hero on whom the card lies, if he is on the board.
    GameHero* TargetOf(const ServerCard& card) const;
    void RefreshEffects(const ServerCard& card);
    void ReportMissingCard(const std::string& what, int32_t cardID) const;

    LevelManager& _board;
    // An id occurs at most once in _cardsInPlay, since additions to it go through PutDown.
    Cards _playerHand{}, _cardsInPlay{};
};
