#include "battle/board/BattleStory.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "engine/core/Clock.h"
#include "engine/data/Random.h"
#include "foundation/text/Util.h"
#include "state/hub/GameManager.h"
#include "state/rules/ServerRules.h"

// Wounded heroes ask for a potion while the player thinks.

float LevelManager::TalkPause() {
    const ServerRules* rules = Quillvane::GameManager::Rules();
    if (!rules) return -1;
    const int32_t range = rules->HealSpeak_IntervalRange;
    return static_cast<float>(rules->HealSpeak_Interval + engine::Random::Int(-range, range));
}

void LevelManager::CountToHeroTalk() {
    const ServerRules* rules = Quillvane::GameManager::Rules();
    if (!rules || !rules->HealSpeak_Enabled) return;
    if (_heroTalkTimer <= 0 || !_readyForPlay || _performingActions) return;
    _heroTalkTimer -= engine::Clock::Delta();
    if (_heroTalkTimer > 0) return;
    if (engine::Clock::Time() < _nextHeroTalk) {
        _heroTalkTimer = 1;
        return;
    }
    _heroTalkCounter += rules->HealSpeak_CounterIncrease;
    HeroTalk();
    _nextHeroTalk = engine::Clock::Time() + rules->HealSpeak_MinTime;
    _heroTalkTimer = TalkPause() + static_cast<float>(_heroTalkCounter);
    _heroTalkCounter = std::min(_heroTalkCounter, rules->HealSpeak_CounterMax);
}

void LevelManager::HeroTalk() {
    static const std::vector<std::string> lines{
        "Could really use a healing potion...", "Damn, this hurts... need healing...",
        "I'm bleeding... where's our potions?", "Need a healing potion... this wound is bad...",
        "...potion... need... healing potion..."};
    Heroes wounded = PlayerHeroes();
    std::erase_if(wounded,
                  [](const GameHero* hero) { return !hero->NeedsPotion() || !hero->PlayCardAllowed(); });
    if (wounded.empty()) {
        _heroTalkCounter = 0;
        return;
    }
    const GameHero& hero = *Util::GetRandomItem(wounded);
    const std::string line = Util::GetRandomItem(lines);
    BattleStory::Instance().ShowBubble({.Speaker = hero.SpeechPosition(),
                                        .Text = line,
                                        .Style = "D",
                                        .Seconds = BattleStory::SecondsToRead(line)});
}
