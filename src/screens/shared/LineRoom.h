#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <deque>
#include <functional>
#include <glm/vec2.hpp>
#include <vector>

// The strip at the upper edge of a battle, where short texts show that come by themselves, such as the lines
// of the chat. They cover no units and no tiles to tap: the camera keeps units off the objective, whose place
// they take, and without an objective they wait while a unit stands there. Long texts take the free room
// on both sides. Texts also wait while a box or another screen lies over the battle.
class LineRoom : public engine::Component {
  public:
    using Part = engine::Ref<engine::Object>;
    static engine::Ref<LineRoom> Instance;
    static LineRoom* OfBattle();  // none while the player looks at another screen

    // ---- set in the layout ----
    Part Strip{};                 // holds the text; shown only with one
    Part Objective{};             // the text covers all of it
    std::vector<Part> Banners{};  // texts wait until these have gone

    // Puts a text into the strip and returns the width that it needs.
    using Maker = std::function<float(engine::Object& strip)>;
    // Calls `make` when the strip is free. The text ends by itself, and makes room for the next one.
    void Show(Maker make);
    void Forget() { _waiting.clear(); }  // drops the texts that still wait

    void OnCreated() override;
    void OnFrame() override;
    void OnDisabled() override { Forget(); }

  private:
    bool IsFree() const;
    glm::vec2 Reach() const;

    std::deque<Maker> _waiting{};
};
