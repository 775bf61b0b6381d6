/*
 * Checks the geometry of viewing: the mapping between world and screen, the culling of objects out
 * of sight, and rays against simple shapes. The first two are tested with perspective and
 * orthographic cameras, placed by Above at a tilted and shifted place so that mixed up axes or a
 * forgotten translation show. Expected values follow from round trips or from distances that can
 * be worked out by hand.
 */
#include "engine/core/Transform.h"
#include "engine/render/CameraView.h"
#include "engine/render/DrawList.h"
#include "engine/render/Ray.h"

#include <gtest/gtest.h>

#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>

namespace {

using namespace engine;

void ExpectNear(glm::vec3 a, glm::vec3 b, float tolerance = 1e-3f) {
    // A distance that is not a number also fails here, because it compares as less than nothing.
    EXPECT_LT(glm::distance(a, b), tolerance)
        << a.x << " " << a.y << " " << a.z << " instead of " << b.x << " " << b.y << " " << b.z;
}

CameraView Above(bool orthographic) {
    CameraView view;
    view.Place = glm::mat4_cast(FromAngles({50, 30, 0}));
    view.Place[3] = {3, 12, -8, 1};
    view.Orthographic = orthographic;
    view.Pixels = {1280, 720};
    return view;
}

TEST(ViewTest, ScreenPointsLeadToTheWorldAndBack) {
    for (const bool orthographic : {false, true}) {
        const CameraView view = Above(orthographic);
        // The third number of a screen point is the depth along the view direction, and
        // ScreenToWorld needs it to find the way back.
        ExpectNear(view.WorldToScreen(view.Position() + view.Forward() * 10.f), {640, 360, 10});
        for (const glm::vec3& point : {glm::vec3(1, 0, 2), {-4, 1, 5}, {0, 3, 0}}) {
            const glm::vec3 pixel = view.WorldToScreen(point);
            ExpectNear(view.ScreenToWorld(pixel), point);
            const Ray ray = view.ScreenRay(pixel);
            // The dot product is the distance along the ray to the foot of the point. The ray goes
            // through the point only if that foot is the point itself.
            ExpectNear(ray.At(glm::dot(point - ray.Origin, ray.Direction)), point);
        }
        const glm::vec3 right = view.Position() + view.Forward() * 10.f + glm::vec3(view.Place[0]);
        EXPECT_GT(view.WorldToScreen(right).x, 641);
    }
    const CameraView screen = CameraView::Screen({800, 600});
    EXPECT_NEAR(screen.WorldToScreen({10, 20, 0}).x, 10, 1e-3);
    EXPECT_NEAR(screen.WorldToScreen({10, 20, 0}).y, 20, 1e-3);
}

TEST(ViewTest, ObjectsOutOfSightAreNotDrawn) {
    for (const bool orthographic : {false, true}) {
        const CameraView view = Above(orthographic);
        const DrawList list(view);
        // Takes a place relative to the camera, with z forward, so the cases below hold for any
        // placing of it.
        const auto at = [&](float x, float y, float z) {
            return glm::vec3(view.Place * glm::vec4(x, y, z, 1));
        };
        EXPECT_TRUE(list.MaySee(at(0, 0, 10), 0.1f));
        EXPECT_FALSE(list.MaySee(at(0, 0, -3), 1));
        // The nearest end of this ball, at 1001, is still too far away.
        EXPECT_FALSE(list.MaySee(at(0, 0, 1002), 1));
        EXPECT_FALSE(list.MaySee(at(15, 0, 10), 1));
        // The same centre as above, but the radius of 8 reaches back to x 7 and so into the view.
        EXPECT_TRUE(list.MaySee(at(15, 0, 10), 8));
        EXPECT_FALSE(list.MaySee(at(0, -9, 10), 1));
    }
}

TEST(ViewTest, RaysMeetBoxesBallsAndPlanes) {
    const Ray ray{{0, 0, -5}, {0, 0, 1}};
    // The box is given by its centre and full size: it begins at z -1, which is 4 from the start
    // at z -5.
    EXPECT_EQ(HitBox(ray, {0, 0, 0}, {2, 2, 2}), 4);
    EXPECT_EQ(HitBox(ray, {1.5f, 0, 0}, {2, 2, 2}), std::nullopt);
    EXPECT_EQ(HitBox(ray, {0, 0, -9}, {2, 2, 2}), std::nullopt) << "behind";
    EXPECT_EQ(HitBox(ray, {0, 0, -5}, {2, 2, 2}), std::nullopt) << "from inside";
    EXPECT_EQ(HitSphere(ray, {0, 0, 0}, 1), 4);
    EXPECT_EQ(HitSphere(ray, {0, 1.1f, 0}, 1), std::nullopt);
    // The ray sinks as fast as it goes forward, so from height 4 it lands 4 further along z.
    ExpectNear(GroundPoint({{1, 4, 0}, glm::normalize(glm::vec3(0, -1, 1))}), {1, 0, 4});
    EXPECT_EQ(GroundPoint({{1, 4, 0}, {0, 1, 0}}), glm::vec3(0)) << "a ray that misses the ground";
}

}  // namespace
