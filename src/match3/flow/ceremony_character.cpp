#include "match3/flow/ceremony_character.h"

#include <algorithm>

#include "ui/text/localised_text.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(CeremonyCharacter);
REGISTER_COMPONENT(CeremonyWords);

void CeremonyCharacter::OnCreated() {
    auto* image = Get<engine::Image>();
    if (!image || m_pictures.empty()) return;
    const auto turn = static_cast<std::size_t>(std::max(m_levelConfiguration->LevelIndex() - 1, 0));
    image->SetSprite(m_pictures[turn % m_pictures.size()]);
}

void CeremonyWords::OnStart() {
    auto* text = Get<UI::LocalisedText>();
    if (!text || m_keys.empty()) return;
    const auto turn = static_cast<std::size_t>(std::max(m_levelConfiguration->LevelIndex(), 0));
    text->Populate(m_keys[turn % m_keys.size()]);
}

}  // namespace Velmora::MatchThree
