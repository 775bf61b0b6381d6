/*
 * Tests how widgets adapt to the three screen sizes of a device: they shift, disappear or scale.
 * LoadOn sets the size in a configuration before it loads the widgets, then applies the resolution
 * twice, so an effect that added up would show in the numbers. The tests go through tables of
 * devices and build the world anew after each case.
 */
#include "foundation/look/GameConfig.h"
#include "gui/GuiTest.h"
#include "gui/resolution/ResolutionScaler.h"

namespace {

using Size = GameConfig::ScreenSize;

constexpr Size Phone = Size::Small, Desk = Size::Normal, Tablet = Size::Big;

class ResolutionTest : public GuiTest {
  protected:
    static void LoadOn(Size device, const std::string& content) {
        engine::Object::Create("Configuration").Add<GameConfig>().DeviceScreenSize = device;
        LoadGui(content);
        GUIRoot::Instance->ChangeUIResolution();
        GUIRoot::Instance->ChangeUIResolution();  // a second call changes nothing
        Frame();
    }
};

TEST_F(ResolutionTest, TheSizeOfTheScreenMovesAndRemovesWidgets) {
    struct Case {
        Size Device;
        glm::vec2 Place;
        bool PhoneOnly;
    };
    // The small offset counts on each device and the one for its own size is added: on Desk 100 +
    // 0 + 7 = 107 and 0 + 10 + 0 = 10. Applied twice, it would be 114 and 20.
    for (const Case& one :
         {Case{Phone, {100, 10}, true}, {Desk, {107, 10}, false}, {Tablet, {150, 10}, false}}) {
        LoadOn(one.Device, R"(
            <widget name="Moved" pos="100 0" size="10 10"><ResolutionPosition PositionSmall="0 10" PositionNormal="7 0" PositionBig="50 0"/></widget>
            <widget name="Parent" active="false"><widget name="PhoneOnly"><ResolutionEnabler Small="true"/></widget></widget>)");
        EXPECT_EQ(glm::vec2(engine::Object::FindActive("Moved")->Transform().LocalPosition()), one.Place);
        // The path is followed from the parent of Black, because Parent is inactive and a search
        // for active objects would miss it. PhoneOnly has to be gone on larger devices although it
        // was never active.
        EXPECT_EQ(At<UIFader>("Black").Host().Parent()->Find("Parent/PhoneOnly") != nullptr, one.PhoneOnly);
        TearDown();
        SetUp();
    }
}

TEST_F(ResolutionTest, WidgetsScaleByTheSizeOfTheScreen) {
    struct Case {
        Size Device;
        std::string Fields;
        float Scale, FromSmall;
    };
    const std::string own = R"(ScaleType="Custom" RatioSmall="1.2" RatioBig="0.5")";
    // The last number is the scale relative to that of the small screen, if the widget has ratios
    // of its own: 0.75 / 1.2 = 0.625 on Tablet and 0.9 / 1.2 = 0.75 on Desk. Without them it is 1,
    // even where the scale is 0.7.
    const Case cases[] = {{Phone, "", 1, 1},       {Desk, "", 0.9f, 1},
                          {Tablet, "", 0.7f, 1},   {Tablet, R"(ScaleType="Custom")", 0.7f, 1},
                          {Phone, own, 1.2f, 1},   {Tablet, own, 0.75f, 0.625f},
                          {Desk, own, 0.9f, 0.75f}};
    for (const Case& one : cases) {
        SCOPED_TRACE(one.Fields);
        LoadOn(one.Device, "<widget name=\"Card\"><ResolutionScaler " + one.Fields + "/></widget>");
        auto& scaler = At<ResolutionScaler>("Card");
        EXPECT_FLOAT_EQ(scaler.Host().Transform().LocalScale().x, one.Scale);
        EXPECT_FLOAT_EQ(scaler.ScaleFromSmall(), one.FromSmall);
        TearDown();
        SetUp();
    }
}

}  // namespace
