#include "cards/face/CardScreenGrabber.h"

#include "cards/face/GUICardTemplate.h"
#include "content/AssetBundleManager.h"
#include "engine/app/Driver.h"
#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/render/RenderTarget.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/scene/Camera.h"
#include "engine/ui/Canvas.h"
#include "foundation/device/PanelDB.h"
#include "state/cards/HeroCard.h"
#include "state/cards/ServerHero.h"
#include "state/store/ServerIAPProduct.h"

#include <fmt/format.h>

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

AUTHORED(CardScreenGrabber, Component, Cam, Canv, CardTemplate, MarkUncachedCards);

namespace {

constexpr int FramesBetweenFaces = 5;
constexpr glm::ivec2 FullSize{500, 715}, KeptSize{256, 512};

bool IsEmptyPlace(const ServerCard& card) {
    using enum ServerCard::CardType;
    if (card.IsEquipment()) return card.CardID < 0;
    if (card.Type == EquipmentEmpty) return card.Number < 1;
    return card.CardID < 1 && (card.Type == WarAlly || card.Type == WarBanner || card.Type == WarLandmark ||
                               card.Type == WarLevel);
}

// The key of a drawn face: the card's hash, and all else that changes the face.
std::string KeyOf(const ServerCard& card) {
    std::string key = fmt::format("{}|{}{}{}|{}|{}|{}|{}", card.Hash(), card.IsJunk ? "j" : "",
                                  card.ExpireCountTotal == -2 ? "e" : "", IsEmptyPlace(card) ? "-" : "",
                                  engine::EnumName(card.MainType), engine::EnumName(card.SubType),
                                  card.GetMod("ed").value_or(""), card.GetMod("mrk").value_or(""));
    if (card.IsUpgrade && card.HasUpgradeData)
        key += fmt::format("|{}|{}|{}", card.UpgPower, card.UpgAttackValue, card.UpgText);
    if (card.Type == ServerCard::CardType::WarLevel)
        key += fmt::format("|{}|{}|{}", card.WarLevelLandmarkSlot, card.WarLevelAllySlot, card.WarLevelGold);
    if (const auto* hero = dynamic_cast<const HeroCard*>(&card); hero && hero->Hero)
        key += hero->Hero->Range() < 2 ? "|near" : "|far";
    if (const auto* product = dynamic_cast<const ServerIAPProduct*>(&card))
        key += fmt::format("|{}|{}|{}", product->TypeIAP, product->TextNumberValue,
                           product->ItemsJSON["gems"].TextOr(""));
    return key;
}

}  // namespace

engine::Ref<CardScreenGrabber> CardScreenGrabber::Instance;

void CardScreenGrabber::OnCreated() {
    if (!engine::BecomeInstance(*this)) return;
    Cam->SetOn(false);
    const glm::vec2 half = glm::vec2(FullSize) / 2.f;
    Cam->SetProjection(glm::orthoLH_NO(-half.x, half.x, -half.y, half.y, Cam->Near, Cam->Far));
    engine::Object& face = engine::Copy(*CardTemplate, &Canv->Host());
    _card = face.Get<GUICardTemplate>();
    engine::Check(_card != nullptr, "There is no face on " + CardTemplate->Name());
    Canv->Host().SetActive(false);
    engine::Driver::Tell("faces", [] { return std::to_string(Instance ? Instance->DrawnFaces() : 0); });
}

// ---- looking up a face ------------------------------------------------------------------------------------

CardScreenGrabber::SpritePointer CardScreenGrabber::GetCardSprite(const ServerCard& card) {
    const std::string key = KeyOf(card);
    std::erase_if(_generateQueue, [&](const auto& waiting) { return waiting.first == key; });
    const auto known = _sprites.find(key);
    SpritePointer picture = known == _sprites.end() ? Find(card, key) : known->second.Picture;
    Keep(key, picture);
    return picture;
}

CardScreenGrabber::SpritePointer CardScreenGrabber::Find(const ServerCard& card, const std::string& key) {
    if (!card.IsJunk)
        if (auto stored = AssetBundleManager::GetCardImage(card.Hash()))
            return engine::Sprite::Of(std::move(stored));
    SpritePointer picture = DrawFace(card);
    PanelDB::AddLine("cards", fmt::format("Face {} drawn: {}", ++_drawn, key));
    return picture;
}

void CardScreenGrabber::Keep(const std::string& key, const SpritePointer& picture) {
    _sprites[key] = {picture, ++_questions};
    while (_sprites.size() > MostFaces) {
        auto oldest = _sprites.end();
        for (auto face = _sprites.begin(); face != _sprites.end(); ++face)
            if (face->second.Picture.use_count() == 1 &&
                (oldest == _sprites.end() || face->second.Asked < oldest->second.Asked))
                oldest = face;
        if (oldest == _sprites.end()) return;  // widgets show all of these faces
        _sprites.erase(oldest);
    }
}

// ---- drawing ----------------------------------------------------------------------------------------------

void CardScreenGrabber::Draw(const ServerCard* card, const std::shared_ptr<engine::RenderTarget>& target) {
    Canv->Host().SetActive(true);
    if (card) {
        _card->SetCard(*card);
        if (_card->MarkUncached) _card->MarkUncached->SetActive(MarkUncachedCards);
    }
    Cam->SetTarget(target);
    Cam->Render();
    Cam->SetTarget(nullptr);
}

CardScreenGrabber::SpritePointer CardScreenGrabber::DrawFace(const ServerCard& card) {
    const auto target = std::make_shared<engine::RenderTarget>(KeptSize.x, KeptSize.y, 1);
    Draw(&card, target);
    Canv->Host().SetActive(false);
    return engine::Sprite::Of(target->Picture());
}

std::shared_ptr<engine::Texture> CardScreenGrabber::GetCardTexture(const ServerCard* card) {
    const auto target = std::make_shared<engine::RenderTarget>(FullSize.x, FullSize.y);
    Draw(card, target);
    return std::make_shared<engine::Texture>(target->Read(), engine::TextureFilter::Smooth);
}

// ---- faces that are drawn in advance ----------------------------------------------------------------------

void CardScreenGrabber::EnqueueCards(const RecordList<ServerCard>& cards) {
    for (const auto& card : cards) {
        if (!card) continue;
        std::string key = KeyOf(*card);
        const bool isQueued = std::any_of(_generateQueue.begin(), _generateQueue.end(),
                                          [&](const auto& waiting) { return waiting.first == key; });
        if (!isQueued) _generateQueue.emplace_back(std::move(key), card);
    }
}

void CardScreenGrabber::OnFrame() {
    if (_generateQueue.empty() || --_autoGenCounter > 0) return;
    const auto [key, card] = _generateQueue.front();
    _generateQueue.erase(_generateQueue.begin());  // removed before it is drawn, in case drawing fails
    _autoGenCounter = FramesBetweenFaces;
    GetCardSprite(*card);
}
