#pragma once
#include "battle/rules/Tile.h"

#include <string>
#include <vector>

// An action that a side wants to take.
struct Order {
    enum class Kind { Move, Melee, Shot, Card, EndTurn } Does = Kind::EndTurn;
    int Unit = 0;
    int Card = 0;     // the id of a card in the hand; below Battle::FirstID the number of a potion
    int Target = -1;  // the target's id; -1 for none
    Tile At{};        // where an attack or a card is aimed at, or where a walk ends
    std::string Steps{};
    std::vector<int> Discards{};  // cards to discard: for the card that is played, or at the end of the turn
};
