/*
 * Shows cast glimmers for a card and checks their colour, their place and that they vanish by
 * themselves. The glimmers become children of the object that the CardTable in use returns from
 * GlimmerPlace, so the test can count them there.
 */
#include "cards/CardTable.h"
#include "cards/widget/CardGlowManager.h"
#include "cards/widget/GUICard.h"
#include "engine/authored/Loader.h"
#include "support/UiTest.h"

namespace {

using CardGlowTest = UiTest;

struct Table : CardTable {
    engine::Ref<engine::Object> Place{};
    engine::Object* GlimmerPlace() override { return Place.Get(); }
};

TEST_F(CardGlowTest, ACastLeavesABlueOrRedGlimmerThatRemovesItself) {
    engine::Object& canvas = Load(R"(<widget name="Place"/><use template="config/CardConfig"/>)");
    Table table;
    table.Place = canvas.Find("Place");
    CardTable::Use(&table);
    GUICard* card = GUICard::InstantiateCardOnObject(engine::Template("cards/widget/GUICard"), canvas, 200);
    card->GlowManager->ShowCardCastGlimmer();
    card->GlowManager->SetCastGlowStyle(CardGlowManager::GlowColorOption::Gold);
    card->GlowManager->ShowCardCastGlimmer();
    ASSERT_EQ(table.Place->ChildCount(), 2);
    EXPECT_EQ(table.Place->Child(0)->Name(), "CastGlimmerBlue");
    EXPECT_EQ(table.Place->Child(1)->Name(), "CastGlimmerRed");
    // The card moves first, so that the third glimmer must take its position from the card at the
    // time of the cast.
    card->Host().Rect()->SetAnchoredPosition({-120, 30});
    card->GlowManager->ShowCardCastGlimmer();
    EXPECT_EQ(table.Place->Child(2)->Transform().Position(), card->Content->Transform().Position());
    Frames(60);
    EXPECT_EQ(table.Place->ChildCount(), 0);
    CardTable::Forget(table);
}

}  // namespace
