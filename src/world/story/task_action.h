#pragma once

#include "engine/base/event.h"
#include "engine/base/json_mapping.h"
#include "engine/base/routine.h"
#include "progression/mentioned_names.h"
#include "world/story/task_result.h"

namespace Velmora {

struct WorldBuilderSceneParameters;

// What a task can do, by name or number: the order must not change.
enum class TaskActionType {
    ConcurrentReplaceRemoveEntity,
    CreateEntityFromOptions,
    EntityPlayAnimation,
    GatedBase,  // no action by itself
    LaunchHOGScene,
    LaunchHOGSceneWithDialogue,
    MoveCameraToPosition,
    MoveCameraToNode,
    PlayDialogue,
    RemoveEntities,
    RemoveEntity,
    ReplaceEntity,
    SetWorldBuilderTheme,
    ShowCinematic
};
DESCRIBE_ENUM(TaskActionType, ConcurrentReplaceRemoveEntity, CreateEntityFromOptions, EntityPlayAnimation, GatedBase,
              LaunchHOGScene, LaunchHOGSceneWithDialogue, MoveCameraToPosition, MoveCameraToNode, PlayDialogue,
              RemoveEntities, RemoveEntity, ReplaceEntity, SetWorldBuilderTheme, ShowCinematic)

// One step of a task: something is built, somebody speaks, the camera moves. Made when the task's file is read and
// played again whenever its task is. Its described fields are what the file may say about it.
class ITaskAction : public engine::Tracked {
public:
    // Ends when the action is done; Result then tells whether the task may go on.
    virtual engine::Routine Invoke() = 0;
    // Changes the world as playing it would, but at once and without a show. Most actions leave nothing behind.
    virtual void ApplyAtOnce() {}
    virtual TaskActionType ActionType() const = 0;
    // The services of the scene in which it is played next.
    virtual void UpdateSceneParameters(const WorldBuilderSceneParameters& parameters) = 0;
    virtual void Populate(const engine::JsonValue& data, engine::JsonReader& reader) = 0;
    // What its data refers to by name.
    virtual MentionedNames Mentions() const { return {}; }

    Velmora::TaskResult TaskResult = Velmora::TaskResult::CancelledByUser;
    // What the action leaves for the end of its task, such as saving what was built.
    engine::Event<> OnTaskComplete;

    // Before each run: nothing of an earlier one counts.
    void Reset() {
        TaskResult = Velmora::TaskResult::CancelledByUser;
        OnTaskComplete.Clear();
    }
};

// What an action's class derives from; it enters itself under its type (see task_loader_utils.h):
//
//     class RemoveEntityTaskAction : public TaskAction<RemoveEntityTaskAction, TaskActionType::RemoveEntity> {
//     public:
//         engine::Routine Invoke() override;
//         MentionedNames Mentions() const override { return {{NamedThing::Entity, m_entityID}}; }
//     private:
//         std::string m_entityID;
//         DESCRIBE(RemoveEntityTaskAction, (), m_entityID)
//     };
//     REGISTER_TASK_ACTION(RemoveEntityTaskAction);   // in the .cpp
template <class Class, TaskActionType Type, class Base = ITaskAction>
class TaskAction : public Base {
public:
    static constexpr TaskActionType k_type = Type;

    TaskActionType ActionType() const override { return Type; }
    void Populate(const engine::JsonValue& data, engine::JsonReader& reader) override {
        reader.Read(static_cast<Class&>(*this), data);
    }
};

}  // namespace Velmora
