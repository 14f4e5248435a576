#pragma once

#include <string>
#include <vector>

#include "core/persistence/settings/game_settings_data_model.h"
#include "engine/base/preferences.h"
#include "engine/scene/template.h"

namespace Velmora {

// Lets the operators open the debug menu in a build that players have. It counts from the next start on.
struct DebugMenuOTASettings : SettingsModel<DebugMenuOTASettings> {
    static constexpr const char* k_typeAndVersion = "st.debugmenu-settings-model.v1";

    bool enabled = false;
    bool passwordRequired = true;
    std::string password;  // an empty one opens nothing
    int numClicksToOpen = 1;
    bool autoStartConsoleOnDevice = false;

    DESCRIBE(DebugMenuOTASettings, (GameSettingsDataModel), enabled, passwordRequired, password, numClicksToOpen,
             autoStartConsoleOnDevice)
};

// What the menu is made of, and its pages.
struct DebugMenuSettings {
    static constexpr const char* k_path = "Settings/DebugMenuSettings";

    std::vector<engine::TemplateLink> rootPageTemplates;  // in the order of their buttons
    engine::TemplateLink buttonTemplate;                  // leads to a page
    engine::TemplateLink debugMenuTemplate;
    engine::TemplateLink accessButtonTemplate;
    std::string key;  // opens and closes the menu
    // What testers use most in a scene, in one popup: classes of pages, by the scene's name.
    engine::OrderedMap<std::string, std::vector<std::string>> sceneMenus;
    engine::OrderedMap<std::string, std::string> languageKeys;  // a language's code for each key

    DESCRIBE(DebugMenuSettings, (), rootPageTemplates, buttonTemplate, debugMenuTemplate, accessButtonTemplate, key,
             sceneMenus, languageKeys)
};

// Remembers on this device who has given the password.
class DebugMenuStorage {
public:
    explicit DebugMenuStorage(engine::Preferences& preferences) : m_preferences(preferences) {}
    bool IsDebugPlayer() const;
    void SetIsDebugPlayer(bool isDebugPlayer);

private:
    static constexpr const char* KStorageKey = "Velmora_Debug_Player";
    engine::Preferences& m_preferences;
};

}  // namespace Velmora
