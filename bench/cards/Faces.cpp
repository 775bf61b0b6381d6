// The time of lists of cards: a frame that shows new card faces, compared with known faces, and scrolling
// through 5,000 cards, compared with 50.
#include "cards/widget/GUICard.h"
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/core/World.h"
#include "engine/render/RenderTarget.h"
#include "engine/render/Window.h"
#include "engine/ui/ScrollView.h"
#include "state/cards/ServerCard.h"
#include "support/CardTexts.h"
#include "support/Measure.h"

namespace {

constexpr int KnownFaces = 60, Frames = 10;

// The name goes to the outer widget, by which Shelf finds it. The inner names are the same on both
// shelves.
std::string ShelfNamed(const std::string& name) {
    return "<widget name=\"" + name + R"("><ScrollView Content="Rows" Horizontal="true" Vertical="false"/>
        <widget name="Rows" anchor="left middle" size="10 310">
            <ScrollInfinite ListElementTemplate="template:cards/widget/GUICard" ElementSize="150"/></widget></widget>)";
}

std::string Scene() {
    return R"(<scene><use template="config/All"/><use template="cards/face/CardScreenGrabber"/>
        <widget name="Canvas"><Canvas ReferenceHeight="720"/><widget><Image Sprite="ui/backdrop"/></widget>
            <widget name="Root"><GUIRoot/>)" +
           ShelfNamed("Many") + ShelfNamed("Few") + "</widget></widget></scene>";
}

// Makes a new object at each call, so two cards of one face share their text but not their
// ServerCard.
std::shared_ptr<ServerCard> Card(int face) {
    return std::make_shared<ServerCard>(TextNode(BoltWith({{2, "Card " + std::to_string(face)}})));
}

// One scrolling list of the scene with its own render target. Its widget must be active when the
// list is scrolled or its cards are turned, and the constructor leaves it inactive.
class Shelf {
  public:
    Shelf(const std::string& name, int count)
        : _top(engine::Object::FindActive(name)), _list(_top->GetBelow<ScrollInfinite>()) {
        std::vector<ListObject> cards;
        // The faces repeat after 60 cards: 5,000 cards show no more different faces than 60 would,
        // so the long list differs from the short one in length only.
        for (int i = 0; i < count; ++i) cards.push_back(Card(i % KnownFaces));
        _list->SetList(std::move(cards));
        // Goes from card 59 down to 0, so the known faces have come up before any timing and the
        // list rests at its start.
        for (int i = KnownFaces; i-- > 0;) Show(i);
        _top->SetActive(false);
    }
    void Open(bool open) { _top->SetActive(open); }
    void Scroll() {
        // Ten steps of four cards, from 0 to 36, which stays inside the list of 50 too.
        for (int i = 0; i < Frames; ++i) Show(i * 4);
    }
    // Replaces the first cards in view.
    void Turn(int cards, bool areNew) {
        // New faces count up from 1001, beyond the known 0 to 59, so none comes twice. Known ones
        // follow from the last number: at 1012 the twelve cards get faces 52 to 59 and 0 to 3.
        for (int i = 0; i < cards; ++i)
            _list->GetListItem(i)->SetDisplayObject(Card(areNew ? ++_newest : (_newest + i) % KnownFaces), i,
                                                    -1);
        Draw();
    }

  private:
    void Show(int first) {
        _list->GoToIndex(first);
        Draw();
    }
    void Draw() {
        engine::World::Instance().Frame(1.0 / 60);
        engine::Stage::Instance().DrawScreen(_target);
        // Reading the pixels back waits for the drawing, so the time covers the finished picture
        // and not just the commands for it.
        _target.Read();
    }

    engine::Ref<engine::Object> _top;
    engine::Ref<ScrollInfinite> _list;
    engine::RenderTarget _target{1280, 720};
    int _newest = 1000;
};

const bench::Measurement Faces("cards", [] {
    engine::StartEngine();
    engine::Window::Instance().Open({"bench", {1280, 720}, true});
    {
        engine::Prototype::Enter(engine::Build(engine::ParseNode(Scene(), "cards")), nullptr, true);
        engine::World::Instance().Frame(0.02);
        Shelf many("Many", 5000), few("Few", 50);
        many.Open(true);
        bench::PrintRatio(
            "cards: a frame with a new face, in times of one without", [&] { many.Turn(1, true); },
            [&] { many.Turn(1, false); }, {.Goal = 2});
        bench::PrintRatio(
            "cards: a frame with twelve new faces, in times of one without", [&] { many.Turn(12, true); },
            [&] { many.Turn(12, false); }, {.Goal = 10});
        const auto scroll = [&](Shelf& shelf, Shelf& other) {
            // The other shelf is closed first, so that the frames of a timing hold one list. Both
            // sides pay for the same switching.
            other.Open(false);
            shelf.Open(true);
            shelf.Scroll();
        };
        bench::PrintRatio(
            "cards: 5,000 scroll, in times of 50", [&] { scroll(many, few); }, [&] { scroll(few, many); },
            {.Rounds = 100, .Goal = 1.1});
    }
    // The block above has ended, so the shelves have released their references and render targets
    // before the engine and the window go.
    engine::ResetEngine();
    engine::Window::Instance().Close();
});

}  // namespace
