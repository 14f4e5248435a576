/*
 * Shows one character at a time and lets three lists change its skin, expression and animation.
 * Choosing a character destroys the former one, instantiates the new prefab, refills the three
 * lists from its animation information and then applies the first entry of each. The handlers get
 * an index and translate it through the list's current options, so a list must be filled before
 * its handler runs. Expressions and animations play on separate tracks, so that one can change
 * without the other.
 */
#include "story/test_scene/character_selector_menu.h"

#include "content/content_abstraction_system.h"
#include "content/content_bindings.h"
#include "core/scenes/scene_settings.h"
#include "core/scenes/transition_service.h"
#include "core/utils/log_utils.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "story/dialogue/script/cut_scene_resource_loader.h"

namespace Velmora {

REGISTER_COMPONENT(CharacterSelectorMenu);

using namespace DialogueSystem;

void CharacterSelectorMenu::OnStart() {
    engine::Container& services = GetObject().GetScene().GetContainer();
    // The usual start does this on its way here.
    if (!services.Get<Content::ContentAbstractionSystem>().GetResourceNamesAtPath("DIALOGUES/CHARACTERS", {}))
        Content::MountShippedPacks(services);
    // The ids become the options first, because OnSelectCharacter finds its character by looking
    // up the index in this list.
    m_characterName->SetOptions(m_characterInfos->GetCharacterIds());
    OnSelectCharacter(0);
}

void CharacterSelectorMenu::Offer(engine::DropDown& list, std::vector<std::string> options) {
    list.SetOptions(std::move(options));
    // Selected silently, since OnSelectCharacter calls the matching handlers itself once all three
    // lists are filled.
    list.SelectSilently(0);
}

std::string CharacterSelectorMenu::Chosen(const engine::DropDown& list, int index) {
    // A negative index turns into a huge number here, so -1 fails the range test like an index
    // past the end and gives an empty string.
    const auto at = static_cast<std::size_t>(index);
    return at < list.Options().size() ? list.Options()[at] : std::string();
}

void CharacterSelectorMenu::OnSelectCharacter(int index) {
    if (m_characterInstance) m_characterInstance->Destroy();
    const CharacterInfo* info = m_characterInfos->Find(Chosen(*m_characterName, index));
    if (!info) return;
    const std::string path = CutSceneResourceLoader::k_characterPath + info->CharacterPrefabName + ".prefab";
    auto& content = GetObject().GetScene().GetContainer().Get<Content::ContentAbstractionSystem>();
    const auto look = content.LoadAsset<const engine::Template>(path);
    if (!look) return LogUtils::ErrorLog("There is no character " + path);
    m_characterInstance = &look->Instantiate(m_characterPlacement);
    m_animationInformation = m_characterInstance->GetInChildren<SkeletonCharacterAnimationInformation>(true);
    m_skeletonAnimationInstance = m_characterInstance->GetInChildren<engine::Character>(true);
    if (auto* view = m_characterInstance->GetInChildren<DialogueCharacterView>(true)) view->PlayIntro({});

    // The expressions begin with k_none, which makes index 0 mean "no expression" in
    // OnSelectExpression.
    std::vector<std::string> skins, expressions{k_none}, animations;
    if (m_animationInformation) {
        for (const auto& [pose, skin] : m_animationInformation->GetSkins()) skins.push_back(pose);
        for (const AnimationSet& set : m_animationInformation->GetAnimationSets())
            (set.isExpression ? expressions : animations).push_back(set.key);
    }
    Offer(*m_skinList, std::move(skins));
    Offer(*m_expressionList, std::move(expressions));
    Offer(*m_animationList, std::move(animations));
    // The handlers read the lists, so they follow after the last Offer.
    OnSelectSkin(0);
    OnSelectExpression(0);
    OnSelectAnimation(0);
}

void CharacterSelectorMenu::OnSelectSkin(int index) {
    const std::string pose = Chosen(*m_skinList, index);
    // Without animation information the skin list is empty, and so is the pose: this returns
    // before m_animationInformation is used below.
    if (!m_skeletonAnimationInstance || pose.empty()) return;
    m_skeletonAnimationInstance->SetSkin(m_animationInformation->GetSkinName(pose));
    m_skeletonAnimationInstance->ToSetupPose();
}

void CharacterSelectorMenu::OnSelectExpression(int index) {
    if (!m_skeletonAnimationInstance) return;
    // Clears just the expression's track, and the animation goes on playing on its own.
    if (index == 0) m_skeletonAnimationInstance->ClearTrack(k_expressionTrack);
    else PlayAnimation(k_expressionTrack, Chosen(*m_expressionList, index));
}

void CharacterSelectorMenu::OnSelectAnimation(int index) {
    PlayAnimation(k_animationTrack, Chosen(*m_animationList, index));
}

void CharacterSelectorMenu::PlayAnimation(int track, const std::string& key) const {
    if (!m_skeletonAnimationInstance || key.empty()) return;
    const auto set = m_animationInformation->GetAnimationSet(key);
    // A set may hold several references; the first one stands for it here.
    if (set && !set->animationReferences.empty())
        m_skeletonAnimationInstance->Play(track, set->animationReferences.front(), true);
}

void CharacterSelectorMenu::GoToWorldBuilder() {
    engine::Container& services = GetObject().GetScene().GetContainer();
    // Both are looked up with Find, and without either of them the button does nothing.
    auto* transitions = services.Find<TransitionService>();
    const auto* scenes = services.Find<SceneSettings>();
    if (transitions && scenes)
        transitions->StartTransition({.targetScene = scenes->worldBuilderScene, .duration = 0.125f});
}

}  // namespace Velmora
