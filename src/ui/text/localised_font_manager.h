#pragma once

#include <string>

#include "engine/scene/component.h"
#include "services/localisation/localisation_manager.h"

namespace Velmora::UI {

// Gives the label beside it the font of the player's language, by the table that its data names:
//
//     "LocalisedFontManager": {"fontGroup": "Settings/HeadingFonts"}
class LocalisedFontManager : public engine::Component {
public:
    void SetFont();

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    std::string m_fontGroup;  // of a LocalisedTextFontGroup
    engine::Inject<Core::Localisation::LocalisationManager> m_localisation;
    DESCRIBE(LocalisedFontManager, (engine::Component), m_fontGroup)
};

}  // namespace Velmora::UI
