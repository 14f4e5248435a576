#pragma once

#include <string>

#include "content/view/cas_skeleton_instantiator.h"
#include "engine/base/ordered_map.h"

namespace Velmora {

// A character for one popup, and how it looks there.
struct CeremonyCharacterDescription {
    std::string TemplatePath;  // in the game's content
    std::string Pose, Expression;
    float OffsetX = 0, OffsetY = 0, Scale = 1;
    DESCRIBE(CeremonyCharacterDescription, (), TemplatePath, Pose, Expression, OffsetX, OffsetY, Scale)
};

// An event may bring friends of its own for the popups of its levels. It tells here who they are: by the theme that its
// levels name, and by the place in which they stand.
class CeremonyCharacterDescriptionProvider {
public:
    // Of the season that is on; empty while there is none.
    std::string CurrentTheme;

    // A later one takes the place of an earlier one.
    void RegisterCeremonyCharacterDescription(const std::string& theme, const std::string& placement,
                                              CeremonyCharacterDescription description) {
        m_descriptions[theme][placement] = std::move(description);
    }
    // None when the usual friend is to stand there.
    const CeremonyCharacterDescription* TryGetCeremonyCharacterDescription(const std::string& theme,
                                                                           const std::string& placement) const {
        const auto* placements = m_descriptions.Find(theme);
        return placements ? placements->Find(placement) : nullptr;
    }

private:
    engine::OrderedMap<std::string, engine::OrderedMap<std::string, CeremonyCharacterDescription>> m_descriptions;
};

// The place of the friend in a popup. Whoever stands there in the template makes way for the one of an event.
class CeremonyCharacterPlace : public engine::Component {
public:
    // False when the usual one stays.
    bool ShowCharacterOf(const std::string& theme);

private:
    std::string m_placement;
    engine::Ref<Content::CASSkeletonInstantiatorMono> m_instantiator;
    engine::Ref<engine::Object> m_usualCharacter;
    engine::Inject<CeremonyCharacterDescriptionProvider> m_descriptions;
    DESCRIBE(CeremonyCharacterPlace, (engine::Component), m_placement, m_instantiator, m_usualCharacter)
};

}  // namespace Velmora
