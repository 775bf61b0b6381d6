/*
 * Checks how an open card, its tips and the sign with a refusal find room on a screen where
 * speeches already hold a part of it. The speeches are entered with BoardRoom::Stand before the
 * panel opens the card, and after 20 frames the tests read back where the signs stand. What they
 * compare are rectangles measured from the middle of the screen.
 */
#include "cards/hand/GUICardListDisplay.h"
#include "engine/ui/Canvas.h"
#include "screens/flow/tutorials/TutorialTest.h"
#include "screens/shared/BoardRoom.h"
#include "state/campaign/ServerCampaign.h"

namespace {

// An open card and its tips, beside a speech bubble.
class OpenCardTest : public TutorialTest {
  protected:
    void SetUp() override {
        TutorialTest::SetUp();
        Begin("tut1B");
        Hero->Select();
        Card = MakeCard(3);
        // The card names its tip by number, so the campaign gets a card 77 to go with it.
        Card->PlayToolTips = {77};
        Campaign->Cards.Set(77, MakeCard(77));
    }
    // Opens the card with a tip of this width, while somebody speaks to the right of the middle.
    BoardRoom::Places Read(float tipWidth) {
        engine::Object& display = ThePanel->DisplayCard->Host();
        // The template is replaced by a copy with another width and the same height. A second call
        // copies the copy of the first, which does no harm, as the width is set anew.
        engine::Object& tip = engine::Copy(*ThePanel->DisplayCard->TooltipTemplate, display.Parent());
        tip.Rect()->SetSize({tipWidth, tip.Rect()->Size().y});
        ThePanel->DisplayCard->TooltipTemplate = tip;
        BoardRoom::Stand(*Speaker, BoardRoom::Rank::Speech, {Words});
        ThePanel->DisplayCards({Card});
        Frames(20);
        return BoardRoom::Signs(engine::Canvas::Above(display)->Host());
    }
    // The corner comes first and the size second: the speech covers 100 to 260 across and -100 to
    // 100 upwards.
    const engine::Rect Words{{100, -100}, {160, 200}};
    engine::Ref<engine::Object> Speaker = engine::Object::Create("Speaker");
    std::shared_ptr<ServerCard> Card{};
};

TEST_F(OpenCardTest, TheOpenCardMakesRoomForItsTips) {
    float last = 0;
    for (const float width : {340.F, 420.F}) {
        const BoardRoom::Places places = Read(width);
        ASSERT_EQ(places.size(), 2U);
        EXPECT_NEAR(places.back().Size.x, width, 1);
        for (const engine::Rect& place : places) {
            EXPECT_FALSE(BoardRoom::Overlap(place, Words)) << width << ": " << place.Min.x;
            // The distance from the middle plus half the width is the outer edge, whichever side
            // the sign is on. A tip 420 wide may have its center at most 751 away, as 751 + 210 =
            // 961.
            EXPECT_LE(std::abs(place.Center().x) + place.Size.x / 2, 961);
        }
        // As last starts at 0, the card has to leave the middle for the first tip already, and to
        // go further for the wider one.
        const float way = std::abs(ThePanel->DisplayCard->Host().Rect()->AnchoredPosition().x);
        EXPECT_GT(way, last) << width;
        last = way;
    }
}

TEST_F(OpenCardTest, TheReasonWhyACardCannotBePlayedStaysOnTheScreen) {
    Card->PlayToolTips.clear();
    Card->Class = HeroClass::Mage;
    const engine::Ref<engine::Object> crowd = engine::Object::Create("Crowd");
    for (const float side : {-1.F, 1.F}) {  // the only side with room
        BoardRoom::Places speeches;
        for (int i = 0; i < 4; ++i)
            speeches.push_back(
                {{(side < 0 ? -650.F : -960.F) + 400.F * static_cast<float>(i), -540}, {400, 1080}});
        BoardRoom::Stand(*crowd, BoardRoom::Rank::Speech, speeches);
        ThePanel->DisplayCards({Card});
        Frames(20);
        const engine::Object& refusal = ThePanel->DisplayCard->CardLabelBack->Host();
        ASSERT_TRUE(refusal.IsActiveInTree());
        const engine::Rect place = BoardRoom::PlaceOf(refusal);
        // The factor turns the left side into positive numbers, so one check serves both.
        EXPECT_GT(place.Center().x * side, 300);
        EXPECT_LE(std::abs(place.Center().x) + place.Size.x / 2, 961);
    }
}

}  // namespace
