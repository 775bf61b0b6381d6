/*
 * Checks the saved key and value records, the coding of dates, timers and points that return with
 * time. Every test starts with its own data folder and a reset clock. The clock moves only when a
 * test advances it, so spans of hours can be checked exactly and two readings of the present time
 * are equal.
 */
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "foundation/device/SaveObject.h"
#include "foundation/time/Timer.h"
#include "support/ExpectedLog.h"
#include "support/OwnFolder.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace {

class DeviceTest : public testing::Test {
  protected:
    void SetUp() override {
        engine::SetDataFolder(Folder);
        engine::Clock::Reset();
    }
    const OwnFolder Folder{};
};

TEST_F(DeviceTest, RecordsReadBackWhatTheyWrote) {
    SaveObject record("rnetwork");
    record.SetInt("uid", 7);
    record.SetBool("on", true);
    record.SetList("list", std::vector{3, 1, 2});
    record.SetDictionary("map",
                         engine::OrderedMap<std::string, std::string>{{"server", "live"}, {"fps", "30"}});
    record.SetDateTime("date", DateTime::UtcNow());
    record.SetString("name", "Ann");
    // "=" separates key and value in the stored text, so it is refused inside a value. The earlier
    // "Ann" has to survive the failed call.
    EXPECT_THROW(record.SetString("name", "x=y"), engine::Fault);
    record.Save();
    const auto read = SaveObject::Load("rnetwork");
    ASSERT_TRUE(read);
    EXPECT_EQ(read->ToString(), record.ToString());
    EXPECT_EQ(read->GetString("name"), "Ann");
    EXPECT_EQ(read->GetList<int>("list"), (std::vector{3, 1, 2}));
    // Values are stored as text, so a table written with strings can be read back as integers.
    EXPECT_EQ((read->GetDictionary<std::string, int>("map").Get("fps")), 30);
    EXPECT_EQ(read->GetDateTime("date"), DateTime::UtcNow());
    EXPECT_FALSE(SaveObject::Load("never"));
    EXPECT_TRUE(SaveObject::Load("never", true));
}

TEST_F(DeviceTest, DamagedPartsOfARecordAreSkipped) {
    // "b=2=3" has two separators, "c" has none and one part is empty, so all three are dropped.
    // "d=" stays as a key with an empty value, for which GetInt returns its default of -1.
    const SaveObject record("k", "a=1;b=2=3;c;;d=;e=x");
    EXPECT_EQ(record.ToString(), "a=1;d=;e=x");
    EXPECT_EQ(record.GetInt("d"), -1);
    EXPECT_EQ(record.GetInt("e", 7), 7);
    EXPECT_TRUE(ExpectedLog::Has("The record k is damaged at e"));
    EXPECT_TRUE(record.HasKey("d"));
    try {
        SaveObject("rnetwork").SetString("skey", "00ff=");
        FAIL();
    } catch (const engine::Fault& fault) {
        // The message names the key but shows *** instead of the value.
        EXPECT_STREQ(fault.what(), "Illegal character in SaveObject string: skey :: ***");
    }
}

TEST_F(DeviceTest, LocalDatesReadBackEastOfGreenwich) {
    const char* zone = getenv("TZ");
    // Copied because setenv may invalidate the text that getenv returned.
    const std::string before = zone ? zone : "";
    // POSIX counts zones westwards, so -2 means two hours ahead of Greenwich.
    setenv("TZ", "EAST-2", 1);
    tzset();
    const DateTime now{engine::Clock::LocalNow(), DateTime::Kind::Local}, never{0, DateTime::Kind::Local};
    EXPECT_LT(now.ToCode(), 0);
    EXPECT_EQ(DateTime::FromCode(now.ToCode()), now);
    // Zero local ticks lie two hours before zero in universal time. The result must not wrap round
    // to a far future date.
    EXPECT_LT(DateTime::FromCode(never.ToCode()).Ticks, now.Ticks);
    // The zone belongs to the whole process. EXPECT checks carry on after a failure, so this
    // restoration is still reached.
    zone ? setenv("TZ", before.c_str(), 1) : unsetenv("TZ");
    tzset();
}

TEST_F(DeviceTest, TimersEndAndCanBeExtended) {
    Timer timer;
    EXPECT_LT(timer.Remaining(), -1e9f);
    EXPECT_FALSE(timer.IsRunning());
    timer.StartTimer(86400, 1200);
    // 1200 of 86400 seconds remain, which is 0.0139.
    EXPECT_NEAR(timer.RemainingRatio(), 0.0139f, 1e-4f);
    EXPECT_TRUE(timer.IsRunning());
    engine::Clock::Advance(1201);
    EXPECT_FALSE(timer.IsRunning());
    EXPECT_TRUE(timer.IsStarted());
    EXPECT_LT(timer.EndTime, static_cast<float>(engine::Clock::UnscaledTime()));
    // The extension counts from the old end, now one second past: -1 + 600 = 599.
    timer.AddToTimer(600);
    EXPECT_NEAR(timer.Remaining(), 599, 0.01f);
    EXPECT_FALSE(Timer(100, 50).IsRunning());
    EXPECT_EQ(Timer(std::numeric_limits<float>::infinity()).EndDateTime, engine::Clock::MaxDate);
    EXPECT_EQ(RefreshTimer(12.2).InitialTimeToRefresh, 13);
}

TEST_F(DeviceTest, PointsComeBackStepByStep) {
    TimeResource points;
    points.Update(engine::Json::Parse(R"({"m":5,"i":3600,"p":2,"t":0})"));
    engine::Clock::Advance(3.5 * 3600);
    EXPECT_EQ(points.Points(), 5);
    EXPECT_NEAR(points.Remaining(), 1800, 1);
    // Update starts a new count from the present clock. Six hours since the reset would leave no
    // half hour over, but the 2.5 hours since this call do.
    points.Update(engine::Json::Parse(R"({"m":5,"i":3600,"p":2,"t":0,"ty":"fixed"})"));
    engine::Clock::Advance(2.5 * 3600);
    EXPECT_EQ(points.PointsFromMax(), 0);
    EXPECT_NEAR(points.Remaining(), -1800, 1);
    points.Update(engine::Json::Parse(R"({"m":2147483647,"i":1,"p":-9,"t":2147483647})"));
    EXPECT_EQ(points.Points(), 2147483637);  // counted at once, not one by one
}

}  // namespace
