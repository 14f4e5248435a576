/*
 * Shows the popup for two conflicting saves and compares the text on both cards with what the
 * saves hold. Side builds a save with level, tasks, purse and age, the popup is set up with two of
 * them, and Read collects the labels of a card. This runs twice, with and without the other save
 * being loadable.
 */
#include "core/popups/popup_manager.h"
#include "engine/ui/label.h"
#include "played_game.h"
#include "services/accounts/multiple_device_conflict_resolution_popup.h"
#include "world/story/story_progress_models.h"

namespace Velmora {
namespace {

using namespace std::chrono_literals;

struct SaveConflictPopup : PlayedGame {
    // Only finished tasks should be counted, so one unfinished task is added to them: Side(9, 2,
    // ...) stores three tasks and the card says 2.
    SaveConflict::Side Side(int level, int tasksDone, Purse purse, TimeSpan ago) {
        auto save = std::make_shared<PlayerDataObj>();
        save->m_typesDictionary["Velmora.MatchThreeLevelsProgressModel"] = {{"CurrentLevelIndex", level}};
        TaskProgressModel tasks;
        for (int i = 0; i < tasksDone; ++i) tasks.Tasks.Add(TaskStateModel(std::to_string(i), TaskState::Complete));
        tasks.Tasks.Add(TaskStateModel("to do"));
        save->m_typesDictionary["Velmora.TaskProgressModel"] = *project.Get<SerializationService>().Serialize(tasks);
        // The age is taken from the game's own clock, then stored as whole seconds since 1970. 130
        // minutes reads as "2 h ago", 3 seconds as "just now".
        const DateTime time = project.Get<ITrustedClock>().UtcNow() - ago;
        return {save, purse, static_cast<std::uint64_t>(TotalSeconds(time - DateTime(1970, 1, 1)))};
    }
    // What can be read on one of the cards.
    std::string Read(const char* card) {
        std::string text;
        for (const auto* label : popup->GetObject().FindChild(card)->GetAll<engine::Label>(false))
            text += label->Text() + ";";
        return text;
    }
    // Set while the popup is being set up; Read needs it.
    engine::Ref<MultipleDeviceConflictResolutionPopup> popup;
};

TEST_F(SaveConflictPopup, TellsWhatThePlayerHasOnEachDevice) {
    engine::Scenes::Load("Scenes/LauncherScene");
    PopupManager* popups = engine::Instantiate<PopupManager>("Prefabs/UI/PopupLayer");
    std::string answers;
    for (const bool canLoadTheirs : {true, false}) {
        popups->Enqueue<MultipleDeviceConflictResolutionPopup>([&](auto& shown) {
            shown.Setup({Side(9, 2, {3, 1250}, 130min), Side(12, 1, {0, 40}, 3s), canLoadTheirs});
            shown.SetPrimaryButtonAction([&] { answers += "theirs;"; }).SetSecondaryButtonAction([&] {
                answers += "mine;";
            });
            popup = &shown;
        });
        Wait(1);
        EXPECT_EQ(Read("Panel/Content/Mine"),
                  "This device;Level 9;Tasks done: 2;3;1,250;Played 2 h ago;Keep this one;");
        EXPECT_EQ(Read("Panel/Content/Theirs"),
                  canLoadTheirs ? "The other device;Level 12;Tasks done: 1;0;40;Played just now;Keep this one;"
                                : "The other device;Level 12;Tasks done: 1;0;40;It comes from a newer version of the "
                                  "game.;Later;");
        // Both buttons are pressed, yet only the first may answer. The exchange empties the
        // answers for the next round.
        popup->PrimaryButtonCallback();
        popup->SecondaryButtonCallback();
        EXPECT_EQ(std::exchange(answers, ""), "theirs;") << "the first answer counts";
        Wait(1);
    }
}

}  // namespace
}  // namespace Velmora
