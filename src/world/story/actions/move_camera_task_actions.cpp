/*
 * Flies the world camera for a story task and keeps the task waiting until the flight is over. One
 * action takes its target straight from its own data, the other first asks where a node stands at
 * that moment, with an offset from it. Both then go through FlyTo on the scene's camera
 * controller, so the scene parameters have to be set before Invoke.
 */
#include "world/choices/world_builder_controller.h"
#include "world/model/serializable_vectors.h"
#include "world/scene/camera_moves.h"
#include "world/story/actions/world_task_action.h"
#include "world/story/task_loader_utils.h"

namespace Velmora {

namespace {

// Flies to a point of the world.
class MoveCameraToPositionTaskAction
    : public TaskAction<MoveCameraToPositionTaskAction, TaskActionType::MoveCameraToPosition, WorldTaskAction> {
public:
    engine::Routine Invoke() override {
        co_await FlyTo(m_scene.controller->CameraController(), m_targetPosition, m_targetSize);
        TaskResult = Velmora::TaskResult::Success;
    }

private:
    SerializableVector3 m_targetPosition;
    float m_targetSize = 0;
    DESCRIBE(MoveCameraToPositionTaskAction, (), m_targetPosition, m_targetSize)
};
REGISTER_TASK_ACTION(MoveCameraToPositionTaskAction);

// Flies to a place in the world, or beside it.
class MoveCameraToWorldBuilderNodeTaskAction
    : public TaskAction<MoveCameraToWorldBuilderNodeTaskAction, TaskActionType::MoveCameraToNode, WorldTaskAction> {
public:
    engine::Routine Invoke() override {
        // A node without a place is no failure: no flight is started and the action still ends in
        // success.
        if (const auto place = PlaceOfNode(*m_scene.controller, m_nodeID, m_offset))
            co_await FlyTo(m_scene.controller->CameraController(), *place, m_targetSize);
        TaskResult = Velmora::TaskResult::Success;
    }
    MentionedNames Mentions() const override { return {{NamedThing::Entity, m_nodeID}}; }

private:
    std::string m_nodeID;
    float m_targetSize = 0;
    SerializableVector2 m_offset;
    DESCRIBE(MoveCameraToWorldBuilderNodeTaskAction, (), m_nodeID, m_targetSize, m_offset)
};
REGISTER_TASK_ACTION(MoveCameraToWorldBuilderNodeTaskAction);

}  // namespace

}  // namespace Velmora
