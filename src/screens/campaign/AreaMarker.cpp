/*
 * Builds and drives one marker on the campaign map. Init sets the look from the area's type and
 * properties, then lays the dotted path to the parent if the kind has one. The GUI's timer event
 * afterwards refreshes deadline and rank. Visibility has two owners: ShowWithin switches the
 * object by what is in sight, but stands back from RevealPrepare until RevealDone, while the
 * reveal decides. PathReveal sets how many dots show.
 */
#include "screens/campaign/AreaMarker.h"

#include "cards/face/CurvedText.h"
#include "content/AssetBundleManager.h"
#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/render/DrawList.h"
#include "engine/scene/Collider.h"
#include "engine/scene/SpriteRenderer.h"
#include "engine/ui/Label.h"
#include "foundation/look/GameConfig.h"
#include "foundation/sound/AudioUtil.h"
#include "foundation/text/Util.h"
#include "gui/screens/GUIRoot.h"
#include "state/campaign/ServerArea.h"
#include "state/campaign/ServerCampaign.h"
#include "state/clan/ServerClan.h"
#include "state/clan/ServerClanArea.h"
#include "state/hub/GameManager.h"
#include "state/quests/ServerQuests.h"

#include <algorithm>
#include <cmath>
#include <utility>

AUTHORED(AreaMarker, Component, PathReveal, Sprite, DecoSprite, GlowSprite, StarSprite, QuestMarker,
         SkullMarker, DoneMarker, ClanSprite, GauntletSprite, BackMetalSprite, BackMetalSprite2,
         BackMetalSprite3, TitleBannerStandard, TitleBannerClan, TimingBanner, Text, TimingText, RankText,
         PillagedMarker, DotTemplate, PathContainer, PathDotInterval, StarSprites, RevealAnimator,
         SoundDotReveal, SoundMarkerReveal, BorderMainArea, BorderClanArea, BorderGauntletArea,
         BorderSpecialArea, IconColorMainArea, IconColorClanArea, IconColorGauntletArea,
         BorderColorGauntletArea, TextColorGauntletArea, BannerColorGauntletArea, TimerColorGauntletArea,
         IconColorSpecialAreaOrange, BorderColorSpecialAreaOrange, MarkerColorQuest, MarkerColorClan,
         PlayDotRevealSound, PlayRevealSound);

using Quillvane::GameManager;

namespace {

constexpr float Reach = 2.6F;  // from the marker's place to the ends of sign and name
constexpr float ColliderOnPhone = 1.8F;
constexpr float MostTilt = 3;  // degrees
constexpr int PathSeed = 2378423;
constexpr float PathSway = 0.4F;
constexpr float LookAlongPath = 0.3F;

void Show(const AreaMarker::Picture& picture, bool show = true) { picture->Host().SetActive(show); }

void Show(const AreaMarker::Picture& picture, engine::Color color) {
    picture->Color = color;
    Show(picture);
}

// The clan's record of a clan quest, or none.
std::shared_ptr<ServerClanArea> ClanAreaOf(const ServerArea& area) {
    const ServerCampaign* campaign = GameManager::Campaign();
    return area.Type == ServerArea::AreaType::Clan && campaign && campaign->Clan
               ? campaign->Clan->Areas.Get(area.AreaID)
               : nullptr;
}

bool Runs(const std::shared_ptr<Timer>& timer) { return timer && timer->Remaining() > 0; }

// Looked up each time: new data from the server bring a new timer.
std::shared_ptr<Timer> TimerOf(const ServerArea& area) {
    // A clan area with a record uses that record's deadline, even if it is null. Other areas, and
    // clan areas without a record, use their own timer.
    const auto own = ClanAreaOf(area);
    return own ? own->DeadlineTimer : area.ExpireTimer;
}

}  // namespace

// ---- its look ---------------------------------------------------------------------------------------------

void AreaMarker::Init(std::shared_ptr<ServerArea> area, const ServerArea* parent) {
    Area = std::move(area);
    // Set before StyleByKind, which tests it to tell timed areas from plain ones.
    AreaTimer = Area->ExpireTimer;
    if (GameConfig::Instance && GameConfig::Instance->DeviceScreenSize == GameConfig::ScreenSize::Small)
        if (auto* collider = Host().Get<engine::SphereCollider>()) collider->Radius = ColliderOnPhone;
    Text->SetText(Area->Name);
    Text->Host().Transform().SetLocalAngles(
        {0, 0, GameManager::Hash().Range(-MostTilt, MostTilt, Area->AreaID)});
    Sprite->Sprite = AssetBundleManager::GetMapIcon(Area->Icon);
    Show(GlowSprite, !Area->HasCompleted);
    for (const Picture& picture :
         {TitleBannerStandard, TitleBannerClan, TimingBanner, DoneMarker, SkullMarker, GauntletSprite})
        Show(picture, false);

    const bool hasPath = StyleByKind();
    ShowSigns();
    if (GUIRoot::Instance) GUIRoot::Instance->OnTimerEachSecond.Add(this, &AreaMarker::RefreshTimer);
    // Fills the banner now instead of waiting for the first tick.
    RefreshTimer();
    if (hasPath && parent) MakePath(*parent);
}

// The first match wins: type before property, questVendor before questHero before gauntlet, and
// the timer last. A gauntlet with a timer is thus styled as a gauntlet. Main areas and those that
// match nothing have a path; the rest stand alone.
bool AreaMarker::StyleByKind() {
    if (Area->Type == ServerArea::AreaType::Main) {
        Sprite->Color = IconColorMainArea;
        ShowBorder(BorderMainArea);
        Show(TitleBannerStandard);
        return true;
    }
    if (Area->Type == ServerArea::AreaType::Clan) {
        StyleAsClanArea();
    } else if (Area->HasProperty("questVendor")) {
        ShowBorder(BorderSpecialArea);
        Show(BackMetalSprite);
    } else if (Area->HasProperty("questHero")) {
        ShowBorder(BorderSpecialArea, BorderColorSpecialAreaOrange);
        Show(BackMetalSprite3);
        Sprite->Color = IconColorSpecialAreaOrange;
    } else if (Area->HasProperty("gauntlet")) {
        StyleAsGauntlet();
    } else if (AreaTimer) {
        ShowBorder(BorderSpecialArea);
        Show(BackMetalSprite2);
        Show(TitleBannerStandard, engine::Color{});
    } else {
        Show(DecoSprite, false);
        return true;
    }
    return false;
}

void AreaMarker::StyleAsClanArea() {
    Sprite->Color = IconColorClanArea;
    ShowBorder(BorderClanArea);
    Show(ClanSprite);
    Show(GlowSprite, false);
    Show(TitleBannerClan);
    if (auto* curve = Text->Host().Get<CurvedText>()) curve->SetOn(true);
    TimingBanner->Color = IconColorClanArea;
    // Done once the clan's Life has reached LifeTotal. Without a clan record the sign stays
    // hidden, as Init left it.
    if (const auto own = ClanAreaOf(*Area)) Show(DoneMarker, own->Life >= own->LifeTotal);
}

void AreaMarker::StyleAsGauntlet() {
    Sprite->Color = IconColorGauntletArea;
    ShowBorder(BorderGauntletArea, BorderColorGauntletArea);
    Show(GauntletSprite);
    Show(TitleBannerStandard, BannerColorGauntletArea);
    Text->SetColor(TextColorGauntletArea);
    TimingBanner->Color = TimerColorGauntletArea;
}

void AreaMarker::ShowBorder(const Asset& border, engine::Color color) {
    DecoSprite->Sprite = border;
    Show(DecoSprite, color);
}

void AreaMarker::ShowSigns() {
    Show(SkullMarker, Area->HasProperty("extrahard"));
    PillagedMarker->SetActive(Runs(Area->PillageTimer));

    // The check for empty StarSprites also protects the clamp, whose upper bound would be -1. With
    // four sprites, a count of 7 takes the last one, index 3.
    const bool hasStars = Area->HasCompleted && !Area->ChallengeModes.empty() && !StarSprites.empty();
    if (hasStars)
        StarSprite->Sprite = StarSprites[static_cast<size_t>(
            std::clamp(Area->ChallengeCompletedCount, 0, static_cast<int32_t>(StarSprites.size()) - 1))];
    Show(StarSprite, hasStars);

    const ServerQuests* quests = GameManager::Quests();
    const auto own = ClanAreaOf(*Area);
    Show(QuestMarker, false);
    // A quest goes before a clan mark, as both use the same sprite.
    if (quests && quests->MarkAreas.contains(Area->AreaID))
        Show(QuestMarker, MarkerColorQuest);
    else if (own && own->IsActive())
        Show(QuestMarker, MarkerColorClan);
}

void AreaMarker::RefreshTimer() {
    AreaTimer = TimerOf(*Area);
    const bool runs = Runs(AreaTimer);
    // A deadline that has run out keeps the banner, reading "Closed", except on clan areas, where
    // the banner goes. Without a timer it is hidden.
    Show(TimingBanner, runs || (AreaTimer && Area->Type != ServerArea::AreaType::Clan));
    TimingText->SetText(
        runs ? Util::SecondsToString(AreaTimer->Remaining(), 10, ":", Util::TimeStringUnit::None) : "Closed");
    RefreshRank();
}

void AreaMarker::RefreshRank() {
    const auto& event = Area->RankingEvent;
    const bool hasRank = event && event->RankShow >= 1 && event->ScoreTotal >= 1;
    if (hasRank) RankText->SetText("#" + Util::ToGUI(event->RankShow));
    RankText->Host().SetActive(hasRank);
}

// ---- the path ---------------------------------------------------------------------------------------------

void AreaMarker::MakePath(const ServerArea& parent) {
    const glm::vec3 way = parent.Position - Area->Position;
    PathLength = glm::length(way);
    // Turns the container's forward axis towards the parent, so a dot's distance along the path is
    // its local z. RevealPoint and ShowWithin rely on the same axis.
    PathContainer->Transform().LookAt(Host().Transform().Position() + way);
    const int count = static_cast<int>(std::ceil(PathLength / PathDotInterval));
    // The fixed seed and the AreaID settle where the wave begins and how wide it is, so an area's
    // path has the same bends each time it is built.
    const XXHash hash(PathSeed);
    const auto begin = static_cast<float>(hash.RangeInt(0, 800, Area->AreaID));
    const float width = hash.Range(1.0F, 4.0F, Area->AreaID + 1);
    // Leaves both ends free when there is room. A length of 3 gives ceil(3 / 0.62) = 5, so i runs
    // from 1 to 3 and the dots lie at 0.75, 1.5 and 2.25. A count of 2 gives one dot at this
    // marker. A count of 1 gives none, so the division by count - 1 never meets zero.
    for (int i = count > 2 ? 1 : 0; i < count - 1; ++i) {
        const auto number = static_cast<float>(i);
        // The sine less a half, times 0.4, lies between -0.6 and 0.2, so the path sways more to
        // one side.
        const float left = (std::sin((begin + number) / width) - 0.5F) * PathSway;
        engine::Object& dot = engine::Copy(*DotTemplate, PathContainer.Get());
        dot.Transform().SetLocalPosition({-left, 0, PathLength * number / static_cast<float>(count - 1)});
        _dots.emplace_back(dot);
    }
    std::reverse(_dots.begin(), _dots.end());  // the path grows towards the new area
    ShowDots();
}

void AreaMarker::ShowDots() {
    // Rounds down: of 3 dots, a PathReveal of 0.5 shows 1, and the last dot appears only at 1.
    const int shown = static_cast<int>(std::floor(PathReveal * static_cast<float>(_dots.size())));
    if (std::exchange(_dotsShown, shown) == shown) return;
    for (size_t i = 0; i < _dots.size(); ++i) _dots[i]->SetActive(static_cast<int>(i) < shown);
}

// ---- in sight ---------------------------------------------------------------------------------------------

glm::vec3 AreaMarker::RevealPoint() const {
    // Three tenths of the way to the parent: 3 units along a path of 10, or the marker's own place
    // without a path.
    return Host().Transform().Position() + PathContainer->Transform().Forward() * PathLength * LookAlongPath;
}

void AreaMarker::ShowWithin(const engine::DrawList& sight) {
    if (_waits || _revealed) return;
    const glm::vec3 place = Host().Transform().Position();
    // The middle of the path; a sphere around it with half the length as radius covers the path
    // from end to end.
    const glm::vec3 half = PathContainer->Transform().Forward() * PathLength / 2.F;
    Host().SetActive(sight.MaySee(place, Reach) ||
                     (!_dots.empty() && sight.MaySee(place + half, PathLength / 2)));
}

// ---- its reveal -------------------------------------------------------------------------------------------

void AreaMarker::RevealPrepare() {
    _waits = true;
    Host().SetActive(false);
}

void AreaMarker::Reveal(Callback revealed) {
    _waits = false;
    // The stored callback also tells ShowWithin that the reveal is running, so an empty one would
    // let the sight check switch the marker meanwhile.
    _revealed = std::move(revealed);
    RevealAnimator->SetOn(true);
    Host().SetActive(true);
    RevealAnimator->SetBool("ShowPath", Area->Type != ServerArea::AreaType::Clan);
    RevealAnimator->Step();  // else the whole marker would show for one frame
}

void AreaMarker::RevealDone() {
    RevealAnimator->SetOn(false);
    // Emptied before the call, so that the callback finds the reveal over and can start another
    // without having its new callback wiped.
    if (const Callback revealed = std::exchange(_revealed, nullptr)) revealed(*this);
}

void AreaMarker::PlayDotRevealSound() { AudioUtil::PlayClip2D(SoundDotReveal, 0.5F); }
void AreaMarker::PlayRevealSound() { AudioUtil::PlayClip2D(SoundMarkerReveal, 1); }
