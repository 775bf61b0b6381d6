/*
 * Drives the clan screens from outside: a test feeds in clan records and replies, calls the click
 * handlers directly, and reads back labels, boxes and the requests that went out. Tell() plays the
 * server's news and Restart() a game that is closed and opened again, while Requests() and Saved()
 * look at what Connector->Sent has gathered since it was last cleared. LentHeroTest adds heroes to
 * the same fixture. News, replies and the player's own edits can arrive in different orders, and
 * much of what is checked is which of them wins.
 */
#include "../../shared/ShopTest.h"
#include "cards/filter/ModalCardList.h"
#include "cards/widget/GUICard.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "gui/boxes/MessageBox.h"
#include "gui/boxes/MessageBoxInput.h"
#include "gui/buttons/GUIButton.h"
#include "gui/elements/UIFader.h"
#include "gui/lists/ScrollInfinite.h"
#include "screens/shared/RankingListItem.h"
#include "screens/social/clan/ListItemClanArea.h"
#include "screens/social/clan/ListItemClanBig.h"
#include "screens/social/clan/PanelClan.h"
#include "state/campaign/ServerArea.h"
#include "state/cards/ClanCard.h"
#include "state/cards/ServerHero.h"
#include "state/clan/ServerClanArea.h"
#include "state/player/ServerUser.h"
#include "support/CardTexts.h"

#include <gmock/gmock.h>

namespace {

constexpr const char* AllRights =
    R"(["approve","promote","remove","message","settings","participation","initiateQuest","officerChat"])";

// A menu, and the screens of the clans, which open from it.
class PanelClanTest : public ShopTest {
  protected:
    void SetUp() override {
        ShopTest::SetUp();
        // The tests count on these rules: a clan with 20 members is full, and a sort by rank
        // follows the order of ClanRanks, not the alphabet.
        Rules->ClanMaxMembers = 20;
        Rules->ClanRanks = {"leader", "officer", "member"};
        LoadMenu();
        Connect();
        Panel().ParentScreen->Show();
        Frames(10);
    }
    static void LoadMenu() {
        Load(
            R"(<use template="cards/filter/ModalCardList"/><use template="Screen" name="Menu"><GUIScreen ScreenContent="Content"/>
                <use template="screens/social/clan/PanelClan"/></use>)");
    }
    static PanelClan& Panel() { return *PanelClan::Instance; }
    static void Open() {
        Panel().Show();
        Frames(10);
    }
    // The player is "Ann", with the ID 55. The other members are Bob, who was online most recently, and Cid,
    // who has the best score.
    void Tell(const std::string& fields = {}, const std::string& rank = "leader",
              const std::string& rights = AllRights) const {
        // The extra fields go last and bring their own leading comma, so that a key given there
        // again replaces the default: with ,"mc":1 the record first says 3 members and then 1, and
        // the 1 counts.
        Campaign->UpdateClan(engine::Json::Parse(fmt::format(
            R"({{"ID":3,"name":"Owls","desc":"Hoot","msg":"Hi","invite":"open","rws":"0","mc":3,"lid":55,"wr":4,"ws":1210.5,
                "ms":{{"55":{{"un":"Ann","cr":"{1}","s":900,"l":3,"lo":5}},"7":{{"un":"bob","cr":"member","s":0,"l":9,"lo":1}},
                      "8":{{"un":"Cid","cr":"officer","s":1500,"l":1,"lo":7}}}},"up":{2}{0}}})",
            fields, rank, rights)));
        Frames(10);
    }
    void Leave() const {
        Campaign->UpdateClan(engine::Json::Parse(R"({"leave":1})"));
        Frames(30);
    }
    // Reads the unsaved edits from the device again, like a client that has just started.
    void ForgetEdits() const {
        // Rebuilt in place, so the object stays where it is in Campaign while its constructor runs
        // again with the hero lent at this moment. A test that wants the server to name another
        // hero must set ClanHeroID before this.
        std::destroy_at(&Campaign->ClanEdits);
        std::construct_at(&Campaign->ClanEdits, Campaign->ClanHeroID);
    }
    // The player closes the game before any request has arrived, and starts it again.
    void Restart(const std::string& fields) {
        // Climbs to the root, so that the whole scene is destroyed and not just the panel.
        engine::Object* scene = &Panel().Host();
        while (scene->Parent()) scene = scene->Parent();
        // The old screens go and the edits are read again before the open requests are ended. An
        // answer to a save counts as its success, so in another order the edits could be dropped
        // as saved before the new start has seen them.
        engine::Destroy(*scene);
        Frames();
        ForgetEdits();
        // The size is asked anew in each round, so a request that is sent because of one of these
        // answers is ended too.
        for (size_t n = 0; n < Connector->Sent.size(); ++n)
            // Ends each open request of the closed game with an answer that changes nothing.
            if (Connector->Sent[n]->Active) Connector->AnswerWithoutNews(n);
        // Cleared only after the loop, which answers by index. From here on Requests() counts just
        // what the new start sends.
        Connector->Sent.clear();
        // With no clan known, the record from Tell() below arrives as the first one, as it does
        // after a start.
        Campaign->Clan = nullptr;
        LoadMenu();
        Tell(fields);
    }
    // Unlike those of Tell(), these fields have no leading comma and must not be empty, because
    // the template already puts a comma before them.
    static std::string Clan(int id, const std::string& fields) {
        return fmt::format(R"({{"ID":{},"name":"Clan {}","desc":"d",{}}})", id, id, fields);
    }
    // The row must exist: past the end GetListItem() gives null, which is what stops the loops
    // over the lists, and here the result is dereferenced.
    static ListItemClanBig& Row(int index) {
        return dynamic_cast<ListItemClanBig&>(*Panel().ClanList->GetListItem(index));
    }
    static std::string Current() { return GUIScreen::CurrentActiveScreen()->Host().Name(); }
    // Title and text of the open box, if there is one.
    static std::string Box() {
        const MessageBox& box = *MessageBox::Instance;
        return box.Host().IsActiveInTree() ? box.Title->Text() + ": " + box.Text->Text() : "";
    }
    static void Agree() {
        MessageBox::Instance->ClickOK();
        Frames(10);
    }
    // Counts answered requests as well as open ones, so the tests compare running totals or the
    // difference between two calls.
    int Requests(const std::string& type) const {
        return static_cast<int>(std::ranges::count_if(Connector->Sent, [&](const auto& package) {
            return package->QueryValues().Get("type") == type;
        }));
    }
    // All that a save has changed.
    std::string Saved() const {
        // A save must have been sent, since the result of Sent() is dereferenced. The pairs keep
        // the order of the request and each ends with a blank, as in "settings=1 invite=closed ".
        std::string text;
        for (const auto& [key, value] : Sent("type", "save")->QueryValues()) {
            if (key == "uid") break;  // from here on, the values of every request
            if (key != "a" && key != "type" && key != "ofClan") text += key + "=" + value + " ";
        }
        return text;
    }
    static std::string Members() {
        std::string text;
        for (int i = 0; auto* item = Panel().ClanMemberList->GetListItem(i); ++i) {
            const auto& row = dynamic_cast<RankingListItem&>(*item);
            text += row.User->Name + " " + row.LabelScore->Text() + "; ";
        }
        return text;
    }
    static void Type(const std::string& text) {
        MessageBoxInput::Instance->InputText->SetText(text);
        MessageBoxInput::Instance->ClickOK();
        Frames(10);
    }
};

// ---- without a clan ---------------------------------------------------------------------------------------

TEST_F(PanelClanTest, TheListShowsOnlyTheAnswerToTheLatestSearch) {
    Open();
    EXPECT_EQ(Current(), "PanelNoClan");
    ASSERT_TRUE(Sent("type", "suggest"));
    // Blanks around the name do not count towards its length: " ow " has four characters but only
    // two letters and is not sent, while " owl " is sent as "owl".
    Panel().SearchClanInput->SetText(" ow ");
    Panel().SearchForClan();
    EXPECT_EQ(Requests("search"), 0);
    Panel().SearchClanInput->SetText(" owl ");
    Panel().SearchForClan();
    ASSERT_EQ(Requests("search"), 1);
    EXPECT_EQ(Sent("type", "search")->QueryValues().Get("name"), "owl");

    // The search is the newest request and the suggestions are the one before it. They are
    // answered in that older-first order to show that the earlier reply no longer fills the list.
    const size_t search = Connector->Sent.size() - 1;
    Connector->Answer(search - 1, fmt::format(R"({{"clans":[{}]}})", Clan(1, R"("mc":1)")));
    Frames(3);
    EXPECT_FALSE(Panel().ClanList->Host().IsActive()) << "the suggestions are out of date";
    Connector->Answer(search, fmt::format(R"({{"clans":[{}]}})", Clan(2, R"("mc":1)")));
    Frames(10);
    EXPECT_EQ(Row(0).Clan->ClanID, 2);
    EXPECT_FALSE(Panel().ClanSearchLoadingPanel->IsVisible());

    Panel().SearchForClan();
    Answer(R"({"clans":[]})");
    Frames(10);
    EXPECT_TRUE(Panel().NoClansFound->IsActive());
    // A refusal is not the same as an empty result: the loading panel goes, but neither the list
    // nor the notice that no clans were found may appear.
    Panel().SearchForClan();
    Answer(R"({"error":"CLAN","errortext":"no"})");
    Frames(10);
    EXPECT_FALSE(Panel().ClanSearchLoadingPanel->IsVisible());
    EXPECT_FALSE(Panel().NoClansFound->IsActive() || Panel().ClanList->Host().IsActive());
}

TEST_F(PanelClanTest, OnlyClansWithRoomThatAreNotClosedCanBeJoined) {
    struct Case {
        const char *Fields, *Label;
        bool Open;
    };
    // With ClanMaxMembers at 20, a clan of 19 has one place left and a clan of 20 has none. A
    // closed clan stays shut even with a single member, and "approve" only changes the label.
    const Case cases[] = {{R"("mc":19,"invite":"open")", "Join", true},
                          {R"("mc":19,"invite":"approve")", "Apply", true},
                          {R"("mc":20,"invite":"open")", "Join", false},
                          {R"("mc":1,"invite":"closed")", "Join", false}};
    Open();
    std::string clans;
    for (int id = 1; const Case& one : cases) clans += (clans.empty() ? "" : ",") + Clan(id++, one.Fields);
    Answer(R"({"clans":[)" + clans + "]}");
    Frames(10);
    for (int i = 0; const Case& one : cases) {
        ListItemClanBig& row = Row(i++);
        EXPECT_EQ(row.ButtonJoin->Host().GetBelow<engine::Label>()->Text(), one.Label);
        EXPECT_EQ(row.ButtonJoin->Interactable(), one.Open);
        const int before = Requests("apply");
        // Called directly, past the state of the button, so the handler itself has to turn down a
        // full or closed clan.
        row.ClickJoin();
        EXPECT_EQ(Requests("apply") - before, one.Open ? 1 : 0) << one.Fields;
        // While a request to join is open, further taps send nothing, so it has to end before the
        // next row is tried.
        if (one.Open) AnswerWithoutNews();
        Frames(3);
    }
}

TEST_F(PanelClanTest, TheServersAnswerTellsWhetherThePlayerHasJoined) {
    Open();
    Answer(fmt::format(R"({{"clans":[{}]}})", Clan(3, R"("mc":1,"invite":"open")")));
    Frames(10);
    // Taps twice and then builds the reply. As the argument of Answer() it runs before the answer
    // is given, so the request exists by then. The second tap must not send another one.
    const auto join = [](int ok) {
        Row(0).ClickJoin();
        Row(0).ClickJoin();
        return fmt::format(R"({{"apply":{{"ok":{},"msg":"So."}}}})", ok);
    };
    // The number in "ok" picks the title of the box, and one that is not known, like 9, opens
    // none. None of them opens the page, not even 1, because that takes the clan's record.
    for (const auto& [ok, title] : {std::pair(0, "Problem Joining Clan: So."),
                                    {2, "Join Clan: So."},
                                    {1, "Joined Clan: So."},
                                    {9, ""}}) {
        Answer(join(ok));
        Frames(3);
        EXPECT_EQ(Box(), title);
        if (*title) Agree();
        EXPECT_EQ(Current(), "PanelNoClan") << "there is no clan to show";
    }
    EXPECT_EQ(Requests("apply"), 4) << "one tap, one request";

    // Now the record overtakes the reply: the page opens on the record alone, and the later reply
    // still shows its box without leading away from the page.
    Row(0).ClickJoin();
    Tell();
    EXPECT_EQ(Current(), "PanelClanMain");
    Answer(R"({"apply":{"ok":1,"msg":"Hi."}})");
    Frames(10);
    EXPECT_EQ(Box(), "Joined Clan: Hi.");
    EXPECT_EQ(Current(), "PanelClanMain");
}

TEST_F(PanelClanTest, AClanIsFoundedWithANameOfLettersDigitsAndBlanks) {
    Open();
    Panel().ShowCreateClan();
    Frames(10);
    const auto name = [](const std::string& text) {
        Panel().NewClanNameInput->SetText(text);
        Frames(1);
        return Panel().NewClanSubmitButton->Interactable();
    };
    // Five characters keep the button locked, and six, one of them a blank, release it.
    EXPECT_FALSE(name("Owls1"));
    EXPECT_TRUE(name("Owls 1"));
    // A range-for over a literal also visits its closing zero. That fits both loops, since each of
    // them expects U'\0' for it.
    for (const char32_t character : U"aZ09 ")
        EXPECT_EQ(PanelClan::ValidateClanName({}, 0, character), character);
    for (const char32_t character : U"ä-_<\n")
        EXPECT_EQ(PanelClan::ValidateClanName({}, 0, character), U'\0');

    // Lifts the limits of the input fields, so that a name of 33 characters and a description of
    // 141 reach SubmitCreateClan(), which has to turn them down by itself.
    Panel().NewClanNameInput->CharacterLimit = Panel().NewClanDescriptionInput->CharacterLimit = 0;
    name(std::string(33, 'a'));
    Panel().SubmitCreateClan();
    // A valid name again, so that only the description can be the reason why nothing is sent.
    name("Owls 1");
    Panel().NewClanDescriptionInput->SetText(std::string(141, 'a'));
    Panel().SubmitCreateClan();
    EXPECT_EQ(Requests("create"), 0);
    Panel().NewClanDescriptionInput->SetText("Hoot");
    Panel().SubmitCreateClan();
    Answer(R"({"error":"CLAN","errortext":"There is one already.","errorShow":1})");
    EXPECT_EQ(GUIRoot::Instance->ConnectionErrorLabel->Text(), "Clan Creation Failed: There is one already.");
    // The refusal has released the form, so the first of these calls sends a request. The second
    // finds it still open and sends none, which makes two in all with the refused one.
    for (int i = 0; i < 2; ++i) Panel().SubmitCreateClan();
    ASSERT_EQ(Requests("create"), 2);
    EXPECT_TRUE(Sent("type", "create")->HasNumber()) << "a lost reply must not found a second one";
    Answer(R"({"create":{"ok":1}})");
    Frames(10);
    EXPECT_EQ(Current(), "PanelClanCreate") << "there is no clan to show";
    Tell();
    EXPECT_EQ(Current(), "PanelClanMain");
    EXPECT_EQ(Panel().LabelSectionTitle->Text(), "Quests");
}

TEST_F(PanelClanTest, TheFormForANewClanClosesWhenAnotherClanAcceptsThePlayer) {
    Open();
    Panel().ShowCreateClan();
    Frames(10);
    // The rank is not one of ClanRanks, and the page has to open for it all the same.
    Tell({}, "recruit");
    EXPECT_EQ(Current(), "PanelClanMain");
    Hub->Messages.Tell({"clan", "Clan", "Owls has taken you in."});
    Frames(2, 1);
    EXPECT_EQ(Box(), "Clan: Owls has taken you in.");
    Agree();
    Frames(2, 1);
    EXPECT_EQ(Box(), "") << "once";
    EXPECT_FALSE(Hub->Messages.GetMessage()) << "nor in the menu";
}

// ---- the own page -----------------------------------------------------------------------------------------

TEST_F(PanelClanTest, ThePageClosesWhenThePlayerLosesHisClan) {
    Tell();
    Open();
    EXPECT_EQ(Current(), "PanelClanMain");
    EXPECT_EQ(Panel().LabelClanWarRank->Text(), "#4");
    // The war score of 1210.5 is shown without its fraction and with a dot between the thousands.
    // The "<" is the start of the tag that follows it.
    EXPECT_THAT(Panel().LabelClanProperties->Text(), testing::HasSubstr("1.210<"));
    Tell(R"(,"unranked":1)");
    EXPECT_EQ(Panel().LabelClanWarRank->Text(), "-");
    Leave();
    EXPECT_EQ(Current(), "Menu");

    Tell(R"(,"wr":9)");
    Open();
    Panel().PanelRankList->Show();
    Frames(10);
    // This time the clan is lost while the list of ranks covers the page. Going back then leads to
    // the search, not to the menu, and asks for the one batch of suggestions in this test, since
    // both calls of Open() found a clan.
    Leave();
    Panel().PanelRankList->ClickBack();
    Frames(30);
    EXPECT_EQ(Current(), "PanelNoClan");
    EXPECT_EQ(Requests("suggest"), 1) << "the page is not empty";
}

TEST_F(PanelClanTest, UnknownMembersAreAskedFor) {
    // The record counts three members but has no "ms", so the page has to ask for them. The full
    // record then removes the notice.
    Campaign->UpdateClan(engine::Json::Parse(R"({"ID":3,"name":"Owls","mc":3})"));
    Open();
    Panel().ShowMainMembers(false);
    EXPECT_EQ(Panel().LabelRightSideMessage->Text(), "The members are not known yet.");
    EXPECT_TRUE(Panel().LabelRightSideMessage->Host().IsActive());
    EXPECT_NE(Sent("types", "clan"), nullptr);
    Tell();
    EXPECT_FALSE(Panel().LabelRightSideMessage->Host().IsActive());
}

TEST_F(PanelClanTest, MembersAreSortedByWhatTheirRowsTell) {
    Tell();
    Open();
    Panel().ShowMainMembers(false);
    const std::string icon = "<sprite name=\"war\" color=#FFD636FF>";
    // Each order gives a different sequence. Names are compared without regard to case, or bob
    // would come after Cid, and bob's score of 0 is shown as "-".
    for (const auto& [order, members] :
         {std::pair("score", "Cid " + icon + "1.500; Ann " + icon + "900; bob -; "),
          {"alpha", "Ann " + icon + "900; bob -; Cid " + icon + "1.500; "},
          {"level", "bob Lvl 9; Ann Lvl 3; Cid Lvl 1; "},
          {"rank", "Ann Leader; Cid Officer; bob Member; "}}) {
        Panel().ClickMemberSort(order);
        Frames(3);
        EXPECT_EQ(Members(), members);
    }
    // A smaller "lo" is more recent, so bob with 1 comes before Ann with 5 and Cid with 7. The
    // button of the order in use is locked.
    Panel().ClickMemberSort("lastOn");
    EXPECT_TRUE(Members().starts_with("bob "));
    EXPECT_FALSE(Panel().ClanMemberListSortButtonLastOn->Interactable());
    EXPECT_TRUE(Panel().ClanMemberListSortButtonRank->Interactable());
    // Applicants use the same list as the members. The last order was by time, yet their row has
    // to tell the score.
    Tell(R"(,"us":{"approving":{"9":{"un":"Dan","s":700}}})");
    Panel().ShowMainApplicants(false);
    Frames(3);
    EXPECT_EQ(Members(), "Dan " + icon + "700; ") << "however the members were sorted";
}

TEST_F(PanelClanTest, NewsOfTheClanDoNotScrollTheListOfMembers) {
    std::string members;
    // Thirty members make the list long enough to scroll. Their "ms" comes after the default one
    // in the record and replaces it.
    for (int id = 100; id < 130; ++id)
        members += fmt::format(R"({}"{}":{{"un":"M{}"}})", id > 100 ? "," : "", id, id);
    members = R"(,"ms":{)" + members + "}";
    Tell(members);
    Open();
    Panel().ShowMainMembers(false);
    Frames(3);
    Panel().ClanMemberList->GoToIndex(20);
    Frames(3);
    const float place = Panel().ClanMemberList->ScrollPosition;
    // At the top of the list the comparison below would hold even if the news had scrolled back to
    // the start.
    ASSERT_GT(place, 0);
    Tell(members);
    EXPECT_NEAR(Panel().ClanMemberList->ScrollPosition, place, 1);
    ASSERT_TRUE(Panel().ClanMemberList->GetListItem(20));
    Panel().ShowMainAreas(false);
    EXPECT_TRUE(Panel().LabelAttacks->Host().IsActiveInTree()) << "news came while he was elsewhere";
}

TEST_F(PanelClanTest, EachRankSeesWhatItMayDo) {
    struct Case {
        const char *Rank, *Rights;
        bool Message, Settings, Approves;
    };
    for (const Case& one : {Case{"leader", AllRights, true, true, true},
                            Case{"officer", R"(["approve","message"])", true, false, true},
                            Case{"member", R"(["participation"])", false, false, false}}) {
        // The leader's round leaves the invite setting changed, while the next rounds expect to
        // find "Open". The stored value is deleted before ForgetEdits(), which reads from the
        // device again.
        Campaign->Clan = nullptr;
        VQPlayerPrefs::Delete("clanRules55");
        ForgetEdits();  // this is another player
        Tell(R"(,"us":{"approving":{"9":{"un":"Dan"}}})", one.Rank, one.Rights);
        Open();
        Panel().ShowMainSettings(false);
        Frames(3);
        // The label lies inside its button, so the button is found by looking upwards from the
        // label.
        const auto may = [](const PanelClan::LabelPart& label) {
            return label->Host().GetAbove<engine::Button>()->Interactable();
        };
        const auto* message = Panel().LabelClanDescription->Host().GetAbove<engine::Button>();
        EXPECT_EQ(message->TargetGraphic->Host().IsActive(), one.Message) << one.Rank << " edits it";
        EXPECT_EQ(may(Panel().ClanSettingsInviteValue), one.Settings) << one.Rank;
        EXPECT_EQ(Panel().ClanSettingsApplicants->Host().IsActiveInTree(), one.Approves) << one.Rank;
        EXPECT_EQ(Panel().StarTabSettings->IsActive(), one.Approves) << one.Rank;
        // The handlers are called for every rank, so those without the right have to be stopped
        // there too: the value moves from "Open" to "Approve" for the leader alone.
        Panel().ClickSettingsInvite();
        EXPECT_EQ(Panel().ClanSettingsInviteValue->Text(), one.Settings ? "Approve" : "Open") << one.Rank;
        Panel().ClickMessageEdit();
        Frames(3);
        EXPECT_EQ(MessageBoxInput::Instance->Host().IsActive(), one.Message) << one.Rank;
        if (one.Message) MessageBoxInput::Instance->ClickCancel();
        Frames(10);
        Panel().ClickSettingsApplicants();
        EXPECT_EQ(Panel().LabelSectionTitle->Text(), one.Approves ? "Applicants" : "Settings") << one.Rank;
        // The right is taken away while the leader and the officer are looking at the applicants,
        // so the page has to fall back to the settings by itself.
        Tell({}, "member", R"(["participation"])");
        EXPECT_EQ(Panel().LabelSectionTitle->Text(), "Settings") << "he is no officer any more";
    }
}

TEST_F(PanelClanTest, OnlyChangedSettingsAreSaved) {
    Tell();
    Open();
    Panel().ShowMainSettings(false);
    // The setting runs from open through approve to closed and back to open, so three taps make no
    // change and leaving the page sends nothing.
    for (int i = 0; i < 3; ++i) Panel().ClickSettingsInvite();  // back to where it was
    Panel().ShowMainMembers(false);
    EXPECT_EQ(Requests("save"), 0);

    Panel().ShowMainSettings(false);
    Panel().ClickSettingsDescription();
    Frames(3);
    // Confirming the input box sends the text at once, whereas settings changed by taps wait until
    // their row or the page is left.
    Type("Two\nlines");
    EXPECT_EQ(Saved(), "settings=1 desc=Two\nlines ") << "he has confirmed it";
    Answer(R"({"error":"CLAN","errortext":"no"})");
    Panel().ClickSettingsDescription();
    Frames(3);
    EXPECT_EQ(MessageBoxInput::Instance->InputText->Text(), "Two\nlines") << "he need not write it again";
    MessageBoxInput::Instance->ClickCancel();
    Frames(2, 1);
    ASSERT_TRUE(Sent("a", "fullinfo")) << "a refusal may mean a session that was forgotten";
    AnswerWithoutNews();
    // The first step up from 0 is 1200, which is shown as "1.200" but sent without the dot.
    Panel().ClickSettingsReqWarScore();
    EXPECT_EQ(Panel().ClanSettingsReqScoreValue->Text(), "1.200");
    Panel().ShowMainMembers(false);
    EXPECT_EQ(Saved(), "settings=1 reqWarScore=1200 ") << "what was refused is taken back";
    AnswerWithoutNews();
    Frames(3);
    Panel().ClickBack();
    Frames(30);
    // The record now agrees with the saved score and brings another description. No edit is left
    // to hide that text or to be sent, so the total stays at the two saves made above.
    Tell(R"(,"desc":"Theirs","rws":"1200")");
    Open();
    Panel().ShowMainSettings(false);
    EXPECT_EQ(Panel().ClanSettingsDescValue->Text(), "Theirs");
    Panel().ShowMainMembers(false);
    EXPECT_EQ(Requests("save"), 2);
}

TEST_F(PanelClanTest, SettingsChangedByTapsAreSavedWhenTheRowIsLeft) {
    Tell();
    Open();
    Panel().ShowMainSettings(false);
    // As long as the row is selected, the taps only add up. Two of them lead from open to closed,
    // and only the loss of the selection sends the result.
    engine::Selection::Set(&Panel().ClanSettingsInviteValue->Host());
    for (int i = 0; i < 2; ++i, Frames(30)) Panel().ClickSettingsInvite();
    EXPECT_EQ(Requests("save"), 0) << "he may tap on to the next";
    engine::Selection::Set(nullptr);
    Frames(2);
    EXPECT_EQ(Saved(), "settings=1 invite=closed ");
    // This third tap goes back to open while the save of "closed" still waits for its answer. Open
    // was the value at the start, but the clan's record now says closed, so it is a change again
    // and has to be sent.
    Panel().ClickSettingsInvite();
    Panel().ShowMainMembers(false);
    Tell(R"(,"invite":"closed")");
    AnswerWithoutNews();
    EXPECT_EQ(Saved(), "settings=1 invite=open ") << "he has changed his mind meanwhile";
}

TEST_F(PanelClanTest, NewsOfTheClanKeepUnsavedEdits) {
    Tell();
    Open();
    Panel().ShowMainSettings(false);
    Panel().ClickMessageEdit();
    Frames(3);
    // The news arrive while the input box is open, and what is typed afterwards must still count.
    Tell(R"(,"us":{"approving":{"9":{"un":"Dan"}}})");
    Type("To the bridge");
    Panel().ClickSettingsInvite();
    // This record still has the old message and invite setting. The player's versions of both stay
    // on the page, and only the description, which he has not edited, follows the record.
    Tell(R"(,"desc":"Ours","us":{"approving":{"10":{"un":"Eve"}}})");
    EXPECT_EQ(Panel().LabelClanDescription->Text(), "To the bridge");
    EXPECT_EQ(Panel().ClanSettingsInviteValue->Text(), "Approve");
    EXPECT_EQ(Panel().ClanSettingsDescValue->Text(), "Ours") << "he has not touched this";
    EXPECT_EQ(Saved(), "settings=1 msg=To the bridge msgBefore=Hi ");
    AnswerWithoutNews();
    Panel().ShowMainMembers(false);
    EXPECT_EQ(Saved(), "settings=1 invite=approve ") << "the clan has his words";

    // Unsaved edits belong to one clan: with the ID 4 instead of 3 the page shows what the record
    // says.
    Campaign->Clan = nullptr;
    Tell(R"(,"ID":4)");
    EXPECT_EQ(Panel().LabelClanDescription->Text(), "Hi") << "another clan";
}

TEST_F(PanelClanTest, AMessageThatAnotherMemberHasChangedIsShownBeforeItIsReplaced) {
    Tell();
    Open();
    // Opens the box on the message as it is, lets another member replace it meanwhile, and only
    // then confirms the player's text.
    const auto write = [&](const std::string& text) {
        Panel().ClickMessageEdit();
        Frames(3);
        Tell(R"(,"msg":"Theirs")");
        Type(text);
    };
    // The typed text is compared with what the box showed when it opened. "Hi" equals that, so
    // nothing is sent and the other member's message stays.
    write("Hi");
    EXPECT_EQ(Requests("save"), 0) << "he has changed nothing";
    EXPECT_EQ(Panel().LabelClanDescription->Text(), "Theirs");

    // Puts the message back to "Hi", so that the next edit starts from there again.
    Tell();
    write("Ours");
    // msgBefore names the message that the player saw while writing, which lets the server notice
    // that another one has come in between.
    EXPECT_EQ(Saved(), "settings=1 msg=Ours msgBefore=Hi ");
    Answer(R"({"error":"CLANMSG","errortext":"Theirs"})");
    Frames(10);
    const MessageBoxInput& box = *MessageBoxInput::Instance;
    ASSERT_TRUE(box.Host().IsActiveInTree());
    EXPECT_THAT(box.Text->Text(), testing::HasSubstr("Theirs"));
    EXPECT_EQ(Panel().LabelClanDescription->Text(), "Theirs");
    // Confirms the box as it was opened again, with his own words in it. He has now seen "Theirs",
    // so msgBefore names that and the same text can be sent once more.
    Type(box.InputText->Text());
    EXPECT_EQ(Saved(), "settings=1 msg=Ours msgBefore=Theirs ");
}

TEST_F(PanelClanTest, UnsavedEditsAreSavedOrReportedAtTheNextStart) {
    constexpr const char* Refusal = R"({"error":"CLAN","errortext":"no"})";
    struct Case {
        const char* Clan = "";  // what has changed in the clan's record by the next start
        const char* Saved = "";
        const char* Reply = "{}";
        bool IsTold = false;
    };
    // In turn: nothing has changed, so all four edits are sent; the same, but refused, so he is
    // told; the clan already has the same values, so nothing is left to do; the message was
    // replaced by another, so it is held back and reported while the description and the score are
    // still sent; another clan, so nothing is sent and he is told.
    for (const auto& [clan, saved, reply, isTold] :
         {Case{"", "settings=1 msg=At \"nine\" desc=Ours invite=approve reqWarScore=1200 msgBefore=Hi "},
          Case{"", "settings=1 msg=At \"nine\" desc=Ours invite=approve reqWarScore=1200 msgBefore=Hi ",
               Refusal, true},
          Case{R"(,"msg":"At \"nine\"","desc":"Ours","invite":"approve","rws":"1200")"},
          Case{R"(,"msg":"Theirs","invite":"approve")", "settings=1 desc=Ours reqWarScore=1200 ", "{}", true},
          Case{R"(,"ID":4)", "", "{}", true}}) {
        SCOPED_TRACE(std::string(clan) + reply);
        Restart("");
        Open();
        Panel().ShowMainSettings(false);
        Panel().ClickMessageEdit();
        Frames(3);
        // The quotation marks check that the text comes back unchanged after it was stored on the
        // device.
        Type("At \"nine\"");
        Panel().ClickSettingsDescription();
        Frames(3);
        Type("Ours");
        Panel().ClickSettingsInvite();
        Panel().ClickSettingsReqWarScore();
        Restart(clan);
        // Restart() has cleared the list, so a save found here comes from the new start and not
        // from the typing above.
        ASSERT_EQ(Requests("save"), *saved ? 1 : 0);
        if (*saved) {
            EXPECT_EQ(Saved(), saved);
            Answer(reply);
            Frames(2);
        }
        const auto told = Hub->Messages.GetMessage();
        EXPECT_EQ(told.has_value(), isTold);
        // Marks the message as shown, so that it cannot be taken for one of the next round.
        if (told) Hub->Messages.MessageShownCorrectly(*told);
        // Whether the edits were saved, refused or only reported, a second start must find none of
        // them.
        Restart("");
        EXPECT_EQ(Requests("save"), 0) << "once is enough";
    }
}

TEST_F(PanelClanTest, ALeaderCanOnlyLeaveAsTheLastMember) {
    Tell();
    Open();
    Panel().ClickSettingsLeaveClan();
    EXPECT_THAT(Box(), testing::HasSubstr("You must promote someone else"));
    Agree();
    EXPECT_EQ(Requests("leave"), 0);

    // The record replaces the 3 members with 1, which turns the notice about promoting someone
    // into a question that can be confirmed.
    Tell(R"(,"mc":1)");
    // The second round confirms while the first request is still open, so only one is sent. The
    // refusal then makes room for another try.
    for (int i = 0; i < 2; ++i) {
        Panel().ClickSettingsLeaveClan();
        EXPECT_THAT(Box(), testing::HasSubstr("You are the last member"));
        Agree();
    }
    ASSERT_EQ(Requests("leave"), 1);
    Answer(R"({"error":"CLAN","errortext":"Not now."})");
    Frames(3);
    EXPECT_THAT(Box(), testing::HasSubstr("Not now."));
    Agree();
    Panel().ClickSettingsLeaveClan();
    Agree();
    EXPECT_EQ(Requests("leave"), 2);
}

// ---- the lent hero ----------------------------------------------------------------------------------------

class LentHeroTest : public PanelClanTest {
  protected:
    void SetUp() override {
        PanelClanTest::SetUp();
        for (const auto& [id, name] : {std::pair(1, "Wren"), {2, "Bram"}, {3, "Nobody"}}) {
            // Heroes 1 and 2 get a card and hero 3 gets none, so hero 3 is not offered for lending
            // further down.
            const std::string card = id < 3 ? fmt::format(R"("cc":"{}",)", Bolt) : "";
            const auto hero = std::make_shared<ServerHero>(
                engine::Json::Parse(fmt::format(R"({{{0}"ID":{1},"n":"{2}","l":4}})", card, id, name)));
            hero->HeroID = id;
            hero->RenownXP = 20;
            Campaign->Heroes.Set(id, hero);
        }
        Campaign->ClanHeroID = 1;
        Campaign->ClanHeroXP = 7;
        Tell();
        Open();
    }
    int32_t Renown() const { return Campaign->Heroes.Get(1)->RenownXP; }
    static bool CanClaim() { return Panel().ClanSupportCardLabel->Host().Parent()->IsActive(); }
};

TEST_F(LentHeroTest, RenownIsClaimedOnceAndTakenBackWhenItIsRefused) {
    EXPECT_EQ(Panel().ClanSupportCardLabel->Text(), "Claim\n<size=-30>7 Renown");
    // The renown is added before the server has answered: 20 and 7 make 27. The second tap must
    // not add it again, and the refusal takes the 7 away.
    for (int i = 0; i < 2; ++i) Panel().ClickClanSupportCard();
    EXPECT_EQ(Requests("claimXP"), 1);
    EXPECT_EQ(Renown(), 27);
    EXPECT_FALSE(CanClaim());
    Answer(R"({"error":"CLAN","errortext":"no"})");
    Frames(3);
    EXPECT_EQ(Renown(), 20);
    EXPECT_TRUE(CanClaim());

    // Claims the 7 again, but fresh values arrive before the refusal. Taking the 7 back now would
    // turn the server's 30 into 23, so the refusal must leave both values alone.
    Panel().ClickClanSupportCard();
    Campaign->UpdateFromJSON(engine::Json::Parse(R"({"clanHeroID":1,"clanHeroXP":3})"), false);
    Campaign->Heroes.Get(1)->RenownXP = 30;
    Answer(R"({"error":"CLAN","errortext":"no"})");
    Frames(3);
    EXPECT_EQ(Renown(), 30) << "the server has told it anew since";
    EXPECT_EQ(Campaign->ClanHeroXP, 3);

    Campaign->Heroes.Get(1)->RenownXP = 100;
    Panel().ClickClanSupportCard();
    Answer(R"({"error":"CLAN","errortext":"no"})");
    Frames(3);
    Panel().ClickClanSupportCard();
    Frames(10);
    EXPECT_TRUE(ModalCardList::Instance->Host().IsActive()) << "only another hero can gain some";
}

TEST_F(LentHeroTest, AnotherHeroIsLentAtOnce) {
    // With nothing to claim, a tap opens the choice of heroes instead.
    Campaign->ClanHeroXP = 0;
    Panel().ClickClanSupportCard();
    Frames(10);
    ModalCardList& list = *ModalCardList::Instance;
    ASSERT_TRUE(list.Host().IsActive());
    EXPECT_EQ(Requests("claimXP"), 0);
    std::string offered;
    for (int i = 0; auto* item = list.CardList->GetListItem(i); ++i)
        offered += std::to_string(item->BackingObject.As<ClanCard>()->ClanHeroID) + " ";
    EXPECT_EQ(offered, "2 1 ");
    list.CardList->GetListItem(0)->Click();
    Frames(3);
    EXPECT_EQ(Saved(), "heroid=2 ");
    // The record does not tell which hero is lent, and the card must not fall back to hero 1
    // because of it.
    Tell();
    const auto shown = Panel().ClanSupportCardAnchor->GetBelow<GUICard>()->Card;
    EXPECT_EQ(std::dynamic_pointer_cast<ClanCard>(shown)->ClanHeroID, 2) << "news leave the choice";
    Panel().ShowMainMembers(false);
    // Changing pages sends unsaved settings, but the choice was sent when it was made and must not
    // go out twice.
    Panel().ShowMainAreas(false);
    EXPECT_EQ(Requests("save"), 1);
}

TEST_F(LentHeroTest, AHeroChosenBeforeTheGameWasClosedIsLentOrReportedAtTheNextStart) {
    // The first number is the hero that the server names at the next start. With 1 the choice has
    // not arrived and is sent again, with 2 it has arrived, and with 3 another choice was made
    // since, so the player is told and nothing is sent.
    for (const auto& [lent, isSent, isTold] :
         {std::tuple(1, true, false), {2, false, false}, {3, false, true}}) {
        SCOPED_TRACE(lent);
        Campaign->ClanHeroID = 1;
        Campaign->ClanHeroXP = 0;
        Restart("");
        Open();
        Panel().ClickClanSupportCard();
        Frames(10);
        ModalCardList::Instance->CardList->GetListItem(0)->Click();
        Frames(10);
        // Set before Restart(), which hands this hero to the edits when they are built anew.
        Campaign->ClanHeroID = lent;
        Restart("");
        ASSERT_EQ(Requests("save"), isSent ? 1 : 0);
        if (isSent) {
            EXPECT_EQ(Saved(), "heroid=2 ");
            AnswerWithoutNews();
        }
        const auto told = Hub->Messages.GetMessage();
        EXPECT_EQ(told.has_value(), isTold);
        if (told) Hub->Messages.MessageShownCorrectly(*told);
    }
}

// ---- quests -----------------------------------------------------------------------------------------------

TEST_F(PanelClanTest, QuestsShowTheirProgressAndWhetherThePlayerMayHelp) {
    const auto quest = [](int id, int life, int left) {
        return fmt::format(R"({{"ID":{0},"name":"Q{0}","life":{1},"lifet":50,"timet":9000,"time":{2}}})", id,
                           life, left);
    };
    Tell(fmt::format(R"(,"as":[{},{},{},{}])", quest(1, 20, 400), quest(2, 50, 300), quest(3, 20, 500),
                     quest(4, 0, 3661)));
    Campaign->TimePointsClan.PointsMax = 5;
    Campaign->TimePointsClan.SetPoints(5);
    Open();
    std::string rows;
    for (int i = 0; auto* item = Panel().ClanAreaList->GetListItem(i); ++i) {
        const auto& row = dynamic_cast<ListItemClanArea&>(*item);
        rows += row.Title->Text() + " " + row.ProgressLabel->Text() + "; ";
        // Each row is tapped, and the notice about a locked quest has to come exactly for those
        // that are active. A box that has opened is closed before the next tap.
        item->Click();
        Frames(3);
        EXPECT_EQ(Box().starts_with("Clan Quest: You have not yet unlocked"), row.ClanArea->IsActive());
        if (!Box().empty()) Agree();
    }
    EXPECT_EQ(rows, "Q4 0 / 50; Q2 <size=+30>Won!</size>; Q3 20 / 50; Q1 20 / 50; ");
    const auto& first = dynamic_cast<ListItemClanArea&>(*Panel().ClanAreaList->GetListItem(0));
    // 3661 seconds are 01:01:01. Some time has passed by now, so the minutes may already have
    // dropped to 00 and only the start is compared.
    EXPECT_TRUE(first.TimerLabel->Text().starts_with("01:0")) << first.TimerLabel->Text();
    EXPECT_EQ(Panel().LabelAttacks->Text(), "5/5");
    EXPECT_EQ(Panel().LabelAttacksTimer->Text(), "Full");

    // With a game under way and area 1 known, the tap on Q1, the last row, has to name the story
    // battle and no longer the lock.
    Campaign->UpdateFromJSON(engine::Json::Parse(R"({"gameID":12})"), false);
    Campaign->Areas.Set(1, std::make_shared<ServerArea>());
    Panel().ClanAreaList->GetListItem(3)->Click();
    Frames(3);
    EXPECT_THAT(Box(), testing::HasSubstr("You have an active Story battle"));
    Agree();
    Tell(R"(,"as":[])");
    EXPECT_TRUE(Panel().LabelRightSideMessage->Host().IsActive());
}

// ---- other people's words ---------------------------------------------------------------------------------

TEST_F(PanelClanTest, NamesWithTagsOrMarksDoNotChangeTheLinesAroundThem) {
    // A Thai consonant with thirty tone marks stacked on it, which must not add lines to the text
    // around it.
    std::string marks = "\u0E01";
    for (int i = 0; i < 30; ++i) marks += "\u0E49";
    Open();
    // Besides a plain name there are tags that would change size or colour, closing tags, a
    // sprite, a line break, right-to-left text and a name of 300 letters. The doubled backslashes
    // are for the JSON: "A\\nn" reaches the parser as an escape and becomes a real line break.
    for (const std::string& name : std::vector<std::string>{
             "Ann", "<size=+400>Ann", "<#00000000>", "</color></size>", "<sprite name=\\\"war\\\">", "A\\nn",
             "Bo\u202E\u05D0", "\u05D0\u05D1\u05D2", marks, std::string(300, 'w')}) {
        Tell(fmt::format(R"(,"name":"{0}","msg":"{0}","ms":{{"55":{{"un":"{0}","cr":"leader"}}}})", name));
        engine::Label& facts = *Panel().LabelClanProperties;
        facts.ForceLayout();
        EXPECT_EQ(facts.Laid().Lines.size(), 3U) << name;
        // The one sprite is the page's own. A second would mean that the tag in a name was carried
        // out instead of shown.
        EXPECT_EQ(std::ranges::count_if(facts.Laid().Characters, &engine::TextCharacter::IsSprite), 1)
            << name;
        EXPECT_FALSE(std::ranges::any_of(facts.Laid().Characters, &engine::TextCharacter::IsRightToLeft) &&
                     name == "Ann");
        Panel().LabelClanName->ForceLayout();
        // The title has to stay on a single line even for the name with a line break and for the
        // one of 300 letters.
        EXPECT_EQ(Panel().LabelClanName->Laid().Lines.size(), 1U) << name;
    }
}

}  // namespace
