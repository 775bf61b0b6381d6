#include "battle/rules/Step.h"

std::optional<Step> Step::Read(const Json&) { return {}; }

std::vector<Step> Step::ReadAll(const Json& authored) {
    std::vector<Step> steps;
    for (const Json& one : authored.AsItems())
        if (auto step = Read(one)) steps.push_back(std::move(*step));
    return steps;
}
