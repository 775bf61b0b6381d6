/*
 * Loads the main game with automatic login and compares the rectangle of the chat button with that
 * of each control found below Screens, at three widths of the screen.
 */
#include "engine/core/Scene.h"
#include "engine/ui/Control.h"
#include "engine/ui/Image.h"
#include "gui/GuiTest.h"
#include "net/session/VaneNetwork.h"
#include "screens/social/chat/ModalChatPanel.h"

namespace {

class ChatButtonTest : public UiTest {
  protected:
    // Takes two opposite corners of the local rectangle to world space, so that widgets under
    // different parents can be compared.
    static engine::Rect Place(const engine::Object& widget) {
        const engine::RectTransform& rect = *widget.Rect();
        const glm::vec2 corner(rect.ToWorld({rect.Local().Min, 0}));
        return {corner, glm::vec2(rect.ToWorld({rect.Local().Max(), 0})) - corner};
    }
};

// The chat's button may cover only a control that fills the screen behind all others.
TEST_F(ChatButtonTest, CoversNoControlOfAnyScreen) {
    VaneNetwork::UsedBehaviour = LoginBehaviourType::autoLogin;
    engine::Scenes::Load("maingame");
    Frames(20);
    const engine::Object& root = GUIRoot::Instance->Host();
    for (const glm::ivec2& size : {glm::ivec2(1280, 720), {1560, 720}, {960, 720}}) {
        engine::Screen::Set(size, 160);
        Frames(3);
        const engine::Rect button = Place(*ModalChatPanel::Instance->ChatButtonIcon->Host().Parent());
        for (const engine::Control* control :
             root.Find("Screens")->GetAllBelow<engine::Control>(engine::Parts::All)) {
            if (!control->Host().Rect()) continue;
            const engine::Rect place = Place(control->Host());
            // Height alone decides this: at 720 a control taller than 576 counts as the
            // background, however narrow it is.
            const bool isBehindAll = place.Size.y > 0.8F * static_cast<float>(size.y);
            // The comparisons are strict, so two rectangles that only share an edge do not meet.
            const bool meets = place.Min.x < button.Max().x && place.Max().x > button.Min.x &&
                               place.Min.y < button.Max().y && place.Max().y > button.Min.y;
            EXPECT_TRUE(isBehindAll || !meets) << control->Host().Path() << " at " << size.x;
        }
    }
}

}  // namespace
