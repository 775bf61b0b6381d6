/*
 * Plays server actions that wait for the player and checks the question, the answer sent and what
 * follows a refusal. OpenBoxes and OpenPanel write each question down through Twins::Tell and keep
 * its reaction in Tap or Decline, which the test calls in the player's place. Both types share the
 * one Tap, so it holds the reaction set last, and it is empty once the box or panel has closed. A
 * test begins an action, reads Shown(), taps, and then passes in the server's reply.
 */
#include "ActionTest.h"

namespace {

// What a tap on the open box or panel does. The test calls it.
std::function<void()> Tap;

struct OpenBoxes : Twins::Boxes {
    void PickCard(const CardPick& pick, std::function<void(const CardPointer&)> picked) override {
        Offer = pick;
        Twins::Tell("pick " + pick.Title + ": " + Twins::Names(pick.Offered));
        // A tap takes the last card offered, or null when none is: Rope and Torch give Torch, and
        // the answer says cardid=8. The callback and card are captured by value, so a copy of Tap
        // can be called after the box has closed.
        Tap = [picked, card = pick.Offered.empty() ? nullptr : pick.Offered.back()] { picked(card); };
    }
    void HidePick() override { Tap = nullptr; }
    void AskClanAgain(const std::string& reason, std::function<void(bool)> answered) override {
        Twins::Tell("clan not asked" + reason);
        Tap = [answered] { answered(true); };
        Decline = [answered] { answered(false); };
    }
    void Pay(const Price& price, std::function<void(bool)> answered) override {
        Twins::Tell(fmt::format("pay {}", price.Gems));
        Tap = [answered] { answered(true); };
        Decline = [answered] { answered(false); };
    }
    void HidePay() override { Tap = nullptr; }
    void HidePack() override { Twins::Tell("no pack"); }

    CardPick Offer{};
    Callback Decline{};
};
struct OpenPanel : Twins::Panel {
    int32_t ModalEnable(Callback tapped, float) override {
        Tap = std::move(tapped);
        return 1;
    }
    void ModalDisable(int32_t) override { Tap = nullptr; }
    void ShowClickToContinue(bool show, const std::string& text) override {
        if (show) Twins::Tell("click " + text);
    }
};

// The first field is the card's number, which answers send as "cardid". Unlike Bridge in the tests
// of orders, these records have no quotes, so each use adds them.
const std::string Rope = "7|31|Rope|a|a|ab|0|rope|0|2|1|x|No|0|Self|Pull.|0|||0|0|||||||1|0||0";
const std::string Torch = "8|32|Torch|a|a|ab|0|torch|0|2|1|x|No|0|Self|Burn.|0|||0|0|||||||3|0||0";

}  // namespace

class ChoiceActionsTest : public ActionTest {
  protected:
    // Tap outlives the fixture and may hold callbacks into the battle, so it is emptied before the
    // base class takes the battle down.
    void TearDown() override {
        Tap = nullptr;
        ActionTest::TearDown();
    }
    // Whether a tap sends a request.
    bool Sends(const std::function<void()>& tap) {
        // Compares the number of requests before and after. An empty callback counts as a tap that
        // sends nothing, since calling it would throw.
        const size_t before = Connector->Sent.size();
        if (tap) tap();
        return Connector->Sent.size() > before;
    }

    // These hide the members of the same names in the base class, so Boxes and Panel below mean
    // the ones that can be tapped.
    OpenBoxes Boxes{};
    OpenPanel Panel{};
};

TEST_F(ChoiceActionsTest, AQuestionIsAskedUntilTheAnswerOrItsTimeLimit) {
    // Exactly the price in the "res" case. With less, a tap would offer gems for sale instead of
    // sending the answer.
    Campaign->Gold2 = 5;
    struct Case {
        std::string Element{}, Asked{}, Answer{}, Refused{};
    };
    // Elements are written without their outer braces, because the loop puts "bid", and later
    // "dtn", in front. In the clan case member 61 lends hero 5, who has Rope, while hero 6 of
    // member 62 has no card; so only Rope is offered, and the answer names user 61.
    for (const auto& [element, asked, answer, refused] :
         {Case{R"("t":"cs","ru":-1,"clanSupport":{"m":{"61":{"un":"Bo","h":5,"hl":9},"62":{"h":6}},
                  "h":{"5":{"cc":")" +
                   Rope + R"(","n":"Ida"},"6":{"n":"Ulf"}}})",
               "pick Clan Support: Rope\n", "t=cs blockid=7 rUserID=61",
               "failed: Support Selection Failed\n"},
          Case{R"("t":"sc","title":"Loot","cards":[")" + Rope + R"(",")" + Torch + R"("])",
               "pick Loot: Rope, Torch\n", "t=sc blockid=7 cardid=8", "failed: Support Selection Failed\n"},
          Case{R"("t":"res","cost":5)", "pay 5\n", "t=res blockid=7 res=1", "message Game Error\n"},
          Case{R"("t":"nacr","cr":{"n":"Chest","i":"crate"})", "cards Acquired Loot: Chest\nclick to open\n",
               "t=nacr blockid=7 claim=1", "no pack\nfailed: Loot claim failed\n"}}) {
        SCOPED_TRACE(element);
        Begin(R"({"bid":"7",)" + element + "}");
        EXPECT_EQ(Shown(), asked);
        // A copy, because Tap itself can be emptied or replaced by the first tap; the copy allows
        // a second one in the same frame.
        const auto tap = Tap;
        EXPECT_TRUE(Sends(tap));
        EXPECT_EQ(LastAnswer(), answer);
        EXPECT_FALSE(Sends(tap)) << "a second tap in one frame";
        Shown();
        Answer(R"({"error":"7","errorShow":1})");
        // After a refusal the same question is put again, so the error is followed by the original
        // lines.
        EXPECT_EQ(Shown(), refused + asked);
        EXPECT_TRUE(Sends(Tap));
        EXPECT_EQ(LastAnswer(), answer);
        // An empty list of actions still counts as acceptance and ends the wait.
        Answer(R"({"actions":[]})");
        EXPECT_FALSE(Board->PerformingActions());
        Frames(2);

        // With "dtn" the wait ends without an answer. The copy taken before that must then send
        // nothing, though it can still be called.
        Begin(R"({"dtn":1,"bid":"7",)" + element + "}");
        const auto late = Tap;
        Wait([&] { return !Board->PerformingActions(); });
        EXPECT_FALSE(Tap) << "nobody waits for the answer any more";
        EXPECT_FALSE(Sends(late));
        Shown();
    }
}

TEST_F(ChoiceActionsTest, WithoutHelpFromHisClanThePlayerFightsAlone) {
    struct Case {
        std::string Reply{};
        bool InClan = true;
    };
    for (const auto& [reply, inClan] :
         {Case{R"({"clanSupport":{"noClan":1}})", false}, Case{R"({"clanSupport":{"m":{},"h":{}}})", true}}) {
        SCOPED_TRACE(reply);
        // The element brings no "clanSupport" data, so the client first requests it and opens the
        // box only after the reply.
        Begin(R"({"t":"cs","bid":7,"err":"Too late"})");
        EXPECT_EQ(Connector->Sent.back()->QueryValues().Get("a"), "clanSupport");
        Answer(reply);
        EXPECT_TRUE(Shown().ends_with("pick Clan Support: \n"));
        EXPECT_EQ(Boxes.Offer.Clan, inClan);
        // Nothing was offered, so the tap picks null, which is sent as rUserID=0.
        Tap();
        EXPECT_EQ(LastAnswer(), "t=cs blockid=7 rUserID=0");
        Answer(R"({"actions":[{"t":"cs","ru":0}]})");
        Wait([&] { return !Board->PerformingActions(); });
    }
    Begin(R"({"t":"cs","ru":-1,"bid":7,"clanSupport":{"noClan":1}})");
    Boxes.Offer.FindClan();
    EXPECT_FALSE(Board->IsLevelLoaded()) << "the battle asks again when he comes back";
}

TEST_F(ChoiceActionsTest, AClanThatCouldNotBeAskedIsAskedAgainIfThePlayerWants) {
    const std::string closed = "<#A31919FF>Closed.</color>";
    // Two kinds of failure: an error with a text, which is shown as the reason, and a reply
    // without clan data, which gives none.
    for (const auto& [reply, reason] :
         {std::pair(R"({"error":"7","errortext":"Closed.","errorShow":1})", closed), {R"({"news":1})", ""}}) {
        SCOPED_TRACE(reply);
        Begin(R"({"t":"cs","bid":7})");
        Answer(reply);
        EXPECT_EQ(Shown(), "clan not asked" + reason + "\n");
        EXPECT_TRUE(Sends(Tap));
        EXPECT_EQ(Connector->Sent.back()->QueryValues().Get("a"), "clanSupport");
        Answer(reply);
        EXPECT_EQ(Shown(), "clan not asked" + reason + "\n");
        // Declining to ask again sends the same answer as picking nobody, and the battle goes on.
        Boxes.Decline();
        EXPECT_EQ(LastAnswer(), "t=cs blockid=7 rUserID=0");
        Answer(R"({"actions":[]})");
        EXPECT_FALSE(Board->PerformingActions());
    }
}

TEST_F(ChoiceActionsTest, ChosenCardsComeIntoPlay) {
    const size_t before = Board->CardsInPlay().size();
    // These elements already carry the choice made, so no box opens. The ones with "ru" or "scID"
    // 0 and the "res" bring no card, which leaves two new ones.
    Play(R"({"t":"cs","ru":61,"c":")" + Rope + R"("},{"t":"sc","scID":8,"sctp":")" + Torch +
         R"("},{"t":"cs","ru":0},{"t":"sc","scID":0},{"t":"res","doRessurect":1})");
    ASSERT_EQ(Board->CardsInPlay().size(), before + 2);
    // New cards are added at the end, so the old size is the index of the first.
    EXPECT_EQ(Board->CardsInPlay()[before]->Name, "Rope");
    EXPECT_EQ(Board->CardsInPlay()[before + 1]->Name, "Torch");
    EXPECT_EQ(Shown(), "");
}

TEST_F(ChoiceActionsTest, AChoiceWithoutAListOffersThePlayersCardsOfTheWantedType) {
    JSONSerializable::UpdateFromJSON(
        Campaign->Cards,
        engine::Json::Parse(
            R"([")" + Rope + R"(",")" + Torch +
            R"(","9|33|Bell|wm|w|la|0|bell|1|0|0|x|No|0|Self|Rings.|0|||0|0|||||||1|0||0"])"));
    // Without "cards" the offer comes from the campaign's cards. "a" and "ab" match the type
    // fields of Rope and Torch; Bell has "w" and "la" and is left out.
    Begin(R"({"t":"sc","bid":"b","cmt":"a","cst":"ab","skip":0})");
    EXPECT_EQ(Shown(), "pick : Rope, Torch\n");
    EXPECT_TRUE(Boxes.Offer.ShowNumbers);
    EXPECT_FALSE(Boxes.Offer.AllowSkip);
    Tap();
    Answer(R"({"actions":[]})");

    // An empty list is not a missing one: nothing is looked up in the campaign, and skipping is
    // allowed although "skip" is 0, or the player could not go on.
    Begin(R"({"t":"sc","bid":"b","cards":[],"skip":0})");
    EXPECT_TRUE(Boxes.Offer.AllowSkip) << "there is nothing to take";
    Tap();
    EXPECT_EQ(LastAnswer(), "t=sc blockid=b cardid=0");
}

TEST_F(ChoiceActionsTest, APlayerWithoutEnoughGemsCanBuySomeOrDecline) {
    Campaign->Gold2 = 4;
    Begin(R"({"t":"res","bid":7,"cost":5})");
    // 4 gems do not cover the price of 5, so the tap leads to the shop and no answer is sent.
    EXPECT_FALSE(Sends(Tap));
    EXPECT_EQ(Shown(), "pay 5\nbuy 5 gems\n");
    Campaign->Gold2 = 9;
    Frames(3);
    EXPECT_EQ(Shown(), "") << "the box has stayed open";
    // Declining works even though there are now 9 gems: the purchase alone has not answered the
    // question.
    EXPECT_TRUE(Sends(Boxes.Decline));
    EXPECT_EQ(LastAnswer(), "t=res blockid=7 res=0");
}

TEST_F(ChoiceActionsTest, GainedCardsAreShownUntilATap) {
    const size_t before = Board->CardsInPlay().size();
    Begin(R"({"t":"nac","cs":[")" + Rope + R"("]})");
    EXPECT_EQ(Shown(), "cards Acquired Cards: Rope\nclick \n");
    Tap();
    Wait([&] { return !Board->PerformingActions(); });
    // Gained cards are only shown; they do not come into play.
    EXPECT_EQ(Board->CardsInPlay().size(), before);

    // With "st" set to "global" the card does come into play, and it is there before the tap.
    Begin(R"({"t":"nac","st":"global","cs":[")" + Rope + R"("]})");
    EXPECT_EQ(Shown(), "cards Global Card: Rope\nclick \n");
    EXPECT_EQ(Board->CardsInPlay().size(), before + 1);
}

TEST_F(ChoiceActionsTest, CardsShuffledIntoADeckAndCardsOfACrateAreShown) {
    // Neither action waits for a tap, so Play() reaches the end by itself. The crate's entry of
    // unknown type "?" is passed over, and only Torch is shown.
    Play(R"({"t":"csds","data":{"deckSize":45,"deckSizeReq":50,"cards":[")" + Rope + R"("]}},
            {"t":"nacr","cs":[{"t":"card","d":")" +
         Torch + R"(","a":1},{"t":"?"}]})");
    EXPECT_EQ(Shown(), "shuffle Rope\nin the pack Torch\n");
}
