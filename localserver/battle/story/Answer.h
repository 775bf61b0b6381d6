#pragma once

// The player's answer to the open question.
struct Answer {
    int Question = 0;  // the "bid" of the question
    // The id of an option, card or helper; 1 for yes; 0 declines. In a shop: the place on its shelf, from 0.
    int Choice = 0;
    int Number = 1;       // how many of the goods he buys
    bool IsDone = false;  // the player leaves the shop
};
