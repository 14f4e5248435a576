/*
 * Runs an opened case: it marks the case's data as shown, hands itself to the panels, and offers
 * them large pictures, one recording at a time and ways out of the hub. Setup has to come before
 * anything that reads the case. A recording's ID, its callback and the sound preset are set and
 * cleared together, so an empty ID means that nothing plays.
 */
#include "world/ui/cases/case_overview_popup.h"

#include "core/persistence/serialization/game_data_model_provider.h"
#include "engine/graphics/picture_library.h"
#include "world/ui/cases/case_browser_view_controller.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {

REGISTER_COMPONENT(CaseOverviewPopup);
REGISTER_COMPONENT(CaseOverviewModalImageView);

// What else is heard steps back while a recording plays.
static constexpr const char* k_caseBrowserFadePreset = "CaseBrowserPlay";

AggregatedCaseData& CaseOverviewSubPanelController::Case() const { return m_overview->Case(); }

void CaseOverviewPopup::Setup(AggregatedCaseData& caseData, CaseBrowserViewController& browser) {
    m_case = &caseData;
    m_browser = &browser;
    // The frame is updated before the cards and panels are refreshed, because the panels read
    // their values from Shown().
    caseData.SetUserDataShown(AggregatedCaseData::FrameFlags::All);
    m_dataModels->RequestWriteProgressSaveDataToExternal("Cases");
    browser.RefreshEntries();
    // List order matters: the notes panel has to precede the clue buttons, whose Initialize
    // selects a clue and fills the notes. The other way round, the notes panel would clear them
    // again.
    for (const auto& panel : m_subPanelControllers) {
        if (panel) panel->Initialize(*this);
    }
}

void CaseOverviewPopup::OnBackButtonPressed() {
    // While the picture's dismiss clip runs its object is still active, so a second press ends
    // here too and does not close the popup.
    if (m_modalImageView && m_modalImageView->GetObject().IsActive()) return m_modalImageView->OnCloseButtonPressed();
    AbstractPopupController::OnBackButtonPressed();
}

void CaseOverviewPopup::OnDestroying() { RequestStopAudio(m_playingAudioID); }

// --- ways out

void CaseOverviewPopup::LeaveFor(std::function<void()> go) {
    const engine::Ref<CaseBrowserViewController> browser = m_browser;
    // Runs once the popup is dismissed, so it captures the browser and the target by value and
    // nothing of the popup itself. The hub closes before the new place opens.
    DismissAndThen([browser, go = std::move(go)] {
        if (browser) browser->DismissFromCaseOverview();
        go();
    });
}

void CaseOverviewPopup::GoToHiddenObjectScene(const std::string& sceneID) {
    LeaveFor([ui = &*m_ui, sceneID] { ui->PresentHOGList(sceneID); });
}

void CaseOverviewPopup::GoToPlot(const std::string& plotID) {
    LeaveFor([ui = &*m_ui, plotID] { ui->TryPresentRestoration(plotID, {}); });
}

// --- pictures and recordings

void CaseOverviewPopup::ViewImage(const std::string& picture, float scale, float rotation) {
    if (!m_modalImageView || !engine::PictureLibrary::Exists(picture)) return;
    m_modalImageView->GetObject().SetActive(true);
    m_modalImageView->Initialize(engine::PictureLibrary::Find(picture), scale, rotation);
}

bool CaseOverviewPopup::RequestStartAudio(const std::string& audioID, std::function<void()> onFinished) {
    // Even a request with an empty ID stops the current recording first. The stopped one's
    // callback is dropped, not called.
    RequestStopAudio(m_playingAudioID);
    if (audioID.empty()) return false;
    m_audioDispatcher->AddPreset(k_caseBrowserFadePreset);
    m_audioDispatcher->Play(audioID);
    m_playingAudioID = audioID;
    m_onAudioFinished = std::move(onFinished);
    return true;
}

bool CaseOverviewPopup::RequestStopAudio(const std::string& audioID) {
    if (audioID.empty() || audioID != m_playingAudioID) return false;
    // The argument may be m_playingAudioID itself, so the sound is stopped before that string is
    // cleared.
    m_audioDispatcher->StopSound(audioID);
    m_audioDispatcher->RemovePreset(k_caseBrowserFadePreset);
    m_playingAudioID.clear();
    m_onAudioFinished = {};
    return true;
}

void CaseOverviewPopup::Update() {
    if (m_playingAudioID.empty() || m_audioDispatcher->IsPlayingAudio(NamedAudioGroup::CaseBrowser)) return;
    // The callback is taken out first because stopping clears it, and is called last so that it
    // finds the popup idle and may start another recording.
    const auto onFinished = std::move(m_onAudioFinished);
    RequestStopAudio(m_playingAudioID);
    if (onFinished) onFinished();
}

void CaseOverviewModalImageView::Initialize(const engine::SpriteRef& picture, float scale, float rotation) {
    if (!m_image) return;
    m_image->SetSprite(picture);
    m_image->GetObject().SetScale(scale);
    m_image->GetObject().SetRotation(rotation);
}

void CaseOverviewModalImageView::OnCloseButtonPressed() {
    // Further taps during the dismiss clip are ignored. With an animator, the view is only hidden
    // when the clip calls AnimatorDismissAnimationComplete.
    if (std::exchange(m_dismissing, true)) return;
    if (m_animator) m_animator->SetTrigger("Dismiss");
    else AnimatorDismissAnimationComplete();
}

void CaseOverviewModalImageView::AnimatorDismissAnimationComplete() {
    m_dismissing = false;
    GetObject().SetActive(false);
}

}  // namespace Velmora
