/*
 * Puts leaderboards together from their own data and the settings kept under the same id, and
 * writes the data back to the save.
 */
#include "events/league/leaderboard_service.h"

namespace Velmora {

std::unique_ptr<FakeLeaderboard> LeaderboardService::CreateLeaderboard(FakeLeaderboard::Data definition) {
    // Has to come before the move below, which takes the id away with the definition.
    const auto settings = m_settings.GetSettings(definition.ID);
    auto leaderboard = std::make_unique<FakeLeaderboard>(std::move(definition), *settings);
    Save(*leaderboard);
    return leaderboard;
}

std::unique_ptr<FakeLeaderboard> LeaderboardService::GetLeaderboard(const std::string& id) {
    const FakeLeaderboard::Data* saved = Saved().Find(id);
    return saved ? std::make_unique<FakeLeaderboard>(*saved, *m_settings.GetSettings(id)) : nullptr;
}

void LeaderboardService::Save(const FakeLeaderboard& leaderboard) {
    Saved()[leaderboard.ID()] = leaderboard.SavedData();
    RequestSave();
}

void LeaderboardService::RemoveLeaderboard(const std::string& id) {
    Saved().erase(id);
    // The settings kept for the board go with it, as they are stored apart from its data.
    m_settings.DestroyCachedSettings(id);
}

}  // namespace Velmora
