// A player who taps at random, for as many battles as you like.
//     wander SEED BATTLES
#include "house/Wanderer.h"

#include <cstdio>
#include <cstdlib>

int main(int count, char** arguments) {
    if (count != 3) return 2;
    const std::string seed = arguments[1];
    const std::string folder = SOURCE_DIR "/build/wander/" + seed;
    const std::string fault =
        Wanderer(static_cast<uint32_t>(std::stoul(seed))).Play(std::atoi(arguments[2]), folder);
    if (fault.empty()) return 0;
    std::printf("seed %s: %s  picture and log: %s\n", seed.c_str(), fault.c_str(), folder.c_str());
    return 1;
}
