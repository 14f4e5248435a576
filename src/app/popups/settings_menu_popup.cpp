/*
 * Sets up the switches, hints and version on waking, then passes each press to the service or
 * popup that handles it. Popups are pushed through this popup's own manager, while support gets
 * that manager handed over. A listener made with the WorldBuilder scene opens the menu from the
 * settings button at home.
 */
#include "app/popups/settings_menu_popup.h"

#include "app/popups/about_info_popup.h"
#include "app/popups/edit_profile_popup.h"
#include "app/popups/language_popups.h"
#include "core/popups/popup_manager.h"
#include "core/services/app_store_utils.h"
#include "core/services/user_properties_signal.h"
#include "core/utils/build_info.h"
#include "engine/platform/desktop.h"
#include "engine/scene/scene.h"
#include "services/cross_promotion/cross_promo_flow_controller.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {

REGISTER_COMPONENT(SettingsMenuPopup);

namespace {

// What the settings button at home leads to.
struct SettingsAtHome : engine::Tracked {
    // Opens the menu only when no popup is active; otherwise the request is lost.
    explicit SettingsAtHome(WorldBuilderUIController& ui) {
        ui.OnSettingsRequested.Add(this, [this] {
            if (popups->HasNoActivePopup()) popups->Enqueue<SettingsMenuPopup>();
        });
    }
    engine::Inject<PopupManager> popups;
};

void BindSettingsAtHome(engine::Container& container) { container.Single<SettingsAtHome>().AtStart(); }
REGISTER_INSTALLER(WorldBuilder, BindSettingsAtHome);

// Shared by the profile and about popups, to tell them where they were opened from.
constexpr const char* k_launchContext = "launch_via_world_settings";

}  // namespace

void SettingsMenuPopup::OnAwake() {
    // Silent, because OnNotificationsChanged would otherwise store the setting again and fire a
    // signal without the player having touched anything.
    m_notificationsSwitch->SetOnSilently(m_notifications->AreAllowed());
    // Where notifications can't be allowed, the switch still shows the state but can't be moved.
    m_notificationsSwitch->SetInteractable(m_notifications->CanBeAllowed());
    m_vibrationHint->SetActive(!m_haptics->IsSupported());
    // OnRatePressed opens the store without asking whether there is a page, so the button is
    // hidden when there is none.
    m_rateButton->SetActive(AppStoreUtils::HasPage());
    m_versionText->Populate("H[VERSION_NO]", {{{"VERSION", BuildManager::Data().ApplicationVersion}}});
}

// The signal carries the switch's new position and doesn't read the service again: switching off
// sends notif_allowed as false.
void SettingsMenuPopup::OnNotificationsChanged(bool areOn) {
    m_notifications->Allow(areOn);
    m_signalBus->Fire(UserPropertiesSignal{{{"notif_allowed", areOn}}});
}

void SettingsMenuPopup::OnProfilePressed() {
    manager->Push<EditProfilePopup>([](EditProfilePopup& popup) { popup.SetLaunchContext(k_launchContext); });
}
void SettingsMenuPopup::OnLanguagePressed() { manager->Push<LanguageSelectPopup>(); }
void SettingsMenuPopup::OnHelpPressed() { m_support->ShowFAQs(*manager); }
void SettingsMenuPopup::OnSupportPressed() { m_support->ShowConversation(*manager); }
void SettingsMenuPopup::OnCrossPromoPressed() {
    m_otherGames->OpenCrossPromoHub(CrossPromoFlowController::PromoType::Manual, true);
}
void SettingsMenuPopup::OnRatePressed() { AppStoreUtils::OpenAppStore(); }
void SettingsMenuPopup::OnInfoPressed() {
    manager->Push<AboutInfoPopup>([](AboutInfoPopup& popup) { popup.SetLaunchContext(k_launchContext); });
}

}  // namespace Velmora
