#pragma once

#include <map>
#include <string>
#include <vector>

#include "analytics/loading_monitor.h"
#include "core/scenes/scene_settings.h"
#include "core/services/update_controller.h"
#include "core/utils/ring_buffer.h"

namespace Velmora {

// How many frames a second the game has drawn of late.
struct FPSSessionData {
    float MeanFPS = 0;
    // So few they were in the worst hundredth, the worst twentieth and the worse half of all seconds.
    float Percentile1 = 0, Percentile5 = 0, Percentile50 = 0;
    float TimeTaken = 0;  // seconds
};

// Counts the frames of each second, and remembers the last ten minutes.
class FrameRatePerformanceTracker {
public:
    void Start(double now);
    void CountFrame(double now);
    // All zero before the first second is over.
    FPSSessionData SessionData() const;

private:
    static constexpr int k_size = 600;  // seconds

    RingBuffer<int> m_buffer{k_size};
    double m_secondBegan = 0;
    int m_frames = 0;  // of the running second
    int m_elapsedSeconds = 0;
    bool m_isRunning = false;
};

// Measures how long scenes take to load and how smoothly they run, for the records of what was played in them.
class PerformanceMonitor : public engine::Tracked {
public:
    // The names by which the scenes of play are asked for.
    static constexpr const char* k_hogScene = "HOGSCENE";
    static constexpr const char* k_m3Scene = "M3SCENE";
    static constexpr const char* k_wbScene = "WBSCENE";
    struct ScenePerformance {
        float loadTime = 0;  // seconds, of the last time; 0 when it was never loaded
        FPSSessionData frameRate;
    };

    PerformanceMonitor(LoadingMonitor& loads, UpdateController& updateController, const SceneSettings& scenes);

    // Anew, for what begins now.
    void StartTrackingFPS();
    ScenePerformance GetScenePerformance(const std::string& sceneId) const;

private:
    void OnFrame();
    void OnSceneLoaded(const std::string& scenePath);

    LoadingMonitor& m_loads;
    std::map<std::string, std::string> m_scenePaths;  // by id
    std::map<std::string, float> m_loadTimes;         // by path
    FrameRatePerformanceTracker m_frameRate;
};

}  // namespace Velmora
