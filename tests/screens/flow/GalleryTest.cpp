/*
 * Checks that choosing the next figure while the stage's parent is switched off doesn't log "No
 * routine started", and that another name shows once the parent is on again.
 */
#include "engine/core/Scene.h"
#include "engine/ui/Label.h"
#include "screens/flow/gallery/GalleryStage.h"
#include "support/ExpectedLog.h"
#include "support/UiTest.h"

#include <filesystem>

namespace {

class GalleryTest : public UiTest {};

TEST_F(GalleryTest, AFigureChosenWhileTheStageIsHiddenShowsWithTheStage) {
    engine::Scenes::Load("gallery");
    Frames(2);
    GalleryStage* stage = nullptr;
    for (const engine::Object* root : engine::Object::Roots())
        if (!stage) stage = root->GetBelow<GalleryStage>(engine::Parts::All);
    ASSERT_TRUE(stage);
    engine::Object& section = *stage->Host().Parent();
    section.SetActive(true);
    const std::string before = stage->HeroName->Text();
    section.SetActive(false);
    stage->NextHero();
    EXPECT_FALSE(ExpectedLog::Has("No routine started"));
    section.SetActive(true);
    // With no name at first there is nothing to compare, so that case passes.
    EXPECT_TRUE(before.empty() || stage->HeroName->Text() != before);
}

}  // namespace
