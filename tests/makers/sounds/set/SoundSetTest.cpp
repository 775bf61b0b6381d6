// Listens to the finished files as they lie in the build.
#include "common/Canvas.h"
#include "sounds/effects/Effect.h"
#include "sounds/kit/Filter.h"
#include "sounds/kit/Loudness.h"
#include "sounds/kit/OggFile.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numeric>
#include <regex>
#include <set>

using namespace sound;

namespace {

const std::filesystem::path Made = SOURCE_DIR "/build/content";

std::vector<Samples> Hear(const std::filesystem::path& file) { return DecodeOgg(art::ReadWhole(file)); }

std::vector<std::filesystem::path> FilesIn(const std::string& folder) {
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::directory_iterator(Made / folder))
        files.push_back(entry.path());
    return files;
}

// The names in the first column of the table in README.md; "hit_1..3" gives three names.
std::set<std::string> NamesInTable() {
    // The text must outlive the loop, since the regex iterators point into it.
    const std::string text = art::ReadWhole(SOURCE_DIR "/content/makers/sounds/README.md");
    std::set<std::string> names;
    // In a name, group 1 is matched as short as possible, so that a number at the end falls to
    // group 3 and the end of a range to group 5. "hit_1..3" gives "hit", 1 and 3.
    const std::regex row("\n\\| (`[^|]*`) \\|"), name("`([a-z_]+?)(_(\\d)(\\.\\.(\\d))?)?`");
    const size_t table = text.find("| file |");
    for (std::sregex_iterator at(text.begin() + long(table), text.end(), row), end; at != end; ++at) {
        // The cell is copied into a string of its own because the inner iterator keeps pointers
        // into it. One cell may hold several names.
        const std::string cell = (*at)[1];
        for (std::sregex_iterator n(cell.begin(), cell.end(), name); n != end; ++n) {
            if (!(*n)[3].matched)
                names.insert((*n)[1]);
            else
                for (int take = std::stoi((*n)[3]); take <= std::stoi((*n)[(*n)[5].matched ? 5 : 3]); ++take)
                    names.insert((*n)[1].str() + "_" + std::to_string(take));
        }
    }
    return names;
}

// How sharply a loop's wave bends at its seam, compared with the sharpest bend nearby.
double Jump(const Samples& loop) {
    const size_t size = loop.size();
    const auto turn = [&](size_t i) {
        // The second difference is 0 on a straight line and grows with a kink. The remainders wrap
        // the index around, so that the last sample is the neighbour of the first.
        return std::abs(loop[(i + 1) % size] - 2 * loop[i % size] + loop[(i + size - 1) % size]);
    };
    // The floor keeps a quiet loop from dividing by almost nothing. If silence met a level of 0.1
    // at the seam, the result would be 0.1 / 0.0005 = 200.
    float nearby = 0.0005f;
    // Starting at 2 leaves out the two bends that span the seam, which would otherwise be compared
    // with themselves.
    for (size_t i = 2; i < SamplesIn(0.2); ++i) nearby = std::max({nearby, turn(i), turn(size - 1 - i)});
    return std::max(turn(0), turn(size - 1)) / nearby;
}

// By how many dB the recordings of a sound differ, on average over the thirds of octaves from 200 to 5000 Hz.
// A recording that is only louder does not differ.
double Difference(const std::string& name, int takes) {
    // One row for each recording, with 14 bands from 200 Hz up to about 4032 Hz. At least two
    // recordings are needed, or there is no pair to divide by below.
    std::vector<std::vector<double>> spectra;
    for (int take = 1; take <= takes; ++take) {
        const Samples sound = Hear(Made / "shipped/sounds" / (name + "_" + std::to_string(take) + ".ogg"))[0];
        std::vector<double>& bands = spectra.emplace_back();
        for (double hz = 200; hz < 5000; hz *= std::exp2(1.0 / 3)) {
            // The filter works in place, so each band starts from a fresh copy of the sound.
            Samples band = sound;
            BandPass(band, hz, 4.3);
            // The sum of squares starts at 1e-9 so that a silent band gives -90 dB instead of the
            // logarithm of 0.
            bands.push_back(10 *
                            std::log10(std::inner_product(band.begin(), band.end(), band.begin(), 1e-9)));
        }
        // A change of volume moves all bands by the same number of dB, and taking away the mean
        // cancels it. What stays is the shape of the spectrum.
        const double mean = std::accumulate(bands.begin(), bands.end(), 0.0) / double(bands.size());
        for (double& band : bands) band -= mean;
    }
    double sum = 0;
    int count = 0;
    // Each pair is compared once: three recordings give 3 pairs of 14 bands, so the sum is divided
    // by 42.
    for (size_t one = 0; one < spectra.size(); ++one)
        for (size_t other = one + 1; other < spectra.size(); ++other)
            for (size_t band = 0; band < spectra[one].size(); ++band, ++count)
                sum += std::abs(spectra[one][band] - spectra[other][band]);
    return sum / count;
}

}  // namespace

TEST(SoundSet, RecordingsOfACryDifferAsMuchAsThoseOfABlow) {
    // The yardstick is taken from the set itself, so the limit for the cries moves whenever the
    // recordings of this blow change.
    const double blow = Difference("hit_sword_metal", 3);
    for (const auto& [cry, takes] :
         {std::pair("hurt_human", 3), {"hurt_beast", 3}, {"die_human", 2}, {"die_beast", 2}})
        EXPECT_GE(Difference(cry, takes), blow) << cry;
}

TEST(SoundSet, TheTableNamesEveryFileAndNoOther) {
    std::set<std::string> files;
    for (const char* folder : {"shipped/sounds", "shipped/music", "bundles/music"})
        for (const auto& file : FilesIn(folder)) files.insert(file.stem());
    // Comparing whole sets catches both a file that the table lacks and a row without a file.
    EXPECT_EQ(NamesInTable(), files);
}

TEST(SoundSet, ShortSoundsAreAsLoudAsTheirGroupAndEndInSilenceUnlessTheyLoop) {
    for (const Effect& effect : AllEffects()) {
        SCOPED_TRACE(effect.Name);
        const std::vector<Samples> channels = Hear(Made / "shipped/sounds" / (effect.Name + ".ogg"));
        // This must stop the test on failure, since the lines below read channel 0.
        ASSERT_EQ(channels.size(), 1u);
        EXPECT_NEAR(LoudestMoment(channels[0]), effect.Loudness, 1);
        EXPECT_LT(TruePeak(channels[0]), 1);
        // A loop may end at any level as long as it runs smoothly into its start, but a sound
        // played once would click if it broke off away from zero.
        if (effect.Loop)
            EXPECT_LT(Jump(channels[0]), 2);
        else
            EXPECT_LT(std::abs(channels[0].back()), 0.01);
    }
}

TEST(SoundSet, MusicIsAsLoudAsItsKindAndLoopsWithoutAJump) {
    for (const char* folder : {"shipped/music", "bundles/music"})
        for (const auto& file : FilesIn(folder)) {
            SCOPED_TRACE(file);
            const std::vector<Samples> channels = Hear(file);
            ASSERT_EQ(channels.size(), 2u);
            const bool ambience = file.stem().string().starts_with("ambience");
            const double seconds = double(channels[0].size()) / Rate;
            // Pieces of up to 30 s are played once. They are quieter, since screens turn down only the loops.
            const bool isLoop = seconds > 30;
            const bool overMusic = file.stem() == "stinger_combat" || file.stem() == "stinger_victory";
            // The order of the cases matters: a long ambience is also a loop, and must be held to
            // -27 rather than -16.
            EXPECT_NEAR(Loudness({channels[0], channels[1]}),
                        ambience    ? -27
                        : isLoop    ? -16
                        : overMusic ? -23
                                    : -20,
                        0.5);
            for (const Samples& channel : channels) {
                EXPECT_LT(TruePeak(channel), 1);
                if (isLoop)
                    EXPECT_LT(Jump(channel), 2);
                else
                    EXPECT_LT(std::abs(channel.back()), 0.01);
            }
            EXPECT_LT(seconds, 120);
        }
}

// A loop that ends loud and begins softly seems to break off each time.
TEST(SoundSet, ALoopBeginsAboutAsLoudAsItEnds) {
    for (const auto& file : FilesIn("bundles/music")) {
        const std::vector<Samples> channels = Hear(file);
        const size_t part = SamplesIn(4);
        Stereo end, start;
        // Pairs each side of the stereo sound with its channel number, so that one body fills left
        // and right. The piece must last at least 4 s.
        for (const auto& [side, channel] : {std::pair(&Stereo::Left, 0U), std::pair(&Stereo::Right, 1U)}) {
            const Samples& whole = channels[channel];
            (end.*side).assign(whole.end() - long(part), whole.end());
            (start.*side).assign(whole.begin(), whole.begin() + long(part));
        }
        EXPECT_NEAR(Loudness(start), Loudness(end), 6) << file;
    }
}

// Compares effects with the music at the volume that the battle screen gives it.
TEST(SoundSet, BlowsAreHeardThroughTheMusic) {
    // The volume is read from the screen's own file, so that a change there is tested against the
    // effects without touching this test.
    const std::string screen =
        art::ReadWhole(SOURCE_DIR "/assets/templates/screens/battle/panel/PanelInGame.xml");
    std::smatch volume;
    ASSERT_TRUE(std::regex_search(screen, volume, std::regex("MusicVolume=\"([0-9.]+)\"")));
    double music = -99;
    for (const auto& file : FilesIn("bundles/music"))
        if (file.stem().string().starts_with("battle_")) {
            const std::vector<Samples> channels = Hear(file);
            // The loudest of the battle pieces counts, as an effect must be heard over whichever
            // is playing.
            music = std::max(music, MedianMoment({channels[0], channels[1]}));
        }
    // A factor on the wave becomes a sum in decibels.
    music += ToDecibels(std::stod(volume[1]));
    std::printf("the music of battles: %.1f LUFS\n", music);
    // The number is the least distance to the music in dB: hits must stand 6 above it, while steps
    // may lie up to 6 below. Sounds whose names begin otherwise are not compared.
    const std::pair<const char*, double> above[]{{"hit_", 6}, {"swing_", 0}, {"shot_", 0},   {"hurt_", 0},
                                                 {"die_", 0}, {"cast_", 0},  {"impact_", 0}, {"walk_", -6}};
    for (const auto& file : FilesIn("shipped/sounds"))
        for (const auto& [group, least] : above)
            if (file.stem().string().starts_with(group)) {
                EXPECT_GT(LoudestMoment(Hear(file)[0]), music + least) << file;
            }
}
