#include "engine/ui/Layout.h"

#include "engine/authored/Registry.h"
#include "engine/core/Object.h"

#include <algorithm>
#include <cmath>

namespace engine {

AUTHORED(LayoutElement, Component, MinWidth, MinHeight, PreferredWidth, PreferredHeight, FlexibleWidth,
         FlexibleHeight, Ignore);
AUTHORED(LayoutGroup, Component, Vertical, Left, Right, Top, Bottom, Across, Along, SizesWidth, SizesHeight,
         FillsWidth, FillsHeight, Reverse)
    .Property("Spacing", &LayoutGroup::Spacing, &LayoutGroup::SetSpacing);
AUTHORED(FitSize, Component, Width, Height);

namespace {

// Groups and fitted widgets to place again.
std::vector<Ref<Object>> dirty;
// They may have another size. The layout step finds out: whoever read it at once would count as having read
// it for everybody.
std::vector<Ref<Object>> moved;

constexpr int MaxRounds = 8;  // a label's height follows its width, and its box follows the label

const LayoutElement* ElementOf(const Object& widget) {
    const auto* element = widget.Get<LayoutElement>();
    return element && element->IsOn() ? element : nullptr;
}

bool PlacesChildren(const Object& object) {
    const auto* group = object.Get<LayoutGroup>();
    return (group && group->IsOn()) || object.Get<FitSize>();
}

int Depth(const Object& object) {
    int depth = 0;
    for (const Object* above = object.Parent(); above; above = above->Parent()) ++depth;
    return depth;
}

void Place(Object& object) {
    // First the size that the children ask for, then the children in it.
    if (auto* fit = object.Get<FitSize>(); fit && fit->IsWorking()) fit->Fit();
    if (auto* group = object.Get<LayoutGroup>(); group && group->IsWorking()) group->Arrange();
}

bool HasOtherSize(const Object& object) {
    const auto* group = object.Get<LayoutGroup>();
    const auto* fit = object.Get<FitSize>();
    return (group && group->IsWorking() && group->HasOtherSize()) ||
           (fit && fit->IsWorking() && fit->HasOtherSize());
}

float AlignedStart(Align align, float room) {
    return align == Align::Start ? 0 : align == Align::Middle ? room / 2 : room;
}

}  // namespace

// ---- measuring --------------------------------------------------------------------------------------------

float Layout::PreferredWidth(const Object& widget) {
    const LayoutElement* element = ElementOf(widget);
    float minimum = element ? element->MinWidth.value_or(0) : 0;
    if (element && element->PreferredWidth)
        return element->MinWidth ? std::max(minimum, *element->PreferredWidth) : *element->PreferredWidth;
    float preferred = 0;
    for (const auto* part : widget.GetAll<MeasuresItself>()) {
        preferred = std::max(preferred, part->PreferredWidth());
        minimum = std::max(minimum, part->MinimumWidth());
    }
    return std::max(preferred, minimum);
}

float Layout::PreferredHeight(const Object& widget, float width) {
    const LayoutElement* element = ElementOf(widget);
    float minimum = element ? element->MinHeight.value_or(0) : 0;
    if (element && element->PreferredHeight)
        return element->MinHeight ? std::max(minimum, *element->PreferredHeight) : *element->PreferredHeight;
    float preferred = 0;
    for (const auto* part : widget.GetAll<MeasuresItself>()) {
        preferred = std::max(preferred, part->PreferredHeight(width));
        minimum = std::max(minimum, part->MinimumHeight());
    }
    return std::max(preferred, minimum);
}

void LayoutElement::OnFieldsWritten() { Layout::MarkDirty(Host()); }

void LayoutElement::SetPreferredWidth(float width) {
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
        const LayoutElement* element = child->Get<LayoutElement>();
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

float LayoutGroup::PreferredWidth() const {
    float sum = 0, largest = 0;
    const auto placed = Placed();
    for (const Object* child : placed) {
        const float width = SizesWidth ? Layout::PreferredWidth(*child) : child->Rect()->Size().x;
        sum += width;
        largest = std::max(largest, width);
    }
    if (!placed.empty()) sum += _spacing * static_cast<float>(placed.size() - 1);
    return Left + Right + (Vertical ? largest : sum);
}

float LayoutGroup::PreferredHeight(float width) const {
    float sum = 0, largest = 0;
    const auto placed = Placed();
    for (const Object* child : placed) {
        float childWidth = child->Rect()->Size().x;
        if (SizesWidth)
            childWidth = Vertical && FillsWidth
                             ? width - Left - Right
                             : std::min(Layout::PreferredWidth(*child), width - Left - Right);
        const float height =
            SizesHeight ? Layout::PreferredHeight(*child, childWidth) : child->Rect()->Size().y;
        sum += height;
        largest = std::max(largest, height);
    }
    if (!placed.empty()) sum += _spacing * static_cast<float>(placed.size() - 1);
    return Top + Bottom + (Vertical ? sum : largest);
}

void LayoutGroup::Arrange() {
    RectTransform* own = Host().Rect();
    if (!own) return;
    _arranging = true;
    const glm::vec2 size = _arrangedSize = own->Size();
    const glm::vec2 inner = size - glm::vec2(Left + Right, Top + Bottom);
    const std::vector<Object*> placed = Placed();
    const int main = Vertical ? 1 : 0;
    const bool sizesMain = Vertical ? SizesHeight : SizesWidth;
    const bool fillsMain = Vertical ? FillsHeight : FillsWidth;

    std::vector<glm::vec2> sizes;
    float used = placed.empty() ? 0 : _spacing * static_cast<float>(placed.size() - 1);
    float flexible = 0;
    for (const Object* child : placed) {
        glm::vec2 wanted = child->Rect()->Size();
        if (SizesWidth) wanted.x = Vertical && FillsWidth ? inner.x : Layout::PreferredWidth(*child);
        if (SizesWidth && Vertical) wanted.x = std::min(wanted.x, inner.x);
        if (SizesHeight)
            wanted.y = !Vertical && FillsHeight ? inner.y : Layout::PreferredHeight(*child, wanted.x);
        used += wanted[main];
        const LayoutElement* element = ElementOf(*child);
        const auto& given =
            element ? (Vertical ? element->FlexibleHeight : element->FlexibleWidth) : std::optional<float>();
        flexible += given.value_or(fillsMain ? 1.f : 0.f);
        sizes.push_back(wanted);
    }
    float room = inner[main] - used;
    if (sizesMain && flexible > 0 && room > 0) {
        for (size_t i = 0; i < placed.size(); ++i) {
            const LayoutElement* element = ElementOf(*placed[i]);
            const auto& given = element ? (Vertical ? element->FlexibleHeight : element->FlexibleWidth)
                                        : std::optional<float>();
            sizes[i][main] += room * given.value_or(fillsMain ? 1.f : 0.f) / flexible;
        }
        room = 0;
    }

    float at = (Vertical ? Top : Left) + AlignedStart(Along, room);
    for (size_t i = 0; i < placed.size(); ++i) {
        RectTransform& rect = *placed[i]->Rect();
        const float across =
            AlignedStart(Across, inner[1 - main] - sizes[i][1 - main]) + (Vertical ? Left : Top);
        const glm::vec2 corner =
            Vertical ? glm::vec2(across, at) : glm::vec2(at, across);  // from the top left, y down
        if (SizesWidth || SizesHeight) rect.SetSize(sizes[i]);
        const glm::vec2 pivot = rect.Pivot();
        const glm::vec2 local = own->Local().Min + glm::vec2(corner.x + sizes[i].x * pivot.x,
                                                             size.y - corner.y - sizes[i].y * (1 - pivot.y));
        rect.SetLocalPosition({local, rect.LocalPosition().z});
        at += sizes[i][main] + _spacing;
    }
    _arranging = false;
}

void LayoutGroup::OnEnabled() {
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
    if (Height) size.y = Layout::PreferredHeight(Host(), size.x);
    if (size != rect->Size()) rect->SetSize(size);
    _fittedSize = rect->Size();
}

// ---- when -------------------------------------------------------------------------------------------------

void Layout::MarkDirty(Object& widget) {
    if (widget.Get<FitSize>()) dirty.emplace_back(widget);
    for (Object* above = widget.Parent(); above && PlacesChildren(*above); above = above->Parent())
        dirty.emplace_back(*above);
}

void Layout::Step() {
    for (int round = 0; round < MaxRounds && !(dirty.empty() && moved.empty()); ++round) {
        for (const Ref<Object>& object : std::exchange(moved, {}))
            if (object && HasOtherSize(*object)) dirty.push_back(object);
        std::vector<std::pair<int, Object*>> due;
        for (const Ref<Object>& object : std::exchange(dirty, {}))
            if (object && object->IsActiveInTree()) due.emplace_back(Depth(*object), object.Get());
        std::sort(due.begin(), due.end());
        due.erase(std::unique(due.begin(), due.end()), due.end());
        // From below upwards sizes grow; from above downwards places follow.
        for (auto entry = due.rbegin(); entry != due.rend(); ++entry)
            if (auto* fit = entry->second->Get<FitSize>(); fit && fit->IsWorking()) fit->Fit();
        for (const auto& [depth, object] : due) Place(*object);
    }
}

void Layout::Now(Object& top) {
    for (const auto* group : top.GetAllBelow<LayoutGroup>()) dirty.emplace_back(group->Host());
    for (const auto* fit : top.GetAllBelow<FitSize>()) dirty.emplace_back(fit->Host());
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
