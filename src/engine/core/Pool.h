#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// What a pooled object's components hear. Fields keep their last values: who needs a fresh start begins it
// here or in his own Init, since creation happens once only.
struct HearsPool {
    virtual ~HearsPool() = default;
    virtual void OnHandedOut() {}
    virtual void OnTakenBack() {}  // before the object is switched off
};

// Templates whose copies are used again: pop-up texts, cards, effects. Its own object holds what is at rest.
class Pool : public Component {
  public:
    struct List {
        std::string Name{};
        Ref<Object> Template{};
        int Ready = 0;  // copies made in advance
    };
    std::vector<List> Lists{};

    static Pool* Instance();

    // A copy at a point of the world, outside of the pool; below `parent` where given. None for a name or
    // template that the pool does not hold.
    Object* Spawn(std::string_view list, glm::vec3 at = {0, 0, 0}, Object* parent = nullptr);
    Object* Spawn(const Object& source, glm::vec3 at = {0, 0, 0}, Object* parent = nullptr);
    bool Holds(const Object& source) const;
    static bool IsPooled(const Object& object);

    // Gives a copy back. A second return, or that of a destroyed object, does nothing; what never came from a
    // pool is destroyed.
    static void Return(Object& object);
    static void Return(Object& object, double gameSeconds);

    void OnCreated() override;

  private:
    Object* Take(List& list, glm::vec3 at, Object* parent);
    Object& Make(const List& list);
    std::map<std::string, std::vector<Ref<Object>>, std::less<>> _resting{};
};

// Marks a copy: where it belongs, and whether it is out.
class Pooled : public Component {
  public:
    Ref<Pool> Home{};
    std::string List{};
    bool IsOut = false;
};

}  // namespace engine
