/*
 * Tests the campaign map: how new areas are revealed, what markers and paths show, where the
 * camera stops and which box comes up over it. SetUp builds a scene with a plain menu and the
 * map's panel. Tests add areas to the campaign, then Open shows the map and Leave returns to the
 * menu, so that several visits can be played in turn. The areas already revealed are kept in a
 * saved object, which outlasts a visit and settles what is new on the next one.
 */
#include "../shared/ShopTest.h"
#include "battle/scene/camera/LevelCamera.h"
#include "engine/input/Input.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Camera.h"
#include "engine/scene/SpriteRenderer.h"
#include "engine/ui/Label.h"
#include "foundation/device/SaveObject.h"
#include "gui/boxes/MessageBox.h"
#include "screens/campaign/AreaMarker.h"
#include "screens/campaign/CampaignMapAreaBox.h"
#include "screens/campaign/MapManager.h"
#include "screens/campaign/PanelCampaignMap.h"
#include "screens/shared/Offers.h"
#include "state/campaign/ServerArea.h"
#include "state/clan/ServerClan.h"
#include "state/clan/ServerClanArea.h"
#include "state/crafting/ServerRecipes.h"
#include "state/player/GameUserData.h"
#include "state/quests/ServerQuests.h"
#include "state/store/ServerStore.h"

namespace {

using AreaType = ServerArea::AreaType;

// A menu, and the map behind it. A battle runs, so that the map's pictures are not loaded.
class MapTest : public ShopTest {
  protected:
    void SetUp() override {
        ShopTest::SetUp();
        engine::Object& records = engine::Object::Create("Records");
        records.Add<GameUserData>();
        Hub->ServerRecipes = std::make_shared<ServerRecipes>();
        Hub->ServerQuests = Quests = &Hub->Host().Add<ServerQuests>();
        Hub->ServerStore = &Hub->Host().Add<ServerStore>();
        // Comes before the scene is entered, so that the map finds the battle already running.
        RunBattle(7);
        engine::Prototype::Enter(engine::Build(engine::ParseNode(Scene, "map")), nullptr, true);
        Frames(2);
        Menu = engine::Object::FindActive("Menu")->Get<GUIScreen>();
        Menu->Show();
        Frames(10);
    }

    // The order of progress equals the ID until a test changes it through the returned reference.
    // The campaign holds the area, so the reference is good for as long as it stays there.
    ServerArea& Add(int32_t id, glm::vec3 place = {0, 0, 0}, int32_t parent = 0,
                    AreaType type = AreaType::Main) {
        const auto area = std::make_shared<ServerArea>();
        area->AreaID = area->ProgressOrder = id;
        area->Name = "Area " + std::to_string(id);
        area->Position = place;
        area->ParentAreaID = parent;
        area->Type = type;
        Campaign->Areas.Set(id, area);
        return *area;
    }
    ServerArea& AddDone(int32_t id, glm::vec3 place = {0, 0, 0}) {
        ServerArea& area = Add(id, place);
        area.HasCompleted = true;
        return area;
    }
    // The doubled braces are how fmt writes single ones: 7 gives {"gameID":7}. An ID of 0 ends the
    // battle.
    void RunBattle(int32_t id) const {
        Campaign->UpdateFromJSON(engine::Json::Parse(fmt::format(R"({{"gameID":{}}})", id)), false);
    }
    static MapManager& Map() { return *MapManager::Instance; }
    static PanelCampaignMap& Panel() { return *PanelCampaignMap::Instance; }
    // The text says where the player comes from. It matters for the boxes: after "win" the hint to
    // spend gold may come, after "main" it may not.
    static void Open(const std::string& from = "") {
        Panel().Show(from);
        Frames(6);
    }
    void Leave() const {
        Menu->Show();
        Frames(10);
    }
    // Searches inactive parts as well, since markers out of sight are switched off. Returns null
    // for an area without a marker, so a test must expect one before it uses the result.
    static AreaMarker* Marker(int32_t id) {
        for (AreaMarker* marker : Map().MarkerContainer->GetAllBelow<AreaMarker>(engine::Parts::All))
            if (marker->Area->AreaID == id) return marker;
        return nullptr;
    }
    // Loads the saved object on each call, so it tells what was stored and not what the map shows
    // at the moment.
    static std::set<int32_t> Revealed() {
        return SaveObject::Load("55_aRev", true)->GetHashSet<int32_t>("aIDs");
    }
    static std::string BoxTitle() {  // empty without an open box
        return MessageBox::Instance->Host().IsActiveInTree() ? MessageBox::Instance->Title->Text() : "";
    }
    static glm::vec3 Looks() { return Map().CameraController->Host().Transform().Position(); }
    // Taps the marker's sign. Returns whether the box of the area has opened.
    static bool HearsTap(int32_t id) {
        // The sign is looked for one unit above the foot of the marker.
        const glm::vec3 sign = Marker(id)->Host().Transform().Position() + glm::vec3(0, 1, 0);
        engine::Input::Feed({.What = engine::InputEvent::Kind::Move,
                             .Position = engine::Camera::Main()->WorldToScreen(sign)});
        // The pointer has to rest on the sign for a frame before the click, which is given no
        // position of its own.
        Frames(1);
        Panel().DoClick();
        Frames(3);
        return CampaignMapAreaBox::Instance->IsVisible() && CampaignMapAreaBox::Instance->Area->AreaID == id;
    }

    static constexpr const char* Scene =
        R"(<scene><use template="config/All"/><use template="cards/CardPool"/>
        <object name="Sections"><object name="Hall"><SceneManager SetLights="false"/></object><use template="screens/campaign/MapManager" name="Map"/></object>
        <widget name="Canvas"><Canvas/><use template="gui/screens/GUIRoot">
            <GUIRoot SceneManagerContainer="Sections" DefaultSceneManager="Hall"/>
            <at path="Screens"><use template="Screen" name="All"><GUIScreen ScreenContent="Content" SceneManager="Hall"/>
                <use template="Screen" name="Menu"><GUIScreen ScreenContent="Content"/></use>
                <use template="screens/campaign/PanelCampaignMap"><PanelCampaignMap SceneManager="Map"/></use>
            </use></at></use></widget></scene>)";
    ServerQuests* Quests = nullptr;
    GUIScreen* Menu = nullptr;
};

// ---- what is new ------------------------------------------------------------------------------------------

TEST_F(MapTest, ARevealThatWasCutShortGoesOnWithTheNextVisit) {
    AddDone(1);
    Add(2, {4, 0, 0}, 1);
    Add(3, {0, 0, 4}, 1);
    Open("win");
    // Six frames after the panel was shown the reveal is still under way.
    EXPECT_TRUE(Map().AreasToReveal());
    EXPECT_FALSE(HearsTap(1)) << "while an area is revealed";
    Leave();
    // Leaving removes the markers, so the next visit has to build them again and start the reveal
    // from the saved set.
    EXPECT_EQ(Map().MarkerContainer->ChildCount(), 0);
    EXPECT_EQ(Revealed(), std::set<int32_t>{}) << "nobody has seen it whole";

    Open();
    Frames(60);
    EXPECT_FALSE(Map().AreasToReveal());
    EXPECT_EQ(Revealed(), (std::set<int32_t>{2, 3}));
    EXPECT_TRUE(HearsTap(3));
    Leave();
    Open();
    EXPECT_FALSE(Map().AreasToReveal()) << "once";
    EXPECT_TRUE(HearsTap(2));
}

// The box holds the reveal back for 60 frames, which was enough for two areas in the test before.
// Nothing may be stored in that time, or the player would miss the new area.
TEST_F(MapTest, NewAreasAppearWhenTheBoxOverTheMapCloses) {
    AddDone(1);
    Add(2, {4, 0, 0}, 1);
    MessageBox::Instance->Show("Clan Quest", "Would you like to attack it?", true);
    Open();
    Frames(60);
    EXPECT_EQ(Revealed(), std::set<int32_t>{});
    MessageBox::Instance->Hide();
    Frames(60);
    EXPECT_EQ(Revealed(), std::set<int32_t>{2});
}

TEST_F(MapTest, NewAreasAppearByProgressOrderAndThenByType) {
    AddDone(1);
    // Areas 4, 5 and 6 all get the order 4, so their types decide: Main, then Side, then Clan.
    // That gives 4, 6, 5, where the IDs alone would give 4, 5, 6.
    Add(5, {1, 0, 0}, 1, AreaType::Clan).ProgressOrder = 4;
    Add(6, {2, 0, 0}, 1, AreaType::Side).ProgressOrder = 4;
    Add(4, {3, 0, 0}, 1);
    Add(9, {4, 0, 0}, 1).ExpireTimer = std::make_shared<Timer>(-1.0F);
    Open();
    EXPECT_EQ(Marker(9), nullptr) << "its time is up";
    std::vector<int32_t> order;
    for (int i = 0; i < 600; ++i) {
        // Small steps keep the reveals apart. Two within one frame would be noted by ID, as the
        // set is sorted, and the true order would be lost.
        Frames(1, 0.02);
        for (const int32_t id : Revealed())
            if (std::find(order.begin(), order.end(), id) == order.end()) order.push_back(id);
    }
    EXPECT_EQ(order, (std::vector<int32_t>{4, 6, 5}));

    // A completed area leaves the saved set, which would otherwise grow with each area of the
    // campaign.
    Campaign->GetArea(4)->HasCompleted = true;
    Leave();
    Open();
    EXPECT_EQ(Revealed(), (std::set<int32_t>{5, 6})) << "who is through needs no note";
}

TEST_F(MapTest, AnAreaThatOpensAgainAppearsAtOnce) {
    AddDone(1);
    ServerArea& market = AddDone(2, {3, 0, 0});
    market.ExpireTimer = std::make_shared<Timer>(-1.0F);
    Open();
    EXPECT_FALSE(Marker(2));
    // The timer is renewed during the visit. The marker has to appear without the map being opened
    // again.
    market.ExpireTimer = std::make_shared<Timer>(90.0F);
    Frames(30, 0.05);
    EXPECT_TRUE(Marker(2));
}

TEST_F(MapTest, TheMapOpensAtTheChosenAreaOrTheLastPlayedOne) {
    // The areas lie at x = 3, 6 and 9, so the camera's x tells which one it has stopped at.
    for (int32_t id = 1; id < 4; ++id) AddDone(id, {3.0F * static_cast<float>(id), 0, 0});
    Open();
    EXPECT_EQ(Looks().x, 3) << "the first one: he has played nowhere";
    GameUserData::Instance->SetLastPlayedAreaID(2);
    Leave();
    Open();
    EXPECT_EQ(Looks().x, 6);
    // This wish goes before the last played area, which is still 2. It holds for one visit and is
    // then set back to -1.
    Map().GoToAreaOnShow = 3;
    Leave();
    Open();
    EXPECT_EQ(Looks().x, 9);
    EXPECT_EQ(Map().GoToAreaOnShow, -1);
}

// ---- markers ----------------------------------------------------------------------------------------------

TEST_F(MapTest, DotsOfAPathDependOnItsLengthAndAppearFromItsStart) {
    struct Way {
        float Length;
        int Dots;
    };
    AddDone(1);
    int32_t id = 2;
    // Area 1 lies at the origin, so each length is also the distance to it. The areas get the IDs
    // 2 to 5 in this order.
    for (const Way way : {Way{0.5F, 0}, Way{1.2F, 1}, Way{1.3F, 1}, Way{6.2F, 8}}) {
        AddDone(id, {0, 0, way.Length}).ParentAreaID = 1;
        ++id;
    }
    // The ID is 6 by now. The distance would be long enough for dots, so it is the type that keeps
    // them away.
    AddDone(id, {0, 0, 6}).Type = AreaType::Clan;
    Campaign->GetArea(id)->ParentAreaID = 1;
    Open();
    const auto dots = [](int32_t area) { return Marker(area)->PathContainer->Children(); };
    EXPECT_EQ(dots(2).size(), 0U);
    EXPECT_EQ(dots(3).size(), 1U);
    EXPECT_EQ(dots(4).size(), 1U);
    EXPECT_EQ(dots(5).size(), 8U);
    EXPECT_EQ(dots(6).size(), 0U) << "a clan's area follows none";

    AreaMarker& marker = *Marker(5);
    marker.PathReveal = 0.25F;
    // The field was written directly, so the marker has to be told before its dots follow. At a
    // quarter of the way only dots near area 1 are on, and those are the last children.
    marker.OnFieldsWritten();
    const auto path = dots(5);
    EXPECT_TRUE(path.back()->IsActive()) << "it grows from the area that it follows";
    EXPECT_FALSE(path.front()->IsActive());
}

TEST_F(MapTest, MarkersShowStarsBannersAndCountdowns) {
    Campaign->Clan = std::make_shared<ServerClan>();
    const auto conquest = std::make_shared<ServerClanArea>();
    // Life equal to its total means that the clan has beaten the area, hence the DoneMarker below.
    conquest->Life = conquest->LifeTotal = 9;
    conquest->DeadlineTimer = std::make_shared<Timer>(500.0F);
    Campaign->Clan->Areas.Set(2, conquest);
    AddDone(1).ChallengeModes.Set("eli", true);
    // More completed challenges than there are star pictures. The marker has to stay with the last
    // picture instead of reaching past the end.
    Campaign->GetArea(1)->ChallengeCompletedCount = 8;
    Add(2, {}, 0, AreaType::Clan);
    Add(3, {}, 0, AreaType::Side).CustomProperties = {"gauntlet", "extrahard"};
    Add(4, {}, 0, AreaType::Side).ExpireTimer = std::make_shared<Timer>(3.0F);
    Quests->MarkAreas = {4};
    Open();
    const auto shows = [](const AreaMarker::Picture& picture) { return picture->Host().IsActive(); };

    EXPECT_EQ(Marker(1)->StarSprite->Sprite, Marker(1)->StarSprites.back()) << "more than there are pictures";
    EXPECT_FALSE(shows(Marker(1)->GlowSprite));
    EXPECT_TRUE(shows(Marker(2)->DoneMarker) && shows(Marker(2)->TitleBannerClan) &&
                shows(Marker(2)->TimingBanner));
    EXPECT_TRUE(shows(Marker(3)->GauntletSprite) && shows(Marker(3)->SkullMarker));
    EXPECT_TRUE(shows(Marker(4)->QuestMarker));
    EXPECT_EQ(Marker(4)->TimingText->Text(), "00:03");
    Frames(40);
    EXPECT_EQ(Marker(4)->TimingText->Text(), "Closed");
}

TEST_F(MapTest, OnlyMarkersInSightAreActive) {
    AddDone(1);
    AddDone(2, {25, 0, 0});
    Open();
    EXPECT_TRUE(Marker(1)->Host().IsActive());
    EXPECT_FALSE(Marker(2)->Host().IsActive());
    // The two areas are 25 apart, too far to be in sight together. One frame after the camera has
    // moved, the markers must have changed places.
    Map().CameraController->SetPosition({25, 0, 0});
    Frames(1);
    EXPECT_FALSE(Marker(1)->Host().IsActive());
    EXPECT_TRUE(Marker(2)->Host().IsActive());
}

TEST_F(MapTest, TheMapsPicturesAreNotLoadedDuringABattle) {
    const auto has = [] { return Map().WorldMapContainer->ChildCount() == 1; };
    Map().AssetsLoad();
    Frames(2);
    EXPECT_FALSE(has()) << "a battle runs";
    RunBattle(0);
    // Both wishes come before the next frame, and the one to load must win. Only an unload that
    // stands alone takes the pictures away again.
    Map().AssetsLoad();
    Map().AssetsUnload();
    Frames(2);
    EXPECT_TRUE(has()) << "the map is hidden, and loading wins";
    Map().AssetsUnload();
    Frames(2);
    EXPECT_FALSE(has());
}

// ---- the panel over the map -------------------------------------------------------------------------------

struct Shop : Offers {
    // Registers itself for as long as it lives, so a test needs only a local and the shop is
    // withdrawn at its end.
    Shop() { Use(this); }
    ~Shop() override { Forget(*this); }
    // The comma notes the call first and then returns the value on its right, here whether a quest
    // was shown.
    bool ShowDailyQuest() override { return Shown.push_back("quest"), HasQuest; }
    bool AskForRating() override { return Shown.push_back("rating"), false; }
    std::vector<std::string> Shown{};
    bool HasQuest = false;
};

TEST_F(MapTest, AtMostOneBoxComesUpAndTheHintToSpendGoldComesSeldom) {
    AddDone(1);
    Shop shop;
    Panel().GoldShop = Menu;
    Campaign->Gold = 1000;
    Quests->DailyRenewed = shop.HasQuest = true;
    Open("win");
    // The quest was shown, so neither the rating nor the hint about gold may follow on this visit.
    EXPECT_EQ(shop.Shown, std::vector<std::string>{"quest"});
    EXPECT_EQ(BoxTitle(), "");

    Quests->DailyRenewed = false;
    Leave();
    Open("main");
    EXPECT_EQ(BoxTitle(), "") << "gold is for winners";
    Leave();
    Open("win");
    // The rating was asked for but declined to show a box, so the turn passes on to the hint.
    EXPECT_EQ(shop.Shown.back(), "rating");
    EXPECT_EQ(BoxTitle(), "Spend the loot!");
    MessageBox::Instance->ClickCancel();
    // The hint has to stay away for at least seven more wins and be back by the twelfth. The first
    // box that comes up ends the test; the failure below is reached only if none does.
    for (int visit = 1; visit <= 12; ++visit) {
        Frames(10);
        Leave();
        Open("win");
        if (BoxTitle().empty()) continue;
        EXPECT_GE(visit, 8);
        return;
    }
    ADD_FAILURE() << "the hint does not come again";
}

TEST_F(MapTest, MessagesAboutAnAreaAreShownOnTheMap) {
    AddDone(1);
    Hub->Messages.Tell({"clan", "Clan", "You lead The Owls now."});
    // Only the message of the kind "area" belongs on the map. The clan's, told first, must neither
    // show up here nor block it.
    Hub->Messages.Tell({"area", "The Mill", "It is explored."});
    Open();
    EXPECT_EQ(BoxTitle(), "The Mill");
    MessageBox::Instance->ClickOK();
    Frames(30, 0.1);
    EXPECT_EQ(BoxTitle(), "") << "once, and the other one elsewhere";
    Hub->Messages.Tell({"area", "The Ford", "It is explored."});
    Frames(30, 0.1);
    EXPECT_EQ(BoxTitle(), "The Ford") << "also while he is there";
}

TEST_F(MapTest, TheStoryGoalIsThatOfTheLatestUnfinishedAreaWithAGoal) {
    // Area 4 is completed and area 5 has no goal, so of 3 and 2 the later one counts. The bar in
    // its text parts the first line from a smaller second one.
    AddDone(4).StoryGoal = "done";
    Add(3, {20, 0, 0}).StoryGoal = "Get your gate back.|There are goblins in it.";
    Add(2).StoryGoal = "older";
    Add(5);
    Open();
    EXPECT_EQ(Panel().StoryGoalLabel->Text(), "Get your gate back.\n<size=-10>There are goblins in it.");
    Frames(100, 0.1);  // the new areas appear, and the camera stops over the last of them, area 5
    const float before = Looks().x;
    Panel().ClickStoryGoal();
    Frames(100, 0.1);
    // Area 3 lies at x = 20 and area 5 at 0, so a move of more than 10 can only lead towards the
    // goal.
    EXPECT_GT(Looks().x, before + 10) << "a tap leads there";
    for (const auto& [id, area] : Campaign->Areas) area->StoryGoal.clear();
    Leave();
    Open();
    // The whole sign goes, not only its text.
    EXPECT_FALSE(Panel().StoryGoalLabel->Host().Parent()->IsActive());
}

}  // namespace
