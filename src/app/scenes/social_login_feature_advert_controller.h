#pragma once

#include "core/animation/animated_game_component.h"
#include "core/popups/popup_manager.h"
#include "events/event_adverts.h"

namespace Velmora {

// Shows the invitation of a live event on the title, when there is one. It comes behind the menu, and makes room for
// popups.
class SocialLoginFeatureAdvertController : public AnimatedGameComponent {
public:
    // The menu is there.
    void BeginAdvertIntro();

protected:
    void OnStart() override;

private:
    void Enter() { TriggerAnimation("Present"); }
    void Exit() { TriggerAnimation("Dismiss"); }

    engine::Ref<PopupManager> m_popupManager;
    engine::Inject<EventAdvertProvider> m_advertProvider;
    engine::Ref<engine::Object> m_currentFeatureAdvert;
    bool m_introPlayed = false;
    DESCRIBE(SocialLoginFeatureAdvertController, (AnimatedGameComponent), m_popupManager, BeginAdvertIntro)
};

}  // namespace Velmora
