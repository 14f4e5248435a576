#pragma once

#include <string>

#include "content/gates/content_gating_system.h"
#include "core/scenes/scene_settings.h"
#include "core/scenes/transition_service.h"
#include "match3/levels/level_configuration_data_provider.h"
#include "world/scene/world_builder_launch_parameters.h"
#include "world/story/story_progress_provider.h"

namespace Velmora::Content {

// Lets the player into a scene only when its content is there, and has that of the scenes fetched meanwhile to which he
// may go next. Scenes without content of their own are always open.
class ContentNavigationService : public ISceneGate {
public:
    ContentNavigationService(ContentGatingSystem& gates, const ContentNeeds& needs, const SceneSettings& scenes,
                             MatchThree::LevelConfigurationDataProvider& levels, StoryProgressProvider& story,
                             const WorldBuilderLaunchParametersProvider& launch)
        : m_gates(gates), m_needs(needs), m_scenes(scenes), m_levels(levels), m_story(story), m_launch(launch) {}

    // What the whole game needs.
    engine::Task<> EnterRoot();
    engine::Task<bool> Pass(std::string targetScene, std::shared_ptr<GenericSceneParameters> parameters,
                            bool canStay) override;

    // "WorldBuilder", "MatchGame", "HiddenObject", or nothing.
    const std::string& CurrentNode() const { return m_currentNode; }

private:
    static constexpr const char *k_root = "Root", *k_worldBuilder = "WorldBuilder", *k_matchGame = "MatchGame",
                                *k_hiddenObject = "HiddenObject";

    std::string GetNodeForScene(const std::string& scene) const;
    // "HiddenObject_ATTIC"
    std::string GetEntryName(const std::string& node, const GenericSceneParameters* parameters) const;
    VirtualContentDependency GetEntryDependencies(const std::string& name) const;
    void PrioritizeNeighbours();

    ContentGatingSystem& m_gates;
    const ContentNeeds& m_needs;
    const SceneSettings& m_scenes;
    MatchThree::LevelConfigurationDataProvider& m_levels;
    StoryProgressProvider& m_story;
    const WorldBuilderLaunchParametersProvider& m_launch;
    std::string m_currentNode;
    std::string m_entryName;  // by which the current scene's content was asked for
};

}  // namespace Velmora::Content
