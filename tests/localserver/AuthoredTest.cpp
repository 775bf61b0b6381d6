/*
 * Checks that mistakes in the authored JSON data are reported together with the line they stand
 * on, and that correct data passes in silence. One test misspells the keys of the source files in
 * memory, one after another: KeysOf finds them and FindSlip has to notice each that is not exempt.
 * The tests built on the fixture get a fresh copy of the data; where they edit it, Change alters
 * one spot, the loaders or ProveWorld read the files again, and Fault turns the exception into a
 * text to compare. Between slips in the same file its whole text is put back, so that a message
 * can be laid to one slip.
 */
#include "base/Files.h"
#include "base/authored/Authored.h"
#include "battle/cards/CardList.h"
#include "battle/story/Levels.h"
#include "battle/story/WorldProof.h"
#include "play/Parties.h"
#include "support/OwnFolder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <regex>
#include <string>
#include <vector>

namespace {

namespace fs = std::filesystem;

struct Key {
    std::size_t End;     // the index of the quote that ends the key
    std::string Parent;  // the key whose object it belongs to
};

// Scans the text once without building a tree, because the test needs the offset of each key in
// the raw file. For {"a": {"b": 1}} it yields "a" with the parent "" and "b" with the parent "a".
// The text must be well-formed JSON: an unclosed string or a surplus brace would lead the scan out
// of bounds.
std::vector<Key> KeysOf(const std::string& text) {
    std::vector<Key> keys;
    std::vector<std::string> parents{""};
    std::string last;
    for (std::size_t i = 0; i < text.size(); ++i) {
        // An opening brace takes the last key read as its parent; for the outermost object none
        // has been read yet, so its keys get the empty parent.
        if (text[i] == '{') parents.push_back(last);
        if (text[i] == '}') parents.pop_back();
        if (text[i] != '"') continue;
        const std::size_t first = i + 1;
        // Moves from the opening quote to the closing one. A backslash skips the character after
        // it, so an escaped quote does not end the string, and braces inside strings never reach
        // the checks above.
        do i += text[i] == '\\' ? 2 : 1;
        while (text[i] != '"');
        // A string is a key only if a colon follows; other strings are values and must not replace
        // the last key. Only spaces and newlines count as blanks here.
        if (text[text.find_first_not_of(" \n", i + 1)] != ':') continue;
        last = text.substr(first, i - first);
        keys.push_back({i, parents.back()});
    }
    return keys;
}

// Gives the message of the exception that read throws, or an empty text if it throws none, so one
// comparison covers both outcomes. Exceptions not derived from std::exception pass through and
// fail the test.
std::string Fault(auto&& read) {
    try {
        read();
    } catch (const std::exception& fault) {
        return fault.what();
    }
    return "";
}

// GoogleTest builds a new fixture for each test, so files changed or removed by one test are whole
// again in the next.
class Authored : public testing::Test {
  protected:
    // Folder is declared further down but is initialised before this body runs, so the copies have
    // a place to go.
    Authored() {
        for (const char* folder : {"world", "pages"})
            fs::copy(fs::path(SOURCE_DIR "/localserver") / folder, Folder / folder,
                     fs::copy_options::recursive);
    }
    // Replaces the first occurrence only, so the text to look for must be long enough to hit the
    // intended spot. If it is absent, find gives npos and replace throws std::out_of_range: a slip
    // that no longer fits the data cannot go unnoticed.
    void Change(const fs::path& file, const std::string& from, const std::string& to) {
        std::string text = *ReadFile(file);
        text.replace(text.find(from), from.size(), to);
        WriteFile(file, text);
    }
    const OwnFolder Folder{};
};

}  // namespace

TEST(AuthoredKeys, EachMisspeltKeyIsReportedWithItsLine) {
    // Keys directly under these parents are names that the file itself chooses, so an added letter
    // makes another name and no misspelling.
    const std::vector<std::string> namedByTheirFile{"units", "zone", "names", "lmd", "ends"};
    int misspelt = 0;
    for (const char* folder : {SOURCE_DIR "/localserver/world", SOURCE_DIR "/content/cards"})
        for (const auto& entry : fs::recursive_directory_iterator(folder)) {
            const fs::path& file = entry.path();
            if (file.extension() != ".json") continue;
            // The unaltered file has to read without a fault first; otherwise a slip found below
            // might not come from the added letter.
            ASSERT_EQ(Fault([&] { ReadAuthored(file); }), "");
            const std::string text = *ReadFile(file);
            for (const auto& [end, parent] : KeysOf(text)) {
                if (std::ranges::count(namedByTheirFile, parent) > 0) continue;
                if (file.filename() == "creatures.json" && parent.empty()) continue;
                ASSERT_TRUE(ShapeOf(file)) << file;
                // The letter goes in just before the closing quote, so "power" becomes "powerq".
                // It is put into a temporary copy, and the next key starts from the unaltered text
                // again.
                const auto slip = FindSlip(std::string(text).insert(end, "q"), *ShapeOf(file));
                // Counts the newlines before an offset, so the first line is 0 and the message
                // below adds 1. The added letter is no newline, which is why lines of the altered
                // text can be counted in the original.
                const auto line = [&](std::size_t at) { return std::count(&text[0], &text[at], '\n'); };
                ASSERT_TRUE(slip && line(slip->At - 2) == line(end))
                    << file << ":" << line(end) + 1 << " " << text.substr(end - 9, 10);
                ++misspelt;
            }
        }
    // Without this the test would also pass if the folders held no JSON or KeysOf found nothing.
    EXPECT_GT(misspelt, 5000);
}

// The altered texts contain no newline, so the line numbers expected here are those of the
// original files. They must be adjusted if lines are added above these spots in the data.
TEST_F(Authored, FaultsInFilesAreReportedWithTheirLine) {
    const fs::path card = Folder / "cards.json", level = Folder / "world/levels/1.1.json";
    struct Case {
        std::string From, To, Told;
    };
    for (const Case& fault : {Case{R"("power": 1)", R"("power": "2x")",
                                   R"(cards.json:17: "power" of "Basic Strike" is no number: "2x")"},
                              {R"("power": 1)", R"("power": 1, "power": 2)",
                               R"(cards.json:17: "power" of "Basic Strike" stands there twice)"},
                              {R"("power": 1)", R"("powr": 1)",
                               R"(cards.json:17: "powr" of "Basic Strike" is read by nobody)"}}) {
        // Each case starts from the original card file again; overwriting is needed because the
        // previous case left its slip in the copy.
        fs::copy_file(SOURCE_DIR "/content/cards/cards.json", card, fs::copy_options::overwrite_existing);
        Change(card, fault.From, fault.To);
        EXPECT_THAT(Fault([&] { CardList list(card); }), testing::HasSubstr(fault.Told));
    }
    Change(level, R"("stake")", R"("steak")");
    EXPECT_THAT(Fault([&] { Levels levels(Folder / "world"); }),
                testing::HasSubstr(R"(1.1.json:3: "steak" is read by nobody)"));
}

TEST_F(Authored, TextsThatComeAtAnyHourNameNoTimeOfDay) {
    for (const char* file : {"events", "gifts", "villagers", "clans", "store", "tips"}) {
        const std::string text = ReadFile(Folder / "world" / (std::string(file) + ".json")).value();
        std::smatch hour;
        // The \b on both sides lets only whole words match, so "tonight" needs an alternative of
        // its own beside "night". The search covers the whole file, keys included, and ignores
        // case.
        const std::regex hours(R"(\b(tonight|(morn|even)ing|(after)?noon|night|dawn|dusk)\b)",
                               std::regex::icase);
        EXPECT_FALSE(std::regex_search(text, hour, hours)) << file << ": " << hour.str();
    }
}

// A wrong name would give players a blank card, a scene that never comes, or a closed area.
TEST_F(Authored, NamesOfMissingThingsAreReportedWithTheirLine) {
    const fs::path world = Folder / "world", cards = Folder / "cards.json";
    struct Case {
        std::string File, From, To, Told;
    };
    // Reads the cards, rules and levels anew on each call, so it sees the files as they are at
    // that moment. The fault may come from loading them or from ProveWorld itself.
    const auto prove = [&] {
        const CardList list(cards);
        ProveWorld(world, Folder / "pages", cards, Parties::ReadRules(world, list), Levels(world));
    };
    fs::copy_file(SOURCE_DIR "/content/cards/cards.json", cards);
    // Proves that the untouched data is free of faults, so that each message below stems from its
    // slip.
    EXPECT_EQ(Fault(prove), "");
    for (const Case& slip : {
             // At least one entry must name its type, since the type of the list cannot be deduced
             // from bare braces. Told need only be the beginning of the message, as it is compared
             // with StartsWith.
             Case{"world/levels/6.4.json", R"("id": 121)", R"("id": 999)", "no card 999"},
             {"world/levels/6.4.json", R"("t": "hero", "id": 13)", R"("t": "hero", "id": 99)", "no hero 99"},
             {"world/levels/6.1.json", R"("when": "won")", R"("when": "one")", "it never comes: one"},
             {"world/levels/1.4.json", R"("fell dozen")", R"("fell dosen")", "no goal: fell dosen"},
             {"world/levels/6.1.json", R"("start": [")", R"("start": ["9)", "off the board: 9"},
             {"world/levels/1.1.json", R"("box": [1, 1, 9, 9])", R"("box": [9, 9])", R"("box" needs)"},
             {"world/levels/1.1.json", R"("is": ")", R"("is": "x)", "nobody is a x"},
             {"world/levels/1.1.json", R"("at": "7,8")", R"("at": "5,7")", "somebody stands at 5,7"},
             {"world/levels/6.4.json", R"("at": "8,3")", R"("at": "7,2", "size": 2)",
              "somebody stands at 7,2"},
             {"world/levels/7.2.json", R"("is": "witch")", R"("is": "goblin")", "the main force is worth "},
             {"world/areas.json", R"("levels": 4)", R"("levels": 5)", "there is no levels/6.5.json"},
             {"world/areas.json", R"("needs": 204)", R"("needs": 2040)", "no card 2040"},
             {"world/store.json", R"("id": 303)", R"("id": 3030)", "no card 3030"},
             {"world/store.json", R"("card": 232)", R"("card": 2320)", "no card 2320"},
             {"world/events.json", R"("deed": "win")", R"("deed": "wim")", "no deed wim"},
             {"world/events.json", R"("lastsHours": 6)", R"("lastsHours": 0)", "there is never an event"},
             {"world/store.json", R"("tt": "cp2")", R"("tt": "cp9")", "no pack cp9"},
             {"world/gifts.json", R"("tt": "cp")", R"("tt": "cp9")", "no pack cp9"},
             {"world/areas.json", R"("t": "gold", "v": 60)", R"("t": "pack", "tt": "cp9")", "no pack cp9"},
             {"world/levels/6.1.json", R"("won": [)", R"("won": [{ "t": "pack", "tt": "cp9" }, )",
              "no pack cp9"},
             {"world/levels/9.2.json", R"("t": "gold", "v": 300)", R"("t": "pack", "tt": "cp")",
              "scenes do not show what is in it"},
             {"world/store.json", R"(["G", 15])", R"(["Q", 15])", R"(no price: ["Q",15])"},
             {"world/store.json", R"(["G", 15])", R"(["G"])", R"(no price: ["G"])"},
             {"world/store.json", R"("a": 12,)", R"("n": -2, "a": 12,)", "brings nothing: "},
             {"world/gifts.json", R"("v": 50)", R"("v": -50)", "brings nothing: "},
             {"world/start.json", R"("411": 5)", R"("4110": 5)", "no card 4110"},
             {"world/gifts.json", R"("t": "gems")", R"("t": "gem")", "no reward: "},
             {"pages/rules.json", R"("relic_card": 431)", R"("relic_card": 4310)", "no card 4310"},
             {"world/keeps.json", R"("504": {)", R"("5040": {)", "no card 5040"},
             {"cards.json", R"("id": 102)", R"("id": 101)", "another one has the number 101"},
             {"world/heroes.json", R"("id": 12)", R"("id": 11)", "another one has the number 11"},
             {"cards.json", R"("class": "a")", R"("class": "b")", "no class b"},
             {"cards.json", R"("give": "Dazed")", R"("give": "Dased")", "no state Dased"},
             {"cards.json", R"("spawn": "skeleton")", R"("spawn": "skelton")", "nobody is a skelton"},
         }) {
        const std::string whole = *ReadFile(Folder / slip.File);
        // Finds the same first occurrence that Change will replace, so the line worked out below
        // is the line of the slip.
        const std::size_t at = whole.find(slip.From);
        ASSERT_NE(at, std::string::npos) << slip.File << " " << slip.From;
        Change(Folder / slip.File, slip.From, slip.To);
        const auto line = 1 + std::count(whole.begin(), whole.begin() + std::ptrdiff_t(at), '\n');
        const std::string told =
            (Folder / slip.File).string() + ":" + std::to_string(line) + ": " + slip.Told;
        EXPECT_THAT(Fault(prove), testing::StartsWith(told));
        // Puts the file back before the next case, or the slips would pile up and an earlier one
        // could be reported instead.
        WriteFile(Folder / slip.File, whole);
    }
    // One renaming causes two faults, a level that is missing and a level that no area has. Both
    // must appear in the same message, so the proof may not stop at the first.
    fs::rename(world / "levels/4.3.json", world / "levels/4.4.json");
    EXPECT_THAT(Fault(prove), testing::AllOf(testing::HasSubstr("there is no levels/4.3.json"),
                                             testing::HasSubstr("levels/4.4.json: no area")));
}

// Makes several unusual but permitted changes and proves them together, which guards against
// checks that are too strict. Some are close to slips of the test above: a goblin in place of the
// witch in 7.2 is a fault there, but with a name of its own it is accepted here.
TEST_F(Authored, CorrectLevelsAreNotReported) {
    const fs::path world = Folder / "world", cards = SOURCE_DIR "/content/cards/cards.json";
    const CardList list(cards);
    Change(world / "levels/4.2.json", R"("if": "reason")", R"("if": ["GLD:>=:40", "no CRD413:>=:1"])");
    Change(world / "levels/4.1.json", "Forty coins. (40G)", "Forty coins (old ones). (40G)");
    Change(world / "levels/7.2.json", R"("is": "witch")", R"("is": "goblin", "name": "Somebody")");
    Change(world / "levels/8.6.json", R"("when": "wave 5")", R"("when": "wave 7")");  // the waves repeat
    Change(world / "levels/6.1.json", R"("won": [)", R"("won": [{ "t": "card", "id": 127 }, )");
    Change(world / "levels/9.5.json", R"("name": "Dozen", "at": "5,4")",
           R"("name": "Dozen", "at": "aldwen")");
    const auto prove = [&] {
        ProveWorld(world, Folder / "pages", cards, Parties::ReadRules(world, list), Levels(world));
    };
    EXPECT_EQ(Fault(prove), "");
    // The pages are optional: with the whole folder gone the same world must still pass.
    fs::remove_all(Folder / "pages");
    EXPECT_EQ(Fault(prove), "") << "nor is a server without pages";
}
