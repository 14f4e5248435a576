#pragma once

#include <functional>

#include "engine/scene/component.h"
#include "engine/scene/drawable.h"
#include "engine/ui/image.h"

namespace Velmora {

// The sheet that is faded in: its opacity, and its colour.
class TransitionCanvas : public engine::Component {
public:
    void UseBlackBacking(bool use);
    void SetOpacity(float opacity);

private:
    engine::Ref<engine::CanvasGroup> CanvasGroup;
    engine::Ref<engine::Image> Backing;
    DESCRIBE(TransitionCanvas, (engine::Component), CanvasGroup, Backing)
};

// Hides one scene behind a plain sheet and reveals the next.
class TransitionView : public engine::Component {
public:
    using Callback = std::function<void()>;
    static constexpr const char* k_templatePath = "Prefabs/UI/TransitionCanvas";

    // Fades the sheet in. Without a duration it never shows.
    void StartHideCurrent(float duration, Callback onCurrentHidden, bool useBlackTransition);
    void StartRevealNext(float duration, Callback onNextRevealed);
    bool IsActivelyTransitioning() const {
        return m_transitionState == TransitionState::HideCurrent || m_transitionState == TransitionState::RevealNext;
    }

protected:
    void OnCreated() override;
    void Update() override;

private:
    enum class TransitionState { NotTransitioning, HideCurrent, WaitingOnLoad, RevealNext };

    void Begin(TransitionState state, float duration, Callback callback);
    void ShowCanvas(bool isShown);
    void UpdateView();

    TransitionState m_transitionState = TransitionState::NotTransitioning;
    Callback m_onDone;
    engine::Ref<TransitionCanvas> m_transitionCanvas;
    float m_duration = 0;
    float m_remainingTime = 0;

    DESCRIBE(TransitionView, (engine::Component))
};

}  // namespace Velmora
