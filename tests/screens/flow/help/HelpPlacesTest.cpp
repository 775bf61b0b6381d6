/*
 * Registers the equipment help once in the loaded game and asks for it on three screens. The shop
 * and the clan form must refuse it and leave it pending, so that the main options can open it.
 */
#include "engine/core/Scene.h"
#include "gui/GuiTest.h"
#include "screens/flow/help/Tutorial.h"

namespace {

using HelpInTheGame = GuiTest;

TEST_F(HelpInTheGame, HelpOnEquipmentIsNotShownInShopsOrForms) {
    engine::Scenes::Load("maingame");
    Frames(150);
    Tutorial::RegisterTrigger(HelpTrigger::Equipment);
    for (const char* elsewhere : {"ShopGold", "PanelClanCreate"}) {
        At(elsewhere).Show();
        Frames(60);
        EXPECT_FALSE(Tutorial::Instance->ShowTutorial({})) << elsewhere;
    }
    At("PanelMainOptions").Show();
    Frames(60);
    EXPECT_TRUE(Tutorial::Instance->ShowTutorial({}));
}

}  // namespace
