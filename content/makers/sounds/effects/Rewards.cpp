/*
 * Builds the sounds for loot, shop, chests, crafting, ranks and war. Each recipe layers strokes,
 * air, plucked strings and glass on a timeline in seconds, and many place an accent on the last
 * note or on the loudest moment of a whoosh. Several end in InRoom, which adds echo to the
 * finished mix. These timings depend on one another, so moving one layer usually means moving its
 * partner.
 */
#include "sounds/effects/Effect.h"
#include "sounds/effects/Matter.h"

namespace sound {

namespace {

Samples Coins(int count, double length, Chance& c) {
    Samples s;
    for (int i = 0; i < count; ++i) {
        // Spreads the coins evenly, then delays each by up to 20 ms so that they don't tick like a
        // clock. `length` comes first in the product, so the division is not done in whole
        // numbers.
        const double at = length * i / count + c.Between(0, 0.02);
        const double gain = c.Between(0.5, 1);
        // Rendered once and mixed twice, because the bounce must have the pitch of the same coin.
        Samples coin = Coin(c);
        Mix(s, coin, at, gain);
        // The coin bounces once.
        Mix(s, coin, at + c.Between(0.05, 0.08), gain * 0.35);
    }
    return s;
}

}  // namespace

std::vector<Effect> RewardEffects() {
    using namespace level;
    return {
        {"coins_loot", Reward,
         [](Chance& c) {
             Samples s = Coins(12, 0.55, c);
             Mix(s, Puff(400, 0.7, 0.1, 0.4, c));
             return s;
         }},
        {"coins_pay", Reward, [](Chance& c) { return Coins(4, 0.16, c); }},
        {"gems_loot", Reward,
         [](Chance& c) {
             Samples s;
             for (const int pitch : {91, 86, 93, 98, 95}) {
                 // Each gem starts at 16 percent of the mix so far, and the first at 0. If every
                 // glass lasted g and set the length, the starts would be 0, 0.16g, 0.186g and
                 // 0.19g: a cluster, not a steady run. A longer ring therefore also spreads the
                 // gems.
                 Mix(s, Chimes({pitch}, 0, 0.5, 0.6), double(s.size()) / Rate * 0.16, c.Between(0.6, 1));
                 Mix(s, Wood(2400, 0.03, 0.3, c), c.Between(0, 0.3), 0.4);
             }
             return s;
         }},
        {"dust_count", Interface,
         [](Chance& c) {
             Samples s = Whoosh(0.3, 2500, 4200, 5200, 0.3, c);
             Mix(s, Chimes({93}, 0, 0.3, 0.3), 0.04, 0.5);
             return s;
         }},
        {"gears_skip", Reward,
         [](Chance& c) {
             Samples s;
             for (int i = 0; i < 9; ++i) {
                 // The clicks speed up: the gap shrinks from 72 ms to 33 ms, and the ninth falls
                 // at 0.42 s, just before the closing clang at 0.48. The curve turns back after i
                 // = 13, so more than 14 clicks would run out of order.
                 const double at = 0.075 * i - 0.0028 * i * i;
                 Mix(s, Metal(1500 + 60 * i, 0.05, 0.5, c), at, 0.7);
                 Mix(s, Wood(420, 0.04, 0.5, c), at);
             }
             Mix(s, Metal(980, 0.5, 0.5, c), 0.48);
             return s;
         }},
        {"potion_use", Reward,
         [](Chance& c) {
             Samples s = Wood(640, 0.05, 0.7, c);
             Mix(s, Puff(1500, 1.2, 0.03, 0.6, c));
             Mix(s, Wet(0.4, 420, 9, c), 0.07, 0.8);
             return s;
         }},
        {"xp", Reward,
         [](Chance& c) {
             Samples s = Whoosh(0.35, 500, 1900, 2600, 0.7, c);
             // The notes fall at 0.12, 0.18 and 0.24 s, the last of them as the air is loudest, at
             // 0.245 s.
             Mix(s, Chimes({67, 74, 79}, 0.06, 0.8, 0.5), 0.12);
             return s;
         }},
        {"level_up", Reward,
         [](Chance& c) {
             // The first five notes of the main theme, then its first one an octave higher.
             Samples s = Plucks({67, 74, 76, 77, 76, 79}, 0.1, 0.8, c);
             // The same melody twelve semitones up and in step with the strings; change both lists
             // and their spacing together.
             Mix(s, Chimes({79, 86, 88, 89, 88, 91}, 0.1, 1.3, 0.6), 0, 0.8);
             // Lands with the sixth note, which starts at 5 * 0.1 s.
             Mix(s, Thud(98, 0.5, 0.7, c), 0.5);
             return InRoom(s, 1.1, 0.35);
         }},
        {"shop_select", Interface,
         [](Chance& c) {
             Samples s = Paper(0.05, 0.6, c);
             Mix(s, Plucks({71}, 0, 0.5, c), 0.02, 0.6);
             return s;
         }},
        {"shop_buy_card", Reward,
         [](Chance& c) {
             Samples s = Thud(170, 0.1, 0.8, c);
             Mix(s, Plucks({67, 71, 74}, 0.05, 0.7, c), 0.03);
             // Joins the last plucked note at 0.03 + 2 * 0.05 s, an octave above it.
             Mix(s, Chimes({86}, 0, 0.8, 0.5), 0.13, 0.7);
             return s;
         }},
        {"shop_buy_potion", Reward,
         [](Chance& c) {
             Samples s = Metal(2600, 0.2, 0.2, c);
             Mix(s, Wet(0.15, 500, 3, c), 0.04, 0.5);
             Mix(s, Plucks({71, 74}, 0.05, 0.6, c), 0.06, 0.7);
             return s;
         }},
        {"reward_reveal", Reward,
         [](Chance& c) {
             Samples s = Whoosh(0.3, 400, 2200, 1500, 0.7, c);
             // Starts at the peak of the air, 0.7 of 0.3 s, so the glass seems to come out of it.
             Mix(s, Chimes({74, 79, 83}, 0.03, 1.0, 0.6), 0.2);
             return InRoom(s, 0.7, 0.3);
         }},
        {"reward_show", Interface,
         [](Chance&) {
             return Chimes({74, 81}, 0.05, 0.5, 0.5);
         }},
        {"reward_hide", Interface,
         [](Chance& c) {
             // The sweep falls from 1800 to 400 Hz, and of the two notes of reward_show just the
             // lower one returns.
             Samples s = Whoosh(0.22, 1800, 900, 400, 0.3, c);
             Mix(s, Chimes({74}, 0, 0.3, 0.4), 0, 0.5);
             return s;
         }},
        {"rank_count", Reward,
         [](Chance& c) {
             Samples s;
             for (int i = 0; i < 6; ++i) Mix(s, Wood(500 + 45 * i, 0.06, 0.6, c), i * 0.055);
             // Follows the sixth knock, at 0.275 s, after a slightly longer gap, so it is heard as
             // the result of the count.
             Mix(s, Thud(120, 0.2, 0.7, c), 0.36);
             return s;
         }},
        {"daily_step", Reward,
         [](Chance& c) {
             Samples s = Wood(590, 0.08, 0.6, c);
             Mix(s, Chimes({74}, 0, 0.6, 0.5), 0.02);
             return s;
         }},
        {"daily_full", Reward,
         [](Chance& c) {
             Samples s = Chimes({67, 71, 74, 79, 83}, 0.07, 1.1, 0.6);
             // Falls together with the fifth note, at 4 * 0.07 s.
             Mix(s, Thud(98, 0.3, 0.6, c), 0.28);
             return InRoom(s, 0.8, 0.3);
         }},
        {"chest_lid", Reward,
         [](Chance& c) {
             Samples s = Metal(520, 0.14, 0.6, c);
             // The hinge: 22 knocks 17 ms apart blur into a creak that rises from 260 to 449 Hz
             // and ends at about 0.46 s, just before the lid lands.
             for (int i = 0; i < 22; ++i) Mix(s, Wood(260 + 9 * i, 0.03, 0.3, c), 0.1 + i * 0.017, 0.35);
             Mix(s, Thud(105, 0.2, 0.8, c), 0.5);
             return InRoom(s, 0.5, 0.25);
         }},
        {"chest_light", Reward,
         [](Chance& c) {
             Samples s = Whoosh(0.8, 600, 2800, 4000, 0.5, c);
             // The fifth note comes at 0.39 s, right before the air peaks at 0.4.
             Mix(s, Chimes({79, 83, 86, 91, 95}, 0.06, 1.1, 0.5), 0.15);
             return InRoom(s, 1.0, 0.35);
         }},
        {"chest_gone", Reward,
         [](Chance& c) {
             Samples s = Whoosh(0.45, 300, 1600, 3600, 0.9, c);
             // The air peaks late, at 0.405 s, and the thud cuts in just after it.
             Mix(s, Thud(150, 0.15, 1, c), 0.42);
             return s;
         }},
        {"hero_glow_start", Reward,
         [](Chance& c) {
             Samples s = Whoosh(0.7, 250, 900, 1800, 0.8, c);
             Mix(s, Chimes({62, 69}, 0.2, 0.9, 0.4), 0.1);
             return InRoom(s, 0.7, 0.3);
         }},
        {"hero_glow_end", Reward,
         [](Chance& c) {
             Samples s = Chimes({74, 81, 86}, 0.05, 1.0, 0.6);
             Mix(s, Thud(98, 0.3, 0.6, c));
             return InRoom(s, 0.7, 0.3);
         }},
        {"craft_start", Reward,
         [](Chance& c) {
             Samples s = Metal(760, 0.35, 0.8, c);
             Mix(s, Whoosh(0.6, 200, 700, 300, 0.3, c), 0.05);
             Mix(s, Metal(780, 0.35, 0.6, c), 0.24, 0.7);
             return s;
         }},
        {"craft_done", Reward,
         [](Chance& c) {
             Samples s = Metal(1040, 0.8, 0.7, c);
             Mix(s, Plucks({67, 74, 79}, 0.07, 0.7, c), 0.06);
             return s;
         }},
        {"craft_work", Loop,
         [](Chance& c) {
             // Four seconds of a forge: fire, and a small hammer that keeps time.
             Samples s;
             // 160 pairs of snaps at random times give about 80 snaps a second, mostly faint.
             for (int i = 0; i < 160; ++i)
                 Mix(s, Crackle(0.02, 2, 700, 3500, c), c.Between(0, 4), c.Between(0.02, 0.16));
             // Each rumble lasts 1 s and a new one starts every 0.5 s, so two overlap at a time.
             // The last runs to 4.5 s and covers the start of the loop once folded.
             for (int i = 0; i < 8; ++i) Mix(s, Rumble(1.0, 170, c), i * 0.5, 0.35);
             // Three blows and a rest, twice. From 3.1 s to the first blow of the next round at
             // 4.1 s is again one second, which holds only while the loop is 4 s long.
             for (const double at : {0.1, 0.6, 1.1, 2.1, 2.6, 3.1}) {
                 Mix(s, Metal(1180, 0.3, 0.6, c), at, 0.35);
                 Mix(s, Thud(150, 0.1, 0.5, c), at, 0.3);
             }
             return Looped(s, 4);
         },
         true},
        {"war_title", Reward,
         [](Chance& c) {
             Samples s = Thud(72, 0.6, 1, c);
             Mix(s, Metal(310, 0.9, 0.7, c), 0.01, 0.6);
             return InRoom(s, 0.9, 0.3);
         }},
        {"war_heroes", Reward,
         [](Chance& c) {
             Samples s;
             for (int i = 0; i < 3; ++i) Mix(s, Thud(105 + 12 * i, 0.2, 0.9, c), i * 0.12);
             // Rings just after the third thud, at 0.24 s, to close the row.
             Mix(s, Metal(900, 0.4, 0.6, c), 0.25, 0.5);
             return s;
         }},
        {"war_cards", Reward,
         [](Chance& c) {
             Samples s;
             for (int i = 0; i < 5; ++i) {
                 Mix(s, Paper(0.06, 0.7, c), i * 0.08);
                 // Each card slides, then lands 50 ms later, before the next one starts at 80 ms.
                 Mix(s, Thud(180, 0.08, 0.7, c), i * 0.08 + 0.05, 0.8);
             }
             return s;
         }},
    };
}

}  // namespace sound
