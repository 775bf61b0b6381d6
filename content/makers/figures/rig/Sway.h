#pragma once

#include "figures/kit/Model.h"

#include <vector>

// Parts that hang and lag behind: capes, braids, skirts, tails. They hang along -y from their own joint.
class Sway {
  public:
    struct Hanging {
        int Part = -1;
        float Stiffness = 70;  // pull towards the angle at which the part would hang still
        float Damping = 9;
        float Lean = 0;            // degrees of pitch, added to what its weight gives
        float Weight = 1;          // pull of gravity and of its parent's motion
        float Flutter = 0;         // degrees by which it flutters on its own
        float Phase = 0;           // 0 to 1, so that neighbours do not move as one
        glm::vec2 Pitch{-80, 80};  // degrees that it may swing: below 0 forward, above 0 back
        glm::vec2 Roll{-30, 30};
    };
    // A part of a skirt: legs push it outwards.
    struct Panel {
        int Part = -1;
        int Knees[2] = {-1, -1};
        int Ankles[2] = {-1, -1};  // -1: the skirt ends at the knee
        float Facing = 0;          // degrees to the right from forward
        float Slope = 0;           // how far the panel leans out when no leg pushes it
        float Margin = 0.1f;
    };

    void Add(const Hanging& hanging) { _hanging.push_back(hanging); }
    void Add(const Panel& panel) { _panels.push_back(panel); }
    void Settle(const Model& model, Clip& clip) const;

  private:
    std::vector<Hanging> _hanging;
    std::vector<Panel> _panels;
};
