#include "battle/rules/CardRules.h"

#include <algorithm>

CardRules::CardRules(const Json&) {}

const CardRule& CardRules::Of(int number, bool isUpgraded) const {
    static const CardRule Nothing;
    const auto& rules = isUpgraded && _upgraded.contains(number) ? _upgraded : _rules;
    const auto rule = rules.find(number);
    return rule == rules.end() ? Nothing : rule->second;
}

int CardRules::NumberOf(const std::string& name) const {
    const auto rule =
        std::ranges::find_if(_rules, [&](const auto& entry) { return entry.second.Name == name; });
    return rule == _rules.end() ? 0 : rule->first;
}
