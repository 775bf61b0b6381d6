/*
 * Checks how lists of cards place, turn, select and reveal the cards given to them. MakeList
 * builds a fresh scene around one list component, written as markup, and fills it with cards
 * numbered from 1. The tests then read the angle and pivot of each card's content, or act on the
 * list and count what is selected or active.
 */
#include "cards/HandFixture.h"
#include "cards/lists/GUICardListManager.h"

namespace {

class GUICardListTest : public UiTest {
  protected:
    template <class T>
    T& MakeList(const std::string& list, int cards) {
        // The former scene goes first, so a test can build several lists in a row and each is the
        // only one alive.
        if (Scene) engine::Destroy(*Scene);
        Scene = Load(R"(<use template="config/All"/><use template="cards/CardPool"/>
                        <widget name="Root"><GUIRootSimple/><widget name="List">)" +
                     list + "</widget></widget>");
        T& made = *Scene->GetBelow<T>();
        std::vector<ListObject> objects;
        for (int i = 1; i <= cards; ++i)
            objects.emplace_back(std::make_shared<ServerCard>(TextNode(BoltWith({{0, std::to_string(i)}}))));
        made.SetList(objects);
        return made;
    }
    // Maps an angle from the range up to 360 to a signed one, so that a lean to the right is
    // negative: 346.5 becomes -13.5.
    static float Angle(const GUICard& card) {
        const float angle = card.Content->Transform().LocalAngles().z;
        return angle > 180 ? angle - 360 : angle;
    }

    engine::Ref<engine::Object> Scene{};
};

TEST_F(GUICardListTest, AFanLeansOutwardsAndFallsToItsSides) {
    struct Place {
        float Angle, Height;
    };
    // One row for each size of fan: 1, 2, 3 and 5 cards, from first to last. The angles fall from
    // card to card, but the two sides are not mirror images: three cards have 13.5, 1.5 and -16.5.
    const std::vector<std::vector<Place>> fans = {
        {{-1.5f, 0.85f}},
        {{13.5f, 0.99f}, {-13.5f, 0.83f}},
        {{13.5f, 0.99f}, {1.5f, 0.815f}, {-16.5f, 0.83f}},
        {{13.5f, 0.99f}, {9, 0.9075f}, {-1.5f, 0.815f}, {-6, 0.8025f}, {-15, 0.82f}}};
    for (const auto& fan : fans) {
        auto& list = MakeList<GUICardList>(R"(<GUICardList PoolItemName="CardForPlay"/>)", int(fan.size()));
        for (size_t i = 0; i < fan.size(); ++i) {
            const GUICard& card = *list.GetCards()[i];
            EXPECT_NEAR(Angle(card), fan[i].Angle, 0.01f) << fan.size() << ": " << i;
            EXPECT_NEAR(card.Content->Rect()->Pivot().y, fan[i].Height, 0.0001f) << fan.size() << ": " << i;
            EXPECT_EQ(card.Content->Rect()->Pivot().x, 0);
        }
    }
}

TEST_F(GUICardListTest, ARowTurnsItsCardsByItsOwnAnglesHoweverManyThereAre) {
    // Two angles are given for twelve cards, so the list must use them again and again. Only the
    // size of the angle is checked, not which card leans which way.
    auto& list = MakeList<GUICardListManager>(
        R"(<GUICardListManager PoolItemName="CardForPlay" Layout="Straight" customRotations="7; -7"/>)", 12);
    for (const GUICard* card : list.GetCards()) EXPECT_NEAR(std::abs(Angle(*card)), 7, 0.01f);
}

TEST_F(GUICardListTest, ScrollingClearsTheSelectionAndCardsAppearOneByOne) {
    auto& list = MakeList<GUICardListManager>(
        R"(<GUICardListManager PoolItemName="CardForPlay" MaxSelectedItems="1"/>)", 3);
    int scrolled = 0;
    list.Scrolled.Add([&] { ++scrolled; });
    // GetCard(2) finds the card made with the number 2, which lies at index 1 of GetCards.
    list.GetCard(2)->Click();
    EXPECT_EQ(list.FirstSelectedItem(), list.GetCards()[1]);
    list.OnScroll();
    EXPECT_EQ(list.SelectedCount(), 0);
    EXPECT_EQ(scrolled, 1);

    list.ShowDelayed();
    // Notes the number of active cards whenever it changes, beginning before the first frame.
    // "0123" therefore means that none was visible at the start, no two appeared in the same frame
    // and none vanished again.
    std::string seen;
    for (int frame = 0; frame < 20; ++frame) {
        int shown = 0;
        for (const GUICard* card : list.GetCards()) shown += card->Host().IsActive();
        if (seen.empty() || seen.back() != char('0' + shown)) seen += char('0' + shown);
        Frame();
    }
    EXPECT_EQ(seen, "0123");
}

}  // namespace
