/*
 * Tests the box from which a player picks a card in battle. The fixture loads a small scene with
 * the box and the screens around it, and offers the cards "Ash" and "Bolt". Ask opens the box with
 * a callback that appends the card's name, or "nothing", to Told; the tests then click and compare
 * Told. Since Told gathers text across steps, it is emptied with std::exchange before a further
 * answer is checked.
 */
#include "cards/filter/ModalCardList.h"
#include "cards/hookins/HookInReinforceCard.h"
#include "cards/widget/GUICard.h"
#include "engine/ui/Canvas.h"
#include "gui/screens/GUIScreen.h"
#include "screens/battle/overlays/ShownBattleBoxes.h"
#include "state/cards/ClanCard.h"
#include "support/CardTexts.h"
#include "support/UiTest.h"

namespace {

// The box in which the player picks a card during a battle.
class CardPickTest : public UiTest {
  protected:
    void SetUp() override {
        UiTest::SetUp();
        engine::Screen::Set({1920, 1080}, 160);
        auto& canvas = *Load(R"(<use template="config/All"/><ShownBattleBoxes/>
            <use template="gui/screens/GUIRoot"><at path="Screens"><use template="Screen" name="Clans">
            <GUIScreen ScreenContent="Content"/></use></at><at path="Boxes">
            <use template="cards/filter/ModalCardList"/></at></use>)")
                            .Get<engine::Canvas>();
        canvas.ReferenceHeight = 1080;
        canvas.OnFieldsWritten();
        Frames(2);
        for (const char* name : {"Ash", "Bolt"})
            Pick.Offered.push_back(std::make_shared<ServerCard>(TextNode(BoltWith({{2, name}}))));
    }
    void Ask() {
        BattleBoxes::Instance().PickCard(
            Pick, [this](const auto& card) { Told += (card ? card->Name : "nothing") + " "; });
        Frames(30);
    }
    static GUICard& Card(int index) {
        return dynamic_cast<GUICard&>(*ModalCardList::Instance->CardList->GetListItem(index));
    }
    static bool IsOpen(const char* name) { return engine::Object::FindActive(name) != nullptr; }
    static void Click(const std::string& path) {
        engine::Object* button = engine::Object::FindActive(path);
        // A missing button ends just this helper: ASSERT_TRUE returns from Click, and the test
        // itself runs on.
        ASSERT_TRUE(button) << path;
        Tap(glm::vec2(button->Transform().ToWorld({button->Rect()->Local().Center(), 0})));
    }

    BattleBoxes::CardPick Pick{};
    std::string Told{};
};

TEST_F(CardPickTest, ACardIsPickedOrSkipped) {
    Pick.ShowNumbers = true;
    BattleBoxes::Instance().PickCard(Pick, [this](const auto&) { Told += "unseen "; });
    Frames(5);
    Card(1).Click();
    Frames(100);
    EXPECT_EQ(Told, "") << "the first tap is for reading";
    // The second request takes the place of the one that is still open. Its callback gets the
    // answer, and "unseen " must not turn up in Told.
    Ask();
    EXPECT_TRUE(Card(0).NumberTotalReg->Host().IsActive());
    // The first click reads card 1, the second takes it, so the answer is the second offered name,
    // "Bolt".
    for (int i = 0; i < 2; ++i) Card(1).Click();
    Frames(300);
    EXPECT_EQ(std::exchange(Told, ""), "Bolt ");
    EXPECT_FALSE(IsOpen("ModalCardList"));

    // Skipping answers with a null card whether or not a card is being read. While one is read,
    // the caption ends with "without a card".
    for (const bool reads : {false, true}) {
        Ask();
        if (reads) Card(1).Click();
        Frame();
        const std::string caption = ModalCardList::Instance->LabelSkipButton->Text();
        EXPECT_EQ(caption.ends_with("without a card"), reads) << caption;
        Click("Clan/ButtonSkip");
        EXPECT_EQ(std::exchange(Told, ""), "nothing ");
    }

    Pick.AllowSkip = false;
    Ask();
    EXPECT_FALSE(IsOpen("Clan/ButtonSkip"));
    // HidePick closes the box without an answer, so the callback must not run.
    BattleBoxes::Instance().HidePick();
    Frames(100);
    EXPECT_FALSE(IsOpen("ModalCardList"));
    EXPECT_EQ(Told, "");
}

TEST_F(CardPickTest, ClanCardsShowTheirLenderAndTheBattleIsLeftBeforeTheListOfClansOpens) {
    Pick.Clan = true;
    Pick.Offered = {
        std::make_shared<ClanCard>(61, engine::Json::Parse(R"({"un":"Bo","hl":9})"), TextNode(BoltWith({})))};
    Ask();
    EXPECT_TRUE(Card(0).GetHookIn<HookInReinforceCard>());

    ModalCardList::Instance->ClanScreen =
        engine::Object::FindActive("Screens")->GetBelow<GUIScreen>(engine::Parts::All);
    const auto seesClans = [] {
        return GUIScreen::CurrentActiveScreen() == ModalCardList::Instance->ClanScreen.Get();
    };
    // The assignment replaces the whole struct, so the clan card offered above is gone as well.
    // FindClan runs at the click and notes whether the screen of the clans is already the active
    // one.
    Pick = {.Clan = false, .FindClan = [&] { Told += seesClans() ? "late" : "left"; }};
    Ask();
    Click("NoClan/ButtonFindClan");
    EXPECT_EQ(Told, "left") << "the battle, before he sees the clans";
    EXPECT_TRUE(seesClans());
}

}  // namespace
