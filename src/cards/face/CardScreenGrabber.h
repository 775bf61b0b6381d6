#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "foundation/records/JSONSerializable.h"

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

class GUICardTemplate;
class ServerCard;
namespace engine {
class Camera;
class Canvas;
class RenderTarget;
class Sprite;
class Texture;
}  // namespace engine

// Gives each card its face as one picture, which comes from the bundle "cards" or is drawn here and kept.
// Drawing one takes a few milliseconds, so code that knows which cards come next queues them. Every scene
// that shows cards has a grabber.
class CardScreenGrabber : public engine::Component {
  public:
    using SpritePointer = std::shared_ptr<engine::Sprite>;
    static constexpr size_t MostFaces = 128;  // half a megabyte each; more only while widgets show them
    static engine::Ref<CardScreenGrabber> Instance;

    engine::Ref<engine::Camera> Cam{};   // always switched off, since it draws only when it is called
    engine::Ref<engine::Canvas> Canv{};  // switched on only to draw a face
    engine::Ref<engine::Object> CardTemplate{};
    bool MarkUncachedCards = false;

    SpritePointer GetCardSprite(const ServerCard& card);
    // Draws the face anew in full size; without a card, returns the last one. The canvas stays switched on.
    std::shared_ptr<engine::Texture> GetCardTexture(const ServerCard* card);
    // Draws the faces one after the other, a few frames apart.
    void EnqueueCards(const RecordList<ServerCard>& cards);

    int DrawnFaces() const { return _drawn; }

    void OnCreated() override;
    void OnFrame() override;

  private:
    struct Face {
        SpritePointer Picture{};
        uint64_t Asked = 0;  // the higher, the later the face was last used
    };
    SpritePointer Find(const ServerCard& card, const std::string& key);
    SpritePointer DrawFace(const ServerCard& card);
    void Draw(const ServerCard* card, const std::shared_ptr<engine::RenderTarget>& target);
    void Keep(const std::string& key, const SpritePointer& picture);

    engine::Ref<GUICardTemplate> _card{};
    std::map<std::string, Face, std::less<>> _sprites{};
    std::vector<std::pair<std::string, std::shared_ptr<ServerCard>>> _generateQueue{};
    uint64_t _questions = 0;
    int _autoGenCounter = 0;  // frames until the next queued face
    int _drawn = 0;
};
