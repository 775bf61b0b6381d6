#include "battle/actions/log/LogLine.h"

#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "foundation/text/Util.h"
#include "state/cards/ServerCard.h"

void LogLine::Write(std::string text) {
    if (LevelManager::Instance) LevelManager::Instance->Log.LogAction(LogLine(std::move(text)));
}

std::string LogLine::HeroName(const GameHero* hero) {
    if (!hero) return "<#77FF77>?\?</color>";
    return (hero->IsAlly() ? "<#77FF77>" : "<#FF7777>") + Util::StripTags(Util::StripTags(hero->Name)) +
           "</color>";
}

std::string LogLine::Bright(const std::string& names) { return "<b><#ffffff>" + names + "</color></b>"; }

std::vector<std::string> LogLine::Names(const RecordList<ServerCard>& cards) {
    std::vector<std::string> names;
    for (const auto& card : cards) names.push_back(card->NameShort());
    return names;
}
