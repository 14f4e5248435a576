#include "match3/flow/ceremony_character.h"

#include <algorithm>

namespace Velmora::MatchThree {

REGISTER_COMPONENT(CeremonyCharacter);

void CeremonyCharacter::OnCreated() {
    auto* image = Get<engine::Image>();
    if (!image || m_pictures.empty()) return;
    const auto turn = static_cast<std::size_t>(std::max(m_levelConfiguration->LevelIndex() - 1, 0));
    image->SetSprite(m_pictures[turn % m_pictures.size()]);
}

}  // namespace Velmora::MatchThree
