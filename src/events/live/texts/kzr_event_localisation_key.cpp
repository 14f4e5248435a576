/*
 * Fills the texts of an object and its children from one event's texts, each component naming the
 * key for the LocalisedText beside it.
 */
#include "events/live/texts/kzr_event_localisation_key.h"

#include "core/utils/log_utils.h"
#include "events/live/texts/kzr_event_localisation_provider.h"
#include "ui/text/localised_text.h"

namespace Velmora {

REGISTER_COMPONENT(KZREventLocalisationKey);

void KZREventLocalisationKey::RelocaliseObject(engine::Object& object, const KZREventLocalisationProvider& provider,
                                               const ParameterProvider* tokens) {
    for (const auto* place : object.GetAll<KZREventLocalisationKey>()) {
        // A component without a LocalisedText is only logged, and the loop goes on to the others.
        if (auto* text = place->Get<UI::LocalisedText>()) text->SetText(provider.GetLocalisation(place->m_key, tokens));
        else LogUtils::WarningLog(fmt::format("There is no LocalisedText to show {}", place->m_key));
    }
}

}  // namespace Velmora
