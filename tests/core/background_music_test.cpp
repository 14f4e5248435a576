/*
 * Checks which sounds start and fade when background music is played, varied, stopped and resumed.
 * The calls pass through BackgroundMusicDispatcher and AudioDispatcher to an Ear, which writes
 * starts and fades into one list. The order of that list is what the tests compare.
 */
#include "core/audio/background_music_dispatcher.h"

#include <gmock/gmock.h>

#include "engine/base/log.h"

namespace Velmora {
namespace {

struct Ear final : IAudioService {
    void MuteGroup(NamedAudioGroup, bool) override {}
    void MuteGroups(const std::vector<NamedAudioGroup>&, bool) override {}
    bool IsGroupMuted(NamedAudioGroup) const override { return false; }
    void FadeOutMusic(float) override {}
    void FadeInMusic(float) override {}
    void FadeOutSFX(float) override {}
    void FadeInSFX(float) override {}
    // A piece is expected to end by fading; one ended through StopSound would leave no trace in
    // the list.
    void FadeOutSound(const std::string& sound) override { heard.push_back("-" + sound); }
    void FadeInSound(const std::string&) override {}
    void PlaySound(const std::string& sound) override { heard.push_back("+" + sound); }
    bool StopSound(const std::string&) override { return true; }
    void AddPreset(const std::string&) override {}
    void RemovePreset(const std::string&) override {}
    bool IsPlayingAudio(NamedAudioGroup) const override { return false; }
    void SetTime(NamedAudioGroup, float) override {}
    void SetSoloGroup(NamedAudioGroup, bool) override {}
    std::vector<std::string> heard;
};

TEST(BackgroundMusic, PlaysOnePieceAtATime) {
    Ear ear;
    AudioDispatcher audio(ear);
    const BackgroundMusicDispatcher::Settings settings{{{"Sea", {"waves", "gulls"}}, {"Inn", {"fire"}}}};
    BackgroundMusicDispatcher music(settings, audio);
    music.Resume();
    music.Play("Sea");
    // Asking for the piece that is already playing adds nothing, so the waves do not start over.
    music.Play("Sea");
    music.Play("Inn");
    music.Stop();
    music.Resume();
    EXPECT_THAT(ear.heard, testing::ElementsAre("+waves", "+gulls", "-waves", "-gulls", "+fire", "-fire", "+fire"));

    engine::LogCapture log;
    music.Play("Moon");
    // An unknown key still ends the piece before it: the fire fades and nothing follows.
    EXPECT_EQ(ear.heard.back(), "-fire");
    EXPECT_TRUE(log.Has("Could not find BackgroundMusicSet for key Moon"));
}

TEST(BackgroundMusic, AVariationTakesThePlaceOfThePiece) {
    Ear ear;
    AudioDispatcher audio(ear);
    BackgroundMusicDispatcher::BackgroundMusicSet sea{"Sea", {"waves"}};
    sea.Variations["Storm"] = {"thunder"};
    const BackgroundMusicDispatcher::Settings settings{{sea, {"Inn", {"fire"}}}};
    BackgroundMusicDispatcher music(settings, audio);
    // With no piece playing there is nothing to replace, and the wish is not kept for later: Sea
    // still begins with its waves.
    music.Vary("Storm");
    music.Play("Sea");
    music.Vary("Storm");
    music.Vary("Storm");
    music.Stop();
    music.Resume();
    // The next piece begins as it is.
    music.Play("Inn");
    // Sea returns with waves, not thunder: a variation is not remembered for the next time.
    music.Play("Sea");
    EXPECT_THAT(ear.heard, testing::ElementsAre("+waves", "-waves", "+thunder", "-thunder", "+thunder", "-thunder",
                                                "+fire", "-fire", "+waves"));
}

}  // namespace
}  // namespace Velmora
