/*
 * Changes the language and leads to the about popup. A listener made with the WorldBuilder scene
 * joins it to the settings button at home: the request goes from the UI controller through
 * SettingsAtHome to the popup manager.
 */
#include "app/popups/plain_settings_popup.h"

#include "app/popups/about_info_popup.h"
#include "core/popups/popup_manager.h"
#include "engine/scene/scene.h"
#include "ui/text/language_selection_button.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {

REGISTER_COMPONENT(PlainSettingsPopup);

namespace {

// What the settings button at home leads to.
struct SettingsAtHome : engine::Tracked {
    // A request that comes while another popup is active is dropped, not kept for later.
    explicit SettingsAtHome(WorldBuilderUIController& ui) {
        ui.OnSettingsRequested.Add(this, [this] {
            if (popups->HasNoActivePopup()) popups->Enqueue<PlainSettingsPopup>();
        });
    }
    engine::Inject<PopupManager> popups;
};

// Made at the start because nothing here asks for it, and without it the button would have no
// listener from this code.
void BindSettingsAtHome(engine::Container& container) { container.Single<SettingsAtHome>().AtStart(); }
REGISTER_INSTALLER(WorldBuilder, BindSettingsAtHome);

}  // namespace

void PlainSettingsPopup::ChooseLanguage(const std::string& code) {
    // Set first, since MarkLanguage reads the current language back from the manager to choose the
    // selected button.
    m_localisation->SetCurrentLanguage(m_localisation->GetLanguageWithCode(code));
    m_localisation->SavePersistedLanguage();
    MarkLanguage();
}

// Each button is named by its language's code.
void PlainSettingsPopup::MarkLanguage() {
    const std::string current = m_localisation->CurrentLanguage()->LanguageCode;
    for (auto* button : GetObject().GetAll<UI::LanguageSelectionButton>())
        button->SetIsSelected(button->GetObject().Name() == current);
}

void PlainSettingsPopup::OnAboutPressed() { manager->Push<AboutInfoPopup>(); }

}  // namespace Velmora
