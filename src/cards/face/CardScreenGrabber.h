#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "foundation/records/JSONSerializable.h"

#include <memory>
#include <string>

class GUICardTemplate;
class ServerCard;
namespace engine {
class Camera;
class Canvas;
class RenderTarget;
class Sprite;
class Texture;
}  // namespace engine

// Gives each card its face as one picture: of the bundle "cards", else drawn once and kept. Drawing one takes
// a few milliseconds, so whoever knows which cards come next queues them. One stands in every scene that
// shows cards.
class CardScreenGrabber : public engine::Component {
  public:
    using SpritePointer = std::shared_ptr<engine::Sprite>;
    static engine::Ref<CardScreenGrabber> Instance;

    engine::Ref<engine::Camera> Cam{};
    engine::Ref<engine::Canvas> Canv{};
    engine::Ref<engine::Object> CardTemplate{};
    bool MarkUncachedCards = false;

    SpritePointer GetCardSprite(const ServerCard& card);
    // In full size, drawn anew. Without a card: what was drawn last.
    std::shared_ptr<engine::Texture> GetCardTexture(const ServerCard* card);
    void EnqueueCards(const RecordList<ServerCard>& cards);  // drawn one after the other, a few frames apart

    void OnCreated() override;
    void OnFrame() override;
};
