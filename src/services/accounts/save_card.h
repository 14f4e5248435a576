#pragma once

#include "core/persistence/clock/trusted_clock.h"
#include "core/persistence/conflicts/conflict_resolution_interfaces.h"
#include "core/persistence/serialization/serialization_service.h"
#include "engine/base/container.h"
#include "engine/scene/component.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// One of the saves that the player compares: how far he has come with it, what he has there, and when he played.
class SaveCard : public engine::Component {
public:
    void Show(const SaveConflict::Side& side);

private:
    void ShowTime(std::uint64_t time);

    engine::Ref<UI::LocalisedText> m_level, m_tasks, m_stars, m_coins, m_time;
    engine::Inject<SerializationService> m_serializationService;
    engine::Inject<ITrustedClock> m_clock;
    DESCRIBE(SaveCard, (engine::Component), m_level, m_tasks, m_stars, m_coins, m_time)
};

}  // namespace Velmora
