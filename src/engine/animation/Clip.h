#pragma once
#include "engine/core/Curve.h"
#include "engine/core/Ref.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Component;
class Field;
struct Node;
class Object;
struct Clip;

// One value that a clip moves. `Part` names a part of the animated object, `Value` one of these:
//     active | pos | size | at | turn | scale          of the part itself; .x .y .z picks one number
//     CanvasGroup.Alpha | Image.Color | Image.Color.A  a component's authored number, flag, vector or colour
struct ClipTrack {
    std::string Part{};  // path below the animated object, "." for the object itself
    std::string Value{};
    std::vector<Curve> Numbers{};
    std::string Where{};  // file and line, "animation/Popup.xml:12"
};

// An operation that a clip calls on the animated object's components.
struct ClipCall {
    float At = 0;
    std::string Operation{};
    std::string Constant{};
    bool HasConstant = false;
    std::string Where{};
};

struct Clip {
    std::string Name{};
    float Length = 0;
    bool Loops = false;
    std::vector<ClipTrack> Tracks{};
    std::vector<ClipCall> Calls{};

    static Clip Read(const Node& node);
    // The number that the clip leaves in a value of any part, such as "pos"; none if it does not move it.
    std::optional<float> EndOf(std::string_view value, size_t number = 0) const;
};

// Binds a clip's tracks to the parts of one object. When a part is replaced by another of the same
// name, the new one is bound.
class ClipBinding {
  public:
    ClipBinding(const Clip& clip, Object& host);
    void Write(float time);
    // Runs the clip's calls whose time is after `from` and not after `to`.
    void Call(float from, float to);

  private:
    enum class Place { None, Active, Position, Size, Local, Angles, Scale, Field };
    struct Target {
        Ref<Object> Part{};
        Ref<Component> Owner{};
        const Field* Written = nullptr;
        Place What = Place::None;
        int First = 0, Count = 0,
            All = 0;  // the value has All numbers; the clip sets Count of them from First

        bool IsThere() const { return Part && (What != Place::Field || Owner); }
    };
    Target Find(const ClipTrack& track, bool tellsLack) const;
    void FindNewParts();
    void Write(const Target& target, const float* numbers);
    static void Get(const Target& target, float* all);

    const Clip& _clip;
    Ref<Object> _host;
    std::vector<Target> _targets{};
    uint64_t _treeVersion;
};

}  // namespace engine
