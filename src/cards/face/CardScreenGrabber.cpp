#include "cards/face/CardScreenGrabber.h"

#include "cards/face/GUICardTemplate.h"
#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Camera.h"
#include "engine/ui/Canvas.h"

AUTHORED(CardScreenGrabber, Component, Cam, Canv, CardTemplate, MarkUncachedCards);

engine::Ref<CardScreenGrabber> CardScreenGrabber::Instance;

void CardScreenGrabber::OnCreated() { engine::BecomeInstance(*this); }
CardScreenGrabber::SpritePointer CardScreenGrabber::GetCardSprite(const ServerCard&) { return nullptr; }
std::shared_ptr<engine::Texture> CardScreenGrabber::GetCardTexture(const ServerCard*) { return nullptr; }
void CardScreenGrabber::EnqueueCards(const RecordList<ServerCard>&) {}
void CardScreenGrabber::OnFrame() {}
