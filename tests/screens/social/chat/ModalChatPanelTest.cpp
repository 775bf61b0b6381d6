/*
 * Checks the chat panel with its channels, pop-ups, unread counts and drafts, and the letters that
 * share the panel. Chat tests send frames through the socket and read the result from the widgets.
 * LettersTest feeds the inbox directly with Tell and ends waiting requests with AnswerWithoutNews,
 * so that the arrival of letters and the end of a request can be tested apart. Request counts are
 * totals since the start of a test, so a repeated request shows up as a higher number.
 */
#include "engine/ui/Image.h"
#include "foundation/text/Util.h"
#include "gui/buttons/GUIButton.h"
#include "gui/lists/AwaitedList.h"
#include "screens/social/chat/ChatListElement.h"
#include "screens/social/chat/ChatRoom.h"
#include "screens/social/chat/MessageListElement.h"
#include "screens/social/chat/ShownMessage.h"

namespace {

class ModalChatPanelTest : public ChatRoom {
  protected:
    static std::string Shown() {  // the lines on the screen, newest first
        std::string texts;
        for (int i = 0; const ListItem* item = Panel().MessageList->GetListItem(i); ++i)
            texts += item->BackingObject.As<ChatMsg>()->Text + " ";
        return texts;
    }
    // Counts the packages whose value "a" is the action, including those already answered.
    size_t Requests(std::string_view action) const {
        size_t count = 0;
        for (const auto& package : Connector->Sent) count += package->QueryValues().Get("a") == action;
        return count;
    }
};

TEST_F(ModalChatPanelTest, LeavingTheClanSwitchesToThePublicChannel) {
    EXPECT_FALSE(Panel().Host().IsActive()) << "a battle would wait for it";
    Panel().ClickChatButton();
    EXPECT_EQ(Info(), "Not connected to chat server.");
    EXPECT_FALSE(Panel().MessageInput->IsInteractable());
    OpenSocket();
    Frames();
    EXPECT_EQ(Panel().Channel, "C7");
    EXPECT_EQ(Info(), "Loading...");
    // An empty history is still an answer: it turns "Loading..." into the notice that there are no
    // messages.
    Server.SendText(R"({"t":"r","msgs":[]})");
    EXPECT_TRUE(Until([] { return Info() == "No messages in chat channel."; }));
    EXPECT_TRUE(Panel().GlowClan->IsActive());
    Hear("one");
    Hear("two");
    EXPECT_EQ(Info(), "");
    EXPECT_EQ(Shown(), "two one ");

    Panel().SelectChannel("clanOfficer");
    EXPECT_EQ(Panel().Channel, "CO7");
    // The line goes to C7 while CO7 is open, so it is counted on the clan's badge.
    Hear("three");
    EXPECT_EQ(Count(Panel().LabelClanMessageCount), "1");
    // IsOfficer stays true on purpose: leaving the clan alone must close the officers' channel as
    // well.
    Clan = 0;
    TellChannels("");
    Frames();
    EXPECT_EQ(Panel().Channel, "P");
    EXPECT_FALSE(Panel().ChatButtonClanOfficer->IsActive());
    // The request to join the public channel crosses a real socket, so the test has to wait for
    // it.
    EXPECT_TRUE(Until([&] { return Server.Texts().back() == R"({"t":"pj"})"; }));
    Panel().OnBack();
    EXPECT_FALSE(Panel().Host().IsActive());
}

TEST_F(ModalChatPanelTest, StaysOpenWhileTheServerOfTheChatIsDown) {
    Panel().Show();
    Panel().SelectChannel("clanOfficer");
    // No socket is open in this test. The first round raises the event with the clan unchanged,
    // the second after the player has left it; the panel must survive both with officers selected.
    for (const int clan : {7, 0}) {
        Clan = clan;
        Campaign->ClanUpdated.Raise();
        EXPECT_EQ(Info(), "Not connected to chat server.") << clan;
    }
}

TEST_F(ModalChatPanelTest, AnUnsentLineStaysInItsChannel) {
    OpenSocket();
    Panel().Show();
    const std::string secret = "Shall we throw him out?";
    // Channel and draft are compared together, because the right text in the wrong channel is the
    // mistake to catch.
    const auto written = [] { return Panel().Channel + ": " + Panel().MessageInput->Text(); };
    Panel().SelectChannel("clanOfficer");
    Panel().MessageInput->SetText(secret);
    Panel().SelectChannel("clan");
    EXPECT_EQ(written(), "C7: ");
    Panel().MessageInput->SetText("Hello");
    Panel().SelectChannel("clanOfficer");
    EXPECT_EQ(written(), "CO7: " + secret);
    Panel().MessageInput->Focus();
    IsOfficer = false;
    // The list no longer has CO7, so the panel falls back to C7 and brings back the draft written
    // there.
    TellChannels(R"("C7")");
    EXPECT_EQ(written(), "C7: Hello");
    EXPECT_FALSE(Panel().MessageInput->IsFocused()) << "the clan would read the rest of his line";
    Panel().SelectChannel("clanOfficer");
    EXPECT_EQ(written(), "C7: Hello") << "a tap on a button that is about to go";
    IsOfficer = true;
    TellChannels(R"("C7","CO7")");
    Panel().SelectChannel("clanOfficer");
    EXPECT_EQ(written(), "CO7: ") << "it has gone with his rank";
}

TEST_F(ModalChatPanelTest, AReopenedChatLoadsItsNewestLines) {
    Clan = 0;
    OpenSocket(R"("P")");
    Panel().Show();
    // This line must not turn up again below: the reopened panel shows what the answer to its new
    // join contains, and "old" is not in it.
    Hear("old", "P");
    Panel().Hide();
    TellChannels("");  // the player has left the public channel
    Panel().Show();
    Frames();
    HearFrame(R"({"t":"pj","msgs":[)" + Says(8, "new", "P") + "," + Says(9, "newer", "P") + "]}", "P",
              "newer");
    EXPECT_EQ(Shown(), "newer new ");

    // A player who is no longer ignored may have said something meanwhile.
    for (int i = 0; i < 2; ++i) {
        // The first round ignores user 8 and the second one stops ignoring him. Only after that
        // can lines be missing, so the panel asks for the history of P again.
        Inbox().ToggleIgnoreUser(8);
        Answer(R"({"umsg":{"action":"ignore"}})");
        Frames();
    }
    EXPECT_TRUE(Until([&] { return Server.Texts().back() == R"({"t":"r","c":["P"]})"; }));
}

TEST_F(ModalChatPanelTest, TellsWhatIsNewWhileItIsClosed) {
    OpenSocket();
    // A history frame counts as unread but opens no pop-up, since its lines were not said just
    // now.
    HearFrame(R"({"t":"r","msgs":[)" + Says(8, "history", "CO7") + "]}", "CO7", "history");
    EXPECT_EQ(PopUps(), 0u);
    EXPECT_EQ(Count(Panel().LabelClanOfficerMessageCount), "1");
    EXPECT_TRUE(Panel().ChatButtonIconDots->IsActive());
    // Muting "C" silences the clan's channel only: the line in CO7 still pops up.
    Panel().ClickMuteButton("C");
    Hear("muted");
    EXPECT_EQ(PopUps(), 0u);
    Hear("hello", "CO7");
    ASSERT_EQ(PopUps(), 1u);
    Panel().ClickMuteButton("C");
    // A flood of 100 lines must not fill the screen: five pop-ups at most are open. The line
    // "last" comes after them on the same socket, so the flood has been received once it is there.
    for (int i = 0; i < 100; ++i) Server.SendText(Says(8, std::to_string(i)));
    Hear("last");
    EXPECT_LE(PopUps(), 5u);
    EXPECT_GE(PopUps(), 4u) << "the first may have gone";
    // Ten frames of one second each are enough for the pop-ups to go by themselves.
    Frames(10, 1);
    EXPECT_EQ(PopUps(), 0u);
    // Opening the panel shows the clan's lines and so marks them as read. The next line therefore
    // counts as 1 and is not added to the flood.
    Panel().Show();
    Panel().Hide();
    Hear("next");
    EXPECT_EQ(Count(Panel().LabelClanMessageCount), "1");
    EXPECT_TRUE(Panel().ChatButtonIconDots->IsActive());
}

TEST_F(ModalChatPanelTest, ALineIsNewUntilItHasBeenShown) {
    OpenSocket();
    Panel().Show();
    // The panel is left on its letters, so opening it again shows letters and not the line that
    // came meanwhile.
    Panel().ClickMessageButton();
    Panel().Hide();
    Hear("hello");
    Panel().Show();
    Panel().Hide();
    EXPECT_TRUE(Panel().ChatButtonIconDots->IsActive()) << "he has seen letters";
    Panel().Show();
    EXPECT_EQ(Count(Panel().LabelClanMessageCount), "1");
    // Only selecting the channel puts the line on the screen, and that clears the count.
    Panel().SelectChannel("clan");
    EXPECT_EQ(Count(Panel().LabelClanMessageCount), "");
    // Back to the letters before closing, which shows that the line stays read whatever the panel
    // shows last.
    Panel().ClickMessageButton();
    Panel().Hide();
    EXPECT_FALSE(Panel().ChatButtonIconDots->IsActive());
}

TEST_F(ModalChatPanelTest, ThePublicChannelIsJoinedAgainAfterAReconnect) {
    OpenSocket();
    Panel().Show();
    Panel().SelectChannel("P");
    const auto joins = [this] { return std::ranges::count(Server.Texts(), R"({"t":"pj"})"); };
    HearFrame(R"({"t":"pj","msgs":[)" + Says(8, "hello", "P") + "]}", "P", "hello");
    Panel().ClickMessageButton();
    // 150 seconds pass with letters on the screen. The public channel must not be given up in that
    // time, since the panel is still open.
    Frames(15, 10);
    EXPECT_TRUE(Chat().HasChannel("P")) << "the panel is open, though it shows letters";
    Panel().SelectChannel("P");
    Server.BreakConnections();
    // The end of the old connection has to be seen first, or the next wait could be satisfied by
    // it before the new one exists.
    ASSERT_TRUE(Until([] { return !Chat().IsConnected(); }));
    ASSERT_TRUE(Until([] { return Chat().IsConnected(); }));
    // The server's list after the reconnect lacks P. The panel keeps the channel and its lines all
    // the same and joins again, the second join of the test.
    TellChannels(R"("C7","CO7")");
    EXPECT_EQ(Panel().Channel, "P");
    EXPECT_EQ(Shown(), "hello ");
    EXPECT_TRUE(Until([&] { return joins() == 2; }));
}

TEST_F(ModalChatPanelTest, ALineIsSentOnceAndKeptUntilItIsAccepted) {
    OpenSocket();
    Panel().Show();
    // Sends twice in a row, as a double tap would. The result is the total so far, so it may grow
    // by one at most: the second call must do nothing while the first is unanswered.
    const auto say = [&] {
        Panel().SendMessage();
        Panel().SendMessage();
        return Requests("chat");
    };
    EXPECT_EQ(say(), 0u) << "nothing to say";
    Panel().MessageInput->SetText("Hello");
    EXPECT_EQ(say(), 1u);
    EXPECT_TRUE(Connector->Sent.back()->HasNumber());
    EXPECT_TRUE(Panel().ButtonSendWorking->IsActive());
    // After a refusal the text stays and can be sent again, which makes the total 2.
    Answer(R"({"error":"CHAT"})");
    Frames();
    EXPECT_EQ(Panel().MessageInput->Text(), "Hello");
    EXPECT_TRUE(Panel().ButtonSend->IsInteractable());
    EXPECT_EQ(say(), 2u);
    // The answer carries the accepted line itself. It empties the input and puts the line on the
    // list without any frame from the socket.
    Answer(R"({"msg":)" + Says(55, "Hello") + "}");
    Frames();
    EXPECT_EQ(Panel().MessageInput->Text(), "");
    EXPECT_FALSE(Panel().ButtonSendWorking->IsActive());
    EXPECT_EQ(Shown(), "Hello ");

    Panel().MessageInput->SetText("Gone?");
    Server.BreakConnections();
    ASSERT_TRUE(Until([&] { return !Chat().IsConnected(); }));
    // Still 2: nothing is sent without a connection, but the player may go on typing.
    EXPECT_EQ(say(), 2u);
    EXPECT_TRUE(Panel().MessageInput->IsInteractable());
}

TEST_F(ModalChatPanelTest, LinesHaveTheSizeThatThePlayerHasChosen) {
    OpenSocket();
    for (const auto& [option, height, text, time] :
         {std::tuple(ChatSizeOption::Normal, 150, 36, 29), {ChatSizeOption::Large, 200, 44, 35}}) {
        GameOptions::Instance->ChatSize = option;
        Panel().RefreshOptions();
        Panel().Show();
        // The height makes the text differ in each round, since Hear waits for a newest line that
        // it can tell from the one before.
        Hear("hello" + std::to_string(height));
        Frames(5);
        auto* line = dynamic_cast<ChatListElement*>(Panel().MessageList->GetListItem(0));
        ASSERT_TRUE(line);
        EXPECT_EQ(line->Host().Rect()->Size().y, static_cast<float>(height));
        EXPECT_EQ(line->LabelText2->SizeMax(), static_cast<float>(text));
        EXPECT_EQ(line->LabelTime->FontSize(), static_cast<float>(time));
        Panel().Hide();
    }
    Panel().Show();
    Hear("again");
    Frames(5);
    // Goes from Large back to Normal with the panel open, so a line that is already laid out has
    // to shrink from 200 to 150.
    GameOptions::Instance->ChatSize = ChatSizeOption::Normal;
    Panel().RefreshOptions();
    Frames(2);
    const auto* line = dynamic_cast<ChatListElement*>(Panel().MessageList->GetListItem(0));
    EXPECT_EQ(line->Host().Rect()->Size().y, 150) << "also while it is open";
    EXPECT_EQ(line->LabelText2->SizeMax(), 36);
}

TEST_F(ModalChatPanelTest, OnlyTodaysLinesShowNoDate) {
    constexpr int Noon = 12 * 60 * 60;
    // The clock stands at midnight UTC. With a zone of +1 hour it moves on by 43200 - 3600 = 39600
    // seconds, to 11:00 UTC, which is noon there. Noon keeps the local day the same in either
    // direction.
    engine::Clock::Miss(Noon - engine::Clock::ZoneOffsetSeconds());  // to noon in the time zone of the test
    const engine::Clock::Ticks day = 24 * 60 * 60 * engine::Clock::TicksPerSecond;
    // Integer division drops the part of the day that has passed and leaves local midnight.
    const engine::Clock::Ticks today = engine::Clock::LocalNow() / day * day;  // the first of January
    EXPECT_EQ(MessageTime(today), "00:00");
    // One tick before midnight is already yesterday. It also lies in the year before, yet no year
    // is shown; the line of 366 days ago gets one.
    EXPECT_EQ(MessageTime(today - 1), "31/12 23:59");
    EXPECT_EQ(MessageTime(today - 31 * day), "01/12 00:00") << "the same day of another month";
    EXPECT_EQ(MessageTime(today - 366 * day), "31/12/2024 00:00");
}

TEST_F(ModalChatPanelTest, RightToLeftLinesBeginOnTheRight) {
    OpenSocket();
    Panel().Show();
    // Gives the place of the first character as a share of the label's width: 0 is the left edge
    // and 1 the right edge. ForceLayout comes first, so that the caret is measured for the new
    // text.
    const auto startOf = [this](const char* text) {
        Hear(text);
        engine::Label& words =
            *dynamic_cast<ChatListElement&>(*Panel().MessageList->GetListItem(0)).LabelText2;
        words.ForceLayout();
        return words.Laid().CaretAt(0).Min.x / words.Host().Rect()->Size().x;
    };
    // Both lines mix the two scripts, and the first letter decides the direction: the one that
    // begins with Latin letters starts on the left, the other on the right.
    EXPECT_NEAR(startOf("hello שלום"), 0, 0.01);
    EXPECT_NEAR(startOf("שלום, hello"), 1, 0.01);
}

// ---- letters ----------------------------------------------------------------------------------------------

class LettersTest : public ModalChatPanelTest {
  protected:
    void SetUp() override {
        ModalChatPanelTest::SetUp();
        OpenSocket();
    }
    // A letter from 55 is one that the player wrote himself and goes to 1001; any other goes to
    // him. It is unread unless read is 1.
    static std::string Letter(int id, int from, int read = 0) {
        return fmt::format(R"({{"ID":{},"fID":{},"tID":{},"un":"Bo","txt":"t{}","d":{},"r":{}}})", id, from,
                           from == 55 ? 1001 : 55, id, Now, read);
    }
    static void Tell(const std::string& section) {
        Inbox().UpdateFromJSON(engine::Json::Parse(section));
        Frames(5);
    }
    static bool SaysNone() { return Panel().LabelMessageContainerInfo->Host().IsActiveInTree(); }
    static std::string PageInfo() {
        const engine::Label& info = *Panel().LabelMessagePageInfo;
        return info.Host().IsActiveInTree() ? info.Text() : "";
    }
    static std::vector<MessageListElement*> Letters() {
        return Panel().ListMessages->GetAllBelow<MessageListElement>();
    }
};

TEST_F(LettersTest, AreReadPageByPage) {
    // The two numbers of "c" are all letters and the unread ones. With none at all there is
    // nothing to request.
    Tell(R"({"c":[0,0]})");
    Panel().Show();
    Panel().ClickMessageButton();
    EXPECT_TRUE(SaysNone()) << "nobody has written";
    EXPECT_EQ(Requests("messages"), 0u);

    Tell(R"({"c":[7,1]})");
    EXPECT_EQ(Count(Panel().LabelMessageCount), "1");
    // Seven letters make two pages of five: "1-5" is full, and "6-10" holds the last two.
    EXPECT_EQ(PageInfo(), "1-5");
    ASSERT_EQ(Requests("messages"), 1u);
    Panel().ClickMessagesPageButton(1);
    EXPECT_EQ(Requests("messages"), 1u) << "a page is on its way";
    // Ends the request without any letters, which then come through Tell.
    AnswerWithoutNews();
    Frames();
    // Three kinds of sender: 1001 is another player, 55 the player himself, and 999 gets neither a
    // reply button nor a profile button.
    Tell(R"({"action":"get","c":[7,1],"m":[)" + Letter(7, 1001) + "," + Letter(6, 55, 1) + "," +
         Letter(5, 999, 1) + "," + Letter(4, 1001, 1) + "," + Letter(3, 1001, 1) + "]}");
    const auto letters = Letters();
    ASSERT_EQ(letters.size(), 5u);
    const auto look = [&](size_t n) {
        return std::tuple(letters[n]->LabelAdress->Text(), letters[n]->ButtonReply->IsActive(),
                          letters[n]->ButtonViewUser->IsActive());
    };
    EXPECT_EQ(look(0), std::tuple("FROM: " + Util::Foreign("Bo"), true, true));
    EXPECT_EQ(look(1), std::tuple("TO: " + Util::Foreign("Bo"), false, true));
    EXPECT_EQ(look(2), std::tuple(Util::Foreign("Bo"), false, false));
    ASSERT_NE(Sent("type", "read"), nullptr);
    // Letter 7 is the only unread one on the page, so it alone is reported as read.
    EXPECT_EQ(Sent("type", "read")->QueryValues().Get("mids"), "7");
    EXPECT_TRUE(Panel().ButtonMessagePageNext->Host().IsActive());
    Panel().ClickMessagesPageButton(1);
    EXPECT_EQ(Panel().LabelMessagePageInfo->Text(), "6-10");
    EXPECT_FALSE(Panel().ButtonMessagePageNext->Host().IsActive());
    AnswerWithoutNews();
    Tell(R"({"action":"get","c":[7,0],"m":[)" + Letter(2, 1001, 1) + "," + Letter(1, 1001, 1) + "]}");
    EXPECT_EQ(Letters().size(), 2U);
    // Two more letters move every page, so those on the screen no longer fit. The button leads
    // back to the first page, which stays empty until its letters come.
    Tell(R"({"c":[9,2]})");
    Panel().ClickMessageButton();
    EXPECT_EQ(Panel().LabelMessagePageInfo->Text(), "1-5");
    EXPECT_TRUE(Letters().empty()) << "those were of another page";
}

TEST_F(LettersTest, AnEmptyListIsReportedOnlyAfterAnAnswerOfTheServer) {
    Panel().Show();
    Panel().ClickMessageButton();
    EXPECT_FALSE(SaysNone());
    // An error says nothing about the number of letters, so the panel may not claim that there are
    // none. After six seconds it shows the words for waiting instead.
    Answer(R"({"error":"MESSAGE"})");
    Frames(60, 0.1);
    EXPECT_FALSE(SaysNone());
    EXPECT_TRUE(Panel().AwaitedLetters->Words->IsActiveInTree());
    AnswerWithoutNews();
    Frames(5);
    EXPECT_TRUE(SaysNone()) << "a server may leave out an empty list";
    EXPECT_FALSE(Panel().AwaitedLetters->Words->IsActiveInTree());
}

TEST_F(LettersTest, IfAPageIsGoneThePreviousOneIsShown) {
    // A step of 0 stays on the page and just answers the request that is already waiting.
    const auto turn = [this](int step, const std::string& letters) {
        Panel().ClickMessagesPageButton(step);
        AnswerWithoutNews();
        Tell(R"({"action":"get","m":[)" + letters + "]}");
    };
    const auto newest = Letter(6, 1001, 1) + "," + Letter(5, 1001, 1) + "," + Letter(4, 1001, 1) + "," +
                        Letter(3, 1001, 1) + "," + Letter(2, 1001, 1);
    Tell(R"({"c":[6,0]})");
    Panel().Show();
    Panel().ClickMessageButton();
    turn(0, newest);
    turn(1, Letter(1, 1001, 1));
    EXPECT_EQ(PageInfo(), "6-10");
    // With five letters left, page "6-10" has none. The panel steps back and fills the first page
    // from letters it still has.
    Tell(R"({"c":[5,0]})");
    EXPECT_EQ(PageInfo(), "1-5");
    EXPECT_EQ(Letters().size(), 5U);

    // The player answers an old letter after the client has forgotten the others.
    Tell(R"({"c":[6,0]})");
    turn(1, Letter(1, 1001, 1));
    // The inbox now knows no letter, and the answer below brings only number 7. The panel shows
    // that one on its own and requests the page once, rather than going blank.
    Inbox().Messages.clear();
    const size_t before = Requests("messages");
    Tell(R"({"action":"send","c":[7,0],"m":[)" + Letter(7, 55) + "]}");
    EXPECT_EQ(Info(), "");
    EXPECT_EQ(Letters().size(), 1U) << "he reads on meanwhile";
    EXPECT_EQ(Requests("messages"), before + 1);
}

TEST_F(LettersTest, AreRequestedAgainIfTheyDoNotCome) {
    const auto saysSo = [] { return Panel().AwaitedLetters->Words->IsActiveInTree(); };
    Panel().Show();
    Tell(R"({"c":[1,0]})");
    Panel().ClickMessageButton();
    // The count says 1 but the answer brought no letter, so this is not an empty list. Within six
    // seconds the panel asks a second time and shows that it is waiting.
    AnswerWithoutNews();
    Frames(60, 0.1);
    EXPECT_EQ(Requests("messages"), 2u);
    EXPECT_TRUE(saysSo());
    AnswerWithoutNews();
    Tell(R"({"action":"get","c":[1,0],"m":[)" + Letter(1, 1001, 1) + "]}");
    EXPECT_FALSE(saysSo());
    // Once the letter is there, the same six seconds bring no third request.
    Frames(60, 0.1);
    EXPECT_EQ(Requests("messages"), 2u);
}

TEST_F(LettersTest, NewOnesAreRequestedOnceForTheFirstPage) {
    Panel().Show();
    Tell(R"({"c":[1,0]})");
    Panel().ClickMessageButton();
    AnswerWithoutNews();
    Tell(R"({"action":"get","c":[1,0],"m":[)" + Letter(1, 1001, 1) + "]}");
    ASSERT_EQ(Requests("messages"), 1u);
    // The total rises from 1 to 2, so the first page is out of date and is requested again. The
    // older letter stays readable meanwhile, without the words for waiting.
    Tell(R"({"c":[2,1]})");
    EXPECT_EQ(Requests("messages"), 2u);
    Frames(60, 0.1);
    EXPECT_FALSE(Panel().AwaitedLetters->Words->IsActive()) << "he reads the older one";
    AnswerWithoutNews();
    // The same numbers again must not start another request, though the new letter has still not
    // come.
    Tell(R"({"c":[2,1]})");
    EXPECT_EQ(Requests("messages"), 2u) << "nobody has written since";
}

TEST_F(LettersTest, NewsOfLettersDoNotChangeTheOpenChat) {
    Panel().Show();
    Hear("hello");
    // An unread letter comes while chat lines are open. It is not on the screen, so it must not be
    // reported as read.
    Tell(R"({"action":"send","c":[1,1],"m":[)" + Letter(1, 1001) + "]}");
    // Even an empty list of letters leaves the chat lines alone and does not put its notice over
    // them.
    Tell(R"({"c":[0,0],"m":[]})");
    EXPECT_EQ(Info(), "");
    EXPECT_EQ(Shown(), "hello ");
    EXPECT_TRUE(Letters().empty());
    EXPECT_EQ(Sent("type", "read"), nullptr);
}

}  // namespace
