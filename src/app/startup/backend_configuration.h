#pragma once

#include <string>
#include <vector>

#include "backend/client/gm_config_provider.h"
#include "core/utils/build_info.h"
#include "services/localisation/localisation_manager.h"

namespace Velmora::Launcher {

// What the backend learns of this game. The language is the one that the player had at the start.
class GMConfigurationKZR : public IGMConfigProvider {
public:
    static inline const std::string k_gameCode = "kz";

    explicit GMConfigurationKZR(const Core::Localisation::LocalisationManager& localisation)
        : m_defaultLanguage(localisation.CurrentLanguage()->LanguageCode) {}

    const std::string& GameCode() const override { return k_gameCode; }
    const std::string& DefaultLanguage() const override { return m_defaultLanguage; }
    const std::vector<std::string>& FallbackLanguages() const override { return m_fallbackLanguages; }
    // Desktops count as what the backend knows of them.
    VendorType Vendor() const override { return VendorType::Windows; }
    const std::string& ClientVersion() const override { return BuildManager::Data().ApplicationVersion; }
    const std::string& Scale() const override { return m_scale; }

private:
    std::string m_defaultLanguage;
    std::vector<std::string> m_fallbackLanguages;
    std::string m_scale = "x1";
};

}  // namespace Velmora::Launcher
