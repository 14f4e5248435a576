/*
 * Sets up a game in which dialogues and cinematics can run without sound, and gives tests the
 * means to write a script, start it and tap through it. The constructor binds the services, then
 * makes a stage with the director on it and begins to listen. Start hands a path to the director,
 * Play or TapThrough lets time pass, and the counters and notices tell what happened. These add up
 * over several dialogues until a test resets them.
 */
#pragma once

#include <set>

#include <gmock/gmock.h>

#include "core/audio/background_music_dispatcher.h"
#include "core/services/user_properties_signal.h"
#include "core/utils/bind_record.h"
#include "engine/base/worker_pool.h"
#include "engine/scene/screen.h"
#include "engine/ui/button.h"
#include "story/dialogue/cut_scene_director.h"
#include "story/dialogue/dialogue_signals.h"
#include "story/story_bindings.h"
#include "ui/game_with_player.h"
#include "ui/text/text_input_popup.h"

namespace Velmora {

// Remembers which groups are silent and which music plays.
struct MutableAudio : QuietAudio {
    // Groups are kept in a set and not counted: after muting one twice, a single call with false
    // makes it audible again.
    void MuteGroup(NamedAudioGroup group, bool value) override {
        if (value) muted.insert(group);
        else muted.erase(group);
    }
    void MuteGroups(const std::vector<NamedAudioGroup>& groups, bool value) override {
        for (const NamedAudioGroup group : groups) MuteGroup(group, value);
    }
    bool IsGroupMuted(NamedAudioGroup group) const override { return muted.contains(group); }
    void PlaySound(const std::string& name) override { playing.insert(name); }
    // Erasing by name takes every copy out of the multiset, so one call stops a sound that was
    // started several times. The result says whether there was any.
    bool StopSound(const std::string& name) override { return playing.erase(name) > 0; }
    void FadeOutSound(const std::string& name) override { playing.erase(name); }

    std::set<NamedAudioGroup> muted;
    std::multiset<std::string> playing;
};

// The game with everything that dialogues and cinematics need, and somebody who taps.
struct StoryGame : GameWithPlayer {
    StoryGame() {
        engine::WorkerPool::WorkInStep();  // dialogues begin when their pictures are read
        // The base fixture has bound this interface already; it gives way to the audio that
        // remembers.
        project.Unbind<IAudioService>();
        // Bound under its own type too, so that Audio() can get at what it has recorded.
        project.Single<MutableAudio>().As<IAudioService>();
        project.Single<engine::SignalBus>([](engine::Container&) { return std::make_unique<engine::SignalBus>(); });
        project.Get<engine::SignalBus>().Declare<UserPropertiesSignal>();
        BindRecord<BackgroundMusicDispatcher::Settings>(project, BackgroundMusicDispatcher::Settings::k_path);
        project.Single<BackgroundMusicDispatcher>();
        BindStory(project);
        Content::MountShippedPacks(project);
        engine::Screen::Set({1920, 1080}, 160);
        stage = &engine::Template::FromJson(engine::ParseJson(R"({"CutSceneDirector": {}})", "test"), "Stage")
                     ->Instantiate();
        director = stage->Get<DialogueSystem::CutSceneDirector>();
        project.Get<EventNotifier>().AddListener(this, &StoryGame::OnNotice);
        auto& signals = project.Get<engine::SignalBus>();
        signals.Subscribe<DialogueSystem::DialogueSegmentEndSignal>(
            this, [this](const DialogueSystem::DialogueSegmentEndSignal&) { ++linesRead; });
    }
    void OnNotice(const EventNotifierArgs& args) {
        // An event that passes must carry a DialogueID holding a std::string. With another type
        // any_cast would throw.
        if (!args.EventID.starts_with("OnDialogue")) return;
        notices.push_back(args.EventID + " " + std::any_cast<std::string>(*args.Parameters.Find("DialogueID")));
    }

    MutableAudio& Audio() { return project.Get<MutableAudio>(); }
    void Start(const std::string& path) {
        director->StartScene({path}, true, [this](bool skipped) {
            // Counted and not just noted, so that a scene which reports its end twice is found
            // out.
            ++ends;
            wasSkipped = skipped;
        });
    }
    // A scene with Vadi on the stage and Tom waiting beside it.
    void StartCommands(const std::string& commands, const std::string& name = "Test") {
        // The commands are pasted between the brackets of the list, so they come as objects
        // separated by commas, without brackets of their own. The prop and its frame are declared
        // here to let a command introduce the Key.
        Write(name, R"({"SceneSetting": "Prefabs/CutScenes/Sets/Conversation",
            "PresentCharacters": [{"CharacterId": "Vadi", "StartingPosition": "Left", "StartingOrientation": "Right"},
                                  {"CharacterId": "Tom", "StartingPosition": "Right"}],
            "PropsUsed": [{"PropId": "Key", "PropPrefabName": "Key", "FrameId": "Shine", "FramePrefabName": "Shine"}],
            "StartingCharacters": ["Vadi"], "RawCommands": [)" +
                        commands + "]}");
        Start("Tests/" + name);
    }
    void Write(const std::string& name, const std::string& text) {
        std::filesystem::create_directories(folder / "scripts/Tests");
        // ASSERT_TRUE needs a function that returns void. When it fails it leaves only this
        // function, and the caller goes on.
        ASSERT_TRUE(engine::Files::Write(folder / "scripts/Tests" / (name + ".json"), text));
        engine::Resources::AddRoot(folder / "scripts");  // notices the new file
    }
    // A line that stays until it is tapped. The text is the same for everybody, so tests tell
    // lines apart by counting them. The speaker isn't checked here, which lets a test write a line
    // that must fail.
    static std::string Say(const std::string& who) {
        return R"({"type": "ShowSpeech", "data": {"CharacterId": ")" + who +
               R"(", "BodyTextKey": "D[E01C02T05_1]", "WaitForTap": true}})";
    }

    // Whatever a dialogue shows hangs below the stage, so a stage without children means that it
    // is over and cleared away.
    bool IsStageEmpty() const { return stage->Children().empty(); }
    engine::Button* FindTap() const {
        for (auto* button : stage->GetAll<engine::Button>(false)) {
            if (button->GetObject().Name() == "FullScreenButton") return button;
        }
        return nullptr;
    }
    // Tells whether there was a button to tap; without one nothing happens.
    bool Tap() {
        engine::Button* button = FindTap();
        if (button) button->Click();
        return button != nullptr;
    }
    // Plays in long frames, with a player who reads nothing and likes every name.
    void TapThrough(double seconds) {
        constexpr double frame = 0.05;
        // The time is only a limit, as an empty stage ends the loop: 20 seconds are about 400
        // steps at most. Before a dialogue has been started it does nothing at all.
        for (double time = 0; time < seconds && !IsStageEmpty(); time += frame) {
            engine::Frame::Step(frame, project);
            // One tap after each step, so completing a text and leaving it take two different
            // steps.
            Tap();
            if (auto* popup = stage->GetInChildren<TextInputPopup>()) popup->OnConfirm();
        }
    }

    engine::Object* stage = nullptr;
    DialogueSystem::CutSceneDirector* director = nullptr;
    int ends = 0;
    int linesRead = 0;
    bool wasSkipped = false;
    std::vector<std::string> notices;
};

}  // namespace Velmora
