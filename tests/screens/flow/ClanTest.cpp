// Requests about the clan that are refused, late or lose their reply, against the real server.
#include "AccountTest.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "gui/boxes/LoadingBox.h"
#include "gui/boxes/MessageBox.h"
#include "gui/boxes/MessageBoxListSelect.h"
#include "gui/lists/ScrollInfinite.h"
#include "screens/flow/menu/PanelReady.h"
#include "screens/social/clan/ListItemClanBig.h"
#include "screens/social/clan/PanelClan.h"
#include "screens/social/people/ModalUserClanBox.h"
#include "state/cards/ServerHero.h"
#include "state/player/ServerUser.h"

namespace {

// Each test spoils the next clan request with Refuse, LoseReply or Delay, makes the request
// through the panels, and then compares what the client knows before and after a refresh. Updates
// counts the clan's update events, which is how the tests notice that news has come in.
class ClanTest : public AccountTest {
  protected:
    void SetUp() override {
        AccountTest::SetUp();
        Campaign().ClanUpdated.Add([this] { ++Updates; });
        // The clan panel is opened only when the ready panel is active, and a test starts only
        // when the list has its first row.
        ASSERT_TRUE(Until([] { return PanelReady::Instance->IsActive(); }));
        Panel().ShowWhenFree();
        ASSERT_TRUE(Until([] { return Panel().ClanList->GetListItem(0) != nullptr; }));
    }
    static PanelClan& Panel() { return *PanelClan::Instance; }
    // The fault holds only the inner fields; Refuse sends
    // {"a":"clan","do":"error","code":"CLAN","text":"Not now."}.
    void Spoil(const std::string& fault) const { Server.Control("fault", R"({"a":"clan",)" + fault + "}"); }
    void Refuse() const { Spoil(R"("do":"error","code":"CLAN","text":"Not now.")"); }
    // The server carries the request out but its reply is cut off, so the client can't tell this
    // from a request that never arrived.
    void LoseReply() const { Spoil(R"("do":"cut","carriedOut":1)"); }
    void Delay() const { Spoil(R"("do":"late","seconds":14)"); }

    // Puts the clan into one line, such as "Owl Tower, Open, 1, 1, leader". The member count and
    // the length of the member list are both in it, so that a difference between them shows.
    static std::string Known() {
        const ServerClan* clan = Campaign().Clan.get();
        return clan ? fmt::format("{}, {}, {}, {}, {}", clan->Name, engine::EnumName(clan->Invite),
                                  clan->MemberCount, clan->Members.size(), clan->GetRank())
                    : "none";
    }
    // Expects this text from `known` once no loading sign shows, and again after a refresh from the server.
    void ExpectEverywhere(const std::string& expected, const std::function<std::string()>& known = &Known) {
        EXPECT_TRUE(Until([] { return !LoadingBox::Instance->Host().IsActive(); }));
        EXPECT_EQ(known(), expected);
        // The count is taken before the refresh is asked for. Without the wait for a higher one,
        // the second comparison would read the same old state as the first.
        const int before = Updates;
        Campaign().RefreshClan();
        EXPECT_TRUE(Until([&] { return Updates > before; }));
        EXPECT_EQ(known(), expected);
    }
    // Founds a clan. The player is its leader and only member.
    static void FoundClan() {
        Panel().ShowCreateClan();
        Frames(60);
        Panel().NewClanNameInput->SetText("Owl Tower");
        Panel().SubmitCreateClan();
        // Waits for the clan itself and for its panel, since the tests go on to use both.
        ASSERT_TRUE(Until([] { return Campaign().Clan && Panel().PanelClanMain->IsActive(); }));
    }
    // What a villager is to the clan: an applicant, a member with a rank, or a stranger.
    static std::string StandingOf(int32_t villager) {
        // The player must be in a clan here. Applicants are looked up first, so somebody in both
        // lists would count as an applicant.
        const ServerClan& clan = *Campaign().Clan;
        if (clan.Applicants.Get(villager)) return "applicant";
        return clan.Members.Get(villager) ? clan.GetRank(villager) : "stranger";
    }
    // Changes a villager on the server, behind the client's back. The wish is the rest of the JSON
    // object: "clan":7 for villager 1000001 gives {"id":1000001,"clan":7}.
    void Change(int32_t villager, const std::string& wish) const {
        Server.Control("villager", fmt::format(R"({{"id":{},{}}})", villager, wish));
    }
    // Also serves to lower a rank, as the same list offers "Member" to an officer. The label has
    // to match the rank exactly.
    static void GiveRank(const std::string& rank) {
        ModalUserClanBox::Instance->ClickUserClanMemberPromote();
        // Looks through the list anew at each call, so the wait below notices entries that are
        // added later.
        const auto entry = [&]() -> engine::Object* {
            for (engine::Object* one : MessageBoxListSelect::Instance->ListContent->Children())
                if (one->GetBelow<engine::Label>()->Text() == rank) return one;
            return nullptr;
        };
        ASSERT_TRUE(Until([&] { return entry() != nullptr; }));
        entry()->GetBelow<engine::Button>()->Press();
    }
    // Returns the title of the box it has closed, or "none" if no box came in time. The title is
    // read before the tap, and the frames after it let this box go, so that a second call finds
    // the next box.
    static std::string CloseBox() {
        MessageBox& box = *MessageBox::Instance;
        if (!Until([&] { return box.Host().IsActive(); })) return "none";
        std::string title = box.Title->Text();
        box.ClickOK();
        Frames(30);
        return title;
    }

    int Updates = 0;
};

// Founding a clan, changing its settings and leaving it are each refused first and then repeated
// with a lost or late reply. Joining meets only a lost reply. Each part starts from the state that
// the one before it has left.
TEST_F(ClanTest, ClanRequestsTakeEffectOnceOrNotAtAll) {
    Panel().ShowCreateClan();
    Frames(60);
    Panel().NewClanNameInput->SetText("Owl Tower");
    Refuse();
    Panel().SubmitCreateClan();
    // The lock is released when the request is over, which is the only sign to wait for when no
    // clan comes of it.
    ASSERT_TRUE(Until([] { return !VanePackage::IsSyncLocked("createClan"); }));
    ExpectEverywhere("none");
    LoseReply();
    Panel().SubmitCreateClan();
    // The chat brings the new clan before the answer comes.
    ASSERT_TRUE(Until([] { return Campaign().Clan && !VanePackage::IsSyncLocked("createClan"); }));
    ExpectEverywhere("Owl Tower, Open, 1, 1, leader");
    ASSERT_TRUE(Until([] { return Panel().PanelClanMain->IsActive(); }));

    Panel().ShowMainSettings(false);
    Refuse();
    // One tap turns Open into Approve, but only the move to the members' page sends it to the
    // server.
    Panel().ClickSettingsInvite();
    Panel().ShowMainMembers(false);  // saves, and is refused
    Frames(60);
    LoseReply();
    Panel().ShowMainSettings(false);
    Panel().ClickSettingsInvite();  // makes the change again: the refusal has undone the first one
    Panel().ShowMainMembers(false);
    ASSERT_TRUE(Until([] { return Campaign().Clan->Invite == ServerClan::InviteType::Approve; }));
    ExpectEverywhere("Owl Tower, Approve, 1, 1, leader");

    Refuse();
    Panel().ClickSettingsLeaveClan();
    // The first box asks whether he really wants to leave, and the second tells him of the
    // refusal.
    EXPECT_EQ(CloseBox(), "Leave Clan");
    EXPECT_EQ(CloseBox(), "Game Error");
    ExpectEverywhere("Owl Tower, Approve, 1, 1, leader");
    Delay();
    Panel().ClickSettingsLeaveClan();
    EXPECT_EQ(CloseBox(), "Leave Clan");
    ASSERT_TRUE(Until([] { return !Campaign().Clan && !Panel().IsVisible(); }));
    ExpectEverywhere("none");

    Panel().ShowWhenFree();
    ASSERT_TRUE(Until([] { return Panel().ClanList->GetListItem(0) != nullptr; }));
    std::shared_ptr<ServerClan> clan;
    // Only "The Open Door" ends this loop, so the server's list has to contain a clan of that
    // name.
    for (int i = 0; !clan || clan->Name != "The Open Door"; ++i)
        clan = dynamic_cast<ListItemClanBig&>(*Panel().ClanList->GetListItem(i)).Clan;
    LoseReply();
    Panel().JoinClan(*clan);
    EXPECT_EQ(CloseBox(), "Joined Clan");
    // The clan from the list doesn't count the player yet. With 4 members in it, the line expected
    // below is "The Open Door, Open, 5, 5, recruit".
    const int members = clan->MemberCount + 1;
    ExpectEverywhere(fmt::format("{}, Open, {}, {}, recruit", clan->Name, members, members));
    EXPECT_TRUE(Panel().PanelClanMain->IsActive());
}

// The orders form a chain: an applicant is rejected, applies again, is approved, becomes an
// officer, then a member, and is removed. Each order has to find the standing that the one before
// it has left, so they can't be reordered freely.
TEST_F(ClanTest, OrdersAboutMembersTakeEffectOnceOrNotAtAll) {
    constexpr int32_t Villager = 1000001;
    ModalUserClanBox& box = *ModalUserClanBox::Instance;
    ASSERT_NO_FATAL_FAILURE(FoundClan());
    const struct {
        std::function<void()> Tap;
        std::string Title, Before, After;
    } orders[] = {{[&] { box.ClickUserClanApplicantReject(); }, "Clan Approval", "applicant", "stranger"},
                  {[&] { box.ClickUserClanApplicantApprove(); }, "Clan Approval", "applicant", "recruit"},
                  {[&] { GiveRank("Officer"); }, "Promote", "recruit", "officer"},
                  {[&] { GiveRank("Member"); }, "Promote", "officer", "member"},
                  {[&] {
                       box.ClickUserClanMemberRemove();
                       EXPECT_EQ(CloseBox(), "Remove User");
                   },
                   "Remove Member", "member", "stranger"}};
    const auto standing = [&] { return StandingOf(Villager); };
    // The whole chain runs twice, with late answers and then with lost replies. It can start again
    // because it ends with a stranger.
    for (const bool isLost : {false, true})
        for (const auto& order : orders) {
            SCOPED_TRACE(order.Before + " becomes " + order.After);
            // Only applicants are made by the server's control; every other standing comes from
            // the previous order.
            if (order.Before == "applicant")
                Change(Villager, fmt::format(R"("clan":0,"applies":{})", Campaign().Clan->ClanID));
            ASSERT_TRUE(Until([&] { return standing() == order.Before; }));
            box.ShowUser(std::make_shared<ServerUser>(engine::Json::Parse(R"({"uid":1000001})")));
            // The orders act on the user in this box, so they wait until it has finished loading
            // him.
            ASSERT_TRUE(Until([&] { return box.Host().IsActive() && !box.LoadingUser->IsActive(); }));
            Refuse();
            order.Tap();
            ExpectEverywhere(order.Before, standing);
            isLost ? LoseReply() : Delay();
            order.Tap();
            EXPECT_EQ(CloseBox(), order.Title);
            ExpectEverywhere(order.After, standing);
            // A second box would mean that the order's success had been handled twice.
            EXPECT_FALSE(MessageBox::Instance->Host().IsActive()) << "it is told once";
            box.Hide();
            Frames(30);
        }
}

// Changes of the clan also come over the chat, sometimes before the answer to a request.
TEST_F(ClanTest, ALateAnswerDoesNotUndoWhatOthersHaveDoneSince) {
    constexpr int32_t Villager = 1000001;
    const auto isMember = [&] { return StandingOf(Villager) == "recruit"; };
    ASSERT_NO_FATAL_FAILURE(FoundClan());
    Panel().ShowMainSettings(false);
    Panel().ClickSettingsInvite();
    // Taken before the save, so that the updates which follow can be counted from here.
    const int before = Updates;
    Delay();
    Panel().ShowMainMembers(false);
    ASSERT_TRUE(Until([] { return Campaign().Clan->Invite == ServerClan::InviteType::Approve; }));
    Change(Villager, fmt::format(R"("clan":{})", Campaign().Clan->ClanID));
    ASSERT_TRUE(Until(isMember));
    // Three updates since the save are the sign that the late answer is in: with 2 before, the
    // wait ends at 5.
    ASSERT_TRUE(Until([&] { return Updates >= before + 3; })) << "the answer has come";
    // An answer that replaced the whole clan with its older state would lose the villager who has
    // joined in the meantime.
    EXPECT_TRUE(Until(isMember));
}

// Seven points wait on the server in each round. A refused claim must leave them there, and the
// repeated one must move them to the hero once, even if its reply is lost.
TEST_F(ClanTest, RenownIsClaimedOnce) {
    const auto renown = [] { return Campaign().GetServerHero(Campaign().ClanHeroID)->RenownXP; };
    const auto claim = [] {
        Panel().ClickClanSupportCard();
        ASSERT_TRUE(Until([] { return !VanePackage::IsSyncLocked("claimRenown"); }));
        Frames(5);
    };
    for (const bool isLost : {false, true}) {
        Profile(R"(,"notes":{"lent":{"renown":7}})");
        Quillvane::GameManager::Instance->Payments.ReloadInfo();
        ASSERT_TRUE(Until([] { return Campaign().ClanHeroXP == 7; }));
        // Read anew in each round, since the first round has already added 7: a start of 0 gives 7
        // and then 14.
        const int32_t before = renown();
        Refuse();
        claim();
        EXPECT_EQ(renown(), before);
        EXPECT_EQ(Campaign().ClanHeroXP, 7);
        isLost ? LoseReply() : Delay();
        claim();
        EXPECT_EQ(renown(), before + 7);
        EXPECT_EQ(Campaign().ClanHeroXP, 0);
        EXPECT_EQ(Profile()["notes"]["lent"]["renown"].Int(), 0);
    }
}

}  // namespace
