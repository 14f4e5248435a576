#pragma once

#include "core/persistence/serialization/game_data_model_provider.h"
#include "match3/levels/level_library.h"
#include "progression/locking_gate_service.h"

namespace Velmora::MatchThree {

// Tells which levels can be played: those in the list that no gate holds back.
class MatchThreeAvailabilityService {
public:
    enum class LevelUnavailableReason { Available, OutOfContent, BehindLockingGate };

    MatchThreeAvailabilityService(GameDataModelProvider& gameDataModelProvider, LevelLibrary& levelLibrary,
                                  GlobalRemoteSettingsProvider& remoteSettings, LockingGateService& lockingGates)
        : m_gameDataModelProvider(gameDataModelProvider),
          m_levelLibrary(levelLibrary),
          m_remoteSettings(remoteSettings),
          m_lockingGates(lockingGates) {}

    // Levels count from 1. A gate holds back its own level and all behind it.
    LevelUnavailableReason WhyUnavailable(int levelIndex) const;
    bool IsLevelAvailable(int levelIndex) const {
        return WhyUnavailable(levelIndex) == LevelUnavailableReason::Available;
    }
    int GetLastLevelAvailable() const;
    // The player has won all there was.
    bool IsOutOfMatchThreeContent() const;
    // Moves a player on who was waiting for the next level.
    void CheckForNewMatchThreeContent();

private:
    bool IsLocked(const std::string& gateID) const;
    // The first level that is held back.
    int FirstLockedLevel() const;

    GameDataModelProvider& m_gameDataModelProvider;
    LevelLibrary& m_levelLibrary;
    GlobalRemoteSettingsProvider& m_remoteSettings;
    LockingGateService& m_lockingGates;
};

}  // namespace Velmora::MatchThree
