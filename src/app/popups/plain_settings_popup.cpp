#include "app/popups/plain_settings_popup.h"

#include "app/popups/about_info_popup.h"
#include "core/popups/popup_manager.h"
#include "engine/scene/scene.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {

REGISTER_COMPONENT(PlainSettingsPopup);

namespace {

// What the settings button at home leads to.
struct SettingsAtHome : engine::Tracked {
    explicit SettingsAtHome(WorldBuilderUIController& ui) {
        ui.OnSettingsRequested.Add(this, [this] { popups->Enqueue<PlainSettingsPopup>(); });
    }
    engine::Inject<PopupManager> popups;
};

void BindSettingsAtHome(engine::Container& container) { container.Single<SettingsAtHome>().AtStart(); }
REGISTER_INSTALLER(WorldBuilder, BindSettingsAtHome);

}  // namespace

void PlainSettingsPopup::ChooseLanguage(const std::string& code) {
    m_localisation->SetCurrentLanguage(m_localisation->GetLanguageWithCode(code));
    m_localisation->SavePersistedLanguage();
}

void PlainSettingsPopup::OnAboutPressed() { manager->Push<AboutInfoPopup>(); }

}  // namespace Velmora
