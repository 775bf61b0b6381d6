#pragma once
#include <cstdint>
#include <functional>
#include <glm/vec3.hpp>
#include <optional>
#include <vector>

class Coordinate;
class GameHero;
class LevelCamera;
class LevelManager;
namespace engine {
class Object;
}

// What the player sees of the board. A caller who wants to show something says why; the reason decides what
// becomes of a view that the player has moved himself in his turn, and of one that a story keeps still. A
// caller who waits goes on at once where nothing moves.
class BoardView {
  public:
    enum class Reason : uint8_t {
        BattleBegins,
        TurnBegins,     // the player's
        OrdersAwaited,  // ... and goes on, when what the player has ordered is done
        HeroChosen,     // ... by the player
        CardAimed,      // whom a card may hit, or hits
        Lesson,         // what the player is taught
        Question,       // what the story asks the player about
        Speech,         // somebody who says something
        Action,         // where something happens
        ActionGoesOn,   // who walks, and whom else it concerns
        Newcomer,
        Story,  // its own camera
    };
    using Places = std::vector<glm::vec3>;
    using Callback = std::function<void()>;

    BoardView() = default;  // of no battle: there is nothing to see
    explicit BoardView(LevelManager& board) : _board(&board) {}
    static BoardView& Instance();

    // ---- orders ----
    void Begin(const std::optional<Coordinate>& tile) const;  // at once; none: before the player's heroes
    // All of the player's heroes, until somebody speaks or acts elsewhere: at the rim of a board they would
    // stand behind the hand.
    void ShowCompany() const;
    // The selected hero and whom he can strike, or else whom he meets next; when a turn begins, also who else
    // can act.
    void ShowReach(Reason why) const;
    void ShowTargets() const;                               // whom the player may choose now
    void ShowHero(Reason why, const GameHero& hero) const;  // with the units that stand right before him
    // Beside what covers the screen: the first one surely, and as many of the others as can be.
    void Show(Reason why, Places points, bool isNew = false) const;
    void MakeVisible(Reason why, glm::vec3 point, Callback done = {}) const;        // as far as that needs
    void GoTo(Reason why, glm::vec3 point, Callback done = {}, float speed = 0.5F,  // part of its own
              bool evenIfNear = false) const;
    // Where something happens: the view rests while all whom it concerns are seen beside what covers the
    // screen, or else goes to where they are. If there is no room for all, the first ones are seen.
    void ShowDeed(const Places& concerned, Callback done = {}) const;
    // Who is about to do something, and whom or what tile it concerns. In a fast battle the player doesn't
    // wait for it.
    void GoToActor(const GameHero& hero, Places others, Callback arrived) const;
    void ShowSpeaker(const engine::Object& speaker) const;
    void Follow(const GameHero& hero, const Coordinate& to) const;  // unless all of the way is in sight
    void Leave(const GameHero& hero) const;                         // nothing while it follows somebody else
    void ForceFar(bool force) const;                                // all that changes is to be seen
    // For Show: where the unit stands, and how high its numbers are.
    glm::vec3 PlaceOf(const GameHero& hero) const;

    // ---- what the player does ----
    void DoHoldDown();  // each frame while a finger is held
    void StopHoldDown();
    void NoteDeed();  // the player's first one in a turn ends the turn's new view
    void Forget() { _turnOfOwnView = _turnOfDeeds = -1; }
    bool FollowsActions() const;  // no story keeps it still

    // ---- what stands in the way: each frame ----
    void SeeThroughObstacles() const;
    void LiftHiddenMarks() const;

  private:
    LevelCamera* Camera() const;
    Places PlacesOfAll() const;  // who stand on the board, but for bystanders
    int32_t Turn() const;        // the player's own one, or -1
    bool StaysForPlayer(Reason why) const;
    bool StaysForStory(Reason why) const;

    LevelManager* _board = nullptr;
    float _dragged = 0;
    int32_t _turnOfOwnView = -1, _turnOfDeeds = -1;
};
