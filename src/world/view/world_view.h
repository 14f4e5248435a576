#pragma once

#include <memory>
#include <optional>
#include <string>
#include <unordered_map>

#include "content/cask.h"
#include "economy/player/plot_definition.h"
#include "engine/base/event.h"
#include "engine/scene/template.h"
#include "world/model/world_model.h"
#include "world/scene/world_builder_launch_parameters.h"

namespace Velmora {

class BakedWorldProvider;
class CameraController;
class HoldGesture;
class WorldBuilderAmbienceController;
class WorldBuilderLibraryProvider;
class WorldCameraInputController;
class WorldEntityView;
class WorldStage;
class WorldVisibility;
struct WorldBuilderSettings;

// The story's world as the player sees it: a view for each place of the world model, in a tree like the model's own,
// over a ground that never changes. Tells which place a finger meets.
class WorldView : public engine::Tracked {
public:
    // Without an input controller nobody can touch the world.
    WorldView(const WorldModel& model, WorldStage& stage, WorldCameraInputController* input,
              const WorldBuilderLibraryProvider& libraries, Content::ContentAbstractionSystem& cas,
              const WorldBuilderSettings& settings, WorldBuilderAmbienceController& ambience,
              const WorldBuilderLaunchParameters& launchParameters);
    ~WorldView() override { ShutDown(); }
    // Touches mean nothing to the world any more.
    void ShutDown();

    engine::Event<const engine::Vec3&> OnHoldStartedEvent;
    engine::Event<float> OnHoldUpdatedEvent;
    engine::Event<const engine::Vec3&> OnHoldCompletedEvent;
    engine::Event<> OnHoldCancelledEvent;
    // A finger went down on a place; the others come wherever it went down. A plain tap is a short one of these.
    engine::Event<const std::string& /* entity */, const engine::Vec3&> OnLongTapStartedEvent;
    engine::Event<const engine::Vec3&> OnLongTapCompletedEvent;
    engine::Event<> OnLongTapCancelledEvent;

    WorldBuilderContentMode ContentMode() const { return m_contentMode; }
    // Only the ground is shown, or nothing.
    bool MinimalContentMode() const { return m_contentMode != WorldBuilderContentMode::Full; }

    // None for places that the world doesn't have.
    WorldEntityView* GetEntityView(const std::string& entityID) const;
    engine::Object* GetNodeTransformFromID(const std::string& nodeID) const;
    // The frontmost place that can be touched there, or none.
    WorldEntityView* FindEntityAt(engine::Vec2 worldPoint) const;
    // Where a plot lies now; none, with an error in the log, for unknown ones.
    const PlotDefinition* ResolvePlotID(const std::string& plotID);
    // How a resource looks, before it is made; none when there is no such template.
    std::shared_ptr<const engine::Template> GetViewResourceObjectFromResource(const std::string& resourceID);

    // Shows the place as the model has it now. None when its art is missing: nothing is seen there then.
    WorldEntityView* UpdateEntityView(const WorldEntityModel& entity);
    // Shows something else there, and leaves the model as it is.
    WorldEntityView* UpdateEntityViewWithSpecificResource(const WorldEntityModel& entity,
                                                          const std::string& resourceID);

    // The colour that lies over the world ("Night"); an empty name is the plain day.
    const std::string& Matte() const { return m_matteName; }
    void SetMatte(const std::string& matte);
    void SetAmbience(const std::string& ambience);
    // What lies there stays awake for pictures of it, though the player doesn't see it.
    void AlsoShow(std::optional<engine::Rect> area);
    // Hides all of it, for ceremonies that fill the screen.
    void SetActive(bool isActive);

private:
    void BuildGround();
    // Ground in pieces lies under the places, and sleeps like them.
    void InitialiseImageGridViews(const ImageGridModel& grid);
    void BuildEntity(const WorldEntityModel& entity, engine::Object& parent);
    // An empty object stands in for a missing template, so that what lies below has its place.
    WorldEntityView& MakeEntityView(const WorldEntityModel& entity, engine::Object& parent, bool& isWhole);
    WorldEntityView* TakeBakedView(const WorldEntityModel& entity) const;
    void ListenToGestures();
    void ApplyMatte(bool isAtOnce);

    engine::Ref<engine::Object> m_root;
    engine::Ref<CameraController> m_camera;
    engine::Ref<WorldCameraInputController> m_input;
    const WorldBuilderLibraryProvider& m_libraries;
    WorldBuilderAmbienceController& m_ambienceController;
    const WorldBuilderContentMode m_contentMode;

    Content::CASK m_cask;
    std::unordered_map<std::string, std::shared_ptr<const engine::Template>> m_templates;
    std::unordered_map<std::string, engine::Ref<WorldEntityView>> m_entityViews;
    std::unordered_map<std::string, PlotDefinition> m_plotIDData;
    engine::Ref<BakedWorldProvider> m_bakedWorld;
    engine::Ref<WorldVisibility> m_visibility;

    std::string m_matteName;
    std::string m_ambience;
    engine::Ref<engine::Object> m_matte;
};

}  // namespace Velmora
