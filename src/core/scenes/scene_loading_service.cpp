/*
 * Works off two queues, one of loads and one of unloads, with a step for the head of each in an
 * Update. The first step of a request starts the engine's work; later ones wait for its end, then
 * run the callbacks, drop the request and hide the loading screen. New requests join at the back,
 * so a callback may add some while the head is in use. The queues don't wait for each other: a
 * load and an unload can be under way together.
 */
#include "core/scenes/scene_loading_service.h"

#include "engine/base/log.h"

namespace Velmora {

REGISTER_COMPONENT(SceneLoadingService);

namespace {

// Whoever fails at the news must not keep the scene's curtains closed for ever.
template <class News>
void Tell(const char* about, News news) {
    try {
        news();
    } catch (...) { engine::Log::CurrentException(fmt::format("Somebody who heard of {} failed", about)); }
}

}  // namespace

engine::Event<const std::string&>& SceneLoadingService::OnSceneLoadStarted() {
    // Made at the first call, so listeners can subscribe before there is a service.
    static engine::Event<const std::string&> event;
    return event;
}
engine::Event<const std::string&>& SceneLoadingService::OnSceneLoadedComplete() {
    static engine::Event<const std::string&> event;
    return event;
}

SceneLoadingService& SceneLoadingService::Create() {
    engine::Object& object = engine::Object::Create("SceneLoadingService");
    object.KeepAcrossScenes();
    return object.Add<SceneLoadingService>();
}

void SceneLoadingService::LoadSceneAsync(const std::string& sceneName, SceneDelegate onSceneLoaded,
                                         bool showLoadingScreen, engine::SceneMode loadSceneMode) {
    m_sceneLoadingQueue.push_back({sceneName, loadSceneMode, std::move(onSceneLoaded), showLoadingScreen});
}

void SceneLoadingService::UnloadScene(const std::string& sceneName, SceneDelegate onSceneUnloaded,
                                      bool showLoadingScreen) {
    m_sceneUnloadingQueue.push_back({sceneName, std::move(onSceneUnloaded), showLoadingScreen});
}

void SceneLoadingService::Update() {
    ServiceLoadingQueue();
    ServiceUnloadingQueue();
}

void SceneLoadingService::ServiceLoadingQueue() {
    if (m_sceneLoadingQueue.empty()) return;
    SceneLoadingInfo& head = m_sceneLoadingQueue.front();
    if (!head.m_asyncOperation) {
        OnSceneLoadStarted().Raise(head.m_sceneName);
        head.m_asyncOperation = engine::Scenes::Load(head.m_sceneName, head.m_loadSceneMode);
        if (head.m_showLoadingScreen) m_onShowLoadingScreenEvent.Raise();
        // The end is looked for in the next Update at the earliest, even when the load is done at
        // once.
        return;
    }
    if (!head.m_asyncOperation->IsDone()) return;
    // Off the queue only behind the callbacks, so that it counts as loading for them; they may add requests.
    Tell("a loaded scene", [&head] { OnSceneLoadedComplete().Raise(head.m_sceneName); });
    if (head.m_onSceneLoadedDelegate)
        Tell("a loaded scene", [&head] { head.m_onSceneLoadedDelegate(head.m_sceneName); });
    // Copied because pop_front destroys the request that head refers to. The hide event comes
    // after it, so its listeners find IsLoadingScene false when nothing else waits.
    const bool showedLoadingScreen = head.m_showLoadingScreen;
    m_sceneLoadingQueue.pop_front();
    if (showedLoadingScreen) m_onHideLoadingScreenEvent.Raise();
}

void SceneLoadingService::ServiceUnloadingQueue() {
    if (m_sceneUnloadingQueue.empty()) return;
    SceneUnloadingInfo& head = m_sceneUnloadingQueue.front();
    if (!head.m_unloading) {
        head.m_unloading = true;
        engine::Scenes::Unload(head.m_sceneName);
        if (head.m_showLoadingScreen) m_onShowLoadingScreenEvent.Raise();
        return;
    }
    // There is no operation to ask here: the unload counts as finished once the scene can't be
    // found any more.
    if (engine::Scenes::Find(head.m_sceneName)) return;
    if (head.m_onSceneUnloadedDelegate)
        Tell("an unloaded scene", [&head] { head.m_onSceneUnloadedDelegate(head.m_sceneName); });
    const bool showedLoadingScreen = head.m_showLoadingScreen;
    m_sceneUnloadingQueue.pop_front();
    if (showedLoadingScreen) m_onHideLoadingScreenEvent.Raise();
}

}  // namespace Velmora
