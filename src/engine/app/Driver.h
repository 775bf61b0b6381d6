#pragma once
#include <functional>
#include <string>

namespace engine::Driver {

// Plays the client by commands, for tests and whoever can't see it: one command a line on standard input, one
// line of answer on standard output that begins with "ok" or "error". A name is an object's, or a path of
// names; it has to be active.
//
//     wait NAME [seconds]     until there is such an object     hold NAME seconds
//     gone NAME [seconds]     until there is none               drag X Y X Y
//     tap NAME | tap X Y      pixels from the bottom left       type TEXT
//     text NAME               what a label shows                key NAME
//     screen                  the current screen                skip SECONDS   moves the client's clock on
//     log TEXT [seconds]      until the log has such a line     shot FILE.png
//     quit
void Start();
void Skip();  // the frame loop's: the frames that "skip" asked for

// What "screen" answers. Whoever knows screens sets it.
void TellScreen(std::function<std::string()> screen);

}  // namespace engine::Driver
