/*
 * Gives the GUI tests a common base: a ready-made root with its sections, a way to find widgets by
 * name, and a list for noting events. A test loads its markup, finds components with At(), acts on
 * them, and compares TakeTold() with what it expects. The list is shared by the whole program, so
 * SetUp() empties it before each test.
 */
#pragma once
#include "gui/screens/GUIRoot.h"
#include "gui/screens/GUIScreen.h"
#include "support/ExpectedLog.h"
#include "support/UiTest.h"

#include <string>
#include <vector>

// What the screens, widgets and callbacks of a test have noted, in order.
inline std::vector<std::string>& Told() {
    static std::vector<std::string> told;
    return told;
}
// Hands over the notes and leaves the list empty, so two calls in a row never report the same
// event twice.
inline std::vector<std::string> TakeTold() { return std::exchange(Told(), {}); }

// For tests of screens, boxes and widgets below a GUIRoot.
class GuiTest : public UiTest {
  protected:
    void SetUp() override {
        UiTest::SetUp();
        Told().clear();
    }
    // Loads sections, and a root with `content`, a black fader, a back button, a banner and an input blocker.
    static engine::Object& LoadGui(const std::string& content, const std::string& rootFields = {}) {
        // The GUIRoot tag stays open until `rootFields` is inserted, so that text must be
        // attributes, such as TotalFader="Night".
        return Load(R"(
            <widget name="Sections">
                <widget name="Village"><SceneManager/></widget>
                <widget name="Arena"><SceneManager/></widget>
                <widget name="Forge"><SceneManager/></widget>
            </widget>
            <widget name="GUIRoot">
                <GUIRoot SceneFader="Black" ButtonBack="Back" InputBlocker="Blocker" ConnectionErrorContainer="Banner"
                         SceneManagerContainer="Sections" DefaultSceneManager="Village" )" +
                    rootFields + R"(/>
                <widget name="Catcher"><TouchArea/><PointerEvents Down="GUIRoot.PointerDown"/></widget>
                <widget name="Black"><Image TakesTouches="false"/><UIFader/></widget>)" +
                    content + R"(
                <widget name="Back" anchor="left top" size="50 50"><Image/><Button Click="GUIRoot.ClickBack"/></widget>
                <widget name="Banner" anchor="center top" size="200 40"><Image TakesTouches="false"/></widget>
                <widget name="Blocker"><TouchArea/></widget>
            </widget>)");
    }
    template <class T = GUIScreen>
    static T& At(const std::string& name) {
        // Inactive widgets are searched too, and a name counts only if its object has a T. The
        // first match wins, so names should be unique for each type.
        for (engine::Object* root : engine::Object::Roots())
            for (T* found : root->GetAllBelow<T>(engine::Parts::All))
                if (found->Host().Name() == name) return *found;
        engine::Fail("the test has no " + name);
    }
    static std::string Current() {
        const GUIScreen* screen = GUIScreen::CurrentActiveScreen();
        return screen ? screen->Host().Name() : "none";
    }
};
