#pragma once

#include <vector>

#include "core/scenes/transition_service.h"
#include "engine/ui/image.h"
#include "match3/levels/level_configuration_data_provider.h"
#include "ui/characters/ceremony_characters.h"

namespace Velmora::MatchThree {

// The one of the inn's people who keeps the player company in this level. It is the same one before the level and
// after it, in whatever mood the popup's pictures show. Levels of an event may have company of their own, and a season
// brings it along: it stands in the CeremonyCharacterPlace beside this one.
class CeremonyCharacter : public engine::Component {
protected:
    void OnCreated() override;

private:
    // False for other levels, and when the season has nobody for this popup.
    bool ShowCharacterOfSeason();

    std::vector<engine::SpriteRef> m_pictures;  // taken in turn, level by level
    engine::OrderedMap<LevelKind, std::vector<engine::SpriteRef>> m_picturesByKind;
    engine::Inject<LevelConfigurationDataProvider> m_levelConfiguration;
    engine::Inject<TransitionService> m_transitions;
    engine::Inject<CeremonyCharacterDescriptionProvider> m_characters;
    DESCRIBE(CeremonyCharacter, (engine::Component), m_pictures, m_picturesByKind)
};

// Changes the words of a feast from level to level, so that they don't wear out.
class CeremonyWords : public engine::Component {
protected:
    void OnStart() override;

private:
    std::vector<std::string> m_keys;  // taken in turn
    engine::Inject<LevelConfigurationDataProvider> m_levelConfiguration;
    DESCRIBE(CeremonyWords, (engine::Component), m_keys)
};

}  // namespace Velmora::MatchThree
