/*
 * Declares a component that previews dialogue characters through four drop-downs. The handlers
 * take the index chosen in their list, and OnSelectCharacter also refills the other three lists.
 * The references to the lists and the placement are described, while those to the current
 * character are set at run time.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/animation/character.h"
#include "engine/ui/drop_down.h"
#include "story/dialogue/characters/skeleton_character_animation_information.h"
#include "story/dialogue/script/dialogue_character_library.h"
#include "story/dialogue/stage/dialogue_character_view.h"

namespace Velmora {

// Lets people who draw and animate see everybody of the dialogues in every look and with every gesture:
// ./play --scene CharacterSelectorScene. No player ever comes here.
class CharacterSelectorMenu : public engine::Component {
public:
    void OnSelectCharacter(int index);
    void OnSelectSkin(int index);
    void OnSelectExpression(int index);
    void OnSelectAnimation(int index);
    void GoToWorldBuilder();

protected:
    void OnStart() override;

private:
    // Two different tracks, so that a face can be shown during a gesture.
    static constexpr int k_animationTrack = 1;
    static constexpr int k_expressionTrack = 2;
    // First entry of the expression list; choosing it clears the expression's track.
    static constexpr const char* k_none = "<none>";

    static void Offer(engine::DropDown& list, std::vector<std::string> options);
    static std::string Chosen(const engine::DropDown& list, int index);
    void PlayAnimation(int track, const std::string& key) const;

    engine::Ref<engine::DropDown> m_characterName;
    engine::Ref<engine::DropDown> m_skinList;
    engine::Ref<engine::DropDown> m_expressionList;
    engine::Ref<engine::DropDown> m_animationList;
    engine::Ref<engine::Object> m_characterPlacement;

    // The character on show. The next two references point into it and are replaced along with it.
    engine::Ref<engine::Object> m_characterInstance;
    engine::Ref<engine::Character> m_skeletonAnimationInstance;
    engine::Ref<DialogueSystem::SkeletonCharacterAnimationInformation> m_animationInformation;
    engine::Inject<DialogueSystem::DialogueCharacterLibrary> m_characterInfos;
    DESCRIBE(CharacterSelectorMenu, (engine::Component), m_characterName, m_skinList, m_expressionList, m_animationList,
             m_characterPlacement, OnSelectCharacter, OnSelectSkin, OnSelectExpression, OnSelectAnimation,
             GoToWorldBuilder)
};

}  // namespace Velmora
