#include "cards/face/CardTextureManager.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/render/Sprite.h"

AUTHORED(CardTextureManager, Component, CardTmp);

engine::Ref<CardTextureManager> CardTextureManager::Instance;

void CardTextureManager::OnCreated() { engine::BecomeInstance(*this); }

CardTextureManager::SpritePointer CardTextureManager::GetSprite(int id) const {
    if (CardTmp.empty()) return nullptr;
    const int count = static_cast<int>(CardTmp.size());
    return CardTmp[static_cast<size_t>((id % count + count) % count)];
}
