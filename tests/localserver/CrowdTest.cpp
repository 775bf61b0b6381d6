// Which guests stay connected, and which have to go.
#include "net/Crowd.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <list>
#include <string>

namespace {

using enum Crowd::State;

// A guest with both ends of his connection.
class Visitor {
  public:
    // The crowd gets one end of a socket pair and the test keeps the other. The kept end does not
    // block, or IsThere() would hang on a guest who is still connected.
    Visitor(Crowd& crowd, const std::string& address) : _crowd(crowd) {
        ::socketpair(AF_UNIX, SOCK_STREAM, 0, _ends.data());
        ::fcntl(_ends[1], F_SETFL, O_NONBLOCK);
        Number = _crowd.Enter(this, _ends[0], address);
    }
    // A copy would close the same two descriptors again, and the crowd was given the address of
    // this very object.
    Visitor(const Visitor&) = delete;
    Visitor& operator=(const Visitor&) = delete;
    // The guest leaves before his descriptors are closed, since the system may give their numbers
    // to the next socket at once.
    ~Visitor() {
        _crowd.Leave(Number);
        for (const int end : _ends) ::close(end);
    }
    // recv() gives 0 once the other end was shut down. An open connection with nothing to read
    // gives -1, so any result but 0 counts as connected.
    bool IsThere() const {
        char letter = 0;
        return ::recv(_ends[1], &letter, 1, MSG_PEEK) != 0;
    }

    int Number = 0;

  private:
    Crowd& _crowd;
    std::array<int, 2> _ends{};
};

TEST(CrowdTest, GuestsWhoKeepTheServerWaitingForAMinuteAreDropped) {
    Crowd crowd(1000);
    Visitor silent(crowd, "a"), asks(crowd, "a"), answered(crowd, "a"), takes(crowd, "a"), talks(crowd, "a");
    crowd.Note(asks.Number, Asks);
    crowd.Note(answered.Number, IsAnswered);
    crowd.Note(takes.Number, Takes);
    crowd.Note(talks.Number, Talks);
    crowd.LetGo(Crowd::Clock::now() + std::chrono::seconds(50));
    for (const Visitor* visitor : {&silent, &asks, &answered, &takes, &talks})
        EXPECT_TRUE(visitor->IsThere());
    crowd.LetGo(Crowd::Clock::now() + std::chrono::seconds(61));
    for (const Visitor* visitor : {&silent, &asks, &takes, &talks}) EXPECT_FALSE(visitor->IsThere());
    EXPECT_TRUE(answered.IsThere()) << "the server is the slow one";
}

TEST(CrowdTest, SilentGuestsOfTheMostCrowdedAddressAreDroppedFirst) {
    Crowd crowd(50 + 2 * 6);  // room for six guests, besides the server's own files
    std::list<Visitor> there;
    // A list does not move its elements, so the references below stay valid while more guests
    // come.
    const auto come = [&](const char* address) -> Visitor& { return there.emplace_back(crowd, address); };
    const Visitor &alone = come("b"), &first = come("a"), &paying = come("a"), &second = come("a"),
                  &third = come("a"), &silent = come("a");
    for (const Visitor* visitor : {&alone, &first, &paying, &second, &third})
        crowd.Note(visitor->Number, Takes);
    for (const Visitor* visitor : {&alone, &first, &second, &third}) crowd.Note(visitor->Number, Asks);
    crowd.Note(paying.Number, IsAnswered);
    // The silent guest goes first, then those who asked, in the order in which they came.
    for (const Visitor* next : {&silent, &first, &second, &third}) {
        EXPECT_TRUE(next->IsThere());
        crowd.LetOneGo();
        EXPECT_FALSE(next->IsThere());
    }
    EXPECT_TRUE(alone.IsThere()) << "he has an address of his own";
    EXPECT_TRUE(paying.IsThere());
    // The last element is the silent guest. His destructor takes him out of the crowd, which
    // leaves a place, so MakeRoom() need not drop anybody.
    there.pop_back();
    EXPECT_TRUE(crowd.MakeRoom());
    EXPECT_TRUE(alone.IsThere()) << "there was some";
}

TEST(CrowdTest, ANewWebSocketNeverDropsALaterGuest) {
    Crowd crowd(50 + 3 * 2);
    Visitor takes(crowd, "a"), talks(crowd, "a");
    const Visitor newcomer(crowd, "a");
    crowd.Note(takes.Number, Takes);
    crowd.Note(talks.Number, IsAnswered);
    // All three places are taken. The older guest has to go, not the newcomer, though nothing has
    // been noted of him yet.
    crowd.MayTalk(talks.Number);
    EXPECT_FALSE(takes.IsThere());
    EXPECT_TRUE(newcomer.IsThere()) << "his question is on its way";
}

TEST(CrowdTest, GuestsWhoReadNothingAreDroppedWhenOthersNeedTheMemory) {
    constexpr std::size_t Megabyte = 1 << 20;
    Crowd crowd(1000);
    const Visitor deaf(crowd, "a"), slow(crowd, "a"), quick(crowd, "a");
    EXPECT_TRUE(crowd.MayWait(deaf.Number, Megabyte));
    EXPECT_TRUE(crowd.MayWait(slow.Number, 2 * Megabyte));
    // 100 MB pass through here, but no more than 1 MB waits for this guest at a time, so nobody
    // has to go.
    for (int told = 0; told < 100; ++told) {
        EXPECT_TRUE(crowd.MayWait(quick.Number, Megabyte));
        crowd.NoteTaken(quick.Number, Megabyte);
    }
    EXPECT_TRUE(deaf.IsThere()) << "there is room for what nobody else needs";
    // The slow guest takes half of his 2 MB, which sets him apart from the deaf one, who has taken
    // nothing when 30 MB more are needed.
    crowd.NoteTaken(slow.Number, Megabyte);
    EXPECT_TRUE(crowd.MayWait(quick.Number, 30 * Megabyte));
    EXPECT_FALSE(deaf.IsThere());
    EXPECT_FALSE(crowd.MayWait(deaf.Number, 1));
    EXPECT_TRUE(slow.IsThere());
    EXPECT_TRUE(quick.IsThere());
}

TEST(CrowdTest, AnAddressWithTooManyGuestsDropsASilentOne) {
    constexpr int None = -1;
    Crowd crowd(10'000);
    const Visitor neighbour(crowd, "b"), asked(crowd, "a"), silent(crowd, "a");
    crowd.Note(asked.Number, Takes);
    // 1198 guests without a socket join the two above, which makes 1200 at this address. The next
    // one is too many.
    for (int more = 2; more < 1200; ++more) crowd.Enter(&crowd, None, "a");
    EXPECT_TRUE(silent.IsThere());
    const Visitor last(crowd, "a");
    EXPECT_FALSE(silent.IsThere());
    for (const Visitor* visitor : {&neighbour, &asked, &last}) EXPECT_TRUE(visitor->IsThere());
}

TEST(CrowdTest, TheOldestUnfinishedLongRequestIsDropped) {
    constexpr std::size_t Megabyte = 1 << 20;
    Crowd crowd(1000);
    const Visitor brief(crowd, "a"), first(crowd, "a"), second(crowd, "a"), done(crowd, "a");
    crowd.NoteSent(brief.Number, 10'000);
    crowd.NoteSent(done.Number, 20 * Megabyte);
    crowd.Note(done.Number, IsAnswered);
    crowd.NoteSent(first.Number, 20 * Megabyte);
    EXPECT_TRUE(first.IsThere());
    // Now 40 MB of unfinished requests are under way. The oldest guest is spared because he sent
    // little, the last one because he is answered.
    crowd.NoteSent(second.Number, 20 * Megabyte);
    EXPECT_FALSE(first.IsThere());
    for (const Visitor* visitor : {&brief, &second, &done}) EXPECT_TRUE(visitor->IsThere());
}

}  // namespace
