/*
 * Turns the tree of objects below a canvas into one batch of quads, and finds the topmost graphic
 * under a point of the screen. Both begin with Collect, which flattens the tree into entries in
 * drawing order and a list of clips. Draw then has Build write the quads in the canvas's own
 * space, while Hit walks the same entries backwards. The tree's version and _orderChanged decide
 * whether the tree is walked again, _changed whether the batch is filled again. Fit has to place
 * the canvas first, since touches and culling rely on its rectangle.
 */
#include "engine/ui/Canvas.h"

#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "engine/core/Screen.h"
#include "engine/core/World.h"
#include "engine/render/Bitmap.h"
#include "engine/render/RenderTarget.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/QuadMesh.h"

#include <algorithm>
#include <cmath>

namespace engine {

AUTHORED(Canvas, Component, Mode, ReferenceHeight, PlaneDistance, Camera, Order, InFront);

namespace {

std::vector<Canvas*> canvases;  // switched-on canvases; with an equal Order, the later is on top

Rect Intersection(const Rect& a, const Rect& b) {
    const glm::vec2 min = glm::max(a.Min, b.Min);
    return {min, glm::max(glm::min(a.Max(), b.Max()) - min, glm::vec2(0))};
}

// The upright rectangle around a rectangle that may be rotated.
Rect Around(const glm::mat4& place, const Rect& rect) {
    // Starts inside out, so that the first corner sets both. All four corners count: a square of
    // side 2 around the origin, turned by 45 degrees, has its Min and Max corners at x = 0, and
    // only the other two show that it reaches 1.41 to each side.
    glm::vec2 min(1e30f), max(-1e30f);
    for (const glm::vec2& corner :
         {rect.Min, rect.Max(), glm::vec2(rect.Min.x, rect.Max().y), glm::vec2(rect.Max().x, rect.Min.y)}) {
        const glm::vec2 point(place * glm::vec4(corner, 0, 1));
        min = glm::min(min, point);
        max = glm::max(max, point);
    }
    return {min, max - min};
}

}  // namespace

// ---- place ------------------------------------------------------------------------------------------------

const Viewer* Canvas::Eye() const { return Camera ? Camera->Get<Viewer>() : nullptr; }

void Canvas::Fit() {
    RectTransform* rect = Host().Rect();
    if (!rect || Mode == CanvasMode::World || ReferenceHeight <= 0) return;
    const Viewer* viewer = Mode == CanvasMode::Camera ? Eye() : nullptr;
    // A camera that draws into a picture sees a canvas of that picture's shape.
    const RenderTarget* picture = viewer ? viewer->Target() : nullptr;
    const glm::vec2 pixels = picture ? glm::vec2(picture->Size()) : Screen::Size();
    const float scale = pixels.y / ReferenceHeight;
    rect->SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    rect->SetPivot({0.5f, 0.5f});
    rect->SetSizeDelta(pixels / scale);
    if (Mode == CanvasMode::Screen) {
        rect->SetLocalScale(scale);
        // With the pivot in the middle, this puts the corner Min at the world's origin, so that a
        // world position is a pixel. OnPlane counts on it.
        rect->SetPosition({pixels / 2.f, 0});
        rect->SetRotation({1, 0, 0, 0});
        return;
    }
    if (!viewer) return;
    const CameraView view = viewer->View(pixels);
    // The height of the view at the plane's distance: 60 degrees at distance 10 give 2 * 10 *
    // tan(30) = 11.5 units of the world, over which the ReferenceHeight is spread.
    const float height =
        view.Orthographic ? 2 * view.Size : 2 * PlaneDistance * std::tan(glm::radians(view.FieldOfView) / 2);
    rect->SetLocalScale(height / ReferenceHeight);
    rect->SetPosition(view.Position() + view.Forward() * PlaneDistance);
    rect->SetRotation(glm::quat_cast(glm::mat3(view.Place)));
}

void Canvas::OnCreated() {
    // Build leaves out what lies beyond the canvas's rectangle, so a new screen size needs a new
    // batch even when the tree is the same.
    Screen::Changed().Add(this, [this] {
        Fit();
        MarkChanged();
    });
    Fit();
}

void Canvas::OnEnabled() {
    canvases.push_back(this);
    Fit();
    EnterStage();
    MarkOrderChanged();
}

void Canvas::OnDisabled() {
    std::erase(canvases, this);
    LeaveStage();
}

void Canvas::FitAll() {
    for (Canvas* canvas : canvases) canvas->Fit();
}

// ---- graphics ---------------------------------------------------------------------------------------------

void Canvas::Collect() {
    const uint64_t version = World::Instance().TreeVersion();
    // The flag is read first, so that it is cleared even when the version has changed too. The
    // other way round it would stay set and cause a second walk.
    if (!std::exchange(_orderChanged, false) && version == _treeVersion) return;
    _treeVersion = version;
    // The old entries are only compared. Their graphics may no longer exist, so Shown must not be
    // followed here.
    const std::vector<Entry> before = std::exchange(_entries, {});
    _clips.clear();
    _outerClips.clear();
    Collect(Host(), {});
    if (_entries != before) _changed = true;
}

// The state is a copy: what a group or clip adds reaches the objects below it, not its siblings. A
// graphic is entered before its children and so lies under them. It is entered after the loop, so
// a group on the same object counts whatever the order of the components, whereas a clip there
// holds for the children only.
void Canvas::Collect(Object& object, Entry state) {
    if (!object.IsActiveInTree()) return;
    Graphic* shown = nullptr;
    bool clips = false;
    for (const auto& component : object.Components()) {
        // A clip counts as long as it is alive, even when it is not working; the other kinds must
        // work.
        if (!component->IsWorking() && component->Kind() != ComponentKind::Clip) continue;
        switch (component->Kind()) {
            case ComponentKind::Graphic:
                shown = static_cast<Graphic*>(component.get());
                break;
            case ComponentKind::Group: {
                const auto& group = static_cast<const CanvasGroup&>(*component);
                state.Shade = state.Shade * group.Color();
                state.TakesTouches &= group.TakesTouches();
                break;
            }
            case ComponentKind::Clip:
                clips |= component->IsAlive();
                break;
            case ComponentKind::Other:
                break;
        }
    }
    if (shown) {
        state.Shown = shown;
        shown->_canvas = this;
        _entries.push_back(state);
        state.Shown = nullptr;
    }
    if (clips && object.Rect()) {
        // The two lists run side by side: for a clip B inside a clip A, _outerClips is {-1, 0}. An
        // outer clip has the lower number, which lets Build cut each clip to its outer one in a
        // single pass.
        _outerClips.push_back(state.Clip);
        state.Clip = static_cast<int>(_clips.size());
        _clips.push_back(object.Rect());
    }
    for (Object* child : object.Children()) Collect(*child, state);
}

void Canvas::Build() {
    Collect();
    if (!std::exchange(_changed, false)) return;
    _batch.Clear();
    // Corners are kept in the canvas's space and Draw adds its matrix, so the batch still fits
    // when the canvas itself moves.
    const glm::mat4 toCanvas = glm::inverse(Host().Transform().Matrix());
    const Rect all = Host().Rect() ? Host().Rect()->Local() : Rect{{-1e9f, -1e9f}, {2e9f, 2e9f}};
    std::vector<Rect> clips;
    for (size_t i = 0; i < _clips.size(); ++i) {
        const Rect own = Around(toCanvas * _clips[i]->Matrix(), _clips[i]->Local());
        clips.push_back(_outerClips[i] < 0 ? own
                                           : Intersection(own, clips[static_cast<size_t>(_outerClips[i])]));
    }
    std::vector<QuadVertex> corners;
    for (const Entry& entry : _entries) {
        Graphic& graphic = *entry.Shown;
        const RectTransform* rect = graphic.Host().Rect();
        const glm::mat4 place = toCanvas * graphic.Host().Transform().Matrix();
        const Color color = graphic.DrawnColor();
        // An override replaces the graphic's own alpha, not that of the groups: 0.5 under a group
        // of 0.5 gives 0.25. A graphic skipped here or just below keeps its _dirty flag, and is
        // built when it next passes.
        const float alpha = graphic._alphaOverride.value_or(color.A) * entry.Shade.A;
        if (!rect || alpha <= 0) continue;
        const Rect seen = entry.Clip < 0 ? all : Intersection(all, clips[static_cast<size_t>(entry.Clip)]);
        if (Rect reach = Around(place, graphic.Reach()); Mode != CanvasMode::World) {
            reach = Intersection(reach, seen);
            if (reach.Size.x <= 0 || reach.Size.y <= 0) continue;
        }
        if (!graphic._mesh) graphic._mesh = std::make_unique<QuadMesh>();
        if (std::exchange(graphic._dirty, false) || rect->Local() != graphic._builtPlace) {
            graphic._builtPlace = rect->Local();
            graphic._mesh->Clear();
            Guard("drawing " + graphic.Host().Path(), [&] { graphic.Build(*graphic._mesh); });
        }
        for (const QuadMesh::Part& part : graphic._mesh->Parts()) {
            const Color own = part.Own.Color ? graphic.Tint() : color;
            // The alpha already contains the group's, so it replaces that of the product;
            // multiplying would count the group twice.
            const Color laidOver = (own * entry.Shade).WithAlpha(alpha);
            const uint32_t packed = Pack(laidOver);
            QuadStyle style = part.Style;
            if (graphic._material && !part.Own.Material) style.Material = graphic._material;
            if (entry.Clip >= 0) style.Clip = clips[static_cast<size_t>(entry.Clip)];
            // A copy, because the mesh stays in the graphic's own space: corners moved in place
            // would be moved again by the next build.
            corners = part.Corners;
            for (QuadVertex& corner : corners) {
                corner.Position = place * glm::vec4(corner.Position, 1);
                corner.Tint = corner.Tint == 0xffffffff ? packed : Pack(Unpack(corner.Tint) * laidOver);
            }
            for (size_t i = 0; i + 4 <= corners.size(); i += 4)
                _batch.Add(style, std::span(corners).subspan(i, 4));
        }
    }
}

bool Canvas::IsSeenBy(const CameraView& view) const {
    if (Mode == CanvasMode::Screen) return view.IsScreen;
    if (view.IsScreen || !view.Shows(Host().Layer())) return false;
    const Viewer* own = Mode == CanvasMode::Camera ? Eye() : nullptr;
    return !own || own->View(view.Pixels).Number == view.Number;
}

void Canvas::Draw(DrawList& list) {
    if (!IsWorking() || !IsSeenBy(list.Camera)) return;
    Build();
    if (!_batch.IsEmpty())
        list.Add(QuadDraw{
            .Batch = &_batch, .Place = Host().Transform().Matrix(), .Order = Order, .InFront = InFront});
}

// ---- touches ----------------------------------------------------------------------------------------------

std::optional<glm::vec3> Canvas::OnPlane(glm::vec2 screen) const {
    if (Mode == CanvasMode::Screen) return glm::vec3(screen, 0);
    const Viewer* viewer = Eye();
    if (!viewer || viewer->Target()) return {};
    const Ray ray = viewer->View(Screen::Size()).ScreenRay(screen);
    const glm::vec3 normal = Host().Transform().Forward();
    const float towards = glm::dot(ray.Direction, normal);
    if (std::abs(towards) < 1e-6f) return {};
    const float distance = glm::dot(Host().Transform().Position() - ray.Origin, normal) / towards;
    return distance < 0 ? std::nullopt : std::optional(ray.Origin + ray.Direction * distance);
}

Object* Canvas::Hit(glm::vec2 screen, const Object* behind) {
    const std::optional<glm::vec3> point = OnPlane(screen);
    if (!point) return nullptr;
    Collect();
    for (auto entry = _entries.rbegin(); entry != _entries.rend(); ++entry) {
        if (!entry->TakesTouches || !entry->Shown->TakesTouches || !entry->Shown->IsWorking()) continue;
        if (&entry->Shown->Host() == behind || !entry->Shown->IsHit(*point)) continue;
        bool clipped = false;
        // The point must lie in each clip around the graphic, from the innermost outwards until -1
        // ends the chain.
        for (int clip = entry->Clip; clip >= 0 && !clipped; clip = _outerClips[static_cast<size_t>(clip)])
            clipped = !_clips[static_cast<size_t>(clip)]->ContainsWorld(*point);
        if (!clipped) return &entry->Shown->Host();
    }
    return nullptr;
}

Object* Canvas::HitAny(glm::vec2 screen, const Object* behind) {
    const auto height = [](const Canvas* canvas) {
        const Viewer* viewer = canvas->Eye();
        const int camera = viewer ? viewer->View(Screen::Size()).Order : 0;
        // Compared from left to right: Screen canvases beat all others, then the camera's order
        // decides, then the canvas's own.
        return std::tuple(canvas->Mode == CanvasMode::Screen, camera, canvas->Order);
    };
    std::vector<Canvas*> order = canvases;
    // Stable, and walked from the back: among equals the canvas switched on last is asked first. A
    // copy is sorted, as the order in `canvases` is what settles such ties.
    std::stable_sort(order.begin(), order.end(),
                     [&](const Canvas* a, const Canvas* b) { return height(a) < height(b); });
    for (auto canvas = order.rbegin(); canvas != order.rend(); ++canvas) {
        Object* hit = (*canvas)->IsWorking() ? (*canvas)->Hit(screen, behind) : nullptr;
        if (hit) return hit;
    }
    return nullptr;
}

}  // namespace engine
