// A player who taps at random; scripts/wander starts several at once.
//     wander battles SEED NUMBER     plays NUMBER battles, one after the other
//     wander losses SEED NUMBER      the same, while each tenth reply of the server is lost
//     wander stories SEED NUMBER     taps through screens and boxes and returns to the menu, NUMBER times
//     wander boxes 1 1               opens the boxes one by one, and closes each in every way that it has
#include "house/Roamer.h"
#include "house/Wanderer.h"

#include <cstdio>
#include <cstdlib>

int main(int count, char** arguments) {
    if (count != 4) return 2;
    const std::string kind = arguments[1], seed = arguments[2];
    const std::string folder = SOURCE_DIR "/build/wander/" + kind + "-" + seed;
    const int number = std::atoi(arguments[3]);
    std::string fault;
    if (kind == "stories") {
        Roamer player(static_cast<uint32_t>(std::stoul(seed)));
        fault = player.Play(number, folder);
        std::string seen;
        for (const std::string& place : player.Seen()) seen += " " + place;
        std::printf("seed %s was at%s\n", seed.c_str(), seen.c_str());
    } else if (kind == "boxes") {
        fault = Roamer(1).CloseEveryBox(folder);
    } else {
        fault = Wanderer(static_cast<uint32_t>(std::stoul(seed)), kind == "losses").Play(number, folder);
    }
    if (fault.empty()) return 0;
    std::printf("seed %s: %s  picture and log: %s\n", seed.c_str(), fault.c_str(), folder.c_str());
    return 1;
}
