// How sound sources are reused, and how one piece of music replaces another.

#include "common/music_manager.h"
#include "engine/log.h"
#include "engine/scene.h"
#include "tests/engine/sound_folder.h"

#include <gtest/gtest.h>

namespace tidewake {
namespace {

struct SoundPlayerTest : testing::Test {
    SoundPlayerTest() {
        std::string wave = SoundFolder::Steady(60);
        for (const char* name : {"Splash.wav", "Ambiant/Day.wav", "Ambiant/Rain.wav"}) Files.Write(name, wave);
    }

    // Lists the volumes of all sources below the component in hundredths, oldest source first. A dash marks sources
    // that don't play.
    std::string Volumes(const Component& below) {
        std::string text;
        below.Object().ForEachBelow<SoundSource>([&](const SoundSource& source) {
            text += std::to_string(std::lround(source.Volume() * 100)) + (source.IsPlaying() ? " " : "- ");
        });
        return text;
    }
    void Run(float seconds) {
        for (float t = 0; t < seconds; t += 0.25f) TestScene.RunFrame(0.25f);
    }

    SoundFolder Files;
    Scene TestScene;
};

TEST_F(SoundPlayerTest, ANewSoundReplacesAnOlderSoundIfSixteenArePlaying) {
    auto& player = NewChild<SoundPlayer>(TestScene.Root());
    const SoundClip* clip = SoundClip::Load("Splash");
    player.RefreshVolume(0.5f);
    for (int i = 0; i < 16; ++i) player.PlayClip(clip, float(i) / 50, 0);
    EXPECT_EQ(Volumes(player), "0 1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 ");
    player.PlayClip(clip, 1, 1);
    player.PlayClip(nullptr, 1.98f, 1); // a null clip plays nothing, but still uses a source
    player.PlayClipAtPitch(clip, 1.96f, 1);
    EXPECT_EQ(Volumes(player), "0 1 2 50 4 5 6 99- 8 9 10 98 12 13 14 15 ");
}

TEST_F(SoundPlayerTest, FadesFromOnePieceOfMusicToTheNext) {
    auto& music = NewChild<MusicManager>(TestScene.Root()).Setup(0.5f);
    AudioClipSettings day("Ambiant/Day"), rain("Ambiant/Rain");
    music.Play(day);
    EXPECT_EQ(Volumes(music), "0 ");
    Run(1);
    EXPECT_EQ(Volumes(music), "25 ");
    music.SetVolume(0.8f); // also applies to a fade that is in progress
    Run(2);
    EXPECT_EQ(Volumes(music), "80 ");

    music.Play(rain);
    music.Play(rain);
    EXPECT_EQ(Volumes(music), "80 0 ");
    Run(0.5f);
    EXPECT_EQ(Volumes(music), "40 20 ");
    Run(1);
    EXPECT_EQ(Volumes(music), "60 ");

    {
        LogCapture log;
        music.Play(AudioClipSettings("Ambiant/Snow"));
        EXPECT_EQ(log.Text(), "W Unable to load music : Ambiant/Snow\n");
    }
    Run(1);
    EXPECT_EQ(Volumes(music), "80 ");

    day.Fade = false;
    day.Volume = 0.5f;
    music.Play(day); // starts without a fade
    EXPECT_EQ(Volumes(music), "80 40 ");
    music.SetVolume(0);
    music.Stop();
    Run(0.25f);
    EXPECT_EQ(Volumes(music), "0 ");
    Run(1);
    EXPECT_EQ(Volumes(music), "");
}

TEST_F(SoundPlayerTest, PlayingANewSoundOnAFadingSoundSourceEndsTheFade) {
    auto& player = NewChild<SoundPlayer>(TestScene.Root());
    const SoundClip* clip = SoundClip::Load("Splash");
    int cleaned = 0;
    SoundSource& source = player.FadeClip(clip, 1, 0, 1, [&] { ++cleaned; });
    Run(0.5f);
    player.PlayClip(source, clip, 0.7f);
    EXPECT_EQ(cleaned, 1);
    Run(2);
    EXPECT_FLOAT_EQ(source.Volume(), 0.7f);
    player.FadeClip(source, clip, 1, 0, 1, [&] { ++cleaned; });
    SoundPlayer::DestroyAudioSource(&source);
    Run(0.5f);
    EXPECT_EQ(cleaned, 2);
}

}
}
