#pragma once

#include <string>
#include <vector>

#include "app/startup/build_info.h"
#include "services/localisation/localisation_manager.h"

namespace Velmora::Launcher {

enum class VendorType { Windows, Android, Amazon, iOS };
DESCRIBE_ENUM(VendorType, Windows, Android, Amazon, iOS)

// What a backend client tells the backend about this game. Where the backend is, the client knows itself.
class IGMConfigProvider {
public:
    virtual ~IGMConfigProvider() = default;
    virtual const std::string& GameCode() const = 0;
    virtual const std::string& DefaultLanguage() const = 0;
    virtual const std::vector<std::string>& FallbackLanguages() const = 0;
    virtual VendorType Vendor() const = 0;
    virtual const std::string& ClientVersion() const = 0;
    virtual const std::string& Scale() const = 0;
};

// The language is the one that the player had at the start.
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
