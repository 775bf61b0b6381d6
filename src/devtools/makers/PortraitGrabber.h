#pragma once
#include "engine/core/Component.h"

#include <glm/vec2.hpp>
#include <memory>
#include <string>

class CamFollowHead;
namespace engine {
class Camera;
class Image;
class RenderTarget;
class Texture;
}  // namespace engine

// Poses a unit and takes its picture. Belongs on a portrait camera, below the camera's CamFollowHead.
class PortraitGrabber : public engine::Component {
  public:
    static constexpr int Pixels = 512;  // the portrait's width and height

    engine::Ref<engine::Camera> Cam{};  // must be switched off, since it draws only in Grab()
    engine::Ref<engine::Image> ResultDisplay{};
    bool Test = false;                                  // true: PortraitGenerator skips this camera
    std::shared_ptr<engine::Texture> ImageAlphaMask{};  // optional
    glm::vec2 Stretch{1, 1};
    std::string FileNamePostFix{};

    void ClickGrab();
    void MakeReady();  // call it a frame before Grab()
    std::shared_ptr<engine::Texture> Grab();
    std::shared_ptr<engine::Texture> ApplyAlphaMask(std::shared_ptr<engine::Texture> portrait) const;
    bool HasUsableMask() const;  // false if the mask is smaller than the portrait

    void OnCreated() override;

  private:
    engine::Routine GrabSoon();
    CamFollowHead& Holder() const;

    std::shared_ptr<engine::RenderTarget> _renderTex{};
};
