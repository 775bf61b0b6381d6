#pragma once
#include "battle/rules/Tile.h"

#include <string>
#include <vector>

// What a side wants to do next.
struct Order {
    enum class Kind { Move, Melee, Shot, Card, EndTurn } Does = Kind::EndTurn;
    int Unit = 0;
    int Card = 0;     // from the hand; below Battle::FirstID it is the number of a potion
    int Target = -1;  // a unit
    Tile At{};        // where a card is aimed at, or where a walk ends
    std::string Steps{};
    std::vector<int> Discards{};  // what a card asks for, or the end of a turn
};
