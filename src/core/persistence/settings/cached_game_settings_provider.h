#pragma once

#include <memory>
#include <string>

#include "core/persistence/json/json.h"

namespace Velmora {

// Settings that must not change under a running feature: each instance of it, such as one league, keeps the settings
// it started with. Derived classes say where the copies are kept and when newer settings may replace them.
template <class Settings>
class CachedGameSettingsProvider {
public:
    using Shared = std::shared_ptr<const Settings>;

    virtual ~CachedGameSettingsProvider() = default;

    // Settings for all instances, for tests and tools; none lifts them.
    void SetOverride(Shared settings) { m_overridenSettings = std::move(settings); }

    Shared GetSettings(const std::string& id) {
        if (m_overridenSettings) return m_overridenSettings;
        const Shared remote = GetRemoteSetting();
        if (!ShouldOverrideWithRemoteSettings(remote)) {
            if (Shared cached = GetCachedSettingsForID(id)) return cached;
        }
        SetCachedSettingForID(id, remote);
        SaveCachedSettings();
        return remote;
    }
    void DestroyCachedSettings(const std::string& id) {
        DeleteCachedSettingForID(id);
        SaveCachedSettings();
    }

    static std::string Serialize(const Settings& settings) {
        return Json::Serialize(settings, true, Json::Settings().NameEnumerations());
    }
    static Shared Deserialize(const std::string& text) {
        auto settings = std::make_shared<Settings>();
        const std::string source = "cached settings";
        engine::JsonReader(source).ReplaceLists().Read(*settings, engine::ParseJson(text, source)).ThrowProblems();
        return settings;
    }

protected:
    virtual Shared GetCachedSettingsForID(const std::string& id) = 0;
    virtual void SetCachedSettingForID(const std::string& id, const Shared& settings) = 0;
    virtual void DeleteCachedSettingForID(const std::string& id) = 0;
    virtual void SaveCachedSettings() = 0;
    virtual bool ShouldOverrideWithRemoteSettings(const Shared& remote) = 0;
    virtual Shared GetRemoteSetting() = 0;

private:
    Shared m_overridenSettings;
};

}  // namespace Velmora
