/*
 * Moves a popup from one tab to the next. Open makes the switches and shows the first view; later
 * a press or a caller goes through ShowView, which dismisses the open view and presents the next
 * from the dismissal's callback. The presenting and dismissing flags go up before a view starts to
 * move and down in its callback, and each time an event tells the popup around the tabs.
 */
#include "world/ui/hub/tabulated_popup.h"

#include <algorithm>

#include "autotest/hooks/game_hooks.h"
#include "core/utils/log_utils.h"
#include "world/ui/call_to_action/abstract_call_to_action_controller.h"

namespace Velmora {

REGISTER_COMPONENT(TabulatedPopup);

void TabDisplayView::SetIsInteractive(bool isInteractive) {
    m_isInteractive = isInteractive;
    SetInputEnabled(isInteractive);
}

// --- the switches

void TabulatedPopup::Open(AbstractPopupController& rootPopup, const TabLaunchParameters& parameters) {
    m_rootPopup = &rootPopup;
    for (const TabInfo& tab : m_tabIds) AddSwitch(tab);
    // A single tab needs no switch.
    if (m_tabRoot) m_tabRoot->SetActive(m_tabIds.size() > 1);
    // An unknown id falls back to the first tab, without its focused item.
    if (FindTab(parameters.id)) return ShowView(false, parameters);
    if (!m_tabIds.empty()) ShowView(false, {m_tabIds.front().tabID, {}});
}

// The pointer leads into m_tabIds and holds as long as that list isn't changed.
const TabInfo* TabulatedPopup::FindTab(const std::string& tabID) const {
    const auto found = std::ranges::find(m_tabIds, tabID, &TabInfo::tabID);
    return found == m_tabIds.end() ? nullptr : &*found;
}

void TabulatedPopup::AddSwitch(const TabInfo& tab) {
    auto* tabSwitch = m_tabSwitch.Instantiate(m_tabRoot).Get<TabSwitchView>();
    if (!tabSwitch) return;
    tabSwitch->Initialise(tab.tabID, tab.tabSprite);
    engine::Ref<AbstractCallToActionController> callToAction;
    if (tab.callToAction)
        callToAction = tab.callToAction.Instantiate(&tabSwitch->GetObject()).Get<AbstractCallToActionController>();
    tabSwitch->Pressed.Add(this, [this, callToAction](const std::string& tabID) {
        // The press asks for an instant switch, which skips ShowView's test for movement, so the
        // popup's own state has to hold it back.
        if (!m_rootPopup || !m_rootPopup->IsInteractive()) return;
        if (callToAction) callToAction->OverrideNewIconState(false);
        ShowView(true, {tabID, {}});
    });
    m_tabs.emplace_back(tabSwitch);
}

// --- the views

void TabulatedPopup::ShowView(bool instantSwitch, const TabLaunchParameters& parameters,
                              std::function<void()> onViewShown) {
    const TabInfo* tab = FindTab(parameters.id);
    if (!tab) return LogUtils::ErrorLog("Attempted to construct a tab view that did not exist");
    // onViewShown isn't called for a tab that is open already.
    if (parameters.id == m_activeTab) return;
    if (!instantSwitch && (m_isPresenting || m_isDismissing || (m_activeView && !m_activeView->IsInteractive())))
        return;
    if (!m_activeView) return Present(*tab, parameters, std::move(onViewShown));
    // If the open view can't be dismissed, DismissView returns without calling back, and the old
    // tab stays.
    DismissView(true, [=, this] { Present(*tab, parameters, onViewShown); });
}

void TabulatedPopup::Present(const TabInfo& tab, const TabLaunchParameters& parameters,
                             std::function<void()> onViewShown) {
    engine::Object& object = tab.view.Instantiate(m_viewRoot);
    m_activeView = object.Get<TabDisplayView>();
    if (!m_activeView) {
        object.Destroy();
        return LogUtils::ErrorLog("Attempted to construct a tab view that did not exist");
    }
    // Set only once the view is known to exist, so a failed tab doesn't count as open and can be
    // asked for again.
    m_activeTab = tab.tabID;
    for (const auto& tabSwitch : m_tabs) tabSwitch->SetActive(tabSwitch->ID() == tab.tabID);
    // Before ShowView, because a view may call back at once, and then the flag would be raised
    // last and stay up.
    SetPresenting(true);
    m_activeView->rootPopup = m_rootPopup;
    const auto onShown = [this, onViewShown = std::move(onViewShown)] {
        SetPresenting(false);
        TELL_TESTS(Rivet::RivetEventDefs::WorldBuilder::TabulatedPopupTabShownEvent{.tabID = m_activeTab});
        if (onViewShown) onViewShown();
    };
    m_activeView->ShowView(onShown, parameters);
}

void TabulatedPopup::DismissView(bool instant, std::function<void()> onViewDismissed) {
    if (m_isDismissing || !m_activeView || !m_activeView->IsDismissable()) return;
    SetDismissing(true);
    m_activeView->DismissView(instant, [this, onViewDismissed = std::move(onViewDismissed)] {
        SetDismissing(false);
        // A view that was still on its way in never arrives.
        if (m_isPresenting) SetPresenting(false);
        // Cleared before the callback: when switching, that callback runs Present, which sets both
        // for the next view.
        m_activeView = nullptr;
        m_activeTab.clear();
        if (onViewDismissed) onViewDismissed();
    });
}

void TabulatedPopup::SetInputState(bool isEnabled) {
    if (m_activeView) m_activeView->SetIsInteractive(isEnabled);
}

void TabulatedPopup::SetPresenting(bool isPresenting) {
    m_isPresenting = isPresenting;
    PresentingStateChanged.Raise(isPresenting);
}

void TabulatedPopup::SetDismissing(bool isDismissing) {
    m_isDismissing = isDismissing;
    DismissingStateChanged.Raise(isDismissing);
}

}  // namespace Velmora
