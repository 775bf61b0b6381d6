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
// Screen: fills the screen; a unit of the world is a pixel there, while sizes are canvas units,
// ReferenceHeight of which make the screen's height at every aspect ratio. Camera: the same, on a plane in
// front of a camera, which alone sees it. World: stands where it is.
class Canvas : public Component, public Drawable {
  public:
    CanvasMode Mode = CanvasMode::Screen;
    float ReferenceHeight = 1080;
    float PlaneDistance = 10;
    Ref<Object> Camera{};
    int Order = 0;         // among canvases
    bool InFront = false;  // in the world or before a camera: nothing that stands nearer hides it

    // The topmost graphic that takes touches at a point of the screen, or what lies behind it.
    static Object* HitAny(glm::vec2 screen, const Object* behind = nullptr);
    Object* Hit(glm::vec2 screen, const Object* behind = nullptr);
    static void FitAll();  // to the screen and to their cameras, before layout and drawing
    static Canvas* Above(const Object& widget) { return widget.GetAbove<Canvas>(); }

    void MarkChanged() { _changed = true; }  // something looks different or has moved
    // a group has another colour, or takes touches or not
    void MarkOrderChanged() { _changed = _orderChanged = true; }

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFieldsWritten() override { Fit(); }
    void Draw(DrawList& list) override;

  private:
    struct Entry {
        Graphic* Shown = nullptr;
        Color Shade{};  // of the groups above
        bool TakesTouches = true;
        int Clip = -1;
        friend bool operator==(const Entry&, const Entry&) = default;
    };
    const Viewer* Eye() const;  // none without a camera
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
