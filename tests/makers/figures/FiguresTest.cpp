/*
 * Builds the figures and checks what the game needs of them: the clips and points in the exported
 * file, and how the body moves in its clips. The fixture makes the figures once and the tests read
 * them from _all. Positions come from posing a model and taking the joints' places, so the motion
 * tests judge joints and not the surface around them.
 */
#include "figures/kit/Gltf.h"
#include "figures/kit/Light.h"
#include "figures/kit/Prune.h"
#include "figures/units/Figure.h"

#include <gtest/gtest.h>
#include <tiny_gltf.h>

#include <algorithm>
#include <cmath>
#include <set>

namespace {

using glm::vec3;

// A figure without its baked light, which takes long to work out.
Figure Undressed(const std::function<Figure()>& make) {
    Figure figure = make();
    for (Model::Part& part : figure.Solid.Parts) {
        // Pruning comes before the mesh, which is made from the faces that are left.
        Prune(part.Solid);
        part.Skin = Mesh::From(part.Solid);
    }
    return figure;
}

class Figures : public testing::Test {
  protected:
    // Runs once before the first test of the suite, since making the figures for each test would
    // repeat the same work.
    static void SetUpTestSuite() {
        for (auto& make : AllFigures()) _all.push_back(Undressed(make));
    }
    static void TearDownTestSuite() { _all.clear(); }

    // Chest and banner are left out of the checks for running, swinging and standing.
    static bool Fights(const Figure& figure) {
        return figure.Solid.Name != "chest" && figure.Solid.Name != "banner";
    }

    // The last column of a part's matrix is its position. The part must exist: a negative index
    // from Find would become a huge one in the cast.
    static vec3 Place(const Model& model, const std::string& part, const Pose& pose) {
        return vec3(model.Places(pose)[size_t(model.Find(part))][3]);
    }

    static vec3 PlaceAt(const Model& model, const std::string& part, const Clip& clip, float time) {
        // Rounds to the nearest frame and stops at the last pose, so a time at the clip's very end
        // stays in range.
        return Place(model, part,
                     clip.Poses[std::min(size_t(std::lround(time * Clip::Rate)), clip.Poses.size() - 1)]);
    }

    // Height of the highest joint; ears and blades may stick out above it.
    static float Top(const Model& model, const Pose& pose) {
        float top = 0;
        std::vector<glm::mat4> places = model.Places(pose);
        for (size_t i = 0; i < places.size(); ++i)
            if (!model.Parts[i].Solid.Faces.empty()) top = std::max(top, places[i][3].y);
        return top;
    }

    static std::vector<Figure> _all;
};

std::vector<Figure> Figures::_all;

TEST_F(Figures, FilesHaveTheClipsAndPointsThatTemplatesNeed) {
    for (const Figure& figure : _all) {
        SCOPED_TRACE(figure.Solid.Name);
        EXPECT_LT(figure.Solid.TriangleCount(), 3000u);
        std::string bytes = ToGltf(figure.Solid), error, warning;
        tinygltf::Model file;
        // The bytes are read back with another library, so the names are checked as a reader of
        // the file finds them and not as the model holds them.
        ASSERT_TRUE(tinygltf::TinyGLTF().LoadBinaryFromMemory(
            &file, &error, &warning, reinterpret_cast<const unsigned char*>(bytes.data()),
            unsigned(bytes.size())))
            << error;
        std::set<std::string> clips, parts;
        for (const auto& clip : file.animations) clips.insert(clip.name);
        for (const auto& node : file.nodes) parts.insert(node.name);
        std::vector<std::string> wanted = {"idle", "hit", "death_1"};
        std::vector<std::string> points = {"Speech", "RangeTarget"};
        if (Fights(figure)) {
            wanted.insert(wanted.end(), {"run", "idle_boring", "win", "lose", "attack_03"});
            points.push_back("RangeOrigin");
        }
        if (figure.Solid.Name == "chest") points.insert(points.end(), {"Lid", "LidOpen", "LidClosed"});
        for (const std::string& name : wanted) EXPECT_TRUE(clips.count(name)) << name;
        for (const std::string& name : points) EXPECT_TRUE(parts.count(name)) << name;
    }
}

TEST_F(Figures, LoopsEndWhereTheyStartAndOtherClipsStartFromIdle) {
    for (const Figure& figure : _all) {
        const Model& model = figure.Solid;
        for (const Clip& clip : model.Clips) {
            SCOPED_TRACE(model.Name + " " + clip.Name);
            // A loop compares its last pose with its own first one. Any other clip is compared
            // with the first pose of idle, by its start or, for the two named below, by its end.
            const Pose& other = clip.Loops ? clip.Poses.back() : model.FindClip("idle")->Poses.front();
            // These two clips end in the idle pose instead of starting from it.
            const bool endsReady = clip.Name == "spawn" || clip.Name == "stand_up";
            const Pose& own = endsReady ? clip.Poses.back() : clip.Poses.front();
            for (size_t i = 0; i < model.Parts.size(); ++i) {
                // Compares hands and head only: cloth may still swing.
                if (model.Parts[i].Name.find("Hand") == std::string::npos && model.Parts[i].Name != "Head")
                    continue;
                vec3 here(model.Places(own)[i][3]), there(model.Places(other)[i][3]);
                EXPECT_LT(glm::distance(here, there), 0.1f) << model.Parts[i].Name;
            }
        }
    }
}

// A battle may pause a swing half way to its strike to wait for the server's answer, so the weapon must move
// slowly there.
TEST_F(Figures, SwingsAreSlowHalfWayAndReachOutWhenTheyStrike) {
    for (const Figure& figure : _all) {
        const Model& model = figure.Solid;
        const Clip* swing = model.FindClip("attack_03");
        if (!swing) continue;
        SCOPED_TRACE(model.Name);
        // The strike must come late enough to leave a wind-up and must lie inside the clip, as the
        // times below are worked out from it.
        ASSERT_GT(swing->Strike, 0.3f);
        ASSERT_LT(swing->Strike, swing->Length());
        if (model.Name.starts_with("archer")) {
            size_t arrow = size_t(model.Find("Arrow"));
            auto seen = [&](float time) {
                // An arrow that has left the bow is shrunk, so its size tells whether it is still
                // shown. It must be there just before the strike and gone soon after.
                return swing->Poses[size_t(time * Clip::Rate)][arrow].Size.x > 0.5f;
            };
            EXPECT_TRUE(seen(swing->Strike - 0.04f));
            EXPECT_FALSE(seen(swing->Strike + 0.08f));
            continue;
        }
        float furthest = 0;
        for (const Pose& pose : swing->Poses)
            furthest = std::max(furthest, Place(model, "RangeOrigin", pose).z);
        // The strike has to fall near the farthest forward reach: if the weapon gets to 1.5, it
        // must be beyond 1.08 when it lands, and beyond 0.8 in any case.
        float landing = PlaceAt(model, "RangeOrigin", *swing, swing->Strike).z;
        EXPECT_GT(landing, 0.8f);
        EXPECT_GT(landing, furthest - 0.42f);  // a fast blow moves up to 0.42 in a frame
        // The way covered in the last 0.034 seconds. Both speeds use the same span, so their ratio
        // needs no division by time.
        auto speed = [&](float time) {
            return glm::distance(PlaceAt(model, "RangeOrigin", *swing, time),
                                 PlaceAt(model, "RangeOrigin", *swing, time - 0.034f));
        };
        // For a strike at 0.6 seconds this compares the move from 0.306 to 0.34 with the one from
        // 0.526 to 0.56; the first may be at most 60 percent of the second.
        EXPECT_LT(speed(swing->Strike / 2 + 0.04f), 0.6f * speed(swing->Strike - 0.04f));
    }
}

TEST_F(Figures, FallAndStayDown) {
    for (const Figure& figure : _all) {
        const Model& model = figure.Solid;
        // The chest opens instead of falling, and the mimic is no lower on its back.
        if (model.Name == "chest" || model.Name == "mimic") continue;
        SCOPED_TRACE(model.Name);
        const Clip& death = *model.FindClip("death_1");
        // A figure whose top joint starts at 2.0 must end below 1.1.
        EXPECT_LT(Top(model, death.Poses.back()), 0.55f * Top(model, death.Poses.front()));
    }
}

// The camera looks down steeply: a figure that leans towards it would seem to lie on the ground.
TEST_F(Figures, LookUprightWhenTheyFaceTheCamera) {
    // A vector of length 1, so the product is the head's height as the screen shows it. A head at
    // height 1.5 and 0.5 forward gives 0.9 - 0.4 = 0.5 and passes; 1.0 forward gives 0.1 and
    // fails.
    const vec3 upOnScreen(0, 0.6f, -0.8f);
    for (const Figure& figure : _all) {
        const Model& model = figure.Solid;
        if (!Fights(figure) || model.Find("HandRight") < 0 || model.Find("Head") < 0) continue;
        const Pose& ready = model.FindClip("idle")->Poses.front();
        EXPECT_GT(glm::dot(Place(model, "Head", ready), upOnScreen), 0.3f) << model.Name;
    }
}

TEST_F(Figures, RunFasterThanTwoUnitsASecond) {
    for (const Figure& figure : _all) {
        if (Fights(figure)) {
            EXPECT_GT(figure.Solid.FindClip("run")->Stride, 2.0f) << figure.Solid.Name;
        }
    }
}

// Each call builds the goblin from the start, so anything that differs from one making to the next
// shows up as different bytes. Unlike Undressed, this goes through Complete.
TEST(FigureFiles, AreEqualForEqualSources) {
    auto make = [] {
        Figure figure = MakeGoblin();
        figure.Solid.Complete({});
        return ToGltf(figure.Solid);
    };
    EXPECT_EQ(make(), make());
}

}  // namespace
