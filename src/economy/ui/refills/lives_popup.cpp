#include "economy/ui/refills/lives_popup.h"

#include <algorithm>

#include "engine/animation/easing.h"
#include "ui/text/localisation_utils.h"

namespace Velmora {

REGISTER_COMPONENT(LivesPopup);

void LivesPopup::ShowAmount(float amount) {
    for (std::size_t i = 0; i < m_hearts.size(); ++i) {
        const float part = std::clamp(amount - static_cast<float>(i), 0.0f, 1.0f);
        m_hearts[i]->GetObject().SetActive(part > 0);
        m_hearts[i]->GetObject().SetScale(engine::Eased(engine::Ease::EaseOutBack, part));
    }
    const int extra = static_cast<int>(amount) - static_cast<int>(m_hearts.size());
    m_extraText->GetObject().SetActive(extra > 0);
    m_extraText->SetText("+" + LocalisationUtils::GetLocalisedDouble(extra));
}

}  // namespace Velmora
