// Names of other players and clans must change nothing outside their labels.
#include "engine/core/Scene.h"
#include "engine/data/Files.h"
#include "engine/render/RenderTarget.h"
#include "engine/render/Stage.h"
#include "engine/render/Window.h"
#include "engine/ui/Label.h"
#include "gui/boxes/MessageBox.h"
#include "gui/boxes/MessageBoxInput.h"
#include "gui/lists/ScrollInfinite.h"
#include "gui/screens/GUIRoot.h"
#include "net/session/VaneNetwork.h"
#include "screens/flow/event/GUIFullElementEvent.h"
#include "screens/flow/event/RankingList.h"
#include "screens/shared/Neighbours.h"
#include "screens/shared/Offers.h"
#include "screens/social/clan/ClanCommon.h"
#include "screens/social/clan/ListItemClanBig.h"
#include "screens/social/clan/PanelClan.h"
#include "screens/social/people/ModalUserClanBox.h"
#include "screens/social/war/ModalRaidsPanel.h"
#include "screens/social/war/PanelWar.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"
#include "state/quests/ServerQuestEvent.h"
#include "state/quests/ServerQuests.h"
#include "state/rules/ServerRules.h"
#include "support/LocalServer.h"
#include "support/UiTest.h"
#include "support/Until.h"

#include <map>

namespace {

using Quillvane::GameManager;

constexpr float Slack = 9;  // pixels: a text without room may reach half a line over its label
// The villagers have the IDs 1000000 to 1000059. The clan is the one whose profile is opened.
constexpr int FirstVillager = 1000000, Villagers = 60, Clan = 2;

// Repeats a whole string, not a char, because a letter may take several bytes in UTF-8.
std::string Times(int count, const std::string& letter) {
    std::string text;
    for (int i = 0; i < count; ++i) text += letter;
    return text;
}

// Escaped as in JSON.
const std::string Names[] = {
    R"(<size=+400>Ann)", R"(<#00000000>)", R"(</color></size>)", R"(<sprite name=\"war\">)",
    R"(A\nn)",           "Bo\u202E\u05D0", "\u05D3\u05D5\u05D3", "\u0E01" + Times(30, "\u0E49"),
    Times(300, "W")};

// What one place looked like: the picture and, for each label, its text and the area it may fill.
// The order of the texts matters, as two visits are compared label by label.
struct Seen {
    struct Text {
        std::string What{};
        engine::Rect Where{};
    };
    engine::Bitmap Picture{};
    std::vector<Text> Texts{};
};
using Visit = std::map<std::string, Seen>;

// U+2068 opens an isolated run of text in Unicode, and here it marks a foreign name in a label.
// Its presence tells that the rows with names have arrived.
bool HasNames(const engine::Object& list) {
    const auto labels = list.GetAllBelow<engine::Label>();
    return std::ranges::any_of(
        labels, [](const engine::Label* label) { return label->Text().find("\u2068") != std::string::npos; });
}
// A list without a first row has not been filled yet.
bool Shows(const ScrollInfinite& list) { return list.GetListItem(0) != nullptr; }

// Plays the same tour through the game once for each name and compares the pictures with those of
// a plain name. Go starts a server and a game of its own, and the Look functions visit the places
// in a fixed order, so that two tours differ only by the name. A test has to get its visits from
// Go, as the fixture prepares no game.
class ForeignNames : public UiTest {
  protected:
    // One window serves all the tours, while the game in it is started anew for each.
    static void SetUpTestSuite() { engine::Window::Instance().Open({"test", {1280, 720}, true}); }
    static void TearDownTestSuite() { engine::Window::Instance().Close(); }
    // Left empty because Go sets up the game itself, several times in one test and only after the
    // server and its folder exist.
    void SetUp() override {}
    // The address is static and would otherwise lead later tests to a server that is gone.
    void TearDown() override { VaneConnector::OverrideAddress.clear(); }

    // Gives this name to every clan and to everybody but the player, who has had today's login reward.
    static void NameAll(const LocalServer& server, const std::string& name) {
        // The name is put into the JSON as it stands, which is why the list above holds escaped
        // names. The attacker 1000003 in the report is one of the villagers named below.
        server.Control("profile", R"({"uid":1001,"notes":{"battles":1,"login":{"streak":1,"day":)" +
                                      server.Today() +
                                      R"(},"war":{"score":1000,"reports":[
            {"u":1000003,"un":")" + name +
                                      R"(","ar":3,"t":1700000000,"w":1,"r":5,"s":10,"g":100,"c":1,"cn":")" +
                                      name + R"("}]}},
            "heroes":{"11":{"level":4,"xp":0},"12":{"level":4,"xp":0},"13":{"level":4,"xp":0}}})");
        for (int id = FirstVillager; id < FirstVillager + Villagers; ++id)
            server.Control("villager", R"({"id":)" + std::to_string(id) + R"(,"name":")" + name +
                                           R"(","clanName":")" + name + R"(","text":")" + name + "\"}");
    }
    void Look(const std::string& place) {
        // Lets movements come to rest, since the pictures are compared pixel by pixel.
        Frames(25, 0.05);
        Seen& seen = _visit[place];
        for (const engine::Label* label : GUIRoot::Instance->Host().GetAllBelow<engine::Label>()) {
            // A place in the ranks also colours its row. The others gain points as time passes, so it can
            // differ.
            const bool isPlace = label->Text().starts_with('#');
            // For a place in the ranks the whole row is taken, so that a change of its colour is
            // allowed for along with the text.
            const engine::RectTransform& rect = *(isPlace ? label->Host().Parent() : &label->Host())->Rect();
            const glm::vec2 corner(rect.ToWorld({rect.Local().Min, 0}));
            const glm::vec2 size = glm::vec2(rect.ToWorld({rect.Local().Max(), 0})) - corner;
            // The area grows by the slack on each side: a label of 100 x 20 at (50, 50) is kept as
            // 118 x 38 at (41, 41). World coordinates are used as pixels of the picture.
            seen.Texts.push_back({label->Text(), {corner - Slack, size + 2 * Slack}});
        }
        // Has the size of the window and of the loops in Outside, which read the rows up to these
        // limits.
        engine::RenderTarget target(1280, 720);
        engine::Stage::Instance().DrawScreen(target);
        seen.Picture = target.Read();
    }
    static void WaitFor(const std::function<bool()>& condition) {
        // Throws instead of recording a failure, so that the tour ends here and does not go on in
        // a place that never opened.
        if (!Until(condition)) throw std::runtime_error("it does not come");
    }

    Visit Go(const std::string& name) {
        const LocalServer server;
        NameAll(server, name);
        // Each server has its own folder, so no login or setting of an earlier tour is found. It
        // is set before the game starts.
        engine::SetDataFolder(server.Folder / "player");
        UiTest::SetUp();
        engine::Screen::Set({1280, 720}, 160);
        VaneNetwork::UsedBehaviour = LoginBehaviourType::autoLogin;
        // Has to be set before the scene loads, so that the game speaks to the local server from
        // the start.
        VaneConnector::OverrideAddress = server.Url();
        engine::Scenes::Load("maingame");
        Frames(60, 0.05);
        VaneNetwork::Instance->StartRegisterNew("ben@quillvane.example", "Ben", "owl", nullptr, nullptr);
        WaitFor([] { return GameManager::Instance->ReadyToPlay(); });
        MessageBoxInput::Instance->Hide();  // it asks for a name that the player has given
        // The panel opens by itself after the start; it is waited for and closed, so that it does
        // not cover the next places.
        WaitFor([] { return ModalRaidsPanel::Instance->Host().IsActive(); });
        Look("raids");
        ModalRaidsPanel::Instance->OnBack();
        LookAtClans();
        LookAtPlayers();
        UiTest::TearDown();
        // Hands over the pictures and leaves an empty map for the next tour.
        return std::exchange(_visit, {});
    }
    void LookAtClans() {
        PanelClan& clans = *PanelClan::Instance;
        clans.ShowWhenFree();
        WaitFor([&] { return Shows(*clans.ClanList); });
        Look("clans");
        ModalUserClanBox& box = *ModalUserClanBox::Instance;
        // The profile is looked at before joining, while the player is still a stranger to the
        // clan.
        Neighbours::Instance().ShowClan(Clan, "");
        WaitFor([&] { return Shows(*box.ClanMemberList); });
        Look("profile of a clan");
        box.OnBack();
        // The members and the settings belong to the player's own clan, so he has to join one
        // first. A box then asks him to confirm.
        JoinOneOf(*clans.ClanList);
        WaitFor([&] { return MessageBox::Instance->Host().IsActive(); });
        MessageBox::Instance->ClickOK();
        WaitFor([&] { return clans.PanelClanMain->IsVisible(); });
        Frames(20, 0.05);
        clans.ShowMainMembers(false);
        WaitFor([&] { return Shows(*clans.ClanMemberList); });
        Look("members");
        clans.ShowMainSettings(false);
        Look("settings");
    }
    // Joins the first clan that takes members and asks for no score.
    static void JoinOneOf(const ScrollInfinite& clans) {
        for (ListItem* row : clans.GetListItems()) {
            // The cast to a reference throws if a row is of another type, which ends the test with
            // an error.
            auto& item = dynamic_cast<ListItemClanBig&>(*row);
            if (ClanCommon::TakesMembers(*item.Clan) &&
                item.Clan->ReqWarScore == ServerClan::ReqWarScoreType::p0)
                return item.ClickJoin();
        }
        // Without a clan the rest of the tour has nothing to show, so it is given up here.
        throw std::runtime_error("no clan takes him");
    }
    void LookAtPlayers() {
        ModalUserClanBox& box = *ModalUserClanBox::Instance;
        // The villager 1000003, whose name was set before the game started.
        Neighbours::Instance().ShowProfile(FirstVillager + 3, "");
        WaitFor([&] { return !box.LoadingUser->IsActive(); });
        Look("profile of a player");
        box.OnBack();
        PanelWar& war = *PanelWar::Instance;
        war.ShowWhenFree();
        Frames(10);
        war.ClickAttack();
        // Rows appear before they have settled, hence the 80 frames after this wait.
        WaitFor([&] { return !war.OpponentList->Children().empty(); });
        Frames(80, 0.05);
        Look("opponents");
        Offers::Instance().ShowRanking(GameManager::Quests()->Events.begin()->second, nullptr);
        // The page shows labels before the ranking is loaded, so the wait is for a label with a
        // foreign name.
        WaitFor([] { return HasNames(GUIFullElementEvent::Shared()->RankingList->Host()); });
        Frames(80, 0.05);  // a slow machine may have loaded the list before the page has opened
        Look("event");
    }

    // How many pixels differ outside the labels whose text has changed.
    static int Outside(const Seen& plain, const Seen& seen) {
        // Labels are paired by their position, so a different number is an error in itself. The
        // check does not stop the function, and std::min keeps the loop below within both lists.
        EXPECT_EQ(plain.Texts.size(), seen.Texts.size());
        std::vector<engine::Rect> changed;
        // The area comes from the plain visit. A label that has grown with its new text is thus no
        // excuse for pixels outside its old place.
        for (size_t i = 0; i < std::min(plain.Texts.size(), seen.Texts.size()); ++i)
            if (plain.Texts[i].What != seen.Texts[i].What) changed.push_back(plain.Texts[i].Where);
        int different = 0;
        for (int y = 0; y < 720; ++y)
            for (int x = 0; x < 1280; ++x) {
                // Four bytes make a pixel, so x = 10 compares the bytes 40 to 43 of the row.
                if (std::equal(plain.Picture.Row(y) + 4 * x, plain.Picture.Row(y) + 4 * x + 4,
                               seen.Picture.Row(y) + 4 * x))
                    continue;
                // The middle of the pixel is tested, so one on the edge of a label belongs clearly
                // to one side.
                const glm::vec2 point{x + 0.5F, y + 0.5F};
                // The result is a bool and adds 1 for a changed pixel that no changed label
                // covers.
                different += std::ranges::none_of(
                    changed, [&](const engine::Rect& label) { return label.Contains(point); });
            }
        return different;
    }

  private:
    Visit _visit{};
};

TEST_F(ForeignNames, StayInTheirLabels) {
    // The tour with a harmless name is the measure for the nine others. With eight places in each,
    // 72 pictures are compared, and not one pixel may differ outside the changed labels.
    const Visit plain = Go("Ann");
    for (const std::string& name : Names)
        for (const auto& [place, seen] : Go(name))
            EXPECT_EQ(Outside(plain.at(place), seen), 0) << place << ": " << name;
}

}  // namespace
