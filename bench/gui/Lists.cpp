/*
 * Compares a list of 10,000 rows with one of 100, first when it is opened and then when it
 * scrolls. Both lists come from one scene text and build their rows from the same inactive sample.
 * Shown fills and moves one of them, and the engine's frames do the layout in between. Both lists
 * stay active throughout, so each timing also contains the idle frames of the other.
 */
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/authored/Registry.h"
#include "engine/core/Prototype.h"
#include "engine/core/Screen.h"
#include "engine/core/World.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "gui/lists/ScrollInfinite.h"
#include "support/Measure.h"

namespace {

// Expects a list object that holds a std::string and writes it to the label below the row.
struct TextRow : ListItem {
    void DoSetDisplayObject(const ListObject& object, int) override {
        Host().GetBelow<engine::Label>()->SetText(*object.As<std::string>());
    }
    void RefreshDisplayObject() override {}
};
// The scene text uses TextRow as an element, so the type has to be registered under this name.
AUTHORED(TextRow, ListItem);

constexpr const char* Scene = R"(<scene><widget name="Canvas"><Canvas/><widget name="Root"><GUIRoot/>
    <widget name="Sample" size="400 50" active="false"><Image/><TextRow/><widget><Label/></widget></widget>
    <widget size="400 700"><ScrollView Content="Many"/><widget name="Many" anchor="stretch top" size="0 10">
        <ScrollInfinite Type="Vertical" Reverse="true" ListElementTemplate="Sample" ElementSize="50"/>
    </widget></widget>
    <widget size="400 700"><ScrollView Content="Few"/><widget name="Few" anchor="stretch top" size="0 10">
        <ScrollInfinite Type="Vertical" Reverse="true" ListElementTemplate="Sample" ElementSize="50"/>
    </widget></widget></widget></widget></scene>)";

class Shown {
  public:
    // Needs the scene to be entered already, as it looks up the list by name. It keeps a
    // reference, so it must not outlive the scene.
    Shown(const char* name, int rows) : _list(*engine::Object::FindActive(name)->Get<ScrollInfinite>()) {
        std::vector<ListObject> entries;
        for (int i = 0; i < rows; ++i) entries.push_back(ListObject::Of("Row " + std::to_string(i)));
        _rows = std::make_shared<ScrollList::BaseBackingList>(std::move(entries));
    }
    void Open() {
        // Sets the same rows twenty times before a single frame, so the cost of SetList weighs
        // more than that of the frame.
        for (int i = 0; i < 20; ++i) _list.SetList(_rows);
        engine::World::Instance().Frame(0.02);
    }
    void Scroll() {
        for (int i = 0; i < 200; ++i) {
            // Moves 40 pixels a frame, less than a row of 50, up to 3,960, and then starts again
            // from the top.
            const float distance = static_cast<float>(i % 100) * 40;
            // Turns pixels into a share of the way that can be scrolled, so both lists move
            // equally far. With 100 rows of 50 that way is 5,000 - 700 = 4,300, and 40 pixels give
            // about 0.99.
            _list.ScrollRect()->SetVertical(1 - distance / (_list.Host().Rect()->Size().y - 700));
            engine::World::Instance().Frame(0.02);
        }
    }

  private:
    ScrollInfinite& _list;
    std::shared_ptr<ScrollList::BaseBackingList> _rows{};
};

const bench::Measurement Long("lists", [] {
    engine::StartEngine();
    engine::Screen::Set({1280, 720}, 160);
    {
        auto objects = engine::Build(engine::ParseNode(Scene, "lists"));
        engine::Prototype::Enter(std::move(objects), nullptr, true);
        engine::World::Instance().Frame(0.02);
        Shown many("Many", 10000), few("Few", 100);
        bench::PrintRatio(
            "lists: 10,000 rows open, in times of 100", [&] { many.Open(); }, [&] { few.Open(); });
        bench::PrintRatio(
            "lists: 10,000 rows scroll, in times of 100", [&] { many.Scroll(); }, [&] { few.Scroll(); });
    }
    engine::ResetEngine();
});

}  // namespace
