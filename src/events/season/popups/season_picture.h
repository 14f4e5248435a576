#pragma once

#include "engine/ui/image.h"
#include "events/season/season_pass_event_controller.h"
#include "ui/items/item_icon_provider.h"

namespace Velmora {

// Shows what levels bring in the current season, or its pass, on screens that all seasons share.
class SeasonPicture : public engine::Component {
protected:
    void OnCreated() override;

private:
    bool m_isPass = false;
    engine::Inject<SeasonPassEventController> m_seasons;
    engine::Inject<UI::ItemIconProvider> m_icons;
    DESCRIBE(SeasonPicture, (engine::Component), m_isPass)
};

}  // namespace Velmora
