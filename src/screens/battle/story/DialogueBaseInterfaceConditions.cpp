/*
 * Checks the conditions of an answer against the campaign's gold, gems and cards. FaultOf splits a
 * condition at its colons and names what fails; ReEvaluateOption logs each result and stops at the
 * first fault.
 */
#include "engine/core/Log.h"
#include "engine/core/Numbers.h"
#include "foundation/text/Util.h"
#include "screens/battle/story/DialogueBaseInterface.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"

#include <fmt/format.h>

#include <optional>

namespace {

// An unknown operator gives false, so its condition counts as not met.
bool Compare(int32_t a, std::string_view how, int32_t b) {
    if (how == "==" || how == "=") return a == b;
    if (how == "!=") return a != b;
    if (how == ">") return a > b;
    if (how == ">=") return a >= b;
    if (how == "<") return a < b;
    return how == "<=" && a <= b;
}

// Why a condition fails; empty if it is met.
std::string_view FaultOf(std::string_view condition) {
    const auto parts = Util::Split(condition, ':');
    if (parts.size() != 3) return "FAIL wrong format";
    const std::string_view type = parts[0];
    const bool isCard = type.starts_with("CRD");
    if (!isCard && type != "GLD" && type != "GMS") return "FAIL type";
    // For "CRD1203:=:0" the card is 1203 and the value 0. For gold and gems the card is a filled
    // optional holding 0, so the check below depends on the value alone.
    const auto card = isCard ? engine::ParseNumber<int32_t>(type.substr(3)) : 0,
               value = engine::ParseNumber<int32_t>(parts[2]);
    if (!card || !value) return "FAIL exception";
    const ServerCampaign* player = Quillvane::GameManager::Campaign();
    // Without a campaign the player has 0 of everything: "GMS:<:5" is met, "GLD:>=:40" is not.
    const int32_t has = !player  ? 0
                        : isCard ? player->GetCardCount(*card)
                                 : player->GetCurrency(type == "GLD" ? MoneyType::Gold : MoneyType::Gem);
    return Compare(has, parts[1], *value) ? "" : "FAIL condition not met";
}

}  // namespace

bool DialogueBaseInterface::ReEvaluateOption(const engine::Json& conditions) {
    for (const engine::Json& condition : conditions.Elements()) {
        const std::string_view fault = FaultOf(condition.View());
        engine::LogInfo(
            fmt::format("EVAL {} {}", condition.View(), fault.empty() ? std::string_view("SUCCES") : fault));
        if (!fault.empty()) return false;
    }
    return true;
}
