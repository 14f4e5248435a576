#pragma once

#include <array>
#include <string>

#include "engine/animation/animator.h"
#include "engine/scene/component.h"

namespace Velmora::DialogueSystem {

// Something on the stage whose width counts when several share a mark.
class IDialogueItem {
public:
    virtual ~IDialogueItem() = default;
    virtual engine::Vec2 GetBoundsSize() const = 0;
};

// A named place on the stage. Up to three stand there: the first on the mark itself, the others beside and behind.
class SceneMark : public engine::Component {
public:
    enum class QueueOrientation { Left, Right };
    DESCRIBE_NESTED_ENUM(QueueOrientation, Left, Right)
    enum class QueueSortingMode { FirstToFront, LastToFront };
    DESCRIBE_NESTED_ENUM(QueueSortingMode, FirstToFront, LastToFront)

    std::string MarkId;
    float TargetAspectRatio = 16.0f / 9;

    // The animator may be none; those who are there from the beginning are placed at once, later ones push in.
    void AddItem(engine::Object& item, const std::string& id, engine::Animator* animator, bool initialisationTime);
    void RemoveItem(engine::Object& item) { TryRemoveActorFromPositionsArray(item); }
    bool TryRemoveActorFromPositionsArray(const engine::Object& item);
    int GetScenePosition(const std::string& id) const;
    // Tells the animators who is speaking, so that they can bring that one forward.
    void SetItemActive(const std::string& id);
    void SetItemInactive(const std::string& id);

private:
    static constexpr int k_maxPositions = 3;
    static constexpr float k_slideTime = 0.6f;
    static constexpr float k_closeEnough = 0.05f;
    static constexpr float k_zSortingDistance = 0.05f;
    static constexpr double k_distanceMultiplyerPerActor = 0.85;
    static constexpr const char* k_activeString = "active";

    struct SceneItem {
        std::string SceneID;
        engine::Ref<engine::Object> Item;
        engine::Ref<engine::Animator> ItemAnimator;
        bool Active = false;
    };

    bool TryAddActorToPositionsArray(SceneItem item, int& newPos);
    int PositionedActorCount() const;
    int FindActor(const std::string& id) const;
    SceneItem* FindOrComplain(const std::string& id);
    void SpreadItems(int newPos, bool initialisationTime);

    QueueOrientation Orientation = QueueOrientation::Left;
    QueueSortingMode SortingMode = QueueSortingMode::FirstToFront;
    std::array<SceneItem, k_maxPositions> m_actorPositions;
    DESCRIBE(SceneMark, (engine::Component), MarkId, Orientation, SortingMode)
};

}  // namespace Velmora::DialogueSystem
