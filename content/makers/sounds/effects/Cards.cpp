/*
 * Lists the sounds of cards as recipes: a name, a loudness group and a function that layers short
 * noises and notes. Nothing is computed while the list is built; MakeEffect calls the function
 * later with a Chance of its own. In the recipes, Mix lays a sound over the first one from a given
 * second on and with a given strength. A few helpers hold what several cards share, such as a card
 * being laid down or turned over.
 */
#include "sounds/effects/Effect.h"
#include "sounds/effects/Matter.h"

namespace sound {

namespace {

// The paper comes first, and thud and puff land together 0.05 seconds later. The force changes
// these two but not the paper.
Samples Lay(double force, Chance& c) {
    Samples s = Paper(0.07, 0.5, c);
    Mix(s, Thud(190, 0.08, force, c), 0.05, 0.7);
    Mix(s, Puff(2600, 0.7, 0.02, force, c), 0.05);
    return s;
}

Samples Flip(Chance& c) {
    Samples s = Whoosh(0.16, 900, 3200, 2000, 0.7, c);
    // The paper starts while the whoosh of 0.16 seconds still runs, and the puff at 0.15 marks its
    // end.
    Mix(s, Paper(0.06, 0.8, c), 0.1);
    Mix(s, Puff(1900, 0.8, 0.02, 0.8, c), 0.15);
    return s;
}

// A card takes effect: a whoosh, then chimes.
Samples Cast(int pitch, Chance& c) {
    Samples s = Whoosh(0.4, 350, 2600, 900, 0.55, c);
    // The notes keep their distance from the given pitch: 67 gives 67, 74 and 76.
    Mix(s, Chimes({pitch, pitch + 7, pitch + 9}, 0.045, 0.8, 0.5), 0.18, 0.8);
    Mix(s, Thud(110, 0.25, 0.5, c), 0.2, 0.8);
    // The room comes last, so that it takes in the whoosh, the chimes and the thud together.
    return InRoom(s, 0.6, 0.3);
}

Samples Shards(int count, Chance& c) {
    Samples s;
    for (int i = 0; i < count; ++i) {
        // The product of two draws leans towards 0, so the shards crowd at the start and thin out
        // up to 0.35 seconds. Two middling draws of 0.5 give 0.0875, not 0.175.
        const double at = 0.35 * c.Between(0, 1) * c.Between(0, 1);
        Mix(s, Metal(c.Between(2200, 5200), 0.16, 0.3, c), at, c.Between(0.2, 0.8));
    }
    return s;
}

}  // namespace

std::vector<Effect> CardEffects() {
    using namespace level;
    // The group decides how loud the finished sound is, so the strengths in a recipe only balance
    // its layers against each other.
    std::vector<Effect> all{
        {"card_click", Card,
         [](Chance& c) {
             Samples s = Paper(0.04, 0.6, c);
             Mix(s, Puff(2200, 0.8, 0.015, 1, c));
             return s;
         }},
        {"card_select", Card,
         [](Chance& c) {
             Samples s = Paper(0.06, 0.7, c);
             Mix(s, Plucks({74}, 0, 0.5, c), 0.02, 0.5);
             return s;
         }},
        {"card_cast_short", Card,
         [](Chance& c) {
             Samples s = Whoosh(0.22, 500, 2400, 1500, 0.6, c);
             Mix(s, Chimes({79}, 0, 0.4, 0.4), 0.1, 0.6);
             return s;
         }},
        {"card_reveal", Card,
         [](Chance& c) {
             // Starts with the same Flip as card_reveal_locked. What follows tells them apart:
             // chimes here, two knocks of metal there.
             Samples s = Flip(c);
             Mix(s, Chimes({74, 81}, 0.05, 0.6, 0.5), 0.15, 0.5);
             return s;
         }},
        {"card_reveal_locked", Card,
         [](Chance& c) {
             Samples s = Flip(c);
             Mix(s, Metal(620, 0.25, 0.5, c), 0.16, 0.8);
             Mix(s, Metal(830, 0.2, 0.5, c), 0.23, 0.6);
             return s;
         }},
        {"card_to_hand", Card,
         [](Chance& c) {
             Samples s = Whoosh(0.2, 1800, 1100, 500, 0.35, c);
             // Lay has its own thud after 0.05 seconds, so the card lands at 0.16, shortly before
             // the whoosh of 0.2 ends.
             Mix(s, Lay(0.3, c), 0.11, 0.6);
             return s;
         }},
        {"card_place", Card, [](Chance& c) { return Lay(0.9, c); }},
        {"card_shatter", Card,
         [](Chance& c) {
             Samples s = Crackle(0.2, 24, 900, 4200, c);
             // Half as many shards as in card_shatter_end, and without its room.
             Mix(s, Shards(8, c), 0.02, 0.7);
             return s;
         }},
        {"card_shatter_end", Card, [](Chance& c) { return InRoom(Shards(16, c), 0.6, 0.3); }},
        {"card_deal", Card, [](Chance& c) { return Lay(0.5, c); }},
        {"card_deal_many", Card,
         [](Chance& c) {
             Samples s;
             // Nine cards, each a little later and quieter than the one before: the last starts at
             // 0.496 seconds with a strength of 0.42.
             for (int i = 0; i < 9; ++i) Mix(s, Lay(0.4, c), i * 0.062, 0.9 - i * 0.06);
             return s;
         }},
        {"page_scratch", Card,
         [](Chance& c) {
             // A pen crosses out a line, back and forth.
             Samples s = Whoosh(0.22, 2300, 3600, 2900, 0.6, c);
             Mix(s, Paper(0.2, 0.9, c), 0.01);
             // The stroke back starts at 0.2, just before the first one ends at 0.22. It lasts
             // 0.16 seconds, and the wood sounds as it ends.
             Mix(s, Whoosh(0.16, 3400, 2500, 2000, 0.3, c), 0.2, 0.9);
             Mix(s, Paper(0.16, 1, c), 0.2);
             Mix(s, Wood(420, 0.05, 0.3, c), 0.36, 0.4);
             return s;
         }},
        {"deck_ready", Card,
         [](Chance& c) {
             Samples s = Lay(1, c);
             Mix(s, Plucks({62, 69, 74}, 0.05, 0.7, c), 0.05, 0.7);
             return s;
         }},
        {"card_add", Card,
         [](Chance& c) {
             Samples s = Lay(0.6, c);
             // A higher note than the 62 of card_remove, so that adding and removing can be told
             // apart by ear.
             Mix(s, Plucks({69}, 0, 0.5, c), 0.05, 0.5);
             return s;
         }},
        {"card_remove", Card,
         [](Chance& c) {
             Samples s = Paper(0.1, 0.8, c);
             Mix(s, Plucks({62}, 0, 0.5, c), 0.03, 0.5);
             return s;
         }},
        {"card_flare", Reward,
         [](Chance& c) {
             Samples s = Whoosh(0.9, 250, 3000, 1200, 0.75, c);
             // Five notes 0.09 seconds apart, from 0.5 to 0.86. The thud at 0.66 falls among them.
             Mix(s, Chimes({67, 74, 76, 79, 86}, 0.09, 1.2, 0.6), 0.5);
             Mix(s, Thud(80, 0.5, 0.6, c), 0.66);
             return InRoom(s, 1.0, 0.35);
         }},
        {"card_flare_small", Card,
         [](Chance&) {
             // Chimes draw nothing at random. The parameter stays, without a name, because Make
             // asks for this signature.
             return Chimes({79, 86}, 0.06, 0.8, 0.5);
         }},
        {"card_active", Card,
         [](Chance& c) {
             Samples s = Plucks({62, 69}, 0.07, 0.7, c);
             Mix(s, Chimes({81}, 0, 0.9, 0.5), 0.14, 0.7);
             return s;
         }},
        {"kill_trigger", Card,
         [](Chance& c) {
             Samples s = Thud(70, 0.4, 0.8, c);
             Mix(s, Metal(420, 0.6, 0.5, c), 0.03, 0.6);
             return InRoom(s, 0.7, 0.3);
         }},
        {"death_condition", Card,
         [](Chance& c) {
             Samples s = Plucks({62, 55}, 0.14, 0.8, c);
             // Lands together with the second, lower note, which follows the first after 0.14
             // seconds.
             Mix(s, Thud(62, 0.5, 0.5, c), 0.14);
             return InRoom(s, 0.9, 0.35);
         }},
        {"glow_line", Card,
         [](Chance& c) {
             Samples s = Whoosh(0.35, 900, 2600, 3400, 0.6, c);
             Mix(s, Chimes({81, 86}, 0.08, 0.6, 0.3), 0.1, 0.6);
             return s;
         }},
        {"marker_gained", Card,
         [](Chance&) {
             return Chimes({76, 83}, 0.04, 0.5, 0.6);
         }},
        {"marker_lost", Card,
         [](Chance& c) {
             // Falls from 71 to 64, where marker_gained rises from 76 to 83.
             Samples s = Chimes({71, 64}, 0.06, 0.4, 0.5);
             Mix(s, Puff(700, 0.7, 0.06, 0.4, c));
             return s;
         }},
    };
    // Gives the names _1 to _3. The takes of card_play share one recipe and differ through the
    // seed that MakeEffect derives from the name; those of card_cast also differ in pitch.
    for (int i = 0; i < 3; ++i) {
        const std::string number = "_" + std::to_string(i + 1);
        all.push_back({"card_play" + number, Card, [](Chance& c) {
                           Samples s = Whoosh(0.18, 700, 2100, 1300, 0.6, c);
                           Mix(s, Lay(0.8, c), 0.12);
                           return s;
                       }});
        const int pitch = i == 0 ? 67 : i == 1 ? 69 : 62;
        all.push_back({"card_cast" + number, Card, [pitch](Chance& c) { return Cast(pitch, c); }});
    }
    return all;
}

}  // namespace sound
