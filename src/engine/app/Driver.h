#pragma once
#include <functional>
#include <string>

namespace engine::Driver {

// Lets tests and scripts play the client by commands: one command a line on standard input, one line of
// answer on standard output that begins with "ok" or "error". NAME is the name of an active object, or a path
// of names. Points are pixels from the bottom left. Seconds are those of the client's clock; the time limits
// of "wait", "gone" and "log" do not count the time that a server takes for its answers.
//
//     wait NAME [seconds]     until there is such an object
//     gone NAME [seconds]     until there is none
//     log TEXT [seconds]      until the log has such a line, after the one found last
//     skip SECONDS            moves the client's clock on
//
//     tap NAME | tap X Y
//     poke NAME | poke X Y    a tap without waiting: "ok too early" if it came too soon to be heard
//     hold NAME [seconds] | hold X Y SECONDS
//     press NAME | press X Y  puts the finger down
//     move NAME | move X Y    takes it there, still down
//     release                 lifts it
//     drag X Y X Y
//     type TEXT
//     compose TEXT            letters that the keyboard is still composing; without TEXT it stops composing
//     key NAME | key LeftControl+G
//
//     shot FILE.png
//     screen                  the current screen
//     text NAME               what a label shows
//     at NAME                 its middle: X Y
//     controls                "PATH X Y; ...": all that a tap reaches now
//     rooms                   "PATH WIDTH HEIGHT; ...": the area where a tap hits each control, in
//                             fingertips; "|" marks a size that a neighbour or an edge limits
//     hints                   "NAME X Y; ...": what a tutorial shows, and where it points
//
//     battle                  "SCREEN BOX BATTLE TURN ACTIONS": the topmost box, the battle on the board, and
//                             how many actions have been played; "-" and 0 for none
//     board                   "H1:2,4/43 2:5,4/20 C17:2 H18 19 ": id, tile and health of each hero; id and
//                             target of each card in play; ids of the cards in hand
//     aim                     a unit that the selected hero can hit, else a tile to walk to, or "-"; for a
//                             card that can be played on an ally, the hero himself
//     books                   what the player owns, as JSON: money, cards, decks, clan
//     untold                  the classes that can hold changes not yet sent, such as those of an edited deck
//     faces                   how many card faces this scene had to draw, as they are missing in the content
//
//     minimise | restore      the window
//     video Finished | Skipped | Failed    how videos for a reward end from now on
//     paint Changes | Always  draws from now on only if the picture changes, or each frame
//     stale                   "PIXELS FRAMES": how many of the shown pixels a new drawing changes, and the
//                             number of frames drawn since the client's start
//     quit
void Start();
bool Skip();  // called by the frame loop: runs the frames of a "skip"; false without one

// Registers the function that answers a question such as "screen".
void Tell(const std::string& question, std::function<std::string()> answer);

}  // namespace engine::Driver
