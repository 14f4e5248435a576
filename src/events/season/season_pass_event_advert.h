#pragma once

#include "events/event_adverts.h"
#include "events/season/season_pass_event_controller.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// Invites to the season, wherever there is room for an invitation, while the player can play it.
class SeasonPassFeatureAdvertController : public engine::Component {
public:
    void Setup(const SeasonPassEventData& season);

private:
    engine::Ref<UI::LocalisedText> m_title;
    DESCRIBE(SeasonPassFeatureAdvertController, (engine::Component), m_title)
};

// The season's entry among the invitations of all events.
class SeasonPassEventAdvert : public IEventAdvert {
public:
    SeasonPassEventAdvert(const SeasonPassEventController& seasons, EventAdvertProvider& adverts);
    ~SeasonPassEventAdvert() override { m_adverts.UnRegisterAdvert(*this); }
    SeasonPassEventAdvert(const SeasonPassEventAdvert&) = delete;
    SeasonPassEventAdvert& operator=(const SeasonPassEventAdvert&) = delete;

    int AdvertPriority() const override { return 0; }
    bool HasAdvert() const override { return m_seasons.GetActiveEvent() != nullptr; }
    engine::Object* GetAdvertObject() override;

private:
    const SeasonPassEventController& m_seasons;
    EventAdvertProvider& m_adverts;
};

}  // namespace Velmora
