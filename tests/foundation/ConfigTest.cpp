/*
 * Checks that configuration components derive the right state from authored fields, saved data and
 * the screen. Each test writes its inputs first, then builds the component through Make, which
 * wakes it only after its fields are set, and then reads the result. Saved data goes to a folder
 * belonging to the fixture. The world and the screen are global, so they are put back after each
 * test, and loops that build a component per case also reset the world in between.
 */
#include "engine/core/Screen.h"
#include "engine/core/World.h"
#include "engine/data/Files.h"
#include "engine/scene/Light.h"
#include "foundation/config/ClientBaseConfig.h"
#include "foundation/device/SaveObject.h"
#include "foundation/look/CardConfig.h"
#include "foundation/look/GameConfig.h"
#include "foundation/look/QualityByPlatform.h"
#include "foundation/text/UtilString.h"
#include "support/OwnFolder.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace {

// GoogleTest makes a new fixture for each test, so Folder is new each time and outlives TearDown,
// where the components are destroyed.
class ConfigTest : public testing::Test {
  protected:
    void SetUp() override { engine::SetDataFolder(Folder); }
    void TearDown() override {
        engine::World::Instance().Reset();
        engine::Screen::Set({1280, 720}, 0);
    }
    // Authored fields are set before the component wakes.
    template <class T, class Author>
    static T& Make(Author&& author) {
        engine::Object& object = engine::Object::Create("Configuration");
        // Must come before Add: on an active object the component would wake at once and see
        // default fields.
        object.SetActive(false);
        T& component = object.Add<T>();
        author(component);
        object.SetActive(true);
        return component;
    }
    const OwnFolder Folder{};
};

TEST_F(ConfigTest, TheServerDependsOnTheBuildTheOptionAndTheOverride) {
    // Build and Forced go into the global settings, Option into the saved record and Override into
    // the player preferences. Server is the expected outcome.
    struct Case {
        GameServer Build;
        bool Forced;
        std::string Option, Override;
        GameServer Server;
    };
    // An unforced Dev build ends at Live, and a forced one at Alpha unless the option "server|dev"
    // names Dev. In the two Beta rows a capital letter in the value or the key leaves the build's
    // own server in place. Where an option and an override disagree, as in "server|beta" with
    // "Live", the override decides. An unknown name such as "nowhere" has no effect.
    const Case cases[] = {{GameServer::Dev, false, "", "", GameServer::Live},
                          {GameServer::Dev, true, "", "", GameServer::Alpha},
                          {GameServer::Dev, true, "server|dev", "", GameServer::Dev},
                          {GameServer::Beta, true, "server|Live", "", GameServer::Beta},
                          {GameServer::Beta, true, "Server|live", "", GameServer::Beta},
                          {GameServer::Live, false, "server|beta", "Live", GameServer::Live},
                          {GameServer::Live, false, "", "Beta", GameServer::Beta},
                          {GameServer::Live, false, "server|nowhere", "", GameServer::Live}};
    for (const Case& one : cases) {
        SCOPED_TRACE(one.Option + " / " + one.Override);
        SaveObject("clientConfig", "opts=" + one.Option).Save();
        // Written for every case, even when empty, so that the override of the case before does
        // not linger.
        VQPlayerPrefs::SetString("ex23u_KKDV", one.Override);
        const auto& config = Make<ClientBaseConfig>([&](ClientBaseConfig& it) {
            it.GlobalSettings = std::make_shared<GlobalSettingsZQ>();
            it.GlobalSettings->Server = one.Build;
            it.GlobalSettings->ForceServerForBuild = one.Forced;
        });
        EXPECT_EQ(config.Server, one.Server);
        EXPECT_EQ(config.IsServerOverride, !one.Override.empty());
        // Without this the next component would be a second instance, and a second instance is
        // destroyed.
        engine::World::Instance().Reset();
    }
}

TEST_F(ConfigTest, OptionsStayOnTheDevice) {
    // Asked while no instance exists, this must answer false rather than fail.
    EXPECT_FALSE(ClientBaseConfig::CheckOption("fps", "off"));
    const auto make = [] { return &Make<ClientBaseConfig>([](auto&) {}); };
    const ClientBaseConfig* first = make();
    make();  // a second instance is destroyed
    EXPECT_EQ(ClientBaseConfig::Instance, first);
    ClientBaseConfig::SetOption("FPS", "Off");
    // Destroys the instance that took the option, so the next one can know it only if it outlived
    // the component. The check then uses other capitals for both key and value.
    engine::World::Instance().Reset();
    make();
    EXPECT_TRUE(ClientBaseConfig::CheckOption("Fps", "OFF"));
    EXPECT_EQ(ClientBaseConfig::GetOption("other"), std::nullopt);
}

TEST_F(ConfigTest, ScreensHaveThreeSizes) {
    using Size = GameConfig::ScreenSize;
    struct Case {
        glm::vec2 Pixels;
        float Dpi;
        Size Class;
        float Ratio;
    };
    // Pixels divided by dpi give the size in inches. 1080 by 1920 at 480 is 2.25 by 4, a diagonal
    // of about 4.6, hence Small. The last two rows have diagonals of exactly 7 and 15 inches, and
    // both still count as Normal. At 2000 dpi the diagonal would be about 1.1 inches, yet the
    // result is Normal and not Small.
    const Case cases[] = {{{1080, 1920}, 480, Size::Small, 1},      {{2048, 1536}, 264, Size::Normal, 0.8F},
                          {{1920, 1080}, 2000, Size::Normal, 0.8F}, {{2560, 1440}, 10, Size::Big, 0.4F},
                          {{420, 560}, 100, Size::Normal, 0.8F},    {{900, 1200}, 100, Size::Normal, 0.8F}};
    for (const Case& one : cases) {
        // The screen must be set before the component wakes, as the size class is derived from it.
        engine::Screen::Set(one.Pixels, one.Dpi);
        const auto& config = Make<GameConfig>([](auto&) {});
        EXPECT_EQ(config.DeviceScreenSize, one.Class) << one.Pixels.x;
        EXPECT_EQ(config.Ratio(), one.Ratio);
        engine::World::Instance().Reset();
    }
}

TEST_F(ConfigTest, HeroClassesAndCardsHaveTheirConfiguredColours) {
    const auto& config = Make<GameConfig>([](GameConfig& it) {
        it.Class.Mage = engine::Color::Black();
        it.ClassDark.Mage = {0, 0, 0.5F, 1};
    });
    // The configured black comes back slightly lightened, while GetClassColorEq below returns the
    // dark colour unchanged. Classes without a colour of their own give white.
    EXPECT_NEAR(config.GetClassColor(HeroClass::Mage, false).R, 0.07F, 1e-6F);
    EXPECT_EQ(config.GetClassColor(HeroClass::None, true), engine::Color::White());
    EXPECT_EQ(config.GetClassColorEq(HeroClass::Mage), (engine::Color{0, 0, 0.5F, 1}));
    EXPECT_EQ(config.GetClassColorEq(HeroClass(9)), engine::Color::White());

    const auto& cards = Make<CardConfig>([](CardConfig& it) {
        it.ColorScopeNeg = {1, 0.5F, 0, 1};
        it.AbilityTextColor = {engine::Color::Black(), engine::Color::White()};
    });
    // CardText picks up the colour from the living CardConfig: 0.5 * 255 = 127.5 rounds to 128,
    // which is 80 in hexadecimal.
    EXPECT_NE(UtilString::CardText("a NEG b").find("color=#FF8000"), std::string::npos);
    // These colours are set through a static function and do not belong to the component, so the
    // orange is replaced here before other tests run.
    UtilString::SetScopeColors("DB1616", "42B23E");
    // The index is held within the list: -1 gives the first entry and 4 the last of two. An empty
    // list gives an empty value.
    EXPECT_EQ(CardConfig::Of(cards.AbilityTextColor, -1), engine::Color::Black());
    EXPECT_EQ(CardConfig::Of(cards.AbilityTextColor, 4), engine::Color::White());
    EXPECT_FALSE(CardConfig::Of(cards.EqDecorations, 0));
}

TEST_F(ConfigTest, WeakDevicesDoWithoutSomeParts) {
    using Level = QualityByPlatform::AndroidLevel;
    for (const bool destroys : {false, true})
        for (const Level minimum : {Level::All, Level::Old}) {
            engine::Object& part = engine::Object::Create("Mist");
            // A Ref turns false once its target is destroyed, so the checks below can test it
            // before using it.
            engine::Ref<engine::Light> light = part.Add<engine::Light>();
            engine::Ref<engine::Object> object = engine::Object::Create("Leaves");
            Make<DisableByPlatform>([&](DisableByPlatform& it) {
                it.QualityComponents = {light};
                it.QualityObjects = {object};
                it.MinimumAndroidLevel = minimum;
                it.DestroyIfBelow = destroys;
            });
            const bool stays = minimum == Level::All;
            EXPECT_EQ(light && light->IsOn(), stays);
            EXPECT_EQ(object && object->IsActive(), stays);
            // Switching off keeps the object in existence; it is gone only when DestroyIfBelow is
            // set as well.
            EXPECT_EQ(static_cast<bool>(object), stays || !destroys);
        }
    EXPECT_FALSE(Make<DisableByPlayerType>([](auto& it) { it.EnableOnTablet = false; }).Host().IsActive());
}

}  // namespace
