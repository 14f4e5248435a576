/*
 * Gives its image the current season's icon, or its pass's, once on creation; without a season
 * nothing changes.
 */
#include "events/season/popups/season_picture.h"

namespace Velmora {

REGISTER_COMPONENT(SeasonPicture);

void SeasonPicture::OnCreated() {
    const SeasonPassEventData* season = m_seasons->Current();
    if (season)
        Get<engine::Image>()->SetSprite(m_icons->FindSprite(m_isPass ? season->PremiumPassUnlockableID() : season->ID));
}

}  // namespace Velmora
