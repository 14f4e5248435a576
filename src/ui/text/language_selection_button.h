#pragma once

#include <functional>
#include <string>

#include "engine/scene/component.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "ui/text/localised_text.h"

namespace Velmora::UI {

// One language to choose. The current one carries a mark and can't be pressed.
class LanguageSelectionButton : public engine::Component {
public:
    void Initialise(const std::string& languageKey, std::function<void()> callback);
    bool IsSelected() const { return m_selectedImage && m_selectedImage->GetObject().IsActive(); }
    void SetIsSelected(bool isSelected);

private:
    engine::Ref<LocalisedText> m_localisedText;
    engine::Ref<engine::Image> m_selectedImage;
    engine::Ref<engine::Button> m_buttonController;
    DESCRIBE(LanguageSelectionButton, (engine::Component), m_localisedText, m_selectedImage, m_buttonController)
};

}  // namespace Velmora::UI
