/*
 * Plays generated sine tones through the music manager, the sound settings and the one-shot
 * helpers, and checks how loud the result is after a given simulated time. SetUp builds an engine
 * and a manager and measures a reference tone, by which later readings are divided. Frames run in
 * HeardAfter alone, so the seconds of its calls add up, and the expected values follow from that
 * sum.
 */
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

// Each call makes a new Sound, so two tones of equal length still count as different clips where
// tests compare pointers. A step of 0.06 radians per sample is about 421 Hz, and the peak of 16000
// stays within 16 bits.
std::shared_ptr<engine::Sound> Tone(float seconds) {
    std::vector<int16_t> samples(static_cast<size_t>(44100 * seconds));
    for (size_t i = 0; i < samples.size(); ++i)
        samples[i] = static_cast<int16_t>(16000 * std::sin(static_cast<double>(i) * 0.06));
    return engine::Sound::Of(std::move(samples), 1, 44100);
}

// Tests have no sound output. A frame of 0.02 s mixes 0.02 s of sound, and the tests read how loud it is.
class SoundTest : public testing::Test {
  protected:
    void SetUp() override {
        engine::StartEngine();
        MakeManager();
        AudioUtil::PlayClip2D(Tone(0.2F), 1);
        // Full is still 1 here, so this stores the raw loudness in the middle of the tone. The 0.3
        // s after it outlast the tone's remaining 0.1 s, so a test starts in silence.
        Full = HeardAfter(0.1);
        HeardAfter(0.3);
    }
    void MakeManager() {
        engine::Object& object = engine::Object::Create("Music");
        // Inactive while it is put together, so that the manager becomes active with both sources
        // and the mixer groups already set.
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
    // The loudness after so many seconds; 1 is the loudness of a tone at full volume. Frames last 0.02 s,
    // since each frame advances a fade by 0.02 s, however long the frame takes.
    float HeardAfter(double seconds) const {
        // Adding 0.5 rounds to the nearest frame; the cast alone would lose a frame if the
        // quotient lands just below a whole number. 0.5 s gives 25 frames.
        for (int i = 0; i < static_cast<int>(seconds / 0.02 + 0.5); ++i)
            engine::World::Instance().Frame(0.02);
        return engine::SoundDevice::Loudness() / Full;
    }
    static constexpr float Near = 0.06F;
    MusicManager* Manager = nullptr;
    float Full = 1;
};

TEST_F(SoundTest, MusicFadesIntoTheNextAndASinglePieceGivesWayToTheLoop) {
    const auto loop = Tone(1), piece = Tone(2);
    Manager->CrossFade({loop, 1}, 1);
    EXPECT_NEAR(HeardAfter(0.5), 0.5F, Near);
    EXPECT_NEAR(HeardAfter(0.7), 1, Near);
    Manager->CrossFade({loop, 0.5F}, 1);  // the same clip goes on
    EXPECT_NEAR(HeardAfter(0.2), 0.5F, Near);
    Music once(piece, 1);
    once.Loop = false;
    engine::Clock::SetPause(0);  // music also plays while the game is paused
    Manager->PlayAtOnce(once);
    EXPECT_NEAR(HeardAfter(1.5), 1, Near);
    HeardAfter(2);
    EXPECT_EQ(Manager->CurrentLoopMusic.AudioClip, loop);
    EXPECT_NEAR(HeardAfter(0.2), 1, Near);  // the loop is back at volume 1, as in the first CrossFade
    engine::Clock::SetPause(1);
}

TEST_F(SoundTest, AQuickChangeOfScreensEndsWithTheMusicOfTheLast) {
    const auto menu = Tone(1), map = Tone(1), shop = Tone(1);
    const auto plays = [&](const auto& clip) { return Manager->CurrentLoopMusic.AudioClip == clip; };
    Manager->PlayAtOnce({menu, 1});
    engine::RoutineHandle toMap = Manager->FadeAndPlay({map, 1}, 1);
    EXPECT_NEAR(HeardAfter(0.5), 0.5F, Near);
    EXPECT_TRUE(toMap.IsRunning());
    Manager->FadeAndPlay({shop, 0.5F}, 1);
    EXPECT_FALSE(toMap.IsRunning());
    // The second change waits for its own full second: after 0.9 s the menu music is still
    // current, and after 1.2 s the shop's plays at its volume of 0.5.
    HeardAfter(0.9);
    EXPECT_TRUE(plays(menu));
    EXPECT_NEAR(HeardAfter(0.3), 0.5F, Near);
    EXPECT_TRUE(plays(shop));
    Manager->FadeAndPlay({map, 1}, 1);
    // A cross fade also cancels the change that waits. Otherwise the map would take over after 1
    // s, within the 1.5 s heard here.
    Manager->CrossFade({menu, 1}, 0.2F);
    HeardAfter(1.5);
    EXPECT_TRUE(plays(menu));
    EXPECT_NEAR(HeardAfter(0.1), 1, Near);

    Music stinger(Tone(1), 1);
    stinger.Loop = false;
    Manager->PlayAtOnce(stinger);
    // The stinger has 0.5 s left and the next fade takes 1 s, so the stinger's end, which brings
    // back the loop, falls into the wait and must not displace the map.
    HeardAfter(0.5);
    Manager->FadeAndPlay({map, 1}, 1);  // the stinger ends while this one waits
    HeardAfter(1.2);
    EXPECT_TRUE(plays(map));
}

TEST_F(SoundTest, MusicThatIsPlayedAgainAfterAFadeOutGoesOnWhereItIs) {
    const auto menu = Tone(9);
    Manager->PlayAtOnce({menu, 1});
    const auto restarts = [&] {
        return !Manager->AudioSource1->isPlaying() || Manager->AudioSource2->isPlaying();
    };
    Manager->FadeOut(0.5F);
    EXPECT_NEAR(HeardAfter(0.7), 0, Near);
    Manager->CrossFade({menu, 1}, 0.5F);
    EXPECT_NEAR(HeardAfter(0.7), 1, Near);
    Manager->FadeOut(1);
    EXPECT_NEAR(HeardAfter(0.5), 0.5F, Near);
    Manager->FadeAndPlay({menu, 1}, 1);
    // The rise starts from the 0.5 that is left and spreads the missing half over 1 s: 0.5 + 0.5 *
    // 0.5 = 0.75.
    EXPECT_NEAR(HeardAfter(0.5), 0.75F, Near);
    EXPECT_FALSE(restarts());
    Manager->FadeOut(0);
    EXPECT_NEAR(HeardAfter(0.1), 0, Near);
    Manager->FadeOut(1);  // a silent source does not fade in again
    EXPECT_NEAR(HeardAfter(0.1), 0, Near);
}

TEST_F(SoundTest, AmbienceIsSwitchedWithinASecondAlsoInAPause) {
    const auto volume = [&] { return Manager->MasterMixer->GetFloat("VolumeAmbience"); };
    engine::Clock::SetPause(0);
    Manager->SetMixerAmbienceVolume(-10);
    EXPECT_EQ(volume(), -10);
    Manager->SetMixerAmbienceEnabled(false);
    HeardAfter(0.5);
    // Halfway from -10 to -80 is -45. A frame moves the fade by 1.4, so the tolerance covers about
    // four frames.
    EXPECT_NEAR(volume(), -45, 6);
    Manager->SetMixerAmbienceEnabled(true);  // a new fade replaces the one that runs
    HeardAfter(1.1);
    EXPECT_EQ(volume(), -10);
    Manager->SetMixerAmbienceEnabled(false);
    HeardAfter(1.1);
    Manager->SetMixerAmbienceVolume(-5);
    EXPECT_EQ(volume(), -80);
    engine::Destroy(Manager->Host());
    MakeManager();  // the next scene has its own manager
    EXPECT_EQ(volume(), 0);
    engine::Clock::SetPause(1);
}

TEST_F(SoundTest, TheSoundOfABlowDependsOnWeaponAndBody) {
    auto& sounds = engine::Object::Create("Sounds").Add<SoundConfig>();
    auto& bones = engine::Object::Create("Bones").Add<SoundCollection>();
    bones.Sounds = {Tone(0.5F)};
    sounds.HammerOnBones = bones;
    EXPECT_EQ(sounds.GetAttackSound(AttackWeaponType::Hammer, AttackTargetBodyType::Bones), &bones);
    EXPECT_FALSE(sounds.GetAttackSound(AttackWeaponType::NA, AttackTargetBodyType::Bones));
    EXPECT_FALSE(sounds.GetAttackSound(AttackWeaponType::Sword, AttackTargetBodyType(6)));
    sounds.PlayAttackSound(AttackWeaponType::Hammer, AttackTargetBodyType::Bones, 0.3F);
    EXPECT_NEAR(HeardAfter(0.2), 0, Near);
    EXPECT_NEAR(HeardAfter(0.3), 1, Near);

    // The blow sounds from 0.3 to 0.8 s, and this wait ends at 1.0 s, so the GUI sounds are heard
    // alone.
    HeardAfter(0.5);
    GUISoundEffect effect;
    sounds.ButtonClick1 = {Tone(0.5F), 0.5F};
    effect.UseDefault = GUISoundEffect::DefaultSound::SliderHandleClick;
    SoundConfig::PlayGUISound(effect);
    EXPECT_NEAR(HeardAfter(0.1), 0, Near);
    effect.UseDefault = GUISoundEffect::DefaultSound::ButtonClick;
    SoundConfig::PlayGUISound(effect);
    EXPECT_NEAR(HeardAfter(0.1), 0.5F, Near);
}

TEST_F(SoundTest, ADelayPassesInGameTimeAndTheSoundInRealTime) {
    engine::Clock::SetSpeed(3);
    // At triple speed the delay of 0.9 s passes in 0.3 s, while the tone keeps its length of 1 s
    // and so sounds from 0.3 to 1.3 s. The readings fall at 0.2, 0.4, 1.2 and 1.5 s.
    AudioUtil::PlayClip2D(Tone(1), 1, 0.9F);
    EXPECT_NEAR(HeardAfter(0.2), 0, Near);
    EXPECT_NEAR(HeardAfter(0.2), 1, Near);
    EXPECT_NEAR(HeardAfter(0.8), 1, Near);
    EXPECT_NEAR(HeardAfter(0.3), 0, Near);
    engine::Clock::SetSpeed(1);
    engine::Clock::SetPause(0);
    AudioUtil::PlayClip2D(Tone(1), 1, 0.3F);
    EXPECT_NEAR(HeardAfter(2), 0, Near);
    engine::Clock::SetPause(1);
    EXPECT_NEAR(HeardAfter(0.5), 1, Near);
}

TEST_F(SoundTest, GroupsAreTurnedDownTogetherAndClipsEnd) {
    Manager->MasterMixer->SetFloat("VolumeSound", 0);
    AudioUtil::PlayClip2D(Tone(1), 1);
    const float full = HeardAfter(0.3);
    // -6.02 dB is a factor of 10^(-6.02/20), or 0.5.
    Manager->MasterMixer->SetFloat("VolumeSound", -6.02F);
    EXPECT_NEAR(HeardAfter(0.2), full / 2, full * 0.05F);
    Manager->MasterMixer->SetFloat("VolumeSound", -80);
    // By the same formula -80 would leave 0.0001; the test wants exact silence.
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
    // Beyond the clip's 1 s it is heard only because it loops.
    EXPECT_GT(HeardAfter(1.5), 0);
    Manager->SetMixerAmbienceEnabled(false);
    EXPECT_EQ(HeardAfter(1.3), 0);
    EXPECT_TRUE(wind.IsPlaying());
    wind.Host().SetActive(false);
    EXPECT_FALSE(wind.IsPlaying());
}

}  // namespace
