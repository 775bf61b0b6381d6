/*
 * Drives the pay box, the tag filter box and the card picker through their real templates, with
 * taps and the back key. Callbacks append what they are told to `Told`, so one string shows which
 * of them ran, how often and in which order. Many tests go on tapping after a choice has been
 * made, because a box that is closing or casting has to ignore further input. Others open the
 * picker from its own callback, where the end of the old offer must not close the new one.
 */
#include "cards/filter/GUICardFilterOptionButton.h"
#include "cards/filter/ModalCardFilterBox.h"
#include "cards/filter/ModalCardList.h"
#include "cards/widget/GUICard.h"
#include "cards/widget/ShownPayCards.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "gui/boxes/MessageBoxPay.h"
#include "gui/screens/GUIRoot.h"
#include "gui/screens/GUIScreen.h"
#include "state/cards/ServerCard.h"
#include "support/CardTexts.h"
#include "support/ExpectedLog.h"
#include "support/UiTest.h"

namespace {

// The boxes as the client's own templates define them.
class CardBoxesTest : public UiTest {
  protected:
    void SetUp() override {
        UiTest::SetUp();
        engine::Screen::Set({1920, 1080}, 160);
        auto& canvas = *Load(R"(<use template="config/All"/><use template="gui/screens/GUIRoot">
            <at path="Screens"><use template="Screen" name="Clans"><GUIScreen ScreenContent="Content"/></use></at><at path="Boxes">
            <use template="cards/filter/ModalCardFilterBox"/><use template="cards/filter/ModalCardList"/></at></use>)")
                            .Get<engine::Canvas>();
        // The field is changed after the load, so the canvas has to be told by hand.
        canvas.ReferenceHeight = 1080;
        canvas.OnFieldsWritten();
        Frames(2);
    }
    static bool IsOpen(const char* box) { return engine::Object::FindActive(box) != nullptr; }
    // Taps the middle of the button on the screen, so the tap takes the same way as a player's.
    // The assertion leaves only this helper: after a failure the test itself goes on.
    static void Click(const std::string& path) {
        engine::Object* button = engine::Object::FindActive(path);
        ASSERT_TRUE(button) << path;
        Tap(glm::vec2(button->Transform().ToWorld({button->Rect()->Local().Center(), 0})));
    }
    static void Back() { GUIRoot::Instance->ClickBackKey(); }

    ModalCardList::Offer Three() {
        ModalCardList::Offer offer{.Title = "Choose"};
        for (const char* name : {"Ash", "Bolt", "Coil"})
            offer.Cards.push_back(std::make_shared<ServerCard>(TextNode(BoltWith({{2, name}}))));
        // Names are separated by a space, so two choices give "Ash Coil ".
        offer.CardSelected = [this](GUICard* card) { Told += card->Card->Name + " "; };
        return offer;
    }
    // Opens the picker, and passes frames until all its cards have come in.
    void Show(void (ModalCardList::*mode)(const ModalCardList::Offer&), const ModalCardList::Offer& offer) {
        (Picker().*mode)(offer);
        // A cancel lands in the same string as the chosen names, which shows their order as well.
        Picker().ClickCancelCallback = [this] { Told += "cancelled "; };
        Frames(30);
    }
    static ModalCardList& Picker() { return *ModalCardList::Instance; }
    // Clicks the widget itself without a hit test, so it also reaches cards of a picker that is
    // closing or playing a cast. The picker has to turn such clicks down by itself.
    static void TapCard(int index) { Picker().CardList->GetListItem(index)->Click(); }

    std::string Told{};
};

// ---- paying ----

TEST_F(CardBoxesTest, ACardPaysInPlaceOfGemsAsLongAsThereIsOne) {
    engine::Object::Create("Cards").Add<ShownPayCards>();
    const auto cards = Three().Cards;
    // None of this card is left: the tap on it below must neither pay nor close the box, as the
    // second card is still to be tapped.
    cards[0]->Number = 0;
    cards[1]->Number = 2;
    const auto pay = [this](const std::string& kind, int value) { Told += kind + std::to_string(value); };
    MessageBoxPay::Instance->Show("Refill?", "", {}, -1, 5, true, pay, {}, cards);
    Frames(30);
    Click("MessageBoxPay/Panel/Card1");
    EXPECT_EQ(Told, "");
    Click("MessageBoxPay/Panel/Card2");
    // For a card the callback gets the kind "card" and the card's ID as the value, not a price.
    EXPECT_EQ(Told, "card" + std::to_string(cards[1]->CardID));
}

// ---- tags ----

TEST_F(CardBoxesTest, ChosenTagsCountWhenTheBoxCloses) {
    using enum CardFilterType;
    ModalCardFilterBox& box = *ModalCardFilterBox::Instance;
    const auto open = [&] { box.Show([&] { Told += "changed "; }); };
    // Empties `Told` as it returns it, so that each round sees only its own calls.
    const auto close = [&] {
        Click("ModalCardFilterBox/Panel/Buttons/ButtonOK");
        EXPECT_FALSE(IsOpen("ModalCardFilterBox"));
        return std::exchange(Told, {});
    };
    open();
    Frame();
    Click("Options/Poison");
    Click("Options/Heal");
    // Until the box closes, the taps change only the box's own choice, not CurrentFilters.
    EXPECT_TRUE(box.CurrentFilters.empty());
    EXPECT_EQ(close(), "changed ");
    EXPECT_EQ(box.CurrentFilters, (std::vector{Heal, Poison})) << "in the order of the buttons";

    open();
    // The second tap takes the first one back, so the box closes with Heal and Poison as before
    // and does not call back.
    Click("Options/Draw");
    Click("Options/Draw");
    EXPECT_EQ(close(), "") << "the choice is the same";

    open();
    Click("ModalCardFilterBox/Panel/Buttons/ButtonReset");
    // The back key closes the box just as the OK button does: the reset counts and is reported.
    Back();
    EXPECT_FALSE(IsOpen("ModalCardFilterBox"));
    EXPECT_EQ(Told, "changed ");
    EXPECT_TRUE(box.CurrentFilters.empty());
}

TEST_F(CardBoxesTest, ChosenAndOtherTagsDifferInColorOnceOneIsChosen) {
    ModalCardFilterBox::Instance->Show({});
    Frame();
    const auto color = [](const char* tag) {
        return engine::Object::FindActive(tag)->Get<GUICardFilterOptionButton>()->Background->Color();
    };
    EXPECT_EQ(color("Options/Heal"), color("Options/Armor"));
    // With nothing chosen all tags share this color. One choice moves both groups away from it,
    // the chosen tag and the rest, to two different colors.
    const engine::Color usual = color("Options/Heal");
    Click("Options/Heal");
    EXPECT_NE(color("Options/Heal"), usual);
    EXPECT_NE(color("Options/Armor"), usual);
    EXPECT_NE(color("Options/Heal"), color("Options/Armor"));
    EXPECT_EQ(engine::Object::FindActive("Options/ElementDamage/Text")->Get<engine::Label>()->Text(),
              "Element Dmg");
    EXPECT_FALSE(engine::Object::FindActive("Options/ElementWeak"));
}

// ---- the picker ----

TEST_F(CardBoxesTest, ASelectedCardClosesThePicker) {
    Show(&ModalCardList::ShowSelectSingleCard, Three());
    TapCard(1);
    // The choice has been made, so neither this tap nor the back key may add a second name or
    // "cancelled".
    TapCard(2);
    Back();
    Frames(10);
    EXPECT_EQ(Told, "Bolt ");
    EXPECT_FALSE(IsOpen("ModalCardList"));
    // The root keeps account of modal boxes too; an entry left behind would go on counting as an
    // open box.
    EXPECT_FALSE(GUIRoot::Instance->HasActiveModalScreens());
}

TEST_F(CardBoxesTest, AClickedCardLeavesThePickerOpen) {
    Show(&ModalCardList::ShowClickSingleCard, Three());
    TapCard(0);
    TapCard(2);
    EXPECT_TRUE(IsOpen("ModalCardList"));
    Back();
    Frames(10);
    EXPECT_EQ(Told, "Ash Coil cancelled ");
    EXPECT_FALSE(IsOpen("ModalCardList"));
}

TEST_F(CardBoxesTest, TheCallbackOfAChoiceMayOpenThePickerAgain) {
    auto first = Three(), second = Three();
    second.Title = "Again";
    // Runs inside the click that closes the first offer. The picker has to finish closing before
    // it calls back, or at least must not close what the callback has opened.
    first.CardSelected = [&](GUICard*) { Picker().ShowSelectSingleCard(second); };
    Show(&ModalCardList::ShowSelectSingleCard, first);
    TapCard(0);
    Frames(30);
    EXPECT_TRUE(IsOpen("ModalCardList"));
    EXPECT_EQ(Picker().LabelTitle->Text(), "Again");
    TapCard(2);
    EXPECT_EQ(Told, "Coil ");
}

TEST_F(CardBoxesTest, AfterTheFirstCastOtherTapsDoNothing) {
    // In this mode the first tap on a card brings it up to be read and a second tap on the same
    // card casts it. Here Ash is read, then Bolt is read and cast; what follows until the movement
    // ends is ignored.
    Show(&ModalCardList::ShowCastSingleCard, Three());
    TapCard(0);
    Frames(3);
    EXPECT_EQ(Told, "") << "it is read first";
    TapCard(1);
    TapCard(1);
    EXPECT_EQ(Told, "");
    TapCard(0);
    Back();
    Frames(3);
    EXPECT_EQ(Told, "Bolt ") << "before its movement has ended";
    EXPECT_TRUE(IsOpen("CastCard/GUICard"));
    TapCard(2);
    Picker().ClickCancelClan();
    // The picker stays modal during the movement, although the choice has been reported.
    EXPECT_TRUE(GUIRoot::Instance->HasActiveModalScreens());
    Frames(300);
    EXPECT_EQ(Told, "Bolt ");
    EXPECT_FALSE(IsOpen("ModalCardList"));

    // The block on taps ends with the cast, so the next offer takes a choice again.
    Show(&ModalCardList::ShowSelectSingleCard, Three());
    TapCard(0);
    EXPECT_EQ(Told, "Bolt Ash ");
}

TEST_F(CardBoxesTest, APickerShownDuringACastStaysOpen) {
    auto offer = Three();
    // This callback runs while the cast is still moving. The end of the movement must then leave
    // the picker open, as it shows another offer by now.
    offer.CardSelected = [&](GUICard*) { Picker().ShowClickSingleCard(Three()); };
    Show(&ModalCardList::ShowCastSingleCard, offer);
    TapCard(1);
    TapCard(1);
    Frames(300);
    EXPECT_TRUE(IsOpen("ModalCardList/Content/Shelf"));
    TapCard(2);
    EXPECT_EQ(Told, "Coil ");
}

TEST_F(CardBoxesTest, BackDoesNothingWhileAPanelShowsBelowTheCards) {
    const auto text = [](const char* label) {
        return engine::Object::FindActive(label)->Get<engine::Label>()->Text();
    };
    Show(&ModalCardList::ShowSelectSingleCard, Three());
    Picker().EnableClanPanel(true);
    // Kept for the comparison further down, after EnableLowerPanel() has written other words into
    // the same panel.
    const std::string own = text("Clan/TextLeft");
    EXPECT_FALSE(own.empty());

    // A new offer starts without the panel, so the back button shows again.
    Show(&ModalCardList::ShowSelectSingleCard, Three());
    EXPECT_TRUE(IsOpen("ButtonBack"));
    Picker().EnableLowerPanel("left", "right", "", true);
    EXPECT_FALSE(IsOpen("ButtonBack")) << "it would do nothing";
    EXPECT_EQ(text("ButtonSkip/Text"), "<size=+20>Continue</size>");
    Picker().EnableLowerPanel("left", "right", "It costs a turn", true);
    // The third text becomes a second line of the button; an empty one, as above, adds no line
    // break.
    EXPECT_EQ(text("ButtonSkip/Text"), "<size=+20>Continue</size>\nIt costs a turn");
    Back();
    EXPECT_TRUE(IsOpen("ModalCardList"));
    Frame();
    Click("Clan/ButtonSkip");
    EXPECT_EQ(std::exchange(Told, {}), "cancelled ");

    Show(&ModalCardList::ShowSelectSingleCard, Three());
    Picker().EnableClanPanel(true);
    EXPECT_EQ(text("Clan/TextLeft"), own) << "not what another panel said";

    // An offer without cards shows the default message in place of the shelf's cards.
    Show(&ModalCardList::ShowSelectSingleCard, {});
    Picker().EnableClanPanel(false);
    EXPECT_FALSE(IsOpen("Content/Clan"));
    EXPECT_EQ(text("Shelf/Message"), Picker().DefaultNoCardsMessage);
    Frame();
    Click("NoClan/ButtonAlone");
    EXPECT_EQ(std::exchange(Told, {}), "cancelled ");

    // The button that leads to the clans needs a screen to go to. Leaving by it is not a cancel,
    // so the callback stays silent.
    Picker().ClanScreen = engine::Object::FindActive("Clans")->Get<GUIScreen>();
    Show(&ModalCardList::ShowSelectSingleCard, {});
    Picker().EnableClanPanel(false);
    Frame();
    Click("NoClan/ButtonFindClan");
    EXPECT_EQ(Told, "") << "he is on his way to the clans";
    EXPECT_EQ(GUIScreen::CurrentActiveScreen(), Picker().ClanScreen.Get());
}

}  // namespace
