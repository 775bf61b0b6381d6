/*
 * Runs the campaigns from the command line and reports through the exit code: 0 if Play succeeds,
 * 1 if it returns false, 2 after an exception, whose text goes to stderr.
 */
#include "selfplay/Campaigns.h"

#include <cstdio>
#include <exception>
#include <stdexcept>

namespace {

Wish Read(int count, char** words) {
    const std::runtime_error usage("selfplay [BATTLES] [--level 6.1]... [--record FOLDER]");
    Wish wish;
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i];
        // Null after the last word, so an option without its value ends in the usage message.
        const char* const value = i + 1 < count ? words[i + 1] : nullptr;
        if (!word.starts_with("-"))
            wish.Battles = std::stoi(word);
        else if (word == "--level" && value)
            wish.Levels.insert(words[++i]);
        else if (word == "--record" && value)
            wish.Record = words[++i];
        else
            throw usage;
    }
    if (!wish.Record.empty()) std::filesystem::create_directories(wish.Record);
    return wish;
}

}  // namespace

int main(int count, char** words) {
    try {
        const Wish wish = Read(count, words);
        // Campaigns keeps a reference to `wish`, which therefore has to outlive it.
        return Campaigns(wish).Play() ? 0 : 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 2;
    }
}
