/*
 * Scores go in as text, are read by ReadScore and come out either as a list of faults, as notes
 * per voice or as finished stereo samples, and the tests check each of these results. The game's
 * own scores must yield no fault, while small scores written here break one rule at a time and fix
 * the exact wording of the message.
 */
#include "common/Canvas.h"
#include "sounds/music/Performance.h"
#include "sounds/music/Score.h"

#include <gtest/gtest.h>

using namespace sound;

namespace {

// The faults of a score of two voices over G minor, C and F, one a line; or why the score cannot be read.
std::string FaultsOf(const std::string& flute, const std::string& cello = "| -:3 | -:3 | a3:3 |") {
    const std::string text =
        "meter 3\nkey g dorian\nvoice flute flute\nvoice cello cello\nsection A\n"
        "chords | Gm | C | F |\nflute " +
        flute + "\ncello " + cello + "\nplay A\n";
    std::string faults;
    try {
        for (const std::string& fault : FindFaults(ReadScore("test", text))) faults += fault + "\n";
    } catch (const std::runtime_error& error) {
        return error.what();
    }
    return faults;
}

}  // namespace

TEST(Score, AllScoresOfTheGameAreFreeOfFaults) {
    int pieces = 0;
    for (const auto& entry :
         std::filesystem::directory_iterator(SOURCE_DIR "/content/makers/sounds/scores")) {
        if (entry.path().extension() != ".score") continue;
        const Score score = ReadScore(entry.path().stem(), art::ReadWhole(entry.path()));
        EXPECT_EQ(FindFaults(score), std::vector<std::string>()) << score.Name;
        ++pieces;
    }
    // Without this, a folder that holds no scores would pass, as the loop would check nothing.
    EXPECT_GT(pieces, 10);
}

TEST(Score, FaultsAreFoundAndNamed) {
    EXPECT_EQ(FaultsOf("| g4:1 d5:2 | e5:1 f5:0.5 e5:0.5 d5:1 | c5:3 |"), "");
    // G dorian has an e but no eb; beats in messages count from 1.
    EXPECT_EQ(FaultsOf("| g4:1 d5:2 | eb5:1 d5:1 c5:1 | c5:3 |"),
              "flute, bar 2, beat 1.00: eb5 over C is foreign to the key\n");
    EXPECT_EQ(FaultsOf("| g4:1 d5:2 | f5:1 c5:2 | c5:3 |"),
              "flute, bar 2, beat 1.00: f5 over C is left by a leap\n");
    // The voices stand a fifth apart three times, g4 over c4, d4 over g3 and c4 over f3, so both
    // moves between them are reported.
    EXPECT_EQ(FaultsOf("| g4:3 | g4:2 d4:1 | c4:3 |", "| bb3:3 | c4:2 g3:1 | f3:3 |"),
              "flute, bar 2, beat 3.00: runs in parallel with cello\nflute, bar 3, beat 1.00: runs in "
              "parallel with cello\n");
    EXPECT_EQ(FaultsOf("| g4:1 d5:1 | c5:3 | c5:3 |").substr(0, 28), "test.score:7: a bar of 2.000");
    EXPECT_EQ(FaultsOf("| h4:3 | c5:3 | c5:3 |"), "test.score:7: no note: \"h4\"");
    EXPECT_EQ(FaultsOf("| g4:3 | c5:3 |").substr(0, 41), "test, section A: flute has 6.000000 beats");
}

TEST(Score, AVoiceThatFollowsTheHarmonyMovesLittle) {
    const Score score =
        ReadScore("test",
                  "meter 4\nkey c major\nvoice pad strings low c4 high c5 tones 3\nsection A\n"
                  "chords | C | Am | F | G |\npad p holds\nplay A\n");
    // C and Am share two tones, which must be held.
    int before = 0, held = 0;
    for (const Note& note : score.Voices[0].Notes) {
        // A bar has 4 beats, so a longer note was held over a change of chord.
        held += note.Beats > 4;
        EXPECT_TRUE(score.ChordAt(note.Beat).Has(note.Pitch));
        before += note.Beat == 0;
    }
    EXPECT_EQ(before, 3);
    EXPECT_GE(held, 2);
}

TEST(Score, ALoopIsAsLongAsItsBarsAndTheSameEachTime) {
    const std::string text =
        "tempo 120\nmeter 2\nkey c major\nroom 0.5\nvoice harp harp low c4 high c5\nsection A\n"
        "chords | C | F |\nharp mf plays 1 2\nplay A\n";
    // The score is read anew for both performances, so that neither can lean on what the other
    // left behind.
    const Stereo first = Perform(ReadScore("test", text)), second = Perform(ReadScore("test", text));
    EXPECT_NEAR(double(first.Size()) / Rate, 2.045, 0.001);
    EXPECT_EQ(first.Left, second.Left);
}
