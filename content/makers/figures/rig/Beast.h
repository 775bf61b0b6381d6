#pragma once

#include "figures/kit/Model.h"
#include "figures/rig/Keys.h"
#include "figures/rig/Sway.h"

#include <array>
#include <functional>
#include <string>

// A pose of an animal on four legs, in world units and degrees. Holds only floats, since Keys blends them.
struct BeastPose {
    struct Paw {
        glm::vec3 At{0};  // from its usual place on the ground; x away from the body
        float Heel = 0;
    };

    glm::vec3 Hips{0};
    glm::vec3 HipsTurn{0};
    glm::vec3 Chest{0};
    glm::vec3 Neck{0};
    glm::vec3 Head{0};
    float Jaw = 0;
    float Tail = 0;             // degrees that the tail is lifted
    std::array<Paw, 4> Paws{};  // front right, front left, hind right, hind left
};

class Beast {
  public:
    struct Build {
        float Height = 0.82f;  // of the hips above the ground
        float Length = 0.62f;  // from the hind legs to the front legs
        float Width = 0.14f;   // from the middle to a leg
        float FrontUpper = 0.36f, FrontLower = 0.36f, FrontPaw = 0.10f;
        float HindUpper = 0.38f, HindLower = 0.34f, HindPaw = 0.22f;
        glm::vec3 Neck{0, 0.14f, 0.26f};
        glm::vec3 Head{0, 0.26f, 0.22f};
    };

    Beast(Model& model, const Build& build);

    void Dress(const std::string& part, const Shape& solid);
    void DressBoth(const std::string& part, const Shape& solid);
    int Hang(const std::string& name, const std::string& parent, glm::vec3 at, const Shape& solid,
             Sway::Hanging how, float turn);

    Pose Solve(const BeastPose& pose) const;
    Clip Make(const std::string& name, float length, bool loops,
              const std::function<BeastPose(float)>& pose) const;
    Clip Make(const std::string& name, const Keys<BeastPose>& keys, bool loops = false) const;

  private:
    Model& _model;
    Build _build;
    Sway _sway;
    int _hips = 0, _chest = 0, _neck = 0, _head = 0, _jaw = 0, _tail = 0;
    int _upper[4] = {}, _lower[4] = {}, _paw[4] = {};
};
