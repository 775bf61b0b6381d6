#pragma once
#include <string_view>

class Json;

// What the player has to answer or see before the battle goes on. An element's "t" has the code of its kind.
enum class QuestionKind {
    None,
    Dialogue,  // he chooses an answer
    Mark,      // he chooses a mark on the board
    Shop,      // he buys goods, or leaves
    Card,      // he takes one of several cards
    Helper,    // he may choose a member of his clan who lends him a hero
    Crate,     // he opens a crate
    Rising,    // he may bring his fallen heroes back for gems
    Ending     // he has seen the end and the rewards of the battle
};

QuestionKind KindOf(const Json& element);
const char* CodeOf(QuestionKind question);
