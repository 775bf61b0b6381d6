#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "foundation/look/GameConfig.h"

#include <map>
#include <string>

namespace engine {
class Camera;
class Canvas;
}  // namespace engine
class GUIScreen;
class ModelDisplay;

// Shows 3D models and other objects over the screens, with its own camera, and a canvas behind them.
class ModelDisplayer : public engine::Component {
  public:
    static engine::Ref<ModelDisplayer> Instance;

    engine::Ref<engine::Object> ModelContainer{};
    engine::Ref<engine::Canvas> BackCanvas{};
    float CamSizeScreenSmall = 5, CamSizeScreenNormal = 5, CamSizeScreenBig = 5;
    float DistToCamSmall = 100, DistToCamNormal = 100, DistToCamBig = 100;
    float DistToCam() const;  // the distance for this device's screen

    // ShowTag shows and hides all models with the same tag. Keep a Ref: Disable destroys them.
    ModelDisplay& AddHeroModel(const std::string& model, engine::Object& over, const std::string& tag = {});
    ModelDisplay& AddModel(engine::Object* model, engine::Object& over, const std::string& tag = {});
    ModelDisplay& AddObject(const engine::Object& source, engine::Object& over, bool keepFollowing,
                            bool followRotation);
    void ShowTag(const std::string& tag, bool show);
    // Removes all models. With `closing`, only those over the widgets of that screen or over destroyed
    // widgets, since the next screen may have added its own models already.
    void Disable(const GUIScreen* closing = nullptr);

    void SetCamToPerspective();
    void ChangeUIResolution(const GameConfig& device);

    void OnCreated() override;

  private:
    engine::Object& ContainerOf(const std::string& tag);
    ModelDisplay& Display(engine::Object& object, engine::Object* model, engine::Object& over);

    engine::Ref<engine::Camera> _camera{};
    std::map<std::string, engine::Ref<engine::Object>, std::less<>> _containers{};
};
