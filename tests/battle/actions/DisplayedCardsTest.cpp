/*
 * Plays card actions on a real GUICardListDisplay and checks when cards turn, when they reach the
 * hand and when a tap is awaited. SetUp builds the display from templates and empties the hand; a
 * test then feeds server JSON to Begin and steps the battle with Pass or PassUntil. CardPanel
 * joins the two sides: the actions get the display from it, and it keeps the tap callback instead
 * of calling it. So the player taps only when a test calls Tap, or when Pass has used up a
 * positive time limit.
 */
#include "ActionTest.h"
#include "cards/hand/GUICardListDisplay.h"
#include "cards/widget/GUICard.h"
#include "engine/core/Screen.h"
#include "engine/ui/Label.h"
#include "gui/boxes/PopupAnimText.h"
#include "state/player/GameOptions.h"
#include "state/player/GameUserData.h"

#include <utility>

// Tests with a real card display, and a player who taps when the test wants.
class DisplayedCardsTest : public ActionTest {
  protected:
    using Type = GUICardListDisplay::DisplayTypeOption;

    // Registers itself as the panel in use on construction and takes itself out again on
    // destruction, so it must live as long as actions may ask for a panel.
    struct CardPanel : BattlePanel {
        CardPanel() { Use(this); }
        ~CardPanel() override { Forget(*this); }
        GUICardListDisplay* DisplayCardsDraw(const std::string& title, const Cards& cards) override {
            return Lay(Type::Facedown, title, cards);
        }
        GUICardListDisplay* DisplayCardsInfo(const std::string& title, const Cards& cards) override {
            return Lay(Type::Info, title, cards);
        }
        GUICardListDisplay* DisplayCardsTrigger(const Cards& cards) override {
            return Lay(Type::Trigger, "", cards);
        }
        GUICardListDisplay* Lay(Type how, const std::string& title, const Cards& cards) {
            Display->SetList(MakeListObjects(cards));
            Display->Show(how, title);
            return Display.Get();
        }
        GUICardListDisplay* CardDisplay() override { return Display.Get(); }
        // A new wait replaces the callback and the time limit of the one before. The number
        // returned goes up with each call, so two waits can be told apart.
        int32_t ModalEnable(Callback tapped, float seconds) override {
            Tapped = std::move(tapped);
            Seconds = seconds;
            return ++Wait;
        }
        void ShowClickToContinue(bool show, const std::string&) override { AsksForTap = show; }

        engine::Ref<GUICardListDisplay> Display{};
        Callback Tapped{};
        float Seconds = 0;
        int32_t Wait = 0;
        bool AsksForTap = false;
    };

    void SetUp() override {
        ActionTest::SetUp();
        engine::Screen::Set({1280, 720}, 160);
        auto objects = engine::Build(engine::ParseNode(
            R"(<scene><widget name="Canvas"><Canvas ReferenceHeight="720"/><use template="config/All"/>
                <use template="cards/CardPool"/><widget name="Root"><GUIRootSimple/>
                <use template="cards/hand/GUICardListDisplay"/></widget></widget></scene>)",
            "test.xml"));
        // Taken before Enter, because the list of objects is moved away there.
        Canvas = *objects[0];
        engine::Prototype::Enter(std::move(objects), nullptr, true);
        Panel.Display = Canvas->GetBelow<GUICardListDisplay>(engine::Parts::All);
        // Empties the hand from its back, so that the hand sizes in the tests count nothing but
        // drawn cards.
        while (Board->Table.HandSize() > 0)
            Board->Table.RemoveCardFromHand(Board->Table.PlayerHand().back()->CardID);
    }
    // Passes a tenth of a second. A wait for a tap ends by itself if it has a time limit.
    void Pass() {
        Frames();
        // With a limit of 0.25 the rest is 0.15, 0.05 and then below zero, so the third Pass taps.
        // A limit of 0 is not counted down: such a wait lasts until the test taps.
        if (Panel.Seconds > 0 && (Panel.Seconds -= 0.1F) <= 0) Tap();
    }
    void Tap() {
        // The callback is taken out before it runs. If it starts a new wait, the new callback is
        // kept, and a second Tap without a wait does nothing.
        if (const auto tapped = std::exchange(Panel.Tapped, nullptr)) tapped();
    }
    // Returns the number of frames passed, which is 0 if the condition already holds. After 300
    // frames, or 30 seconds, it gives up and fails the expectation, but the test goes on.
    template <class Until>
    int PassUntil(Until until) {
        int frames = 0;
        while (!until() && frames < 300) ++frames, Pass();
        EXPECT_LT(frames, 300);
        return frames;
    }
    int PassToEnd() {
        return PassUntil([&] { return !Board->PerformingActions(); });
    }
    bool IsShown() const { return Panel.Display->Visible(); }
    int FaceUp() const {
        int count = 0;
        for (const GUICard* card : Panel.Display->GetCards()) count += card->CardAnimator->IsFaceUp;
        return count;
    }
    // Makes one action that draws cards with the IDs 300, 301 and so on. Draw(2) joins two records
    // with a comma; mods goes into a field near the end of each record.
    static std::string Draw(int count, const char* mods = "") {
        std::string cards;
        for (int i = 0; i < count; ++i)
            cards += fmt::format("{}\"{}|107|Rope|a|a|ab|0|x|1|1|1|x|No|0|Self||55|{}||0|0|||||||0|0||0\"",
                                 i > 0 ? "," : "", 300 + i, mods);
        return R"({"t":"x","ccs":[{"t":"nc","cs":[)" + cards + "]}]}";
    }

    engine::Ref<engine::Object> Canvas{};
    CardPanel Panel{};
};

TEST_F(DisplayedCardsTest, DrawnCardsTurnOneByOneAndFlyIntoTheHand) {
    Begin(Draw(3));
    PassUntil([&] { return IsShown(); });
    EXPECT_EQ(FaceUp(), 0);
    EXPECT_EQ(Panel.Display->TitleText->Text(), "You draw");
    PassUntil([&] { return FaceUp() == 1; });
    // Two more cards turn in about 10 frames, which is half a second for each.
    EXPECT_NEAR(PassUntil([&] { return FaceUp() == 3; }), 10, 2);
    // No card may enter the hand before the last one has been turned.
    EXPECT_EQ(Board->Table.HandSize(), 0);
    PassUntil([&] { return Board->Table.HandSize() == 1; });
    PassToEnd();
    EXPECT_EQ(Board->Table.HandSize(), 3);
    EXPECT_FALSE(IsShown());
}

TEST_F(DisplayedCardsTest, TapsSpeedUpDrawnCards) {
    Begin(Draw(4));
    // The run without taps gives the measure for the second run, which also stops at that length
    // if taps should have no effect.
    const int slow = PassToEnd();
    Begin(Draw(4));
    int frames = 0;
    for (; Board->PerformingActions() && frames < slow; ++frames) Pass(), Tap();
    EXPECT_LT(frames, slow / 2);
}

TEST_F(DisplayedCardsTest, DrawnCardsThatWaitForATapAskForIt) {
    engine::Object::Create("Options").Add<GameOptions>().CardDisplaySpeed = CardDisplaySpeedOption::Manual;
    Begin(Draw(2));
    PassUntil([&] { return Panel.AsksForTap; });
    EXPECT_EQ(FaceUp(), 2);
    // Ten seconds without a tap: in manual mode the wait must have no time limit of its own.
    for (int i = 0; i < 100; ++i) Pass();
    EXPECT_EQ(Board->Table.HandSize(), 0);
    Tap();
    EXPECT_FALSE(Panel.AsksForTap);
    PassToEnd();
    EXPECT_EQ(Board->Table.HandSize(), 2);
}

TEST_F(DisplayedCardsTest, ADrawnCardNamesTheCardThatHasBroughtIt) {
    Begin(Draw(1, "ec=Gift"));
    PassUntil([&] { return FaceUp() == 1; });
    const auto* text = Canvas->GetBelow<PopupAnimText>();
    ASSERT_TRUE(text);
    EXPECT_EQ(text->TextGUI->Text(), "Gift");
    const engine::Object& display = Panel.Display->Host();
    // Sibling indices can only be compared under the same parent, so that is checked first.
    EXPECT_EQ(text->Host().Parent(), display.Parent());
    EXPECT_GT(text->Host().SiblingIndex(), display.SiblingIndex()) << "over the cards";
    PassToEnd();
}

TEST_F(DisplayedCardsTest, DisplayedCardsAreHiddenAtTheEndOfABattle) {
    // Laid down directly, without an action that would hide the card later. Only the end of the
    // battle can do it.
    Panel.Lay(Type::Cast, "", {std::make_shared<ServerCard>()});
    EXPECT_TRUE(IsShown());
    Begin(R"({"t":"eg","title":"expire","us":{"55":"55|0|f|l||0|5|45|0|0|3|1|1|7"}})");
    PassUntil([&] { return !IsShown(); });
}

TEST_F(DisplayedCardsTest, CardsReachTheHandEvenIfTheDisplayIsDestroyed) {
    Begin(Draw(3));
    PassUntil([&] { return FaceUp() == 2; });
    // Destroyed between the second and the third card, while the action is still using the
    // display. The action must finish without it and deliver all three cards.
    engine::Destroy(Panel.Display->Host());
    PassToEnd();
    EXPECT_EQ(Board->Table.HandSize(), 3);
}

TEST_F(DisplayedCardsTest, ACardThatBecomesActiveForTheFirstTimeWaitsForATap) {
    engine::Object::Create("Seen").Add<GameUserData>();
    const auto card = Board->Table.GetCardInPlay(101);
    card->UpdateFromJSON(engine::Json::Parse(
        R"(["101|211|Mail|m|e|ar|0|x|0|0|0|x|No|0|Self||55|soa|1|0|0||0|3||||0|0||0"])")[0]);
    // The second action sets the flag back to 0, so that the next call can turn it to 1 again. The
    // two calls below then differ only in that the card has been shown before.
    const auto wake = [&] {
        Begin(R"({"t":"x","iac":["101|1"]},{"t":"x","iac":["101|0"]})");
        PassUntil([&] { return IsShown(); });
    };
    wake();
    EXPECT_TRUE(Panel.Display->MessageCardActive->IsActive());
    for (int i = 0; i < 100; ++i) Pass();
    EXPECT_TRUE(IsShown() && Panel.AsksForTap);
    Tap();
    PassToEnd();
    EXPECT_FALSE(IsShown());
    wake();
    EXPECT_FALSE(Panel.AsksForTap);
    // The second time the display goes by itself after about four seconds.
    EXPECT_NEAR(PassToEnd(), 40, 5);
    EXPECT_EQ(card->Markers, 3) << "nobody has taken them";
}

TEST_F(DisplayedCardsTest, GainedCardsAppearOneAfterAnother) {
    // Cards that are still to come are already in the list, but their content is inactive.
    const auto revealed = [&] {
        return std::ranges::count_if(Panel.Display->GetCards(),
                                     [](const GUICard* card) { return card->Content->IsActive(); });
    };
    const std::string gain =
        R"({"t":"nac","cs":["7|31|Rope|a|a|ab|0|x|0|2|1|x|No|0|Self||0|||0|0|||||||3|0||0",
                                "8|32|Torch|a|a|ab|0|x|0|2|1|x|No|0|Self||0|||0|0|||||||1|0||0"]})";
    Begin(gain);
    PassUntil([&] { return IsShown(); });
    EXPECT_EQ(revealed(), 1);
    // Two seconds pass between the cards, and two more before the tap is asked for.
    EXPECT_NEAR(PassUntil([&] { return revealed() == 2; }), 20, 2);
    EXPECT_NEAR(PassUntil([&] { return Panel.AsksForTap; }), 20, 2);
    const engine::Label& number = *Panel.Display->GetCards()[0]->NumberDeck;
    EXPECT_TRUE(number.Host().IsActive());
    // The first record carries a count of 3 and the second a count of 1, for which no number is
    // shown.
    EXPECT_EQ(number.Text(), "x 3");
    EXPECT_FALSE(Panel.Display->GetCards()[1]->NumberDeck->Host().IsActive());
    Tap();
    EXPECT_NEAR(PassToEnd(), 3, 2);
    EXPECT_FALSE(IsShown());

    Begin(gain);
    PassUntil([&] { return IsShown(); });
    // Leaves while the second card is still hidden. The display is used again below, and what the
    // broken-off action hid must not stay hidden there.
    Board->LeaveGame({});
    Frames(2);
    Panel.Lay(Type::Info, "", {Board->Table.GetCardInPlay(101), Board->Table.GetCardInPlay(102)});
    EXPECT_EQ(revealed(), 2) << "the next cards are not hidden";
}

TEST_F(DisplayedCardsTest, ATappedCrateFlaresAndDisappearsUnlessTheServerRefuses) {
    Begin(R"({"t":"nacr","bid":7,"cr":{"n":"Chest","i":"crate_iron"}})");
    PassUntil([&] { return IsShown(); });
    Tap();
    Answer(R"({"error":"7","errorShow":1})");
    // Four seconds after the refusal the crate must still be there, ready for another tap.
    for (int i = 0; i < 40; ++i) Pass();
    EXPECT_TRUE(IsShown());
    Tap();
    Answer(R"({"actions":[]})");
    EXPECT_TRUE(IsShown()) << "it still flares";
    EXPECT_GT(PassUntil([&] { return !IsShown(); }), 2);
}
