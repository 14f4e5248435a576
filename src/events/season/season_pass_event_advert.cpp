/*
 * Offers an invitation to the active season, built from a template when one is asked for and
 * titled with the season's own text key.
 */
#include "events/season/season_pass_event_advert.h"

#include "engine/scene/template.h"

namespace Velmora {

REGISTER_COMPONENT(SeasonPassFeatureAdvertController);

void SeasonPassFeatureAdvertController::Setup(const SeasonPassEventData& season) {
    m_title->SetKey(season.View.EventTitleLocaleKey);
}

SeasonPassEventAdvert::SeasonPassEventAdvert(const SeasonPassEventController& seasons, EventAdvertProvider& adverts)
    : m_seasons(seasons), m_adverts(adverts) {
    // Done once the members are set; the destructor takes the entry out again.
    adverts.RegisterAdvert(*this);
}

engine::Object* SeasonPassEventAdvert::GetAdvertObject() {
    const SeasonPassEventData* season = m_seasons.GetActiveEvent();
    auto* advert = season ? engine::Instantiate<SeasonPassFeatureAdvertController>(
                                "Prefabs/UI/Popups/SeasonPass/SeasonPassFeatureAdvert")
                          : nullptr;
    // Covers both a missing season and a template that couldn't be instantiated.
    if (!advert) return nullptr;
    advert->Setup(*season);
    return &advert->GetObject();
}

}  // namespace Velmora
