/*
 * Task actions that clear away, replace or animate things in the world, or change its matte and
 * ambience. The changing ones share a base that counts the running changes: each start raises the
 * count, each finished animation lowers it, and the action succeeds when none is left. Only then
 * is the saving of the world's changes hooked to the end of the task. Begin has to come first in
 * each run, since it makes the counter the other steps use. ApplyAtOnce makes the same changes
 * without sounds, counting or waiting.
 */
#include "world/choices/world_builder_controller.h"
#include "world/choices/world_changes.h"
#include "world/story/actions/world_task_action.h"
#include "world/story/task_loader_utils.h"
#include "world/view/world_entity_audio_config.h"
#include "world/view/world_entity_view.h"
#include "world/view/world_view.h"

namespace Velmora {

namespace {

// Base of what clears things away or puts others in their place. All changes of one action begin at the same moment,
// and it ends with the last of them. What was done is stored with the end of the task.
class ChangeWorldTaskAction : public WorldTaskAction {
protected:
    // The model changes first; the swap-in animation only shows it. Without a view the count is
    // lowered at once, otherwise the action would wait forever.
    void Replace(const std::string& entityID, const std::string& resourceID) {
        ++*m_running;
        // Holds the counter itself and not the action, so a late callback from an earlier run
        // lowers that run's counter and leaves the present one alone.
        const auto done = [running = m_running] { --*running; };
        WorldEntityView* view = m_scene.changes->ReplaceModelResource(entityID, resourceID);
        // The place is changed, only nothing is there to be seen of it.
        if (!view) return done();
        m_scene.changes->PlayWorldBuilderAudioEntity(view, AudioEventTiming::OnEventTriggered, false);
        view->PlaySwapInAnimation(done);
    }
    // Looks the view up by its id, so callers play the sound before they call Remove.
    void PlayRemovalSound(const std::string& entityID, AudioEventTiming timing) {
        m_scene.changes->PlayWorldBuilderAudioEntity(m_scene.controller->SceneWorldView().GetEntityView(entityID),
                                                     timing, true);
    }
    void Remove(const std::string& entityID) {
        ++*m_running;
        m_scene.changes->RemoveEntityWithAnimation(entityID, [running = m_running] { --*running; });
    }
    // With nothing started the count is 0 and the condition already holds, so an empty list
    // succeeds too.
    engine::Routine UntilAllIsDone() {
        const auto untilDone = engine::Until([running = m_running] { return *running <= 0; });
        co_await untilDone;
        // Hooked up before the result is set, so the saving is in place by the time the action
        // counts as successful.
        OnTaskComplete.Add(this, [this] { m_scene.changes->SaveWorldDeltasDataStore(); });
        TaskResult = Velmora::TaskResult::Success;
    }
    // What an earlier run has left behind doesn't count.
    void Begin() { m_running = std::make_shared<int>(0); }

private:
    // Null until Begin. Shared with the callbacks, which may come after the action has moved on to
    // another run.
    std::shared_ptr<int> m_running;
};

// Clears away one thing, with its sound at the start of the animation rather than at its end.
class RemoveEntityTaskAction
    : public TaskAction<RemoveEntityTaskAction, TaskActionType::RemoveEntity, ChangeWorldTaskAction> {
public:
    engine::Routine Invoke() override {
        Begin();
        PlayRemovalSound(m_entityID, AudioEventTiming::OnEventTriggered);
        Remove(m_entityID);
        co_await UntilAllIsDone();
    }
    MentionedNames Mentions() const override { return {{NamedThing::Entity, m_entityID}}; }
    void ApplyAtOnce() override { m_scene.changes->RemoveModelResource(m_entityID); }

private:
    std::string m_entityID;
    DESCRIBE(RemoveEntityTaskAction, (), m_entityID)
};
REGISTER_TASK_ACTION(RemoveEntityTaskAction);

// Clears away several things together: all animations start in the same pass of the loop, and the
// slowest one decides when the action ends. No removal sound is requested here.
class RemoveEntitiesTaskAction
    : public TaskAction<RemoveEntitiesTaskAction, TaskActionType::RemoveEntities, ChangeWorldTaskAction> {
public:
    engine::Routine Invoke() override {
        Begin();
        for (const std::string& entityID : m_entityIDs) Remove(entityID);
        co_await UntilAllIsDone();
    }
    MentionedNames Mentions() const override {
        MentionedNames names;
        for (const std::string& entityID : m_entityIDs) names.push_back({NamedThing::Entity, entityID});
        return names;
    }
    void ApplyAtOnce() override {
        for (const std::string& entityID : m_entityIDs) m_scene.changes->RemoveModelResource(entityID);
    }

private:
    std::vector<std::string> m_entityIDs;
    DESCRIBE(RemoveEntitiesTaskAction, (), m_entityIDs)
};
REGISTER_TASK_ACTION(RemoveEntitiesTaskAction);

// Gives one thing another look. The entity keeps its id; only the resource shown for it changes.
class ReplaceEntityTaskAction
    : public TaskAction<ReplaceEntityTaskAction, TaskActionType::ReplaceEntity, ChangeWorldTaskAction> {
public:
    engine::Routine Invoke() override {
        Begin();
        Replace(m_entityID, m_resourceID);
        co_await UntilAllIsDone();
    }
    MentionedNames Mentions() const override {
        return {{NamedThing::Entity, m_entityID}, {NamedThing::Resource, m_resourceID}};
    }
    void ApplyAtOnce() override { m_scene.changes->ReplaceModelResource(m_entityID, m_resourceID); }

private:
    std::string m_entityID;
    std::string m_resourceID;
    DESCRIBE(ReplaceEntityTaskAction, (), m_entityID, m_resourceID)
};
REGISTER_TASK_ACTION(ReplaceEntityTaskAction);

// Replaces some things and removes others in one go. Two replacements and one removal raise the
// counter to 3 if none finishes at once, and the action ends when the third callback brings it
// back to 0.
class ConcurrentReplaceRemoveEntityTaskAction
    : public TaskAction<ConcurrentReplaceRemoveEntityTaskAction, TaskActionType::ConcurrentReplaceRemoveEntity,
                        ChangeWorldTaskAction> {
public:
    // The loops unpack this by position. Both fields are strings, so swapping their order would
    // still compile but would exchange entity and resource.
    struct Replacement {
        std::string entityID;
        std::string resourceID;
        DESCRIBE(Replacement, (), entityID, resourceID)
    };

    engine::Routine Invoke() override {
        Begin();
        for (const auto& [entityID, resourceID] : m_entityIDReplaceEntityPairs) Replace(entityID, resourceID);
        for (const std::string& entityID : m_entityIDsToRemove) {
            // Asks for the sound meant for the removal itself, where RemoveEntityTaskAction asks
            // for the one of the triggered event.
            PlayRemovalSound(entityID, AudioEventTiming::OnEntityRemoved);
            Remove(entityID);
        }
        co_await UntilAllIsDone();
    }
    MentionedNames Mentions() const override {
        MentionedNames names;
        for (const auto& [entityID, resourceID] : m_entityIDReplaceEntityPairs) {
            names.push_back({NamedThing::Entity, entityID});
            names.push_back({NamedThing::Resource, resourceID});
        }
        for (const std::string& entityID : m_entityIDsToRemove) names.push_back({NamedThing::Entity, entityID});
        return names;
    }
    // Keeps the order of Invoke, replacements before removals, so an entity named in both lists
    // meets the same two steps in the same order either way.
    void ApplyAtOnce() override {
        for (const auto& [entityID, resourceID] : m_entityIDReplaceEntityPairs)
            m_scene.changes->ReplaceModelResource(entityID, resourceID);
        for (const std::string& entityID : m_entityIDsToRemove) m_scene.changes->RemoveModelResource(entityID);
    }

private:
    std::vector<Replacement> m_entityIDReplaceEntityPairs;
    std::vector<std::string> m_entityIDsToRemove;
    DESCRIBE(ConcurrentReplaceRemoveEntityTaskAction, (), m_entityIDReplaceEntityPairs, m_entityIDsToRemove)
};
REGISTER_TASK_ACTION(ConcurrentReplaceRemoveEntityTaskAction);

// A thing does something, and the task goes on meanwhile.
class EntityPlayAnimationTaskAction
    : public TaskAction<EntityPlayAnimationTaskAction, TaskActionType::EntityPlayAnimation, WorldTaskAction> {
public:
    engine::Routine Invoke() override {
        m_scene.changes->PlayEntityAnimation(m_entityID, m_animationID);
        // One frame is all the action waits; it neither learns when the animation ends nor whether
        // it played, and succeeds in any case.
        co_await engine::NextFrame();
        TaskResult = Velmora::TaskResult::Success;
    }
    MentionedNames Mentions() const override { return {{NamedThing::Entity, m_entityID}}; }

private:
    std::string m_entityID;
    std::string m_animationID;
    DESCRIBE(EntityPlayAnimationTaskAction, (), m_entityID, m_animationID)
};
REGISTER_TASK_ACTION(EntityPlayAnimationTaskAction);

// Day breaks, or night falls.
class SetWorldBuilderThemeTaskAction
    : public TaskAction<SetWorldBuilderThemeTaskAction, TaskActionType::SetWorldBuilderTheme, WorldTaskAction> {
public:
    engine::Routine Invoke() override {
        // A delay of 3 lets three frames pass before the change; 0 or less changes the theme
        // without waiting.
        for (int frame = 0; frame < m_delayFrames; ++frame) co_await engine::NextFrame();
        // Fetched after the delay, so no reference to the view is held across the waiting frames.
        WorldView& world = m_scene.controller->SceneWorldView();
        if (m_setMatte) world.SetMatte(m_matteID);
        if (m_setAmbience) world.SetAmbience(m_ambienceID);
        TaskResult = Velmora::TaskResult::Success;
    }

private:
    // The flags decide, not the ids: an unset flag leaves that half of the theme as it is, while a
    // set one passes its id on even when it is empty. So the matte can change while the ambience
    // stays.
    bool m_setMatte = false;
    std::string m_matteID;
    bool m_setAmbience = false;
    std::string m_ambienceID;
    int m_delayFrames = 0;
    DESCRIBE(SetWorldBuilderThemeTaskAction, (), m_setMatte, m_matteID, m_setAmbience, m_ambienceID, m_delayFrames)
};
REGISTER_TASK_ACTION(SetWorldBuilderThemeTaskAction);

}  // namespace

}  // namespace Velmora
