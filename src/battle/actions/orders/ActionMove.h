#pragma once
#include "battle/board/ClientAction.h"
#include "foundation/tiles/Coordinate.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class GameHero;
struct PathNode;

// A hero walks. The player's hero walks at once; if the server refuses, he is put back.
class ActionMove : public ClientAction {
  public:
    // Makes an order of the player.
    static ActionMove* Create(const GameHero& hero, const PathNode& destination);

    bool CanStartBeforeResponse() const override { return true; }
    float DelayBeforeResponse() const override { return _moves.size() < 2 ? 0.1F : 0; }
    bool HandlesLoadingCircle() const override { return true; }
    void DoReadJSON(const engine::Json& element) override;
    bool OnActionRejected() override;
    void OnPerform(bool activeTurn) override;
    void OnSkip(bool activeTurn) override;
    void OnEnded() override;
    float DelayAfter() const override { return _cameraTracking ? 0.2F : 0; }

  private:
    GameHero* Hero() const;
    void ReadWay(std::string_view way);
    void GenerateMoves(const GameHero& hero);
    void DoPerform(bool activeTurn);
    void Walk(GameHero& hero);
    void PutThere(GameHero& hero);
    void FastForward();
    void Completed();

    int32_t _heroID = -1;
    std::vector<int32_t> _moves{};        // the directions of the steps
    std::string _movesString{};           // _moves as the text that the player's order has sent
    std::optional<Coordinate> _moveTo{};  // the tile to go to, if the server sends no directions
    std::optional<Coordinate> _endPos{};  // where the way ends; none until GenerateMoves has found it
    std::optional<Coordinate> _endPosConfirm{};
    int32_t _endFacing = -1;  // -1: the direction of the last step
    bool _cameraTracking = true;
    bool _hasGone = false;
    Coordinate _rollbackPosition{};
    int32_t _rollbackFacing = 0;
};
