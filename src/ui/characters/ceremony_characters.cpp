/*
 * Puts the character registered for a theme and this placement into a popup, in place of the usual
 * one.
 */
#include "ui/characters/ceremony_characters.h"

namespace Velmora {

REGISTER_COMPONENT(CeremonyCharacterPlace);

bool CeremonyCharacterPlace::ShowCharacterOf(const std::string& theme) {
    const CeremonyCharacterDescription* character =
        m_descriptions->TryGetCeremonyCharacterDescription(theme, m_placement);
    // Returns before anything is touched, so the place stays as it was.
    if (!character || !m_instantiator) return false;
    m_instantiator->SetTemplatePath(character->TemplatePath);
    m_instantiator->SetSkin(character->Pose);
    m_instantiator->SetAnimation(character->Expression);
    m_instantiator->LoadCharacter();
    m_instantiator->AdjustPositionAndScale(character->OffsetX, character->OffsetY, character->Scale);
    // Decided by what was really loaded: if no character came, the usual one is shown and the
    // caller gets false.
    if (m_usualCharacter) m_usualCharacter->SetActive(!m_instantiator->HasCharacter());
    return m_instantiator->HasCharacter();
}

}  // namespace Velmora
