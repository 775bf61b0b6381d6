/*
 * Runs the chat clients and the inbox of private messages against a local socket server and
 * scripted replies to packages. Frames pushed through the server reach the client on a later turn,
 * so tests wait with Until for a visible result, and often send a last harmless line whose arrival
 * proves that the frames before it were handled. Frames moves the game's clock, which drives
 * timeouts and new connections. What the client sent is read back as exact text from the server,
 * or as packages from the connector. User 55 is the player himself.
 */
#include "net/chat/ChatNetwork.h"
#include "net/chat/ChatNetwork2.h"
#include "net/chat/ChatPlayer.h"
#include "net/messages/MessageNetwork.h"
#include "support/ExpectedLog.h"
#include "support/ScriptedServer.h"
#include "support/TestServer.h"
#include "support/Until.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

// Appends the name of each clan section it gets, so that News shows how often the chat passed one
// on as well as what it held. A section without a name would leave a "?".
struct Clansman : ChatPlayer {
    int32_t ClanID() const override { return Clan; }
    void UpdateClan(const engine::Json& section) override { News += section["name"].TextOr("?"); }
    int32_t Clan = 7;
    std::string News{};
};

// Says(8, 30, "hi") gives {"id":8,"un":"U8","c":"C7","tx":"hi","tm":30}. The text goes in
// unescaped, so it must hold no quotes or backslashes.
std::string Says(int user, int time, const std::string& text, const char* channel = "C7") {
    return fmt::format(R"({{"id":{},"un":"U{}","c":"{}","tx":"{}","tm":{}}})", user, user, channel, text,
                       time);
}

// Each test starts with an open session, a connected chat that has been told of channel C7 alone,
// and an empty inbox.
class ChatTest : public ScriptedServer {
  protected:
    void SetUp() override {
        ScriptedServer::SetUp();
        Connect();
        ChatPlayer::Use(&Player);
        engine::Object& object = engine::Object::Create("Chat");
        Chat = &object.Add<ChatNetwork2>();
        Inbox = &engine::Object::Create("Inbox").Add<MessageNetwork>();
        Network->SessionSend(VanePackage::Make("play", OrderKind::Once));
        // The session starts at server time 1000. Tests choose the times of their lines on either
        // side of it, such as 900 for an old one and 1003 for one from a clock that is ahead.
        Answer(R"({"t":1000})");
        Frames();
        Tell(Server.Socket("/chat"));
        ASSERT_TRUE(Until([&] { return Chat->IsConnected(); }));
        Server.SendText(R"({"t":"info","chs":["C7"],"chl":{}})");
        ASSERT_TRUE(Until([&] { return Chat->HasChannel("C7"); }));
    }
    void TearDown() override {
        // The player is a member of this fixture, so the chat must let go of him before he is
        // destroyed.
        ChatPlayer::Use(nullptr);
        ScriptedServer::TearDown();
    }
    void Tell(const std::string& address) {
        Chat->UpdateChatServer(engine::Json::Parse(R"({"chatServerSSL":")" + address + "\"}"));
    }
    // Joins the texts in the order of the list, newest first, with a space after each. An unknown
    // channel and an empty one both give "", so tests that must tell them apart ask GetMessages.
    std::string Kept(const char* channel = "C7") const {
        std::string texts;
        if (const auto* messages = Chat->GetMessages(channel))
            for (const auto& message : *messages) texts += message->Text + " ";
        return texts;
    }
    // Frames are compared as whole texts, so the order of the keys in the JSON counts too.
    auto CountSent(const std::string& frame) const { return std::ranges::count(Server.Texts(), frame); }
    bool HasSent(const std::string& frame) const { return CountSent(frame) > 0; }
    void LoseSocket() {
        Server.BreakConnections();
        // The loss must be seen first, or the wait for a connection below would be content with
        // the old one. A failed assertion here leaves only this helper, and the test goes on.
        ASSERT_TRUE(Until([&] { return !Chat->IsConnected(); }));
        Frames(15);
        ASSERT_TRUE(Until([&] { return Chat->IsConnected(); }));
    }

    TestServer Server{};
    Clansman Player{};
    ChatNetwork2* Chat = nullptr;
    MessageNetwork* Inbox = nullptr;
};

TEST_F(ChatTest, HistoryAndLiveMessagesBecomeOneListWithoutDoubles) {
    EXPECT_TRUE(Until([&] { return HasSent(R"({"t":"r","c":["C7"]})"); }));
    Server.SendText(Says(8, 30, "three"));
    ASSERT_TRUE(Until([&] { return Kept() == "three "; }));
    // The history repeats the live line and is out of order. The list must keep "three" once and
    // sort by time: 30, 20, 10.
    Server.SendText(fmt::format(R"({{"t":"r","msgs":[{},{},{}]}})", Says(8, 30, "three"), Says(9, 10, "one"),
                                Says(55, 20, "two")));
    ASSERT_TRUE(Until([&] { return Kept() == "three two one "; }));
    EXPECT_EQ(Chat->CountNewMessages("C7"), 3);
    EXPECT_TRUE(Chat->HasNewNonGlobalMessages("P"));
    Chat->MarkAsViewed("C7");
    EXPECT_FALSE(Chat->HasNewMessages("C7"));

    // The division gives 0 for all 60 lines, so they share the time 100 and only their order of
    // arrival can put 59 first.
    for (int i = 0; i < 60; ++i) Server.SendText(Says(8, 100 + i / 100, std::to_string(i)));
    ASSERT_TRUE(Until([&] { return Kept().starts_with("59 "); }));
    EXPECT_EQ(Chat->GetMessages("C7")->size(), 50u);
    Server.SendText(R"({"t":"info","chs":[],"chl":{}})");
    EXPECT_TRUE(Until([&] { return !Chat->GetMessages("C7"); }));
}

TEST_F(ChatTest, AReadMessageCountsAsReadEvenIfTheServersClockIsAhead) {
    // The line is 3 s later than the session's time, so a mark set merely to the client's own time
    // would leave it unread.
    Server.SendText(Says(8, 1003, "hello"));
    ASSERT_TRUE(Until([&] { return Kept() == "hello "; }));
    EXPECT_TRUE(Chat->HasNewMessages("C7"));
    Chat->MarkAsViewed("C7");
    EXPECT_FALSE(Chat->HasNewMessages("C7"));
}

TEST_F(ChatTest, OnlyChannelsWithNewerMessagesAreAskedForAgain) {
    const std::string wanted = R"({"t":"r","c":["C7"]})", nothingWanted = R"({"t":"r"})";
    // The six frames are answered in turn by a request for C7, nothing for the live line, nothing
    // for 30 since that line is here, a request for the new CO7, one for C7 because 31 is newer
    // than 30, and an empty request for a list that brings no gap.
    Server.SendText(R"({"t":"info","chl":{"C7":20}})");  // C7 has got a message that the client lacks
    Server.SendText(Says(8, 30, "hello"));
    Server.SendText(R"({"t":"info","chl":{"C7":30,"P":99}})");
    Server.SendText(R"({"t":"info","chs":["CO7","C7"]})");
    Server.SendText(R"({"t":"info","chl":{"C7":31}})");
    Server.SendText(R"({"t":"info","chs":["CO7","C7"]})");
    ASSERT_TRUE(Until([&] { return HasSent(nothingWanted); }));
    const std::vector<std::string> expected{wanted, wanted, R"({"t":"r","c":["CO7"]})", wanted,
                                            nothingWanted};
    // The whole log is compared, so a request too many fails as well as one too few. The first
    // entry stems from the list sent in SetUp.
    EXPECT_EQ(Server.Texts(), expected);
    EXPECT_EQ(Chat->GetClanChannel(), "CO7");
    EXPECT_EQ(Chat->GetPreferredChannel(), "C7");
}

TEST_F(ChatTest, ThePublicChannelIsLeftAfterTwoMinutesWithoutALook) {
    Chat->JoinPublicChannel();
    ASSERT_TRUE(Until([&] { return HasSent(R"({"t":"pj"})"); }));
    Server.SendText(R"({"t":"pj"})");
    ASSERT_TRUE(Until([&] { return Chat->HasChannel("P"); }));
    Frames(1, 100);
    // 200 s pass after joining, but the look in the middle starts the two minutes afresh. The last
    // step brings the time since then to 121 s.
    Chat->ResetPublicChannelTimeout();
    Frames(1, 100);
    Chat->RequestChannelListUpdate();
    Frames(1, 21);
    ASSERT_TRUE(Until([&] { return HasSent(R"({"t":"pl"})"); }));
    EXPECT_EQ(Server.Texts().back(), R"({"t":"pl"})");
    EXPECT_TRUE(HasSent(R"({"t":"rcs"})"));
}

TEST_F(ChatTest, ThePublicChannelIsJoinedAgainAfterItWasLeftAndOnANewSocket) {
    const auto joins = [&](int times) {
        // Five calls in a row must lead to a single request. The count runs over the whole test,
        // hence 1, 2 and 3 below.
        for (int i = 0; i < 5; ++i) Chat->JoinPublicChannel();
        return Until([&] { return CountSent(R"({"t":"pj"})") == times; });
    };
    EXPECT_TRUE(joins(1));
    Server.SendText(R"({"t":"pj","msgs":[)" + Says(8, 30, "hello", "P") + "]}");
    ASSERT_TRUE(Until([&] { return Kept("P") == "hello "; }));
    Chat->LeavePublicChannel();
    Server.SendText(R"({"t":"info","chs":["C7"],"chl":{}})");
    // Frames arrive in order, so once this line is shown the list without P has been handled too.
    Server.SendText(Says(9, 30, "heard"));
    ASSERT_TRUE(Until([&] { return Kept() == "heard "; }));
    EXPECT_EQ(Kept("P"), "hello ") << "he may come back";
    EXPECT_TRUE(joins(2));
    // This answer holds no lines, unlike the first, so the client has to ask for them itself.
    Server.SendText(R"({"t":"pj"})");
    EXPECT_TRUE(Until([&] { return HasSent(R"({"t":"r","c":["P"]})"); })) << "it has told no lines";
    LoseSocket();
    // The new socket knows nothing of the earlier joining, so the request has to go out again.
    EXPECT_TRUE(joins(3));
}

TEST_F(ChatTest, LinesSaidWhileTheSocketWasGoneAreAskedFor) {
    const std::string lines = R"({"t":"r","c":["C7"]})";
    // The newest line held is from 30. A list without times says nothing about gaps, so the client
    // asks; 30 shows that nothing is missing; 31 shows that something is.
    for (const auto& [list, asks] : {std::pair(R"({"t":"info","chs":["C7"]})", 1),
                                     {R"({"t":"info","chs":["C7"],"chl":{"C7":30}})", 0},
                                     {R"({"t":"info","chs":["C7"],"chl":{"C7":31}})", 1}}) {
        Server.SendText(Says(8, 30, "hello"));
        ASSERT_TRUE(Until([&] { return Kept() == "hello "; }));
        LoseSocket();
        // Counted after the new connection and before the list, so that the difference is due to
        // the list alone.
        const auto before = CountSent(lines);
        Server.SendText(list);
        // CO7 comes and goes as a signal: once it has gone, the list under test has been handled,
        // and the next round starts with C7 alone again.
        Server.SendText(R"({"t":"info","chs":["C7","CO7"]})");
        ASSERT_TRUE(Until([&] { return Chat->HasChannel("CO7"); }));
        Server.SendText(R"({"t":"info","chs":["C7"]})");
        ASSERT_TRUE(Until([&] { return !Chat->HasChannel("CO7"); }));
        EXPECT_EQ(CountSent(lines), before + asks) << list;
    }
}

TEST_F(ChatTest, AServerThatRepeatsItselfIsNotAskedWithoutEnd) {
    // The lines of user 8 are dropped, so the client never holds the line from 30 that the server
    // keeps announcing. Asking whenever a line seems to be missing would then go on forever.
    Inbox->ToggleIgnoreUser(8);
    // The request that follows SetUp must have arrived, or it would be counted among the later
    // ones.
    ASSERT_TRUE(Until([&] { return HasSent(R"({"t":"r","c":["C7"]})"); }));
    const size_t before = Server.Texts().size();
    for (int i = 0; i < 9; ++i) {
        Server.SendText(R"({"t":"info","chs":["C7"],"chl":{"C7":30}})");
        Server.SendText(R"({"t":"r","msgs":[)" + Says(8, 30, "of somebody whom he ignores") + "]}");
    }
    Server.SendText(Says(9, 31, "heard"));
    ASSERT_TRUE(Until([&] { return Kept() == "heard "; }));
    Frames(10);
    // Nine rounds may cause two further frames at most.
    EXPECT_LE(Server.Texts().size(), before + 2);
}

TEST_F(ChatTest, AnEmptyChannelAwaitsNothingAfterTheAnswerOrEightSeconds) {
    EXPECT_TRUE(Chat->AwaitsMessages("C7"));
    // An answer without lines is still an answer and ends the waiting.
    Server.SendText(R"({"t":"r","msgs":[]})");
    EXPECT_TRUE(Until([&] { return !Chat->AwaitsMessages("C7"); }));
    Server.SendText(R"({"t":"info","chs":["C7","CO7"]})");
    ASSERT_TRUE(Until([&] { return Chat->AwaitsMessages("CO7"); }));
    // Ten steps of 1 s pass the limit of eight seconds without any answer for CO7.
    Frames(10, 1);
    EXPECT_FALSE(Chat->AwaitsMessages("CO7")) << "some servers say nothing of an empty channel";
}

TEST_F(ChatTest, ReadMessagesStayReadAfterARestart) {
    const std::string news =
        fmt::format(R"({{"t":"r","msgs":[{},{}]}})", Says(8, 900, "old"), Says(8, 900, "old", "P"));
    // The channel is still empty here, so the mark has to hold a time rather than a message. It
    // must cover the line from 900 that arrives after the restart.
    Chat->MarkAsViewed("C7");
    engine::Destroy(Chat->Host());
    // Lets the destruction take effect before a second chat is created, which can know of the
    // earlier look only from what was stored.
    Frames();
    Chat = &engine::Object::Create("Chat").Add<ChatNetwork2>();
    Frames();
    Tell(Server.Socket("/chat"));
    ASSERT_TRUE(Until([&] { return Chat->IsConnected(); }));
    Chat->MarkAsViewed("P");  // before the server has listed any channel
    Server.SendText(R"({"t":"info","chs":["C7","P","CO7"]})");
    Server.SendText(news);
    // CO7 was not looked at, so its line stays unread. Being sent last, it also shows that the
    // history has been handled.
    Server.SendText(Says(8, 900, "unread", "CO7"));
    ASSERT_TRUE(Until([&] { return Kept("CO7") == "unread "; }));
    for (const auto& [channel, unread] : {std::pair("C7", 0), {"P", 0}, {"CO7", 1}})
        EXPECT_EQ(Chat->CountNewMessages(channel), unread) << channel;
}

TEST_F(ChatTest, OtherNewsComeOverTheSameSocket) {
    Server.SendText("no json");
    Server.SendText(R"({"t":"data","dt":"clan","data":{"name":"Owls"}})");
    // The letter goes to 55 and has r 0, so it must raise the unread count.
    Server.SendText(
        R"({"t":"data","dt":"umsg","data":[{"ID":3,"fID":1001,"tID":55,"un":"Bo","txt":"Hi","d":5,"r":0}]})");
    ASSERT_TRUE(Until([&] { return Inbox->MessagesUnread == 1; }));
    EXPECT_EQ(Player.News, "Owls");
    EXPECT_TRUE(Inbox->GetMessages(0).at(0)->CanReply);

    // Ignoring a player in the inbox must silence him in the chat as well.
    Inbox->ToggleIgnoreUser(8);
    Server.SendText(Says(8, 30, "ignored"));
    Server.SendText(Says(9, 31, "heard"));
    EXPECT_TRUE(Until([&] { return Kept() == "heard "; }));
}

TEST_F(ChatTest, AFrameThatIsNoChatMessageHarmsNothing) {
    Server.SendText(Says(8, 30, "hello"));
    // Each frame is broken in another way: no JSON, the wrong type at the top, a line without a
    // channel, lists that are numbers, and news without data. The lines before and after them must
    // both survive.
    for (const char* frame :
         {"", "no json", "7", "null", "{}", "[]", "[1,null,\"x\",{}]", R"({"ok":1})", R"({"t":7})",
          R"({"id":8,"un":"U8","tx":"to nobody","tm":40})", R"({"t":"r","msgs":7})",
          R"({"t":"info","chs":7})", R"({"t":"info","chl":[1]})", R"({"t":"data"})",
          R"({"t":"data","dt":"clan"})", R"({"t":"data","dt":"clan","data":7})",
          R"({"t":"data","dt":"quest"})", R"({"t":"data","dt":"umsg","data":{"ID":3}})",
          R"({"t":"data","dt":"command","data":"chatServer"})"})
        Server.SendText(frame);
    Server.SendText(std::string(2000000, 'x'));
    // Unlike the frame before it, this one is valid JSON, so its size reaches the code that looks
    // at the type.
    Server.SendText("{\"t\":\"" + std::string(2000000, 'x') + "\"}");
    Server.SendText(Says(8, 50, "bye"));
    ASSERT_TRUE(Until([&] { return Kept() == "bye hello "; })) << Kept();
    EXPECT_TRUE(Chat->IsConnected());
    // A call with broken clan data would have left at least a "?" here.
    EXPECT_EQ(Player.News, "");
    EXPECT_EQ(Inbox->MessagesCount, 0);
    Chat->MarkAsViewed("C7");
    EXPECT_FALSE(Chat->HasNewNonGlobalMessages(""));
    // A huge frame may be reported, but not copied into the log at full length.
    for (const engine::LogLine& line : ExpectedLog::Lines()) EXPECT_LT(line.Text.size(), 10000u);
}

TEST_F(ChatTest, ALostSocketIsOpenedAgainAndADestroyedChatIsSilent) {
    Server.BreakConnections();
    ASSERT_TRUE(Until([&] { return !Chat->IsConnected(); }));
    Frames(15);
    ASSERT_TRUE(Until([&] { return Chat->IsConnected(); }));
    engine::Destroy(Chat->Host());
    Frames();
    // The socket has to close with its object, or the server would go on talking to a chat that no
    // longer exists.
    EXPECT_TRUE(Until([&] { return Server.OpenConnections() == 0; }));
}

TEST_F(ChatTest, AMessageIsShownAsSoonAsTheServerHasTakenIt) {
    int sent = 0, failed = 0;
    const auto done = [&](bool ok) { ++(ok ? sent : failed); };
    Chat->SendChatMessage("C7", "Hello", done);
    // The first message has no answer yet, so this one is refused through the callback and makes
    // the first of the four failures.
    Chat->SendChatMessage("C7", "too soon", done);
    Answer(R"({"msg":)" + Says(55, 40, "Hello") + "}");
    Frames();
    EXPECT_EQ(Kept(), "Hello ");
    Chat->SendChatMessage("C7", "Rude", done);
    Answer(R"({"error":"CHAT"})");
    Frames();
    EXPECT_EQ(sent, 1);
    EXPECT_EQ(failed, 2);
    Chat->SendChatMessage("C7", "Nobody answers", done);
    // An abandoned package must report its failure at once: no frame passes before the count is
    // checked.
    VaneConnector::Abandon(*Connector->Sent.back());
    EXPECT_EQ(failed, 3);
    Server.BreakConnections();
    ASSERT_TRUE(Until([&] { return !Chat->IsConnected(); }));
    Chat->SendChatMessage("C7", "No socket", done);
    EXPECT_EQ(failed, 4);
    EXPECT_EQ(sent, 1);
}

TEST_F(ChatTest, IdleTalkIsDroppedBeforeOtherMessages) {
    Server.SendText(Says(8, 30, "question"));
    for (int i = 0; i < 60; ++i) {
        std::string idle = Says(9, 100 + i, std::to_string(i));
        // Puts the mark just before the closing brace of the finished line.
        Server.SendText(idle.insert(idle.size() - 1, R"(,"idle":1)"));
    }
    Server.SendText(Says(8, 20, "early"));  // an old message, from a history that arrives after newer lines
    Server.SendText(Says(8, 200, "last"));
    ASSERT_TRUE(Until([&] { return Kept().starts_with("last 59 "); }));
    EXPECT_TRUE(Kept().ends_with(" 13 question early ")) << Kept();
}

TEST_F(ChatTest, AFloodKeepsTheNewestFiftyLinesOfAChannel) {
    size_t told = 0, most = 0, heard = 0;
    // Notes the longest list seen in any call, so that a channel that grew too long for a moment
    // and was cut later would still be found.
    Chat->SubscribeChatMessageReceived.Subscribe(*Chat, [&](bool, const auto& kept, const auto& all) {
        ++told;
        most = std::max(most, kept.Get("C7").size());
        heard = std::max(heard, all.size());
    });
    std::string lines;
    for (int i = 0; i < 10000; ++i) {
        // A hundred lines share each second, so the newest ones can only be told apart by their
        // order. Every line for C7 is followed by one for a channel of its own, from C100 to
        // C10099, which makes 20000 in all.
        lines += (i ? "," : "") + Says(8, 100 + i / 100, std::to_string(i)) + "," +
                 Says(8, 100, "nobody listens", ("C" + std::to_string(100 + i)).c_str());
    }
    // These come as 200 frames of their own, so a call for each frame would already break the
    // limit of 100 calls.
    for (int i = 0; i < 200; ++i) Server.SendText(Says(8, 90 + i / 50, std::to_string(i)));
    Server.SendText("[" + lines + "]");
    ASSERT_TRUE(Until([&] { return Kept().starts_with("9999 9998 "); }));
    Frames();
    EXPECT_EQ(Chat->GetMessages("C7")->size(), 50u);
    EXPECT_FALSE(Chat->GetMessages("C9000")) << "nobody is in so many channels";
    EXPECT_EQ(most, 50u);
    EXPECT_GE(heard, 20000u);
    EXPECT_LT(told, 100u) << "once a frame, not once a line";
    Chat->MarkAsViewed("C7");
    EXPECT_FALSE(Chat->HasNewNonGlobalMessages(""));
}

TEST_F(ChatTest, LinesMayComeBeforeTheListThatNamesTheirChannel) {
    Server.SendText(Says(8, 900, "early", "CO7"));
    ASSERT_TRUE(Until([&] { return Kept("CO7") == "early "; }));
    // The line is kept, but must not raise a sign for a channel that the server has not yet
    // listed.
    EXPECT_FALSE(Chat->HasNewNonGlobalMessages("")) << "he can't read it yet";
    Server.SendText(R"({"t":"info","chs":["C7","CO7"]})");
    EXPECT_TRUE(Until([&] { return Chat->HasNewNonGlobalMessages(""); }));
    // C9 is missing from the list that follows, so its lines are dropped then, while those of CO7
    // stay.
    Server.SendText(Says(8, 901, "elsewhere", "C9"));
    Server.SendText(R"({"t":"info","chs":["C7","CO7"]})");
    EXPECT_TRUE(Until([&] { return !Chat->GetMessages("C9") && Kept("CO7") == "early "; }));
}

TEST_F(ChatTest, ALostLineCountsAsSaidWhenItComesBack) {
    std::string story;
    const auto say = [&](const std::string& text) {
        Chat->SendChatMessage("C7", text, [&](bool ok) { story += ok ? "said " : "lost "; });
        // The package is turned into a failed one by hand and passed on as if received. The client
        // can't know whether the server took the text, so the story must stay unchanged until the
        // socket tells more.
        const PackagePointer package = Connector->Sent.back();
        ASSERT_EQ(package->QueryValues().Get("text"), text);
        package->Error = true;
        package->ErrorCode = "WWW";
        Connector->ProcessReceivedPackage(package);
        Frames();
    };
    say("Hello?");
    Server.SendText(Says(55, 1001, "Hello?"));  // the server sends the line to everyone, its writer included
    ASSERT_TRUE(Until([&] { return story == "said "; }));
    say("Anybody?");
    // The missing line may also come back among others in a frame of several lines.
    Server.SendText(
        fmt::format(R"({{"t":"lines","msgs":[{},{}]}})", Says(8, 990, "x"), Says(55, 1002, "Anybody?")));
    ASSERT_TRUE(Until([&] { return story == "said said "; }));
    say("Nobody.");
    // This history does not hold the text, so after the frames below the message is given up as
    // lost.
    Server.SendText(fmt::format(R"({{"t":"r","msgs":[{}]}})", Says(8, 990, "x")));
    Frames(130);
    EXPECT_EQ(story, "said said lost ");
    say("Next one");
    // The lost message no longer blocks the next, which goes out as a package of its own.
    EXPECT_EQ(Sent("text", "Next one"), Connector->Sent.back().get());
}

TEST_F(ChatTest, AClosedSocketIsOpenedAgainAfterGrowingPauses) {
    for (const double pause : {1, 2, 4, 8}) {
        Server.CloseSockets(1000, "not now");
        ASSERT_TRUE(Until([&] { return !Chat->IsConnected(); }));
        // Checks 0.3 s before the pause ends and again 0.1 s after it, so a pause that is too
        // short fails as well as one that is too long.
        Frames(1, pause - 0.3);
        EXPECT_EQ(Chat->Status(), ChatClient::ConnectionStatus::Disconnected) << pause;
        Frames(1, 0.4);
        ASSERT_TRUE(Until([&] { return Chat->IsConnected(); }));
    }
    Frames(4, 10);  // a socket that is lost after 30 s or more is replaced after 1 s
    Server.CloseSockets(1000, "bye");
    ASSERT_TRUE(Until([&] { return !Chat->IsConnected(); }));
    Frames(11);
    EXPECT_TRUE(Until([&] { return Chat->IsConnected(); }));
}

TEST_F(ChatTest, TheOlderClientWaitsLongerAfterManyFailures) {
    // The waits rise from 4 s after one failure to 20 s after five, then stay at 30 s from six to
    // ten and jump to 120 s at eleven.
    const std::pair<int, double> waits[] = {{0, 0}, {1, 4}, {5, 20}, {6, 30}, {10, 30}, {11, 120}};
    for (const auto& [failures, seconds] : waits) EXPECT_EQ(ChatNetwork::WaitAfter(failures), seconds);

    ChatNetwork& chat = engine::Object::Create("OldChat").Add<ChatNetwork>();
    Frames();
    // Three addresses are offered, but only the secure one leads to the test server, so a
    // connection proves that it was the one chosen.
    chat.UpdateChatServer(engine::Json::Parse(fmt::format(
        R"({{"chatServer":"127.0.0.1:1","chatServerFull":"ws://127.0.0.1:2","chatServerSSL":"{}"}})",
        Server.Socket("/old"))));
    ASSERT_TRUE(Until([&] { return chat.IsConnected(); }));
    chat.SendChatMessage("P", "Hi");
    EXPECT_TRUE(Until([&] { return HasSent(R"({"t":"m","c":"P","tx":"Hi"})"); }));

    using enum ChatClient::ConnectionStatus;
    Server.BreakConnections();  // the client connects again at once
    ASSERT_TRUE(Until([&] { return chat.Status() != Connected; }));
    ASSERT_TRUE(Until([&] { return chat.IsConnected(); }));
    Server.CloseSockets(1000, "bye");  // the client looks for a closed socket every 30 s
    ASSERT_TRUE(Until([&] { return chat.Status() == Disconnected; }));
    Frames(1, 31);
    EXPECT_TRUE(Until([&] { return chat.IsConnected(); }));
    chat.OnPaused(true);
    chat.OnPaused(false);  // before the socket has closed
    // Closing takes a while, and the return from the pause falls into it. The client must still
    // open a new socket once the old one is gone.
    ASSERT_TRUE(Until([&] { return chat.Status() != Disconnecting; }));
    EXPECT_TRUE(Until([&] { return chat.IsConnected(); }));
}

// ---- private messages -------------------------------------------------------------------------------------

TEST_F(ChatTest, LettersAreLoadedByPageAndMarkedOnce) {
    // Player 55 is the sender or the receiver: a letter from 55 goes to 9, any other goes to 55.
    const auto letter = [](int id, int from, int read) {
        return fmt::format(R"({{"ID":{},"fID":{},"tID":{},"txt":"t","d":5,"r":{}}})", id, from,
                           from == 55 ? 9 : 55, read);
    };
    // The pair holds the number of letters and of unread ones. Seven letters at five a page fill
    // pages 0 and 1, so page 2 must not be asked for.
    Inbox->UpdateFromJSON(engine::Json::Parse(R"({"c":[7,2]})"));
    EXPECT_EQ(Inbox->GetMaxPage(), 1);
    Inbox->LoadMessages(2);
    EXPECT_EQ(Sent("type", "get"), nullptr);
    Inbox->LoadMessages(0);
    ASSERT_NE(Sent("type", "get"), nullptr);
    EXPECT_TRUE(Inbox->IsLoadingMessages());

    int loaded = 0;
    Inbox->SubscribeMessagesLoaded.Subscribe(*Inbox, [&] { ++loaded; });
    Inbox->UpdateFromJSON(engine::Json::Parse("{\"m\":[" + letter(1, 1001, 0) + "," + letter(2, 55, 0) + "," +
                                              letter(3, 1002, 1) + "," + letter(4, 1003, 0) + "]}"));
    EXPECT_EQ(loaded, 1);
    Inbox->MarkMessagesAsRead(Inbox->GetMessages(0));
    ASSERT_NE(Sent("type", "read"), nullptr);
    // Letter 2 was written by the player and 3 is already read, which leaves 4 and 1, newest
    // first.
    EXPECT_EQ(Sent("type", "read")->QueryValues().Get("mids"), "4,1");
    Inbox->UpdateFromJSON(engine::Json::Parse("{\"action\":\"read\",\"m\":[" + letter(1, 1001, 1) + "]}"));
    // A reply about reading is no loading, so the subscribers are not called again.
    EXPECT_EQ(loaded, 1);
}

TEST_F(ChatTest, LettersCountAsReadHoweverLittleTheReplyTells) {
    const auto tell = [&](const std::string& section) {
        Inbox->UpdateFromJSON(engine::Json::Parse(section));
    };
    // The reply may say nothing, give the counts alone or give the letter alone. The result has to
    // be the same.
    for (const std::string told : {R"({})", R"({"c":[2,0]})", R"({"m":[{"ID":2,"tID":55,"r":1}]})"}) {
        // Letter 1 is the player's own and 2 is addressed to him. Sending both without a mark
        // makes 2 unread again for the next round.
        tell(R"({"c":[2,1],"m":[{"ID":1,"tID":9},{"ID":2,"tID":55}]})");
        Inbox->MarkMessagesAsRead(Inbox->GetMessages(0));
        Inbox->UpdateFromJSON(engine::Json::Parse(told), {"read"});
        Answer(R"({"umsg":)" + told + "}");
        Frames();
        EXPECT_EQ(Inbox->MessagesUnread, 0) << told;
        EXPECT_TRUE(Inbox->GetMessages(0)[0]->Read) << told;
        EXPECT_FALSE(Inbox->GetMessages(0)[1]->Read) << "the other one has not read his: " << told;
    }
    tell(R"({"m":[{"ID":3,"tID":55}]})");
    // No counts came with this letter, so the inbox has to raise both by itself, from 2 to 3 and
    // from 0 to 1.
    EXPECT_EQ(Inbox->MessagesCount, 3);
    EXPECT_EQ(Inbox->MessagesUnread, 1);

    const double asked = engine::Clock::UnscaledTime();
    Frames(1, 1);
    Inbox->UpdateMessagesFromJSON(engine::Json::Parse(R"([{"ID":4,"tID":55}])"));
    // The reply says that nothing is unread, but it belongs to a request from before letter 4.
    // That letter must stay unread, and the count is corrected to 1.
    Inbox->UpdateFromJSON(engine::Json::Parse(R"({"c":[3,0]})"), {"read", 0, asked});
    EXPECT_TRUE(Inbox->Messages[3]->Read);
    EXPECT_FALSE(Inbox->Messages[4]->Read) << "it came after the request";
    EXPECT_EQ(Inbox->MessagesUnread, 1);
}

TEST_F(ChatTest, LettersThatComeUnaskedAreTheNewest) {
    Inbox->UpdateFromJSON(engine::Json::Parse(R"({"c":[12,0]})"));
    Inbox->LoadMessages(2);
    AnswerWithoutNews();
    // Twelve letters make pages of 5, 5 and 2, so the oldest two belong on page 2 although the
    // pages before it are not loaded.
    Inbox->UpdateFromJSON(engine::Json::Parse(R"({"m":[{"ID":2},{"ID":1}]})"), {"get", 2});
    Inbox->UpdateFromJSON(engine::Json::Parse(R"({"c":[13,1],"m":[{"ID":13}]})"));
    // Letter 13 must stand alone on page 0 and not be joined to the old ones from page 2.
    ASSERT_EQ(Inbox->GetMessages(0).size(), 1u);
    EXPECT_EQ(Inbox->GetMessages(0)[0]->MessageID, 13);
    EXPECT_EQ(Inbox->GetMessages(2).size(), 2u);
}

TEST_F(ChatTest, TheInboxIsLoadedAnewWhenLettersCameWhileTheClientSlept) {
    const auto tell = [&](const char* section) {
        Inbox->UpdateFromJSON(engine::Json::Parse(section));
        return Inbox->Messages.size();
    };
    EXPECT_EQ(tell(R"({"c":[6,4],"m":[{"ID":1},{"ID":2}]})"), 2u);
    Inbox->OnPaused(true);
    Inbox->OnPaused(false);
    // Six letters and the two new ones make the eight that the server counts, so the list has no
    // gap and is kept.
    EXPECT_EQ(tell(R"({"c":[8,4],"m":[{"ID":3},{"ID":4}]})"), 4u);
    // Eight and two make ten, but the server counts twelve. Two letters are unknown, so the list
    // is emptied to be loaded anew.
    EXPECT_EQ(tell(R"({"c":[12,4],"m":[{"ID":5},{"ID":6}]})"), 0u);
    EXPECT_EQ(Inbox->MessagesCount, 12);
}

TEST_F(ChatTest, AFloodKeepsTheNewestLettersAndOlderPagesAreLoaded) {
    const auto letters = [](int newest, int count) {
        std::string list = "[";
        for (int id = newest; id > newest - count; --id)
            list += fmt::format(R"({}{{"ID":{},"fID":1001,"tID":55,"txt":"t","d":5,"r":0}})",
                                id == newest ? "" : ",", id);
        return list + "]";
    };
    const auto shown = [&](int page) {
        std::string ids;
        for (const auto& letter : Inbox->GetMessages(page)) ids += std::to_string(letter->MessageID) + " ";
        return ids;
    };
    Inbox->UpdateMessagesFromJSON(engine::Json::Parse(letters(10000, 10000)));
    EXPECT_EQ(Inbox->Messages.size(), 200u);
    // The 200 newest are 10000 to 9801, and page 39 shows the last five of them.
    EXPECT_EQ(shown(39), "9805 9804 9803 9802 9801 ");
    Inbox->LoadMessages(41);
    ASSERT_NE(Sent("p", "41"), nullptr);
    AnswerWithoutNews();
    Frames();
    // Page 41 starts after 205 letters, which is at 9795. Letters 9800 to 9796 remain a gap, and
    // page 40 must show it as empty instead of moving the older ones up.
    Inbox->UpdateFromJSON(engine::Json::Parse(R"({"action":"get","m":)" + letters(9795, 5) + "}"),
                          {"get", 41});
    EXPECT_EQ(shown(41), "9795 9794 9793 9792 9791 ");
    EXPECT_EQ(shown(40), "") << "not asked for yet";
    EXPECT_EQ(shown(0), "10000 9999 9998 9997 9996 ");
    EXPECT_EQ(Inbox->Messages.size(), 200u);
}

TEST_F(ChatTest, ChangesToTheListOfIgnoredPlayersAreSentOneAfterAnother) {
    // Strings together the values of the orders sent so far, 1 to ignore and 0 to stop, so "10"
    // means on and then off.
    const auto told = [&] {
        std::string orders;
        for (const PackagePointer& order : Connector->Sent)
            if (order->QueryValues().Get("type") == "ignore") orders += order->QueryValues().Get("ignore");
        return orders;
    };
    int refused = 0;
    // Switches on, off and on again. Only the first order leaves at once; the others wait for its
    // answer.
    for (int i = 0; i < 3; ++i) Inbox->ToggleIgnoreUser(9, [&] { ++refused; });
    EXPECT_EQ(told(), "1");
    AnswerWithoutNews();
    EXPECT_EQ(told(), "10");
    // Refuses the order to stop. The player has since chosen to ignore again, so the refusal
    // changes nothing that he sees and is not reported.
    Answer(R"({"error":"MESSAGE"})");
    Frames();
    EXPECT_TRUE(Inbox->IsIgnoring(9)) << "he has gone on since";
    EXPECT_EQ(told(), "101");
    // Refuses the last order, so the state falls back to what the server last accepted, which is
    // the first order.
    Answer(R"({"error":"MESSAGE"})");
    Frames();
    EXPECT_TRUE(Inbox->IsIgnoring(9)) << "the first order stands";
    EXPECT_EQ(refused, 1);
}

TEST_F(ChatTest, ALetterIsSentOnceOrReportedAsFailed) {
    int sent = 0, failed = 0;
    const auto write = [&] {
        return Inbox->SendMessage(
            9, "Hi", [&](VanePackage&) { ++sent; }, [&](VanePackage&) { ++failed; });
    };
    ASSERT_TRUE(write());
    // The first letter is still on its way, so a second press must not send it twice.
    EXPECT_FALSE(write());
    EXPECT_TRUE(Connector->Sent.back()->HasNumber());
    AnswerWithoutNews();
    Frames();
    EXPECT_EQ(sent, 1);
    write();
    Answer(R"({"error":"MESSAGE"})");
    Frames();
    write();
    VaneConnector::Abandon(*Connector->Sent.back());
    EXPECT_EQ(failed, 2);
    EXPECT_EQ(sent, 1);
}

TEST_F(ChatTest, LettersFromTheServerCanBeAnsweredOnlyIfMarkedSo) {
    // The limit lies between the senders 999 and 1000. A smaller number can be answered if aR is
    // set, and the player's own 55 can't.
    for (const auto& [letter, canReply] : {std::pair(R"({"fID":1000})", true),
                                           {R"({"fID":999})", false},
                                           {R"({"fID":999,"aR":1})", true},
                                           {R"({"fID":55})", false}}) {
        UserMsg message;
        message.UpdateFromJSON(engine::Json::Parse(letter));
        EXPECT_EQ(message.CanReply, canReply) << letter;
    }
}

}  // namespace
