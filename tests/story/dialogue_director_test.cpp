/*
 * Drives the dialogue director with small scripts written by the tests and with one scene of the
 * game, from the start through reading to leaving early. A script is written below Tests, the
 * director plays it on the stage, and the fixture counts the ends and the finished lines and keeps
 * the notices. The tests then compare these with the log, the stage, the muted groups and the
 * music. A dialogue that fails or is skipped has to report its end once and leave nothing behind.
 */
#include <future>

#include "core/input/input_service.h"
#include "engine/graphics/picture_library.h"
#include "engine/ui/image.h"
#include "story/dialogue/stage/place_picture.h"
#include "story/story_game.h"

namespace Velmora {

using DialogueDirector = StoryGame;

// --- scripts that can't be played

struct BrokenScript {
    // Serves as the file name below Tests as well as the trace of a failing case.
    const char* name;
    std::string text;
    // A piece of text that the log must contain, such as the name that can't be found or the place
    // in the script.
    const char* complaint;
};

// Opens a scene with its set and no props. The rest is pasted in after a comma, so it must begin
// with a member and not with a comma of its own.
static std::string Script(const std::string& rest, const std::string& set = "Prefabs/CutScenes/Sets/Conversation") {
    return R"({"SceneSetting": ")" + set + R"(", "PropsUsed": [], )" + rest + "}";
}
// Ends in a comma, because wherever it is used another member follows.
static const std::string k_vadi = R"("PresentCharacters": [{"CharacterId": "Vadi", "StartingPosition": "Left"}], )";

TEST_F(DialogueDirector, ScriptsThatCannotBeReadNameTheirPlaceAndStartNothing) {
    // Each case has one fault, from text that isn't JSON to a mark that the set doesn't have. A
    // fault in a command is placed by its index from zero, so the only command of a script is
    // RawCommands[0].
    const std::vector<BrokenScript> scripts{
        {"NoJson", "{\"SceneName\": \n  oops}", "Tests/NoJson"},
        {"NoList", R"({"PresentCharacters": [], "PropsUsed": [], "StartingCharacters": []})", "RawCommands"},
        {"Stranger",
         Script(R"("PresentCharacters": [{"CharacterId": "Nobody"}], "StartingCharacters": [], "RawCommands": [])"),
         "Nobody"},
        {"NotPresent", Script(k_vadi + R"("StartingCharacters": ["Tom"], "RawCommands": [])"), "Tom"},
        {"NoSuchCommand",
         Script(k_vadi + R"("StartingCharacters": [], "RawCommands": [{"type": "Dance", "data": {}}])"),
         "RawCommands[0]"},
        {"NoSuchNumber", Script(k_vadi + R"("StartingCharacters": [], "RawCommands": [{"type": 99, "data": {}}])"),
         "RawCommands[0]"},
        {"NoData", Script(k_vadi + R"("StartingCharacters": [], "RawCommands": [{"type": "HideSpeech"}])"),
         "RawCommands[0]"},
        {"NoSet", Script(k_vadi + R"("StartingCharacters": [], "RawCommands": [])", "Prefabs/Nowhere"), "Nowhere"},
        {"SetWithoutScript", Script(k_vadi + R"("StartingCharacters": [], "RawCommands": [])", "Controls/Panel"),
         "Controls/Panel"},
        {"NoMark", Script(R"("PresentCharacters": [{"CharacterId": "Vadi", "StartingPosition": "Moon"}],
                   "StartingCharacters": ["Vadi"], "RawCommands": [])"),
         "Moon"},
    };
    for (const BrokenScript& script : scripts) {
        SCOPED_TRACE(script.name);
        const engine::LogCapture log;
        ends = 0;
        Write(script.name, script.text);
        // No frame is played between this call and the checks after it: the end has to be reported
        // before StartScene returns.
        Start(std::string("Tests/") + script.name);
        // Whoever hid the interface has it back at once.
        EXPECT_EQ(ends, 1);
        EXPECT_FALSE(director->IsPlaying());
        EXPECT_TRUE(log.Has(std::string("Tests/") + script.name));
        EXPECT_TRUE(log.Has(script.complaint)) << testing::PrintToString(log.Entries());
        Play(0.1);
        EXPECT_TRUE(IsStageEmpty());
        EXPECT_TRUE(Audio().muted.empty());
    }
    const engine::LogCapture log;
    Start("Tests/Missing");
    EXPECT_TRUE(log.Has("Tests/Missing"));
    // The notices aren't cleared in this test, so this speaks for the ten scripts above as well:
    // they report an end to their caller but announce neither a start nor an end to the game.
    EXPECT_TRUE(notices.empty());
}

TEST_F(DialogueDirector, ScriptsThatFailOnTheWayEndThere) {
    const std::vector<std::pair<std::string, const char*>> commands{
        {Say("Tom"), "Tom"},
        {R"({"type": "ExitProp", "data": {"PropId": "Key"}})", "Key"},
        {R"({"type": "IntroduceCharacter", "data": {"CharacterId": "Tom", "Position": "Moon"}})", "Moon"},
        {R"({"type": "SetCharacterPose", "data": {"CharacterId": "Vadi", "PoseId": "upside down"}})", "upside down"},
        {R"({"type": "PushScene", "data": {"SceneName": "Tests/Missing"}})", "Tests/Missing"},
    };
    for (const auto& [command, complaint] : commands) {
        SCOPED_TRACE(command);
        const engine::LogCapture log;
        ends = linesRead = 0;
        // The faulty command stands between two good lines. The first is read, which makes
        // linesRead 1, and the last must not be reached.
        StartCommands(Say("Vadi") + "," + command + "," + Say("Vadi"));
        TapThrough(20);
        EXPECT_EQ(ends, 1);
        EXPECT_EQ(linesRead, 1);
        // Commands are counted from one here, so the middle one of three is number 2, unlike the
        // index in RawCommands[0].
        EXPECT_TRUE(log.Has("command 2"));
        EXPECT_TRUE(log.Has(complaint)) << testing::PrintToString(log.Entries());
        EXPECT_TRUE(IsStageEmpty());
        EXPECT_TRUE(Audio().muted.empty());
    }
}

// --- beginning

TEST_F(DialogueDirector, NobodyIsSeenBeforeThePicturesAreRead) {
    // Pictures left over from an earlier test would have to be read no more, and there would be
    // nothing to wait for.
    engine::PictureLibrary::Clear();
    std::promise<void> slowDisk;
    // Blocks a worker until the promise is kept, so that the pictures of the scene are still
    // unread when the camera is looked at. The future is shared because a plain one can't be
    // copied and would make the lambda move-only.
    engine::WorkerPool::Run([opened = slowDisk.get_future().share()] { opened.wait(); });
    StartCommands(Say("Vadi"));
    const auto* camera = stage->GetInChildren<engine::Camera>(true);
    ASSERT_TRUE(camera);
    EXPECT_FALSE(camera->IsEnabled());
    // Has to come before the frames below, since the job above waits for it and the scene waits
    // for its pictures.
    slowDisk.set_value();
    Play(0.1);
    EXPECT_TRUE(camera->IsEnabled());
    TapThrough(20);
    EXPECT_EQ(linesRead, 1);
}

TEST_F(DialogueDirector, ThePlaceLooksAsItDoesInTheWorld) {
    // A world in which the stove has a look of its own, other places answer with an empty id, and
    // it is night.
    struct World : DialogueSystem::IWorldLooks {
        std::string GetCurrentResourceID(const std::string& place) const override {
            return place == "STOVE" ? "STOVE_IRON" : "";
        }
        const std::string& GetAmbience() const override { return ambience; }
        std::string ambience = "Night";
    };
    // An image that is switched off counts as not shown, whatever sprite it still holds.
    const auto shown = [this](const char* part) {
        const auto* image = stage->FindNearest(part)->Get<engine::Image>();
        return image->IsEnabled() ? image->GetSprite() : nullptr;
    };
    Start("DialogueFiles/E01C01T01");
    EXPECT_EQ(shown("Stove"), engine::PictureLibrary::Find("world/stove_tiled")) << "where there is no world";
    EXPECT_FALSE(shown("Night"));
    TapThrough(60);

    // Bound only after the first run, which thereby had to do without a world. The same scene is
    // then started again and must ask the world for its looks.
    project.Single<World>().As<DialogueSystem::IWorldLooks>();
    Start("DialogueFiles/E01C01T01");
    EXPECT_EQ(shown("Stove"), engine::PictureLibrary::Find("world/stove_iron"));
    EXPECT_TRUE(shown("Night"));
    TapThrough(60);

    const engine::LogCapture log;
    Write("Nowhere", Script(R"("BackgroundPath": "Episode9_Moon", "PresentCharacters": [], "StartingCharacters": [],
                               "RawCommands": [])"));
    Start("Tests/Nowhere");
    EXPECT_TRUE(log.Has("Episode9_Moon")) << testing::PrintToString(log.Entries());
}

// --- reading

TEST_F(DialogueDirector, OneTapCompletesTheTextAndTheNextGoesOn) {
    // Two lines, so that the dialogue is still going on when the first has been read.
    StartCommands(Say("Vadi") + "," + Say("Vadi"));
    // The first letters.
    for (int frame = 0; frame < 300 && !FindTap(); ++frame) Play(k_frame);
    Play(0.1);
    // This tap finds its button but only completes the text: no line has ended, and linesRead
    // stays 0. The second tap ends the line.
    EXPECT_TRUE(Tap());
    Play(0.1);
    EXPECT_EQ(linesRead, 0);
    EXPECT_TRUE(Tap());
    Play(0.1);
    EXPECT_EQ(linesRead, 1);
}

// --- leaving early

TEST_F(DialogueDirector, SkippingEndsEverythingWhateverIsOn) {
    Write("Upper", R"({"SceneSetting": "Prefabs/CutScenes/Sets/Conversation", "PropsUsed": [],
        "PresentCharacters": [{"CharacterId": "Vadi", "StartingPosition": "Left"}], "StartingCharacters": ["Vadi"],
        "RawCommands": [)" +
                       Say("Vadi") + "]}");
    const std::string prop = R"({"type": "IntroduceProp", "data": {"PropId": "Key", "Position": "Air"}})";
    const std::string fade = R"({"type": "FadeScene", "data": {"ToAlpha": 1, "Duration": 3}})";
    const std::string music = R"({"type": "PlayBackgroundMusic", "data": {"BackgroundMusicID": "Story_Night"}})";
    const std::string push = R"({"type": "PushScene", "data": {"SceneName": "Tests/Upper"}})";
    project.Get<BackgroundMusicDispatcher>().Play("WorldBuilder_Day");
    // Four lists of commands and five moments make twenty runs. They are broken off during a line,
    // with a prop and other music, during a fade of three seconds, and with a second scene on top.
    for (const std::string& commands : {Say("Vadi"), music + "," + prop + "," + Say("Vadi"), fade + "," + Say("Vadi"),
                                        music + "," + push + "," + Say("Vadi")}) {
        for (const double moment : {0.0, 0.3, 0.7, 1.0, 2.5}) {
            SCOPED_TRACE(fmt::format("{} s of {}", moment, commands));
            ends = 0;
            notices.clear();
            StartCommands(commands);
            Play(moment);
            director->SkipScene();
            // A second skip must change nothing: below, both the callback and the notice of the
            // end are counted once.
            director->SkipScene();
            EXPECT_FALSE(director->IsPlaying());
            Play(1.5);
            EXPECT_EQ(ends, 1);
            EXPECT_TRUE(wasSkipped);
            EXPECT_TRUE(IsStageEmpty());
            EXPECT_TRUE(Audio().muted.empty());
            EXPECT_EQ(project.Get<BackgroundMusicDispatcher>().CurrentKey(), "WorldBuilder_Day");
            EXPECT_EQ(std::ranges::count(notices, "OnDialogueEnded Tests/Test"), 1);
        }
    }
}

TEST_F(DialogueDirector, TheBackKeySkipsUnlessAPopupAsksSomething) {
    project.Instance(UpdateController::Create());
    project.Single<InputService>();
    // Raises the event of the input service directly, so no real key is needed.
    const auto pressBack = [this] { project.Get<InputService>().OnBackButtonPressedEvent.Raise(); };
    StartCommands(R"({"type": "ShowTextInput", "data": {"nameToAssign": "Cat"}}, )" + Say("Vadi"));
    Play(2);
    auto* popup = stage->GetInChildren<TextInputPopup>();
    ASSERT_TRUE(popup);
    // With the popup open this must be ignored. Once the name is confirmed, the same key ends the
    // dialogue and reports it as skipped.
    pressBack();
    Play(1);
    EXPECT_EQ(ends, 0) << "the story needs the name";
    popup->OnConfirm();
    Play(1);
    pressBack();
    Play(1.5);
    EXPECT_EQ(ends, 1);
    EXPECT_TRUE(wasSkipped);
}

TEST_F(DialogueDirector, ASceneGoesOnBehindTheOneItOpened) {
    Write("Upper", R"({"SceneSetting": "Prefabs/CutScenes/Sets/Conversation", "PropsUsed": [],
        "PresentCharacters": [{"CharacterId": "Vadi", "StartingPosition": "Left"}], "StartingCharacters": ["Vadi"],
        "RawCommands": [)" +
                       Say("Vadi") + "]}");
    // Tom comes only afterwards: the scene on top must not have taken his template along.
    StartCommands(R"({"type": "PushScene", "data": {"SceneName": "Tests\\Upper"}},
        {"type": "IntroduceCharacter", "data": {"CharacterId": "Tom", "Position": "Right"}},)" +
                  Say("Tom"));
    TapThrough(20);
    // One line from each scene: Vadi's from the upper one, then Tom's from the one below.
    EXPECT_EQ(linesRead, 2);
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(wasSkipped);
    // The upper scene announces its start but no end. Its path was given with a backslash and
    // arrives here with a slash.
    EXPECT_EQ(notices, (std::vector<std::string>{"OnDialogueStarted Tests/Test", "OnDialogueStarted Tests/Upper",
                                                 "OnDialogueEnded Tests/Test"}));
}

TEST_F(DialogueDirector, WhoIsSentOffAndBroughtBackAtOnceStays) {
    // A line by somebody who isn't on the stage ends the dialogue early. If the removal were still
    // carried out after the return, one of the two later lines would be lost, and linesRead would
    // be less than 3.
    StartCommands(Say("Vadi") + R"(, {"type": "RemoveAllCharacters", "data": {}},
        {"type": "IntroduceCharacter", "data": {"CharacterId": "Vadi", "Position": "Left"}}, )" +
                  Say("Vadi") + "," + Say("Vadi"));
    TapThrough(20);
    EXPECT_EQ(linesRead, 3);
    EXPECT_EQ(ends, 1);
}

TEST_F(DialogueDirector, ALineRightAfterTheBubbleWasSentAwayIsSeen) {
    // TapThrough(0.05) makes a single step, so the loop below stops in the very step in which the
    // first line is finished. The second line is then left untapped and can be looked at.
    StartCommands(Say("Vadi") + R"(, {"type": "HideSpeech", "data": {}}, )" + Say("Vadi"));
    while (linesRead < 1 && ends == 0) TapThrough(0.05);
    // Time enough for a hiding that is still under way to reach the new bubble, if the new line
    // didn't stop it.
    Play(2);
    EXPECT_EQ(stage->FindNearest("Bubble")->Get<engine::CanvasGroup>()->Alpha(), 1);
}

TEST_F(DialogueDirector, WhoHadSoundsOffKeepsThemOff) {
    // Muted before the dialogue begins. Afterwards the set must be exactly the same: this group
    // still in it, and no other added.
    Audio().MuteGroup(NamedAudioGroup::Sfx, true);
    StartCommands(Say("Vadi"));
    TapThrough(20);
    EXPECT_EQ(Audio().muted, std::set{NamedAudioGroup::Sfx});
}

}  // namespace Velmora
