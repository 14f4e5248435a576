/*
 * Turns a case's data into a card. Setup binds the case and browser, writes the texts and puts the
 * card in the state the player saw last, while the pending state already decides whether the lock
 * text is needed. Refresh updates the shown progress and the badge, Show fills the meters from
 * that progress, and a tap goes back to the browser.
 */
#include "world/ui/cases/case_view.h"

#include "core/utils/log_utils.h"
#include "engine/graphics/picture_library.h"
#include "world/ui/cases/case_browser_view_controller.h"

namespace Velmora {

REGISTER_COMPONENT(CaseView);
REGISTER_COMPONENT(CaseViewCTAController);

CaseView::States CaseView::ToViewState(const AggregatedCaseData& caseData, bool usePending) {
    // The release status outranks the player's progress, so a case that is coming soon or hidden
    // looks that way even if its saved state says more. Otherwise usePending picks the frame: the
    // newest state or the one last shown.
    if (caseData.Data.ReleaseStatus == CaseReleaseStatus::ComingSoon) return States::ComingSoon;
    if (caseData.Data.ReleaseStatus == CaseReleaseStatus::Hidden) return States::Hidden;
    switch (usePending ? caseData.Pending().State : caseData.Shown().State) {
        case CaseState::Locked: return States::Revealed;
        case CaseState::Unlocked: return States::Unlocked;
        case CaseState::Complete: return States::Completed;
        case CaseState::Claimed: return States::Claimed;
    }
    // Reached only by a state value outside the four above, which then hides the card.
    return States::Hidden;
}

void CaseView::Setup(AggregatedCaseData& caseData, CaseBrowserViewController& browser) {
    m_caseData = &caseData;
    m_caseBrowser = &browser;
    const std::string& picture = caseData.Data.ListImageID;
    if (!engine::PictureLibrary::Exists(picture))
        LogUtils::WarningLog("Case had no thumbnail or thumbnail could not be found at path:\r\n\t" + picture);
    else if (m_caseThumbnail) m_caseThumbnail->SetSprite(engine::PictureLibrary::Find(picture));
    const int number = caseData.Index + 1;
    if (m_caseNumberText) m_caseNumberText->Populate("T[CASE_NUMBER]", {{{"CASE", std::to_string(number)}}});
    if (m_caseNameText) m_caseNameText->SetKey(caseData.Data.Name);
    if (m_statusText) {
        // A card whose lock is about to open has nothing more to wait for.
        m_statusText->GetObject().SetActive(number > 1 && ToViewState(caseData, true) == States::Revealed);
        m_statusText->Populate("I[CASE_LOCKED]", {{{"CASE", std::to_string(number - 1)}}});
    }
    // The name of the enum value is what selects the state, so renaming a value in States also
    // changes what is asked for here.
    ToState(std::string(engine::EnumName(ToViewState(caseData, false))), true);
    if (m_CTAController) m_CTAController->Init(caseData);
    Refresh();
}

void CaseView::SetIsCurrent(bool isCurrent) {
    const engine::SpriteRef& frame = isCurrent ? m_currentActiveSprite : m_defaultSprite;
    // If the wanted sprite is not set, the frame keeps the one it has.
    if (m_cardFrame && frame) m_cardFrame->SetSprite(frame);
}

void CaseView::Refresh() {
    // Needs Setup to have run, as the case is used unchecked here. Show and OnOpenPressed do
    // tolerate a card without one.
    m_caseData->SetUserDataShown(AggregatedCaseData::FrameFlags::AllNormalizedProgress);
    if (m_CTAController) m_CTAController->UpdateCallToActionState();
}

void CaseView::Show() {
    BrowserEntryView::Show();
    if (m_caseData) UpdateProgressMeters();
}

void CaseView::UpdateProgressMeters() {
    const CaseUserDataModel::Frame& shown = m_caseData->Shown();
    // A meter for something the case does not have is hidden instead of standing at zero; the
    // story meter is always part of the case.
    const auto fill = [](UI::LinearProgressMeter* meter, float progress, bool isPartOfCase = true) {
        if (!meter) return;
        meter->GetObject().SetActive(isPartOfCase);
        if (isPartOfCase) meter->SetProgress(progress);
    };
    fill(m_caseProgress, shown.NarrativeProgress);
    fill(m_wbProgress, shown.RestorationProgress, !m_caseData->Data.RestorationPlotID.empty());
    fill(m_hogProgress, shown.HiddenObjectMasteryProgress, !m_caseData->Data.HiddenObjectMasterySceneIDs.empty());
}

void CaseView::OnOpenPressed() {
    if (m_caseData && m_caseBrowser) m_caseBrowser->OnCasePressed(*m_caseData);
}

}  // namespace Velmora
