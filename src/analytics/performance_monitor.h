#pragma once

#include <optional>
#include <string>

#include "analytics/frame_rate_performance_tracker.h"
#include "analytics/loading_monitor.h"
#include "core/scenes/scene_settings.h"
#include "core/services/update_controller.h"

namespace Velmora {

// The names of what is measured. Scenes go by theirs.
struct PerformanceDefs {
    static constexpr const char* k_hogScene = "HOGSCENE";
    static constexpr const char* k_m3Scene = "M3SCENE";
    static constexpr const char* k_wbScene = "WBSCENE";
    static constexpr const char* k_gdprScene = "GDPRSCENE";
    static constexpr const char* k_socialLoginScene = "SOCIALSCENE";
    static constexpr const char* k_storeFrontScene = "STORESCENE";
    static constexpr const char* k_debugScene = "DEBUGSCENE";
    static constexpr const char* k_launcherScene = "LAUNCHERSCENE";
    static constexpr const char* k_cinematicTestScene = "CINEMATICTESTSCENE";
    static constexpr const char* k_mainMenuScene = "MAINMENUSCENE";

    static constexpr const char* k_gameLoadTime = LoadingMonitor::k_gameLoadTime;
    static constexpr const char* k_loginToGM = "LoginToGM";
    static constexpr const char* k_initDLCService = "InitDLCService";
    static constexpr const char* k_enterContentRoot = "EnterContentRoot";
    static constexpr const char* k_initPlayerSave = "InitPlayerSave";
    static constexpr const char* k_loadPlayerSave = "LoadPlayerSave";
    static constexpr const char* k_initInventory = "InitInventory";
    static constexpr const char* k_conflictResolution = "CRSCENE";
    static constexpr const char* k_worldFirst =
        "WorldFirst";  // the world's first load, which reads more than later ones
    static constexpr const char* k_storeLoadEvent = "StoreLoadEvent";
    static constexpr const char* k_dlcWaitTime = "DLCWaitTime";  // adds up
};

// Measures how long the player waits and how smoothly scenes run, for the records of what was played in them.
class PerformanceMonitor : public engine::Tracked {
public:
    struct ScenePerformance {
        float loadTime = 0;  // seconds, of the last time; 0 when it was never loaded
        FPSSessionData frameRate;
    };

    PerformanceMonitor(LoadingMonitor& loads, UpdateController& updateController, const SceneSettings& scenes);

    // What the game waits for, by a name of PerformanceDefs.
    LoadingMonitor& Loads() { return m_loads; }

    // Anew, for what begins now. Levels and the world at home begin by themselves.
    void StartTrackingFPS();
    // By the scene's name in PerformanceDefs.
    ScenePerformance GetScenePerformance(const std::string& sceneId) const;
    // For a scene that lies over another one, whose own count waits meanwhile.
    void StartAdditiveSceneFPSTracking();
    FPSSessionData StopAdditiveSceneFPSTrackingAndGetSessionResults();

    // Seconds; none when there was no such load.
    std::optional<float> TryGetLastLoadTime(const std::string& name) const;
    std::optional<float> TryGetMeanLoadTime(const std::string& name) const;
    std::optional<float> TryGetMedianLoadTime(const std::string& name) const;
    std::optional<float> TryGetCumulativeTime(const std::string& name) const;

private:
    void OnFrame();
    void OnSceneLoadStarted(const std::string& scenePath);
    void OnSceneLoaded(const std::string& scenePath);
    void AddToStatistics(engine::JsonValue& report);
    // Under which name the load of a scene is measured now; none for scenes that nobody asks for.
    const char* LoadNameOf(const std::string& scenePath) const;

    LoadingMonitor& m_loads;
    engine::OrderedMap<std::string, const char*> m_sceneIds;  // by path
    FrameRatePerformanceTracker m_frameRate;
    FrameRatePerformanceTracker m_additiveFrameRate;
};

}  // namespace Velmora
