/*
 * Builds the list of short sounds for clicks, slides, boxes, messages, selections and markers.
 * Each entry pairs a name and a level with a recipe that renders its samples when called. A recipe
 * makes a first layer, then mixes others into it at a start time in seconds and a gain. Variation
 * comes from the Chance handed to the recipe.
 */
#include "sounds/effects/Effect.h"
#include "sounds/effects/Matter.h"

namespace sound {

// Mostly sounds of wood, strings and paper, as on a card table.
std::vector<Effect> InterfaceEffects() {
    using namespace level;
    return {
        {"click", Interface,
         [](Chance& c) {
             Samples s = Wood(880, 0.07, 0.6, c);
             Mix(s, Plucks({79}, 0, 0.5, c), 0.002, 0.25);
             // Fixes the click at 0.16 s; the plucked string would ring on well past that.
             s.resize(SamplesIn(0.16));
             return s;
         }},
        {"slider_bar", Interface, [](Chance& c) { return Wood(660, 0.05, 0.4, c); }},
        {"slider_handle", Interface, [](Chance& c) { return Wood(990, 0.04, 0.4, c); }},
        {"screen_slide", Interface,
         [](Chance& c) {
             Samples s = Whoosh(0.34, 300, 1500, 500, 0.45, c);
             Mix(s, Paper(0.2, 0.25, c), 0.05);
             // The knock marks the arrival: at 0.29 of 0.34 s the air has sunk to about 7 percent
             // of its peak.
             Mix(s, Wood(330, 0.06, 0.3, c), 0.29, 0.35);
             return s;
         }},
        {"page_turn", Interface,
         [](Chance& c) {
             Samples s = Paper(0.22, 0.8, c);
             Mix(s, Whoosh(0.25, 700, 2400, 1200, 0.5, c), 0, 0.5);
             return s;
         }},
        {"slot_open", Interface,
         [](Chance& c) {
             Samples s = Puff(500, 0.7, 0.09, 0.8, c);
             // By 0.06 s the puff has decayed to about a tenth, so the metal is heard clearly
             // after it.
             Mix(s, Metal(1900, 0.12, 0.4, c), 0.06, 0.5);
             return s;
         }},
        {"box_open", Interface,
         [](Chance& c) {
             Samples s = Whoosh(0.2, 250, 900, 700, 0.6, c);
             Mix(s, Plucks({67, 74}, 0.07, 0.5, c), 0.08, 0.7);
             return s;
         }},
        {"box_close", Interface,
         [](Chance& c) {
             // The two notes of box_open in reverse order, so that closing falls where opening
             // rises.
             Samples s = Plucks({74, 67}, 0.06, 0.4, c);
             Mix(s, Wood(280, 0.08, 0.3, c), 0.1, 0.5);
             return s;
         }},
        {"message", Interface,
         [](Chance&) {
             return Chimes({74, 79}, 0.09, 0.7, 0.5);
         }},
        {"message_warning", Interface,
         [](Chance& c) {
             // One semitone down, against the rising step of the plain message.
             Samples s = Plucks({62, 61}, 0.12, 0.7, c);
             Mix(s, Thud(140, 0.12, 0.4, c), 0, 0.5);
             return s;
         }},
        {"hero_select", Interface,
         [](Chance& c) {
             return Plucks({67, 74}, 0.055, 0.6, c);
         }},
        {"enemy_select", Interface,
         [](Chance& c) {
             // A semitone in a low register, where hero_select climbs seven semitones an octave
             // higher.
             Samples s = Plucks({55, 56}, 0.055, 0.7, c);
             Mix(s, Thud(110, 0.14, 0.5, c), 0, 0.5);
             return s;
         }},
        {"marker_move", Interface,
         [](Chance& c) {
             Samples s = Wood(520, 0.06, 0.5, c);
             Mix(s, Plucks({69}, 0, 0.5, c), 0.02, 0.4);
             return s;
         }},
        {"marker_attack", Interface,
         [](Chance& c) {
             Samples s = Metal(1250, 0.22, 0.6, c);
             Mix(s, Thud(160, 0.1, 0.6, c), 0, 0.7);
             return s;
         }},
        {"path_dots", Interface, [](Chance& c) { return Wood(740, 0.05, 0.5, c); }},
        {"area_found", Reward,
         [](Chance& c) {
             Samples s = Thud(95, 0.3, 0.6, c);
             Mix(s, Chimes({67, 74, 76}, 0.1, 1.1, 0.5), 0.05);
             return InRoom(s, 0.8, 0.35);
         }},
    };
}

}  // namespace sound
