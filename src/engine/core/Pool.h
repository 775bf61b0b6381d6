#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Called on the components of a pooled object. Fields keep their last values: reset them here or in an Init,
// since OnCreated comes only once.
struct HearsPool {
    virtual ~HearsPool() = default;
    virtual void OnHandedOut() {}
    virtual void OnTakenBack() {}  // before the object is switched off
};

// Templates whose copies are used again: pop-up texts, cards, effects. Copies at rest lie below the pool's
// object.
class Pool : public Component {
  public:
    struct List {
        std::string Name{};
        Ref<Object> Template{};
        int Ready = 0;  // copies made in advance
    };
    std::vector<List> Lists{};

    static Pool* Instance();

    // A copy at a point of the world, at the top of the scene, unrotated. None for a name or template that
    // the pool does not hold.
    Object* Spawn(std::string_view list, glm::vec3 at = {0, 0, 0});
    Object* Spawn(const Object& source, glm::vec3 at = {0, 0, 0});
    bool Holds(const Object& source) const;
    static bool IsPooled(const Object& object);

    // Gives a copy back, at once or after `gameSeconds`. Does nothing if it is back already or was destroyed.
    // An object without a pool is destroyed. Routines, tweens and delayed calls of the copy and of all below
    // it end.
    static void Return(Object& object);
    static void Return(Object& object, double gameSeconds);

    void OnCreated() override;

  private:
    Object* Take(const List& list, glm::vec3 at);
    Object& Make(const List& list);
    // Holds the copies at rest. It is switched off, so OnCreated comes when a copy is first handed out.
    Object& Shelf();

    Ref<Object> _shelf{};
    std::map<std::string, std::vector<Ref<Object>>, std::less<>> _resting{};
};

// Marks a copy with its pool and list, and whether it is in use.
class Pooled : public Component {
  public:
    Ref<Pool> Home{};
    std::string List{};
    bool IsOut = false;
};

}  // namespace engine
