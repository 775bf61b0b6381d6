#pragma once

// The player's answer to the open question.
struct Answer {
    int Question = 0;     // the "bid" of the question
    int Choice = 0;       // the id of an option, card or helper, a place on a shelf, 1 for yes; 0 declines
    int Number = 1;       // how many of the goods he buys
    bool IsDone = false;  // the player leaves the shop
};
