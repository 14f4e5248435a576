/*
 * Plays the cinematics listed under CINEMATICS and a few cut-short or made-up ones, and checks
 * what the player reports and what it does to sound, music and the bars around the picture. The
 * fixture turns the player's events into characters of one string, so a whole run can be compared
 * as text: brackets for the sequence, a number for a clip that starts, a slash with the number for
 * one that finishes. The string keeps growing, so a test that plays several films has to clear it
 * between them.
 */
#include <boost/algorithm/string/erase.hpp>

#include "content/content_abstraction_system.h"
#include "engine/scene/screen.h"
#include "engine/ui/button.h"
#include "story/cinematics/cinematic_bars_controller.h"
#include "story/cinematics/cinematic_clip_data.h"
#include "story/story_game.h"

namespace Velmora::CinematicEngine {

struct Cinematics : StoryGame {
    CinematicPlayer* Create(const std::string& name) {
        CinematicPlayer* player = project.Get<CinematicPlayer::Factory>().Create(name);
        // An unknown name gives null, which is handed on to the test; listeners are added only to
        // a player that exists.
        if (player) Follow(*player);
        return player;
    }
    void Follow(CinematicPlayer& player) {
        using Data = const CinematicClipEventData&;
        player.OnSequenceStarted.Add(this, [this] { events += "("; });
        player.OnClipStarted.Add(this, [this](Data data) { events += std::to_string(data.ClipId); });
        player.OnClipFinished.Add(this, [this](Data data) { events += "/" + std::to_string(data.ClipId) + " "; });
        player.OnSkipSignalReceived.Add(this, [this] { events += "skip"; });
        player.OnSequenceFinished.Add(this, [this] { events += ")"; });
    }
    std::string events;
};

TEST_F(Cinematics, EveryCinematicPlaysToItsEndWithoutAComplaint) {
    const auto files = project.Get<Content::ContentAbstractionSystem>()
                           .GetResourceNamesAtPath("CINEMATICS", {})
                           .value_or(std::vector<std::string>{});
    // A listing that fails becomes an empty list, and the loop below would then pass without
    // playing anything.
    ASSERT_GE(files.size(), 3u);
    for (const std::string& file : files) {
        SCOPED_TRACE(file);
        const engine::LogCapture log;
        events.clear();
        // A known key before each film, so that the check after it shows whether the same music is
        // current again.
        project.Get<BackgroundMusicDispatcher>().Play("WorldBuilder_Day");
        CinematicPlayer* player = Create(file.substr(0, file.find('.')));
        ASSERT_TRUE(player);
        player->PlaySequences();
        Play(1);
        EXPECT_TRUE(Audio().IsGroupMuted(NamedAudioGroup::Sfx));
        Play(29);
        // The last one stays for as long as the player likes to look.
        const engine::Object* tap = player->GetObject().FindChild("Bay/Tap/Anywhere");
        // Films without this button, or with it switched off, have to finish by themselves.
        if (tap && tap->IsActiveInTree()) tap->Get<engine::Button>()->Click();
        // Depending on the film the tap may leave this mark or not, so it is taken out before the
        // comparison.
        boost::erase_all(events, "skip");
        // The last clip reports no finish of its own. Two clips give "(0", then "/0 " and "1",
        // then ")"; a single clip gives "(0)".
        EXPECT_EQ(events, player->GetClips().size() == 1 ? "(0)" : "(0/0 1)");
        EXPECT_FALSE(Audio().IsGroupMuted(NamedAudioGroup::Sfx));
        EXPECT_EQ(project.Get<BackgroundMusicDispatcher>().CurrentKey(), "WorldBuilder_Day");
        player->GetObject().Destroy();
        // Complaints made while the film is being destroyed should be in the log too before it is
        // read.
        Play(0.1);
        EXPECT_THAT(log.Entries(), testing::IsEmpty());
    }
    EXPECT_EQ(Create("NoSuchFilm"), nullptr);
}

TEST_F(Cinematics, ClipsCanBeCutShortAndTheWholeSkippedOnce) {
    CinematicPlayer* player = Create("000_Intro");
    ASSERT_TRUE(player);
    player->PlaySequences();
    Play(0.5);
    player->SwitchToNext();
    Play(0.5);
    EXPECT_TRUE(player->IsLastClipPlaying());
    player->SendSkipSignal();
    player->SendSkipSignal();
    Play(20);
    // The second signal is still reported, but the sequence finishes once: the closing bracket
    // stands between the two marks and isn't repeated.
    EXPECT_EQ(events, "(0/0 1skip)skip");
    player->PlaySequences(1);
    // Starting from index 1 leaves out clip 0, and its events come at once, before any frame is
    // played.
    EXPECT_EQ(events, "(0/0 1skip)skip(1");
}

// Clips of different shapes, one after the other.
TEST_F(Cinematics, BarsComeBackForAClipThatNeedsThem) {
    // A screen of 3 to 2, which a clip of aspect 1.5 fills exactly and one of aspect 2 doesn't.
    engine::Screen::Set({1500, 1000}, 0);
    const auto clip = [](const char* name, const char* aspect) {
        return fmt::format(
            R"({{"name": "{}", "CinematicClipData": {{"cameraData": {{"aspect": {}, "orthogonalSize": 500}}}},
            "Animator": {{"controller": {{"states": {{"Exit": {{}}}}}}}}, "CinematicExitState": {{"state": "None"}}}})",
            name, aspect);
    };
    engine::Object& film =
        Make(R"({"CinematicPlayer": {"disableAutoPlay": true, "cameraInstance": "Eye", "clips": ["A", "B", "C"]},
        "children": [{"name": "Eye", "Camera": {}},
          {"name": "Bars", "Canvas": {}, "CinematicBarsController": {"topBar": "Top", "bottomBar": "Bottom", "barCanvas": "."},
           "children": [{"name": "Top", "size": [10, 10]}, {"name": "Bottom", "size": [10, 10]}]},)" +
             clip("A", "2") + "," + clip("B", "1.5") + "," + clip("C", "2") + "]}");
    auto* player = film.Get<CinematicPlayer>();
    auto* bars = film.GetInChildren<CinematicBarsController>();
    const engine::Vec2 canvas = bars->GetObject().Size();
    player->PlaySequences();
    // A picture twice as wide as high needs canvas.x / 2 of the height, and two bars share the
    // rest. A canvas of 1500 by 1000 would give (1000 - 750) / 2 = 125 for each.
    EXPECT_FLOAT_EQ(bars->LastBarsHeight(), (canvas.y - canvas.x / 2) / 2);
    player->SwitchToNext();
    EXPECT_EQ(bars->LastBarsHeight(), 0);
    EXPECT_FALSE(bars->GetBottomBar()->IsActive());
    player->SwitchToNext();
    EXPECT_TRUE(bars->GetBottomBar()->IsActive());
    EXPECT_GT(bars->GetBottomBar()->Size().y, 0);
    // The size is set through a static call and outlives the fixture, so the usual one is put
    // back.
    engine::Screen::Set({1920, 1080}, 0);
}

}  // namespace Velmora::CinematicEngine
