/*
 * Checks lists that show many entries with few items, along with their selection, plain item
 * lists, a scaler and a list that is still awaited. The scrolling tests fill a list with numbers,
 * scroll or change it, let frames pass and read back which numbers lie in the view. Items are
 * reused while scrolling, so what belongs to an entry, such as its selection, must follow the
 * entry's index and not the item. Many expected values follow from the row pitch of 50 and the
 * view height of 250.
 */
#include "engine/authored/Registry.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "gui/GuiTest.h"
#include "gui/lists/AwaitedList.h"
#include "gui/lists/ItemList.h"
#include "gui/lists/ScrollInfinite.h"
#include "gui/lists/ScrollListSelector.h"
#include "gui/lists/ScrollScaler.h"

namespace {

// Counts how often an item is given an entry. It outlives a test, so SetUp() resets it.
int bindings = 0;

struct NumberItem : ListItem {
    void DoSetDisplayObject(const ListObject&, int) override { ++bindings; }
    void RefreshDisplayObject() override { Told().push_back(std::to_string(Number())); }
    // One is added so that entry 0 differs from an item without an entry, which has ID 0. Number()
    // itself may be called only on a bound item.
    int GetID() const override { return BackingObject ? Number() + 1 : 0; }
    int Number() const { return *BackingObject.As<int>(); }
};
AUTHORED(NumberItem, ListItem);

// Makes the numbers from `from` up to but not including `to`; equal bounds give an empty list.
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
            <widget name="Sample" size="100 40" active="false"><TouchArea/><Button Click=".Click"/><NumberItem/></widget>
            <widget name="Row"><ItemList ListItemTemplate="Sample" MaxSelectedItems="1"/></widget>)");
        List = &At<ScrollInfinite>("Rows");
        Selector = &At<ScrollListSelector>("Rows");
        bindings = 0;
    }
    // Scrolls to a distance from the top, which holds for ten entries without padding: their
    // length is 10 * 50 - 10 = 490, which leaves 240 to scroll. SetVertical() counts the other
    // way, 1 at the top and 0 at the bottom. With a longer list the same call goes proportionally
    // further.
    void ScrollTo(float position) {
        const float range = 500 - 10 - 250;
        At<engine::ScrollView>("View").SetVertical(1 - position / range);
        Frame();
    }
    // What the view shows now, from top to bottom.
    std::vector<int> Shown() {
        std::vector<int> numbers;
        const engine::RectTransform& view = *At<engine::ScrollView>("View").Host().Rect();
        const float edge = view.Size().y / 2;
        for (ListItem* item : List->GetListItems()) {
            const float y = view.ToLocal(item->Host().Transform().Position()).y;
            // An item counts when its middle is inside the view. At 140, entry 3 has its middle at
            // 170 and counts, while entry 2 ends at 140 and does not.
            if (item->Host().IsActive() && y < edge && y > -edge)
                numbers.push_back(static_cast<NumberItem*>(item)->Number());
        }
        return numbers;
    }
    ScrollInfinite* List = nullptr;
    ScrollListSelector* Selector = nullptr;
};

TEST_F(ListTest, NineItemsShowALongerList) {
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
    // A jump over thousands of entries may bind each of the nine items once, but none for the
    // entries in between.
    EXPECT_LE(bindings, 9);
    List->SetList(Numbers(0, 100));
    // The items for the new list are not made yet; the jump has to be remembered until they are.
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
    // At one item every 0.1 s, 0.2 s make only a few of them, so the list is scrolled before it is
    // complete. The 1.6 s afterwards are enough for the rest.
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
    // The arguments are the whole new list, how many of its entries are new, and whether these
    // stand at the end. Two rows in front push the old ones down by 100, and the view must move
    // along.
    List->DoAddToList(Numbers(8, 20), 2, false);
    Frames(2);
    EXPECT_EQ(Shown(), (std::vector{13, 14, 15, 16, 17}));
    List->DoAddToList(Numbers(8, 40), 20, true);
    Frames(2);
    EXPECT_EQ(Shown(), (std::vector{13, 14, 15, 16, 17}));

    List->SetList(Numbers(50, 60));
    Frames(20);
    ScrollTo(140);
    List->DoAddToList(Numbers(0, 10), 10, false);
    Frames(2);
    EXPECT_EQ(Shown().size(), 5U) << "all that he read was dropped at the other end";

    // The padding lengthens the content to 490 + 60 = 550, so the lowest position starts at 300,
    // where entry 6 begins. Entry 9 ends at 490, and the room below it is where entry 10 appears
    // later.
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
    List->DoAddToList(Numbers(0, 2), 2, true);  // an empty list shows new entries from the first on
    Frames(20);
    List->DoAddToList(Numbers(0, 4), 2, true);
    Frames(2);
    EXPECT_EQ(Shown(), (std::vector{0, 1, 2, 3}));
}

TEST_F(ListTest, AListKeepsItsPlaceWhenEntriesComeOrGo) {
    // A source whose length changes without the list being told; ReloadAllItems() makes it look
    // again.
    struct Growing : ScrollList::IBackingList {
        int Count = 0;
        int GetTotalCount() const override { return Count; }
        ListObject GetItem(int index) override { return ListObject::Of(index); }
    };
    const auto entries = std::make_shared<Growing>();
    entries->Count = 8;
    List->SetList(entries);
    Frames(20);
    List->GoToIndex(7);
    Frame();
    // The steps build on each other. Eight entries end at 390, so the view starts at 140 and stays
    // there for 9 and 40. With 7 it can start at 90 at most, which shows 2 to 6. Three entries fit
    // entirely, and from there the list grows again at its start.
    for (const auto& [count, shown] : {std::pair(9, std::vector{3, 4, 5, 6, 7}),
                                       {40, {3, 4, 5, 6, 7}},
                                       {7, {2, 3, 4, 5, 6}},
                                       {3, {0, 1, 2}},
                                       {6, {0, 1, 2, 3, 4}}}) {
        entries->Count = count;
        List->ReloadAllItems();
        Frames(2);
        EXPECT_EQ(Shown(), shown) << count;
    }
}

TEST_F(ListTest, AChatShowsNewLinesUnlessItIsScrolledUp) {
    // Without Reverse the first entry stands at the foot, so Shown() reads from the bottom up in
    // this test.
    List->Reverse = false;
    List->SetList(Numbers(7, 10));
    Frames(20);
    EXPECT_EQ(Shown(), (std::vector{7, 8, 9}));
    List->ReloadAllItems();
    EXPECT_EQ(TakeTold(), (std::vector<std::string>{"7", "8", "9"})) << "spare items have nothing to draw";
    const auto foot = [this] { return List->GetListItem(0)->Host().Transform().Position().y; };
    const float first = foot();
    List->DoAddToList(Numbers(5, 20), 2, false);
    Frames(2);
    EXPECT_EQ(Shown(), (std::vector{5, 6, 7, 8, 9}));
    EXPECT_EQ(foot(), first) << "the newest is always the lowest";
    // Entries 5 to 19 are 15 * 50 - 10 = 740 long, which leaves 490 to scroll. 200 above the foot,
    // the first visible row is the one at index 4, which is number 9.
    At<engine::ScrollView>("View").SetVertical(200 / (15 * 50 - 10 - 250.F));
    Frame();
    ASSERT_EQ(Shown(), (std::vector{9, 10, 11, 12, 13}));
    List->DoAddToList(Numbers(0, 20), 5, false);
    Frames(2);
    EXPECT_EQ(Shown(), (std::vector{9, 10, 11, 12, 13}));
}

TEST_F(ListTest, AFingerClicksOnlyTheEntryThatItWentDownOn) {
    std::string clicked;
    List->ClickItemHandler = [&](ListItem& item) {
        // Notes a number as one character. Above 9 it is no digit any more, but the comparison
        // below builds its character in the same way.
        clicked += static_cast<NumberItem&>(item).Number() + '0';
    };
    const glm::vec2 middle(500, 250);
    List->SetList(Numbers(2, 30));
    Frames(80);
    const auto tapWhileOneComes = [&](int first) {
        Press(middle);
        // The new entry comes in while the finger is down. At the start of the list the rows move,
        // and 3 takes the place of 4 under the finger; further down the view moves along and the
        // same entry stays there.
        List->DoAddToList(Numbers(first, 30), 1, false);
        Frames(2);
        Release(middle);
        return std::exchange(clicked, {});
    };
    EXPECT_EQ(tapWhileOneComes(1), "") << "the next one lies there now";
    Poke(middle);
    Release(middle);
    EXPECT_EQ(clicked, "") << "nobody can have seen that";
    Tap(middle);
    EXPECT_EQ(std::exchange(clicked, {}), "3");

    ScrollTo(100);
    Frames(80);
    const int read = Shown()[2];
    EXPECT_EQ(tapWhileOneComes(0), std::string(1, char('0' + read))) << "what he reads has stayed";
}

TEST_F(ListTest, AViewThatGrowsIsFilled) {
    // Filled on a hidden panel, whose layout sizes the view only once it shows.
    List->Host().Parent()->SetActive(false);
    List->SetList(Numbers(0, 40));
    Frames(20);
    engine::RectTransform& view = *At<engine::ScrollView>("View").Host().Rect();
    // Ten rows now fit, so the nine items made for the old height are not enough. Entry 9 has its
    // middle at 470, just inside the 480.
    view.SetHeight(480);
    List->ReloadAllItems();
    view.Host().SetActive(true);
    Frames(2);
    EXPECT_EQ(Shown(), (std::vector{0, 1, 2, 3, 4, 5, 6, 7, 8, 9}));
    // The tenth item came later than the others, and its clicks must reach the selector as well.
    List->GetListItem(9)->Click();
    EXPECT_TRUE(Selector->IsSelected(9));

    List->GoToIndex(20);
    Frame();
    const int first = Shown().front();
    view.SetHeight(580);
    Frames(2);
    EXPECT_EQ(Shown().front(), first) << "the place stays";
    // With entry 20 in the middle the view starts at 780. A height of 580 then takes in the
    // middles from 820 to 1320, which are entries 16 to 26.
    EXPECT_EQ(Shown().size(), 11u);
    At<engine::ScrollView>("View").SetVertical(0);
    Frame();
    view.SetHeight(1000);
    Frames(2);
    // The list is 40 * 50 - 10 = 1990 long, so a view of 1000 at its end starts at 990, and entry
    // 20 begins at 1000.
    EXPECT_EQ(Shown().front(), 20) << "at the end, earlier ones fill the room";
    EXPECT_EQ(Shown().back(), 39);
}

TEST_F(ListTest, FewEntriesMayStandInTheMiddle) {
    List->CenterShort = true;
    // The position is that of the row's middle; taking off half of its 40 gives the gap above the
    // first row.
    const auto top = [&] { return -List->GetListItem(0)->Host().Rect()->AnchoredPosition().y - 20; };
    List->SetList(Numbers(0, 2));
    // Two rows are 2 * 50 - 10 = 90 long, so 80 are left above and below.
    EXPECT_EQ(top(), (250 - 90) / 2);
    At<engine::ScrollView>("View").Host().Rect()->SetHeight(350);
    Frames(2);
    EXPECT_EQ(top(), (350 - 90) / 2);
    List->SetList(Numbers(0, 20));
    EXPECT_EQ(top(), 0);
}

TEST_F(ListTest, ASelectionBelongsToTheEntryNotToTheItem) {
    List->SetList(Numbers(0, 10));
    Frames(20);
    std::vector<int> counts;
    Selector->SelectionChanged.Add([&](int count) { counts.push_back(count); });
    for (const int index : {1, 2, 3}) List->GetListItem(index)->Click();
    EXPECT_TRUE(Selector->IsSelected(1) && Selector->IsSelected(2) && !Selector->IsSelected(3))
        << "two at most";
    // Items are bound to other entries here, so an item that kept its own mark would show the
    // wrong ones. The scroll clears nothing, as ClearAfterScroll is 0.
    ScrollTo(240);
    for (ListItem* item : List->GetListItems())
        EXPECT_EQ(item->Selected(), Selector->IsSelected(item->ItemIndex));
    ScrollTo(0);
    EXPECT_TRUE(List->GetListItem(2)->Selected());
    List->GetListItem(2)->Click();
    EXPECT_EQ(Selector->FirstSelectedIndex(), 1);
    Selector->ClearAfterScroll = 100;
    // The limit is 100 from the position 0: at 99 the selection is kept, at 101 it is gone.
    ScrollTo(99);
    EXPECT_TRUE(Selector->IsSelected(1));
    ScrollTo(101);
    EXPECT_FALSE(Selector->IsSelected(1));
    // Two entries selected, then all cleared. Neither the refused click on 3 nor the second click
    // on 2 reports a change.
    EXPECT_EQ(counts, (std::vector{1, 2, 0}));
}

TEST_F(ListTest, ANewListShowsNothingOfTheOldOne) {
    List->SetList(Numbers(0, 10));
    Frames(20);
    for (const int index : {1, 5}) List->GetListItem(index)->Click();
    // Sorting and filtering again keeps the selection, since the entries are still the same list;
    // SetList() drops it even though the numbers 0 to 2 come back.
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
    // The template is set only after loading, so the list has to wake up once more before it gets
    // entries.
    shelf.ListElementTemplate = List->ListElementTemplate;
    shelf.DoAwake();
    shelf.SetList(Numbers(0, 9));
    Frames(20);
    const engine::RectTransform& first = *shelf.GetListItem(0)->Host().Rect();
    EXPECT_EQ(first.Size(), glm::vec2(80, 250));
    const engine::Transform& window = At<engine::ScrollView>("Window").Host().Transform();
    // The window's right edge is at +200, and half an element of 80 further in gives 160.
    EXPECT_EQ(glm::round(glm::vec2(window.ToLocal(first.Position()))), glm::vec2(160, 0));
    shelf.SetList(Numbers(0, 2));
    Frames(20);
    EXPECT_EQ(glm::round(glm::vec2(window.ToLocal(first.Position()))), glm::vec2(160, 0))
        << "a short one too";
}

TEST_F(ListTest, AListOfOneObjectKeepsItsItemAndSelectionWhenTheObjectIsReplaced) {
    auto& list = At<ItemList>("Row");
    list.SetList(Numbers(0, 3));
    list.SelectItem(*list.ListItems[0]);
    // A further selection replaces the old one here, whereas the ScrollListSelector above refuses
    // one beyond its limit.
    list.SelectItem(*list.ListItems[2]);
    EXPECT_FALSE(list.ListItems[0]->Selected()) << "one at most";
    EXPECT_EQ(list.FirstSelectedItem(), list.ListItems[2].Get());
    list.SetList(Numbers(5, 6));
    EXPECT_EQ(list.SelectedCount(), 0);
    // Going from one entry to one entry keeps the item and its selection; the change from three
    // entries to one, just before, has cleared it.
    const auto item = list.ListItems[0];
    list.SelectItem(*item);
    list.SetList(Numbers(6, 7));
    EXPECT_EQ(list.ListItems[0], item);
    EXPECT_EQ(list.GetItemCast<NumberItem>(0)->Number(), 6);
    EXPECT_TRUE(item->Selected());
}

TEST_F(ListTest, PlainListsPlaceTheirItems) {
    Load(R"(<widget name="Shared" size="400 50"><ItemList/><ItemListLayoutHorizontal/></widget>
            <widget name="Growing" size="400 50"><ItemList ItemPreferredWidth="60"/><ItemListLayoutHorizontal DynamicSize="true" Padding="10"/></widget>
            <widget name="Hand" size="400 50"><LayoutGroup Spacing="20"/><ItemList MaxItemsBaseSpacing="5" SpacingPerExtraItem="-10"/></widget>)");
    const auto fill = [this](const char* name, int count) -> engine::Object& {
        auto& list = At<ItemList>(name);
        list.ListItemTemplate = List->ListElementTemplate;
        if (!list.Content) list.DoAwake();
        list.SetList(Numbers(0, count));
        return list.Host();
    };
    const auto places = [](engine::Object& list) {
        std::vector<float> places;
        for (const engine::Object* item : list.Children())
            places.push_back(item->Rect()->LocalPosition().x + list.Rect()->Size().x / 2);
        return places;
    };
    // Four items share the 400, so each gets 100 and the first has its middle at 50.
    EXPECT_EQ(places(fill("Shared", 4)), (std::vector<float>{50, 150, 250, 350}));
    engine::Object& growing = fill("Growing", 3);
    // The first middle is at 10 + 60 / 2 = 40, and the list grows to 3 * 60 + 2 * 10 = 200.
    EXPECT_EQ(places(growing), (std::vector<float>{40, 100, 160}));
    EXPECT_EQ(growing.Rect()->Size(), glm::vec2(200, 50));
    // Two items more than five take 10 each from the spacing of 20. The shorter hand afterwards
    // must get the 20 back, so the list has to remember the first spacing and not go on from 0.
    EXPECT_EQ(fill("Hand", 7).Get<engine::LayoutGroup>()->Spacing(), 0);
    EXPECT_EQ(fill("Hand", 3).Get<engine::LayoutGroup>()->Spacing(), 20);
}

TEST_F(ListTest, AnItemThatLeavesTheScreenIsHidden) {
    Load(
        R"(<widget name="Card" anchor="left middle" size="10 10"><ScrollScaler Curve="0 1, 1 3" Content="Face"/><widget name="Face"/></widget>)");
    engine::Object& card = At<ScrollScaler>("Card").Host();
    // The curve runs from 1 at the left edge to 3 at the right, so the middle of a screen 1000
    // wide gives 2. Off the screen at 1150 the scale stays as it was. Only the content is hidden,
    // and the card can bring it back at x = 0.
    for (const auto& [x, scale, seen] :
         {std::tuple(500.F, 2.F, true), {1150.F, 2.F, false}, {0.F, 1.F, true}}) {
        card.Rect()->SetPosition({x, 250, 0});
        Frame();
        EXPECT_FLOAT_EQ(card.Transform().LocalScale().x, scale);
        EXPECT_EQ(card.Child(0)->IsActive(), seen);
    }
}

// ---- lists that the server has not sent yet ---------------------------------------------------------------

TEST_F(GuiTest, AnAwaitedListIsRequestedAgainWhileItsPageIsOpen) {
    LoadGui(R"(<widget name="Page" active="false"><use template="gui/lists/AwaitedList"/></widget>)");
    auto& list = At<AwaitedList>("Awaited");
    engine::Object& page = *list.Host().Parent();
    int asked = 0;
    const auto pass = [&](double seconds) {
        // Ten long frames stand for the given time. The counter is reset with each pass, so a
        // result covers that pass alone.
        Frames(10, seconds / 10);
        return std::exchange(asked, 0);
    };
    list.Await([&] { ++asked; });
    EXPECT_EQ(pass(20), 0) << "the page is closed";
    page.SetActive(true);
    EXPECT_EQ(pass(4), 0);
    EXPECT_FALSE(list.Words->IsActive()) << "an answer takes its time";
    EXPECT_EQ(pass(12), 2);
    EXPECT_TRUE(list.Words->IsActive());
    EXPECT_LT(pass(600), 25) << "less and less often";
    page.SetActive(false);
    EXPECT_EQ(pass(20), 0);
    page.SetActive(true);
    // The new request replaces the old one: `asked` stays 0, because the callback that counted is
    // no longer used. Came() is called from within the request, and that must end the waiting too.
    list.Await([&] { list.Came(); });  // the list has come by now
    EXPECT_EQ(pass(20), 0);
    EXPECT_FALSE(list.Words->IsActive());
}

}  // namespace
