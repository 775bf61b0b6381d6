/*
 * Fixes for each kind of request how often it is sent again, whether its stored reply is asked
 * for, what is loaded after a lost answer and what the player reads meanwhile. The table is built
 * at compile time with one row for each kind, and OrderRules::Of uses the kind itself as the row
 * number.
 */
#include "net/package/OrderKind.h"

#include <array>
#include <cstddef>

namespace {

using enum OrderKind;
constexpr int Always = OrderRules::Always;
constexpr auto None = OrderRules::Reply::None, Twice = OrderRules::Reply::Twice,
               WhileUnderWay = OrderRules::Reply::WhileUnderWay;
constexpr auto Nothing = OrderRules::Anew::Nothing, Player = OrderRules::Anew::Player,
               Battle = OrderRules::Anew::Battle, Search = OrderRules::Anew::Search;
// Readable names for the values of MayReload in the table's last column of rules.
constexpr bool Reloads = true, Quiet = false;

// Rows that name no text keep the empty default of Told.
constexpr auto LookingForOrder = "No answer from the server. Checking your order...";
constexpr auto LookingAtBattle = "No answer from the server. Reloading the battle...";
constexpr auto LookingForWords = "No answer from the server. Checking your message...";

// clang-format off
constexpr std::array Table{
    //                   is sent again if its answer is   its stored reply  after a lost 3 errors in 10 s
    //                   lost    nonsense  a refusal      is asked for      answer loads reload the game
    OrderRules{Needed,   Always, Always,   3,             None,             Nothing,     Quiet},
    OrderRules{Question, 4,      4,        0,             None,             Nothing,     Quiet},
    OrderRules{Refresh,  4,      4,        4,             None,             Nothing,     Quiet},
    OrderRules{Once,     0,      0,        0,             None,             Nothing,     Quiet},
    OrderRules{SignIn,   3,      3,        3,             None,             Nothing,     Quiet},
    OrderRules{Setting,  Always, 3,        0,             Twice,            Nothing,     Reloads},
    OrderRules{Step,     0,      0,        0,             Twice,            Nothing,     Quiet},
    OrderRules{Payment,  0,      0,        0,             WhileUnderWay,    Player,      Reloads, LookingForOrder},
    OrderRules{Start,    0,      0,        0,             Twice,            Search,      Reloads},
    OrderRules{Move,     0,      0,        0,             WhileUnderWay,    Battle,      Reloads, LookingAtBattle},
    OrderRules{Farewell, 1,      1,        1,             WhileUnderWay,    Battle,      Reloads, LookingAtBattle},
    OrderRules{Words,    0,      0,        0,             WhileUnderWay,    Search,      Quiet,   LookingForWords},
};
// clang-format on

constexpr bool IsInOrder() {
    for (size_t row = 0; row < Table.size(); ++row)
        if (Table[row].Kind != OrderKind(row)) return false;
    // Words must stay the last kind, since the number of rows is checked against it: 11 + 1 = 12.
    // A kind added behind it would not be noticed here.
    return Table.size() == size_t(Words) + 1;
}
// A row that is missing or out of place stops the build, where it would otherwise give a request
// the rules of another kind.
static_assert(IsInOrder());

}  // namespace

const OrderRules& OrderRules::Of(OrderKind kind) { return Table[static_cast<size_t>(kind)]; }
