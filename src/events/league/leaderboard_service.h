#pragma once

#include <memory>
#include <string>

#include "events/league/fake_leaderboard.h"
#include "events/league/league_cached_settings.h"

namespace Velmora {

// Makes leaderboards, and keeps the player's part of them in the save.
class LeaderboardService {
public:
    LeaderboardService(GameDataModelProvider& models, FakeLeaderboardCachedSettingsProvider& settings)
        : m_models(models), m_settings(settings) {}

    std::unique_ptr<FakeLeaderboard> CreateLeaderboard(FakeLeaderboard::Data definition);
    // None when the save doesn't know it.
    std::unique_ptr<FakeLeaderboard> GetLeaderboard(const std::string& id);
    void Save(const FakeLeaderboard& leaderboard);
    void RemoveLeaderboard(const std::string& id);

private:
    auto& Saved() { return m_models.GetOrRegisterForCurrentPlayer<LeaderboardModel>().Leaderboards; }
    void RequestSave() { m_models.RequestWriteProgressSaveDataToExternal("LeaderboardSaveProvider"); }

    GameDataModelProvider& m_models;
    FakeLeaderboardCachedSettingsProvider& m_settings;
};

}  // namespace Velmora
