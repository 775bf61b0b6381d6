#include "engine/authored/Registry.h"
#include "engine/ui/ScrollView.h"
#include "gui/GuiTest.h"
#include "gui/lists/ItemList.h"
#include "gui/lists/ScrollInfinite.h"
#include "gui/lists/ScrollListSelector.h"

namespace {

int bindings = 0;

struct NumberItem : ListItem {
    void DoSetDisplayObject(const ListObject&, int) override { ++bindings; }
    void RefreshDisplayObject() override {}
    int Number() const { return *BackingObject.As<int>(); }
};
AUTHORED(NumberItem, ListItem);

std::vector<ListObject> Numbers(int from, int to) {
    std::vector<ListObject> numbers;
    for (int i = from; i < to; ++i) numbers.push_back(ListObject::Of(i));
    return numbers;
}

// A view 250 units high and rows of 50: five fit, nine are made.
class ListTest : public GuiTest {
  protected:
    void SetUp() override {
        GuiTest::SetUp();
        LoadGui(R"(<widget name="View" size="400 250"><TouchArea/><ScrollView Content="Rows"/>
            <widget name="Rows" anchor="stretch top" size="0 10">
                <ScrollInfinite Type="Vertical" Reverse="true" ListElementTemplate="Sample" ElementSize="40" ElementSpacing="10"/>
                <ScrollListSelector MaxSelectedItems="2" ClearAfterScroll="0"/>
            </widget></widget>
            <widget name="Sample" size="100 40" active="false"><TouchArea/><NumberItem/></widget>
            <widget name="Row"><ItemList ListItemTemplate="Sample" MaxSelectedItems="1"/></widget>)");
        List = &At<ScrollInfinite>("Rows");
        Selector = &At<ScrollListSelector>("Rows");
        bindings = 0;
    }
    void ScrollTo(float position) {
        const float range = 500 - 10 - 250;
        At<engine::ScrollView>("View").SetVertical(1 - position / range);
        Frame();
    }
    // What the view shows now, from top to bottom.
    std::vector<int> Shown() {
        std::vector<int> numbers;
        const engine::Transform& view = At<engine::ScrollView>("View").Host().Transform();
        for (ListItem* item : List->GetListItems()) {
            const float y = view.ToLocal(item->Host().Transform().Position()).y;
            if (item->Host().IsActive() && y < 125 && y > -125)
                numbers.push_back(static_cast<NumberItem*>(item)->Number());
        }
        return numbers;
    }
    ScrollInfinite* List = nullptr;
    ScrollListSelector* Selector = nullptr;
};

TEST_F(ListTest, FewItemsShowAnyNumberOfEntries) {
    List->SetList(Numbers(0, 10));
    Frames(20);
    EXPECT_EQ(Shown(), (std::vector{0, 1, 2, 3, 4}));
    EXPECT_EQ(List->GetListItems().size(), 9u);
    ScrollTo(140);
    EXPECT_EQ(Shown(), (std::vector{3, 4, 5, 6, 7}));
    ScrollTo(240);
    EXPECT_EQ(Shown(), (std::vector{5, 6, 7, 8, 9}));
    ScrollTo(0);
    EXPECT_EQ(Shown(), (std::vector{0, 1, 2, 3, 4}));
}

TEST_F(ListTest, AJumpBindsEachItemOnceAndANewListBeginsAtItsStart) {
    List->SetList(Numbers(0, 10000));
    Frames(20);
    bindings = 0;
    List->GoToIndex(7000);
    Frame();
    EXPECT_EQ(Shown(), (std::vector{6998, 6999, 7000, 7001, 7002}));
    EXPECT_LE(bindings, 9);
    List->SetList(Numbers(0, 100));
    List->GoToIndex(50);
    Frames(20);
    EXPECT_EQ(Shown()[2], 50);
    List->SetList(Numbers(0, 3));
    List->GoToIndex(2);  // nothing to scroll
    Frames(20);
    EXPECT_EQ(Shown(), (std::vector{0, 1, 2}));
}

TEST_F(ListTest, ScrollingWhileTheListComesInLosesNoItem) {
    List->InstantiateInterval = 0.1F;
    List->SetList(Numbers(0, 10));
    Frames(10);
    ScrollTo(240);
    Frames(80);
    EXPECT_EQ(Shown(), (std::vector{5, 6, 7, 8, 9}));
}

TEST_F(ListTest, EntriesThatAreAddedLeaveTheViewWhereItIs) {
    List->SetList(Numbers(10, 20));
    Frames(20);
    ScrollTo(140);
    ASSERT_EQ(Shown(), (std::vector{13, 14, 15, 16, 17}));
    List->DoAddToList(Numbers(8, 20), 2, false);
    Frames(2);
    EXPECT_EQ(Shown(), (std::vector{13, 14, 15, 16, 17}));
    List->DoAddToList(Numbers(8, 40), 20, true);
    Frames(2);
    EXPECT_EQ(Shown(), (std::vector{13, 14, 15, 16, 17}));

    List->PaddingRight = 60;
    List->SetList(Numbers(0, 10));
    Frames(20);
    At<engine::ScrollView>("View").SetVertical(0);
    Frame();
    ASSERT_EQ(Shown(), (std::vector{6, 7, 8, 9}));
    List->DoAddToList(Numbers(0, 20), 10, true);
    Frames(2);
    EXPECT_EQ(Shown(), (std::vector{6, 7, 8, 9, 10})) << "where the list ended before";

    List->SetList(Numbers(0, 0));
    List->DoAddToList(Numbers(0, 2), 2, true);  // an empty list begins anew
    Frames(20);
    List->DoAddToList(Numbers(0, 4), 2, true);
    Frames(2);
    EXPECT_EQ(Shown(), (std::vector{0, 1, 2, 3}));
}

TEST_F(ListTest, ASelectionBelongsToTheEntryNotToTheItem) {
    List->SetList(Numbers(0, 10));
    Frames(20);
    std::vector<int> counts;
    Selector->SelectionChanged.Add([&](int count) { counts.push_back(count); });
    for (const int index : {1, 2, 3}) List->GetListItem(index)->Click();
    EXPECT_TRUE(Selector->IsSelected(1) && Selector->IsSelected(2) && !Selector->IsSelected(3))
        << "two at most";
    ScrollTo(240);
    for (ListItem* item : List->GetListItems())
        EXPECT_EQ(item->Selected(), Selector->IsSelected(item->ItemIndex));
    ScrollTo(0);
    EXPECT_TRUE(List->GetListItem(2)->Selected());
    List->GetListItem(2)->Click();
    EXPECT_EQ(Selector->FirstSelectedIndex(), 1);
    Selector->ClearAfterScroll = 100;
    ScrollTo(99);
    EXPECT_TRUE(Selector->IsSelected(1));
    ScrollTo(101);
    EXPECT_FALSE(Selector->IsSelected(1));
    EXPECT_EQ(counts, (std::vector{1, 2, 0}));
}

TEST_F(ListTest, AnotherListShowsNoMarksAndItemsOfTheOldOne) {
    List->SetList(Numbers(0, 10));
    Frames(20);
    for (const int index : {1, 5}) List->GetListItem(index)->Click();
    List->RefreshSortAndFilter();
    EXPECT_TRUE(List->GetListItem(1)->Selected() && List->GetListItem(5)->Selected());
    List->SetList(Numbers(0, 3));
    EXPECT_FALSE(List->GetListItem(1)->Selected());
    EXPECT_EQ(List->GetListItem(5), nullptr) << "there is no such entry any more";

    List->SetList(Numbers(0, 10));
    Frames(20);
    List->SetList(Numbers(0, 0));
    int scrolls = 0;
    List->ScrollDone.Add([&](int, int) { ++scrolls; });
    ScrollTo(100);
    EXPECT_EQ(scrolls, 0) << "an empty list can't be scrolled";
}

TEST_F(ListTest, AReversedRowBeginsAtTheRightAndFillsItsHeight) {
    Load(
        R"(<widget name="Window" size="400 250"><TouchArea/><ScrollView Content="Shelf" Horizontal="true" Vertical="false"/>
            <widget name="Shelf" anchor="right stretch" size="10 0"><ScrollInfinite Reverse="true" ElementSize="80"/></widget></widget>)");
    auto& shelf = At<ScrollInfinite>("Shelf");
    shelf.ListElementTemplate = List->ListElementTemplate;
    shelf.DoAwake();
    shelf.SetList(Numbers(0, 9));
    Frames(20);
    const engine::RectTransform& first = *shelf.GetListItem(0)->Host().Rect();
    EXPECT_EQ(first.Size(), glm::vec2(80, 250));
    const engine::Transform& window = At<engine::ScrollView>("Window").Host().Transform();
    EXPECT_EQ(glm::round(glm::vec2(window.ToLocal(first.Position()))), glm::vec2(160, 0));
}

TEST_F(ListTest, APlainListKeepsItsItemForOneObjectInPlaceOfOne) {
    auto& list = At<ItemList>("Row");
    list.SetList(Numbers(0, 3));
    list.SelectItem(*list.ListItems[0]);
    list.SelectItem(*list.ListItems[2]);
    EXPECT_FALSE(list.ListItems[0]->Selected()) << "one at most";
    EXPECT_EQ(list.FirstSelectedItem(), list.ListItems[2].Get());
    list.SetList(Numbers(5, 6));
    EXPECT_EQ(list.SelectedCount(), 0);
    const auto item = list.ListItems[0];
    list.SelectItem(*item);
    list.SetList(Numbers(6, 7));
    EXPECT_EQ(list.ListItems[0], item);
    EXPECT_EQ(list.GetItemCast<NumberItem>(0)->Number(), 6);
    EXPECT_TRUE(item->Selected());
}

}  // namespace
