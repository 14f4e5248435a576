/*
 * Plays short silent files through the audio service and its dispatcher and checks what sounds,
 * what is muted and how loud the groups are. An event names a clip, or uses its own name if the
 * clip is empty, and belongs to a group. Muting, solo, presets and fades then work on groups, and
 * the tests check that they can be undone, even if requested twice.
 */
#include <gtest/gtest.h>
#include <sndfile.hh>

#include "core/audio/middleware_audio_service.h"
#include "core/audio/multiple_audio_trigger_dispatcher.h"
#include "engine/base/files.h"
#include "engine/base/log.h"

namespace Velmora {
namespace {

using enum NamedAudioGroup;

struct Sounds : testing::Test {
    Sounds() {
        // Others may have left something playing.
        engine::Audio::Close();
        // The folder has to exist before the two files are written into it.
        std::filesystem::create_directories(folder / "sounds");
        WriteSilence("loop.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16);
        WriteSilence("song.ogg", SF_FORMAT_OGG | SF_FORMAT_VORBIS);
        engine::Folders::Set(folder, {}, {});
    }
    ~Sounds() override {
        // Closed before the folder is removed, so that no sound is still being read from it. The
        // service is destroyed only after this body.
        engine::Audio::Close();
        std::filesystem::remove_all(folder);
    }
    // Writes 44100 samples on one channel at 44100 Hz, exactly one second. The handle is a
    // temporary, so the file is complete and closed when the statement ends.
    void WriteSilence(const char* name, int format) {
        SndfileHandle((folder / "sounds" / name).string(), SFM_WRITE, format, 1, 44100)
            .write(std::vector<float>(44100).data(), 44100);
    }
    // One entry for each group, in the order of k_allAudioGroups, so that whole states can be
    // compared.
    std::vector<bool> Muted() {
        std::vector<bool> muted;
        for (const NamedAudioGroup group : k_allAudioGroups) muted.push_back(service.IsGroupMuted(group));
        return muted;
    }

    const engine::Path folder = engine::Path(testing::TempDir()) / "audio_test";
    // "theme" and "jingle" share the clip "song" but differ in group, and "jingle" doesn't loop.
    // The service keeps a pointer to these settings, so they are declared before it.
    const AudioEventSettings settings{{{"song", {"", Music, true, 0.5f}},
                                       {"theme", {"song", Music, true, 1}},
                                       {"loop", {"", Sfx, true, 1}},
                                       {"jingle", {"song", Sfx, false, 1}}},
                                      {{"Quiet", {{Music, 0.5f}}}},
                                      0};
    MiddlewareAudioService service{&settings};
    AudioDispatcher dispatcher{service};
};

TEST_F(Sounds, EventsPlayTheirSoundInTheirGroup) {
    dispatcher.Play("theme");
    EXPECT_TRUE(dispatcher.IsPlayingAudio(Music));
    EXPECT_FALSE(dispatcher.IsPlayingAudio(Sfx));
    EXPECT_TRUE(service.IsPlayingClip("song"));
    EXPECT_EQ(service.TryGetClipNameForEventName("theme"), "song");
    dispatcher.StopSound("theme");
    EXPECT_FALSE(dispatcher.IsPlayingAudio(Music));
    engine::LogCapture log;
    // Stopping what isn't playing is reported in the log but does no harm.
    dispatcher.StopSound("theme");
    EXPECT_TRUE(log.Has("theme is not playing, so can't be stopped."));
    EXPECT_EQ(service.TryGetClipNameForEventName("nothing"), std::nullopt);
}

TEST_F(Sounds, LengthsAreKnownWithoutADevice) {
    EXPECT_EQ(engine::Audio::Length("loop"), 1);
    EXPECT_EQ(engine::Audio::Length("song"), 1);
    engine::LogCapture log;
    // Only the first four bytes of an Ogg file: the length is 0 and the log names the file.
    engine::Files::Write(folder / "sounds" / "torn.ogg", "OggS");
    EXPECT_EQ(engine::Audio::Length("torn"), 0);
    EXPECT_TRUE(log.Has("torn.ogg: expected a sound, found something else"));
}

// Silence isn't counted: after two calls to mute, one to unmute restores the state from before,
// with the music still muted by the player. Another one changes nothing.
TEST_F(Sounds, AnAdvertsSilenceGivesBackThePlayersChoice) {
    dispatcher.MuteGroup(Music, true);
    const auto before = Muted();
    dispatcher.MuteGameAudio();
    dispatcher.MuteGameAudio();
    EXPECT_EQ(Muted(), std::vector<bool>(6, true));
    dispatcher.UnmuteGameAudio();
    EXPECT_EQ(Muted(), before);
    dispatcher.UnmuteGameAudio();
    EXPECT_EQ(Muted(), before);
}

TEST_F(Sounds, ASoloEndsWithTheSoundsThatWereOn) {
    service.SetSoloGroup(Dialog, true);
    EXPECT_EQ(Muted(), (std::vector<bool>{false, true, false, true, true, true}));
    EXPECT_TRUE(service.IsGroupMuted(Sfx));
    // Starting the solo again must not take its own mutes for the state to return to; otherwise
    // the groups would stay muted after its end.
    service.SetSoloGroup(Dialog, true);
    service.SetSoloGroup(Dialog, false);
    EXPECT_EQ(Muted(), std::vector<bool>(6, false));
}

// The preset halves the music and counts twice, 0.5 * 0.5 = 0.25. Fading is a factor of its own,
// so removing a preset during silence leaves the volume at 0, and the last removal gives back
// exactly 1.
TEST_F(Sounds, PresetsAndFadesMultiply) {
    service.AddPreset("Quiet");
    service.AddPreset("Quiet");
    EXPECT_FLOAT_EQ(engine::Audio::GroupVolume("Music"), 0.25f);
    service.FadeOutMusic(0);
    service.RemovePreset("Quiet");
    EXPECT_EQ(engine::Audio::GroupVolume("Music"), 0);
    service.FadeInMusic(0);
    service.RemovePreset("Quiet");
    EXPECT_EQ(engine::Audio::GroupVolume("Music"), 1);
}

// Both sounds last one second. At 0.4 s both go on; 1.4 s lies behind the end of "jingle", which
// stops, while "loop" starts over.
TEST_F(Sounds, AGroupGoesOnFromAnotherMoment) {
    dispatcher.Play("loop");
    dispatcher.Play("jingle");
    dispatcher.SetTime(Sfx, 0.4f);
    EXPECT_TRUE(service.IsPlayingClip("song"));
    dispatcher.SetTime(Sfx, 1.4f);
    EXPECT_FALSE(service.IsPlayingClip("song")) << "it takes a second";
    EXPECT_TRUE(service.IsPlayingClip("loop"));
}

TEST_F(Sounds, ASharedLoopEndsWithItsLastUser) {
    MultipleAudioTriggerDispatcher shared(dispatcher);
    // A stop without a start must not count below zero. Two starts then make two users, the first
    // stop leaves one, and only the second ends the sound.
    shared.Stop("loop");
    shared.Start("loop");
    shared.Start("loop");
    shared.Stop("loop");
    EXPECT_TRUE(service.IsPlayingClip("loop"));
    shared.Stop("loop");
    EXPECT_FALSE(service.IsPlayingClip("loop"));
    shared.Start("loop");
    EXPECT_TRUE(service.IsPlayingClip("loop"));
}

}  // namespace
}  // namespace Velmora
