/*
 * Fetches the event's advert and keeps it hidden until BeginAdvertIntro. From then on a launched
 * popup dismisses it, and it returns when all popups are closed.
 */
#include "app/scenes/social_login_feature_advert_controller.h"

namespace Velmora {

REGISTER_COMPONENT(SocialLoginFeatureAdvertController);

void SocialLoginFeatureAdvertController::OnStart() {
    m_currentFeatureAdvert = m_advertProvider->TryGetEventAdvertObject();
    if (!m_currentFeatureAdvert) return;
    m_currentFeatureAdvert->SetParent(&GetObject());
    m_currentFeatureAdvert->SetActive(false);
    m_popupManager->OnPopupLaunchedEvent.Add(this, [this] {
        if (m_introPlayed) Exit();
    });
    m_popupManager->OnAllPopupsClosedEvent.Add(this, [this] {
        if (m_introPlayed) Enter();
    });
}

void SocialLoginFeatureAdvertController::BeginAdvertIntro() {
    // The exchange sets the flag on the first call, so later calls don't play the intro again.
    if (!m_currentFeatureAdvert || std::exchange(m_introPlayed, true)) return;
    m_currentFeatureAdvert->SetActive(true);
    Enter();
}

}  // namespace Velmora
