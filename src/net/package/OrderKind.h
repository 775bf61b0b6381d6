#pragma once
#include <limits>

// The kind of a request. Code that makes a request names its kind, and adds only what is special about it:
// its callbacks, and the screen that it is for. The table in OrderKind.cpp decides everything else: what
// becomes of it when its answer is late, lost, unreadable or a refusal, what the player is told, and what is
// loaded anew.
enum class OrderKind {
    Needed,    // the game can't go on without the answer
    Question,  // the player waits for the answer, and nothing changes by it
    Refresh,   // new quests or goods that a screen waits for: sent again even after a refusal
    Once,      // the game goes on without an answer, or asks again later
    SignIn,    // signs in with a login that finds the same account each time
    Setting,   // sets a value: ordered twice, the result is the same
    Step,      // the player may order it again himself, and loses nothing by it
    Payment,   // pays, claims, uses up, joins or leaves: never ordered twice
    Start,     // starts a battle: never ordered twice
    Move,      // a move in a battle: never ordered twice
    Farewell,  // leaves a battle that is over, once its summary has been read
    Words,     // a chat line or a private message: never sent twice
};

struct OrderRules {
    static constexpr int Always = std::numeric_limits<int>::max();

    // Except with `None`, an order carries a number by which the server finds its stored reply. The reply is
    // fetched before the order is sent again. If the server doesn't answer, the reply is asked for twice, or
    // with `WhileUnderWay` for as long as the order may still reach the server, payments for 40 seconds.
    enum class Reply { None, Twice, WhileUnderWay };
    // Seconds after which an order can't reach the server any more.
    static constexpr double SecondsUnderWay = 65;
    // The data that show whether a lost order was carried out. Until they are loaded, it counts neither as
    // done nor as failed. Its error callback only tidies up, and the player reads of no failure. Code that
    // starts a battle or sends a message looks for it itself: `CallbackUnknown`.
    enum class Anew { Nothing, Player, Battle, Search };

    OrderKind Kind{};
    // How often it is sent again by itself, with pauses that grow. Lost connections, unreadable replies and
    // refusals are counted separately.
    int AgainIfLost = 0, AgainIfNonsense = 0, AgainIfRefused = 0;
    Reply Stored = Reply::None;
    Anew Loads = Anew::Nothing;
    bool MayReload = false;  // several failures within seconds reload the whole game
    const char* Told = "";   // text for the player while the outcome is unknown

    static const OrderRules& Of(OrderKind kind);
};
