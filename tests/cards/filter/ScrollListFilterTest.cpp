/*
 * Fills a scroll list with cards and checks which of them its filter lets through, in which order,
 * and what the buttons above it show. Give() hands the cards to the list, the filter sorts and
 * thins them out, and Shown() reads the result back as one string of names. The sort the player
 * prefers is static and shared by all filters, so SetUp() sets it before the scene is loaded.
 * Setters of the filter act on the list at once, while fields written directly count from the next
 * Give().
 */
#include "cards/filter/ScrollListFilter.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "state/cards/HeroCard.h"
#include "support/ExpectedLog.h"
#include "support/UiTest.h"

namespace {

using enum HeroClass;
using Sort = ScrollListFilter::SortOption;

class ScrollListFilterTest : public UiTest {
  protected:
    void SetUp() override {
        UiTest::SetUp();
        // An earlier test may have pressed the sort button and left another value here.
        ScrollListFilter::PreferredSort = Sort::Alpha;
        Load(R"(<use template="config/All"/><widget name="Root"><GUIRoot/>
            <use template="cards/filter/FilteredCards" name="Shelf"><at path="Shelf/View/Cards">
                <ScrollListSubFilter FilterName="mages" HeroClassFilter="Mage" Sort="Cost"/></at></use></widget>)");
        Frame();
        List = engine::Object::FindActive("Cards")->Get<ScrollList>();
        Filter = List->Host().Get<ScrollListFilter>();
    }
    // T matters to the filter: it treats a HeroCard differently from other cards.
    template <class T = ServerCard>
    static std::shared_ptr<T> Card(const char* name, HeroClass hero, int rarity = 0, int cost = 0) {
        auto card = std::make_shared<T>();
        card->Name = name;
        card->Class = hero;
        card->Rarity = rarity;
        // Sorting by cost reads this field.
        card->Power = cost;
        return card;
    }
    void Give(const std::vector<std::shared_ptr<ServerCard>>& cards) {
        List->SetList(MakeListObjects(cards));
    }
    // "edge" and "Élan" show that names are compared without regard to case or accents, and the
    // null entry has to be left out: six of the seven are counted.
    void GiveAll() {
        Give({Card("edge", Fighter, 3, 2), Card("Arrow", Archer, 0, 3), Card("Élan", All, 0, 1),
              Card("Bolt", Mage, 3, 1), Card<HeroCard>("Dara", Mage, 0, 9), nullptr,
              Card<HeroCard>("Cole", Archer, 0, 9)});
    }
    std::string Shown() const {
        std::string names;
        for (int i = 0; i < Filter->GetTotalCount(); ++i)
            names += (i ? " " : "") + List->GetBackingItem<ServerCard>(i)->Name;
        return names;
    }
    // Find() also returns parts that are switched off, which FindActive() would not; several tests
    // check that a part is hidden.
    static engine::Object& Part(const char* path) {
        return *engine::Object::Roots()[0]->Find("Root/Shelf")->Find(path);
    }
    // Returns the caption as it is after the press, or an empty string for a button without a
    // label.
    static std::string Press(const char* button) {
        Part(button).Get<engine::Button>()->Press();
        engine::Label* caption = Part(button).GetBelow<engine::Label>();
        return caption ? caption->Text() : "";
    }

    engine::Ref<ScrollList> List{};
    engine::Ref<ScrollListFilter> Filter{};
};

TEST_F(ScrollListFilterTest, FiltersCardsByClassAndRarityAndHeroesByClassOnly) {
    // None switches a filter off, whereas All is a choice of its own: it passes cards that belong
    // to all classes, and heroes of any class. Heroes ignore the rarity, so Dara passes as a Mage
    // even where Rare is asked for and Bolt, which is Epic, drops out.
    const struct {
        HeroClass Class;
        RarityType Rarity;
        const char* Shown;
    } cases[] = {
        {None, RarityType::None, "Arrow Bolt Cole Dara edge Élan"},
        {All, RarityType::None, "Cole Dara Élan"},
        {Mage, RarityType::None, "Bolt Dara"},
        {Rogue, RarityType::None, ""},
        {None, RarityType::Epic, "Bolt Cole Dara edge"},
        {Mage, RarityType::Rare, "Dara"},
    };
    for (const auto& wanted : cases) {
        Filter->HeroClassFilter = wanted.Class;
        Filter->RarityFilter = wanted.Rarity;
        // The fields above are set without a setter, so the list has to be given anew.
        GiveAll();
        EXPECT_EQ(Shown(), wanted.Shown) << engine::EnumName(wanted.Class);
        EXPECT_EQ(Part("Shelf/Message").IsActive(), *wanted.Shown == '\0');
    }
}

TEST_F(ScrollListFilterTest, CardsWithTheSameValueAreSortedByName) {
    GiveAll();
    Filter->SetSort(Sort::Cost);
    // The costs are 1 1 2 3 9 9; Bolt and Élan share the 1, Cole and Dara the 9, and the name
    // decides.
    EXPECT_EQ(Shown(), "Bolt Élan edge Arrow Cole Dara");
    Filter->SetSort(Sort::Rarity);
    EXPECT_EQ(Shown(), "Arrow Cole Dara Élan Bolt edge");
    EXPECT_EQ(Press("Tabs/ButtonSort"), "Rarity") << "it is no choice of the button";
    // Only the button records a preference; SetSort() leaves it alone.
    EXPECT_EQ(ScrollListFilter::PreferredSort, Sort::Alpha);

    List->SetTag({"upgrade"});
    Filter->SetSort(Sort::Alpha);
    const auto few = Card("Ash", Mage), many = Card("Zeal", Mage);
    few->Number = 3;
    few->NumberUpgraded = 1;
    many->Number = 5;
    many->NumberUpgraded = 2;
    Give({few, many});
    // By name alone Ash would be first.
    EXPECT_EQ(Shown(), "Zeal Ash") << "what can be upgraded comes first";
}

TEST_F(ScrollListFilterTest, ButtonsStepThroughTheirChoicesAndBeginAgain) {
    GiveAll();
    int changes = 0;
    Filter->OnFilterChanged.Add([&] { ++changes; });
    // "Any Class" stands for All and "Class" for no filter; after that the round starts again, so
    // the eighth press is back at Archer.
    for (const char* caption :
         {"Archer", "Fighter", "Mage", "Priest", "Rogue", "Any Class", "Class", "Archer"})
        EXPECT_EQ(Press("Tabs/ButtonClass"), caption);
    EXPECT_EQ(Shown(), "Arrow Cole") << "also after a choice that no card has passed";
    for (const char* caption : {"Common", "Uncommon", "Rare", "Epic", "Mythic", "Rarity"})
        EXPECT_EQ(Press("Tabs/ButtonRarity"), caption);
    // Eight presses for the class and six for the rarity, each reported once.
    EXPECT_EQ(changes, 14);

    Filter->RequireClassFilter(true);
    Filter->SetFilterByClass(All);
    // With a class required the step to "Class", which would filter nothing, is skipped.
    EXPECT_EQ(Press("Tabs/ButtonClass"), "Archer");

    EXPECT_EQ(Press("Tabs/ButtonSort"), "1-9");
    // This sort comes from code, so Reset() goes back to the one chosen by the button before.
    Filter->SetSort(Sort::Alpha);
    Filter->Reset();
    EXPECT_EQ(Filter->Sort, Sort::Cost) << "the player's last choice";
    EXPECT_EQ(Filter->HeroClassFilter, Archer) << "one is required";
    EXPECT_EQ(Press("Tabs/ButtonSort"), "A-Z");
}

TEST_F(ScrollListFilterTest, AnAuthoredFilterIsSetByItsName) {
    EXPECT_TRUE(Filter->SetFilter("mages"));
    GiveAll();
    // The authored filter brings its sort along: Bolt costs 1 and Dara 9.
    EXPECT_EQ(Shown(), "Bolt Dara");
    // An unknown name is refused and also takes the previous filter away, as all six cards pass
    // afterwards.
    EXPECT_FALSE(Filter->SetFilter("bakers"));
    GiveAll();
    EXPECT_EQ(Filter->GetTotalCount(), 6);
    EXPECT_TRUE(Filter->SetFilter(""));
}

TEST_F(ScrollListFilterTest, ClassButtonsShowWhichClassesTheCardsHave) {
    Filter->ShowFilter(false, true);
    EXPECT_FALSE(Part("Tabs").IsActive());
    const std::vector<std::shared_ptr<ServerCard>> cards = {Card("Arrow", Archer), Card("Blink", Rogue)};
    Give(cards);
    Filter->RefreshClassButtons(cards);
    EXPECT_FALSE(Part("Classes/Mage").IsActive());
    EXPECT_TRUE(Part("Classes/Archer/Glow").IsActive());
    // No class had been chosen, so the refresh picks Archer, which has a card, and Blink is
    // filtered out.
    EXPECT_EQ(Shown(), "Arrow");

    Filter->ShowFilter(true);
    Press("Classes/Mage");
    EXPECT_EQ(Filter->GetTotalCount(), 0);
    EXPECT_TRUE(Part("Classes/Mage/Glow").IsActive());
    EXPECT_FALSE(Part("Classes/Archer/Glow").IsActive());
    engine::Object& number = Part("Classes/Mage/Number");
    Filter->SetClassNumbers(ScrollListFilter::ClassNumbers{{Mage, 1200}});
    EXPECT_EQ(number.GetBelow<engine::Label>()->Text(), "1.200");
    Filter->SetClassNumbersFromList(cards);
    // A class without cards in the list shows a 0; without any numbers, as below, the number is
    // hidden.
    EXPECT_EQ(number.GetBelow<engine::Label>()->Text(), "0");
    Filter->SetClassNumbers({});
    EXPECT_FALSE(number.IsActive());
}

TEST_F(ScrollListFilterTest, ASecondTapOnTheClassShowsAllCardsUnlessAClassHasToBeChosen) {
    Give({Card("Arrow", Archer), Card("Blink", Rogue)});
    for (const bool isNeeded : {false, true}) {
        Filter->RequireClassFilter(isNeeded);
        Filter->SetFilterByClass(None);
        // The first tap chooses Rogue. The second one clears the choice, or leaves it as it is if
        // a class is required.
        for (int i = 0; i < 2; ++i) Press("Classes/Rogue");
        EXPECT_EQ(Shown(), isNeeded ? "Blink" : "Arrow Blink");
    }
}

}  // namespace
