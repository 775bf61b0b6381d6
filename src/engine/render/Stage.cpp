/*
 * Keeps plain pointers to the drawables and viewers that have entered, and turns them into a draw
 * list for each view. Both ways of drawing first call Settle(); then See() asks the drawables in
 * turn to fill a list, and the Painter paints it. The stage owns neither kind of object: their
 * destructors take them off it.
 */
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
    // The slot stays null until Settle(), so the places of the others remain right and a loop in
    // See() isn't disturbed.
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
    // Never destroyed: drawables in statics leave it when the process ends.
    static Stage* stage = new Stage;
    return *stage;
}

void Stage::Settle() {
    for (const auto& settle : _settle) Guard("before drawing", settle);
    std::erase(_drawables, nullptr);
    // Closing the gaps moves later drawables forward: in [A, null, B], B goes from place 2 to 1.
    // With its old place, LeaveStage() would clear the wrong slot.
    for (size_t i = 0; i < _drawables.size(); ++i) _drawables[i]->_place = static_cast<int>(i);
}

DrawList Stage::See(const CameraView& view) const {
    DrawList list(view);
    list.Air = Air;
    // By index, because Draw may load an object that adds itself to the stage.
    for (size_t i = 0; i < _drawables.size(); ++i)
        if (Drawable* drawable = _drawables[i]) Guard("drawing", [&] { drawable->Draw(list); });
    return list;
}

void Stage::DrawView(CameraView view, RenderTarget& target) {
    Settle();
    // The size that the caller gave yields to that of the target.
    view.Pixels = target.Size();
    Painter::Instance().Paint(See(view), target);
    target.End();
}

std::vector<DrawList> Stage::SeeScreen(glm::vec2 pixels) {
    Settle();
    std::vector<CameraView> views;
    // Cameras with a target of their own come first: others show their pictures.
    std::vector<std::pair<CameraView, RenderTarget*>> pictures;
    for (const Viewer* viewer : _viewers) {
        if (!viewer->IsLooking()) continue;
        if (RenderTarget* own = viewer->Target())
            pictures.emplace_back(viewer->View(own->Size()), own);
        else
            views.push_back(viewer->View(pixels));
    }
    const auto comesFirst = [](const CameraView& a, const CameraView& b) { return a.Order < b.Order; };
    // Stable, so that cameras of equal Order keep the sequence in which they started viewing.
    std::stable_sort(pictures.begin(), pictures.end(),
                     [&](const auto& a, const auto& b) { return comesFirst(a.first, b.first); });
    for (const auto& [view, target] : pictures) {
        Painter::Instance().Paint(See(view), *target);
        target->End();
    }
    std::stable_sort(views.begin(), views.end(), comesFirst);
    // Added after sorting, so the screen itself comes last whatever Order the cameras have.
    views.push_back(CameraView::Screen(pixels));
    // Without a camera for the screen, no earlier view has cleared the picture.
    if (views.size() == 1) views.back().Clear = ClearMode::Color;
    std::vector<DrawList> lists;
    lists.reserve(views.size());
    for (const CameraView& view : views) lists.push_back(See(view));
    return lists;
}

void Stage::DrawScreen(RenderTarget& target) {
    for (const DrawList& list : SeeScreen(target.Size())) Painter::Instance().Paint(list, target);
    target.End();
}

}  // namespace engine
