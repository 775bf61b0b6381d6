#pragma once
#include <cstdint>
#include <glm/vec3.hpp>
#include <vector>

class GameHero;
class LevelManager;

// What the player sees of the board. The view goes to whom he has to choose or meets next, beside what covers
// parts of the screen, and rests where he has moved it himself until his next turn.
class BoardView {
  public:
    using Places = std::vector<glm::vec3>;

    explicit BoardView(LevelManager& board) : _board(board) {}

    // The selected hero and whom he can strike, or else whom he meets next; when a turn begins, also who else
    // can act.
    void ShowReach() const;
    void ShowTargets() const;                                   // whom the player may choose now
    void Show(const Places& points, bool isNew = false) const;  // the first one surely
    glm::vec3 PlaceOf(const GameHero& hero) const;  // for Show: where he stands, and how high his numbers are

    // ---- what the player does ----
    void Drag();  // each frame while a finger is held
    void EndDrag();
    void NoteDeed();     // his first one in a turn ends the turn's new view
    bool IsOwn() const;  // he has dragged it
    void Forget() { _turnOfOwnView = _turnOfDeeds = -1; }

    // ---- what stands in the way: each frame ----
    void SeeThroughObstacles() const;
    void LiftHiddenMarks() const;

  private:
    int32_t Turn() const;  // -1 without a battle

    LevelManager& _board;
    float _dragged = 0;
    int32_t _turnOfOwnView = -1, _turnOfDeeds = -1;
};
