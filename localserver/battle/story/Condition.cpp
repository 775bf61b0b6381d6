/*
 * Splits a condition at its first two colons into what is counted, a relation and a number, then
 * compares the traveller's copies of a card or his money with that number.
 */
#include "battle/story/Condition.h"

#include "base/Json.h"
#include "battle/story/Traveller.h"

#include <limits>
#include <sstream>

bool Meets(const std::string& condition, const Traveller& traveller) {
    constexpr std::int64_t No = std::numeric_limits<std::int64_t>::min();
    std::istringstream parts(condition);
    std::string what, relation, number;
    std::getline(parts, what, ':');
    std::getline(parts, relation, ':');
    std::getline(parts, number);
    const std::int64_t asked = Json(number).Int(No);
    const std::int64_t card = what.starts_with("CRD") ? Json(what.substr(3)).Int(No) : No;
    // No is the fallback of both reads above. A condition without a usable number is false
    // whatever its relation, so even "!=" does not hold for it.
    if (asked == No || (what != "GLD" && what != "GMS" && card == No)) return false;

    const std::int64_t own =
        card != No ? traveller.CountOf(int(card)) : traveller.Money(what == "GLD" ? "gold" : "gems");
    if (relation == "==" || relation == "=") return own == asked;
    if (relation == "!=") return own != asked;
    if (relation == ">") return own > asked;
    if (relation == ">=") return own >= asked;
    if (relation == "<") return own < asked;
    return relation == "<=" && own <= asked;
}
