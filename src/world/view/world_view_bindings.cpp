/*
 * Registers the classes around the story's world as singles in the container. Four of them are
 * also marked for the start, each with an order from WorldBuilderStartOrder; the others have
 * neither. The installer macro at the end hands the function on under the name WorldBuilder.
 */
#include "content/content_abstraction_system.h"
#include "core/input/gesture_service.h"
#include "core/scenes/world_builder_ambience_controller.h"
#include "core/scenes/world_builder_session_state.h"
#include "engine/scene/scene.h"
#include "world/camera/camera_position_initializer.h"
#include "world/camera/world_camera_input_controller.h"
#include "world/choices/choice_picker.h"
#include "world/choices/edit_mode.h"
#include "world/choices/world_builder_choice_data_provider.h"
#include "world/choices/world_builder_controller.h"
#include "world/choices/world_builder_pending_choices_provider.h"
#include "world/choices/world_builder_pending_choices_ui_controller.h"
#include "world/choices/world_bulider_store_sequence_tracker.h"
#include "world/choices/world_changes.h"
#include "world/model/world_builder_data_override_controller.h"
#include "world/model/world_builder_library_provider.h"
#include "world/model/world_builder_progression_data_store.h"
#include "world/model/world_model_loader.h"
#include "world/scene/world_builder_settings.h"
#include "world/scene/world_builder_start_order.h"
#include "world/story/story_progression_manager.h"
#include "world/view/plot_thumbnail_provider.h"
#include "world/view/sprite_streaming_manager.h"
#include "world/view/world_builder_snap_service.h"
#include "world/view/world_pigeon_manager.h"
#include "world/view/world_stage.h"

namespace Velmora {

// The story's world in the home scene: what is seen of it, and who changes it.
static void BindWorldView(engine::Container& container) {
    // Its constructor creates the "World" object, so a second instance would mean a second root;
    // users of the camera or the root have to share this one.
    container.Single<WorldStage>();
    container.Single<SpriteStreamingManager>();
    container.Single<WorldCameraInputController>().AtStart().Order(WorldBuilderStartOrder::k_cameraInput);
    // Bound as IWorldLooks too, so that dialogues can depend on the interface alone.
    container.Single<WorldBuilderController>().As<DialogueSystem::IWorldLooks>().AtStart().Order(
        WorldBuilderStartOrder::k_worldBuilderController);
    container.Single<WorldChanges>();
    container.Single<ChoicePicker>();
    // Has the same order value as WorldBuilderController, so that value alone doesn't tell which
    // of the two starts first.
    container.Single<EditMode>().AtStart().Order(WorldBuilderStartOrder::k_worldBuilderController);
    container.Single<WorldBuliderStoreSequenceTracker>();
    container.Single<CameraPositionInitializer>().AtStart().Order(WorldBuilderStartOrder::k_cameraPosition);
    container.Single<WorldBuilderPendingChoicesUIController>();
    container.Single<WorldBuilderSnapService>();
    container.Single<PlotThumbnailProvider>();
}
// BindWorldView is static and can't be named from elsewhere; without this line none of its
// bindings would be made.
REGISTER_INSTALLER(WorldBuilder, BindWorldView);

}  // namespace Velmora
