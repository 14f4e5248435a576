#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/scenes/transition_service.h"
#include "ui/meters/linear_progress_meter.h"
#include "ui/text/localised_text.h"
#include "ui/text/random_text_selector.h"

namespace Velmora::UI {

// How the loading screen hears of the start-up.
class IStartupProgress {
public:
    virtual ~IStartupProgress() = default;
    virtual void Follow(const engine::Tracked* owner, std::function<void(int completed, int total)> handler) = 0;
    virtual void StopFollowing(const engine::Tracked* owner) = 0;
    virtual engine::Event<>& StartedEvent() = 0;
};

// The bar and the tips that are seen while the game starts. Stays over scene changes until one of its last scenes is
// there.
class InitialisationLoadingScreenController : public engine::Component {
protected:
    void OnCreated() override;
    void Update() override;
    void OnDestroyed() override;

private:
    void UpdateLoadingBar(int completed, int total);
    void OnSceneReached(const std::string& sceneName);
    void ShowNextTip();
    void SetVisible(bool isVisible);

    engine::Ref<engine::CanvasGroup> m_group;
    engine::Ref<LinearProgressMeter> m_progressBar;
    engine::Ref<LocalisedText> m_tipText;
    std::vector<std::string> m_tips;  // keys
    std::vector<std::string> m_terminationScenes;
    float m_timeBetweenMessages = 4;
    float m_timeUntilShown = 0.4f;  // of the game's start; a quick one would only let the screen flash

    float m_timer = 0;
    std::optional<RandomTextSelector> m_randomTextSelector;
    bool m_isStarted = false;
    engine::Inject<IStartupProgress> m_startup;
    engine::Inject<TransitionService> m_transitionService;

    DESCRIBE(InitialisationLoadingScreenController, (engine::Component), m_group, m_progressBar, m_tipText, m_tips,
             m_terminationScenes, m_timeBetweenMessages, m_timeUntilShown)
};

}  // namespace Velmora::UI
