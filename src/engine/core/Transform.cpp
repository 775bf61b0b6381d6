/*
 * Keeps an object's place relative to its parent and derives the world matrix from it on demand.
 * Setters write the local value and mark the transform dirty; Matrix() rebuilds from the parent's
 * matrix and clears the mark. World setters convert into the parent's space and go through the
 * local ones. The free functions below turn angles and directions into rotations and step values
 * towards a target.
 */
#include "engine/core/Transform.h"

#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <cmath>
#include <glm/gtc/matrix_transform.hpp>

namespace engine {

const Transform* Transform::Parent() const {
    const Object* parent = _host.Parent();
    return parent ? &parent->Transform() : nullptr;
}

void Transform::CopyFrom(const Transform& other) {
    _position = other._position;
    _rotation = other._rotation;
    _scale = other._scale;
    MarkMoved();
}

void Transform::MarkMoved() {
    // Matrix() cleans the parents before the child, so a clean child has no dirty parent, and
    // below a dirty transform nothing is left to tell.
    if (_dirty) return;
    _dirty = true;
    _host.TellMoved();
}

const glm::mat4& Transform::Matrix() const {
    if (_dirty) {
        const Transform* parent = Parent();
        // The parent goes first, because Resolve may work out _position from it.
        const glm::mat4 above = parent ? parent->Matrix() : glm::mat4(1);
        Resolve();
        glm::mat4 own = glm::mat4_cast(_rotation);
        // Scales the columns, so a point is scaled, then turned, then moved: with scale 2, no
        // rotation and position (5, 0, 0), the point (1, 0, 0) lands on (7, 0, 0).
        own[0] *= _scale.x;
        own[1] *= _scale.y;
        own[2] *= _scale.z;
        own[3] = glm::vec4(_position, 1);
        _matrix = above * own;
        _dirty = false;
    }
    return _matrix;
}

glm::vec3 Transform::LocalPosition() const {
    // Called for its side effect: it runs Resolve, without which _position may be out of date.
    Matrix();
    return _position;
}

void Transform::SetLocalPosition(glm::vec3 position) {
    // Besides resolving the old position for the comparison, this clears the dirty mark, so
    // MarkMoved tells the host of each real change.
    Matrix();
    if (position == _position) return;
    _position = position;
    PositionWritten();
    MarkMoved();
}

glm::vec3 Transform::Position() const { return Matrix()[3]; }

void Transform::SetPosition(glm::vec3 world) {
    const Transform* parent = Parent();
    SetLocalPosition(parent ? parent->ToLocal(world) : world);
}

void Transform::SetLocalRotation(glm::quat rotation) {
    if (rotation == _rotation) return;
    _rotation = rotation;
    MarkMoved();
}

glm::quat Transform::Rotation() const {
    // Multiplies up the parents instead of reading the matrix, whose columns also contain the
    // scale.
    const Transform* parent = Parent();
    return parent ? parent->Rotation() * _rotation : _rotation;
}

void Transform::SetRotation(glm::quat world) {
    const Transform* parent = Parent();
    // World is parent times local, so the parent's turn is taken off on the left: 120 degrees
    // about y below a parent at 90 gives 30.
    SetLocalRotation(parent ? glm::inverse(parent->Rotation()) * world : world);
}

glm::vec3 Transform::LocalAngles() const { return ToAngles(_rotation); }
void Transform::SetLocalAngles(glm::vec3 degrees) { SetLocalRotation(FromAngles(degrees)); }
void Transform::SetAngles(glm::vec3 degrees) { SetRotation(FromAngles(degrees)); }
void Transform::LookAt(glm::vec3 point, glm::vec3 up) {
    if (glm::distance(point, Position()) > 1e-6f) SetRotation(LookRotation(point - Position(), up));
}

void Transform::SetLocalScale(glm::vec3 scale) {
    if (scale == _scale) return;
    _scale = scale;
    MarkMoved();
}

glm::vec3 Transform::Scale() const {
    const Transform* parent = Parent();
    return parent ? parent->Scale() * _scale : _scale;
}

glm::vec3 Transform::ToWorld(glm::vec3 local) const { return Matrix() * glm::vec4(local, 1); }

glm::vec3 Transform::ToLocal(glm::vec3 world) const {
    const glm::mat4& matrix = Matrix();
    // An object scaled to 0 has no inverse: every point counts as its origin.
    if (std::abs(glm::determinant(glm::mat3(matrix))) < 1e-20f) return {0, 0, 0};
    return glm::inverse(matrix) * glm::vec4(world, 1);
}

glm::quat FromAngles(glm::vec3 degrees) {
    const glm::vec3 r = glm::radians(degrees);
    return glm::angleAxis(r.y, glm::vec3(0, 1, 0)) * glm::angleAxis(r.x, glm::vec3(1, 0, 0)) *
           glm::angleAxis(r.z, glm::vec3(0, 0, 1));
}

glm::vec3 ToAngles(glm::quat rotation) {
    const glm::mat3 m = glm::mat3_cast(rotation);
    // The third column is where forward points, and its y is minus the sine of x. After 90 degrees
    // about y it is (1, 0, 0), so atan2(1, 0) below gives 90 again.
    const float sinX = -m[2][1];
    glm::vec3 angles;
    if (std::abs(sinX) < 0.99999f) {
        angles = {std::asin(sinX), std::atan2(m[2][0], m[2][2]), std::atan2(m[0][1], m[1][1])};
    } else {
        // Looking straight up or down, y and z turn about the same axis: y gets the whole angle, z gets 0.
        angles = {std::copysign(glm::half_pi<float>(), sinX), std::atan2(-m[0][2], m[0][0]), 0};
    }
    angles = glm::degrees(angles);
    for (int i = 0; i < 3; ++i)
        if (angles[i] < 0) angles[i] += 360;
    return angles;
}

glm::quat LookRotation(glm::vec3 forward, glm::vec3 up) {
    if (glm::dot(forward, forward) < 1e-12f) return {1, 0, 0, 0};
    forward = glm::normalize(forward);
    glm::vec3 right = glm::cross(up, forward);
    if (glm::dot(right, right) < 1e-12f) {
        // Looking along `up`, any `right` would fit: takes the one nearest to the x axis, or to the z axis if
        // the view runs along x.
        const glm::vec3 aside = std::abs(forward.x) < 0.9f ? glm::vec3(1, 0, 0) : glm::vec3(0, 0, 1);
        // Taking off the part along `forward` leaves a vector at right angles to it.
        right = aside - forward * glm::dot(aside, forward);
    }
    right = glm::normalize(right);
    return glm::normalize(glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward)));
}

glm::vec3 Lerp(glm::vec3 from, glm::vec3 to, float part) {
    return glm::mix(from, to, glm::clamp(part, 0.f, 1.f));
}

glm::quat Lerp(glm::quat from, glm::quat to, float part) {
    // A quaternion and its negative are the same rotation; flipping the sign picks the nearer of
    // the two.
    const float side = glm::dot(from, to) < 0 ? -1.f : 1.f;
    part = glm::clamp(part, 0.f, 1.f);
    return glm::normalize(from * (1 - part) + to * (part * side));
}

glm::vec3 MoveTowards(glm::vec3 from, glm::vec3 to, float distance) {
    const glm::vec3 way = to - from;
    const float length = glm::length(way);
    // The test for 0 matters for a negative distance, where the first test fails and the division
    // would be by 0.
    return length <= distance || length == 0 ? to : from + way * (distance / length);
}

bool IsSame(glm::vec3 a, glm::vec3 b) { return glm::dot(a - b, a - b) < 1e-10f; }
// Allows for about 0.16 degrees of difference; abs, because the negative quaternion is the same
// rotation.
bool IsSame(glm::quat a, glm::quat b) { return std::abs(glm::dot(a, b)) > 1 - 1e-6f; }

}  // namespace engine
