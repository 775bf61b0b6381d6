#pragma once
#include "engine/core/Component.h"

#include <memory>
#include <vector>

namespace engine {
class Sprite;
}

// Holds pictures for cards without a picture of their own. Without this component such cards show
// CardFaceParts::CardImagePlaceholder.
// No asset uses it yet.
class CardTextureManager : public engine::Component {
  public:
    using SpritePointer = std::shared_ptr<engine::Sprite>;
    static engine::Ref<CardTextureManager> Instance;

    std::vector<SpritePointer> CardTmp{};

    SpritePointer GetSprite(int id) const;  // always the same one for an id; none without pictures

    void OnCreated() override;
};
