#pragma once

#include "core/utils/event_notifier.h"
#include "match3/levels/level_menu.h"
#include "world/ui/call_to_action/abstract_call_to_action_controller.h"
#include "world/ui/cases/case_view.h"
#include "world/ui/hub/base_browser_controller.h"

namespace Velmora {

class CaseDataService;
class WorldBuilderUIController;

// The tab with the story's cases. What has happened since the last look is played on their cards; a tap opens a case.
class CaseBrowserViewController : public BaseBrowserController {
public:
    void OnCasePressed(AggregatedCaseData& caseData);
    // Another look at what the cards say, for instance after a case was read.
    void RefreshEntries();
    // Closes the hub at once, since the player goes somewhere else.
    void DismissFromCaseOverview();

protected:
    void ConstructViews() override;
    engine::OrderedMap<std::string, std::vector<BrowserDelta>> CacheUnseenProgress() override;
    std::string StateBefore(const BrowserDelta& delta) const override;
    std::string DefaultFocus() const override { return m_currentCase; }

private:
    void ShowCaseOverview(AggregatedCaseData& caseData);
    // Cases that were completed before rewards were given by themselves.
    void ClaimCaseReward(AggregatedCaseData& caseData);

    engine::TemplateLink m_entryTemplate;
    engine::TemplateLink m_comingSoonTemplate;  // the card behind the last case
    std::string m_currentCase;
    engine::Inject<CaseDataService> m_caseDataService;
    engine::Inject<PopupManager> m_popupManager;
    engine::Inject<WorldBuilderUIController> m_ui;
    engine::Inject<EventNotifier> m_eventNotifier;
    DESCRIBE(CaseBrowserViewController, (BaseBrowserController), m_entryTemplate, m_comingSoonTemplate)
};

// The badge on the tab: some case has news. Before the given level cases are no subject yet.
class CaseBrowserCTAController : public AbstractCallToActionController {
protected:
    bool NewIconEnabled() const override;

private:
    int m_minLevelToShow = 0;
    engine::Inject<CaseDataService> m_caseDataService;
    engine::Inject<ILevelMenu> m_levels;
    DESCRIBE(CaseBrowserCTAController, (AbstractCallToActionController), m_minLevelToShow)
};

}  // namespace Velmora
