#pragma once

#include <string>

#include "engine/scene/component.h"
#include "story/cinematics/cinematic_player.h"
#include "story/dialogue/cut_scene_director.h"

namespace Velmora {

// Lets writers try every dialogue and cinematic at once, in every language: ./play --scene DialogueTestScene. Scripts
// are read anew each time, so that a changed one can be tried without another start. No player ever comes here.
class DialogueTestScene : public engine::Component {
protected:
    void OnStart() override;

private:
    void AddButton(const std::string& text, std::function<void()> action);
    void AddLanguages();
    void PlayDialogue(const std::string& path);
    void PlayCinematic(const std::string& name);
    void EndCinematic();

    engine::Ref<engine::Object> m_menu;
    engine::Ref<engine::Object> m_list;
    engine::Ref<engine::Object> m_languages;
    engine::Ref<DialogueSystem::CutSceneDirector> m_director;
    engine::Ref<CinematicEngine::CinematicPlayer> m_player;
    DESCRIBE(DialogueTestScene, (engine::Component), m_menu, m_list, m_languages, m_director)
};

}  // namespace Velmora
