/*
 * Reads a reward from its JSON and converts between kinds and their codes. Reading searches
 * through CodeOf, so one `switch` serves both directions.
 */
#include "battle/Reward.h"

#include <string>
#include <string_view>

const char* CodeOf(Reward::Kind kind) {
    using enum Reward::Kind;
    switch (kind) {
        case Card:
            return "card";
        case Hero:
            return "hero";
        case Gold:
            return "gold";
        case Gems:
            return "gems";
        case WarTokens:
            return "goldw";
        case Pack:
            return "pack";
        case Crate:
            return "crate";
        case None:
            break;
    }
    return "";
}

namespace {

Reward::Kind ReadKind(const std::string& code) {
    // Starts at 1 to skip None. The kinds must stay consecutive, since the first number without a
    // code ends the search.
    for (int number = 1;; ++number) {
        const auto kind = Reward::Kind(number);
        if (std::string_view(CodeOf(kind)).empty()) return Reward::Kind::None;  // after the last one
        if (code == CodeOf(kind)) return kind;
    }
}

}  // namespace

Reward::Reward(const Json& authored) : Is(ReadKind(authored["t"].Text())), ID(int(authored["id"].Int())) {
    // IsMoney() reads `Is`, which the initializer list has set by now. Money has its amount in
    // "v"; the rest count copies in "n", one if it is absent.
    Number = IsMoney() ? authored["v"].Int() : authored["n"].Int(1);
}

bool Reward::IsMoney() const {
    switch (Is) {
        case Kind::Gold:
        case Kind::Gems:
        case Kind::WarTokens:
            return true;
        case Kind::Card:
        case Kind::Hero:
        case Kind::Pack:
        case Kind::Crate:
        case Kind::None:
            break;
    }
    return false;
}
