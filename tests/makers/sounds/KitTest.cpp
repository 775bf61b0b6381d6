/*
 * Checks the sound tools against values that follow from theory: loudness and peaks of plain
 * waves, mastering, the pitch of plucked strings and the round trip through an Ogg file. Sine
 * makes the test tones, and Beside measures how far a note is out of tune.
 */
#include "sounds/instruments/Plucked.h"
#include "sounds/kit/Level.h"
#include "sounds/kit/Loudness.h"
#include "sounds/kit/OggFile.h"

#include <gtest/gtest.h>

#include <cmath>
#include <complex>
#include <numbers>

using namespace sound;

namespace {

Samples Sine(double hz, double gain, double seconds) {
    Samples sine(SamplesIn(seconds));
    for (size_t i = 0; i < sine.size(); ++i)
        sine[i] = float(gain * std::sin(2 * std::numbers::pi * hz * double(i) / Rate));
    return sine;
}

// By how many cents a sound's pitch differs from `hz`, measured by the change of its phase.
double Beside(const Samples& sound, double hz) {
    const auto phase = [&](size_t from) {
        std::complex<double> sum = 0;
        for (size_t i = 0; i < 8192; ++i) {
            const double window = 0.5 - 0.5 * std::cos(2 * std::numbers::pi * double(i) / 8192);
            sum += window * sound[from + i] *
                   std::polar(1.0, -2 * std::numbers::pi * hz * double(from + i) / Rate);
        }
        return sum;
    };
    const double moved = std::arg(phase(6000) / phase(4000)) / (2 * std::numbers::pi);
    return 1200 * std::log2(1 + moved * Rate / 2000 / hz);
}

}  // namespace

TEST(Kit, LoudnessIsMeasuredAsTheStandardSays) {
    const Samples sine = Sine(997, FromDecibels(-20), 3);
    EXPECT_NEAR(Loudness({sine, sine}), -20, 0.1);
    // One silent channel halves the power, which is 3 decibels less.
    EXPECT_NEAR(Loudness({sine, Samples(sine.size())}), -23, 0.1);
    Samples half = sine;
    half.resize(sine.size() * 2);
    // A plain mean over the silent half would also lose 3 decibels and give -23.
    EXPECT_NEAR(Loudness({half, half}), -20, 0.4) << "silence does not count";
    // The peaks of this wave lie between the samples.
    Samples between(4000);
    for (size_t i = 0; i < between.size(); ++i) between[i] = i % 4 < 2 ? 0.5f : -0.5f;
    // The samples hit a sine of four samples a turn at 45 degrees from its zeros, so its peak is
    // 0.5 / 0.707 = 0.707.
    EXPECT_NEAR(TruePeak(between), 0.707, 0.03);
}

TEST(Kit, MasteringMeetsLoudnessAndCeiling) {
    Stereo sound{Sine(200, 0.1, 2), Sine(200, 0.1, 2)};
    // A short burst that peaks near 3, far above full scale. Raising the quiet rest to its
    // loudness would lift the burst too, so the ceiling has to be held separately.
    for (size_t i = 20000; i < 20400; ++i) sound.Left[i] *= 30;
    Master(sound, -16, false);
    EXPECT_NEAR(Loudness(sound), -16, 0.3);
    EXPECT_LT(TruePeak(sound.Left), FromDecibels(-1));
}

TEST(Kit, StringsAreInTune) {
    for (const double dull : {0.1, 0.35})
        for (const double hz : {82.4, 220.0, 987.8}) {
            // A new generator with the same seed for each note keeps the result repeatable.
            Chance chance(5);
            Samples note = Pluck({.Ring = 4, .Dull = dull}, hz, 0.7, chance);
            // Long enough for the 14192 samples that Beside reads.
            note.resize(20000);
            EXPECT_NEAR(Beside(note, hz), 0, 1) << hz << " Hz, " << dull;
        }
}

TEST(Kit, FilesKeepTheirLengthAndEqualSoundsGiveEqualFiles) {
    const Samples sine = Sine(440, 0.5, 0.777);
    const std::string file = EncodeOgg({&sine, &sine}, 0.5);
    // Anything drawn anew for each file, such as a random stream number, would break this.
    EXPECT_EQ(file, EncodeOgg({&sine, &sine}, 0.5));
    const std::vector<Samples> heard = DecodeOgg(file);
    ASSERT_EQ(heard.size(), 2u);
    // The decoded length must match to the sample, which also keeps the loop below in range.
    ASSERT_EQ(heard[1].size(), sine.size());
    double apart = 0;
    for (size_t i = 0; i < sine.size(); ++i) apart = std::max(apart, std::abs(double(heard[1][i]) - sine[i]));
    // The coding loses detail, so samples may differ, but by no more than a tenth of the wave's
    // height of 0.5.
    EXPECT_LT(apart, 0.05);
    EXPECT_THROW(DecodeOgg("no sound at all"), std::runtime_error);
}
