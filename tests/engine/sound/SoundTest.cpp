/*
 * Plays sounds through a device without output and judges them by the loudness it reports. Sound
 * progresses with the frames of the World: HeardAfter() runs steps of 0.05 seconds and then reads
 * the loudness. The tests place these readings just before and just after the moment at which a
 * sound should start, loop or end. Clips are either the long file, which is read while it plays,
 * or sine tones that Tone() makes in memory.
 */
#include "engine/app/Engine.h"
#include "engine/core/Object.h"
#include "engine/core/World.h"
#include "engine/scene/Camera.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/SoundDevice.h"
#include "support/ExpectedLog.h"

#include <cmath>

namespace engine {
namespace {

// Sounds play without an output. The tests read how loud they are.
class SoundTest : public testing::Test {
  protected:
    void SetUp() override {
        StartEngine();
        SoundDevice::UseSilence();
    }
    void TearDown() override { ResetEngine(); }
    // The added 0.5 rounds to the nearest whole frame. Without it, a product that lands just below
    // a whole number would lose a frame.
    static float HeardAfter(double seconds) {
        for (int i = 0; i < static_cast<int>(seconds * 20 + 0.5); ++i) World::Instance().Frame(0.05);
        return SoundDevice::Loudness();
    }
    // Makes a sine of about 421 Hz at roughly half of full volume. The samples of the channels
    // alternate, and the whole-number division i / channels gives all channels of one moment the
    // same value.
    static std::shared_ptr<Sound> Tone(float seconds, size_t channels = 1) {
        std::vector<int16_t> samples(static_cast<size_t>(44100 * seconds) * channels);
        for (size_t i = 0; i < samples.size(); ++i)
            samples[i] = static_cast<int16_t>(16000 * std::sin(static_cast<double>(i / channels) * 0.06));
        return Sound::Of(std::move(samples), static_cast<int>(channels), 44100);
    }
};

TEST_F(SoundTest, ALongSoundIsReadWhileItPlaysAndLoopsWithoutAPause) {
    auto& source = Object::Create("Music").Add<AudioSource>();
    source.Clip = Sound::Load("sounds/long_tone");
    EXPECT_NEAR(source.Clip->Length(), 7, 0.01F);
    ASSERT_TRUE(source.Clip->IsLong());
    source.Play();
    const float full = HeardAfter(1);
    // After 1 + 5.8 = 6.8 of the 7 seconds the sound still plays; 0.6 seconds later it must be
    // over and silent.
    HeardAfter(5.8);
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_EQ(HeardAfter(0.6), 0);
    EXPECT_FALSE(source.IsPlaying());
    source.Loop = true;
    source.Play();
    HeardAfter(6.7);
    // The frames run from 6.7 to 7.3 seconds and so cross the seam at 7. Reading after each frame
    // would reveal even a short gap.
    for (int frame = 0; frame < 12; ++frame) EXPECT_NEAR(HeardAfter(0.05), full, full * 0.1F);
}

TEST_F(SoundTest, LongAndLoopingSoundsGoOnAtAnotherOutput) {
    auto& music = Object::Create("Music").Add<AudioSource>();
    music.Clip = Sound::Load("sounds/long_tone");
    auto& bell = Object::Create("Bell").Add<AudioSource>();
    bell.Clip = Tone(3);
    auto& fire = Object::Create("Fire").Add<AudioSource>();
    fire.Clip = Tone(0.5F);
    fire.Loop = true;
    // Lets one source be heard by muting the others. They keep running, so each call moves all
    // three on by 0.2 seconds.
    const auto heardAlone = [&](AudioSource& source) {
        for (AudioSource* each : {&music, &bell, &fire}) each->Volume = each == &source ? 1.F : 0.F;
        return HeardAfter(0.2);
    };
    for (AudioSource* each : {&music, &bell, &fire}) each->Play();
    const float musicBefore = heardAlone(music), fireBefore = heardAlone(fire);
    EXPECT_GT(heardAlone(bell), 0.1F);
    HeardAfter(1.4);
    // Two seconds have passed. The long music and the looping fire go on at the new output, but
    // the bell, a short sound played once, ends although it had a second left.
    SoundDevice::Reopen();
    EXPECT_NEAR(heardAlone(music), musicBefore, 0.01F);
    EXPECT_NEAR(heardAlone(fire), fireBefore, 0.01F);
    EXPECT_FALSE(bell.IsPlaying());
    EXPECT_TRUE(music.IsPlaying());
    // The music is now at 2 + 0.4 + 5 = 7.4 seconds and has ended. Had it begun anew at the other
    // output, it would be at 5.4 and still playing.
    HeardAfter(5);
    EXPECT_FALSE(music.IsPlaying()) << "it has gone on where it was";
    fire.Loop = false;
    HeardAfter(0.6);
    EXPECT_FALSE(fire.IsPlaying());
    bell.Play();
    EXPECT_GT(heardAlone(bell), 0.1F);
}

TEST_F(SoundTest, OnlySoundsWithAPlaceAreQuieterFromAfar) {
    Object::Create("Ear").Add<Camera>().IsMain = true;
    Object& bird = Object::Create("Bird");
    auto& source = bird.Add<AudioSource>();
    source.Clip = Tone(5);
    source.Play();
    // With a Blend of 0 the distance has no effect, so the loudness measured here serves as the
    // reference. A Blend of 1 makes the place count fully, and the main camera is the ear.
    bird.Transform().SetPosition({0, 0, 20});
    const float everywhere = HeardAfter(0.2);
    source.Blend = 1;
    EXPECT_LT(HeardAfter(0.2), everywhere / 4);
    bird.Transform().SetPosition({0, 0, 0.5F});
    EXPECT_GT(HeardAfter(0.2), everywhere / 2);
    source.Blend = 0;
    EXPECT_NEAR(HeardAfter(0.2), everywhere, everywhere * 0.05F);
}

TEST_F(SoundTest, OneChannelIsAsLoudAsTwo) {
    auto& source = Object::Create("Horn").Add<AudioSource>();
    float heard[2]{};
    // The number of channels, 1 or 2, also picks the slot in which the loudness is kept.
    for (const size_t channels : {1, 2}) {
        source.Clip = Tone(1, channels);
        source.Play();
        heard[channels - 1] = HeardAfter(0.5);
    }
    EXPECT_NEAR(heard[0], heard[1], 0.01F);
}

// A sine wave at full volume has a loudness of 0.71; anything louder would be clipped.
TEST_F(SoundTest, TwelveSoundsAtOnceDoNotClip) {
    for (int i = 0; i < 12; ++i) {
        auto& source = Object::Create("Drum").Add<AudioSource>();
        source.Clip = Tone(1);
        source.Play();
    }
    // Twelve equal tones of 16000 add up to 192000, almost six times what 16 bits can hold. Plain
    // clipping would flatten the wave and push its loudness towards 1.
    EXPECT_NEAR(HeardAfter(0.5), 0.7F, 0.03F);
}

TEST_F(SoundTest, ASoundAfterALongSuspensionPlaysForItsUsualTime) {
    auto& source = Object::Create("Bell").Add<AudioSource>();
    // One frame of an hour passes before the sound begins. Its two seconds must count from Play():
    // at 1.5 it still plays, at 2.1 it is over.
    World::Instance().Frame(3600);
    source.Clip = Tone(2);
    source.Play();
    HeardAfter(1.5);
    EXPECT_TRUE(source.IsPlaying());
    HeardAfter(0.6);
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(SoundTest, ADelayedSoundMayLoseItsClip) {
    auto& source = Object::Create("Horn").Add<AudioSource>();
    source.Clip = Tone(1);
    source.PlayDelayed(0.2F);
    EXPECT_EQ(HeardAfter(0.1), 0);
    // A sound that waits for its delay already counts as playing, though nothing is heard. If its
    // clip is gone when the 0.2 seconds are over, it ends silently.
    EXPECT_TRUE(source.IsPlaying());
    source.Clip = nullptr;
    EXPECT_EQ(HeardAfter(0.3), 0);
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(SoundTest, AMissingSoundIsSilentAndLogged) {
    Object& object = Object::Create("Fire");
    // The object is inactive while the source gets its clip and PlayOnAwake, so that activating it
    // is what starts the sound.
    object.SetActive(false);
    auto& source = object.Add<AudioSource>();
    source.Clip = Sound::Load("sounds/nowhere");
    source.PlayOnAwake = true;
    object.SetActive(true);
    EXPECT_TRUE(ExpectedLog::Has("There is no sound sounds/nowhere"));
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_EQ(HeardAfter(0.3), 0);
    EXPECT_FALSE(source.IsPlaying());
}

}  // namespace
}  // namespace engine
