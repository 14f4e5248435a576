/*
 * Opens the case browser in the hub popup at home and checks its badges, its clues, its recordings
 * and how it closes. SetUp prepares a player with three finished tasks, which give two cases
 * something new. OpenCases brings up the browser, OpenCase goes on into one case, and the Parts
 * lookup finds views of a given type below the popup manager. Views are looked up again after a
 * popup or its content has changed, as the earlier ones may be gone.
 */
#include "core/persistence/serialization/game_data_model_provider.h"
#include "core/popups/popup_manager.h"
#include "core/utils/event_notifier.h"
#include "engine/graphics/picture_library.h"
#include "played_game.h"
#include "ui/text/localisation_utils.h"
#include "world/cases/case_data_service.h"
#include "world/story/story_progress_models.h"
#include "world/ui/cases/case_browser_view_controller.h"
#include "world/ui/cases/clue_panels.h"
#include "world/ui/home_tasks.h"
#include "world/ui/hub/world_builder_hub_popup.h"

namespace Velmora {
namespace {

// A player at home who has done some tasks since he looked at his cases last.
struct CaseBrowser : PlayedGame {
    void SetUp() override {
        StartAtHome();
        Wait(3);
        // He takes what there is for a beginner.
        ASSERT_TRUE(PlayUntil([this] {
            if (Popups().HasNoActivePopup()) return true;
            PressEscape();
            return false;
        }));
        for (const char* task :
             {"T[E01C01T01_LIGHT_THE_STOVE]", "T[E01C01T05_SEARCH_THE_ATTIC]", "T[E02C01T01_MEND_THE_JETTY]"}) {
            auto& tasks = project.Get<GameDataModelProvider>().GetOrRegisterForCurrentPlayer<TaskProgressModel>().Tasks;
            // The list is keyed by task, so a state that is already there is taken out before the
            // finished one is added.
            tasks.RemoveKey(task);
            tasks.Add(TaskStateModel(task, TaskState::Complete));
        }
    }
    static constexpr std::size_t k_roomSeven = 0, k_darkLamp = 1;  // in the story's order

    PopupManager& Popups() { return engine::Scenes::Active().GetContainer().Get<PopupManager>(); }
    template <class T>
    std::vector<T*> Parts() {
        return Popups().GetObject().GetAll<T>(false);
    }
    // A failed assertion in here ends only this helper; the test that called it goes on.
    void OpenCases() {
        engine::Scenes::Active().GetContainer().Get<HomeTasks>().PresentHub({"caseBrowser", {}});
        ASSERT_TRUE(PlayUntil([this] {
            const auto browsers = Parts<CaseBrowserViewController>();
            // Being there is not enough: the browser must also take input, or a press on a case
            // could be lost.
            return !browsers.empty() && browsers.front()->IsInteractive();
        }));
    }
    // Null if the popup on top after a second is not a case. An index without a card throws.
    CaseOverviewPopup* OpenCase(std::size_t index) {
        Parts<CaseView>().at(index)->OnOpenPressed();
        Wait(1);
        return dynamic_cast<CaseOverviewPopup*>(Popups().CurrentPopup());
    }
    // The clues that can be read.
    std::vector<CaseOverviewClueButton*> FoundClues() {
        auto clues = Parts<CaseOverviewClueButton>();
        // A clue that is not found yet has a button too, but no content.
        std::erase_if(clues, [](const auto* clue) { return clue->Content() == nullptr; });
        return clues;
    }
    // A card without a badge object counts as having none.
    bool HasBadge(std::size_t index) {
        const auto* badge = Parts<CaseView>().at(index)->GetObject().FindChild("Card/New/Badge");
        return badge && badge->IsActive();
    }
};

TEST_F(CaseBrowser, TellsWhatWasFoundAndCountsItAsReadWhenTheCaseWasOpen) {
    // Stays empty if the event never comes, and the any_cast below then throws, so the test also
    // fails when nothing was sent.
    std::any hasClues;  // the lesson about reading them waits for it
    project.Get<EventNotifier>().OnEventFiredEvent.Add(this, [&hasClues](const EventNotifierArgs& args) {
        if (args.EventID == "OnCaseOpened") hasClues = *args.Parameters.Find("HasClues");
    });
    OpenCases();
    ASSERT_EQ(Parts<CaseView>().size(), 2u);
    EXPECT_TRUE(HasBadge(k_darkLamp));
    ASSERT_TRUE(OpenCase(k_darkLamp));
    EXPECT_TRUE(std::any_cast<bool>(hasClues));
    // All six clues have their button, but the finished tasks have brought only one to light.
    EXPECT_EQ(Parts<CaseOverviewClueButton>().size(), 6u);
    ASSERT_EQ(FoundClues().size(), 1u);
    EXPECT_EQ(FoundClues().front()->Clue().ID, "LOG");
    const auto notes = Parts<StoryText>();
    ASSERT_FALSE(notes.empty());
    EXPECT_EQ(notes.front()->Get<engine::Label>()->Text(), LocalisationUtils::GetLocalisedTextFromKey("I[CLUE_LOG]"));

    PressEscape();
    // The back key leads from the case to the hub, not all the way home.
    ASSERT_TRUE(PlayUntil([this] { return dynamic_cast<WorldBuilderHubPopup*>(Popups().CurrentPopup()) != nullptr; }));
    EXPECT_FALSE(HasBadge(k_darkLamp));
    EXPECT_TRUE(HasBadge(k_roomSeven)) << "that one is still to be read";
    EXPECT_TRUE(Parts<CaseBrowserViewController>().front()->IsInteractive());
}

// Both are pressed within a frame: one leads out, the other further in.
TEST_F(CaseBrowser, LeavesHomeItsButtonsWhenACardAndTheXAreTouchedTogether) {
    // Either touch may be handled first, so both orders are tried, each with a newly opened
    // browser.
    for (const bool isCardFirst : {true, false}) {
        OpenCases();
        const engine::Object& card = Parts<CaseView>().at(k_darkLamp)->GetObject();
        const engine::Object& x = *Popups().CurrentPopup()->GetObject().FindChild("Panel/CloseButton");
        Tap(isCardFirst ? card : x, 0);
        Tap(isCardFirst ? x : card, 1);
        Wait(1);
        // Whichever of the two wins, nothing may be left behind that keeps the home from becoming
        // free.
        EXPECT_TRUE(CloseEverything()) << "with the card first: " << isCardFirst;
    }
}

TEST_F(CaseBrowser, OpensNoCaseWhileItCloses) {
    OpenCases();  // and sees what is new
    ASSERT_TRUE(CloseEverything());
    // Tries the touch 1, 3, 5 and so on up to 19 frames after the back key, to meet the closing at
    // ten different moments.
    for (int frames = 1; frames < 20; frames += 2) {
        engine::Scenes::Active().GetContainer().Get<HomeTasks>().PresentHub({"caseBrowser", {}});
        Wait(0.3);
        PressEscape();
        for (int i = 0; i < frames; ++i) Frame();
        const auto cards = Parts<CaseView>();
        // Later in the closing the cards may be gone already; then there is nothing to touch, and
        // the home must be free all the same.
        if (!cards.empty()) Tap(cards.at(k_darkLamp)->GetObject());
        Wait(1);
        EXPECT_TRUE(IsHomeFree()) << "with a touch " << frames << " frames after the back key";
        ASSERT_TRUE(CloseEverything());
    }
}

TEST_F(CaseBrowser, StopsARecordingWhenTheCaseIsClosed) {
    auto& audio = project.Get<AudioDispatcher>();
    const auto isPlaying = [&audio] { return audio.IsPlayingAudio(NamedAudioGroup::CaseBrowser); };
    OpenCases();
    ASSERT_TRUE(OpenCase(k_roomSeven));
    const auto clues = FoundClues();
    ASSERT_EQ(clues.size(), 2u);
    EXPECT_EQ(clues.back()->Clue().ID, "THUMPING") << "the newest is open";
    const auto recordings = Parts<CaseOverviewClueContentAudioWidgetController>();
    // Two clues are found but only the open one has its content laid out, hence a single
    // recording.
    ASSERT_EQ(recordings.size(), 1u);
    recordings.front()->OnPlayStopButtonPressed();
    // The sound need not start in the same frame; it has one second to do so.
    EXPECT_TRUE(PlayUntil(isPlaying, 1));
    clues.front()->OnButtonPressed();
    Wait(0.2);
    EXPECT_FALSE(isPlaying()) << "other notes lie there now";
    clues.back()->OnButtonPressed();
    // Looked up anew, because changing the clue has put other content in place of the first
    // recording.
    Parts<CaseOverviewClueContentAudioWidgetController>().front()->OnPlayStopButtonPressed();
    EXPECT_TRUE(PlayUntil(isPlaying, 1));
    // The second recording is still playing here, so this checks closing by itself, apart from the
    // change of clue above.
    Popups().DismissCurrentPopup();
    Wait(1);
    EXPECT_FALSE(isPlaying());
}

}  // namespace
}  // namespace Velmora
