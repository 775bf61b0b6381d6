#include "cards/widget/GUICard.h"
#include "engine/authored/Loader.h"
#include "state/cards/ServerCard.h"
#include "support/CardTexts.h"
#include "support/UiTest.h"

namespace {

using CardFaceTest = UiTest;

TEST_F(CardFaceTest, AWidgetShowsTheNameOfItsCard) {
    engine::Object& canvas = Load("");
    const auto card = std::make_shared<ServerCard>(TextNode(Bolt));
    GUICard* shown = GUICard::InstantiateCardOnObjectAndInit(engine::Template("cards/widget/GUICard"), canvas,
                                                             200, card, 0, {}, {});
    EXPECT_EQ(shown->CurrentTextContent()->Title->Text(), "Bolt");
}

}  // namespace
