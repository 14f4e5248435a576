/*
 * Puts storage trouble before the player as popups and turns the button presses into tasks that
 * callers can await. Ask and Show wait until the scene has a popup manager, queue a popup whose
 * buttons complete a task source, and end with that source; Tell and TellThatTheGameIsDamaged
 * supply Show with content. Update works apart from them: it polls a storing task frame by frame,
 * while m_notice and m_hasTold keep its warning from being repeated needlessly. The function at
 * the end needs neither scene nor popups and loads its own texts.
 */
#include "app/startup/storage_messages.h"

#include "app/popups/storage_trouble_popup.h"
#include "core/popups/popup_manager.h"
#include "core/scenes/tutorial_watch.h"
#include "engine/app/main_loop.h"
#include "engine/base/frame_time.h"
#include "engine/platform/window.h"
#include "engine/scene/scene.h"
#include "services/localisation/languages.h"
#include "services/localisation/text_localisation_manager.h"
#include "ui/popups/generic_popup.h"

namespace Velmora {

using engine::FileState;

// Looked up anew at each call, because the active scene can change between frames or during a
// wait. Callers must check for null.
PopupManager* StorageMessages::Popups() { return engine::Scenes::Active().GetContainer().Find<PopupManager>(); }

// A banner lies over all popups, and over a notice that came meanwhile. The dim sheet is its own.
bool StorageMessages::IsBannerShown() {
    const PopupManager* popups = Popups();
    return popups && popups->OverlayShown() && popups->HasNoActivePopup();
}

engine::Task<IStorageMessages::Answer> StorageMessages::Ask(File file, FileState state) {
    const auto canShow = engine::Until([] { return Popups() != nullptr; });
    co_await canShow;
    const engine::TaskSource<Answer> answer;
    // Makes the handler for one button. It holds copies of the source and the answer, since the
    // press comes after these locals were set up; both buttons complete the same source.
    const auto give = [answer](Answer given) { return [answer, given] { answer.Complete(given); }; };
    auto* popup = Popups()->Enqueue<StorageTroublePopup>(
        [&](StorageTroublePopup& made) { made.Setup(file, state, give(Answer::TryAgain), give(Answer::BeginAnew)); });
    // Without an answer nothing may be played: it would be lost, or overwrite what is there.
    if (!popup) engine::MainLoop::Quit(1);
    // Without a popup no button can complete the source, so the caller gets no answer while the
    // program quits.
    const engine::Task<Answer> answering = answer.GetTask();
    co_return co_await answering;
}

engine::Task<> StorageMessages::Show(std::function<void(GenericPopup&)> fill) {
    const auto canShow = engine::Until([] { return Popups() != nullptr; });
    co_await canShow;
    const engine::TaskSource<> read;
    const auto* popup = Popups()->Enqueue<GenericPopup>([&](GenericPopup& made) {
        made.SetIsClosableByUser(false);
        made.HideCloseButton();
        made.SetPrimaryButtonAction([read] { read.Complete(); });
        // Comes last, so that the caller's content can override the defaults above.
        fill(made);
    });
    // A notice that can't be queued counts as read, unlike the question in Ask: nobody could end
    // the wait.
    if (!popup) co_return;
    const engine::Task<> reading = read.GetTask();
    co_await reading;
}

engine::Task<> StorageMessages::Tell(std::string title, std::string text) {
    return Show([title, text](GenericPopup& popup) { popup.Populate(title, text, "B[OK]"); });
}

engine::Task<> StorageMessages::TellThatTheGameIsDamaged(std::string files, bool canGoOn) {
    const engine::Task<> telling = Show([files, canGoOn](GenericPopup& popup) {
        popup.Populate("T[GAME_DAMAGED]", "I[GAME_DAMAGED]", canGoOn ? "B[OK]" : "B[QUIT]", {{{"FILES", files}}});
    });
    co_await telling;
    if (canGoOn) co_return;
    engine::MainLoop::Quit();
    // Quitting may take effect only after the call, so a condition that is never true holds the
    // caller back until then.
    const auto forEver = engine::Until([] { return false; });
    co_await forEver;
}

void StorageMessages::Update() {
    // A lesson would lie over the notice, which can wait.
    const auto* tutorials = engine::Scenes::Active().GetContainer().Find<ITutorialWatch>();
    const bool isTaught = tutorials && tutorials->HasActiveTutorial();
    if (isTaught && m_notice && Popups() && Popups()->CurrentPopup() == m_notice && !m_notice->IsDismissing())
        m_notice->Dismiss(true);
    if (m_storing.IsValid() && m_storing.IsDone()) {
        // Taking the task out leaves m_storing invalid, so a result is used once. Success clears
        // m_hasTold, and a later failure is told anew. A failure that can't be shown now gets its
        // next chance with the result of another try.
        if (std::exchange(m_storing, {}).Result()) m_hasTold = false;
        else if (!m_hasTold && !m_notice && !isTaught && !IsBannerShown()) TellThatNothingIsStored();
    }
    // Counts down in unscaled time. With 0.01 s left and a frame of 0.016 s the wait falls to
    // -0.006, is set back to 5, and a new try starts.
    m_wait -= engine::Time::UnscaledDelta();
    if (m_wait > 0) return;
    m_wait = k_secondsBetweenTries;
    m_storing = engine::PlayerFiles::WhenStored();
}

// The notice may go with its scene before it was read; then it comes again.
void StorageMessages::TellThatNothingIsStored() {
    if (!Popups()) return;
    m_notice = Popups()->Enqueue<GenericPopup>([this](GenericPopup& popup) {
        popup.Populate("T[SAVE_NOT_STORED]", "I[SAVE_NOT_STORED]", "B[OK]");
        popup.SetIsClosableByUser(false);
        popup.HideCloseButton();
        // Only the press counts as told. A notice taken away for a lesson leaves m_hasTold false,
        // so a later failed try can queue another.
        popup.SetPrimaryButtonAction([this] { m_hasTold = true; });
    });
}

void TellThatTheGameIsRunning(bool isOffscreen) {
    using namespace Core::Localisation;
    KZRLanguageProvider languages;
    TextLocalisationManager texts;
    texts.LoadAssets(languages.GetRecommendedLanguage(GetPreferredLocales()), languages.BaseLanguage());
    const std::string text = texts.LookupString("I[GAME_IS_RUNNING]");
    engine::Log::Error("{} ({})", text, engine::Folders::Persistent().string());
    if (!isOffscreen) engine::Window::ShowMessage("Tern Bay", text);
}

}  // namespace Velmora
