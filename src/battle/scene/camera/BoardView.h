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

// Moves the camera over the board. Each call gives a reason. Once the player has moved the camera himself,
// some reasons move it again in this turn only if the selected hero is out of sight. Some reasons leave it
// where a story holds it. `done` is called at once if the camera does not move.
class BoardView {
  public:
    enum class Reason : uint8_t {
        BattleBegins,
        TurnBegins,     // the player's turn begins
        OrdersAwaited,  // all actions have played, and the player can give his first or next order
        HeroChosen,     // the player has chosen a hero
        CardAimed,      // a card may hit these units, or hits them
        Lesson,         // a tutorial shows something on the board
        Question,       // the story asks the player about something on the board
        Speech,         // a unit speaks
        Action,         // something happens on the board while a story holds the camera
        ActionGoesOn,   // a unit walks, is pushed, or acts on others
        Newcomer,
        Story,  // a camera move of the story
    };
    using Places = std::vector<glm::vec3>;
    using Callback = std::function<void()>;

    BoardView() = default;  // without a battle: moves no camera
    explicit BoardView(LevelManager& board) : _board(&board) {}
    static BoardView& Instance();

    // ---- orders ----
    // Places the camera at once: over the tile or, if none is given, ahead of the player's living heroes. If
    // he has none, the camera stands ahead of the middle of the board.
    void Begin(const std::optional<Coordinate>& tile) const;
    // Shows all of the player's heroes: at the rim of a board they could stand behind the cards of the hand.
    // As his turn begins, also shows as many other units as there is room for.
    void ShowCompany(Reason why) const;
    // Shows the selected hero and the units that he can strike. If he can strike none, shows the nearest
    // enemy with him. Also shows the player's other heroes who can still act, until NoteDeed is called in
    // this turn.
    void ShowReach(Reason why) const;
    void ShowTargets() const;  // the units that the player may choose now
    // Shows the hero and the next tile towards Y = 0, and calls ShowReach.
    void ShowHero(Reason why, const GameHero& hero) const;
    // Moves the camera so that nothing covers the first point and, if there is room, the others.
    void Show(Reason why, Places points, bool isNew = false) const;
    // Moves the camera just far enough to show the point.
    void MakeVisible(Reason why, glm::vec3 point, Callback done = {}) const;
    // `speed`: a factor for the camera's own speed.
    void GoTo(Reason why, glm::vec3 point, Callback done = {}, float speed = 0.5F,
              bool evenIfNear = false) const;
    // Shows where something happens: moves only if one of these points is covered or out of sight. If there
    // is no room for all, the first ones are seen. If a story holds the camera, it goes to the middle of the
    // first two points.
    // For the first deed in a turn of the opponent the camera also comes nearer, as the hand is down then.
    // The deed waits for this only if it could not be seen before.
    void ShowDeed(const Places& concerned, Callback done = {}, float speed = 0.5F);
    // Shows the hero who is about to act, and `others`: the places of the units or tiles on which he acts. If
    // a story holds the camera, it goes to the hero alone. In a fast battle `arrived` is called at once.
    void GoToActor(const GameHero& hero, Places others, Callback arrived);
    void ShowSpeaker(const engine::Object& speaker) const;  // with room for his speech bubble
    void ShowAsker(const engine::Object& asker) const;      // from near by
    // Keeps the camera on a hero who moves to the tile `to`, unless he and this tile are both in sight.
    void Follow(const GameHero& hero, const Coordinate& to) const;
    // Ends Follow. Ignored while the camera follows another unit.
    void Leave(const GameHero& hero) const;
    void ForceFar(bool force) const;  // true: zooms out until the next call with false
    // A point for Show and ShowDeed: the unit's tile, with the height of its numbers as y.
    glm::vec3 PlaceOf(const GameHero& hero) const;

    // ---- what the player does ----
    void DoHoldDown();  // each frame while a finger is held
    void StopHoldDown();
    // Called when the player taps the board or gives an order: for the rest of the turn, the camera no longer
    // moves to show his other heroes.
    void NoteDeed();
    void Forget() { _turnOfOwnView = _turnOfDeeds = _turnOfTheirView = -1; }
    bool FollowsActions() const;  // false while a story holds the camera still

    // ---- figures and obstacles in the way; called in each frame ----
    void SeeThroughObstacles() const;
    void LiftHiddenMarks() const;
    void UncoverFaces() const;

  private:
    LevelCamera* Camera() const;
    // Of all living units, except hidden and neutral ones. For a new view, those far ahead of the first point
    // count as a little nearer.
    Places PlacesOfAll(glm::vec3 first, bool isNew) const;
    glm::vec3 HeadOf(const GameHero& hero) const;  // where the head is when the hero has reached his tile
    bool IsFirstTurn() const;
    int32_t Turn() const;  // the number of the player's turn; -1 in the opponent's
    bool StaysForPlayer(Reason why) const;
    bool StaysForStory(Reason why) const;

    LevelManager* _board = nullptr;
    float _dragged = 0;
    int32_t _turnOfOwnView = -1, _turnOfDeeds = -1;
    int32_t _turnOfTheirView = -1;  // the opponent's last turn with a view of its own
};
