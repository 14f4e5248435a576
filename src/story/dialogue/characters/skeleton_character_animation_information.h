#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/animation/clip.h"
#include "engine/base/ordered_map.h"
#include "engine/scene/component.h"

namespace Velmora::DialogueSystem {

// Clips that are played in order; the last one goes on.
struct AnimationReferenceAssetList {
    bool m_isExpression = false;  // only the face
    std::vector<std::shared_ptr<const engine::Clip>> m_animationReferences;
    DESCRIBE(AnimationReferenceAssetList, (), m_isExpression, m_animationReferences)
};

struct AnimationSet {
    std::string key;
    std::vector<std::shared_ptr<const engine::Clip>> animationReferences;
    bool isExpression = false;
};

// What a cut-out character can do and how they can look, by the words that scripts use.
class SkeletonCharacterAnimationInformation : public engine::Component {
public:
    static constexpr const char* k_idleExpressionKey = "idle";
    static constexpr const char* k_talkExpressionKey = "talk";
    static constexpr const char* k_defaultSkinId = "default";

    // None, with a warning, when there is no such animation.
    std::optional<AnimationSet> GetAnimationSet(const std::string& clipType) const;
    std::vector<AnimationSet> GetAnimationSets() const;
    // Throws engine::DataError for an unknown pose.
    const std::string& GetSkinName(const std::string& skinId) const;
    const engine::OrderedMap<std::string, std::string>& GetSkins() const { return m_skinsDictionary; }
    bool HasAnimation(const std::string& clipType) const { return m_animationsDictionary.contains(clipType); }

private:
    static AnimationSet ToAnimationSet(const std::string& key, const AnimationReferenceAssetList& list);

    engine::OrderedMap<std::string, std::string> m_skinsDictionary;  // pose: skin
    engine::OrderedMap<std::string, AnimationReferenceAssetList> m_animationsDictionary;
    DESCRIBE(SkeletonCharacterAnimationInformation, (engine::Component), m_skinsDictionary, m_animationsDictionary)
};

}  // namespace Velmora::DialogueSystem
