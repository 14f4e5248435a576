/*
 * Fills the tab of cases and answers presses on them. ConstructViews builds one entry for each
 * case in the service's order, and CacheUnseenProgress collects the state changes the player
 * hasn't seen. A press then leads either to the reward, which closes the whole popup, or to the
 * case's overview, during which the tab takes no input.
 */
#include "world/ui/cases/case_browser_view_controller.h"

#include "core/popups/popup_manager.h"
#include "core/utils/log_utils.h"
#include "economy/ui/gifts/gift_award_placeholder_popup.h"
#include "engine/base/storage/joint_write.h"
#include "world/cases/case_data_service.h"
#include "world/scene/held_screen.h"
#include "world/ui/cases/case_overview_popup.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {

REGISTER_COMPONENT(CaseBrowserViewController);
REGISTER_COMPONENT(CaseBrowserCTAController);

// Old entries go first, and the cases are updated before their order is read. If several cases are
// unlocked, the last in order becomes the current one.
void CaseBrowserViewController::ConstructViews() {
    ClearEntries();
    m_caseDataService->UpdateCases();
    for (const std::string& id : m_caseDataService->GetOrderedCaseIDs(true)) {
        AggregatedCaseData* caseData = m_caseDataService->GetCaseData(id);
        auto* view = m_entryTemplate.Instantiate(m_contentRoot).Get<CaseView>();
        if (!view) continue;
        AddEntry(id, *view);
        view->Setup(*caseData, *this);
        if (caseData->Pending().State == CaseState::Unlocked) m_currentCase = id;
    }
    // A second pass, because the current case is known only when all have been looked at.
    for (const auto& [id, entry] : Entries()) static_cast<CaseView&>(*entry).SetIsCurrent(id == m_currentCase);
    if (auto* last = m_comingSoonTemplate.Instantiate(m_contentRoot).Get<BrowserEntryView>()) AddEntry("", *last);
}

// Both state names are taken before the state is marked as shown, since afterwards the difference
// could no longer be read. An entry without case data or without a new state is passed over.
engine::OrderedMap<std::string, std::vector<BrowserDelta>> CaseBrowserViewController::CacheUnseenProgress() {
    engine::OrderedMap<std::string, std::vector<BrowserDelta>> unseen;
    for (const auto& [id, entry] : Entries()) {
        AggregatedCaseData* caseData = m_caseDataService->GetCaseData(id);
        if (!caseData || !caseData->HasNewState()) continue;
        const auto nameOf = [caseData](bool usePending) {
            return std::string(engine::EnumName(CaseView::ToViewState(*caseData, usePending)));
        };
        unseen[id].push_back({nameOf(false), nameOf(true)});
        caseData->SetUserDataShown(AggregatedCaseData::FrameFlags::State);
    }
    return unseen;
}

// A step to "Completed" starts from "Clean", whatever its fromState says; any other starts from
// its own fromState.
std::string CaseBrowserViewController::StateBefore(const BrowserDelta& delta) const {
    return delta.toState == "Completed" ? "Clean" : delta.fromState;
}

void CaseBrowserViewController::RefreshEntries() {
    for (const auto& [id, entry] : Entries()) static_cast<CaseView&>(*entry).Refresh();
}

void CaseBrowserViewController::DismissFromCaseOverview() {
    if (rootPopup) rootPopup->Dismiss(true);
}

// The order matters: an unclaimed reward comes before the overview. The lock is judged by the
// state shown to the player, so a case that still looks locked doesn't react, even if its pending
// state is further on.
void CaseBrowserViewController::OnCasePressed(AggregatedCaseData& caseData) {
    if (!IsInteractive() || caseData.Shown().State == CaseState::Locked) return;
    if (caseData.ShouldClaimReward()) return ClaimCaseReward(caseData);
    if (caseData.IsReleased()) ShowCaseOverview(caseData);
}

// Input is off before the popup is pushed and returns when it closes. If no popup came about,
// nothing would report a closing, so input is given back at once and no event is sent.
void CaseBrowserViewController::ShowCaseOverview(AggregatedCaseData& caseData) {
    SetIsInteractive(false);
    auto* popup = m_popupManager->Push<CaseOverviewPopup>([&](CaseOverviewPopup& overview) {
        overview.Setup(caseData, *this);
        HeldScreen::WhileOpen(overview, *m_ui, WorldBuilderUIMode::CaseOverviewMode);
        overview.OnPopupClosed.Add(this, [this] { SetIsInteractive(true); });
    });
    if (!popup) return SetIsInteractive(true);
    const bool hasClues = !caseData.Pending().ClueTask.empty();
    m_eventNotifier->NotifyListeners({"OnCaseOpened", {{"CaseID", caseData.Data.ID}, {"HasClues", hasClues}}});
}

void CaseBrowserViewController::ClaimCaseReward(AggregatedCaseData& caseData) {
    // The reward, and that it was claimed: both are stored, or neither.
    const engine::JointWrite together;
    caseData.EnsureClaimed();
    caseData.SetUserDataShown(AggregatedCaseData::FrameFlags::State);
    // The claim stays recorded even without a reward, and the tab remains open with its entries
    // refreshed.
    if (!caseData.RewardData) {
        LogUtils::WarningLog("Case " + caseData.Data.ID + " has no reward but tried to claim one");
        return RefreshEntries();
    }
    GiftAwardPlaceholderPopup::EnqueueGift(*m_popupManager,
                                           {.rewards = caseData.RewardData->Rewards, .textKey = "T[CASE_SOLVED]"});
    DismissFromCaseOverview();
}

// The level limit is inclusive: with a minimum of 10, new clues show the badge at level 10 but not
// at 9.
bool CaseBrowserCTAController::NewIconEnabled() const {
    return m_newIconOverrideState && m_levels->CurrentLevel() >= m_minLevelToShow && m_caseDataService->AnyNewClues();
}

}  // namespace Velmora
