#pragma once

#include <memory>
#include <string>
#include <vector>

#include "content/content_gate.h"

namespace Velmora {

class IWorldBuilderScene;
class Impatience;
class InputService;
class WorldBuilderController;

// One step of an episode's script.
class WorldBuilderEpisodeAction {
public:
    // What the steps work with.
    struct Stage {
        WorldBuilderController& world;
        IWorldBuilderScene& scene;
        const Impatience& impatience;
        Content::IContentGate* contentGate;
    };
    virtual ~WorldBuilderEpisodeAction() = default;
    virtual engine::Routine Play(Stage stage) = 0;
};

// Plays the little scripts with which episodes begin and end: the camera goes places, waits, and films are shown.
// Each is a file in "WorldBuilder/EpisodeActions", named after the chapter, the episode's number, and the moment:
//
//     {"Actions": [                                                    // E02C01_2.json
//         {"type": "SetCameraPosition", "data": {"Position": {"x": 900, "y": 400}, "Zoom": 540}},
//         {"type": "Delay", "data": {"Delay": 0.5}},
//         {"type": "MoveCamera", "data": {"Position": {"x": 0, "y": 0}, "Zoom": 700, "Duration": 2}},   // below 0: by
//         distance
//         {"type": "ShowCinematics", "data": {"Path": "E02C01T05_Ending"}}]}
class WorldBuilderActionsPlayer {
public:
    static constexpr const char* k_worldBuilderActionsPath = "WorldBuilder/EpisodeActions/";

    WorldBuilderActionsPlayer(WorldBuilderController& world, IWorldBuilderScene& scene, InputService& input)
        : m_world(world), m_scene(scene), m_input(input) {}

    // In place of what was loaded before. Without such a file there is nothing to play.
    void PreloadActions(const std::string& setName);
    // One action after the other; a tap hurries them along. The caller owns the routine.
    engine::Routine PlayActions();
    void ReleaseActions() { m_actions.clear(); }

private:
    WorldBuilderController& m_world;
    IWorldBuilderScene& m_scene;
    InputService& m_input;
    engine::Inject<Content::IContentGate> m_contentGate;
    std::vector<std::shared_ptr<WorldBuilderEpisodeAction>> m_actions;
};

}  // namespace Velmora
