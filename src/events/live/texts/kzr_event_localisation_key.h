#pragma once

#include <string>

#include "engine/scene/component.h"
#include "engine/scene/object.h"
#include "progression/parameter_provider.h"

namespace Velmora {

class KZREventLocalisationProvider;

// Lets the text beside it show a text of a live event:
//
//     "LocalisedText": {"dynamic": true}, "KZREventLocalisationKey": {"key": "l-shop-event-title"}
class KZREventLocalisationKey : public engine::Component {
public:
    // Fills all such texts in the object and below, also what is switched off.
    static void RelocaliseObject(engine::Object& object, const KZREventLocalisationProvider& provider,
                                 const ParameterProvider* tokens = nullptr);

private:
    std::string m_key;
    DESCRIBE(KZREventLocalisationKey, (engine::Component), m_key)
};

}  // namespace Velmora
