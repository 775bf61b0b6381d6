/*
 * Base for tests that render into an off-screen target and check single pixels. The suite shares
 * one window, which has to be open before anything is drawn. A test passes a view, often from Eye,
 * and a drawing function to See, and gives the returned bitmap to ExpectColor.
 */
#pragma once
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/RenderTarget.h"
#include "engine/render/Stage.h"
#include "engine/render/Window.h"
#include "support/ExpectedLog.h"

#include <gtest/gtest.h>

#include <functional>

// Tests draw things on the stage, and look at small pictures of it.
class PictureTest : public testing::Test {
  protected:
    static void SetUpTestSuite() { engine::Window::Instance().Open({"test", {200, 100}, true}); }
    static void TearDownTestSuite() { engine::Window::Instance().Close(); }
    void SetUp() override {
        ASSERT_TRUE(engine::Window::Instance().CanDraw());
        // The stage outlives a test, so a former test's Air is put back to its default.
        engine::Stage::Instance().Air = {};
    }

    // Shader errors reach only the log, so each test ends with a look for them there.
    void TearDown() override { EXPECT_FALSE(ExpectedLog::Has("Shader ")) << "a shader does not compile"; }

    struct Painted : engine::Drawable {
        explicit Painted(std::function<void(engine::DrawList&)> draw) : What(std::move(draw)) {
            EnterStage();
        }
        void Draw(engine::DrawList& list) override { What(list); }
        std::function<void(engine::DrawList&)> What;
    };

    // A camera at (0, 0, -5) that sees 2 units from the middle to the top.
    static engine::CameraView Eye() {
        engine::CameraView view;
        // Matrices of glm are stored by columns, so the fourth column holds the position.
        view.Place[3] = {0, 0, -5, 1};
        view.Orthographic = true;
        // The height is 4 units in all, which makes 25 pixels per unit in a picture 100 pixels
        // high.
        view.Size = 2;
        view.Background = {0, 0, 0, 1};
        return view;
    }
    static engine::Bitmap See(const engine::CameraView& view, std::function<void(engine::DrawList&)> draw,
                              glm::ivec2 size = {100, 100}) {
        engine::RenderTarget target(size.x, size.y);
        // Enters the stage on construction and has to live until DrawView has called its Draw.
        const Painted painted(std::move(draw));
        engine::Stage::Instance().DrawView(view, target);
        return target.Read();
    }
    // Compares each channel by itself, alpha too. The default tolerance is about 5 steps of 255.
    static void ExpectColor(const engine::Bitmap& picture, int x, int y, engine::Color expected,
                            float tolerance = 0.02f) {
        const engine::Color seen = picture.At(x, y);
        const bool same =
            std::abs(seen.R - expected.R) <= tolerance && std::abs(seen.G - expected.G) <= tolerance &&
            std::abs(seen.B - expected.B) <= tolerance && std::abs(seen.A - expected.A) <= tolerance;
        EXPECT_TRUE(same) << "at " << x << ", " << y << ": " << seen.R << " " << seen.G << " " << seen.B
                          << " " << seen.A << " instead of " << expected.R << " " << expected.G << " "
                          << expected.B << " " << expected.A;
    }
    static glm::mat4 At(glm::vec3 point) {
        glm::mat4 place(1);
        place[3] = {point, 1};
        return place;
    }
};
