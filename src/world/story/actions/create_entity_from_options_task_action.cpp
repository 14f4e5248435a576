#include "core/utils/log_utils.h"
#include "world/choices/choice_picker.h"
#include "world/choices/world_builder_controller.h"
#include "world/choices/world_changes.h"
#include "world/model/serializable_vectors.h"
#include "world/scene/camera_moves.h"
#include "world/story/actions/world_task_action.h"
#include "world/story/task_loader_utils.h"

namespace Velmora {

namespace {

// Lets the player choose what is built at a place: he tries the looks on, takes one, and sees it land.
class CreateEntityFromOptionsTaskAction
    : public TaskAction<CreateEntityFromOptionsTaskAction, TaskActionType::CreateEntityFromOptions, WorldTaskAction> {
public:
    ~CreateEntityFromOptionsTaskAction() override { UnsubscribeFromEvents(); }

    engine::Routine Invoke() override {
        UnsubscribeFromEvents();
        m_choiceSelected = m_animationComplete = false;
        ChoicePicker& choices = *m_scene.choices;
        if (!choices.TryInitiateChoiceForNodeGroupID(m_nodeGroupID)) {
            LogUtils::ErrorLog("Could not run CreateEntityFromOptionsTaskAction for nodeGroupID == " + m_nodeGroupID);
            co_return;
        }
        SubscribeToEvents();
        co_await engine::Until([this] { return m_choiceSelected; });
        if (m_useFocusCamera) {
            if (const auto place = PlaceOfNode(*m_scene.controller, m_focusCameraNodeID, m_focusCameraOffset)) {
                co_await FlyTo(m_scene.controller->CameraController(), *place, m_focusCameraSize, -1,
                               CameraController::CameraAnimationSpeedMethod::CONSTANT_TIME);
            }
        }
        if (choices.TryDeployCurrentSelectedChoice()) {
            co_await engine::Until([this] { return m_animationComplete; });
            // Now, and not with the end of the task: the next choice of the same task would take its place, and what
            // the player has picked is still there when the game is closed before the last word is spoken.
            choices.SaveCurrentDeployChoice();
            m_scene.changes->SaveWorldDeltasDataStore();
            TaskResult = Velmora::TaskResult::Success;
        }
        UnsubscribeFromEvents();
    }
    MentionedNames Mentions() const override {
        return {{NamedThing::NodeGroup, m_nodeGroupID}, {NamedThing::Entity, m_focusCameraNodeID}};
    }
    void ApplyAtOnce() override { m_scene.choices->PutUpFirstChoice(m_nodeGroupID); }

private:
    void SubscribeToEvents() {
        m_subscribedTo = m_scene.choices.Find();
        m_subscribedTo->OnDeploySelectedEvent.Add(this, [this] { m_choiceSelected = true; });
        m_subscribedTo->OnDeployAcceptedEvent.Add(this, [this] { m_animationComplete = true; });
    }
    void UnsubscribeFromEvents() {
        if (!m_subscribedTo) return;
        m_subscribedTo->OnDeploySelectedEvent.RemoveAll(this);
        m_subscribedTo->OnDeployAcceptedEvent.RemoveAll(this);
        m_subscribedTo = nullptr;
    }

    std::string m_nodeGroupID;
    bool m_useFocusCamera = false;
    std::string m_focusCameraNodeID;
    float m_focusCameraSize = 0;
    SerializableVector2 m_focusCameraOffset;
    DESCRIBE(CreateEntityFromOptionsTaskAction, (), m_nodeGroupID, m_useFocusCamera, m_focusCameraNodeID,
             m_focusCameraSize, m_focusCameraOffset)

    bool m_choiceSelected = false;
    bool m_animationComplete = false;
    engine::Ref<ChoicePicker> m_subscribedTo;
};
REGISTER_TASK_ACTION(CreateEntityFromOptionsTaskAction);

}  // namespace

}  // namespace Velmora
