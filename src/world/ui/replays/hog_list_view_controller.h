#pragma once

#include "core/popups/popup_manager.h"
#include "core/scenes/world_builder_session_state.h"
#include "hidden_object/replay/hog_manager.h"
#include "hidden_object/ui/energy_spend_ceremony.h"
#include "world/story/task_manager.h"
#include "world/ui/hub/base_browser_controller.h"

namespace Velmora {

// The hidden-object scenes that can be played again. Those that have opened up or were mastered since the player looked
// last do so before his eyes.
class HOGListViewController : public BaseBrowserController {
public:
    // The player goes elsewhere while his energy comes back.
    engine::Event<> OnCrossFeatureActionEvent;

    void ShowMasteryInfoPopup();

protected:
    void OnStart() override;
    void OnDestroyed() override;
    void SetInputEnabled(bool isEnabled) override;
    void ConstructViews() override;
    engine::OrderedMap<std::string, std::vector<BrowserDelta>> CacheUnseenProgress() override;
    std::string StateBefore(const BrowserDelta& delta) const override;
    std::string DefaultFocus() const override;

private:
    void UnlockWhatTheStoryHasPlayed();
    void OnReplay(const HiddenObject::ReplayEventArgs& args);
    engine::Routine ShowPurchase(HiddenObject::ReplayEventArgs args);
    void OfferEnergy();
    void ShowMasteryProgress(const std::string& levelId);

    engine::Ref<engine::CanvasGroup> m_mainCanvasGroup;
    engine::TemplateLink m_entryTemplate;
    engine::TemplateLink m_comingSoonTemplate;  // the card behind the last scene
    engine::Ref<HiddenObject::EnergySpendCeremony> m_spendCeremony;
    engine::Inject<HiddenObject::HOGLevelLibrary> m_levelLibrary;
    engine::Inject<HiddenObject::HOGManager> m_replays;
    engine::Inject<GameDataModelProvider> m_dataModels;
    engine::Inject<TaskManager> m_taskManager;
    engine::Inject<WorldBuilderSessionState> m_session;
    engine::Inject<PopupManager> m_popupManager;
    DESCRIBE(HOGListViewController, (BaseBrowserController), m_mainCanvasGroup, m_entryTemplate, m_comingSoonTemplate,
             m_spendCeremony)
};

}  // namespace Velmora
