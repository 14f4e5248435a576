#include "match3/flow/ceremony_character.h"

#include <algorithm>

#include "ui/text/localised_text.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(CeremonyCharacter);
REGISTER_COMPONENT(CeremonyWords);

void CeremonyCharacter::OnCreated() {
    auto* image = Get<engine::Image>();
    const auto* own = m_picturesByKind.Find(m_levelConfiguration->Request().kind);
    const auto& pictures = own ? *own : m_pictures;
    if (!image || pictures.empty()) return;
    const auto turn = static_cast<std::size_t>(std::max(m_levelConfiguration->LevelIndex() - 1, 0));
    image->SetSprite(pictures[turn % pictures.size()]);
}

void CeremonyWords::OnStart() {
    auto* text = Get<UI::LocalisedText>();
    if (!text || m_keys.empty()) return;
    const auto turn = static_cast<std::size_t>(std::max(m_levelConfiguration->LevelIndex(), 0));
    text->Populate(m_keys[turn % m_keys.size()]);
}

}  // namespace Velmora::MatchThree
