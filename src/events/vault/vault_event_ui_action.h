#pragma once

#include "events/timed/icons/transient_icon_manager.h"
#include "events/timed/icons/vault_transient_icon.h"
#include "events/vault/vault_event_controller.h"
#include "world/ui/scene_entry_sequencer.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {

class VaultPopup;

// Shows vaults at home: when the player comes in, those that are over and then those that begin; and one of them
// whenever he touches its icon. There he also sees the coins of his last level come in.
class VaultEventUIAction : public engine::Tracked {
public:
    VaultEventUIAction(VaultEventController& vaults, TransientIconManager& icons, SceneEntrySequencer& sequencer,
                       WorldBuilderUIController& ui);

    // False when it can't be shown.
    bool TryOpenSingleVaultPopup(const std::string& key);

private:
    void PlanSteps(SceneEntryPlan& plan);
    engine::Routine HandleInitialVaultPopupQueue(SceneEntryTask::Pointer task);
    engine::Routine ShowUntilClosed(std::string key, bool isFirstOpen);
    engine::Routine CountNewCoins();
    VaultPopup* MakePopup(const std::string& key, bool isFirstOpen);

    VaultEventController& m_vaults;
    TransientIconManager& m_icons;
    SceneEntrySequencer& m_sequencer;
    WorldBuilderUIController& m_ui;
    engine::Inject<PopupManager> m_popupManager;
};

// Tells the icon of a vault how things stand in it.
class VaultIconFiller : public engine::Component {
protected:
    void OnStart() override;

private:
    void Refresh();
    void ShowPicture(const std::string& purchasableID);

    engine::Inject<VaultEventController> m_vaults;
    engine::Inject<VaultEventUIAction> m_popups;
    engine::Inject<GlobalRemoteSettingsProvider> m_settings;
    DESCRIBE(VaultIconFiller, (engine::Component))
};

}  // namespace Velmora
