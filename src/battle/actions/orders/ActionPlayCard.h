#pragma once
#include "battle/board/CardPlay.h"
#include "battle/board/CardPlayRecord.h"

#include <memory>
#include <optional>

class GameHero;
class GUICard;

// A hero plays a card. The player's card plays on the board once the server has confirmed it; cards of
// others, and all cards of a replayed turn, are first shown on the display. The hits of an attack card follow
// as an ActionAttack.
//
// Its source files: ActionPlayCard (the order, and its lasting effects), ActionPlayCardShow (what is seen).
class ActionPlayCard : public CardPlay {
  public:
    static ActionPlayCard* Create(const GameHero& hero, const std::shared_ptr<ServerCard>& card);

    const CardPlayRecord& Play() const { return *_play; }
    bool IsAttack() const;

    // ---- while the card is prepared ----
    std::shared_ptr<ServerCard> PlayedCard() const override { return _play->Card; }
    bool PlayDiscardOk() const override;
    bool PlayTargetHeroOk() const override;
    bool PlayTargetTileOk() const override;
    void SetReqDiscard(const std::optional<RecordList<ServerCard>>& cards) override;
    void SetReqTargetHero(GameHero* hero) override;  // also sends which of his tiles a shot can reach, if any
    void SetReqTargetTile(const std::optional<Coordinate>& tile) override;

    bool CanStartBeforeResponse() const override { return true; }
    float DelayBeforeResponse() const override { return 0; }
    bool HandlesLoadingCircle() const override { return true; }
    bool HideTiles() const override;
    void DoReadJSON(const engine::Json& element) override;
    bool MayBeRefused() const override;
    bool OnActionRejected() override;
    void OnPerform(bool activeTurn) override;
    void OnEnded() override;
    void LogAction() override;
    float DelayAfter() const override { return IsAttack() ? 0 : 0.2F; }

  private:
    GameHero* Hero() const;
    void Pay();
    void UseUpConsumable() const;
    void PutIntoPlay() const;

    // ActionPlayCardShow.cpp
    void DoPerform();
    engine::Routine ShowCard();
    engine::Routine PlayOnBoard();
    void LieOnDisplay();
    void LetRead();
    void Cast();
    void ReplayDiscards();
    void PlayOnHero();
    void HideCard() const;
    void MarkUnits() const;
    void StopParticles() const;
    Callback Movement();          // a callback for an animation: the next step waits for it
    void WaitFor(float seconds);  // a tap ends the wait
    void FastForward();

    const CardPlayPointer _play = std::make_shared<CardPlayRecord>();  // shared with the hero and its effect
    int32_t _ownedCardID = 0;  // the id of a consumable among the player's cards
    bool _isPaid = false;

    std::optional<RecordList<ServerCard>> _reqDiscard{};
    engine::Ref<GameHero> _reqTargetHero{};
    std::optional<Coordinate> _reqTargetTile{};

    engine::RoutineHandle _showing{};
    engine::Ref<GUICard> _card{};  // the card's widget on the display
    double _waitsUntil = 0;        // game time at which the wait ends
    bool _isMoving = false;
};
