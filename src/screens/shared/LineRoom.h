#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <deque>
#include <functional>
#include <vector>

// The strip at the upper edge of a battle, where short texts show that come by themselves, such as the lines
// of the chat. They cover no units and no tiles to tap: the camera keeps units off the objective, whose place
// they take, and without an objective they wait while a unit stands there.
class LineRoom : public engine::Component {
  public:
    using Part = engine::Ref<engine::Object>;
    static engine::Ref<LineRoom> Instance;
    static LineRoom* OfBattle();  // none while the player looks at another screen

    // ---- set in the layout ----
    Part Strip{};                 // holds the text; shown only with one
    Part Objective{};             // the text covers all of it
    std::vector<Part> Banners{};  // texts wait until these have gone

    // Calls `make` when the strip is free. The text that it puts into the strip ends by itself, and makes
    // room for the next one.
    void Show(std::function<void(engine::Object& strip)> make);

    void OnCreated() override;
    void OnFrame() override;
    void OnDisabled() override { _waiting.clear(); }

  private:
    bool IsFree() const;

    std::deque<std::function<void(engine::Object&)>> _waiting{};
};
