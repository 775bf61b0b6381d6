/*
 * Checks the box that shows a player's or a clan's profile, from the request for its data to what
 * can then be seen and pressed. A test opens the box, feeds JSON to the waiting request and lets
 * frames pass before it reads labels and buttons. The clan in Campaign decides which management
 * the box offers, while ServerCache keeps loaded profiles between openings and has to be cleared
 * after a test. Several tests keep the answer back on purpose, to see what the box does with taps,
 * closings and changes of the clan in the meantime.
 */
#include "../../shared/ShopTest.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBox.h"
#include "gui/boxes/MessageBoxListSelect.h"
#include "gui/buttons/GUIButton.h"
#include "gui/lists/AwaitedList.h"
#include "gui/lists/ScrollInfinite.h"
#include "net/messages/MessageNetwork.h"
#include "screens/shared/RankingListItem.h"
#include "screens/social/people/CardStatWidget.h"
#include "screens/social/people/ModalUserClanBox.h"
#include "state/clan/ServerCache.h"
#include "state/clan/ServerClan.h"
#include "state/player/ServerUser.h"

namespace {

constexpr int32_t Self = 55;

class ProfileBoxTest : public ShopTest {
  protected:
    void SetUp() override {
        ShopTest::SetUp();
        Rules->ClanRanks = {"leader", "officer", "member"};
        Rules->ClanMaxMembers = 50;
        engine::Object::Create("Messages").Add<MessageNetwork>();
        Load(R"(<use template="screens/social/people/ModalUserClanBox"/>)");
        Connect();
    }
    void TearDown() override {
        for (const int32_t user : {9, 10, 11, Self}) ServerCache::ClearUser(user);
        for (const int32_t clan : {7, 8}) ServerCache::ClearClan(clan);
        ShopTest::TearDown();
    }
    static ModalUserClanBox& Box() { return *ModalUserClanBox::Instance; }
    // The addition is put in right after the name and so must begin with a comma. The doubled
    // braces stand for single ones in fmt, thus User(9) parses {"uid":9,"un":"Ann9"}.
    static std::shared_ptr<ServerUser> User(int32_t id, const std::string& more = "") {
        return std::make_shared<ServerUser>(
            engine::Json::Parse(fmt::format(R"({{"uid":{},"un":"Ann{}"{}}})", id, id, more)));
    }
    static void Show(int32_t user) {
        Box().ShowUser(User(user));
        Frames(2);
    }
    static void ShowClan(int32_t clan) {
        Box().ShowClan(clan);
        Frames(2);
    }
    // Puts the player into a clan in which he has this rank and these rights.
    void JoinClan(const std::string& rights, const std::string& rank = "officer") {
        // A new clan object drops what an earlier call has set, which matters where one test joins
        // several times. Player 11 applies, 9 is a member and 10 an officer. The rights go in as
        // quoted JSON strings with commas between them, and an empty text gives an empty array.
        Campaign->Clan = std::make_shared<ServerClan>();
        Campaign->Clan->UpdateFromJSON(engine::Json::Parse(
            R"({"ID":7,"name":"Crows","up":[)" + rights +
            R"(],"us":{"approving":{"11":{"uid":11,"un":"Ann11"}}},
                "ms":{"55":{"uid":55,"un":"Me","cr":")" +
            rank +
            R"("},"9":{"uid":9,"un":"Ann9","cr":"member","s":800},"10":{"uid":10,"un":"Ann10","cr":"officer"}}})"));
    }
    static bool IsShown(const engine::Ref<engine::Object>& part) { return part->IsActiveInTree(); }
};

TEST_F(ProfileBoxTest, AProfileIsAskedForOnceInFiveMinutes) {
    Show(9);
    EXPECT_TRUE(IsShown(Box().MainContentUser));
    EXPECT_TRUE(IsShown(Box().LoadingUser));
    EXPECT_EQ(Box().UserNameLabel->Text(), Util::Foreign("Ann9"));
    Answer(R"({"ok":1,"d":{"9":{"uid":9,"un":"<size=+400>Ann","r":12,"s":1234,"cid":3,"cn":"Crows",
               "st":{"cp":34,"chl":1200,"cs":{"a":[[5],[40],[3]],"e":[1,2]}}}}})");
    Frames(2);
    EXPECT_FALSE(IsShown(Box().LoadingUser));
    EXPECT_EQ(Box().UserNameLabel->ShownText(), Util::Foreign("<size=+400>Ann"));
    EXPECT_EQ(Box().UserRankLabel->Text(), "#12");
    EXPECT_TRUE(Box().UserWarScoreLabel->Text().ends_with("1.234"));
    EXPECT_EQ(Box().UserStoryCompletion->Text() + Box().UserStoryChallenges->Text(), "34%1.200");
    // One piece of text for each row: the stars counted from its active images, then both labels.
    // The place in the arrays is the number of stars less one, and a missing entry counts as 0. So
    // the second entries, 40 and 2, become 2:40/2, and four stars, for which there is none, 4:0/0.
    std::string rows;
    for (const auto* row : Box().PanelUserCardStats->GetAllBelow<CardStatWidget>()) {
        size_t stars = 0;
        for (const auto* star : row->Host().GetAllBelow<engine::Image>()) stars += star->Host().IsActive();
        rows += fmt::format("{}:{}/{} ", stars, row->LabelLeft->Text(), row->LabelRight->Text());
    }
    EXPECT_EQ(rows, "5:0/0 4:0/0 3:3/0 2:40/2 1:5/1 ");

    const size_t asked = Connector->Sent.size();
    Box().Hide();
    Show(9);
    EXPECT_EQ(Connector->Sent.size(), asked);
    Box().ClickUserClan();
    Frames(2);
    EXPECT_TRUE(IsShown(Box().MainContentClan));
    EXPECT_EQ(Box().LabelClanName->Text(), Util::Foreign("Crows"));
    EXPECT_EQ(Connector->Sent.back()->QueryValues().Get("ids"), "3");
}

// The request for a profile is cancelled when the profile is closed or another one opens.
TEST_F(ProfileBoxTest, AnswersCountForTheProfileThatShows) {
    Show(9);
    const size_t first = Connector->Sent.size() - 1;
    Show(10);
    EXPECT_TRUE(Connector->Sent[first]->Cancelled);
    EXPECT_TRUE(IsShown(Box().LoadingUser));
    Answer(R"({"ok":1,"d":[]})");
    Frames(2);
    Show(11);
    Box().Hide();
    EXPECT_TRUE(Connector->Sent.back()->Cancelled);
    // No frame passes between opening and closing here, and the box must not come up afterwards.
    Box().ShowUser(User(9));
    Box().Hide();
    Frames(2);
    EXPECT_FALSE(Box().Host().IsActive()) << "closed before it was there";
}

TEST_F(ProfileBoxTest, AProfileThatCouldNotBeLoadedIsAskedForAgain) {
    // Counts this one kind of request, so that other traffic does not pass for another try.
    const auto asked = [this] {
        return std::ranges::count_if(Connector->Sent,
                                     [](const auto& package) { return package->Page == "objectInfo"; });
    };
    // An error and an answer without data must both lead to new requests, with the loading sign
    // and its words staying up. Each reply is given until four more requests have gone out; the
    // limit of 40 rounds ends the loop if they stop. After that a proper profile has to end the
    // waiting.
    const auto test = [&](const engine::Ref<engine::Object>& loading, const char* profile) {
        const auto& words = loading->GetBelow<AwaitedList>(engine::Parts::All)->Words;
        for (const char* reply : {R"({"error":"OBJECT"})", "{}"}) {
            const auto before = asked();
            for (int tries = 0; asked() < before + 4 && tries < 40; ++tries) {
                Answer(reply);
                Frames(10, 0.5);
            }
            EXPECT_TRUE(IsShown(loading) && IsShown(words)) << reply;
            EXPECT_GE(asked(), before + 4) << reply;
        }
        Answer(profile);
        Frames(2);
        EXPECT_FALSE(IsShown(loading));
    };
    Show(9);
    test(Box().LoadingUser, R"({"d":{"9":{"uid":9,"un":"Ann"}}})");
    ShowClan(8);
    test(Box().LoadingClan, R"({"d":{"8":{"ID":8,"name":"Owls"}}})");
}

TEST_F(ProfileBoxTest, ThePlayersOwnProfileShowsHisPresentClan) {
    const auto own = User(Self);
    ServerCache::CacheUser(own);
    Show(Self);
    EXPECT_FALSE(IsShown(Box().UserClanLabel->Host()));
    EXPECT_FALSE(Box().ButtonMessage->Interactable());
    EXPECT_FALSE(Box().ButtonIgnore->Interactable());
    // The clan is set in Campaign alone. The user made above has none, so the label can only get
    // the name from there.
    JoinClan("");
    Show(Self);
    EXPECT_EQ(Box().UserClanLabel->Text(), Util::Foreign("Crows"));
}

TEST_F(ProfileBoxTest, AnIgnoredPlayerCannotBeWrittenTo) {
    Show(9);
    EXPECT_TRUE(Box().ButtonMessage->Interactable());
    Box().ClickUserIgnore();
    EXPECT_FALSE(Box().ButtonMessage->Interactable());
    EXPECT_TRUE(IsShown(Box().ImageIgnoreCheckmark));
}

TEST_F(ProfileBoxTest, OffersOnlyWhatThePlayersRightsAllow) {
    struct Case {
        const char *Rights, *Rank;
        int32_t User;
        std::string Offers;
    };
    // The table holds plain pointers into these strings, so they have to outlive it.
    const std::string promote = R"("promote")", remove = R"("remove")", both = promote + "," + remove,
                      tooHigh = "\n\nNo management can be performed on same or higher rank.";
    // Player 9 ranks below the officer and can be managed as far as the rights go; 10 has the same
    // rank, which gives the note instead of the button. A leader sees his own rank but no buttons,
    // and 12 is in no clan, so even the leader's rights offer nothing.
    for (const Case& c :
         {Case{"", "member", 11, ""},
          {R"("approve")", "officer", 11, "This player is applying to join your clan applicant"},
          {"", "member", 9, ""},
          {both.c_str(), "officer", 9, "Rank: Member promote remove"},
          {remove.c_str(), "officer", 9, "Rank: Member remove"},
          {remove.c_str(), "officer", 10, "Rank: Officer" + tooHigh},
          {both.c_str(), "leader", Self, "Rank: Leader"},
          {both.c_str(), "leader", 12, ""}}) {
        JoinClan(c.Rights, c.Rank);
        Show(c.User);
        // Gathers what is shown in a fixed order, so a button too many fails as well as a missing
        // one.
        std::string offers = IsShown(Box().UserClanSubtitle->Host()) ? Box().UserClanSubtitle->Text() : "";
        if (IsShown(Box().UserContentClanApplicant)) offers += " applicant";
        if (IsShown(Box().ButtonPromote)) offers += " promote";
        if (IsShown(Box().ButtonRemove)) offers += " remove";
        EXPECT_EQ(offers, c.Offers) << c.Rights << " " << c.User;
    }
}

TEST_F(ProfileBoxTest, AnOpenProfileHidesAnApplicationThatIsGone) {
    JoinClan(R"("approve")", "leader");
    Show(11);
    EXPECT_TRUE(IsShown(Box().UserContentClanApplicant));
    Campaign->UpdateClan(engine::Json::Parse(
        R"({"ID":7,"name":"Crows","us":{"approving":{}},"ms":{"55":{"uid":55,"un":"Me","cr":"leader"}}})"));
    EXPECT_FALSE(IsShown(Box().UserContentClanApplicant)) << "he has gone elsewhere";
}

TEST_F(ProfileBoxTest, AnApplicantIsNotAcceptedAgainBeforeTheClanHasBeenLoaded) {
    Connector->IsPlain = true;
    JoinClan(R"("approve")", "leader");
    Show(11);
    // Taps once and returns all approvals sent so far, so a tap without effect leaves the number
    // as it was.
    const auto approve = [&] {
        Box().ClickUserClanApplicantApprove();
        Frames(2);
        return std::ranges::count_if(Connector->Sent, [](const auto& package) {
            return package->QueryValues().Get("type") == "approve";
        });
    };
    EXPECT_EQ(approve(), 1);
    // This answers the approval itself. The button stays without effect until the next request,
    // the one for the clan, is answered too.
    Answer("{}");
    Frames(2);
    EXPECT_EQ(approve(), 1) << "the clan is still being loaded";
    AnswerWithoutNews();
    Frames(2);
    EXPECT_EQ(approve(), 2);
}

TEST_F(ProfileBoxTest, MembersArePromotedAndRemoved) {
    JoinClan(R"("promote","remove")", "leader");
    Show(9);
    Box().ClickUserClanMemberPromote();
    Frames(4);
    // Finds the entry by its label. The rank must be one that the list offers, as the entry found
    // is pressed directly.
    const auto choose = [](const char* rank) {
        const auto entries = MessageBoxListSelect::Instance->ListContent->Children();
        const auto chosen = std::ranges::find_if(entries, [&](const engine::Object* entry) {
            return entry->GetBelow<engine::Label>()->Text() == rank;
        });
        (*chosen)->GetBelow<engine::Button>()->Press();
        Frames(2);
    };
    choose("Leader");
    EXPECT_EQ(Sent("type", "promote"), nullptr) << "he would have to resign";
    EXPECT_EQ(MessageBox::Instance->Title->Text(), "Resign as Leader?");
    MessageBox::Instance->ClickOK();
    ASSERT_NE(Sent("type", "promote"), nullptr);
    EXPECT_EQ(Sent("type", "promote")->QueryValues().Get("rank"), "leader");
    Answer(R"({"ok":1,"apply":{"msg":"Done."}})");
    Frames(2);
    EXPECT_EQ(MessageBox::Instance->Text->Text(), "Done.");
    MessageBox::Instance->ClickOK();
    Frames(9);

    EXPECT_EQ(Box().UserClanLabel->Text(), Util::Foreign("Crows"));
    Box().ClickUserClanMemberRemove();
    EXPECT_EQ(MessageBox::Instance->Text->Text(), "Remove " + Util::Foreign("Ann9") + " from the clan?");
    MessageBox::Instance->ClickOK();
    ASSERT_NE(Sent("luid", "9"), nullptr);
    EXPECT_TRUE(Sent("luid", "9")->HasNumber()) << "a lost reply is no refusal";
    // The clan loses the member before the reply comes, so the box finds him gone when it deals
    // with the reply.
    Campaign->Clan->UpdateFromJSON(
        engine::Json::Parse(R"({"ID":7,"name":"Crows","ms":{"55":{"uid":55,"un":"Me","cr":"leader"}}})"));
    Answer(R"({"ok":1,"apply":{"msg":"Done."}})");
    Frames(2);
    EXPECT_FALSE(IsShown(Box().UserClanLabel->Host())) << "he has none any more";
}

// ---- clans ------------------------------------------------------------------------------------------------

constexpr const char* Crows =
    R"({"ID":7,"name":"Crows","desc":"A\nB","mc":3,"lid":2,"wr":4,"ws":1234.5,"invite":"approve",
    "ms":{"1":{"uid":1,"un":"bob","s":5,"cr":"member","lo":0},"2":{"uid":2,"un":"Ann","s":5,"cr":"leader","lo":2},
          "3":{"uid":3,"un":"Cid","s":70,"cr":"officer","lo":1}}})";

TEST_F(ProfileBoxTest, MembersAreSortedByTheChosenOrder) {
    // The field lo of a member picks from these words, so bob with 0 is online now and Ann with 2
    // was long ago.
    Rules->LastOnline = {"now", "today", "long ago"};
    ShowClan(7);
    EXPECT_TRUE(IsShown(Box().LoadingClan));
    Answer(std::string(R"({"ok":1,"d":{"7":)") + Crows + "}}");
    Frames(3);
    EXPECT_EQ(Box().LabelClanWarRank->Text(), "#4");
    EXPECT_EQ(Util::StripTags(Box().LabelClanProperties->Text()),
              "     Members: 3 / 50    Leader: " + Util::Foreign("Ann") + " War Score: 1.234");
    // Writes a row as name, score text without tags and a star if that text begins with a sprite.
    // Rows that are not active are left out.
    const auto rows = [] {
        std::string text;
        for (const ListItem* item : Box().ClanMemberList->GetListItems()) {
            const auto& row = dynamic_cast<const RankingListItem&>(*item);
            if (row.Host().IsActive())
                text += row.User->Name + " " + Util::StripTags(row.LabelScore->Text()) +
                        (row.LabelScore->Text().starts_with("<sprite") ? "* " : " ");
        }
        return text;
    };
    // Ann and bob have the same score and follow by name. In the order by name bob comes before
    // Cid, which takes a comparison that ignores capitals.
    EXPECT_EQ(rows(), "Cid 70* Ann 5* bob 5* ");
    for (const auto& [by, shown] : {std::pair("rank", "Ann Leader Cid Officer bob Member "),
                                    {"lastOn", "bob now Cid today Ann long ago "},
                                    {"alpha", "Ann 5* bob 5* Cid 70* "}}) {
        Box().ClickMemberSort(by);
        Frames(3);
        EXPECT_EQ(rows(), shown);
    }
    EXPECT_FALSE(Box().ClanMemberListSortButtonAlpha->Interactable());
    Box().ClickMemberSort("score");
}

TEST_F(ProfileBoxTest, AMemberMayHaveNeitherScoreNorRank) {
    ShowClan(8);
    // The member has a name and nothing else. A row may lack the label for the rank altogether,
    // hence the check for null below.
    Answer(R"({"d":{"8":{"ID":8,"name":"Owls","ms":{"1":{"un":"Bob"}}}}})");
    Frames(3);
    const auto& row = dynamic_cast<const RankingListItem&>(*Box().ClanMemberList->GetListItem(0));
    EXPECT_EQ(row.LabelName->Text(), Util::Foreign("Bob"));
    EXPECT_EQ(row.LabelRank ? row.LabelRank->Text() : "", "");
    EXPECT_EQ(row.LabelScore->Text(), "-");
}

TEST_F(ProfileBoxTest, OnlyAClanWithRoomCanBeJoined) {
    ShowClan(8);
    Answer(R"({"ok":1,"d":{"8":{"ID":8,"name":"Full","mc":50,"invite":"open"}}})");
    Frames(2);
    EXPECT_FALSE(Box().ButtonJoinClan->Interactable());
    ShowClan(7);
    Answer(std::string(R"({"ok":1,"d":{"7":)") + Crows + "}}");
    Frames(2);
    EXPECT_EQ(Box().ButtonJoinLabel->Text(), "Apply to Clan");
    // If the second tap sent something too, the last request but one would be a join and not the
    // loading of the clan.
    Box().ClickJoinClan();
    Box().ClickJoinClan();
    const size_t sent = Connector->Sent.size();
    EXPECT_EQ(Connector->Sent.back()->QueryValues().Get("cid"), "7");
    EXPECT_EQ(Connector->Sent[sent - 2]->Page, "objectInfo") << "one request for two taps";
    // The player is in the clan before the reply arrives. Its list was loaded without him, so it
    // is asked for again.
    Campaign->UpdateClan(engine::Json::Parse(R"({"ID":7,"name":"Crows"})"));
    Answer(R"({"ok":1,"apply":{"ok":1,"msg":"Welcome."}})");
    Frames(2);
    EXPECT_EQ(Connector->Sent.back()->Page, "objectInfo") << "its list has him now";
    EXPECT_EQ(MessageBox::Instance->Title->Text(), "Joined Clan");
    EXPECT_FALSE(IsShown(Box().PanelJoinClan));
}

}  // namespace
