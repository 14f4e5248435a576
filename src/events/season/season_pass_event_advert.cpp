#include "events/season/season_pass_event_advert.h"

#include "engine/scene/template.h"
#include "events/season/popups/season_pass_messages.h"

namespace Velmora {

REGISTER_COMPONENT(SeasonPassFeatureAdvertController);

void SeasonPassFeatureAdvertController::Setup(const SeasonPassEventData& season) {
    m_title->SetKey(season.View.EventTitleLocaleKey);
    const bool isOpen = season.EventState == SeasonPassEventState::Active;
    m_unlockBanner->SetActive(!isOpen);
    if (!isOpen) ShowUnlockRequirement(*m_requirementText, season, season.View.FeatureAdvertLockedInformationLocaleKey);
}

SeasonPassEventAdvert::SeasonPassEventAdvert(const SeasonPassEventController& seasons, EventAdvertProvider& adverts)
    : m_seasons(seasons), m_adverts(adverts) {
    adverts.RegisterAdvert(*this);
}

const SeasonPassEventData* SeasonPassEventAdvert::FindSeason() const { return m_seasons.GetActiveEvent(); }

engine::Object* SeasonPassEventAdvert::GetAdvertObject() {
    const SeasonPassEventData* season = FindSeason();
    auto* advert = season ? engine::Instantiate<SeasonPassFeatureAdvertController>(
                                "Prefabs/UI/Popups/SeasonPass/SeasonPassFeatureAdvert")
                          : nullptr;
    if (!advert) return nullptr;
    advert->Setup(*season);
    return &advert->GetObject();
}

}  // namespace Velmora
