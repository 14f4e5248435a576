#pragma once

#include <string>
#include <vector>

#include "content/content_gate.h"
#include "core/persistence/serialization/game_data_model_provider.h"
#include "hidden_object/levels/hog_level_library.h"
#include "hidden_object/replay/hog_manager.h"
#include "story/tutorials/tutorial_controller.h"
#include "world/choices/world_changes.h"
#include "world/model/world_content.h"
#include "world/scene/world_builder_launch_parameters.h"
#include "world/scene/world_builder_scene_parameters.h"
#include "world/story/story_progression_data_store.h"
#include "world/story/story_progression_manager.h"
#include "world/story/task_manager.h"

namespace Velmora {

// An episode, a chapter or a task of the story, and whether it is done.
struct ProgressItem {
    std::string name;
    std::string label;  // a title; may be empty
    bool toggled = false;
    std::vector<ProgressItem> children;

    // A chapter that is ticked counts, whatever its tasks say.
    bool AllProgressItemsComplete() const;
    void Tick(bool isTicked);
};

// Sets the story to any point, forwards or backwards, as if the player had come there by himself: tasks, chapters and
// episodes, what the tasks have built, and the pictures that can be played again. Home must be entered anew afterwards.
class StoryJump {
public:
    StoryJump(StoryProgressionManager& story, StoryProgressionDataStore& store, const EpisodeLibrary& episodes,
              WorldChanges& world, const WorldBuilderSceneParamProvider& parameters, IWorldContent& content,
              Tutorial::TutorialController& tutorials, WorldBuilderLaunchParametersProvider& launch,
              HiddenObject::HOGManager& replays, HiddenObject::HOGLevelLibrary& pictures, Content::IContentGate* gate)
        : m_story(story),
          m_store(store),
          m_episodes(episodes),
          m_world(world),
          m_parameters(parameters),
          m_content(content),
          m_tutorials(tutorials),
          m_launch(launch),
          m_replays(replays),
          m_pictures(pictures),
          m_gate(gate) {}

    std::vector<ProgressItem> GetProgressItemList() const;
    // Chapters and episodes follow from their tasks. Nothing changes before the world's content of that time is on the
    // device, so whoever starts it keeps this object until the end.
    engine::Routine Apply(std::vector<ProgressItem> story);

private:
    static std::string ContentFor(const std::vector<ProgressItem>& story);
    void ApplyNow(std::vector<ProgressItem> story);
    bool GoesBack(const std::vector<ProgressItem>& story) const;
    void BuildWorld(const std::vector<ProgressItem>& story, bool fromFirstDay);
    void SaveState(std::vector<ProgressItem>& story);
    void SaveChapter(ProgressItem& chapter);
    void SavePictures() const;
    bool IsComplete(const std::string& taskID) const { return m_story.TaskManager().IsTaskStateComplete(taskID); }

    StoryProgressionManager& m_story;
    StoryProgressionDataStore& m_store;
    const EpisodeLibrary& m_episodes;
    WorldChanges& m_world;
    const WorldBuilderSceneParamProvider& m_parameters;
    IWorldContent& m_content;
    Tutorial::TutorialController& m_tutorials;
    WorldBuilderLaunchParametersProvider& m_launch;
    HiddenObject::HOGManager& m_replays;
    HiddenObject::HOGLevelLibrary& m_pictures;
    Content::IContentGate* m_gate;  // none when the package holds everything
};

}  // namespace Velmora
