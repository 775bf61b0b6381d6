#pragma once
#include <limits>

// What a request is. The caller who makes one names its kind, and adds only what is special about it: its
// callbacks, and the screen that it is for. The table in OrderKind.cpp decides everything else: what becomes
// of it when its answer is late, lost, unreadable or a refusal, what the player is told, and what is loaded
// anew.
enum class OrderKind {
    Needed,    // the game can't go on without the answer
    Question,  // somebody waits for the answer, and nothing changes by it
    Refresh,   // new quests or goods, without which a screen waits: a refusal may pass
    Once,      // the caller goes on without an answer, or asks again in his own time
    SignIn,    // by a login that finds the same account each time
    Setting,   // stays as the player has set it: ordered twice, it is the same
    Step,      // the player may order it again himself, and loses nothing by it
    Payment,   // pays, claims, uses up, joins or leaves: never ordered twice
    Start,     // of a battle: never ordered twice
    Move,      // in a battle: never ordered twice
    Farewell,  // to a battle that is over, once its summary has been read
    Words,     // a line or a letter, said once
};

struct OrderRules {
    static constexpr int Always = std::numeric_limits<int>::max();

    // An order carries a number, by which the server finds its reply again. That is fetched before anything
    // is ordered anew; and when nobody answers at all, it is asked for so long:
    enum class Reply { None, Twice, WhileUnderWay };
    static constexpr double SecondsUnderWay = 65;  // that one may take to the server, with some tolerance
    // When nobody can tell whether it was done, the server's data do. Until they are there it counts neither
    // as done nor as failed. Then its error callback tidies up, and says nothing. Of battles that begin, and
    // of words, the caller who has sent them looks for them: `CallbackUnknown`.
    enum class Anew { Nothing, Player, Battle, Search };

    OrderKind Kind{};
    // How often it is sent again by itself, with pauses that grow. Each failure is counted for itself: a bad
    // line says nothing of a server that answers with nonsense. That one will do so again, and others wait
    // behind the order.
    int AgainIfLost = 0, AgainIfNonsense = 0, AgainIfRefused = 0;
    Reply Stored = Reply::None;
    Anew Loads = Anew::Nothing;
    bool MayReload = false;  // several failures in a row load the whole game anew
    const char* Told = "";   // when nobody can tell

    static const OrderRules& Of(OrderKind kind);
};
