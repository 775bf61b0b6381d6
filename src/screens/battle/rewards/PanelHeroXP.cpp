/*
 * Shows a model and an experience counter for each rewarded hero, and ends the page when the last
 * counter is done. ShouldShow reads the rewards that DoShow then relies on, so it has to run
 * first. DoShow starts the counters one after another, with the bonus texts running beside them.
 * Each counter reports to HeroXPFinished, which counts down _heroesRunning and then either
 * completes the page after a delay or leaves that to Click.
 */
#include "screens/battle/rewards/PanelHeroXP.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/animators/HeroAnimator.h"
#include "battle/figures/units/GameHero.h"
#include "engine/authored/Registry.h"
#include "engine/core/Part.h"
#include "engine/ui/Label.h"
#include "foundation/look/GameConfig.h"
#include "foundation/text/Util.h"
#include "gui/models/ModelDisplay.h"
#include "gui/models/ModelDisplayer.h"
#include "net/reporting/ErrorReporter.h"
#include "screens/battle/rewards/HeroCounter.h"
#include "screens/battle/rewards/RewardParts.h"
#include "state/battles/ServerGame.h"
#include "state/battles/ServerGameUser.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/RewardXP.h"
#include "state/cards/ServerHero.h"
#include "state/hub/GameManager.h"
#include "state/upward/GameView.h"

AUTHORED(PanelHeroXP, RewardScreen, ModelDisplayPoints, PopupTemplate, BadgeNoDeath, LabelClickToContinue,
         ModelScale, XPBadgeDelay, XPDelayInitial, XPDelayBetween, HideTimer, Click);

namespace {

// A single hero stands in the middle, two at the sides.
constexpr std::array<std::array<size_t, 3>, 3> Places{{{1}, {0, 2}, {0, 1, 2}}};

void Log(const ServerGame& game, const std::string& action) {
    ErrorReporter::SendLogAction("gSumHero", action, {{"gID", std::to_string(game.GameID)}});
}

// Null if there is no display, no model on it or no animator in the model. Callers test the
// result, so a hero without a model does not stop the page.
HeroAnimator* AnimatorOf(const ModelDisplay* display) {
    return display && display->Model ? display->Model->GetBelow<HeroAnimator>(engine::Parts::All) : nullptr;
}

}  // namespace

bool PanelHeroXP::ShouldShow() {
    // Emptied first, so that asking again does not add the heroes twice. Rewards beyond the number
    // of places in the layout are dropped.
    _xpRewards.clear();
    for (const engine::Json& reward : RewardJSON["xp"].Elements())
        if (_xpRewards.size() < ModelDisplayPoints.size())
            _xpRewards.push_back(std::make_shared<RewardXP>(reward));
    return !_xpRewards.empty();
}

void PanelHeroXP::DoShow() {
    Log(*Game, "show");
    _requireClickToContinue = false;
    const auto player = Game->CurrentUser();
    const bool won = player && player->Status == UserStatus::Win;
    if (const GameConfig* look = GameConfig::Instance.Get())
        RewardParts::PlayMusicOnce(won ? look->GameSummaryWinMusic : look->GameSummaryLoseMusic);
    // All places are hidden first, because the heroes of this battle may use fewer or other places
    // than those shown before.
    for (const auto& counter : ModelDisplayPoints) counter->Host().SetActive(false);
    Host().SetActive(true);

    std::vector<ModelDisplay*> models;
    // Must be set before any counter starts. HeroXPFinished counts it down, and an unsigned 0
    // would wrap around, so the page would never end.
    _heroesRunning = _xpRewards.size();
    for (size_t i = 0; i < _xpRewards.size(); ++i) {
        // The row is chosen by the number of heroes and the column by the hero: with two heroes,
        // the second one gets Places[1][1] = 2, the right place. There are rows for one to three
        // heroes.
        HeroCounter& counter = *ModelDisplayPoints[Places.at(_xpRewards.size() - 1).at(i)];
        counter.Host().SetActive(true);
        models.push_back(ShowModel(*_xpRewards[i], *counter.ModelAnchor));
        counter.Cheers = won;
        counter.Init(_xpRewards[i], models.back(), [this](HeroCounter& hero) { HeroXPFinished(hero); });
        // With the default delays the heroes start after 0.5, 0.75 and 1 second.
        counter.ShowXP(XPDelayInitial + static_cast<float>(i) * XPDelayBetween);
    }
    StartRoutine(ShowBonuses());
    if (won) return;
    // After a defeat one hero picked at random plays the losing animation. The pick may be null,
    // which AnimatorOf accepts.
    if (HeroAnimator* loser = AnimatorOf(Util::RandomItem(models))) loser->AnimLose({});
}

ModelDisplay* PanelHeroXP::ShowModel(const RewardXP& reward, engine::Object& place) const {
    if (!ModelDisplayer::Instance) return nullptr;
    const GameHero* unit = BattleBoard::Instance().GetHero(reward.GameHeroID);
    const ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    const auto record = campaign ? campaign->GetServerHero(reward.HeroID) : nullptr;
    // The unit on the board comes first, then the campaign's record of the hero, and "Default" if
    // neither is found. A unit with an empty model name counts as not found.
    const std::string model = unit && !unit->Model.empty() ? unit->Model : record ? record->Model : "Default";
    ModelDisplay& display = ModelDisplayer::Instance->AddHeroModel(model, place);
    display.Host().Transform().SetLocalScale(ModelScale);
    if (HeroAnimator* animator = AnimatorOf(&display)) animator->AnimIdleNonCombat(true);
    // The model starts dark and is then brightened, so it fades in instead of popping up.
    display.SetBrightness(0);
    display.TweenBrightness(1, 2);
    return &display;
}

void PanelHeroXP::Hide() {
    StopRoutines();
    // The counters hold a callback into this panel, so their pending calls are cancelled before
    // the page is hidden.
    for (const auto& counter : ModelDisplayPoints) counter->CancelCalls();
    BadgeNoDeath->SetActive(false);
    RewardScreen::Hide();
}

// ---- bonuses ----------------------------------------------------------------------------------------------

engine::Routine PanelHeroXP::ShowBonuses() {
    if (const engine::Json standing = RewardJSON["xpbNoDeath"]) {
        co_await engine::Seconds(XPBadgeDelay);
        BadgeNoDeath->SetActive(true);
        engine::Part<engine::Label>(*BadgeNoDeath)
            .SetText(fmt::format("All Standing\n<size=+10>+{}% XP</size>", standing["b"].Int()));
    }
    const engine::Json bonuses = RewardJSON["xpb"];
    if (bonuses.Size() == 0) co_return;
    // With the default delay and the badge shown, the first bonus pops up after 1 + 1 = 2 seconds,
    // without the badge after 1. The others follow every 2 seconds.
    co_await engine::Seconds(1);
    for (int i = 0; i < static_cast<int>(bonuses.Size()); ++i) {
        RewardParts::PopUp(
            PopupTemplate, Host(),
            fmt::format("<size=+100>+{}%</size>\n{}", bonuses[i]["b"].Int(), bonuses[i]["d"].View()), -260);
        co_await engine::Seconds(2);
    }
}

// ---- after the experience was counted ---------------------------------------------------------------------

void PanelHeroXP::HeroXPFinished(const HeroCounter& hero) {
    // Collected over all heroes: one new level is enough to require the tap, whichever hero
    // finishes first.
    _requireClickToContinue |= hero.IsLevelUp();
    GameView::Instance().ShowNextHelp({});
    // With three heroes the first two calls return here, at 2 and 1. Only the third goes on to end
    // the page.
    if (--_heroesRunning > 0) return;
    if (_requireClickToContinue) {
        LabelClickToContinue->SetActive(true);
    } else {
        Log(*Game, "complete");
        CallLater(HideTimer, &PanelHeroXP::Complete);
    }
}

// A tap counts only after a new level, once the experience of all heroes has been counted up. Without a new
// level the page ends by itself.
void PanelHeroXP::Click() {
    // The test of Completed keeps a second tap from completing the page twice.
    if (!_requireClickToContinue || _heroesRunning > 0 || Completed()) return;
    Log(*Game, "clickCont");
    Complete();
}
