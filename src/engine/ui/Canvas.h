#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/data/EnumNames.h"
#include "engine/render/QuadBatch.h"
#include "engine/render/Stage.h"

#include <memory>
#include <optional>
#include <vector>

namespace engine {

class Graphic;

enum class CanvasMode { Screen, Camera, World };
ENUM_NAMES(CanvasMode, Screen, Camera, World)

// Draws the graphics below it in the order of the tree, and finds which of them a finger hits. What does not
// change is neither laid out nor built again.
//
// Screen: fills the screen. Sizes are canvas units: the screen is always ReferenceHeight units high. World
// positions are pixels. Camera: fills the view of one camera, on a plane in front of it; no other camera sees
// the canvas. World: stands where it is.
class Canvas : public Component, public Drawable {
  public:
    CanvasMode Mode = CanvasMode::Screen;
    float ReferenceHeight = 1080;
    float PlaneDistance = 10;
    Ref<Object> Camera{};
    int Order = 0;         // a canvas with a higher order is drawn on top
    bool InFront = false;  // for modes Camera and World: drawn even over solid objects that stand nearer

    // The topmost graphic that takes touches at a point of the screen. The graphic on `behind` is left out.
    static Object* HitAny(glm::vec2 screen, const Object* behind = nullptr);
    Object* Hit(glm::vec2 screen, const Object* behind = nullptr);
    static void FitAll();  // fits all canvases to the screen or their cameras, before layout and drawing
    static Canvas* Above(const Object& widget) { return widget.GetAbove<Canvas>(); }

    void MarkChanged() { _changed = true; }  // a graphic looks different or has moved
    // The colour or TakesTouches of a group has changed.
    void MarkOrderChanged() { _changed = _orderChanged = true; }

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFieldsWritten() override { Fit(); }
    void Draw(DrawList& list) override;

  private:
    struct Entry {
        Graphic* Shown = nullptr;
        Color Shade{};  // the colours of all groups above, multiplied
        bool TakesTouches = true;
        int Clip = -1;
        friend bool operator==(const Entry&, const Entry&) = default;
    };
    const Viewer* Eye() const;  // null without a camera
    void Fit();
    void Collect();
    void Collect(Object& object, Entry state);
    void Build();
    bool IsSeenBy(const CameraView& view) const;
    std::optional<glm::vec3> OnPlane(glm::vec2 screen) const;

    std::vector<Entry> _entries{};
    std::vector<const RectTransform*> _clips{};
    std::vector<int> _outerClips{};
    QuadBatch _batch{};
    bool _changed = true, _orderChanged = true;
    uint64_t _treeVersion = 0;
};

}  // namespace engine
