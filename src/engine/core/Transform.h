#pragma once
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

namespace engine {

class Object;

// The position, rotation and scale of an object. The space is left-handed, y up, z forward; +90 degrees about
// y turns forward into right. "Local" is relative to the parent object.
class Transform {
  public:
    explicit Transform(Object& host) : _host(host) {}
    virtual ~Transform() = default;
    Transform(const Transform&) = delete;
    Transform& operator=(const Transform&) = delete;

    glm::vec3 LocalPosition() const;
    void SetLocalPosition(glm::vec3 position);
    glm::vec3 Position() const;
    void SetPosition(glm::vec3 world);

    glm::quat LocalRotation() const { return _rotation; }
    void SetLocalRotation(glm::quat rotation);
    glm::quat Rotation() const;
    void SetRotation(glm::quat world);
    // Degrees, applied about z, then x, then y.
    glm::vec3 LocalAngles() const;
    void SetLocalAngles(glm::vec3 degrees);
    void SetAngles(glm::vec3 degrees);
    void LookAt(glm::vec3 point, glm::vec3 up = {0, 1, 0});  // does nothing if `point` is its own position

    glm::vec3 LocalScale() const { return _scale; }
    void SetLocalScale(glm::vec3 scale);
    void SetLocalScale(float scale) { SetLocalScale(glm::vec3(scale)); }
    // In the world; exact unless this object or a parent of it is turned below a parent that is stretched.
    glm::vec3 Scale() const;

    glm::vec3 Forward() const { return Rotation() * glm::vec3(0, 0, 1); }
    glm::vec3 Right() const { return Rotation() * glm::vec3(1, 0, 0); }
    glm::vec3 Up() const { return Rotation() * glm::vec3(0, 1, 0); }

    const glm::mat4& Matrix() const;  // from this object's space to the world's
    glm::vec3 ToWorld(glm::vec3 local) const;
    glm::vec3 ToLocal(glm::vec3 world) const;

    virtual void CopyFrom(const Transform& other);

    // Notes a change of place, size or parent: calls OnMoved for this object's components and for those of
    // all objects below it, but only once until the transform is read again.
    void MarkMoved();
    Object& Host() const { return _host; }

  protected:
    friend class Object;
    // For subclasses whose position depends on the parent: brings _position up to date.
    virtual void Resolve() const {}
    virtual void PositionWritten() {}
    const Transform* Parent() const;

    Object& _host;
    mutable glm::vec3 _position{0, 0, 0};
    glm::quat _rotation{1, 0, 0, 0};
    glm::vec3 _scale{1, 1, 1};
    mutable glm::mat4 _matrix{1};
    mutable bool _dirty = true;
};

glm::quat FromAngles(glm::vec3 degrees);
glm::vec3 ToAngles(glm::quat rotation);
glm::quat LookRotation(glm::vec3 forward, glm::vec3 up = {0, 1, 0});

// Goes `part` of the way, clamped to 0 to 1. Rotations take the shorter way round.
glm::vec3 Lerp(glm::vec3 from, glm::vec3 to, float part);
glm::quat Lerp(glm::quat from, glm::quat to, float part);
// Moves by `distance` at most, and exactly onto the target once that is in reach.
glm::vec3 MoveTowards(glm::vec3 from, glm::vec3 to, float distance);
// Equal but for rounding: a value that moves step by step may never reach its target exactly.
bool IsSame(glm::vec3 a, glm::vec3 b);
bool IsSame(glm::quat a, glm::quat b);

}  // namespace engine
