/*
 * Runs the ranking list of the event panel against a scripted server. SetUp gives the game state
 * quests, a war and a clan, so that replies have records to be stored in, and connects last.
 * Open() shows a ranking, which sends a rankList request; the test answers with rows from Row()
 * and Places() and then reads rows, labels and records. One list serves the different rankings, so
 * the tests depend on which request a reply belongs to and on how many seconds Frames() lets pass.
 */
#include "../../shared/ShopTest.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "foundation/look/GameConfig.h"
#include "foundation/text/Util.h"
#include "gui/lists/AwaitedList.h"
#include "gui/lists/ScrollInfinite.h"
#include "screens/flow/event/GUIFullElementEvent.h"
#include "screens/flow/event/RankingList.h"
#include "screens/shared/Neighbours.h"
#include "screens/shared/RankingListItem.h"
#include "state/campaign/ServerArea.h"
#include "state/clan/ServerClan.h"
#include "state/player/ServerUser.h"
#include "state/quests/ServerQuests.h"
#include "state/war/ServerWar.h"

namespace {

constexpr int32_t Self = 55, OwnClanID = 7;

// The list within the event panel. The player is Self, of clan OwnClanID.
class RankingListTest : public ShopTest {
  protected:
    void SetUp() override {
        ShopTest::SetUp();
        Hub->ServerQuests = Quests = &Hub->Host().Add<ServerQuests>();
        Quests->WarEventUser = Quests->WarEventClan = nullptr;
        Hub->ServerWar = &Hub->Host().Add<ServerWar>();
        Campaign->Clan = std::make_shared<ServerClan>();
        Campaign->Clan->ClanID = OwnClanID;
        Load(R"(<use template="screens/flow/event/GUIFullElementEvent"/><widget name="Host"/>)");
        auto& panel = *::GUIRoot::Instance->Host().GetBelow<GUIFullElementEvent>(engine::Parts::All);
        GameConfig::Instance->HiddenEventsGUI = panel.Host();
        panel.ShowInElement(*panel.Host().Parent()->Find("Host"));
        List = panel.Host().GetBelow<RankingList>(engine::Parts::All);
        Rows = panel.Host()
                   .GetBelow<RankingList>(engine::Parts::All)
                   ->Host()
                   .GetBelow<ScrollInfinite>(engine::Parts::All);
        Connect();
    }

    static std::shared_ptr<ServerQuestEvent> Event(const std::string& id, const char* scope) {
        auto event = std::make_shared<ServerQuestEvent>();
        event->ID = id;
        event->Scope = scope;
        return event;
    }
    // The event is a new object, not the record that the quests may hold under the same id. A
    // reply has to find that record by the id.
    void Open(const std::string& id, const char* scope = "user") {
        GUIFullElementEvent::Shared()->ShowWar(Event(id, scope));
        Frames(2);
    }
    // The score falls as the rank grows, 5000 - rank, so place 3 has 4997 points.
    static std::string Row(int32_t rank, int32_t user, int32_t clan = 0, const std::string& more = "") {
        return fmt::format(R"({{"r":{},"s":{},"uid":{},"un":"Ann","cid":{}{}}})", rank, 5000 - rank, user,
                           clan, more);
    }
    // Makes one reply of at most 25 places: Places(25, 100000) gives ranks 26 to 50, Places(0, 2)
    // just two rows. The player ids start at 1001 and so never meet Self.
    static std::string Places(int from, int total) {
        std::string rows;
        for (int rank = from + 1; rank <= std::min(from + 25, total); ++rank)
            rows += (rows.empty() ? "" : ",") + Row(rank, 1000 + rank);
        return fmt::format(R"({{"ok":1,"rows":{},"data":[{}]}})", total, rows);
    }
    // The list requests 25 places at a time. Returns the first place of each request since the last call,
    // counted from 0.
    std::string Asked() {
        // _seen also moves past requests for other pages, so a request is reported once at most. A
        // call that ignores the result skips what was sent so far.
        std::string asked;
        for (; _seen < Connector->Sent.size(); ++_seen)
            if (Connector->Sent[_seen]->Page == "rankList")
                asked += Connector->Sent[_seen]->QueryValues().Get("r") + " ";
        return asked;
    }
    void ScrollTo(int index) {
        Rows->GoToIndex(index);
        Frames(1, 0.01);
    }
    RankingListItem& Item(int index) { return dynamic_cast<RankingListItem&>(*Rows->GetListItem(index)); }

    ServerQuests* Quests = nullptr;
    RankingList* List = nullptr;
    ScrollInfinite* Rows = nullptr;

  private:
    size_t _seen = 0;
};

TEST_F(RankingListTest, NotRankedShowsOnlyAfterAnAnswerOfTheServer) {
    const auto rank = [] { return GUIFullElementEvent::Shared()->Rank->Text(); };
    Open("wu");
    // Neither an empty reply nor an error tells that the player has no rank. The waiting words
    // stay up, and within the 110 frames of 0.1 s, 11 s in all, the list asks again from 0.
    for (const char* nothing : {"{}", R"({"error":"LIST"})"}) {
        EXPECT_EQ(Asked(), "0 ");
        Answer(nothing);
        Frames(110, 0.1);
        EXPECT_EQ(rank(), "");
        EXPECT_TRUE(List->Awaited->Words->IsActiveInTree());
    }
    EXPECT_EQ(Asked(), "0 ");
    Answer(R"({"rows":0,"data":[]})");
    Frames(10, 0.1);
    EXPECT_EQ(rank(), "Not\nRanked");
    EXPECT_FALSE(List->Awaited->Words->IsActive()) << "it is empty";
    EXPECT_EQ(Asked(), "");
}

TEST_F(RankingListTest, PlacesThatStayInViewAreRequestedAndRenewed) {
    Open("wu");
    EXPECT_EQ(Asked(), "0 ");
    Answer(Places(0, 100000));
    Frames(2);
    EXPECT_EQ(Item(0).LabelRank->Text(), "#1");

    // The stay at 5000 is too short for a request. Row 40 lies in the block from 25 and the view
    // reaches into the block from 50, hence the two requests further down.
    ScrollTo(5000);
    Frames(1, 0.1);
    ScrollTo(40);  // the places from 5000 on were in view for 0.1 s only
    EXPECT_EQ(Item(40).LabelName->Text(), "<size=-30><#AAAAAA>Loading...");
    Frames(4);
    EXPECT_EQ(Asked(), "25 50 ");
    // The last but one request is that for the block from 25. No frame passes before the check, so
    // the reply itself has to fill the row.
    Connector->Answer(Connector->Sent.size() - 2, Places(25, 100000));
    EXPECT_EQ(Item(40).LabelRank->Text(), "#41") << "the row that stands there is filled";

    ScrollTo(0);
    ScrollTo(40);
    Frames(4);
    EXPECT_EQ(Asked(), "") << "they are known";
    // After 120 s the loaded places are old enough to be requested again. The 121 s further down
    // show that this needs no scrolling.
    Frames(1, 120);
    ScrollTo(41);
    Frames(4);
    EXPECT_EQ(Asked(), "25 50 ") << "by now others may stand there";
    Frames(1, 121);
    Frames(4);
    EXPECT_EQ(Asked(), "25 50 ") << "also while he only reads";
}

// All rankings are shown in the same list.
TEST_F(RankingListTest, AReplyCountsForTheRankingThatAskedForIt) {
    const auto event = Event("e", "user");
    Quests->Events.Set("e", event);
    Open("wu");
    // Keeps the index of the request for wu, to answer it after e was opened. Its row has Self in
    // first place, so a reply taken for the wrong ranking would show in the rank of e or as a
    // first row.
    const size_t war = Connector->Sent.size() - 1;
    Open("e");
    Connector->Answer(war, R"({"ok":1,"rows":1,"userRank":0,"data":[)" + Row(1, Self) + "]}");
    EXPECT_EQ(event->Rank, -1);
    EXPECT_EQ(Rows->GetBackingItem<ServerUser>(0), nullptr);

    const size_t late = Connector->Sent.size() - 1;
    // This reply is for the right ranking but comes after Hide(), so the rank has to keep its -1.
    GUIFullElementEvent::Shared()->Hide();
    Connector->Answer(late, R"({"ok":1,"rows":1,"userRank":0,"data":[)" + Row(1, Self) + "]}");
    EXPECT_EQ(event->Rank, -1) << "nobody looks at it";
}

// Others may enter a short ranking after it was shown.
TEST_F(RankingListTest, AShortRankingGrows) {
    // The same id is opened three times with more places each time; no row may be missing or left
    // over.
    for (const int total : {0, 2, 5}) {
        Open("e");
        Answer(Places(0, total));
        Frames(9);
        int shown = 0;
        for (const ListItem* item : Rows->GetListItems()) shown += item->Host().IsActiveInTree();
        EXPECT_EQ(shown, total);
    }
}

TEST_F(RankingListTest, GoToSelfFindsThePlayerAlsoWhenOthersCameOrWent) {
    for (const int after : {8, 9, 10}) {
        Open("wc");
        // substr(1) cuts off the opening brace of Places() so that userRank can be put in front.
        // It counts from 0, so 8 is the last of the 9 places.
        Answer(R"({"userRank":8,)" + Places(0, 9).substr(1));
        Frames(9);
        List->GoToSelf();
        Frames(2);
        const float place = Rows->ScrollPosition;
        ASSERT_GT(place, 0);
        // This reply has one place fewer, as many, or one more. With 8 the player's own row is
        // gone, yet the list has to stay near it and not jump back to the top.
        Answer(Places(0, after));
        Frames(2);
        EXPECT_GT(Rows->ScrollPosition, place / 2) << after;
    }
}

TEST_F(RankingListTest, ThePlayersPlaceIsStoredInTheRecordOfTheEvent) {
    Quests->WarEventUser = Event("wu", "user");
    Quests->WarEventClan = Event("wc", "clan");
    Quests->Events.Set("solo", Event("solo", "user"));
    Quests->Events.Set("clans", Event("clans", "clan"));
    const auto area = std::make_shared<ServerArea>();
    area->RankingEvent = Event("AR12", "user");
    Campaign->Areas.Set(12, area);

    struct Case {
        const char* List;
        ServerQuestEvent& Event;
        bool OfClans;
    };
    for (const Case& c :
         {Case{"wu", *Quests->WarEventUser, false}, Case{"wc", *Quests->WarEventClan, true},
          Case{"solo", *Quests->Events.Get("solo"), false}, Case{"clans", *Quests->Events.Get("clans"), true},
          Case{"AR12", *area->RankingEvent, false}}) {
        Open(c.List);
        // The other row matches in the wrong half: in a ranking of clans it is Self in clan 8, in
        // one of players somebody else from the own clan. Comparing the wrong id would store 4
        // instead of 3.
        const std::string own = c.OfClans ? Row(3, 0, OwnClanID) : Row(3, Self, OwnClanID);
        const std::string other = c.OfClans ? Row(4, Self, 8) : Row(4, 56, OwnClanID);
        Answer(R"({"ok":1,"rows":9,"data":[)" + own + "," + other + "]}");
        EXPECT_EQ(c.Event.Rank, 3) << c.List;
        EXPECT_EQ(c.Event.RankShow, 3) << c.List;
        EXPECT_EQ(c.Event.ScoreTotal, 4997) << c.List;
    }
    EXPECT_EQ(Quillvane::GameManager::War()->Rank, 3);
    EXPECT_EQ(Campaign->Clan->WarRank, 3);

    // The player's place is below the loaded ones.
    Open("solo");
    List->GoToSelf();
    Frames(4);
    EXPECT_EQ(Rows->ScrollPosition, 0) << "nobody has told him a place yet";
    // userRank counts from 0, so 60 is stored as 61, although the reply brings no rows at all.
    Answer(R"({"ok":1,"rows":900,"userRank":60,"data":[]})");
    EXPECT_EQ(Quests->Events.Get("solo")->Rank, 61);
    EXPECT_EQ(Quests->Events.Get("solo")->RankShow, 61);
    // Skips the requests made so far. Index 60 lies in the block from 50, which GoToSelf() has to
    // request before a frame passes.
    Asked();
    List->GoToSelf();
    EXPECT_EQ(Asked(), "50 ") << "at once";
    Frames(1, 0.01);
    EXPECT_NE(Rows->GetListItem(60), nullptr);
}

TEST_F(RankingListTest, ARowNamesItsPlayerOrClanAndATapOpensTheProfile) {
    struct Opened : Neighbours {
        std::string Last{};
        bool ShowProfile(int32_t id, const std::string&) override {
            Last = "user " + std::to_string(id);
            return true;
        }
        bool ShowClan(int32_t id, const std::string& name) override {
            Last = "clan " + std::to_string(id) + " " + name;
            return true;
        }
    } opened;
    // opened is a local object, so Forget() has to take it out again before the test ends.
    Neighbours::Use(&opened);
    Open("wc");
    Answer(R"({"ok":1,"rows":5,"data":[{"r":1,"s":5,"uid":9,"un":"<size=+400>Ann","cid":8,"cn":"A\nB"},
               {"r":2,"rs":1,"s":0,"uid":0,"un":"","cid":7,"cn":"Crows"},{"r":3,"rs":2,"s":1,"uid":57,"cid":7},
               {"r":4,"s":1,"uid":55,"cid":7},{"r":5,"s":1,"uid":0,"cid":0}]})");
    Frames(2);
    EXPECT_EQ(Item(0).LabelName->Text(),
              Util::Foreign("<size=+400>Ann") + "\n<size=-15>  <#C3BDB2FF>" + Util::Foreign("A\nB"));
    EXPECT_EQ(Item(0).LabelScore->Text(), "<sprite name=\"war\" color=#FFD636FF>5");
    EXPECT_EQ(Item(1).LabelName->Text(), "<#C3BDB2FF>" + Util::Foreign("Crows"));
    EXPECT_EQ(Item(1).LabelRank->Text(), "#1") << "tied";
    EXPECT_EQ(Item(1).LabelScore->Text(), "-");
    // The glow follows rs where a row has it: rows 0 and 1 both count as first and get 1, row 2 as
    // second gets 0.5, and row 3 as fourth gets none. Row 1 names no user but the own clan, so it
    // has the colour of the player's own row; row 2 is another member of that clan.
    for (const auto& [index, glow, color] : {std::tuple(0, 1.F, &RankingListItem::BackgroundColorDefault),
                                             {1, 1.F, &RankingListItem::BackgroundColorSelf},
                                             {2, 0.5F, &RankingListItem::BackgroundColorClan},
                                             {3, 0.F, &RankingListItem::BackgroundColorSelf}}) {
        RankingListItem& item = Item(index);
        EXPECT_EQ(item.RankGlow->Host().IsActive() ? item.RankGlow->Color().A : 0, glow) << index;
        EXPECT_EQ(item.Background->Color(), item.*color) << index;
    }
    // A row with a user opens the user, one with a clan alone opens the clan, and one with neither
    // opens nothing.
    const std::vector<std::string> profiles{"user 9", "clan 7 Crows", "user 57", "user 55", ""};
    for (size_t i = 0; i < profiles.size(); ++i) {
        opened.Last.clear();
        Item(static_cast<int>(i)).Click();
        EXPECT_EQ(opened.Last, profiles[i]);
    }
    Neighbours::Forget(opened);
}

}  // namespace
