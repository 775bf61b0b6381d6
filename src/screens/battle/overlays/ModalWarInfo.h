#pragma once
#include "battle/board/BattleBoxes.h"
#include "engine/core/Color.h"
#include "engine/sound/Sound.h"
#include "gui/elements/GUIElement.h"

#include <memory>
#include <vector>

class GUILevelBadge;
namespace engine {
class Image;
class Label;
class Sprite;
}  // namespace engine

// The opponent of a raid: the defender's heroes with their gear, and the cards of his defence.
class ModalWarInfo : public GUIElement {
  public:
    using Clip = std::shared_ptr<engine::Sound>;
    using SpritePointer = std::shared_ptr<engine::Sprite>;
    using Images = std::vector<engine::Ref<engine::Image>>;
    static engine::Ref<ModalWarInfo> Instance;

    // ---- set in the layout ----
    engine::Ref<engine::Label> LabelDefenderName{};
    std::vector<engine::Ref<GUILevelBadge>> LevelBadges{};
    Images HeroEquipment{}, HeroEquipmentFrames{};  // two for each badge: the weapon, then the other item
    engine::Ref<engine::Object> CardContainer{};
    SpritePointer FrameDefault{}, FrameSilver{}, FrameGold{};
    engine::Color FrameColorDefault{};
    Clip SoundStinger{}, SoundTitle{}, SoundHeroes{}, SoundCards{};
    float WarCardWidth = 0;
    float Duration = 0;  // seconds from the heroes' entry until the box closes by itself

    void Show(const BattleBoxes::WarIntro& intro, BattleBoxes::Callback callback);
    void Play();
    void Click();

    // called by the box's animation clip
    void PlaySound_Title();
    void PlaySound_Heroes();
    void PlaySound_Cards();

    void DoAwake() override;
    void OnFrame() override;
    void OnHide() override;

  private:
    void ShowEquipment(size_t badge, const GameHero* hero);
    void Complete();

    float _duration = 0;  // real seconds until the box closes
    bool _canContinue = false;
    BattleBoxes::Callback _callback{};
};
