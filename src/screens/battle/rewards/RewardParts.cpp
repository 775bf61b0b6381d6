#include "screens/battle/rewards/RewardParts.h"

#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/core/Tween.h"
#include "engine/data/Random.h"
#include "engine/scene/Camera.h"
#include "engine/ui/Label.h"
#include "foundation/look/CardConfig.h"
#include "foundation/sound/AudioUtil.h"
#include "foundation/sound/SoundConfig.h"
#include "foundation/text/Util.h"
#include "gui/boxes/PopupAnimText.h"
#include "screens/shared/MusicOnce.h"
#include "state/cards/ServerCard.h"

#include <cmath>

// ---- cards ------------------------------------------------------------------------------------------------

RewardParts::CardPointer RewardParts::ReadCard(const engine::Json& reward) {
    CardPointer card;
    engine::Guard("the card of a reward", [&] { card = ServerCard::CreateCardFromReward(reward); });
    return card;
}

RecordList<ServerCard> RewardParts::ReadCards(const engine::Json& rewards) {
    RecordList<ServerCard> cards;
    for (const engine::Json& reward : rewards.Elements())
        if (const CardPointer card = ReadCard(reward)) cards.push_back(card);
    return cards;
}

void RewardParts::Empty(engine::Object& place) {
    for (engine::Object* child : place.Children()) engine::Destroy(*child);
}

namespace {

GUICard& MakeCard(engine::Object& place, const RewardParts::CardPointer& card, float width,
                  ListItem::Function click) {
    return *GUICard::InstantiateCardOnObjectAndInit(*CardConfig::Instance->CardTemplateBase, place, width,
                                                    card, 1, std::move(click), {});
}

}  // namespace

GUICard& RewardParts::AddCard(engine::Object& place, const CardPointer& card, float width) {
    return MakeCard(place, card, width, {});
}

GUICard& RewardParts::PutCard(engine::Object& place, const CardPointer& card, float width) {
    Empty(place);
    return MakeCard(place, card, width,
                    [](ListItem& item) { static_cast<GUICard&>(item).ShowCardDetails(); });
}

void RewardParts::ShowFaceDown(GUICard& card) {
    if (GUICardAnimator* animator = card.CardAnimator.Get()) {
        animator->SoundEnabled = false;
        animator->ShowFaceUp(false);
        animator->PlayPopIn();
    }
    card.SetGlowing(true);
    card.ButtonEnabled(false);
}

void RewardParts::ShowNumber(GUICard& card) {
    engine::Label* number = card.NumberDeck.Get();
    if (!number || !card.Card || card.Card->Number <= 1) return;
    number->SetText("x " + Util::ToGUI(card.Card->Number));
    number->SetAcross(engine::TextAcross::Center);
    number->SetDown(engine::TextDown::Bottom);
    number->Host().SetActive(true);
}

void RewardParts::Tilt(engine::Object& place, int degrees) {
    place.Transform().SetLocalAngles({0, 0, engine::Random::Int(-degrees, degrees)});
}

// ---- texts and sounds -------------------------------------------------------------------------------------

RewardParts::Place RewardParts::PopUp(const Place& source, engine::Object& place, const std::string& text,
                                      float height) {
    if (!source) return {};
    engine::Object& shown = engine::Copy(*source, &place);
    shown.Transform().SetLocalScale(1);
    if (shown.Rect()) shown.Rect()->SetAnchoredPosition({0, height});
    if (auto* popup = shown.Get<PopupAnimText>()) popup->Init(text, "");
    return shown;
}

void RewardParts::PlayMusicOnce(const std::shared_ptr<engine::Sound>& piece) { ::PlayMusicOnce(piece, 0.2F); }

void RewardParts::PlayAtCamera(const std::shared_ptr<engine::Sound>& sound) {
    const engine::Camera* camera = engine::Camera::Main();
    AudioUtil::PlayClipAtPoint(sound, camera ? camera->Host().Transform().Position() : glm::vec3(0), 0.8F);
}

void RewardParts::PlayAtCamera(std::shared_ptr<engine::Sound> SoundConfig::*sound) {
    if (const SoundConfig* sounds = SoundConfig::Instance.Get()) PlayAtCamera(sounds->*sound);
}

void RewardParts::Count(engine::Label& label, int32_t to, float seconds) {
    const auto show = [&label](float part) {
        label.SetText(Util::ToGUI(static_cast<int32_t>(std::lround(part))));
    };
    engine::Tweens::Value(label, "count", 0, static_cast<float>(to), seconds, show,
                          {.Curve = engine::Ease::CubicOut});
}
