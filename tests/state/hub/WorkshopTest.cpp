/*
 * Checks how crafting jobs and rewarded videos behave when the server agrees, refuses, answers
 * late or sends nothing usable. Some tests take the fixture's loose Job through selection, start,
 * skip and claim, and play a refusal with DoRollback on the package followed by RollbackClientJob.
 * Others feed JSON to the workshop, let frames pass and count the requests. The video tests put
 * Cinema in the platform's place and read the order of the callbacks from a string.
 */
#include "state/ads/ServerAds.h"
#include "state/cards/ServerCard.h"
#include "state/crafting/ServerCrafting.h"
#include "state/crafting/ServerRecipes.h"
#include "support/CardTexts.h"
#include "support/ExpectedLog.h"
#include "support/Hub.h"

namespace {

using Status = ServerCraftingJob::JobStatus;
using Type = ServerCraftingJob::JobType;

class WorkshopTest : public HubTest {
  protected:
    void SetUp() override {
        HubTest::SetUp();
        Connect();
        Hub->ServerRecipes = std::make_shared<ServerRecipes>();
        // The place in the list is the rarity of the target, counted from 0: rarity 1 takes 300
        // seconds, and rarity 3 lies past the end.
        Hub->ServerRecipes->TimeToCraftAbility = {60, 300, 1800};
        Hub->ServerRecipes->TimeToCraftDismantle = 30;
        Hub->ServerCrafting = Workshop = &engine::Object::Create("Workshop").Add<ServerCrafting>();
        Job.Status = Status::Idle;
        NetRollback::Use(Campaign);
    }
    void TearDown() override {
        // Unset before the base class cleans up, so that NetRollback does not keep this test's
        // campaign for the next one.
        NetRollback::Use(nullptr);
        HubTest::TearDown();
    }
    // Field 27 counts all copies and field 28 the upgraded ones among them: Own(2, 5, 3) has two
    // plain copies. The campaign holds the returned card itself, so a test sees in it what a step
    // takes or gives.
    std::shared_ptr<ServerCard> Own(int id, int number, int upgraded = 0, int rarity = 0) {
        const auto card = std::make_shared<ServerCard>(TextNode(BoltWith({{0, std::to_string(id)},
                                                                          {1, std::to_string(id)},
                                                                          {8, std::to_string(rarity)},
                                                                          {27, std::to_string(number)},
                                                                          {28, std::to_string(upgraded)}})));
        Campaign->Cards.Set(id, card);
        return card;
    }
    // A job takes its price in gold as one more card, with the amount in NumberRequired, not in
    // Number.
    static std::shared_ptr<ServerCard> Gold(int amount) {
        const auto gold = std::make_shared<ServerCard>(ServerCard::CardType::Gold);
        gold->MainType = CardMainType::Money;
        gold->SubType = CardSubType::Gold;
        gold->NumberRequired = amount;
        return gold;
    }

    ServerCrafting* Workshop = nullptr;
    ServerCraftingJob Job{};
};

TEST_F(WorkshopTest, CraftingTakesThreeCardsAndAutomaticDismantlingUpTo100) {
    const auto card = Own(1, 9, 5);
    Job.Type = Type::Craft;
    // A fourth pick fails although nine copies are owned, so the limit is the job's. Removing a
    // card makes room for one more.
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(Job.SelectInCard(card));
    EXPECT_FALSE(Job.SelectInCard(card));
    EXPECT_TRUE(Job.RemoveCard(1));
    EXPECT_FALSE(Job.RemoveCard(7));
    EXPECT_TRUE(Job.SelectInCard(card));
    EXPECT_EQ(Job.CountInCards(), 3);

    // The three cards stay selected when the type changes, so the next pick is the fourth.
    Job.Type = Type::Dismantle;
    EXPECT_TRUE(Job.SelectInCard(card));
    Own(2, 9, 3);
    EXPECT_TRUE(Job.SelectDismantleAuto());
    EXPECT_EQ(Job.CountInCards(), 4);
    // With 400 more copies the selection stops at 100 cards.
    Own(3, 400, 4);
    Job.SelectDismantleAuto();
    EXPECT_EQ(Job.CountInCards(), 100);
}

// Each step changes money, cards and the job at once. If the server refuses it, all of them are restored.
TEST_F(WorkshopTest, EveryStepCanBeTakenBack) {
    const auto vellum = Own(1, 5), bolt = Own(2, 1);
    // Reads the live values at each call, in the order that the expected lists below follow.
    const auto amounts = [&] {
        return std::vector<int>{Campaign->Gold, Campaign->Gold2, vellum->Number, bolt->Number,
                                static_cast<int>(Job.Status)};
    };
    Campaign->Gold = 800;
    Campaign->Gold2 = 100;
    Rules->SkipCraftingGemsPerHourFirst = 60;
    vellum->NumberRequired = 2;
    Job.Type = Type::Craft;
    Job.CardsIn = {vellum, Gold(500)};
    // A separate card, so that setting its Number leaves the owned bolt alone.
    Job.TargetCard = std::make_shared<ServerCard>(*bolt, false);
    Job.TargetCard->Number = 1;
    ASSERT_TRUE(Job.ValidForSubmit());

    // Runs the step twice: the first time it is refused and all five values must return, the
    // second time it stays. Each call therefore starts from the results of the one before.
    const auto tryOut = [&](auto&& step, const std::vector<int>& expected) {
        const std::vector<int> before = amounts();
        const PackagePointer refused = VanePackage::Make("play", OrderKind::Once),
                             taken = VanePackage::Make("play", OrderKind::Once);
        step(*refused);
        EXPECT_EQ(amounts(), expected);
        refused->DoRollback();
        Workshop->RollbackClientJob(0, Job);
        EXPECT_EQ(amounts(), before);
        step(*taken);
        // Does by hand what a confirming answer does: the state saved for a refusal is dropped.
        Job.RollbackVersion = nullptr;
    };
    // Starting pays at once: 800 - 500 = 300 gold and 5 - 2 = 3 vellum. The bolt stays at 1 until
    // the claim.
    tryOut([&](VanePackage& package) { Job.ClientStartCrafting(package); }, {300, 100, 3, 1, 2});
    EXPECT_EQ(Job.CardsIn.size(), 1u);
    tryOut([&](VanePackage& package) { Job.ClientStartSkipping(package); }, {300, 98, 3, 1, 2});
    // Skipping has taken 2 of Gold2 but left the status as it was, so the test ends the job
    // itself.
    Job.Status = Status::Done;
    tryOut([&](VanePackage& package) { Job.ClientClaim(package); }, {300, 98, 3, 2, 1});
}

TEST_F(WorkshopTest, ARefusedUpgradeGivesItsCopiesBack) {
    const auto bolt = Own(2, 5, 3);
    Job.Type = Type::Upgrade;
    for (int i = 0; i < 3; ++i) Job.SelectInCard(bolt);
    Job.TargetCard = std::make_shared<ServerCard>(*bolt, false);
    Job.TargetCard->IsUpgrade = true;
    Job.TargetCard->NumberUpgraded = 1;
    EXPECT_FALSE(Job.ValidForSubmit()) << "two copies are not upgraded yet, it takes three";
    // Six copies less three upgraded ones are three plain ones, just enough.
    bolt->Number = 6;
    ASSERT_TRUE(Job.ValidForSubmit());

    const PackagePointer refused = VanePackage::Make("play", OrderKind::Once);
    Job.ClientStartCrafting(*refused);
    EXPECT_EQ(bolt->Number, 4);
    refused->DoRollback();
    Workshop->RollbackClientJob(0, Job);
    EXPECT_EQ(bolt->Number, 6);
    EXPECT_EQ(Job.TargetCard->NumberUpgraded, 1) << "the card shows its upgraded face";
}

TEST_F(WorkshopTest, ARefusalTakesBackAllCardsThatWereAddedToAJob) {
    const auto vellum = Own(1, 5);
    // The job already holds two vellum for one card. Each further card takes two more from the
    // owned vellum and adds the 600 seconds of "ct" to the 100 that are left.
    Job.UpdateFromJSON(engine::Json::Parse(R"({"st":"Working","ty":"Craft","t":100,"ct":600,"m":1,"c":[")" +
                                           BoltWith({{0, "1"}, {27, "2"}}) + R"("],"rc":")" +
                                           BoltWith({{27, "1"}}) + "\"}"));
    // One package collects both increases, so a single rollback undoes them together: the vellum
    // goes from 5 - 2 - 2 = 1 back to 5, and the timer from 100 + 2 * 600 = 1300 back to 100.
    const PackagePointer refused = VanePackage::Make("play", OrderKind::Once);
    EXPECT_TRUE(Job.IncreaseTargetCardNumber(*refused));
    EXPECT_TRUE(Job.IncreaseTargetCardNumber(*refused));
    EXPECT_FALSE(Job.IncreaseTargetCardNumber(*refused)) << "one vellum is left, it takes two";
    EXPECT_EQ(Job.ResultCard->Number, 3);
    EXPECT_NEAR(Job.JobTimer->Remaining(), 1300, 1);
    refused->DoRollback();
    Workshop->RollbackClientJob(0, Job);
    EXPECT_EQ(vellum->Number, 5);
    EXPECT_EQ(Job.ResultCard->Number, 1);
    EXPECT_NEAR(Job.JobTimer->Remaining(), 100, 1);
}

TEST_F(WorkshopTest, RareCardsTakeLongerAndEpicOnesNeedAConfirmation) {
    // Four times, so that an upgrade of rarity 3 has one, unlike crafting.
    Hub->ServerRecipes->TimeToCraftUpgrade = {10, 20, 40, 80};
    const auto plain = Own(1, 1), rare = Own(2, 1, 0, 1), epic = Own(3, 1, 0, 3), armour = Own(4, 1, 0, 2);
    armour->Type = ServerCard::CardType::EquipmentArmor;
    struct Case {
        Type Kind;
        RecordList<ServerCard> In;
        std::shared_ptr<ServerCard> Target;
        int Seconds;
        bool Asks;
    };
    // The target's rarity picks the time: plain into rare takes 300 seconds. Dismantling takes 30
    // for the whole job, and a null among its cards is passed over. An epic card asks for
    // confirmation as a target, and also as a card to dismantle.
    const Case cases[] = {{Type::Craft, {plain}, nullptr, 0, false},
                          {Type::Craft, {plain}, rare, 300, false},
                          {Type::Craft, {plain}, epic, 0, true},  // no time is set for epic cards
                          {Type::Dismantle, {plain, nullptr, epic}, nullptr, 30, true},
                          {Type::Upgrade, {rare, rare, rare}, rare, 20, false},
                          {Type::Upgrade, {epic, epic, epic}, epic, 80, true},
                          {Type::None, {plain}, nullptr, 15, false},
                          {Type::None, {plain, armour}, nullptr, 1280, false}};
    for (const Case& one : cases) {
        Job.Type = one.Kind;
        Job.CardsIn = one.In;
        Job.TargetCard = one.Target;
        EXPECT_EQ(Job.CalcCraftTime(), one.Seconds) << engine::EnumName(one.Kind);
        EXPECT_EQ(!Job.NeedConfirm().empty(), one.Asks) << engine::EnumName(one.Kind);
    }
}

TEST_F(WorkshopTest, JobsFollowTheServerAndTheClock) {
    std::string story;
    // Writes slot, status and a mark for `changed`, so one string shows the order and the number
    // of the calls.
    Workshop->CraftingJobUpdated.Add([&](ServerCraftingJob& job, int32_t slot, Status, bool changed, bool) {
        story += std::to_string(slot) + engine::EnumName(job.Status) + (changed ? "! " : " ");
    });
    // 300 seconds are left, but three cards at 600 each make 1800, which becomes the timer's
    // Duration.
    const std::string working =
        R"({"st":"working","ty":"Craft","t":300,"ct":600,"m":1,"rc":")" + BoltWith({{27, "3"}}) + "\"}";
    // The null causes no call, and the job after it keeps slot 2.
    Workshop->UpdateFromJSON(engine::Json::Parse(R"({"cj":[{"st":"Idle"},null,)" + working + "]}"));
    EXPECT_EQ(story, "0Idle! 2Working! ");
    EXPECT_EQ(Workshop->Jobs[2]->JobTimer->Duration, 1800);
    // One frame of 301 seconds passes the 300 that are left. The client sets the job to Done
    // without word from the server, then asks for the server's view with "craftupdate".
    Frames(1, 301);
    Frames();
    EXPECT_EQ(story, "0Idle! 2Working! 2Done! ");
    ASSERT_NE(Sent("a", "craftupdate"), nullptr);
    Answer(R"({"error":"X"})");
    Frames();
    EXPECT_FALSE(Workshop->Ready);

    // The player takes the card, and the server refuses; neither keeps the workshop from asking again.
    ServerCraftingJob& done = *Workshop->Jobs[2];
    // UnclaimedCards follows the job both ways: the claim clears it, and the rollback sets it
    // again.
    done.ClientClaim(*VanePackage::Make("play", OrderKind::Once));
    Workshop->UpdateClientJob(2, done);
    EXPECT_FALSE(Workshop->UnclaimedCards);
    Workshop->RollbackClientJob(2, done);
    EXPECT_TRUE(Workshop->UnclaimedCards);
    // Counted before the wait, so the check below finds exactly one new request.
    const size_t sent = Connector->Sent.size();
    Frames(1, 601);
    Frames();
    EXPECT_EQ(Connector->Sent.size(), sent + 1);
}

TEST_F(WorkshopTest, JobsThatTheServerLeavesOutAreIdle) {
    EXPECT_EQ(Workshop->JobIn(0), nullptr) << "it has not told any yet";
    // Three ways to leave a job out: null, an object without fields, and a list that ends before
    // slot 2.
    Workshop->UpdateFromJSON(engine::Json::Parse(R"({"cj":[null,{}]})"));
    for (const int place : {0, 1, 2}) EXPECT_EQ(Workshop->JobIn(place)->Status, Status::Idle) << place;
}

TEST_F(WorkshopTest, WithoutATimePerCardTheTimerStartsWithTheTimeLeft) {
    // Without "ct" there is no total to reckon, so "t" serves as the Duration.
    Workshop->UpdateFromJSON(engine::Json::Parse(R"({"cj":[{"st":"Working","ty":"Dismantle","t":300}]})"));
    EXPECT_EQ(Workshop->Jobs[0]->JobTimer->Duration, 300);
}

TEST_F(WorkshopTest, AJobThatTheServerHasNotEndedYetIsAskedForWithPauses) {
    // No time is left, yet the server still says Working. The client waits a little before it
    // asks, rather than asking at once or in each frame.
    const engine::Json late = engine::Json::Parse(R"({"cj":[{"st":"Working","ty":"Craft","t":0,"ct":600}]})");
    Workshop->UpdateFromJSON(late);
    const size_t sent = Connector->Sent.size();
    Frames(2);
    EXPECT_EQ(Connector->Sent.size(), sent);
    Frames(2);
    EXPECT_EQ(Connector->Sent.size(), sent + 1);
}

TEST_F(WorkshopTest, AnAnswerFromBeforeAClaimDoesNotBringTheCardBack) {
    // A reply carries the jobs inside "craft", while UpdateFromJSON takes the inner part alone.
    const auto tell = [](const std::string& job) { return R"({"craft":{"cj":[)" + job + "]}}"; };
    const std::string done = R"({"st":"Done","ty":"Craft","rc":")" + BoltWith({{27, "1"}}) + "\"}";
    Workshop->UpdateFromJSON(engine::Json::Parse(tell(done))["craft"]);
    // This request is still open when the next line empties the slot, so its answer tells of the
    // time before. Taking it over would show the claimed card again.
    Workshop->RefreshCrafting();
    Workshop->UpdateJobFromJSON(0, engine::Json::Parse(R"({"st":"Idle"})"));
    Answer(tell(done));
    EXPECT_EQ(Workshop->Jobs[0]->Status, Status::Idle);
    const size_t sent = Connector->Sent.size();
    Frames(5);
    EXPECT_EQ(Connector->Sent.size(), sent + 1) << "it is asked for anew";
    Answer(tell(R"({"st":"Idle"})"));
    EXPECT_TRUE(Workshop->Ready);
}

TEST_F(WorkshopTest, AJobStaysEmptyWhenItsClaimIsConfirmed) {
    Job.Status = Status::Done;
    Job.ResultCard = Own(2, 1);
    Job.ClientClaim(*VanePackage::Make("play", OrderKind::Once));
    // An idle job may still come with a card in "c". It is not taken over.
    Job.UpdateFromJSON(engine::Json::Parse(R"({"st":"Idle","c":["5|5|X"]})"));
    EXPECT_TRUE(Job.CardsIn.empty());
    EXPECT_EQ(Job.RollbackVersion, nullptr);
}

// ---- videos -----------------------------------------------------------------------------------------------

struct Cinema : engine::RewardedVideoService {
    // Static, because Use takes the service over and the test still has to end the video and read
    // the view. An empty Done means that no video runs.
    static inline std::function<void(Outcome)> Done{};
    static inline std::string View{};
    void Initialise(const std::string&) override {}
    // "rwc" plays a slot that the server offers while the platform has no video for it.
    bool IsReady(const std::string& placement) const override { return placement != "rwc"; }
    bool IsShowing() const override { return Done != nullptr; }
    void Show(const std::string&, const std::string& view, std::function<void(Outcome)> done) override {
        View = view;
        Done = std::move(done);
    }
};

TEST_F(WorkshopTest, VideosAreAskedForAgainWhenTheAnswerIsLost) {
    auto& ads = engine::Object::Create("Ads").Add<ServerAds>();
    ads.UpdateFromJSON(engine::Json::Parse(R"({"nts":5,"slots":[]})"));
    Frames(2, 6);
    for (size_t asked = 1; asked <= 3; ++asked) {
        ASSERT_EQ(Connector->Sent.size(), asked);
        Answer("broken");
        // 500 seconds bring no request and 110 more bring one, so the pause after an unreadable
        // answer lies between 500 and 610 seconds. It does not grow after the second failure.
        Frames(5, 100);
        EXPECT_EQ(Connector->Sent.size(), asked);
        Frames(1, 110);
    }
}

TEST_F(WorkshopTest, OnlyAWholeVideoIsRewarded) {
    using Outcome = engine::RewardedVideoService::Outcome;
    engine::RewardedVideoService::Use(std::make_unique<Cinema>());
    auto& ads = engine::Object::Create("Ads").Add<ServerAds>();
    std::string story;
    // The callbacks run in later frames and write through a reference, so `story` has to outlive
    // the videos.
    const auto show = [&](const char* slot) {
        return ads.ShowRewardedVideo(slot,
                                     {.Granted = [&](VanePackage&) { story += "granted "; },
                                      .Failed = [&] { story += "failed "; },
                                      .Ended = [&](bool whole) { story += whole ? "whole " : "cut "; },
                                      .Rewarded = [&](bool yes) { story += yes ? "rewarded " : "not "; }});
    };
    // A show that returns false calls none of the callbacks, so it leaves no word in the story.
    EXPECT_FALSE(show("std"));
    ads.UpdateFromJSON(engine::Json::Parse(R"({"slots":["std","rwc"]})"));
    EXPECT_FALSE(show("rwc"));
    // Three answers without a video: the id "0", no id, and an error.
    for (const char* refusal : {R"({"rewardVid":"0"})", "{}", R"({"error":"X"})"}) {
        ASSERT_TRUE(show("std"));
        // The first request is still open, and no second one is accepted until it is settled.
        EXPECT_FALSE(show("std"));
        Answer(refusal);
        Frames();
    }
    EXPECT_EQ(story, "failed failed failed ");
    for (const Outcome outcome : {Outcome::Skipped, Outcome::Finished}) {
        ASSERT_TRUE(show("std"));
        Answer(R"({"rewardVid":"v1","slot":"std"})");
        Frames();
        // Checked in both rounds: the skipped video of the first has sent no "complVid" by the
        // second, so the one found after the loop is from the finished video.
        EXPECT_EQ(Sent("type", "complVid"), nullptr);
        EXPECT_EQ(Cinema::View, "v1");
        Cinema::Done(outcome);
    }
    ASSERT_NE(Sent("type", "complVid"), nullptr);
    EXPECT_EQ(Sent("type", "complVid")->QueryValues().Get("aid"), "v1");
    EXPECT_EQ(story, "failed failed failed granted cut not granted whole ");
    // The reward is told once the server has answered, not when the video ends.
    AnswerWithoutNews();
    Frames();
    EXPECT_TRUE(story.ends_with("whole rewarded "));

    ASSERT_TRUE(show("std"));
    Answer(R"({"rewardVid":"v2","slot":"std"})");
    Frames();
    const auto late = std::exchange(Cinema::Done, nullptr);  // the platform reports the end of the video late
    // With Done moved out, Cinema reports that nothing is showing. After 20 seconds without an
    // outcome the video counts as cut, and the slot is free again.
    Frames(20, 1);
    EXPECT_TRUE(story.ends_with("granted cut not ")) << story;
    EXPECT_TRUE(show("std"));
    // The outcome comes while another video is already asked for, and still counts for "v2". The
    // second call must not claim the reward again.
    late(Outcome::Finished);
    late(Outcome::Finished);
    EXPECT_EQ(Connector->Sent.back()->QueryValues().Get("aid"), "v2") << "its reward comes";
    const size_t sent = Connector->Sent.size();
    AnswerWithoutNews();
    Frames();
    EXPECT_TRUE(story.ends_with("not rewarded ")) << story;
    EXPECT_EQ(Connector->Sent.size(), sent) << "once";
    // Otherwise Cinema would serve the tests that follow.
    engine::RewardedVideoService::Use(nullptr);
}

}  // namespace
