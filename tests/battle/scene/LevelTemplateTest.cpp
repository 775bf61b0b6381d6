#include "battle/scene/EmptyBoardTest.h"
#include "battle/scene/level/LevelTemplate.h"
#include "battle/scene/level/LevelTemplateModifierProgress.h"
#include "battle/scene/level/LevelTemplateOptionMaterial.h"
#include "engine/data/JsonWriter.h"
#include "engine/render/Material.h"
#include "engine/scene/MeshRenderer.h"
#include "engine/scene/SceneLighting.h"
#include "support/ExpectedLog.h"

namespace {

class LevelTemplateTest : public EmptyBoardTest {
  protected:
    LevelTemplate& Model(const std::string& content, const std::string& fields = {}) {
        return *Put("<object name=\"wood\"><LevelTemplate SizeX=\"12\" SizeY=\"10\" " + fields + "/>" +
                    content + "</object>")
                    .Get<LevelTemplate>();
    }
    int Done = 0;
    std::function<void()> Count = [this] { ++Done; };
};

constexpr const char* Options = R"xml(
    <LevelTemplateObstacle PosX="1" PosY="2" SizeX="2" SizeY="1" BlockLOS="true"/><LevelTemplateObstacle SizeY="2"/>
    <object name="camp" active="false"><LevelTemplateOption/></object><object name="ruin"><LevelTemplateOption/></object>
    <object name="oak"><LevelTemplateOption OptionGroup="tree"/></object>
    <object name="day"><LevelTemplateOptionLighting AmbientIntensity="0.9"/></object>
    <object name="elm"><LevelTemplateOption OptionGroup="tree"/></object>
    <object name="dusk"><LevelTemplateOptionLighting AmbientIntensity="0.4" Fog="true" FogNear="30" FogFar="60"/></object>
    <object name="Ground"><MeshRenderer/><LevelTemplateOptionMaterial OptionGroup="soil"/></object>)xml";

TEST_F(LevelTemplateTest, OnlyChosenPartsStayAndTheLastLightingCounts) {
    LevelTemplate& model = Model(Options);
    const auto sand = std::make_shared<engine::Material>(), snow = std::make_shared<engine::Material>();
    sand->SetName("sand");
    snow->SetName("snow");
    engine::Object& ground = *model.Host().Find("Ground");
    ground.Get<LevelTemplateOptionMaterial>()->Materials = {sand, snow};

    engine::JsonWriter upload;
    model.ToJSON(upload);
    EXPECT_EQ(upload.Text(),
              R"({"filename":"wood","sizex":12,"sizey":10,)"
              R"("obstacles":[{"posX":1,"posY":2,"sizeX":2,"sizeY":1,"blockLOS":1}],)"
              R"("options":"camp,ruin,oak,day,elm,dusk,Ground","options2":{"camp":"1","ruin":"1",)"
              R"("tree":["oak","elm"],"day":"1","dusk":"1","soil":["sand","snow"]}})");

    model.SetDisplayedOptions({"camp", "elm", "dusk", "day", "snow"});
    std::string left;
    for (const engine::Object* part : model.Host().Children())
        if (part->IsActive()) left += part->Name() + " ";
    EXPECT_EQ(left, "camp day elm dusk Ground ");
    EXPECT_EQ(ground.Get<engine::Renderer>()->SharedMaterial(), snow.get());

    const auto& air = engine::SceneLighting::Now();
    Load("<object name=\"Menu\"><SceneLighting AmbientIntensity=\"0.1\"/></object>");
    model.SetLevelLighting();
    EXPECT_FLOAT_EQ(air.AmbientIntensity, 0.4F);
    EXPECT_TRUE(air.Fog);
    Board->Host().SetActive(false);
    EXPECT_FALSE(air.Fog);
}

TEST_F(LevelTemplateTest, TilesThatABattleDoesNotUseLookLikeTheLandAround) {
    LevelTemplate& model = Model(R"xml(<object name="Edges" active="false">
        <object name="Row0"/><object name="Row1"/><object name="Row9"/><object name="Column0"/><object name="Column11"/></object>)xml",
                                 "Edges=\"Edges\"");
    model.HideTilesOutside(BoundingBox({0, 1}, {11, 8}));
    std::string hidden;
    for (const engine::Object* strip : model.Host().Find("Edges")->Children())
        if (strip->IsActiveInTree()) hidden += strip->Name() + " ";
    EXPECT_EQ(hidden, "Row0 Row9 Column11 ");
}

TEST_F(LevelTemplateTest, AChangeOfTheBoardEndsOnceUnlessAnotherTakesItsPlace) {
    LevelTemplate& model =
        Model(R"xml(<object name="Gate"><LevelTemplateModifierToggle Index="gate"/></object>
        <object name="Wood"><LevelTemplateModifierProgress Index="wood" LevelStages="One; Two"/>
            <object name="One"/><object name="Two"/></object>
        <object name="Sea"><LevelTemplateModifierProgress Index="sea" LevelStages="Ebb; Flood"/><Animator Controller="Popup"/>
            <object name="Ebb"/><object name="Flood"/></object>)xml");
    const auto& parts = model.Host();
    model.SetLevelModifierInitial("gate", "0");
    EXPECT_FALSE(parts.Find("Gate")->IsActive());
    EXPECT_FALSE(parts.Find("Wood/Two")->IsActive());
    model.SetLevelModifierAction("gate", "1", Count);
    EXPECT_TRUE(parts.Find("Gate")->IsActive());
    EXPECT_EQ(Done, 1);
    model.SetLevelModifierAction("nothing", "1", Count);
    EXPECT_EQ(Done, 2);
    model.SetLevelModifierAction("wood", "1", Count);  // without an animation
    EXPECT_TRUE(parts.Find("Wood/Two")->IsActive());
    EXPECT_FALSE(parts.Find("Wood/One")->IsActive());
    EXPECT_EQ(Done, 3);

    auto& sea = *parts.Find("Sea")->Get<LevelTemplateModifierProgress>();
    model.SetLevelModifierAction("sea", "1", Count);
    EXPECT_TRUE(sea.InProgress());
    EXPECT_EQ(Done, 3);
    sea.ShowLevelStage1();
    sea.LevelProgressAnimationDone();
    EXPECT_EQ(Done, 4);
    model.SetLevelModifierAction("sea", "1", Count);
    model.SetLevelModifierAction("sea", "0", Count);
    EXPECT_EQ(Done, 4) << "the second one takes the place of the first, and has only begun";
    Board->Host().SetActive(false);
    EXPECT_EQ(Done, 5);
    EXPECT_TRUE(parts.Find("Sea/Ebb")->IsActive());
}

TEST_F(LevelTemplateTest, AnAnimationTakesTwoSecondsAndAMissingOneNone) {
    LevelTemplate& model = Model("<object name=\"Mill\"><ClipPlayer/></object>", "AnimationObjects=\"Mill\"");
    model.PlayAnimation("Bridge", "fall", Count);
    EXPECT_EQ(Done, 1);
    EXPECT_TRUE(ExpectedLog::Has("COULD NOT LOCATE ANIMATION OBJECT: Bridge"));
    model.PlayAnimation("Mill", "turn", Count);
    Board->Host().SetActive(false);  // behind another screen the battle goes on
    Frames(19);
    EXPECT_EQ(Done, 1);
    Frames(3);
    EXPECT_EQ(Done, 2);
}

}  // namespace
