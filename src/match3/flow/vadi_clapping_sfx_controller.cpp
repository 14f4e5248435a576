/*
 * Follows the popup on the same object: its intro's start plays a sound, its finish starts a clip,
 * and a tap removes that clip.
 */
#include "match3/flow/vadi_clapping_sfx_controller.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(VadiClappingSfxController);

void VadiClappingSfxController::OnStart() {
    auto* popup = Get<LevelCompletePopup>();
    popup->OnIntroStart.Add(this, [this] { m_audioDispatcher->Play(m_introSoundEventName); });
    popup->OnIntroFinish.Add(this, &VadiClappingSfxController::Clap);
    popup->OnTapped.Add(this, [this] { m_clapping.Remove(); });
}

void VadiClappingSfxController::Clap() {
    const auto* image = m_friend->Get<engine::Image>();
    // Clips are found by the sprite's name, so a picture without an entry starts nothing.
    const auto* clip = image && image->GetSprite() ? m_clappingAnimations.Find(image->GetSprite()->name) : nullptr;
    if (clip) m_clapping = m_friend->Start(*clip);
}

}  // namespace Velmora::MatchThree
