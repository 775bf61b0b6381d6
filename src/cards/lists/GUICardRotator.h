#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <memory>
#include <vector>

class GUICard;
class ServerCard;

// A few cards side by side. Every few seconds they move on by one place to the left, where the first fades
// out, and the next record fades in at the right.
class GUICardRotator : public engine::Component {
  public:
    using CardPointer = std::shared_ptr<ServerCard>;

    int CardNumber = 4;
    float CardWidth = 300;
    float Interval = 3;  // seconds between the starts of two slides
    float Speed = 0.8f;  // seconds that a slide takes

    void SetCards(std::vector<CardPointer> cards);  // if there are fewer cards than places, each shows once
    void DoRotate();
    void MoveCards(float value);  // 0 to 1: how far the slide has come

    void OnDisabled() override;

  private:
    void AddCard(int place, int count);
    engine::Routine Slide();
    void Recycle();
    static void Tilt(GUICard& card);

    std::vector<CardPointer> _cards{};
    // The index of the record that came in last; 1 higher until the second slide begins.
    int _currentIndex = 0;
    std::vector<engine::Ref<engine::Object>> _cardList{};  // from left to right; none before the first slide
    engine::RoutineHandle _moveRoutine{};
};
