#pragma once

#include "core/audio/audio_dispatcher.h"
#include "engine/animation/animator.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "engine/ui/image.h"

namespace Velmora {

// The curtains that close over one scene and open over the next, with a picture on them meanwhile.
// Their animator knows the flag "DropCurtains" and the triggers "DropCurtainsPause", "CloseAtOnce", "StartLoading" and
// "SkipCurtains"; its clips call the five methods below.
class AnimatedTransitionLoadingController : public engine::Component {
public:
    engine::Event<> OnSceneHidden;
    engine::Event<> OnSceneRevealed;
    // The loading display is up after a pause.
    engine::Event<> OnLoadingDisplay;

    // With a pause the curtains stay closed until StartLoading. Where nothing is seen yet they are closed at once.
    void StartTransition(engine::SpriteRef sprite, AudioDispatcher* audioDispatcher, bool pause,
                         bool isClosedAtOnce = false);
    void StartLoading();
    void StopTransition(AudioDispatcher* audioDispatcher);
    void StopTransitionImmediately(AudioDispatcher* audioDispatcher);

    // False when the template lacks its animator, and nobody would ever hear the end.
    bool CanMove() const { return m_animator && m_animator->Controller(); }
    bool AreCurtainsClosed() const { return m_curtainsAreClosed; }
    const engine::SpriteRef& GetHintImage() const { return m_imageSprite; }

    // --- what clips call
    void Animator_CurtainsClosed() { m_curtainsAreClosed = true; }
    void Animator_CurtainsOpened() { m_curtainsAreClosed = false; }
    void SceneHidden() { OnSceneHidden.Raise(); }
    void LoadingDisplaying() { OnLoadingDisplay.Raise(); }
    void TransitionComplete();

private:
    engine::Ref<engine::Animator> m_animator;
    engine::Ref<engine::Image> m_image;
    bool m_curtainsAreClosed = false;
    engine::SpriteRef m_imageSprite;

    DESCRIBE(AnimatedTransitionLoadingController, (engine::Component), m_animator, m_image, Animator_CurtainsClosed,
             Animator_CurtainsOpened, SceneHidden, LoadingDisplaying, TransitionComplete)
};

}  // namespace Velmora
