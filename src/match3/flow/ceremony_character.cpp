/*
 * Chooses a picture and a text for the level by taking the level index modulo the length of a
 * list, so nothing has to be saved between levels. For the picture, a character of the season
 * comes first, then the level kind's own list, then the common one.
 */
#include "match3/flow/ceremony_character.h"

#include <algorithm>

#include "engine/graphics/picture_folders.h"
#include "match3/levels/match_three_transition_defs.h"
#include "ui/text/localised_text.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(CeremonyCharacter);
REGISTER_COMPONENT(CeremonyWords);

void CeremonyCharacter::OnCreated() {
    auto* image = Get<engine::Image>();
    if (image && ShowCharacterOfSeason()) return image->SetEnabled(false);
    const auto* own = m_picturesByKind.Find(m_levelConfiguration->Request().kind);
    // The usual company comes where theirs is still on its way to this device.
    const bool isOwnThere = own && std::ranges::all_of(*own, [](const engine::SpriteRef& picture) {
                                return picture && engine::PictureFolders::HasCome(*picture);
                            });
    const auto& pictures = isOwnThere ? *own : m_pictures;
    if (!image || pictures.empty()) return;
    // Index 1 takes the first picture; with three pictures, index 5 gives 4 % 3 = 1, the second.
    // The clamp keeps index 0 from becoming a huge unsigned number.
    const auto turn = static_cast<std::size_t>(std::max(m_levelConfiguration->LevelIndex() - 1, 0));
    image->SetSprite(pictures[turn % pictures.size()]);
}

bool CeremonyCharacter::ShowCharacterOfSeason() {
    namespace Defs = MatchThreeTransitionDefs;
    auto* place = Get<CeremonyCharacterPlace>();
    const auto& parameters = m_transitions->SceneParameters;
    const auto source =
        place && parameters ? parameters->TryGetParameterOfType<std::string>(Defs::MatchGameCharacter) : std::nullopt;
    // Without a place the source is empty, so the comparison fails before the place is
    // dereferenced.
    return source == Defs::SeasonPass && place->ShowCharacterOf(m_characters->CurrentTheme);
}

void CeremonyWords::OnStart() {
    auto* text = Get<UI::LocalisedText>();
    if (!text || m_keys.empty()) return;
    const auto turn = static_cast<std::size_t>(std::max(m_levelConfiguration->LevelIndex(), 0));
    text->Populate(m_keys[turn % m_keys.size()]);
}

}  // namespace Velmora::MatchThree
