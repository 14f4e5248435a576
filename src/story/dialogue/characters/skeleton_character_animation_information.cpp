/*
 * Looks up what a character can play and wear by script words. Both lookups search their own
 * dictionary but fail differently: an unknown animation gives a warning and no value, an unknown
 * pose throws. Callers of GetAnimationSet must check the result, and callers of GetSkinName must
 * be ready for the exception.
 */
#include "story/dialogue/characters/skeleton_character_animation_information.h"

#include "core/utils/log_utils.h"

namespace Velmora::DialogueSystem {

REGISTER_COMPONENT(SkeletonCharacterAnimationInformation);

std::optional<AnimationSet> SkeletonCharacterAnimationInformation::GetAnimationSet(const std::string& clipType) const {
    if (const auto* found = m_animationsDictionary.Find(clipType)) return ToAnimationSet(clipType, *found);
    LogUtils::WarningLog("Attempted to fetch a character animation with the clip type " + clipType +
                         " that did not exist");
    return std::nullopt;
}

std::vector<AnimationSet> SkeletonCharacterAnimationInformation::GetAnimationSets() const {
    std::vector<AnimationSet> sets;
    for (const auto& [key, list] : m_animationsDictionary) sets.push_back(ToAnimationSet(key, list));
    return sets;
}

AnimationSet SkeletonCharacterAnimationInformation::ToAnimationSet(const std::string& key,
                                                                   const AnimationReferenceAssetList& list) {
    // The list of pointers is copied, the clips themselves are shared.
    return {key, list.m_animationReferences, list.m_isExpression};
}

const std::string& SkeletonCharacterAnimationInformation::GetSkinName(const std::string& skinId) const {
    const std::string* found = m_skinsDictionary.Find(skinId);
    if (!found) throw engine::DataError(fmt::format("{} has no pose \"{}\"", GetObject().Path(), skinId));
    // Refers into the dictionary, so it lasts no longer than the entry.
    return *found;
}

}  // namespace Velmora::DialogueSystem
