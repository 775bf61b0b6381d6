#include "engine/app/Engine.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/World.h"
#include "engine/sound/SoundDevice.h"
#include "foundation/sound/AudioSourceZQ.h"
#include "foundation/sound/AudioUtil.h"
#include "foundation/sound/MusicManager.h"
#include "foundation/sound/SoundConfig.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

std::shared_ptr<engine::Sound> Tone(float seconds) {
    std::vector<int16_t> samples(static_cast<size_t>(44100 * seconds));
    for (size_t i = 0; i < samples.size(); ++i)
        samples[i] = static_cast<int16_t>(16000 * std::sin(static_cast<double>(i) * 0.06));
    return engine::Sound::Of(std::move(samples), 1, 44100);
}

// Everything is heard by the test, frame by frame.
class SoundTest : public testing::Test {
  protected:
    void SetUp() override {
        engine::StartEngine();
        engine::Object& object = engine::Object::Create("Music");
        object.SetActive(false);
        Manager = &object.Add<MusicManager>();
        for (auto source : {&MusicManager::AudioSource1, &MusicManager::AudioSource2}) {
            engine::Object& child = engine::Object::Create("Source", &object);
            child.Add<engine::AudioSource>().Group = engine::AudioMixer::Group::Load("main/Music");
            Manager->*source = child.Add<AudioSourceZQ>();
        }
        Manager->MasterMixer = engine::AudioMixer::Load("main");
        Manager->AmbienceMixerGroup = Manager->MasterMixer->Find("Ambience");
        Manager->SoundEffectMixerGroup = Manager->MasterMixer->Find("Sound");
        object.SetActive(true);
    }
    void TearDown() override {
        for (const char* volume : {"VolumeMusic", "VolumeSound", "VolumeAmbience"})
            engine::AudioMixer::Load("main")->SetFloat(volume, 0);
        engine::ResetEngine();
    }
    static float HeardAfter(double seconds) {
        for (int i = 0; i < static_cast<int>(seconds * 20 + 0.5); ++i) engine::World::Instance().Frame(0.05);
        return engine::SoundDevice::Loudness();
    }
    MusicManager* Manager = nullptr;
};

TEST_F(SoundTest, MusicFadesIntoTheNextAndASinglePieceGivesWayToTheLoop) {
    const auto loop = Tone(1), piece = Tone(2);
    Manager->CrossFade({loop, 1}, 1);
    const float half = HeardAfter(0.5), full = HeardAfter(0.7);
    EXPECT_GT(half, 0.02F);
    EXPECT_LT(half, full * 0.7F);
    Manager->CrossFade({loop, 0.5F}, 1);  // the same clip goes on
    EXPECT_NEAR(HeardAfter(0.2), full / 2, full * 0.05F);
    Music once(piece, 1);
    once.Loop = false;
    engine::Clock::SetPause(0);  // real time counts
    Manager->PlayAtOnce(once);
    EXPECT_NEAR(HeardAfter(1.5), full, full * 0.05F);
    HeardAfter(2);
    EXPECT_EQ(Manager->CurrentLoopMusic.AudioClip, loop);
    EXPECT_NEAR(HeardAfter(0.2), full, full * 0.05F) << "as it was first asked for";
    engine::Clock::SetPause(1);
}

TEST_F(SoundTest, GroupsAreTurnedDownTogetherAndClipsEnd) {
    Manager->MasterMixer->SetFloat("VolumeSound", 0);
    AudioUtil::PlayClip2D(Tone(1), 1);
    const float full = HeardAfter(0.3);
    Manager->MasterMixer->SetFloat("VolumeSound", -6.02F);
    EXPECT_NEAR(HeardAfter(0.2), full / 2, full * 0.05F);
    Manager->MasterMixer->SetFloat("VolumeSound", -80);
    EXPECT_EQ(HeardAfter(0.2), 0);
    HeardAfter(1);
    EXPECT_FALSE(engine::Object::FindActive("TempAudio"));
    EXPECT_EQ(AudioUtil::PlayClipAt(nullptr, {0, 0, 0}, 1), nullptr);

    Manager->MasterMixer->SetFloat("VolumeSound", 0);
    auto& wind = AudioUtil::MakeAudioSource(Manager->Host(), "Wind");
    wind.Clip = Tone(1);
    wind.Loop = true;
    Manager->AddToAmbienceGroup(wind.Host());
    wind.Play();
    EXPECT_GT(HeardAfter(1.5), 0);
    Manager->SetMixerAmbienceEnabled(false);
    EXPECT_EQ(HeardAfter(1.3), 0);
    EXPECT_TRUE(wind.IsPlaying());
    wind.Host().SetActive(false);
    EXPECT_FALSE(wind.IsPlaying());
}

}  // namespace
