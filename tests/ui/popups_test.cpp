/*
 * Opens popup prefabs on the test canvas, presses their buttons and checks which answers arrive
 * and whether the popup closes. The last test makes a save fail on purpose, to see that the quit
 * popup changes its warning. Popups are held by Ref, so a destroyed one can be tested like a null
 * pointer.
 */
#include "ui/popups/generic_popup.h"

#include "engine/base/storage/player_files.h"
#include "engine/base/worker_pool.h"
#include "engine/ui/button.h"
#include "ui/popups/quit_game_popup.h"
#include "ui/text/localisation_utils.h"
#include "ui/ui_fixture.h"

namespace Velmora {
namespace {

struct Popups : UIFixture {
    // Plays a second before returning, so that tests press buttons on a popup that has had time to
    // open.
    template <class Popup>
    engine::Ref<Popup> Open(const char* path) {
        Popup* popup = engine::Instantiate<Popup>(path, canvas);
        Play(1);
        return popup;
    }
    static void Press(const AbstractPopupController& popup, const char* button) {
        Part(popup, button)->Get<engine::Button>()->Click();
    }
    static engine::Object* Part(const AbstractPopupController& popup, const char* name) {
        return popup.GetObject().FindChild(std::string("Panel/Content/") + name);
    }
};

TEST_F(Popups, NewsAreClosedByTheirButton) {
    auto popup = Open<GenericPopup>(GenericPopup::PopupPath);
    popup->Populate("T[OFFLINE]", "S[OFFLINE]", "B[OK]");
    EXPECT_EQ(Part(*popup, "Primary/Label")->Get<engine::Label>()->Text(), "OK");
    Press(*popup, "Primary");
    Play(1);
    EXPECT_FALSE(popup);
}

TEST_F(Popups, QuestionsAreClosedByTheirAnswerUnlessItDecides) {
    // With false, the first answer closes the popup and the second press is skipped. With true, it
    // stays open and takes both, giving "no yes ".
    for (const bool decides : {false, true}) {
        auto popup = Open<GenericTwoButtonPopup>("Prefabs/UI/Popups/QuestionPopup");
        popup->SetupTwoButtonPopup("T[AREUSURE]", "T[AREUSURE]", "B[YES]", "B[NO]", decides);
        std::string answers;
        popup->SetPrimaryButtonAction([&] { answers += "yes "; }).SetSecondaryButtonAction([&] { answers += "no "; });
        Press(*popup, "Secondary");
        Play(1);
        EXPECT_EQ(static_cast<bool>(popup), decides);
        if (popup) Press(*popup, "Primary");
        EXPECT_EQ(answers, decides ? "no yes " : "no ");
    }
}

TEST_F(Popups, WhoQuitsIsToldWhenTheDiskHasNotTakenHisProgress) {
    const engine::PlayerFile progress(engine::Folders::Persistent() / "progress");
    const auto text = [&] {
        auto popup = Open<QuitGamePopup>(QuitGamePopup::PopupPath);
        // Waits for background work first, then plays a moment, so the popup can show the outcome
        // of the save before its text is read.
        engine::WorkerPool::WaitUntilIdle();
        Play(0.1);
        return Part(*popup, "Description")->Get<engine::Label>()->Text();
    };
    EXPECT_EQ(text(), LocalisationUtils::GetLocalisedTextFromKey("I[QUIT_GAME_POP_UP]"));
    const engine::LogCapture log;
    // A directory at this path keeps a file from being written there, so it has to exist before
    // Save is called.
    std::filesystem::create_directories(progress.next);  // where the file would be written
    engine::PlayerFiles::Save(progress, "far");
    EXPECT_EQ(text(), LocalisationUtils::GetLocalisedTextFromKey("I[QUIT_NOT_SAVED]"));
    // Clears the way before writing what is still due, so the blocked save is not left behind.
    std::filesystem::remove(progress.next);
    engine::PlayerFiles::WriteDue();
}

}  // namespace
}  // namespace Velmora
