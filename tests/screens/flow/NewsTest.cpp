// Compares a game that has stayed open with one that has just been started.
#include "AccountTest.h"
#include "foundation/text/Util.h"
#include "state/campaign/ServerArea.h"
#include "state/cards/ServerHero.h"
#include "state/quests/ServerQuests.h"
#include "state/war/ServerWar.h"

namespace {

constexpr int Hour = 3600, Day = 24 * Hour;

class NewsTest : public AccountTest {
  protected:
    using Hub = Quillvane::GameManager;

    // Both the first start and each later comparison go through here, so a restarted client always
    // begins with a short refresh interval and no waiting messages.
    static void StartAnew() {
        engine::Scenes::Load("maingame");
        Frames(10);
        ASSERT_TRUE(Until([] { return Hub::Instance && Hub::Instance->ReadyToPlay(); }));
        Hub::Instance->InfoRefreshInterval = 0.5F;
        // Marks the messages as shown until none is left, so one that the test finds after Pass()
        // came while the game was open.
        while (const auto message = Hub::Instance->Messages.GetMessage())
            Hub::Instance->Messages.MessageShownCorrectly(*message);
    }
    // A count of whole days on the server's clock, so it changes at midnight and not 24 hours
    // after a start.
    static int64_t Today() { return Util::ToEpoch(VaneNetwork::ServerNow()) / Day; }
    // Lets the time pass for server and client, and waits until the client has refreshed its data.
    void Pass(int seconds) const {
        int replies = 0;
        Server.Control("clock", fmt::format(R"({{"seconds":{}}})", seconds));
        engine::Clock::Miss(seconds);
        VaneNetwork::Instance->Connector->SubscribePackageReceived.Subscribe(
            *GUIRoot::Instance,
            [&](VanePackage& reply) { replies += reply.QueryValues().Get("a") == "infoRefresh"; });
        // One reply would not do, as it may answer a request sent before the clocks moved.
        EXPECT_TRUE(Until([&] { return replies > 2; }));
        // The first handler refers to the local `replies` and must not outlive this call. This
        // relies on a second subscription by the same owner taking its place.
        VaneNetwork::Instance->Connector->SubscribePackageReceived.Subscribe(*GUIRoot::Instance,
                                                                             [](VanePackage&) {});
    }
    static std::string Known() {
        // Rounds to steps of ten minutes, so that the seconds between two snapshots rarely matter:
        // 3590 and 3605 both give 6. Without a timer it is -1.
        const auto left = [](const std::shared_ptr<Timer>& timer) {
            return timer ? std::lround(timer->Remaining() / 600) : -1;
        };
        std::string known;
        for (const auto& [id, area] : Campaign().Areas)
            known += fmt::format("{}: {} of {}, closes in {}\n", area->Name, area->AttemptsDone,
                                 area->AttemptsMax, left(area->ExpireTimer));
        for (const auto& [id, hero] : Campaign().Heroes)
            known += fmt::format("{}: {} injuries\n", hero->Name, hero->Injuries);
        if (const auto event = Hub::Quests()->GetCurrentEvent())
            known += fmt::format("{} ends in {}\n", event->ID, left(event->Deadline));
        const ServerWar& war = *Hub::War();
        return known + fmt::format("war: {}, {}, {} raids, ends in {}\nattacks: {}, {}", war.Score, war.Rank,
                                   war.DefenseList.size(), left(war.WarWeeklyDeadline),
                                   Campaign().TimePointsWar.Points(), Campaign().TimePointsClan.Points());
    }
};

TEST_F(NewsTest, AnOpenGameShowsTheSameAsANewlyStartedOne) {
    std::string areas;
    for (int area = 1; area < 20; ++area)
        areas += fmt::format(R"({}"{}":{{"won":1,"done":1,"open":1,"tries":{{"day":{},"n":3}}}})",
                             area > 1 ? "," : "", area, Today());
    Profile(R"(,"notes":{"battles":3},"areas":{)" + areas + "}");
    StartAnew();
    // The spans add up, to three days and eight hours at the end. Whether the single hours reach a
    // new day depends on the time of the run, hence the comparison of day numbers below.
    for (const int span : {Hour, Day, 2 * Day, 7 * Hour}) {
        const int64_t day = Today();
        Pass(span);
        const std::string open = Known();
        // Has to be read before StartAnew(), which empties the queue.
        const auto message = Hub::Instance->Messages.GetMessage();
        EXPECT_EQ(message && message->Type == "dailyLogin", Today() > day) << "the new day's";
        StartAnew();
        EXPECT_EQ(open, Known()) << "after " << span / Hour << " hours";
    }
}

}  // namespace
