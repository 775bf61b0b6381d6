/*
 * Gives widgets their sizes and places them in rows and columns. Changes to a widget, a group or
 * the tree do no layout themselves: they queue objects in two shared lists, and Layout::Step works
 * these off in rounds, sizes from the deepest widgets upwards, then places from the top downwards.
 * To measure, a group asks its children through the Layout functions, which ask the children's own
 * components, and these may be groups again. Widths are settled before heights, since a height may
 * depend on the width.
 */
#include "engine/ui/Layout.h"

#include "engine/authored/Registry.h"
#include "engine/core/Object.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace engine {

AUTHORED(LayoutElement, Component, MinWidth, MinHeight, PreferredWidth, PreferredHeight, FlexibleWidth,
         FlexibleHeight, Ignore);
// Spacing goes through its setter, so that a write to it queues the group; the plain fields rely
// on OnFieldsWritten for that.
AUTHORED(LayoutGroup, Component, Vertical, Left, Right, Top, Bottom, Across, Along, SizesWidth, SizesHeight,
         FillsWidth, FillsHeight, Reverse)
    .Property("Spacing", &LayoutGroup::Spacing, &LayoutGroup::SetSpacing);
AUTHORED(FitSize, Component, Width, Height);

namespace {

// Groups and widgets with FitSize that have to be placed again.
std::vector<Ref<Object>> dirty;
// Widgets that may have a new size. Only the layout step compares the sizes: if OnMoved did, each change of a
// widget would compute its size again.
std::vector<Ref<Object>> moved;

constexpr int MaxRounds = 8;  // rounds in a step, as sizes may depend on each other

// An element that is switched off counts as none, so callers fall back on the widget's other
// components.
const LayoutElement* ElementOf(const Object& widget) {
    const auto* element = widget.Get<LayoutElement>();
    return element && element->IsOn() ? element : nullptr;
}

// A group counts only while it is on, but a FitSize counts in either state. MarkDirty climbs the
// tree for as long as this holds.
bool PlacesChildren(const Object& object) {
    const auto* group = object.Get<LayoutGroup>();
    return (group && group->IsOn()) || object.Get<FitSize>();
}

int Depth(const Object& object) {
    int depth = 0;
    for (const Object* above = object.Parent(); above; above = above->Parent()) ++depth;
    return depth;
}

// Step has already fitted the sizes once from below, but a parent placed since then may have given
// this object another width, and its height may depend on that.
void Place(Object& object) {
    // Fits the object to its children's sizes before it places the children in it.
    if (auto* fit = object.Get<FitSize>(); fit && fit->IsWorking()) fit->Fit();
    if (auto* group = object.Get<LayoutGroup>(); group && group->IsWorking()) group->Arrange();
}

// Compares with the size noted by the last Arrange or Fit, so an object that moved without
// changing its size is not laid out again.
bool HasOtherSize(const Object& object) {
    const auto* group = object.Get<LayoutGroup>();
    const auto* fit = object.Get<FitSize>();
    return (group && group->IsWorking() && group->HasOtherSize()) ||
           (fit && fit->IsWorking() && fit->HasOtherSize());
}

float Sum(const std::vector<float>& lengths) { return std::accumulate(lengths.begin(), lengths.end(), 0.f); }

// The room may be negative if the children don't fit. With -20, Middle starts at -10, so they
// stick out equally at both ends, and End starts at -20, so they stick out at the start.
float AlignedStart(Align align, float room) {
    return align == Align::Start ? 0 : align == Align::Middle ? room / 2 : room;
}

}  // namespace

// ---- measuring --------------------------------------------------------------------------------------------

float Layout::PreferredWidth(const Object& widget) {
    const LayoutElement* element = ElementOf(widget);
    float preferred = element ? element->PreferredWidth.value_or(0) : 0;
    // A preferred width set on the element replaces what the parts ask, even if it is smaller;
    // MinWidth then raises either. With MinWidth 50 and parts that ask 30 and 40, the result is
    // 50.
    if (!element || !element->PreferredWidth)
        for (const auto* part : widget.GetAll<MeasuresItself>())
            preferred = std::max(preferred, part->PreferredWidth());
    return element && element->MinWidth ? std::max(*element->MinWidth, preferred) : preferred;
}

float Layout::MinimumWidth(const Object& widget) {
    const LayoutElement* element = ElementOf(widget);
    // A widget with a set preferred width can't be narrowed: its minimum equals its preferred
    // width, which leaves it nothing to give up in Widths.
    if (element && element->PreferredWidth) return PreferredWidth(widget);
    float minimum = element ? element->MinWidth.value_or(0) : 0;
    for (const auto* part : widget.GetAll<MeasuresItself>())
        minimum = std::max(minimum, part->MinimumWidth());
    return minimum;
}

float Layout::PreferredHeight(const Object& widget, float width) {
    const LayoutElement* element = ElementOf(widget);
    float preferred = element ? element->PreferredHeight.value_or(0) : 0;
    if (!element || !element->PreferredHeight)
        for (const auto* part : widget.GetAll<MeasuresItself>())
            preferred = std::max(preferred, part->PreferredHeight(width));
    return element && element->MinHeight ? std::max(*element->MinHeight, preferred) : preferred;
}

void LayoutElement::OnFieldsWritten() { Layout::MarkDirty(Host()); }

void LayoutElement::SetPreferredWidth(float width) {
    // An optional without a value equals no number, so the first call counts as a change even with
    // 0. Setting the same width again queues nothing.
    if (PreferredWidth == width) return;
    PreferredWidth = width;
    OnFieldsWritten();
}

void LayoutElement::SetPreferredHeight(float height) {
    if (PreferredHeight == height) return;
    PreferredHeight = height;
    OnFieldsWritten();
}

void LayoutElement::SetMinHeight(float height) {
    if (MinHeight == height) return;
    MinHeight = height;
    OnFieldsWritten();
}

// ---- groups -----------------------------------------------------------------------------------------------

std::vector<Object*> LayoutGroup::Placed() const {
    std::vector<Object*> placed;
    for (Object* child : Host().Children()) {
        const LayoutElement* element = ElementOf(*child);
        // Callers use Rect() of these children without a test, so a child without one must not get
        // into the list. The lists of widths and heights follow the order of this one.
        if (child->IsActive() && child->Rect() && !(element && element->Ignore)) placed.push_back(child);
    }
    if (Reverse) std::reverse(placed.begin(), placed.end());
    return placed;
}

void LayoutGroup::SetSpacing(float spacing) {
    if (spacing == _spacing) return;
    _spacing = spacing;
    OnFieldsWritten();
}

void LayoutGroup::SetMargins(float left, float top) {
    if (left == Left && top == Top) return;
    Left = left;
    Top = top;
    OnFieldsWritten();
}

float LayoutGroup::Gaps(size_t count) const {
    // Without the test for 0, count - 1 would wrap round to a huge number. Three children with a
    // spacing of 10 have gaps of 20.
    return count == 0 ? 0 : _spacing * static_cast<float>(count - 1);
}

// Serves for both the preferred and the minimum width, depending on the function passed in. With
// margins of 5 and 5, a spacing of 10 and children of 30 and 50, a row asks 30 + 50 + 10 + 10 =
// 100 and a column 50 + 10 = 60.
float LayoutGroup::AskedWidth(float (*ask)(const Object&)) const {
    const auto placed = Placed();
    float sum = 0, largest = 0;
    for (const Object* child : placed) {
        const float width = SizesWidth ? ask(*child) : child->Rect()->Size().x;
        sum += width;
        largest = std::max(largest, width);
    }
    return Left + Right + (Vertical ? largest : sum + Gaps(placed.size()));
}

float LayoutGroup::PreferredWidth() const { return AskedWidth(Layout::PreferredWidth); }
float LayoutGroup::MinimumWidth() const { return AskedWidth(Layout::MinimumWidth); }

float LayoutGroup::PreferredHeight(float width) const {
    const auto placed = Placed();
    // Uses the same division of the width as Arrange, so that each child is measured at the width
    // it would get there.
    const std::vector<float> widths = Widths(placed, width - Left - Right);
    float sum = 0, largest = 0;
    for (size_t i = 0; i < placed.size(); ++i) {
        const float height =
            SizesHeight ? Layout::PreferredHeight(*placed[i], widths[i]) : placed[i]->Rect()->Size().y;
        sum += height;
        largest = std::max(largest, height);
    }
    return Top + Bottom + (Vertical ? sum + Gaps(placed.size()) : largest);
}

// The width of each child. `whole` is the width between the margins.
std::vector<float> LayoutGroup::Widths(const std::vector<Object*>& placed, float whole) const {
    std::vector<float> widths;
    for (const Object* child : placed) {
        const float wanted = SizesWidth ? Layout::PreferredWidth(*child) : child->Rect()->Size().x;
        // A row takes the wanted widths for now and corrects them below. A column is finished
        // here: each child fills it or gets at most its width.
        widths.push_back(!Vertical || !SizesWidth ? wanted : FillsWidth ? whole : std::min(wanted, whole));
    }
    if (Vertical || !SizesWidth) return widths;
    // Above 0 the row is too long by this much; below 0 that much is left to share out.
    const float lack = Sum(widths) + Gaps(placed.size()) - whole;
    if (lack <= 0) {
        ShareOut(placed, widths, -lack);
        return widths;
    }
    // Widgets that can be narrower, such as texts, share the lack of width.
    std::vector<float> spare;
    // A part's minimum may exceed the preferred width. Without the limit of 0 such a child would
    // count as negative spare and be widened.
    for (size_t i = 0; i < placed.size(); ++i)
        spare.push_back(std::max(widths[i] - Layout::MinimumWidth(*placed[i]), 0.f));
    const float most = Sum(spare);
    // Widths 100 and 60 with minimums of 40 each have spare 60 and 20. A lack of 40 takes 40 / 80
    // of each, which gives 70 and 50. If the lack exceeds all the spare, the factor stops at 1 and
    // the row stays too long.
    for (size_t i = 0; i < placed.size() && most > 0; ++i) widths[i] -= spare[i] * std::min(lack / most, 1.f);
    return widths;
}

std::vector<float> LayoutGroup::Heights(const std::vector<Object*>& placed, const std::vector<float>& widths,
                                        float whole) const {
    std::vector<float> heights;
    for (size_t i = 0; i < placed.size(); ++i)
        heights.push_back(!SizesHeight               ? placed[i]->Rect()->Size().y
                          : !Vertical && FillsHeight ? whole
                                                     : Layout::PreferredHeight(*placed[i], widths[i]));
    // Only room that is left over is shared. Heights are never reduced, so a column that is too
    // long reaches beyond its group.
    const float room = whole - Sum(heights) - Gaps(placed.size());
    if (Vertical && SizesHeight && room > 0) ShareOut(placed, heights, room);
    return heights;
}

// Shares the room that is left along the row or column among the children that can grow.
void LayoutGroup::ShareOut(const std::vector<Object*>& placed, std::vector<float>& lengths,
                           float room) const {
    std::vector<float> parts;
    for (const Object* child : placed) {
        const LayoutElement* element = ElementOf(*child);
        const auto given =
            element ? (Vertical ? element->FlexibleHeight : element->FlexibleWidth) : std::nullopt;
        // A flexible value on the element wins over the group's setting, so 0 keeps one child from
        // growing in a group that fills.
        parts.push_back(given.value_or((Vertical ? FillsHeight : FillsWidth) ? 1.f : 0.f));
    }
    const float all = Sum(parts);
    // Parts of 1 and 3 share a room of 80 as 20 and 60. If no child can grow, the lengths stay and
    // Arrange aligns the children in the room.
    for (size_t i = 0; i < placed.size() && all > 0; ++i) lengths[i] += room * parts[i] / all;
}

void LayoutGroup::Arrange() {
    RectTransform* own = Host().Rect();
    if (!own) return;
    // While this is set, OnMoved and OnChildrenChanged ignore the group, so that its own changes
    // to the children don't queue it again.
    _arranging = true;
    const glm::vec2 size = _arrangedSize = own->Size();
    const glm::vec2 inner = size - glm::vec2(Left + Right, Top + Bottom);
    const std::vector<Object*> placed = Placed();
    const std::vector<float> widths = Widths(placed, inner.x);
    const std::vector<float> heights = Heights(placed, widths, inner.y);
    // Index of the axis along which the children follow each other: 1 is y, 0 is x, and 1 - main
    // is the other one.
    const int main = Vertical ? 1 : 0;
    const float room = inner[main] - Sum(Vertical ? heights : widths) - Gaps(placed.size());

    float at = (Vertical ? Top : Left) + AlignedStart(Along, room);
    for (size_t i = 0; i < placed.size(); ++i) {
        RectTransform& rect = *placed[i]->Rect();
        const glm::vec2 given(widths[i], heights[i]);
        const float across =
            AlignedStart(Across, inner[1 - main] - given[1 - main]) + (Vertical ? Left : Top);
        const glm::vec2 corner =
            Vertical ? glm::vec2(across, at) : glm::vec2(at, across);  // from the top left, y down
        // Sets both axes even if the group sizes one; the other value was read from the child
        // itself and so changes nothing.
        if (SizesWidth || SizesHeight) rect.SetSize(given);
        const glm::vec2 pivot = rect.Pivot();
        // Turns the corner, with y down, into the pivot's place, with y up. In a group 100 high, a
        // child 20 high with its corner at y 10 and pivot 0.5 gets 100 - 10 - 10 = 80 above the
        // lower edge, so it spans 70 to 90.
        const glm::vec2 local = own->Local().Min + glm::vec2(corner.x + given.x * pivot.x,
                                                             size.y - corner.y - given.y * (1 - pivot.y));
        rect.SetLocalPosition({local, rect.LocalPosition().z});
        at += given[main] + _spacing;
    }
    _arranging = false;
}

void LayoutGroup::OnEnabled() {
    // MarkDirty reaches the groups above, but not this group itself, which therefore needs its own
    // entry.
    Layout::MarkDirty(Host());
    dirty.emplace_back(Host());
}
void LayoutGroup::OnFieldsWritten() {
    Layout::MarkDirty(Host());
    dirty.emplace_back(Host());
}
void LayoutGroup::OnChildrenChanged() {
    if (_arranging || !IsOn()) return;
    dirty.emplace_back(Host());
    Layout::MarkDirty(Host());
}
void LayoutGroup::OnMoved() {
    if (!_arranging && IsOn()) moved.emplace_back(Host());
}

bool LayoutGroup::HasOtherSize() const { return Host().Rect() && Host().Rect()->Size() != _arrangedSize; }

void FitSize::OnEnabled() { dirty.emplace_back(Host()); }
void FitSize::OnChildrenChanged() { dirty.emplace_back(Host()); }
void FitSize::OnMoved() { moved.emplace_back(Host()); }

bool FitSize::HasOtherSize() const { return Host().Rect() && Host().Rect()->Size() != _fittedSize; }

void FitSize::Fit() {
    RectTransform* rect = Host().Rect();
    if (!rect) return;
    glm::vec2 size = rect->Size();
    if (Width) size.x = Layout::PreferredWidth(Host());
    // Measured with the new width from the line above, not with the old one.
    if (Height) size.y = Layout::PreferredHeight(Host(), size.x);
    if (size != rect->Size()) rect->SetSize(size);
    // Reads the size back from the rect, so that HasOtherSize compares like with like.
    _fittedSize = rect->Size();
}

// ---- when layouts are done --------------------------------------------------------------------------------

void Layout::MarkDirty(Object& widget) {
    if (widget.Get<FitSize>()) dirty.emplace_back(widget);
    // Stops at the first ancestor that neither arranges nor fits itself. For a text in a row in a
    // column on a plain panel, the row and the column are queued, the panel is not.
    for (Object* above = widget.Parent(); above && PlacesChildren(*above); above = above->Parent())
        dirty.emplace_back(*above);
}

void Layout::Step() {
    // What is still queued after the last round waits for the next call.
    for (int round = 0; round < MaxRounds && !(dirty.empty() && moved.empty()); ++round) {
        for (const Ref<Object>& object : std::exchange(moved, {}))
            if (object && HasOtherSize(*object)) dirty.push_back(object);
        std::vector<std::pair<int, Object*>> due;
        // Takes the whole list out first, so that whatever Fit and Arrange queue below goes to the
        // next round. Inactive objects are dropped here, not kept for later.
        for (const Ref<Object>& object : std::exchange(dirty, {}))
            if (object && object->IsActiveInTree()) due.emplace_back(Depth(*object), object.Get());
        // Sorting by depth and then by address puts equal entries side by side, where unique can
        // remove them. A group queued by five children is arranged once per round.
        std::sort(due.begin(), due.end());
        due.erase(std::unique(due.begin(), due.end()), due.end());
        // Sets the sizes first, from the deepest widgets upwards, and then the places, from the top
        // downwards.
        for (auto entry = due.rbegin(); entry != due.rend(); ++entry)
            if (auto* fit = entry->second->Get<FitSize>(); fit && fit->IsWorking()) fit->Fit();
        for (const auto& [depth, object] : due) Place(*object);
    }
}

void Layout::Now(Object& top) {
    for (const auto* group : top.GetAllBelow<LayoutGroup>()) dirty.emplace_back(group->Host());
    for (const auto* fit : top.GetAllBelow<FitSize>()) dirty.emplace_back(fit->Host());
    // Works off the whole queue, including objects that are not below top.
    Step();
}

void Layout::NowAll() {
    for (Object* root : Object::Roots()) Now(*root);
}

void Layout::Clear() {
    dirty.clear();
    moved.clear();
}

}  // namespace engine
