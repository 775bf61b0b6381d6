/*
 * Plays guests, chiefly Ann and Ben, against a running server and checks its chat, its private
 * letters and the sockets that carry news of both. A guest sends frames with Tell or Say and finds
 * what the server pushed in Hears, while Who.Play makes ordinary requests, such as those for
 * letters. A "pj" frame joins the public channel "P" and has to come before talking there. Some
 * tests drop the sockets and restart the server to see what it has kept, others move its clock
 * with Control.
 */
#include "Guest.h"
#include "state/Villagers.h"

namespace {

class ChatTest : public ServerTest {
  protected:
    Guest Ann{Running, "Ann"};
    Guest Ben{Running, "Ben"};
};

TEST_F(ChatTest, PlayersTalkInThePublicChannel) {
    EXPECT_EQ(Ann.Hears->Last()["t"].Text(), "info") << "the server speaks first";
    EXPECT_TRUE(Ann.Say("too early").Has("error"));
    Ann.Tell({{"t", "pj"}});
    Ben.Tell({{"t", "pj"}});
    // The count is taken after both have joined, so that just an echo of Ann's own line could
    // change it. Say hands her the answer as its result, and Heard must not grow as well.
    const auto before = Ann.Hears->Heard.size();
    EXPECT_EQ(Ann.Say("hello")["msg"]["tx"].Text(), "hello");
    EXPECT_EQ(Ben.Hears->Last()["tx"].Text(), "hello");
    EXPECT_EQ(Ben.Hears->Last()["un"].Text(), "Ann");
    EXPECT_EQ(Ann.Hears->Heard.size(), before) << "the sender has the reply";

    Ben.Tell({{"t", "pl"}});
    EXPECT_EQ(Ben.Hears->Last()["chs"].Size(), 0u);
    // Ben's last frame is still the "info" that answered his "pl". A line that reached him now
    // would have taken its place.
    Ann.Say("gone?");
    EXPECT_EQ(Ben.Hears->Last()["t"].Text(), "info");
}

TEST_F(ChatTest, VillagersNeverPushPlayersLinesOut) {
    Ann.Tell({{"t", "pj"}});
    Ann.Say("Who has seen my cat?");
    for (int minute = 0; minute < 60; ++minute) {
        Control("clock", {{"seconds", 60}});
        Ann.Who.Play("infoRefresh");
    }
    Ben.Tell({{"t", "pj"}});
    const Json said = Ben.Hears->Last()["msgs"];
    // Her line is the oldest and still comes first, with 49 later ones behind it. A plain list of
    // the latest fifty would lose it once villagers had said fifty more.
    EXPECT_EQ(said.Size(), 50u);
    EXPECT_EQ(said.At(0)["tx"].Text(), "Who has seen my cat?");
}

TEST_F(ChatTest, APlayerStaysInHisChannelAfterARestart) {
    // The last wish counts: joining, leaving and joining again leaves her in the channel.
    for (const char* wish : {"pj", "pl", "pj"}) Ann.Tell({{"t", wish}});
    Ann.Say("hello");
    // The sockets go before the restart, so the channel that Ann finds after Open comes from what
    // the server has stored and not from a connection.
    Ann.Line.reset();
    Ben.Line.reset();
    Restart();
    Ann.Open();
    EXPECT_EQ(Ann.Hears->Last()["chs"].At(0).Text(), "P");
    EXPECT_GT(Ann.Hears->Last()["chl"]["P"].Int(), 0);
    Ann.Tell({{"t", "r"}, {"c", Json::List({"P", "C7"})}});
    EXPECT_EQ(Ann.Hears->Last()["msgs"].AsItems().back()["tx"].Text(), "hello");
    const auto before = Ann.Hears->Heard.size();
    // A request for lines that names no channel gets no frame at all, not even an empty list.
    Ann.Tell({{"t", "r"}});
    EXPECT_EQ(Ann.Hears->Heard.size(), before);
}

TEST_F(ChatTest, DamagedFramesAreIgnoredAndTextsMadeReadable) {
    Ann.Tell({{"t", "pj"}});
    // A parser that recursed for each bracket would run out of stack on a million of them. The
    // frames that follow show that the server still answers.
    const std::string deep(1'000'000, '[');
    Ann.Line->Receive(deep + std::string(deep.size(), ']'));
    Ann.Tell({{"t", "m"}, {"c", "P"}, {"tx", std::string(5000, 'a')}});
    // The byte 0xff never occurs in UTF-8. It becomes a question mark, and the rest of the line
    // stays as it was.
    EXPECT_EQ(Ann.Say("\xff, she said")["msg"]["tx"].Text(), "?, she said");
    Ann.Line.reset();
    Ben.Line.reset();
    Restart();
    Ann.Open();
    Ann.Tell({{"t", "r"}, {"c", Json::List({"P"})}});
    // The text of 5000 letters was dropped; had it been stored, there would be three lines. The
    // count is taken after a restart, so it also shows that the file can be read again.
    EXPECT_EQ(Ann.Hears->Last()["msgs"].Size(), 2u) << "hers, and a villager's";
}

TEST_F(ChatTest, ASocketEndsWithItsSession) {
    Player tablet(Running, "Ann's tablet");
    Ann.Who.Register({{"a", "updateCredentials"}, {"newemail", "a@b.org"}, {"newpassword", "owl"}},
                     Ann.Who.Key);
    tablet.Register({{"a", "registerNewDevice"}, {"email", "a@b.org"}, {"password", "owl"}});
    // A second device on the same account does not disturb the first one. Her socket ends when the
    // tablet asks for the other devices to be removed.
    EXPECT_FALSE(Ann.Hears->IsClosed);
    tablet.Register({{"a", "updateCredentials"}, {"password", "owl"}, {"removedevices", "1"}}, tablet.Key);
    EXPECT_TRUE(Ann.Hears->IsClosed);
    EXPECT_FALSE(Ben.Hears->IsClosed);
}

TEST_F(ChatTest, AChannelThatIsNamedTwiceIsSentOnce) {
    Ann.Tell({{"t", "pj"}});
    Ann.Say("hello");
    Ann.Tell({{"t", "r"}, {"c", Json::ListOf(std::vector<std::string>(1500, "P"))}});
    EXPECT_LE(Ann.Hears->Last()["msgs"].Size(), 3u) << "hers, and what villagers say";
    const std::size_t heard = Ann.Hears->Heard.size();
    Ann.Tell({{"t", "r"}, {"c", Json::ListOf(std::vector<std::string>(20'000, "P"))}});
    EXPECT_EQ(Ann.Hears->Heard.size(), heard) << "nobody has so many channels";
}

TEST_F(ChatTest, ASocketNeedsTheKeyOfItsPlayer) {
    const auto open = [&](const std::string& key, const std::string& time = "1") {
        const std::string query = "u=" + Ann.Who.UserID + "&t=" + time;
        // The hash covers the query, time included, followed by the key. The address with the time
        // -100 is therefore signed correctly and is refused for its age alone.
        return Running->Open({"GET", "/chat", query + "&h=" + Md5(query + key), "", ""},
                             std::make_shared<Ear>());
    };
    EXPECT_TRUE(open(Ann.Who.Key));
    EXPECT_FALSE(open(Ben.Who.Key));
    EXPECT_FALSE(open(Ann.Who.Key, "-100")) << "an old address";
}

TEST_F(ChatTest, PrivateMessagesCanBeReadAndTheirWriterIgnored) {
    const auto write = [&](const std::string& text) {
        return Ann.Who.Play("messages", {{"type", "send"}, {"ruid", Ben.Who.UserID}, {"txt", text}})["umsg"];
    };
    const auto inbox = [&](Guest& guest) {
        return guest.Who.Play("messages", {{"type", "get"}, {"p", "0"}, {"pp", "2"}})["umsg"];
    };
    EXPECT_EQ(write("one")["m"].At(0)["un"].Text(), "Ben");
    const Json push = Ben.Hears->Last();
    EXPECT_EQ(push["dt"].Text(), "umsg");
    EXPECT_EQ(push["data"].At(0)["un"].Text(), "Ann");
    write("two");
    write("three");
    EXPECT_EQ(inbox(Ben)["m"].At(0)["txt"].Text(), "three");
    // Three letters were sent, but "pp" asks for pages of two, the newest first.
    EXPECT_EQ(inbox(Ben)["m"].Size(), 2u);

    // The list "c" holds the number of letters and then the number of unread ones. The checks
    // compare with an earlier value, so other letters in the inbox do no harm.
    const auto unread = inbox(Ben)["c"].At(1).Int();
    const std::string id = inbox(Ben)["m"].At(0)["ID"].Text();
    const Json read = Ben.Who.Play("messages", {{"type", "read"}, {"mids", id + "," + id}});
    EXPECT_EQ(read["umsg"]["m"].Size(), 1u) << "once, however often it is named";
    EXPECT_EQ(Ben.Who.Play("messages", {{"type", "read"}, {"mids", id}})["umsg"]["c"].At(1).Int(),
              unread - 1);
    Ann.Who.Play("messages", {{"type", "read"}, {"mids", inbox(Ben)["m"].At(1)["ID"].Text()}});
    EXPECT_EQ(inbox(Ben)["c"].At(1).Int(), unread - 1) << "only the recipient reads a message";

    Ben.Who.Play("messages", {{"type", "ignore"}, {"iuid", Ann.Who.UserID}, {"ignore", "1"}});
    const auto total = inbox(Ben)["c"].At(0).Int();
    EXPECT_FALSE(write("four").Has("error"));
    // The writer is not told that he is ignored: he gets no error and finds the letter among his
    // own, while the count of the recipient stands still.
    EXPECT_EQ(inbox(Ben)["c"].At(0).Int(), total);
    EXPECT_EQ(inbox(Ann)["m"].At(0)["txt"].Text(), "four");

    const Values answer{{"type", "send"}, {"ruid", Ann.Who.UserID}, {"txt", "Hello?"}};
    EXPECT_EQ(Ben.Who.Play("messages", answer)["error"].Text(), "MESSAGE") << "no answer could reach him";
    // With "four" these make fifty letters that Ben does not see, and the next one is no longer
    // taken.
    for (int letter = 0; letter < 49; ++letter) write("more");
    EXPECT_FALSE(write("too many").Has("m"));
    Ben.Who.Play("messages", {{"type", "ignore"}, {"iuid", Ann.Who.UserID}, {"ignore", "0"}});
    EXPECT_TRUE(write("five").Has("m")) << "he has nothing to read first";
}

TEST_F(ChatTest, APlayersLettersOfADayHaveALimitedSize) {
    const auto write = [&](int times, const std::string& text) {
        std::string refused;
        // Each letter overwrites the result, so the caller learns how the very last one was
        // answered.
        for (int letter = 0; letter < times; ++letter)
            for (int reader = 0; reader < Villagers::Number; ++reader)
                refused = Ann.Who
                              .Play("messages", {{"type", "send"},
                                                 {"ruid", std::to_string(Villagers::FirstID + reader)},
                                                 {"txt", text}})["error"]
                              .Text();
        return refused;
    };
    EXPECT_EQ(write(10, std::string(300, 'a')), "");
    std::string longest;
    // Each addition is three code points of four bytes, so the letter has 290 * 12 = 3480 bytes in
    // UTF-8, though it looks far shorter. Ten rounds of 300 bytes still fit into the day, but two
    // rounds of these do not.
    for (int letter = 0; letter < 290; ++letter) longest += "👍🏻🏻";
    EXPECT_EQ(write(2, longest), "MESSAGE");
    // The limit belongs to the writer: Ben can still send while Ann has used up her day.
    EXPECT_FALSE(Ben.Who.Play("messages", {{"type", "send"}, {"ruid", Ann.Who.UserID}, {"txt", "hello"}})
                     .Has("error"));
    Control("clock", {{"seconds", 24 * 3600}});
    EXPECT_EQ(write(1, "Good morning!"), "");
}

TEST_F(ChatTest, LettersFromIgnoredPlayersPushNoOthersOut) {
    const auto write = [&](Guest& from) {
        for (int letter = 0; letter < 50; ++letter)
            from.Who.Play("messages", {{"type", "send"}, {"ruid", Ben.Who.UserID}, {"txt", "hello"}});
    };
    const auto inbox = [&] { return Ben.Who.Play("messages", {{"type", "get"}, {"pp", "20"}})["umsg"]; };
    write(Ann);
    std::string all;
    // Letters are numbered from 1 on this new server, so these are the fifty from Ann.
    for (int id = 1; id <= 50; ++id) all += std::to_string(id) + ",";
    Ben.Who.Play("messages", {{"type", "read"}, {"mids", all}});
    EXPECT_EQ(inbox()["c"].Print(), "[50,0]");
    for (const char* name : {"Cid", "Dot", "Eve", "Fay", "Gus"}) {
        Guest ignored{Running, name};
        Ben.Who.Play("messages", {{"type", "ignore"}, {"iuid", ignored.Who.UserID}, {"ignore", "1"}});
        // Five ignored players send 5 * 50 = 250 letters in all. Ben's count has to stay at fifty
        // letters, none unread.
        write(ignored);
    }
    EXPECT_EQ(inbox()["c"].Print(), "[50,0]");
}

}  // namespace
