#pragma once
#include "engine/core/Color.h"
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <functional>
#include <memory>
#include <vector>

class ServerArea;
class Timer;
namespace engine {
class Animator;
class DrawList;
class Label;
class Sound;
class Sprite;
class SpriteRenderer;
}  // namespace engine

// An area on the map: its sign, its name, and a dotted path to the area that it follows.
class AreaMarker : public engine::Component {
  public:
    using Callback = std::function<void(const AreaMarker&)>;
    using Picture = engine::Ref<engine::SpriteRenderer>;
    using LabelPart = engine::Ref<engine::Label>;
    using Part = engine::Ref<engine::Object>;
    using Asset = std::shared_ptr<engine::Sprite>;

    std::shared_ptr<ServerArea> Area{};
    std::shared_ptr<Timer> AreaTimer{};  // null without a deadline
    float PathLength = 0;                // distance to the area that this one follows; 0 without a path
    float PathReveal = 1;                // how much of the path shows, 0 to 1; it grows towards this marker

    // ---- set in the template ----
    Picture Sprite{}, DecoSprite{}, GlowSprite{}, StarSprite{};
    Picture QuestMarker{}, SkullMarker{}, DoneMarker{}, ClanSprite{}, GauntletSprite{};
    Picture BackMetalSprite{}, BackMetalSprite2{}, BackMetalSprite3{};
    Picture TitleBannerStandard{}, TitleBannerClan{}, TimingBanner{};
    LabelPart Text{}, TimingText{}, RankText{};
    Part PillagedMarker{}, DotTemplate{}, PathContainer{};
    float PathDotInterval = 0.62F;
    std::vector<Asset> StarSprites{};  // one for each number of completed challenges, from 0
    engine::Ref<engine::Animator> RevealAnimator{};
    std::shared_ptr<engine::Sound> SoundDotReveal{}, SoundMarkerReveal{};
    Asset BorderMainArea{}, BorderClanArea{}, BorderGauntletArea{}, BorderSpecialArea{};
    engine::Color IconColorMainArea{}, IconColorClanArea{};
    engine::Color IconColorGauntletArea{}, BorderColorGauntletArea{}, TextColorGauntletArea{},
        BannerColorGauntletArea{}, TimerColorGauntletArea{};
    engine::Color IconColorSpecialAreaOrange{}, BorderColorSpecialAreaOrange{};
    engine::Color MarkerColorQuest{}, MarkerColorClan{};

    // `parent`: the area that this one follows, or none.
    void Init(std::shared_ptr<ServerArea> area, const ServerArea* parent);
    glm::vec3 RevealPoint() const;  // where the camera looks during the reveal
    // Switches the marker off while neither it nor its path is in sight.
    void ShowWithin(const engine::DrawList& sight);

    void RevealPrepare();  // hides the marker until Reveal
    void Reveal(Callback revealed);
    void RevealDone();
    void PlayDotRevealSound();
    void PlayRevealSound();

    void RefreshTimer();
    void RefreshRank();

    void OnFieldsWritten() override { ShowDots(); }

  private:
    bool StyleByKind();  // returns whether the area has a path
    void StyleAsClanArea();
    void StyleAsGauntlet();
    void ShowBorder(const Asset& border, engine::Color color = {});
    void ShowSigns();
    void MakePath(const ServerArea& parent);
    void ShowDots();

    std::vector<Part> _dots{};
    int _dotsShown = -1;
    bool _waits = false;  // hidden until its reveal
    Callback _revealed{};
};
