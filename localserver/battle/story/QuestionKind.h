#pragma once
#include <string_view>

class Json;

// What the player is asked, or has to see before the battle goes on. Elements name it by a code, their "t".
enum class QuestionKind {
    None,
    Dialogue,  // which answer he gives
    Mark,      // which mark on the board he goes to
    Shop,      // what he buys
    Card,      // which of some cards he takes
    Helper,    // who of his clan lends him a hero
    Crate,     // whether he has seen what lies in a crate
    Rising,    // whether his company stands up again for gems
    Ending     // whether he has seen how the battle has ended
};

QuestionKind KindOf(const Json& element);
const char* CodeOf(QuestionKind question);
