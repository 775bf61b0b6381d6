#pragma once
#include "battle/board/AttackRecord.h"
#include "battle/board/ClientAction.h"

#include <memory>
#include <optional>
#include <vector>

class GameHero;

// A hero strikes others. The player's hero swings at once, and hits when the server has told the result.
class ActionAttack : public ClientAction {
  public:
    // The player's order. `tile`: which tile of a large target is struck; none: the target's Pos().
    static ActionAttack* Create(const GameHero& hero, AttackType type, const GameHero& target,
                                const std::optional<Coordinate>& tile);

    const AttackRecord& Attack() const { return *_attack; }
    std::vector<GameHero*> Targets() const;  // the units that are hit

    bool CanStartBeforeResponse() const override { return true; }
    float DelayBeforeResponse() const override { return 0.1F; }
    bool HandlesLoadingCircle() const override { return true; }
    void DoReadJSON(const engine::Json& element) override;
    bool OnActionRejected() override;
    void OnPerform(bool activeTurn) override;
    void OnEnded() override;
    void LogAction() override;
    float DelayAfter() const override;

  private:
    void ReadHits(const engine::Json& element);
    void FindLookAt(const GameHero& hero);
    void DoPerform();

    const AttackPointer _attack = std::make_shared<AttackRecord>();  // shared with the swing and its effect
};
