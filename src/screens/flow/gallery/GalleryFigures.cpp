/*
 * Runs a viewer in which a unit can be swapped and ordered about on boards whose options can be
 * toggled. OnCreated collects the names of units and boards and builds one button for each entry
 * of a fixed table of orders. The unit is replaced in two steps: something destroys the figure,
 * and OnFrame puts in the one that _unit points to once the reference is empty. Boards are copied
 * anew in ShowBoard for each change, a toggled option included, and the option buttons are then
 * rebuilt from _options and _chosen.
 */
#include "screens/flow/gallery/GalleryFigures.h"

#include "battle/figures/animators/HeroAnimator.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/level/LevelTemplate.h"
#include "battle/scene/level/LevelTemplateOption.h"
#include "content/AssetBundleManager.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/scene/Camera.h"
#include "engine/scene/SceneLighting.h"
#include "engine/ui/Label.h"
#include "gui/buttons/GUIButton.h"
#include "screens/flow/gallery/Gallery.h"

#include <cctype>

AUTHORED(GalleryFigures, Component, ButtonTemplate, Orders, Options, UnitName, BoardName, Told, Eye,
         Distances, NextUnit, NextBoard, NextDistance);

namespace {

using Callback = HeroAnimator::Callback;

// A unit enters at Home, and walking, pushing and teleporting take it back and forth between these
// two.
constexpr glm::vec3 Home{1, 0, 1}, Away{5, 0, 3};  // two tiles
constexpr int32_t ToViewer = 7;

// Less than one unit from Home counts as being there. A unit stopped halfway is therefore sent
// Home, not on to Away.
glm::vec3 Elsewhere(const HeroAnimator& unit) {
    return glm::distance(unit.Host().Transform().Position(), Home) < 1 ? Away : Home;
}

// The direction comes from the anchor of the unit and not from its host, whose position is used.
// Nobody needs to stand at the resulting point.
glm::vec3 Before(const HeroAnimator& unit) {
    return unit.Host().Transform().Position() + 2.F * unit.GameUnit->GetAnchor().Transform().Forward();
}

void Walk(HeroAnimator& unit, const Callback& done) {
    // The path has a corner, so the unit walks along x first and then along z: from Home at (1, 0,
    // 1) it goes by (5, 0, 1) to (5, 0, 3).
    const glm::vec3 goal = Elsewhere(unit);
    unit.Move({{goal.x, 0, unit.Host().Transform().Position().z}, goal}, done);
}

void Turn(HeroAnimator& unit, const Callback&) {
    // Facings are the cells of a 3 by 3 grid numbered row by row, and each entry holds the one
    // that follows its index. From 7 the turn goes 6, 3, 0, 1, 2, 5, 8 and back to 7. The middle
    // cell, 4, has no direction, so it leads to ToViewer.
    constexpr int32_t Clockwise[] = {1, 2, 5, 0, ToViewer, 8, 3, 6, 7};
    int32_t& facing = unit.GameUnit->Facing;
    // The new facing is stored in the unit as well, since the next turn starts from there.
    unit.Face(facing = Clockwise[facing]);
}

// Strikes as if the server answered only after two seconds: until then the unit holds its swing.
void StrikeLate(HeroAnimator& unit, const Callback& done) {
    const double answer = engine::Clock::Time() + 2;
    // The last argument is asked again and again until it returns true. It holds the end time by
    // value, because this function has returned by then.
    unit.MeleeAttack(Before(unit), true, {}, done, [answer] { return engine::Clock::Time() >= answer; });
}

using Unit = HeroAnimator;
using Done = const Callback&;
// Each entry pairs the text of a button with a plain function, so its lambdas can't capture
// anything. Entries that leave out the name of the second parameter never call back, and Told then
// keeps showing the bare order.
const struct {
    const char* Name;
    void (*Give)(Unit& unit, Done done);
} AllOrders[]{
    {"Ready", [](Unit& unit, Done) { unit.AnimIdle(true); }},
    {"At rest", [](Unit& unit, Done) { unit.AnimIdleNonCombat(true); }},
    {"Casual", [](Unit& unit, Done) { unit.SetIdleToCasual(true); }},
    {"Alert", [](Unit& unit, Done) { unit.SetIdleToCasual(false); }},
    {"Slow", [](Unit& unit, Done) { unit.ModifySpeed_Idle(0.4F); }},
    {"Usual speed", [](Unit& unit, Done) { unit.ModifySpeed_Idle(0); }},
    {"Freeze", [](Unit& unit, Done) { unit.SetEnabled(false); }},
    {"Go on", [](Unit& unit, Done) { unit.SetEnabled(true); }},
    {"Turn", &Turn},
    {"Walk", &Walk},
    {"Push", [](Unit& unit, Done done) { unit.Knockback(Elsewhere(unit), done); }},
    {"Teleport", [](Unit& unit, Done done) { unit.Teleport(Elsewhere(unit), done); }},
    {"Strike", [](Unit& unit, Done done) { unit.MeleeAttack(Before(unit), true, {}, done, {}); }},
    {"Strike late", &StrikeLate},
    {"Interrupt", [](Unit& unit, Done) { unit.InterruptAndIdle(); }},
    {"Hurt", [](Unit& unit, Done) { unit.TakeHit(); }},
    {"Die", [](Unit& unit, Done done) { unit.Die(done, false); }},
    {"Die at once", [](Unit& unit, Done done) { unit.Die(done, true); }},
    {"Rise", [](Unit& unit, Done done) { unit.Rise(done, false); }},
    {"Rise at once", [](Unit& unit, Done done) { unit.Rise(done, true); }},
    {"Win", [](Unit& unit, Done done) { unit.AnimWin(done); }},
    {"Lose", [](Unit& unit, Done done) { unit.AnimLose(done); }},
    {"Remove", [](Unit& unit, Done done) { unit.Destroy(false, done); }},
};

}  // namespace

void GalleryFigures::OnCreated() {
    _units = AssetBundleManager::GetNames("units", "Heroes");
    _boards = AssetBundleManager::GetNames("levels", "Gameboards");
    // Spreads the orders over the columns in table order and as evenly as possible. With 23 orders
    // and two columns, i * 2 / 23 is 0 for the first twelve and 1 for the other eleven.
    for (size_t i = 0; i < std::size(AllOrders); ++i)
        AddButton(*Orders[i * Orders.size() / std::size(AllOrders)], AllOrders[i].Name,
                  [this, i] { Order(i); });
    if (!_boards.empty()) ShowBoard();
}

void GalleryFigures::AddButton(engine::Object& list, const std::string& text, std::function<void()> click) {
    auto& button = *engine::Copy(*ButtonTemplate, &list).Get<GUIButton>();
    button.SetLabel(text);
    button.Click.Add(this, std::move(click));
}

// ---- units ------------------------------------------------------------------------------------------------

// Enters the first unit, and a new one whenever the last has been removed.
void GalleryFigures::OnFrame() {
    if (!_figure && !_units.empty()) EnterUnit();
}

void GalleryFigures::NextUnit() {
    if (_units.empty()) return;
    _unit = (_unit + 1) % _units.size();
    // Only removes the old figure. OnFrame enters the new one when _figure has become empty, so
    // both ways of losing a unit, this and the order to remove it, share one path.
    if (_figure) engine::Destroy(_figure->Host());
}

void GalleryFigures::EnterUnit() {
    engine::Object& unit = engine::Copy(*GameHero::GetHeroTemplate(_units[_unit]), &Host());
    unit.Transform().SetPosition(Home);
    _figure = unit.Get<GameHero>();
    // Must match what Turn expects to find later, a facing from 0 to 8.
    _figure->DoFace(ToViewer);
    UnitName->SetText(Gallery::Title(_units[_unit]));
    Told->SetText("");
}

void GalleryFigures::Order(size_t index) {
    // Between the removal of one unit and the entry of the next there is nobody to take an order,
    // so the click is dropped.
    if (!_figure || !_figure->Animator()) return;
    const std::string name = AllOrders[index].Name;
    Told->SetText(name);
    // The callback may come long after this call, so it takes its own copy of the name and a
    // reference to the label that it can test.
    AllOrders[index].Give(*_figure->Animator(), [told = Told, name] {
        if (told) told->SetText(name + ": done");
    });
}

// ---- boards -----------------------------------------------------------------------------------------------

void GalleryFigures::NextBoard() {
    if (_boards.empty()) return;
    _board = (_board + 1) % _boards.size();
    // Empty options tell ShowBoard that the board is a new one, whose options must be read and all
    // switched on.
    _options.clear();
    ShowBoard();
}

void GalleryFigures::ShowBoard() {
    const auto* source = AssetBundleManager::GetLevelTemplate<LevelTemplate>(_boards[_board]);
    // Returns before the old level is destroyed, so a board that can't be found leaves the last
    // one standing.
    if (!source) return;
    if (_level) engine::Destroy(*_level);
    _level = engine::Copy(source->Host(), &Host());
    BoardName->SetText(Gallery::Title(_boards[_board]));
    if (_options.empty()) {
        for (const auto* option : _level->GetAllBelow<LevelTemplateOption>(engine::Parts::All))
            _options.push_back(option->Host().Name());
        // Done only for a new board. When an option is toggled, _options is still filled and the
        // choice in _chosen outlives the new copy of the level.
        _chosen = {_options.begin(), _options.end()};
    }
    auto& level = *_level->Get<LevelTemplate>();
    level.SetDisplayedOptions({_chosen.begin(), _chosen.end()});
    engine::Atmosphere& air = *Host().Get<engine::SceneLighting>();
    // Starts from default values, so that nothing set by the last board stays where this one sets
    // nothing.
    air = {};
    level.SetLevelLighting();
    // Read after the level has set its lighting, so the background has the fog colour of this
    // board.
    Eye->Background = air.FogColor;
    ShowOptions();
}

void GalleryFigures::ShowOptions() {
    for (engine::Object* button : Options->Children()) engine::Destroy(*button);
    for (const std::string& option : _options)
        AddButton(*Options, Gallery::Title(option) + (_chosen.contains(option) ? ": on" : ": off"),
                  [this, option] {
                      // A toggle in one line: erase returns 0 if the option was off, and only then
                      // is it inserted.
                      if (_chosen.erase(option) == 0) _chosen.insert(option);
                      ShowBoard();
                  });
}

void GalleryFigures::NextDistance() {
    _distance = (_distance + 1) % Distances.size();
    // Moves the camera back along its own parent's z axis. With a single distance the index stays
    // 0 and the call changes nothing.
    Eye->Host().Transform().SetLocalPosition({0, 0, -Distances[_distance]});
}
