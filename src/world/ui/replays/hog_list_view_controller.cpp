/*
 * Fills the browser with a card for each browsable level and answers what is pressed on the cards.
 * ConstructViews first brings the replay states up to the story and then builds the cards from the
 * records. A launch goes to HOGManager, whose answer comes back through OnReplay and leads to the
 * purchase, to the energy offer or back to the list. The list is not interactive while one of
 * these is going on, so each way that opens nothing has to switch it on again.
 */
#include "world/ui/replays/hog_list_view_controller.h"

#include "economy/ui/refills/energy_popup.h"
#include "hidden_object/replay/hog_progress.h"
#include "hidden_object/ui/mastery_popups.h"
#include "world/ui/replays/hog_list_view_entry.h"

namespace Velmora {

REGISTER_COMPONENT(HOGListViewController);

using HiddenObject::HOGLevelDescription;

void HOGListViewController::OnStart() { m_replays->OnReplay.Add(this, &HOGListViewController::OnReplay); }
void HOGListViewController::OnDestroyed() {
    // Find can give null here, and then there is nothing left to unsubscribe from.
    if (auto* replays = m_replays.Find()) replays->OnReplay.RemoveAll(this);
}

void HOGListViewController::SetInputEnabled(bool isEnabled) {
    BaseBrowserController::SetInputEnabled(isEnabled);
    if (m_mainCanvasGroup) m_mainCanvasGroup->SetInteractable(isEnabled);
}

// --- the cards

void HOGListViewController::UnlockWhatTheStoryHasPlayed() {
    for (const std::string& id : m_levelLibrary->GetBrowsableLevels()) {
        m_replays->RevealHogReplay(id);
        const HOGLevelDescription* level = m_levelLibrary->GetLevelDescription(id);
        // One finished task is enough, whether the state or the cache knows of it. A level without
        // tasks is revealed but not unlocked here.
        const bool wasPlayed = std::ranges::any_of(level->taskIds, [this](const std::string& task) {
            return m_taskManager->IsTaskStateComplete(task) || m_taskManager->IsTaskStateCompleteInCache(task);
        });
        if (wasPlayed) m_replays->UnlockHogReplay(id);
    }
}

void HOGListViewController::ConstructViews() {
    // Has to come before the cards are set up: a level unlocked later would still have a locked
    // card with a price of 0.
    UnlockWhatTheStoryHasPlayed();
    auto& progress = m_dataModels->GetOrRegisterForCurrentPlayer<HiddenObjectLevelsProgressModel>();
    for (const std::string& id : m_levelLibrary->GetBrowsableLevels()) {
        const HOGLevelDescription& level = *m_levelLibrary->GetLevelDescription(id);
        auto* card = engine::Instantiate<HOGListViewEntry>(
            level.specialListPrefab.empty() ? m_entryTemplate.Path() : level.specialListPrefab, m_contentRoot);
        if (!card) continue;
        const HiddenObjectLevelProgressModel& record = HiddenObject::GetOrCreate(progress, id);
        // Relies on the order of ReplayState: Unlocked and all that follows it count as open and
        // get the price of their mastery level.
        const bool isOpen = record.State >= ReplayState::Unlocked;
        card->Setup(level, record,
                    isOpen ? HiddenObject::EnergyIn(m_replays->GetPricesForMasteryLevel(record.MasteryLevel)) : 0);
        card->LaunchLevelEvent.Add(this, [this](const std::string& levelId) { m_replays->LaunchHogReplay(levelId); });
        card->ShowMasteryProgressEvent.Add(this, &HOGListViewController::ShowMasteryProgress);
        AddEntry(id, *card);
    }
    if (auto* more = m_comingSoonTemplate.Instantiate(m_contentRoot).Get<BrowserEntryView>()) AddEntry("", *more);
}

engine::OrderedMap<std::string, std::vector<BrowserDelta>> HOGListViewController::CacheUnseenProgress() {
    engine::OrderedMap<std::string, std::vector<BrowserDelta>> changes;
    if (!m_replays->HasUnseenProgress()) return changes;
    for (const auto& [id, entries] : m_replays->PullPendingStates()) {
        for (const auto& entry : entries) {
            const auto* state = std::get_if<HOGUnseenProgressModel::ReplayStateChange>(&entry.to);
            if (!state) continue;  // scores count up after the replay itself
            // The key is made only here, so a level with nothing but new scores does not appear
            // among the changes.
            changes[id].push_back(
                {std::string(engine::EnumName(state->FromState)), std::string(engine::EnumName(state->ToState))});
        }
    }
    return changes;
}

std::string HOGListViewController::StateBefore(const BrowserDelta& delta) const {
    // A step from Unlocked to Mastered starts from "Clean", one from Revealed to Unlocked starts
    // from "Revealed".
    return delta.toState == engine::EnumName(ReplayState::Mastered) ? "Clean" : delta.fromState;
}

// The newest scene that there is something to win in.
std::string HOGListViewController::DefaultFocus() const {
    const std::vector<std::string> levels = m_levelLibrary->GetLevels();
    // Searches from the back. If the last of three levels is mastered and the first two are
    // unlocked, the second is chosen. Levels without a card are passed over.
    const auto newest = std::find_if(levels.rbegin(), levels.rend(), [this](const std::string& id) {
        return Entries().contains(id) && m_replays->GetHogReplayState(id) == ReplayState::Unlocked;
    });
    return newest == levels.rend() ? std::string() : *newest;
}

// --- playing again

void HOGListViewController::OnReplay(const HiddenObject::ReplayEventArgs& args) {
    SetIsInteractive(false);
    if (args.Status == HiddenObject::RequestStatus::Success) StartRoutine(ShowPurchase(args));
    else if (HiddenObject::LacksEnergy(args.Status)) OfferEnergy();
    else SetIsInteractive(true);
}

engine::Routine HOGListViewController::ShowPurchase(HiddenObject::ReplayEventArgs args) {
    // HOGHubPopup asks for this before it closes, so the popup stays until the replay goes on.
    SetIsDismissable(false);
    const auto* card = dynamic_cast<const HOGListViewEntry*>(Entries().at(args.LevelID).Get());
    if (card && m_spendCeremony)
        co_await m_spendCeremony->Play(HiddenObject::EnergyIn(args.PaidPrice), card->EnergyIcon());
    // The player comes back to the list.
    m_session->RequestPresentHogList = true;
    // Comes last, when the ceremony is over and the request to present the list is set.
    args.Continuation();
}

// The list is interactive again as soon as it is seen again.
void HOGListViewController::OfferEnergy() {
    const auto* offer = m_popupManager->Push<EnergyPopup>([this](EnergyPopup& popup) {
        popup.SetLaunchContext("out_of_energy");
        popup.OnCrossFeatureActionEvent.Add(this, [this] { OnCrossFeatureActionEvent.Raise(); });
    });
    // Without a popup on top, the hub is not shown anew, and nothing else would make the list
    // interactive again.
    if (!offer) SetIsInteractive(true);
}

void HOGListViewController::ShowMasteryProgress(const std::string& levelId) {
    SetIsInteractive(false);
    auto& progress = m_dataModels->GetOrRegisterForCurrentPlayer<HiddenObjectLevelsProgressModel>();
    // The setup refers to local variables, so it has to run before this method returns.
    const auto* shown = m_popupManager->Push<HiddenObject::MasteryPopup>([&](HiddenObject::MasteryPopup& popup) {
        popup.Setup(m_replays->Settings(), HiddenObject::GetOrCreate(progress, levelId),
                    *m_levelLibrary->GetLevelDescription(levelId));
    });
    if (!shown) SetIsInteractive(true);
}

void HOGListViewController::ShowMasteryInfoPopup() {
    // The button belongs to the popup around the list, so it can be pressed while the list itself
    // is locked.
    if (!IsInteractive()) return;
    SetIsInteractive(false);
    const auto* shown = m_popupManager->Push<HiddenObject::MasteryInfoPopup>(
        [this](HiddenObject::MasteryInfoPopup& popup) { popup.Setup(*m_replays); });
    if (!shown) SetIsInteractive(true);
}

}  // namespace Velmora
