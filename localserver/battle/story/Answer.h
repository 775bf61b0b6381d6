#pragma once

// What the player has answered to the open question.
struct Answer {
    int Question = 0;     // its "bid"
    int Choice = 0;       // an option, a card, a place on a shelf, "yes"; 0 declines
    int Number = 1;       // so many of it
    bool IsDone = false;  // leaves the shop
};
