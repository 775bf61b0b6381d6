#include "engine/render/Stage.h"

#include "engine/core/Log.h"
#include "engine/render/RenderTarget.h"
#include "engine/render/gl/Painter.h"

#include <algorithm>

namespace engine {

Drawable::~Drawable() { LeaveStage(); }

void Drawable::EnterStage() {
    if (_place >= 0) return;
    auto& all = Stage::Instance()._drawables;
    _place = static_cast<int>(all.size());
    all.push_back(this);
}

void Drawable::LeaveStage() {
    if (_place < 0) return;
    Stage::Instance()._drawables[static_cast<size_t>(_place)] = nullptr;
    _place = -1;
}

Viewer::~Viewer() { StopViewing(); }

void Viewer::StartViewing() {
    if (!_viewing) Stage::Instance()._viewers.push_back(this);
    _viewing = true;
}

void Viewer::StopViewing() {
    if (_viewing) std::erase(Stage::Instance()._viewers, this);
    _viewing = false;
}

Stage& Stage::Instance() {
    // Never destroyed: what is drawn may outlive any order of endings.
    static Stage* stage = new Stage;
    return *stage;
}

void Stage::Settle() {
    for (const auto& settle : _settle) Guard("before drawing", settle);
    std::erase(_drawables, nullptr);
    for (size_t i = 0; i < _drawables.size(); ++i) _drawables[i]->_place = static_cast<int>(i);
}

void Stage::Paint(const CameraView& view, RenderTarget& target) {
    DrawList list(view);
    list.Air = Air;
    // By index: drawing may look something up that enters the stage.
    for (size_t i = 0; i < _drawables.size(); ++i)
        if (Drawable* drawable = _drawables[i]) Guard("drawing", [&] { drawable->Draw(list); });
    Painter::Instance().Paint(list, target);
}

void Stage::DrawView(CameraView view, RenderTarget& target) {
    Settle();
    view.Pixels = target.Size();
    Paint(view, target);
    target.End();
}

void Stage::DrawScreen(RenderTarget& target) {
    Settle();
    const glm::vec2 pixels = target.Size();
    struct Turn {
        CameraView View;
        RenderTarget* Target;
    };
    std::vector<Turn> turns;
    for (const Viewer* viewer : _viewers) {
        if (!viewer->IsLooking()) continue;
        RenderTarget* own = viewer->Target();
        turns.push_back({viewer->View(own ? glm::vec2(own->Size()) : pixels), own});
    }
    // Pictures that others show come first.
    std::stable_sort(turns.begin(), turns.end(), [](const Turn& a, const Turn& b) {
        if ((a.Target != nullptr) != (b.Target != nullptr)) return a.Target != nullptr;
        return a.View.Order < b.View.Order;
    });
    bool drawn = false;
    for (const Turn& turn : turns) {
        Paint(turn.View, turn.Target ? *turn.Target : target);
        if (turn.Target) turn.Target->End();
        drawn |= !turn.Target;
    }
    CameraView screen = CameraView::Screen(pixels);
    if (!drawn) screen.Clear = ClearMode::Color;
    Paint(screen, target);
    target.End();
}

}  // namespace engine
