/*
 * Plays the sequence for one hero after a battle: the gained experience pops up, the level bar
 * counts it, and if the bar reports a new level, timed effects, lines of text and a card follow.
 * Init has to run before ShowXP, because the routines read the reward, model and callback that it
 * stores. The sequence ends in one of two ways: without a new level when the bar has finished
 * counting, otherwise when DoLevelUpStat has gone through its lines and card. Both lead to
 * Finished, which calls the callback once for each Init.
 */
#include "screens/battle/rewards/HeroCounter.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/animators/HeroAnimator.h"
#include "battle/figures/units/GameHero.h"
#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/ui/Label.h"
#include "foundation/look/GameConfig.h"
#include "foundation/sound/SoundConfig.h"
#include "foundation/text/Util.h"
#include "gui/counters/GUILevelBar.h"
#include "gui/models/ModelDisplay.h"
#include "screens/battle/rewards/RewardParts.h"
#include "screens/shared/InjuryPanel.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/Injuries.h"
#include "state/cards/RewardXP.h"
#include "state/cards/ServerCard.h"
#include "state/cards/ServerHero.h"
#include "state/hub/GameManager.h"
#include "state/rules/ServerRules.h"
#include "state/upward/GameView.h"

#include <fmt/format.h>

AUTHORED(HeroCounter, GUIElement, Name, LevelBar, RenownBar, InjuryPanel, Wounds, ModelAnchor, CardAnchor,
         LevelUpStatPanel, StatPopupTemplate, XPEffect, LevelUpEffect, CardSound, LevelUpDelayText,
         LevelUpDelayEffect, LevelUpDelayAnimation, LevelUpDelayStat, LevelUpDelayStat2, LevelUpDelayCard);

namespace {

constexpr float EffectHeight = 0.7F;
// Where the gained experience pops up: above "Level Up!" if the hero reaches a level, else at his knees,
// where it leaves his face visible.
constexpr float AboveLevelUp = 430, AtKnees = 230;

}  // namespace

void HeroCounter::Init(std::shared_ptr<RewardXP> reward, ModelDisplay* model, Callback finished) {
    // The same counter can be given another hero, and delayed calls left from the one before would
    // act on him.
    CancelCalls();
    _rewardXP = std::move(reward);
    _modelDisplay = model;
    _callback = std::move(finished);
    _isLevelUp = false;
    RewardParts::Empty(*LevelUpStatPanel);
    RewardParts::Empty(*CardAnchor);

    const ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    // Both the campaign and its record of the hero may be missing. Then there is no copy, the
    // renown bar is hidden and no skills or numbers are listed at a new level.
    const auto record = campaign ? campaign->GetServerHero(_rewardXP->HeroID) : nullptr;
    _serverHeroCopy = record ? record->Copy() : nullptr;
    const GameHero* unit = BattleBoard::Instance().GetHero(_rewardXP->GameHeroID);
    // The unit on the board gives the name first, then the campaign's record; with neither, the
    // name is empty.
    Name->SetText(Util::ToRichText(unit ? unit->Name : record ? record->Name : "", "15"));
    // Hidden before SetHero, so that a hero without a record doesn't show the injuries of the one
    // before.
    InjuryPanel->Host().SetActive(false);
    if (record) {
        InjuryPanel->SetHero(_serverHeroCopy);
        Wounds->SetText(fmt::format("Wounded: {} of {}", record->Injuries, InjuriesToRest));
    }
    RenownBar->Host().SetActive(record != nullptr);
    if (record) RenownBar->StopAndSetXP(record->RenownXP);
    LevelBar->StopAndSetXP(_rewardXP->XPOld);
}

void HeroCounter::ShowXP(float delay) { StartRoutine(CountXP(delay)); }

// With XPOld 100, XP 40 and BonusXP 10, "40 XP" pops up while the bar counts from 100 to 150 in
// one go, and "+10" follows 0.4 seconds later, 100 lower. The bonus is thus part of the count from
// the start, and only its text comes late.
engine::Routine HeroCounter::CountXP(float delay) {
    co_await engine::Seconds(delay);
    // Taken from the levels in the reward, since _isLevelUp is still false here: the bar sets it
    // off later, while it counts.
    const float height = _rewardXP->Level > _rewardXP->LevelOld ? AboveLevelUp : AtKnees;
    PopUpXP(Util::ToGUI(_rewardXP->XP) + " XP", height);
    ShowEffect(XPEffect);
    if (_modelDisplay) RewardParts::PlayAtCamera(&SoundConfig::XPSound);
    LevelBar->Count(
        _rewardXP->XPOld, _rewardXP->XPOld + _rewardXP->XP + _rewardXP->BonusXP, [this] { FinishedCount(); },
        [this](int) { LevelUp(); });
    if (_rewardXP->BonusXP < 1) co_return;
    co_await engine::Seconds(0.4);
    PopUpXP("+" + Util::ToGUI(_rewardXP->BonusXP), height - 100);
}

// Keeps the newest pop-up in _experience, as DoLevelUpStat waits until that one is gone. A bonus
// replaces the first text there, so the wait then lasts until the bonus has faded.
void HeroCounter::PopUpXP(const std::string& text, float height) {
    if (GameConfig::Instance)
        _experience = RewardParts::PopUp(GameConfig::Instance->PopupXP, Host(), text, height);
}

void HeroCounter::FinishedCount() {
    // After a new level the bar is done long before the celebration, so the end is left to
    // DoLevelUpStat.
    if (!_isLevelUp) Finished();
}

void HeroCounter::Finished() {
    // The member is emptied before the call. The callback may therefore call Init on this counter
    // again, and the callback set there is kept.
    if (const Callback callback = std::exchange(_callback, nullptr)) callback(*this);
}

void HeroCounter::ShowEffect(const Part& effect) const {
    if (!effect || !_modelDisplay) return;
    const engine::Transform& place = _modelDisplay->Host().Transform();
    // The height grows with the model: at a vertical scale of 2 the effect appears 1.4 above the
    // model's position.
    engine::CopyAt(*effect, place.Position() + glm::vec3(0, EffectHeight * place.LocalScale().y, 0));
}

// ---- a new level ------------------------------------------------------------------------------------------

// Two new levels at once are celebrated once.
void HeroCounter::LevelUp() {
    // The first call finds false and goes on; a further level during the same count finds true and
    // returns. The flag also tells FinishedCount not to end the sequence.
    if (std::exchange(_isLevelUp, true)) return;
    engine::LogInfo("LEVEL UP: " + Name->Text());
    CallLater(LevelUpDelayText, &HeroCounter::DoLevelUpText);
    CallLater(LevelUpDelayEffect, &HeroCounter::DoLevelUpEffect);
    CallLater(LevelUpDelayAnimation, &HeroCounter::DoLevelUpAnimation);
    StartRoutine(DoLevelUpStat());
}

void HeroCounter::DoLevelUpText() {
    if (GameConfig::Instance)
        RewardParts::PopUp(GameConfig::Instance->PopupLevelUp, Host(), "Level\nUp!", 160);
}

void HeroCounter::DoLevelUpEffect() {
    if (!_modelDisplay) return;
    ShowEffect(LevelUpEffect);
    RewardParts::PlayAtCamera(&SoundConfig::LevelUpSound);
}

void HeroCounter::DoLevelUpAnimation() {
    if (!Cheers || !_modelDisplay || !_modelDisplay->Model) return;
    if (auto* animator = _modelDisplay->Model->GetBelow<HeroAnimator>(engine::Parts::All))
        animator->AnimWin({});
}

std::vector<std::string> HeroCounter::WhatHeHasLearned() const {
    std::vector<std::string> lines;
    const ServerRules* rules = Quillvane::GameManager::Rules();
    if (!_serverHeroCopy || !rules) return lines;
    const auto& skills = _serverHeroCopy->LevelSkills;
    // Entry i of the hero's skills belongs to entry i of the rules' levels, and the shorter list
    // sets the end. From level 4 to level 6, skills for levels 5 and 6 are listed, but not one for
    // level 4, which he had before.
    for (size_t i = 0; i < std::min(skills.size(), rules->HeroSkillLevels.size()); ++i)
        if (const int32_t level = rules->HeroSkillLevels[i];
            skills[i] && level > _rewardXP->LevelOld && level <= _rewardXP->Level)
            lines.push_back("Skill: " + skills[i]->Name);
    const auto numbers = _serverHeroCopy->GetLastLevelUpStats();
    lines.insert(lines.end(), numbers.begin(), numbers.end());
    return lines;
}

// With the default delays, two lines and a card take at least 5.1 seconds: 1.5 before the lines,
// 0.7 after each, then 0.5, 0.2 and 1.5 around the card. Without lines the first wait is skipped,
// and without a card a pause of 0.5 seconds ends the routine.
engine::Routine HeroCounter::DoLevelUpStat() {
    const std::vector<std::string> lines = WhatHeHasLearned();
    if (!lines.empty()) {
        co_await engine::Seconds(LevelUpDelayStat);
        co_await engine::Until([this] { return !_experience; });  // the lines take its place
    }
    for (const std::string& line : lines) {
        RewardParts::PopUp(StatPopupTemplate, *LevelUpStatPanel, line, 0);
        co_await engine::Seconds(LevelUpDelayStat2);
    }
    if (!_rewardXP->levelUpCards.empty()) {
        co_await engine::Seconds(LevelUpDelayCard);
        ShowLevelUpCard();
        co_await engine::Seconds(0.2);
        TurnLevelUpCard();
        co_await engine::Seconds(1.5);
    } else {
        co_await engine::Seconds(0.5);
    }
    Finished();
}

void HeroCounter::ShowLevelUpCard() {
    RewardParts::Tilt(*CardAnchor, 10);
    // Shows the first card of the list, however many there are. The caller has checked that the
    // list isn't empty.
    GUICard& card = RewardParts::PutCard(*CardAnchor, _rewardXP->levelUpCards.front());
    RewardParts::ShowFaceDown(card);
    RewardParts::ShowNumber(card);
}

void HeroCounter::TurnLevelUpCard() {
    // Looked up again instead of being kept over the pause, because Init may have emptied the
    // anchor in the meantime.
    const auto* card = CardAnchor->GetBelow<GUICard>();
    if (!card) return;
    if (card->CardAnimator) card->CardAnimator->ShowFaceUp(true);
    RewardParts::PlayAtCamera(CardSound);
    if (card->Card->MainType == CardMainType::Innate)
        GameView::Instance().RegisterHelpTrigger(HelpTrigger::Skill);
}
