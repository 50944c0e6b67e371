// Valid and damaged clips, and how voices are mixed.

#include "engine/log.h"
#include "engine/scene.h"
#include "engine/sound/sound_output.h"
#include "engine/sound/sound_source.h"
#include "tests/engine/sound_folder.h"

#include <gtest/gtest.h>
#include <set>

namespace tidewake {
namespace {

struct SoundTest : testing::Test {
    static constexpr int FRAMES = SoundMixer::RATE / 10; // audio frames in the clip "Steady"

    SoundTest() {
        std::string wave = SoundFolder::Steady(0.1f);
        Files.Write("Steady.wav", wave);
        Files.Write("Cut.wav", wave.substr(0, 30));
        Files.Write("Noise.ogg", "OggS" + wave);
    }

    // Mixes this many audio frames, and returns the levels at some of them.
    std::vector<float> Mix(SoundMixer& mixer, size_t frames, std::initializer_list<size_t> places) {
        std::vector<StereoFrame> out(frames);
        mixer.Mix(out);
        std::vector<float> levels;
        for (size_t place : places) levels.push_back(std::round(out[place].Left * 100) / 100);
        return levels;
    }

    SoundFolder Files;
};

using Levels = std::vector<float>;

TEST_F(SoundTest, DamagedOrMissingClipsAreSilentAndLoggedOnce) {
    Scene scene;
    auto& source = NewChild<SoundSource>(scene.Root());
    for (const char* name : {"Cut", "Noise", "Nowhere"}) {
        LogCapture log;
        for (int i = 0; i < 3; ++i) source.SetClip(SoundClip::Load(name));
        source.Play();
        EXPECT_FALSE(source.IsPlaying()) << "This clip must not play: " << name;
        EXPECT_EQ(log.Count(LogLevel::Warning), 1) << log.Text();
    }
    const SoundClip* clip = SoundClip::Load("Steady");
    ASSERT_TRUE(clip);
    EXPECT_EQ(clip, SoundClip::Load("Steady"));
    EXPECT_NEAR(clip->Length(), 0.1f, 1e-4f);
    source.SetClip(clip);
    source.Play();
    EXPECT_TRUE(source.IsPlaying());
    source.Object().SetActive(false);
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(SoundTest, EachPlayingSoundFollowsItsOwnVolumePitchAndLoopSettings) {
    const SoundClip& clip = *SoundClip::Load("Steady");
    SoundMixer mixer;
    uint32_t one = mixer.Play(clip, {.Volume = 0.4f});
    uint32_t high = mixer.Play(clip, {.Volume = 0.2f, .Pitch = 2});
    uint32_t loop = mixer.Play(clip, {.Volume = 0.08f, .Loop = true});
    // The clip is at half the full level, and the mixer amplifies all sounds by 2.5.
    EXPECT_EQ(Mix(mixer, FRAMES * 3 / 4, {10, FRAMES / 2 - 10, FRAMES / 2 + 10}), (Levels{0.85f, 0.85f, 0.6f}));
    EXPECT_FALSE(mixer.IsPlaying(high));
    EXPECT_NEAR(mixer.Position(one), 0.075f, 0.001f);
    EXPECT_EQ(Mix(mixer, FRAMES, {10, FRAMES / 4 + 10}), (Levels{0.6f, 0.1f}));
    EXPECT_FALSE(mixer.IsPlaying(one));

    mixer.Change(loop, {.Volume = 0.4f, .Loop = true}); // changes gradually, to avoid a click
    EXPECT_EQ(Mix(mixer, FRAMES, {0, FRAMES / 2, FRAMES - 1}), (Levels{0.1f, 0.3f, 0.5f}));
    mixer.Stop(loop);
    EXPECT_FALSE(mixer.IsPlaying(loop));
    EXPECT_EQ(Mix(mixer, FRAMES, {FRAMES / 2, FRAMES - 1}), (Levels{0.25f, 0}));
}

TEST_F(SoundTest, ManySoundsPlayedTogetherStayBelowTheVolumeLimit) {
    const SoundClip& clip = *SoundClip::Load("Steady");
    SoundMixer mixer;
    for (int i = 0; i < 40; ++i) mixer.Play(clip, {});
    EXPECT_EQ(Mix(mixer, FRAMES / 2, {2, FRAMES / 4, FRAMES / 2 - 1}), (Levels{0.89f, 0.89f, 0.89f}));
}

TEST_F(SoundTest, SoundsOfAPauseAreNotHeardAfterwards) {
    Scene scene;
    SoundMixer& mixer = SoundOutput::Of(scene).Mixer();
    scene.SetPaused(true);
    const SoundClip& clip = *SoundClip::Load("Steady");
    uint32_t loop = mixer.Play(clip, {.Loop = true}), splash = mixer.Play(clip, {});
    scene.SetPaused(false);
    EXPECT_TRUE(mixer.IsPlaying(loop));
    EXPECT_FALSE(mixer.IsPlaying(splash));
}

TEST_F(SoundTest, ASoundWithSeveralRecordingsPlaysThemInTurn) {
    Files.Write("Splash.wav", SoundFolder::Steady(0.1f));
    Files.Write("Splash-2.wav", SoundFolder::Steady(0.2f));
    const SoundClip& clip = *SoundClip::Load("Splash");
    SoundMixer mixer;
    uint32_t first = mixer.Play(clip, {}), second = mixer.Play(clip, {}), loop = mixer.Play(clip, {.Loop = true});
    EXPECT_NEAR(mixer.Position(second), 0.1f, 1e-4f);
    Mix(mixer, FRAMES * 3 / 2, {});
    EXPECT_FALSE(mixer.IsPlaying(first));
    EXPECT_TRUE(mixer.IsPlaying(second));
    Mix(mixer, FRAMES, {});
    EXPECT_FALSE(mixer.IsPlaying(second));
    EXPECT_NEAR(mixer.Position(loop), 0.25f, 0.001f);
}

// Uses the game's own music, whose files say at which places it may start.
TEST(MusicTest, APieceOfMusicBeginsAtADifferentPointOfItsRecordingEachTime) {
    const SoundClip* music = SoundClip::Load("Ambiant/Water");
    ASSERT_TRUE(music);
    SoundMixer mixer;
    std::set<float> places;
    for (int i = 0; i < 3; ++i) places.insert(mixer.Position(mixer.Play(*music, {.Loop = true})));
    EXPECT_EQ(places.size(), 3u);
    EXPECT_EQ(*places.begin(), 0);
    EXPECT_LT(*places.rbegin(), music->Length() - 20);
}

TEST(MusicTest, TheLevelUpJingleAlternatesBetweenThreeTunes) {
    const SoundClip* jingle = SoundClip::Load("Jingles/LevelUp");
    ASSERT_TRUE(jingle);
    EXPECT_NEAR(jingle->TakeLength() * 3, jingle->Length(), 0.01f);
    SoundMixer mixer;
    for (int take = 0; take < 3; ++take) {
        uint32_t voice = mixer.Play(*jingle, {});
        EXPECT_NEAR(mixer.Position(voice), jingle->TakeLength() * float(take), 0.01f);
        std::vector<StereoFrame> heard(size_t((jingle->TakeLength() + 0.1f) * SoundMixer::RATE));
        mixer.Mix(heard);
        EXPECT_FALSE(mixer.IsPlaying(voice));
    }
}

}
}
