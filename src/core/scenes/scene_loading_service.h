#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "engine/scene/scene.h"

namespace Velmora {

// Loads and unloads scenes one after the other, in the order of the requests. Nothing starts or ends within a call.
class SceneLoadingService : public engine::Component {
public:
    using SceneDelegate = std::function<void(const std::string& sceneName)>;

    // Raised around requests that asked for the loading screen.
    engine::Event<> m_onShowLoadingScreenEvent;
    engine::Event<> m_onHideLoadingScreenEvent;
    // For whoever times the loads, without knowing the service.
    static engine::Event<const std::string&>& OnSceneLoadStarted();
    static engine::Event<const std::string&>& OnSceneLoadedComplete();

    // On an object that survives scene loads.
    static SceneLoadingService& Create();

    void LoadSceneAsync(const std::string& sceneName, SceneDelegate onSceneLoaded = {}, bool showLoadingScreen = false,
                        engine::SceneMode loadSceneMode = engine::SceneMode::Single);
    void UnloadScene(const std::string& sceneName, SceneDelegate onSceneUnloaded = {}, bool showLoadingScreen = false);
    // Also while a request still waits.
    bool IsLoadingScene() const { return !m_sceneLoadingQueue.empty(); }

    void Update() override;

private:
    struct SceneLoadingInfo {
        std::string m_sceneName;
        engine::SceneMode m_loadSceneMode;
        SceneDelegate m_onSceneLoadedDelegate;
        bool m_showLoadingScreen;
        std::shared_ptr<engine::SceneLoad> m_asyncOperation = nullptr;  // none until it has begun
    };
    struct SceneUnloadingInfo {
        std::string m_sceneName;
        SceneDelegate m_onSceneUnloadedDelegate;
        bool m_showLoadingScreen;
        bool m_unloading = false;
    };
    void ServiceLoadingQueue();
    void ServiceUnloadingQueue();

    std::deque<SceneLoadingInfo> m_sceneLoadingQueue;
    std::deque<SceneUnloadingInfo> m_sceneUnloadingQueue;

    DESCRIBE(SceneLoadingService, (engine::Component))
};

}  // namespace Velmora
