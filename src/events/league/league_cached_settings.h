/*
 * Keeps settings as text in the save, one entry for each id, so that something already running can
 * go on with what it began with. The template does the storing and reading on behalf of the
 * general cache it derives from. The two providers at the end only say which map of which save
 * model is used, where fresh settings come from and whether these replace the kept ones. Changing
 * an entry and asking for the save to be written are separate steps.
 */
#pragma once

#include <string>

#include "core/persistence/serialization/game_data_model_provider.h"
#include "core/persistence/settings/cached_game_settings_provider.h"
#include "core/persistence/settings/global_remote_settings_provider.h"
#include "core/utils/log_utils.h"
#include "events/league/eoc_league_settings_model.h"
#include "events/league/fake_leaderboards_settings_model.h"

namespace Velmora {

// Keeps in the save what each league and each leaderboard began with.
template <class Settings, class Model>
class SavedSettingsProvider : public CachedGameSettingsProvider<Settings> {
protected:
    using typename CachedGameSettingsProvider<Settings>::Shared;
    using Texts = engine::OrderedMap<std::string, std::string>;

    // The reason is kept as a bare pointer, so it has to outlive the provider; both providers
    // below pass a literal.
    SavedSettingsProvider(GameDataModelProvider& models, const GlobalRemoteSettingsProvider& remoteSettings,
                          Texts Model::*texts, const char* reason)
        : m_remoteSettings(remoteSettings), m_models(models), m_texts(texts), m_reason(reason) {}

    // Null stands both for an id that isn't known and for a text that can't be read, so the caller
    // needs just one way to go on without a kept copy.
    Shared GetCachedSettingsForID(const std::string& id) override {
        const std::string* text = SavedTexts().Find(id);
        if (!text) return nullptr;
        try {
            return this->Deserialize(*text);
        } catch (const std::exception& exception) {
            LogUtils::ExceptionLog(exception, fmt::format("Failed whilst deserializing cached {}. Using remote copy "
                                                          "instead.",
                                                          engine::TypeName<Settings>()));
            return nullptr;
        }
    }
    void SetCachedSettingForID(const std::string& id, const Shared& settings) override {
        // Replaces what was kept under the id. This changes only the model in memory;
        // SaveCachedSettings asks for the writing.
        SavedTexts()[id] = this->Serialize(*settings);
    }
    void DeleteCachedSettingForID(const std::string& id) override { SavedTexts().erase(id); }
    void SaveCachedSettings() override { m_models.RequestWriteProgressSaveDataToExternal(m_reason); }

    const GlobalRemoteSettingsProvider& m_remoteSettings;

private:
    // Looked up at every call, because the model belongs to the current player. A reference kept
    // from earlier could belong to another one.
    Texts& SavedTexts() { return m_models.GetOrRegisterForCurrentPlayer<Model>().*m_texts; }

    GameDataModelProvider& m_models;
    // Points to the map inside the model, which lets one template serve models whose maps have
    // different names.
    Texts Model::*m_texts;
    const char* m_reason;
};

// By the league's id.
class EoCLeagueCachedSettingsProvider : public SavedSettingsProvider<EoCIndividualLeagueSettings, EoCLeagueModel> {
public:
    EoCLeagueCachedSettingsProvider(GameDataModelProvider& models, const GlobalRemoteSettingsProvider& remoteSettings)
        : SavedSettingsProvider(models, remoteSettings, &EoCLeagueModel::CachedLeagueSettings,
                                "EoCLeagueCachedSettingsProvider") {}

protected:
    // The flag is read from the remote settings, not from the kept ones, so it can be switched on
    // for leagues that are already running.
    bool ShouldOverrideWithRemoteSettings(const Shared& remote) override { return remote->ShouldOverrideRunningLeague; }
    Shared GetRemoteSetting() override {
        // The remote model holds more than the cache wants, so only its LeagueSettings are copied.
        // Without a model the defaults are used, and the result isn't null, which the check above
        // relies on.
        const auto model = m_remoteSettings.GetDataModelCopy<EoCLeagueSettingsModel>();
        return std::make_shared<EoCIndividualLeagueSettings>(model ? model->LeagueSettings
                                                                   : EoCIndividualLeagueSettings());
    }
};

// By the leaderboard's id.
class FakeLeaderboardCachedSettingsProvider
    : public SavedSettingsProvider<FakeLeaderboardsSettingsModel, FakeLeaderboardCacheModel> {
public:
    FakeLeaderboardCachedSettingsProvider(GameDataModelProvider& models,
                                          const GlobalRemoteSettingsProvider& remoteSettings)
        : SavedSettingsProvider(models, remoteSettings, &FakeLeaderboardCacheModel::LeaderboardSettings,
                                "FakeLeaderboardCachedSettingsProvider") {}

protected:
    bool ShouldOverrideWithRemoteSettings(const Shared& remote) override {
        return remote->ShouldOverrideRunningLeaderboard;
    }
    Shared GetRemoteSetting() override {
        // Here the whole model is what gets cached, and being a copy already it is passed on as it
        // is. The default one has no bots and 0 points for an action.
        Shared settings = m_remoteSettings.GetDataModelCopy<FakeLeaderboardsSettingsModel>();
        return settings ? settings : std::make_shared<FakeLeaderboardsSettingsModel>();
    }
};

}  // namespace Velmora
