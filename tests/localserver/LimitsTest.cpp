/*
 * Sends too many, too long and random values to the server, and checks that lists, memory and the
 * player's wealth stay within bounds. Some tests play as Ann against the running server, while
 * others call the classes behind it directly, where a limit can be reached without thousands of
 * requests. The random test draws a form, fills its keys with plausible words or extreme numbers,
 * and looks at the reply, and now and then at the stored profile. Its generator belongs to the
 * fixture and has a fixed seed, so the requests come in the same order in each run.
 */
#include "Player.h"
#include "accounts/Accounts.h"
#include "accounts/Register.h"
#include "base/Letters.h"
#include "base/vault/Vault.h"
#include "frame/Replies.h"
#include "play/OtherDevices.h"

#include <chrono>
#include <cstdlib>
#include <random>

namespace {

// The requests of clients: each key with the words that it can have; without words it is a number.
struct Form {
    const char* Action;
    std::vector<std::pair<const char*, std::vector<const char*>>> Keys;
};
// An action may have more than one form: "actions" stands here once with the keys of a move and
// once with those of an answer. The words get a request past the first checks, so that the numbers
// beside them reach the code behind.
const std::vector<Form> Forms{
    {"crafting",
     {{"action", {"craft", "claim", "skip", "incr"}},
      {"slot", {"0", "1"}},
      {"type", {"Craft", "Dismantle", "Upgrade"}},
      {"cards", {"302", "201", "101", "101,101"}},
      {"newNumber", {}},
      {"c", {}}}},
    {"store",
     {{"type", {"Buy", "Refresh"}},
      {"li", {"C", "G", "W"}},
      {"slot", {"0", "1", "2"}},
      {"cardID", {}},
      {"number", {}}}},
    {"iap", {{"type", {"start", "verify", "buy"}}, {"prodid", {}}, {"productid", {}}, {"gid", {}}}},
    {"consume", {{"id", {"301", "302", "303"}}, {"heroid", {}}}},
    {"deck",
     {{"deckAction", {"save", "buyPage"}},
      {"deckID", {}},
      {"heroes", {"11,0,0", "11,11,11"}},
      {"heq", {}},
      {"cards", {"101=4", "101=2147483647", "2147483647=1"}},
      {"name", {"Wolves"}}}},
    {"newgame",
     {{"area", {"6", "2"}}, {"deckID", {"1"}}, {"fromGameID", {}}, {"updateDeck", {}}, {"uddeckID", {}}}},
    {"actions",
     {{"gameid", {"1"}},
      {"aCount", {"1"}},
      {"A0t", {"mv", "atk", "plc", "eti"}},
      {"A0hid", {}},
      {"A0cid", {}},
      {"A0tid", {}},
      {"A0ep", {"1,1", "2147483647,2147483647", "-2147483648,1"}},
      {"A0tpos", {"1,1", "2147483647,-2147483648"}},
      {"A0moves", {"0", "1,2,3", "2147483647"}}}},
    {"actions",
     {{"gameid", {"1"}}, {"aCount", {"1"}}, {"A0blockid", {"1", "2"}}, {"A0number", {}}, {"A0oc", {}}}},
    {"gamedata", {{"gameid", {}}}},
    {"claim", {{"t", {"game", "reward"}}, {"gameid", {}}, {"rid", {"1", "2"}}, {"rslot", {}}}},
    {"cancelgame", {{"gameid", {}}}},
    {"messages",
     {{"type", {"get", "read", "ignore", "send"}},
      {"p", {}},
      {"pp", {}},
      {"mids", {}},
      {"iuid", {}},
      {"ruid", {}}}},
    {"quest", {{"action", {"claim"}}, {"t", {"daily", "event"}}, {"id", {}}}},
    {"timedEvent", {{"teid", {}}, {"type", {}}}},
    {"war",
     {{"type", {"info", "find", "start", "deck", "mods", "claim", "refresh"}},
      {"userID", {}},
      {"deckID", {}},
      {"levelID", {}},
      {"modIDs", {}},
      {"claimCardID", {}},
      {"pay", {"1"}}}},
    {"clan",
     {{"type", {"create", "info", "join", "leave", "settings", "scores", "hero"}},
      {"cid", {}},
      {"auid", {}},
      {"heroid", {}},
      {"reqWarScore", {}},
      {"id", {}},
      {"cname", {"The Owls"}}}},
    {"ads", {{"type", {"start", "done"}}, {"slot", {}}, {"gid", {}}}},
    {"infoRefresh", {{"rwid", {}}, {"lastID", {}}, {"aes", {}}}},
    {"ratePrompt", {{"choice", {}}}},
    {"profile", {{"type", {"nameChange", "resetStory"}}, {"name", {}}}},
};

// Values at and just beyond the ends of 32 and 64 bits, one that no 64-bit number can hold, an
// empty text and a list. 1500000000 fits into 32 bits with a sign, but twice as much does not.
constexpr const char* Limits[]{"0",
                               "1",
                               "-1",
                               "2147483647",
                               "-2147483648",
                               "2147483648",
                               "1500000000",
                               "9223372036854775807",
                               "99999999999999999999",
                               "",
                               "1,2147483647,-1",
                               "7"};

class LimitsTest : public ServerTest {
  protected:
    // Works for vectors and arrays alike, and returns a reference into the list. The list must not
    // be empty.
    template <class List>
    const auto& Any(const List& list) {
        return list[_chance() % std::size(list)];
    }
    // Leaves out about one key in eight. A key with words gets one of them three times out of
    // four, and otherwise a limit, so that most requests are nearly right. A key without words
    // gets a limit, and Any() is never called with its empty list.
    Values Wish(const Form& form) {
        Values values;
        for (const auto& [key, words] : form.Keys)
            if (_chance() % 8 != 0)
                values.emplace_back(key, !words.empty() && _chance() % 4 != 0 ? Any(words) : Any(Limits));
        return values;
    }

    std::mt19937 _chance{40};
    Player Ann{Running, "ann's phone"};
};

TEST_F(LimitsTest, APlayersListsHaveLimits) {
    Ann.SignUp("Ann");
    // Three thousand events in one request must leave at most 50 in the reply.
    std::string events;
    for (int event = 0; event < 3000; ++event) events += std::to_string(event) + ",";
    EXPECT_LE(Ann.Play("infoRefresh", {{"evs", events}})["qUpd"]["ev"].Size(), 50u);
    for (int order = 0; order < 30; ++order) Ann.Play("iap", {{"action", "req"}, {"prodid", "2"}});
    // Of the 30 orders, 20 are kept.
    EXPECT_EQ(Control("profile", {{"uid", Ann.UserID}})["notes"]["orders"].Size(), 20u);
    const auto ignore = [&](int other, const char* ignored) {
        return Ann.Play("messages",
                        {{"type", "ignore"}, {"iuid", std::to_string(other)}, {"ignore", ignored}});
    };
    // Fills the list with the players 5000 to 5499. The next one is refused, until one of them is
    // taken off: the list goes from 500 to 499, and back to 500 with player 6000.
    for (int other = 0; other < 500; ++other) ignore(5000 + other, "1");
    EXPECT_EQ(ignore(6000, "1")["error"].Text(), "MESSAGE");
    EXPECT_EQ(ignore(5000, "0")["umsg"]["i"].Size(), 499u);
    EXPECT_EQ(ignore(6000, "1")["umsg"]["i"].Size(), 500u);
}

TEST_F(LimitsTest, ReportsOfStrangersTakeLimitedMemory) {
    const std::string endless(60'000, 'd');
    // The name of the device is 60,000 letters long, so registering it has to fail.
    Player stranger(Running, endless);
    EXPECT_EQ(stranger.Register({{"a", "loginService"}, {"service", "device"}})["error"].Text(), "DEVICE");
    // These are 400 reports with six texts of 60,000 letters, about 144 MB in all. The journal has
    // to stay below 10 MB, which leaves less than 25,000 bytes for a report on average.
    for (int report = 0; report < 200; ++report)
        for (const char* page : {"logError", "logStats"})
            stranger.Send(page, {{"netID", endless}, {"a", endless}, {"v", endless}}, "",
                          {{"msg", endless}, {"trace", endless}, {"stats", endless}});
    const Json journal = Control("journal");
    // The reports must be shortened, not dropped: all 400 requests still have to be in the
    // journal.
    EXPECT_GE(journal["requests"].Size(), 400u);
    EXPECT_LT(journal.Print().size(), 10'000'000u);
    EXPECT_GT(journal["errors"].Size(), 10u);
}

TEST(Letters, TextsAreCountedInVisibleLettersWithALimitOfBytes) {
    // Repeats the letter and asks whether the text has at most 300 visible letters. The sizes in
    // bytes differ widely: "a" takes one, the flag eight.
    const auto isRight = [](const std::string& letter, int times) {
        std::string text;
        for (int i = 0; i < times; ++i) text += letter;
        return Letters::AreAtMost(300, text);
    };
    const std::string hindi = "क्षि", flag = "🇳🇵", family = "👩‍👩‍👧‍👦";
    for (const std::string& letter : {std::string("a"), std::string("ю"), std::string("龍"), flag}) {
        EXPECT_TRUE(isRight(letter, 300)) << letter;
        EXPECT_FALSE(isRight(letter, 301)) << letter;
    }
    // 150 of these are 600 code points, so a count of code points would refuse them.
    EXPECT_TRUE(isRight(hindi, 150));
    // One family takes 25 bytes, four people and three joiners, so 140 of them take 3500 bytes and
    // are accepted. The 300 families of the next check would be few enough as letters, but their
    // 7500 bytes are too many.
    EXPECT_TRUE(isRight(family, 140));
    EXPECT_FALSE(isRight(family + family, 150)) << "8 KB";
}

TEST_F(LimitsTest, PasswordsOfRefusedSignUpsAreNotHashed) {
    std::filesystem::create_directory(Folder / "other");
    // A vault of its own, apart from the one of the running server, so that the accounts can be
    // asked without a request.
    Vault vault(Folder / "other", [](const auto&) { return Content(); });
    Accounts accounts(vault);
    accounts.Create("Ann", "ann@example.org", "owl");
    // Counts the passwords that would have to be hashed for a call. Hashing is slow by design, so
    // a call that is refused anyway should not cost it.
    const auto passwords = [&](const std::string& action, const std::string& name, const std::string& email) {
        Call call;
        call.Values = {{"a", action},
                       {"devid", "phone"},
                       {"newusername", name},
                       {"newemail", email},
                       {"newpassword", "crow"}};
        return PasswordsOf(accounts, call).size();
    };
    EXPECT_EQ(passwords("initial", "Ben", "ben@example.org"), 1u);
    // Here the email is taken. Below, the name is not allowed, and then the name is taken with
    // another email.
    EXPECT_EQ(passwords("initial", "Ben", "ann@example.org"), 0u);
    EXPECT_EQ(passwords("initial", "!", "ben@example.org"), 0u);
    EXPECT_EQ(passwords("initial", "Ann", "ben@example.org"), 0u);
    // Name and email both match the existing account, so this may be the same sign-up sent again,
    // and its password has to be checked.
    EXPECT_EQ(passwords("initial", "Ann", "ann@example.org"), 1u) << "she may have missed the reply";
    EXPECT_EQ(passwords("initial", "Ann" + std::string(7000, ' '), "ben@example.org"), 0u);
    EXPECT_EQ(passwords("updateCredentials", "Ben", "ben@example.org"), 0u) << "nobody has signed it";
}

TEST_F(LimitsTest, TheOldestLoadsAndRepliesAreForgottenFirst) {
    OtherDevices devices;
    // She loads before all others, so hers is the oldest load when the later ones come.
    devices.NoteLoad(2, "hers");
    for (const char* device : {"phone", "tablet"}) devices.NoteLoad(1, device);
    // The tablet has loaded but not heard of these changes. They are too many to keep, so it
    // cannot be told what it has missed. Player 2 is not affected by them.
    for (int change = 0; change < 60'000; ++change) devices.NoteChange(1, "phone", {std::to_string(change)});
    EXPECT_FALSE(devices.MissedBy(1, "tablet")) << "it has to load anew";
    EXPECT_TRUE(devices.MissedBy(2, "hers")) << "whatever he changes, and however long ago she has loaded";
    // Nearly 20,000 other players load, which pushes out the oldest load, while the latest one
    // stays.
    for (int player = 3; player < 20'000; ++player) devices.NoteLoad(player, "his");
    EXPECT_FALSE(devices.MissedBy(2, "hers"));
    EXPECT_TRUE(devices.MissedBy(19'999, "his"));

    constexpr int Now = 1'000'000;
    Replies replies(Now - 1000);
    const auto order = [](int number) {
        Call call;
        call.Values["netID"] = std::to_string(number);
        return call;
    };
    // The replies take 30 MB together, more than is kept. Ten players share a second: players 0 to
    // 9 have theirs at Now - 100, and player 299 at Now - 71.
    for (int player = 0; player < 300; ++player)
        replies.Keep(player, order(7), std::string(100'000, 'a'), Now - 100 + player / 10);
    EXPECT_EQ(replies.Tell(0, "7", Now), "0");
    // Order 8 was never kept. If it may be 100 seconds old, its reply could be among the forgotten
    // ones, so the answer stays open. With 99 seconds it is younger than those, and the answer is
    // a clear "never".
    EXPECT_EQ(replies.Tell(0, "8", Now, 100), "0") << "it may be forgotten, too";
    EXPECT_EQ(replies.Tell(0, "9", Now, 99), "never");
    EXPECT_GT(replies.Tell(299, "7", Now).size(), 100'000u);
}

TEST_F(LimitsTest, NumbersAreKeptToTheLastDigit) {
    // The second number is above 2^53 and odd, so a double could not hold it exactly. Reading or
    // printing numbers as doubles would change its last digits.
    for (const std::int64_t number :
         {4'294'967'296, 42'246'816'444'068'343, 9'223'372'036'854'775'807, -9'223'372'036'854'775'807})
        EXPECT_EQ(Json::Parse(Json(number).Print()).Int(), number);
}

// Runs for ten seconds, or for QUILLVANE_REQUESTS requests.
TEST_F(LimitsTest, RandomNumbersInRequestsNeitherCrashTheServerNorMakePlayersRich) {
    Ann.SignUp("Ann");
    Enrich(Ann.UserID);
    const auto start = std::chrono::steady_clock::now();
    // Without the variable, or if it is not a number, `wanted` is 0 and the time decides.
    const char* given = std::getenv("QUILLVANE_REQUESTS");
    const int wanted = given ? std::atoi(given) : 0;
    const auto isOver = [&](int done) {
        return wanted ? done >= wanted : std::chrono::steady_clock::now() - start > std::chrono::seconds(10);
    };
    const auto owned = [&](const char* kind) { return Json::Parse(FileOf(Ann.UserID))[kind].Int(); };
    // Measured after Enrich(), so that the bounds below apply to what the requests themselves
    // bring in.
    const std::int64_t gold = owned("gold"), gems = owned("gems");
    for (int done = 0; !isOver(done); ++done) {
        const Form& form = Any(Forms);
        const Values wish = Wish(form);
        const Json reply = Ann.Play(form.Action, wish);
        // The whole request goes into the message of a failure, so that it can be sent again by
        // hand.
        std::string sent = form.Action;
        for (const auto& [key, value] : wish) sent += " " + key + "=" + value;
        ASSERT_TRUE(reply.IsObject()) << sent;
        ASSERT_NE(reply["error"].Text(), "SERVER") << sent;
        // Without a valid session, all further requests would be refused early and test nothing.
        ASSERT_NE(reply["error"].Text(), "SESSION") << sent;
        // Looks at the profile after the first request and then after each hundredth. If a bound
        // is broken there, the request in the message is the last one sent, and the cause may be
        // any since the look before.
        if (done % 100 != 0) continue;
        // Rewards are small, so a rich player means a fault.
        ASSERT_LE(owned("gold"), gold + 100'000) << sent;
        ASSERT_LE(owned("gems"), gems + 10'000) << sent;
        const Json cards = Json::Parse(FileOf(Ann.UserID))["cards"];
        for (const auto& [card, copies] : cards.AsMembers()) ASSERT_LE(copies.At(0).Int(), 10'000) << sent;
    }
}

}  // namespace
