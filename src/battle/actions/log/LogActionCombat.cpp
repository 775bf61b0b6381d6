#include "battle/actions/log/LogActionCombat.h"

#include "battle/actions/log/LogLine.h"
#include "battle/board/BattleBoard.h"
#include "battle/figures/units/GameHero.h"
#include "state/cards/ServerCard.h"

#include <fmt/format.h>

namespace {

std::string NameOf(int32_t heroID) { return LogLine::HeroName(BattleBoard::Instance().GetHero(heroID)); }

// "Ann plays Fireball, discarding Rope, Torch"
std::string Opening(int32_t heroID, const CardPlayRecord& play) {
    std::string text = NameOf(heroID) + " plays " + LogLine::Bright(play.Card ? play.Card->NameShort() : "?");
    const char* before = ", discarding ";
    for (const std::string& name : LogLine::Names(play.Discards))
        text += std::exchange(before, ", ") + LogLine::Bright(name);
    return text;
}

std::string HitText(const AttackRecord::TargetAttack& hit, const GameHero* target) {
    const std::string name = target ? LogLine::HeroName(target) : "?";
    if (hit.Deflect) return name + ": <b>DEFLECTED!</b>";
    std::vector<std::string> elements;
    for (const ElementType element : hit.Elements) elements.push_back(fmt::format("{}", element));
    return fmt::format("{} for <b><#FF0000>{} {}{}{}damage!</color></b>", name, hit.FinalDamage,
                       hit.Critical ? "CRIT " : "", fmt::join(elements, ", "), elements.empty() ? "" : " ");
}

}  // namespace

void LogActionCombat::RecordPlayCard(const CardPlayRecord& play) {
    std::string text = Opening(play.HeroID, play);
    const GameHero* target = BattleBoard::Instance().GetHero(play.TargetHeroID);
    if (target && play.TargetHeroID >= 0 && play.TargetHeroID != play.HeroID)
        text += " on " + LogLine::HeroName(target);
    LogLine::Write(text + ".");
}

void LogActionCombat::RecordAttack(const AttackRecord& attack, const CardPlayRecord* play) {
    std::string text = NameOf(attack.HeroID) + " attacks";
    if (play) text = Opening(attack.HeroID, *play) + (play->Discards.empty() ? "" : ",") + " and hits";
    if (attack.TargetAttacks.empty()) text += " no one...";
    std::string kills;
    for (const auto& hit : attack.TargetAttacks) {
        const GameHero* target = BattleBoard::Instance().GetHero(hit->TargetID);
        text += (attack.TargetAttacks.size() > 1 ? "\n     " : " ") + HitText(*hit, target);
        if (target && target->Life() <= 0 && !hit->NoKill)
            kills += "\n" + LogLine::HeroName(target) + " was KILLED!";
    }
    LogLine::Write(text + kills);
}
