/*
 * Stands models and copied objects over widgets, each with a ModelDisplay that follows its widget.
 * The adding methods meet in Display, which attaches that component and gives it the camera and
 * distance; for a model, AddModel first builds a holder object in the container of its tag.
 * ChangeUIResolution fits the camera to the device, and Disable removes everything or just what
 * belongs to one screen. OnCreated must have found a camera before anything is added, as Display
 * checks for it.
 */
#include "gui/models/ModelDisplayer.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/scene/Camera.h"
#include "engine/ui/Canvas.h"
#include "foundation/scene/BattleAbove.h"
#include "foundation/sound/MusicManager.h"
#include "gui/models/ModelDisplay.h"
#include "gui/screens/GUIScreen.h"

#include <cmath>
#include <glm/trigonometric.hpp>

AUTHORED(ModelDisplayer, Component, ModelContainer, BackCanvas, CamSizeScreenSmall, CamSizeScreenNormal,
         CamSizeScreenBig, DistToCamSmall, DistToCamNormal, DistToCamBig);

namespace {

constexpr float ClipRange = 20;      // units that the camera sees before and behind the models
constexpr float TowardsViewer = 20;  // units in front of the models: the point that they face

}  // namespace

engine::Ref<ModelDisplayer> ModelDisplayer::Instance;

void ModelDisplayer::OnCreated() {
    if (!engine::BecomeInstance(*this)) return;
    _camera = Host().GetBelow<engine::Camera>(engine::Parts::All);
    Disable();
    GameConfig::Known().Add(this, [this](const GameConfig& device) { ChangeUIResolution(device); });
}

float ModelDisplayer::DistToCam() const {
    const GameConfig* device = GameConfig::Instance.Get();
    return device ? device->Choose(DistToCamSmall, DistToCamNormal, DistToCamBig) : DistToCamNormal;
}

void ModelDisplayer::ChangeUIResolution(const GameConfig& device) {
    if (!_camera) return;
    _camera->Size = device.Choose(CamSizeScreenSmall, CamSizeScreenNormal, CamSizeScreenBig);
    // The angle that shows models as large as the parallel projection does.
    _camera->FieldOfView = glm::degrees(2 * std::atan(_camera->Size / DistToCam()));
    // With size 5 and distance 100, the angle above is 2 * atan(0.05), about 5.7 degrees. The
    // camera then sees from 80 to 120, and the back canvas stands at 119: behind the models, but
    // one unit inside the far plane, so that it is not cut off.
    _camera->Near = DistToCam() - ClipRange;
    _camera->Far = DistToCam() + ClipRange;
    if (BackCanvas) BackCanvas->PlaneDistance = _camera->Far - 1;
}

void ModelDisplayer::SetCamToPerspective() {
    if (_camera) _camera->Orthographic = false;
}

// ---- adding, showing and removing -------------------------------------------------------------------------

ModelDisplay& ModelDisplayer::AddHeroModel(const std::string& model, engine::Object& over,
                                           const std::string& tag) {
    if (model.empty()) engine::LogWarning("ADD MODELDISPLAY: GameHero.Model is not set.");
    engine::Object* hero = BattleAbove::Instance().MakeFigure(model);
    // The figure may be null. AddModel then makes an empty holder named "Model: NONE", so the
    // caller still gets a display.
    if (hero && MusicManager::Instance) MusicManager::Instance->AddToSoundEffectGroup(*hero);
    return AddModel(hero, over, tag);
}

ModelDisplay& ModelDisplayer::AddModel(engine::Object* model, engine::Object& over, const std::string& tag) {
    Host().SetActive(true);
    engine::Object& object =
        engine::Object::Create("Model: " + (model ? model->Name() : "NONE"), &ContainerOf(tag));
    if (model) {
        model->SetParent(&object, engine::Keep::Local);
        model->Transform().SetLocalPosition({0, 0, 0});
        model->Transform().SetRotation(object.Transform().Rotation());
    }
    ModelDisplay& display = Display(object, model, over);
    // Places the model at once instead of waiting for the first OnLateFrame.
    display.UpdatePosition();
    return display;
}

ModelDisplay& ModelDisplayer::AddObject(const engine::Object& source, engine::Object& over,
                                        bool keepFollowing, bool followRotation) {
    ModelDisplay& display = Display(engine::Copy(source, ModelContainer.Get()), nullptr, over);
    // Init, called by Display, sets KeepFollow to true and FollowRotation to false, so the
    // caller's choices must come after it.
    display.KeepFollow = keepFollowing;
    display.FollowRotation = followRotation;
    return display;
}

ModelDisplay& ModelDisplayer::Display(engine::Object& object, engine::Object* model, engine::Object& over) {
    engine::Check(_camera.Get(), "The model displayer has no camera");
    ModelDisplay& display = object.Add<ModelDisplay>();
    display.Init(*_camera, model, DistToCam());
    display.FollowUIObject = over;
    // The point lies against the displayer's forward direction: from (0, 0, 0) with forward (0, 0,
    // 1) it is (0, 0, -20).
    display.LookAt = Host().Transform().Position() - TowardsViewer * Host().Transform().Forward();
    return display;
}

engine::Object& ModelDisplayer::ContainerOf(const std::string& tag) {
    if (tag.empty()) return *ModelContainer;
    engine::Ref<engine::Object>& container = _containers[tag];
    // Empty for a new tag and for one whose container has been destroyed; both get a fresh one.
    // Models without a tag lie directly in ModelContainer and have no entry here, so ShowTag does
    // not reach them.
    if (!container) {
        container = engine::Object::Create(tag, ModelContainer.Get());
        container->Transform().SetPosition(Host().Transform().Position());
    }
    return *container;
}

void ModelDisplayer::ShowTag(const std::string& tag, bool show) {
    const auto container = _containers.find(tag);
    if (container != _containers.end() && container->second) container->second->SetActive(show);
}

void ModelDisplayer::Disable(const GUIScreen* closing) {
    engine::LogInfo("MODELDISPLAYER disable");
    if (!ModelContainer) return;
    if (!closing) {
        for (engine::Object* child : ModelContainer->Children()) engine::Destroy(*child);
        // The containers were children of ModelContainer and are destroyed with the models, so
        // their entries go too.
        _containers.clear();
        return;
    }
    // Destroys the displays' own objects but leaves the tag containers, which may already hold
    // models of the next screen.
    for (ModelDisplay* display : ModelContainer->GetAllBelow<ModelDisplay>(engine::Parts::All))
        if (!display->FollowUIObject || display->FollowUIObject->IsBelow(closing->Host()))
            engine::Destroy(display->Host());
}
