#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/popups/abstract_popup_controller.h"
#include "engine/scene/template.h"
#include "world/ui/hub/tab_switch_view.h"

namespace Velmora {

// Which tab to open, and what the player shall see there first: a case, a person, a picture. Often nothing.
struct TabLaunchParameters {
    std::string id;
    std::string focusedItem;
};

// What is seen of a tab while it is open; made anew each time.
class TabDisplayView : public engine::Component {
public:
    engine::Ref<AbstractPopupController> rootPopup;  // the popup that it stands in

    // While it can't be dismissed, neither the tab nor the popup closes.
    bool IsDismissable() const { return m_isDismissable; }
    void SetIsDismissable(bool isDismissable) { m_isDismissable = isDismissable; }
    bool IsInteractive() const { return m_isInteractive; }
    void SetIsInteractive(bool isInteractive);

    // `onViewShown` comes when it is in place, `onViewDismissed` when it has gone.
    virtual void ShowView(std::function<void()> onViewShown, const TabLaunchParameters& parameters) = 0;
    // The view destroys its own object.
    virtual void DismissView(bool instant, std::function<void()> onViewDismissed) = 0;

protected:
    virtual void SetInputEnabled(bool isEnabled) = 0;

private:
    bool m_isDismissable = true;
    bool m_isInteractive = true;
    DESCRIBE(TabDisplayView, (engine::Component))
};

// One tab of a popup, as the popup's template lists it.
struct TabInfo {
    std::string tabID;
    engine::SpriteRef tabSprite;
    engine::TemplateLink view;          // with a TabDisplayView
    engine::TemplateLink callToAction;  // an AbstractCallToActionController, which lies on the switch; may be none
    DESCRIBE(TabInfo, (), tabID, tabSprite, view, callToAction)
};

// Tabs inside a popup: a switch for each, and the view of the one that is open. One view goes before the next comes.
class TabulatedPopup : public engine::Component {
public:
    // A view comes, or goes: true when it begins, false when it is over.
    engine::Event<bool> PresentingStateChanged;
    engine::Event<bool> DismissingStateChanged;

    // Makes the switches, and opens the wanted tab, or else the first.
    void Open(AbstractPopupController& rootPopup, const TabLaunchParameters& parameters);
    // Without instantSwitch it only works when nothing else is on its way.
    void ShowView(bool instantSwitch, const TabLaunchParameters& parameters, std::function<void()> onViewShown = {});
    void DismissView(bool instant, std::function<void()> onViewDismissed = {});

    bool IsCurrentTabDismissable() const { return !m_activeView || m_activeView->IsDismissable(); }
    void SetInputState(bool isEnabled);
    bool IsPresenting() const { return m_isPresenting; }
    bool IsDismissing() const { return m_isDismissing; }
    TabDisplayView* ActiveView() const { return m_activeView; }
    const std::string& ActiveTab() const { return m_activeTab; }

private:
    const TabInfo* FindTab(const std::string& tabID) const;
    void AddSwitch(const TabInfo& tab);
    void Present(const TabInfo& tab, const TabLaunchParameters& parameters, std::function<void()> onViewShown);
    void SetPresenting(bool isPresenting);
    void SetDismissing(bool isDismissing);

    std::vector<TabInfo> m_tabIds;
    engine::TemplateLink m_tabSwitch;
    engine::Ref<engine::Object> m_tabRoot;
    engine::Ref<engine::Object> m_viewRoot;
    engine::Ref<AbstractPopupController> m_rootPopup;
    engine::Ref<TabDisplayView> m_activeView;
    std::string m_activeTab;
    std::vector<engine::Ref<TabSwitchView>> m_tabs;
    bool m_isPresenting = false;
    bool m_isDismissing = false;
    DESCRIBE(TabulatedPopup, (engine::Component), m_tabIds, m_tabSwitch, m_tabRoot, m_viewRoot)
};

}  // namespace Velmora
