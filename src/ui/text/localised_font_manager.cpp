/*
 * Sets the font of the label on the same object from a font group, at creation and at each
 * language change.
 */
#include "ui/text/localised_font_manager.h"

#include "engine/base/resources.h"
#include "engine/scene/object.h"
#include "engine/ui/label.h"
#include "services/localisation/localised_text.h"

namespace Velmora::UI {

REGISTER_COMPONENT(LocalisedFontManager);

void LocalisedFontManager::OnCreated() {
    m_localisation->LocaleChanged.Add(this, &LocalisedFontManager::SetFont);
    // The event tells of changes only, so the current language's font is set here.
    SetFont();
}

void LocalisedFontManager::OnDestroyed() { m_localisation->LocaleChanged.RemoveAll(this); }

void LocalisedFontManager::SetFont() {
    auto* label = Get<engine::Label>();
    // Without a group the label keeps its font.
    if (!label || m_fontGroup.empty()) return;
    const auto fonts = engine::Resources::Record<Core::Localisation::LocalisedTextFontGroup>(m_fontGroup);
    label->SetFont(fonts->GetFontForLanguage(m_localisation->CurrentLanguage()->LanguageCode));
}

}  // namespace Velmora::UI
