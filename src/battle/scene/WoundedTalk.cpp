#include "battle/scene/WoundedTalk.h"

#include "battle/board/BattleStory.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "engine/core/Clock.h"
#include "engine/data/Random.h"
#include "foundation/text/Util.h"
#include "state/hub/GameManager.h"
#include "state/rules/ServerRules.h"

#include <algorithm>

void WoundedTalk::Begin() {
    const ServerRules* rules = Quillvane::GameManager::Rules();
    if (!rules) return Stop();
    const int32_t range = rules->HealSpeak_IntervalRange;
    _pause = static_cast<float>(rules->HealSpeak_Interval + engine::Random::Int(-range, range));
}

void WoundedTalk::BeginAfterOrders() {
    if (_times == 0)
        _pause = 3;
    else
        Begin();
}

void WoundedTalk::Count(const LevelManager& board) {
    const ServerRules* rules = Quillvane::GameManager::Rules();
    if (!rules || !rules->HealSpeak_Enabled) return;
    if (_pause <= 0 || !board.ReadyForPlay() || board.PerformingActions()) return;
    _pause -= engine::Clock::Delta();
    if (_pause > 0) return;
    if (engine::Clock::Time() < _next) {
        _pause = 1;
        return;
    }
    _times += rules->HealSpeak_CounterIncrease;
    Speak(board);
    _next = engine::Clock::Time() + rules->HealSpeak_MinTime;
    Begin();
    _pause += static_cast<float>(_times);
    _times = std::min(_times, rules->HealSpeak_CounterMax);
}

void WoundedTalk::Speak(const LevelManager& board) {
    static const std::vector<std::string> lines{
        "Could really use a healing potion...", "Damn, this hurts... need healing...",
        "I'm bleeding... where's our potions?", "Need a healing potion... this wound is bad...",
        "...potion... need... healing potion..."};
    LevelManager::Heroes wounded = board.PlayerHeroes();
    std::erase_if(wounded,
                  [](const GameHero* hero) { return !hero->NeedsPotion() || !hero->PlayCardAllowed(); });
    if (wounded.empty()) return Forget();
    const GameHero& hero = *Util::GetRandomItem(wounded);
    const std::string line = Util::GetRandomItem(lines);
    BattleStory::Instance().ShowBubble({.Speaker = hero.SpeechPosition(),
                                        .Text = line,
                                        .Style = "D",
                                        .Seconds = BattleStory::SecondsToRead(line)});
}
