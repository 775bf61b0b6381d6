/*
 * Presents the opponent of a war: it fills in the name, the hero badges, their gear and the
 * defence cards, then leaves the timing to an animation clip. `Show` stores the callback and
 * starts `Play`; later the clip calls `PlaySound_Heroes`, which unlocks closing and starts a
 * countdown. A click or the end of that countdown triggers the hide animation, and half a second
 * later `Complete` runs the callback. If the battle is left first, the pending call and the
 * callback are both dropped.
 */
#include "screens/battle/overlays/ModalWarInfo.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/units/GameHero.h"
#include "cards/widget/GUICard.h"
#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/OneOnly.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/look/CardConfig.h"
#include "foundation/look/EffectConfig.h"
#include "foundation/scene/UtilScene.h"
#include "foundation/sound/AudioUtil.h"
#include "gui/counters/GUILevelBadge.h"
#include "screens/shared/MusicOnce.h"
#include "state/cards/ServerCard.h"

#include <algorithm>
#include <utility>

AUTHORED(ModalWarInfo, GUIElement, LabelDefenderName, LevelBadges, HeroEquipment, HeroEquipmentFrames,
         CardContainer, FrameDefault, FrameSilver, FrameGold, FrameColorDefault, SoundStinger, SoundTitle,
         SoundHeroes, SoundCards, WarCardWidth, Duration, Click, PlaySound_Title, PlaySound_Heroes,
         PlaySound_Cards);

engine::Ref<ModalWarInfo> ModalWarInfo::Instance;

void ModalWarInfo::DoAwake() {
    if (engine::BecomeInstance(*this)) Host().SetActive(false);
}

// ---- the defenders ----------------------------------------------------------------------------------------

void ModalWarInfo::Show(const BattleBoxes::WarIntro& intro, BattleBoxes::Callback callback) {
    // A `Complete` still pending from an earlier `Click` would otherwise run the new callback
    // while the new box is opening.
    CancelCalls();
    _callback = std::move(callback);
    Util::DestroyChildren(CardContainer.Get());
    LabelDefenderName->SetText(intro.Defender);
    // Heroes are matched to badges by index. With 3 badges and 2 heroes, the last badge gets a
    // null hero and its parent is hidden; heroes beyond the last badge are not shown.
    for (size_t i = 0; i < LevelBadges.size(); ++i) {
        const GameHero* hero = i < intro.Heroes.size() ? intro.Heroes[i].Get() : nullptr;
        LevelBadges[i]->Host().Parent()->SetActive(hero != nullptr);
        if (hero) {
            LevelBadges[i]->Set(hero->Level, hero->Renown);
            LevelBadges[i]->SetPortrait(hero->Model);
        }
        ShowEquipment(i, hero);
    }
    for (const auto& card : intro.Defence)
        GUICard::InstantiateCardOnObjectAndInit(*CardConfig::Instance->CardTemplateBase, *CardContainer,
                                                WarCardWidth, card, 1, {}, {});
    Play();
}

void ModalWarInfo::ShowEquipment(size_t badge, const GameHero* hero) {
    // Badge 1 owns slots 2 and 3, so both equipment vectors need two entries for each badge. The
    // slots are cleared even without a hero, because the box is reused and would show old gear.
    for (const size_t slot : {2 * badge, 2 * badge + 1}) {
        HeroEquipment[slot]->SetOn(false);
        HeroEquipmentFrames[slot]->SetSprite(FrameDefault);
        HeroEquipmentFrames[slot]->SetColor(FrameColorDefault);
    }
    if (!hero) return;
    BattleBoxes::Cards worn = BattleBoard::Instance().CardsInPlay();
    // Keeps only equipment attached to this hero. `worn` is a local list, so the board's own cards
    // stay untouched.
    std::erase_if(worn, [&](const auto& card) {
        return card->MainType != CardMainType::Equipment || card->InPlayTargetID != hero->HeroID;
    });
    std::ranges::stable_sort(
        worn, [](const auto& a, const auto& b) { return ServerCard::CompareByType(*a, *b) < 0; });
    for (const auto& card : worn) {
        // For badge 1 a weapon goes to slot 2 and any other equipment to slot 3.
        const size_t slot = 2 * badge + (card->SubType == CardSubType::Weapon ? 0 : 1);
        HeroEquipment[slot]->SetOn(true);
        HeroEquipment[slot]->SetSprite(EffectConfig::GetEquipmentSprite(card->Image));
        const auto rarity = static_cast<RarityType>(card->Rarity);
        if (rarity != RarityType::Epic && rarity != RarityType::Mythic) continue;
        HeroEquipmentFrames[slot]->SetSprite(rarity == RarityType::Epic ? FrameSilver : FrameGold);
        HeroEquipmentFrames[slot]->SetColor(engine::Color::White());
    }
}

// ---- playing and closing ----------------------------------------------------------------------------------

void ModalWarInfo::Play() {
    // Until the clip reaches `PlaySound_Heroes`, clicks do nothing and no countdown runs.
    _canContinue = false;
    _duration = 0;
    Host().SetActive(true);
    Host().Get<engine::Animator>()->Reset();
    PlayMusicOnce(SoundStinger, 0);
}

void ModalWarInfo::PlaySound_Title() { AudioUtil::PlayClip2D(SoundTitle, 1); }
void ModalWarInfo::PlaySound_Heroes() {
    _canContinue = true;
    _duration = Duration;
    AudioUtil::PlayClip2D(SoundHeroes, 1);
}
void ModalWarInfo::PlaySound_Cards() { AudioUtil::PlayClip2D(SoundCards, 1); }

void ModalWarInfo::OnFrame() {
    // Zero or less means that no countdown is running; this also stops `Click` from being called
    // again in each later frame.
    if (_duration <= 0) return;
    _duration -= engine::Clock::UnscaledDelta();
    if (_duration <= 0) Click();
}

void ModalWarInfo::Click() {
    // The first accepted click uses up the permission, so a second click, or the countdown ending
    // afterwards, cannot schedule `Complete` again.
    if (!std::exchange(_canContinue, false)) return;
    Host().Get<engine::Animator>()->SetTrigger("Hide");
    CallLater(0.5, &ModalWarInfo::Complete);
}

void ModalWarInfo::Complete() {
    // The member is emptied before the call, so the callback may open the box again without losing
    // the new callback.
    if (const auto callback = std::exchange(_callback, nullptr)) callback();
}

// The battle has been left, so the callback is dropped.
void ModalWarInfo::OnHide() {
    CancelCalls();
    _callback = nullptr;
}
