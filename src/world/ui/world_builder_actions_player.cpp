/*
 * Turns an episode's JSON script into action objects and plays them one after the other.
 * PreloadActions looks up the type name of each entry in a table of readers, which build the
 * action and fill its described members from the entry's data. PlayActions later awaits them in
 * the order of the file and hands each the same stage to work on. A new kind of step needs a
 * struct with its own Play and DESCRIBE, and a row in the table.
 */
#include "world/ui/world_builder_actions_player.h"

#include "core/utils/log_utils.h"
#include "core/utils/raw_data_with_type.h"
#include "engine/base/resources.h"
#include "story/cinematics/cinematic_player.h"
#include "world/choices/world_builder_controller.h"
#include "world/model/serializable_vectors.h"
#include "world/scene/camera_moves.h"
#include "world/scene/impatience.h"
#include "world/scene/world_builder_scene.h"

namespace Velmora {

namespace {

struct DelayAction : WorldBuilderEpisodeAction {
    float Delay = 0;  // seconds
    DESCRIBE(DelayAction, (), Delay)

    engine::Routine Play(Stage stage) override { co_await stage.impatience.Wait(Delay); }
};

// For whoever writes a script.
struct LogAction : WorldBuilderEpisodeAction {
    enum class LogType { Log, Warning, Error };
    DESCRIBE_NESTED_ENUM(LogType, Log, Warning, Error)
    std::string Message;
    LogType Type = LogType::Log;
    DESCRIBE(LogAction, (), Message, Type)

    engine::Routine Play(Stage) override {
        if (Type == LogType::Error) LogUtils::ErrorLog(Message);
        if (Type == LogType::Warning) LogUtils::WarningLog(Message);
        // The co_await also makes this a coroutine; the next step begins a frame later.
        co_await engine::NextFrame();
    }
};

struct SetCameraPositionAction : WorldBuilderEpisodeAction {
    SerializableVector3 Position;
    float Zoom = 0;
    DESCRIBE(SetCameraPositionAction, (), Position, Zoom)

    engine::Routine Play(Stage stage) override {
        stage.world.CameraController().SetRawPosition(Position, Zoom);
        co_await engine::NextFrame();
    }
};

struct MoveCameraAction : WorldBuilderEpisodeAction {
    SerializableVector3 Position;
    float Zoom = 0;
    float Duration = -1;  // seconds; below 0 it depends on the way
    DESCRIBE(MoveCameraAction, (), Position, Zoom, Duration)

    engine::Routine Play(Stage stage) override {
        co_await FlyTo(stage.world.CameraController(), Position, Zoom, Duration, stage.impatience);
    }
};

struct ShowCinematicsAction : WorldBuilderEpisodeAction {
    std::string Path;
    DESCRIBE(ShowCinematicsAction, (), Path)

    engine::Routine Play(Stage stage) override {
        // A local of the coroutine, so it lives until the film is through. Begin is awaited first,
        // so the film doesn't start before it has finished.
        const Content::GatedStay stay(stage.contentGate, CinematicEngine::ContentDependencyOf(Path));
        co_await stay.Begin();
        co_await stage.scene.PlayCinematic(Path);
    }
};

using Action = std::shared_ptr<WorldBuilderEpisodeAction>;
using ReadAction = Action (*)(const engine::JsonValue& data, engine::JsonReader& reader);

template <class T>
Action Read(const engine::JsonValue& data, engine::JsonReader& reader) {
    auto action = std::make_shared<T>();
    // Null data leaves the defaults: a Delay then waits 0 seconds.
    if (!data.is_null()) reader.Read(*action, data);
    return action;
}

// The keys are what scripts write as "type"; renaming one cuts off the files that use it.
const engine::OrderedMap<std::string, ReadAction> k_actions{{"Delay", Read<DelayAction>},
                                                            {"SetCameraPosition", Read<SetCameraPositionAction>},
                                                            {"MoveCamera", Read<MoveCameraAction>},
                                                            {"ShowCinematics", Read<ShowCinematicsAction>},
                                                            {"Log", Read<LogAction>}};

struct ActionsSet {
    std::vector<RawDataWithType<std::string>> Actions;
    DESCRIBE(ActionsSet, (), Actions)
};

}  // namespace

void WorldBuilderActionsPlayer::PreloadActions(const std::string& setName) {
    // Comes before the file is looked for, so a missing one leaves an empty list and not the steps
    // of the previous set.
    ReleaseActions();
    const std::string path = k_worldBuilderActionsPath + setName;
    const auto json = engine::Resources::Json(path);
    if (!json) return;
    ActionsSet set;
    engine::JsonReader reader(path);
    reader.RefuseUnknownMembers().Read(set, *json);
    for (const auto& [type, data] : set.Actions) {
        // An unknown type is logged and skipped while the rest still plays: of Delay, Jump and
        // Log, two steps remain.
        if (const ReadAction* read = k_actions.Find(type)) m_actions.push_back((*read)(data, reader));
        else LogUtils::ErrorLog(path + ": there is no action \"" + type + "\"");
    }
    // The same reader has read the set and the data of its actions, so it reports only after the
    // loop.
    reader.LogProblems();
}

engine::Routine WorldBuilderActionsPlayer::PlayActions() {
    // Whoever releases them meanwhile takes nothing away.
    const auto actions = m_actions;
    // One for the whole script. The stages hold it by reference, so it has to live in this
    // routine's frame, beyond the end of each step.
    const Impatience impatience(m_input);
    for (const auto& action : actions) co_await action->Play({m_world, m_scene, impatience, m_contentGate.Find()});
}

}  // namespace Velmora
