#pragma once
#include <functional>
#include <string>

namespace engine::Driver {

// Plays the client by commands, for tests and whoever can't see it: one command a line on standard input, one
// line of answer on standard output that begins with "ok" or "error". A name is an object's, or a path of
// names; it has to be active. Points are pixels from the bottom left. Seconds are those of the client's
// clock: time that a server takes for its answers counts for none.
//
//     wait NAME [seconds]     until there is such an object     type TEXT
//     gone NAME [seconds]     until there is none               key NAME | key LeftControl+G
//     compose TEXT            what a keyboard shows until its letters are chosen; without a text it is over
//     tap NAME | tap X Y                                        drag X Y X Y
//     poke NAME | poke X Y    a tap in haste: "ok too early" if the player couldn't see what lies there
//     hold NAME [seconds] | hold X Y SECONDS                    skip SECONDS   moves the client's clock on
//     press NAME | press X Y  puts the finger down              release        lifts it
//     move NAME | move X Y    takes it there, still down        shot FILE.png
//     at NAME                 its middle: X Y
//     controls                "PATH X Y; ...": all that a tap reaches now
//     rooms                   "PATH WIDTH HEIGHT; ...": where a finger means each of them, in fingertips; a
//                             "|" follows what ends at a neighbour or at an edge
//     text NAME               what a label shows                quit
//     log TEXT [seconds]      until the log has such a line
//     minimise | restore      the window
//     paint Changes | Always  from now on as on a display, where there is none, or in each frame
//     stale                   "PIXELS FRAMES": how many pixels of what the player sees a fresh drawing
//                             changes, and how often it was drawn since the client's start
//     screen                  the current screen                video Finished | Skipped | Failed
//                             from now on there are videos for a reward, which end so
//     battle                  "SCREEN BOX BATTLE TURN ACTIONS": the topmost box, the battle on the board, and
//                             how many actions have been played; "-" and 0 for none
//     board                   who stands where: "H1:2,4/43 ", with his life behind the stroke
//     books                   what the player owns, as JSON: money, cards, decks, his clan
//     untold                  the classes that may hold back what the player has done
//     faces                   how many faces of cards this scene had to draw, as its content lacks them
//     aim                     whom the selected hero can strike, or else the tile to walk to, or "-"
//     hints                   "NAME X Y; ...": what a tutorial shows, and where it points
void Start();
bool Skip();  // the frame loop's: runs the frames that "skip" asked for, if it did

// What a question such as "screen" answers. The code that knows it sets it.
void Tell(const std::string& question, std::function<std::string()> answer);

}  // namespace engine::Driver
