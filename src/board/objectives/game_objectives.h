#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "board/model/grid_entity_data.h"
#include "core/utils/numeric_id.h"
#include "engine/base/json_mapping.h"

namespace Velmora {

// One goal of a game. Every step of a board has its own copy, so progress belongs to the step.
class IGameObjective {
public:
    virtual ~IGameObjective() = default;
    virtual NumericID ID() const = 0;
    // The name of its GameObjectiveDefs::ObjectiveType.
    virtual const std::string& Type() const = 0;
    virtual bool IsMet() const = 0;
    // From 0 to 100.
    virtual std::int32_t PercentageComplete() const = 0;
    virtual std::unique_ptr<IGameObjective> Clone() const = 0;
};

// The kinds of goals. Entity descriptions say what counts.
namespace GameObjectiveDefs {

enum class ObjectiveType : std::int32_t {
    CollectableObjective,
    CollectProgressionObjective,
    FindAllHiddenObjects,
    RemoveEntities,
    PermanentCollectable,
    SpreadEntity,
    UncoverObjectives,
};
DESCRIBE_ENUM(ObjectiveType, CollectableObjective, CollectProgressionObjective, FindAllHiddenObjects, RemoveEntities,
              PermanentCollectable, SpreadEntity, UncoverObjectives)

std::int32_t CalculatePercentageComplete(std::int32_t progress, std::int32_t quota);

// What all goals with a quota share. Objective is the goal's own class, for copies of it.
template <class Objective, ObjectiveType k_type>
class QuotaObjective : public IGameObjective {
public:
    NumericID ID() const override { return m_id; }
    const std::string& Type() const override {
        static const std::string type(engine::EnumName(k_type));
        return type;
    }
    std::int32_t Quota() const { return m_quota; }
    std::int32_t Progress() const { return m_progress; }
    bool IsMet() const override { return m_progress >= m_quota; }
    std::int32_t PercentageComplete() const override { return CalculatePercentageComplete(m_progress, m_quota); }
    std::unique_ptr<IGameObjective> Clone() const override {
        return std::make_unique<Objective>(static_cast<const Objective&>(*this));
    }

protected:
    QuotaObjective(NumericID id, std::int32_t quota) : m_id(id), m_quota(quota) {}

    NumericID m_id;
    std::int32_t m_quota;
    std::int32_t m_progress = 0;
};

// Goals that several descriptions count for; copies share them.
template <class Objective, ObjectiveType k_type>
class EntriesObjective : public QuotaObjective<Objective, k_type> {
public:
    EntriesObjective(NumericID id, std::vector<Grid::GridEntityData> entries, std::int32_t quota)
        : QuotaObjective<Objective, k_type>(id, quota),
          m_entries(std::make_shared<const std::vector<Grid::GridEntityData>>(std::move(entries))) {}
    const std::vector<Grid::GridEntityData>& Entries() const { return *m_entries; }
    void IncrementProgress(std::int32_t incrementBy = 1) { this->m_progress += incrementBy; }

private:
    std::shared_ptr<const std::vector<Grid::GridEntityData>> m_entries;
};

// Goals about one kind of entity, whose progress can also go back.
template <class Objective, ObjectiveType k_type>
class EntityObjective : public QuotaObjective<Objective, k_type> {
public:
    EntityObjective(NumericID id, Grid::GridEntityData entity, std::int32_t quota)
        : QuotaObjective<Objective, k_type>(id, quota),
          m_entity(std::make_shared<const Grid::GridEntityData>(std::move(entity))) {}
    const Grid::GridEntityData& Entity() const { return *m_entity; }
    void SetProgress(std::int32_t value) { this->m_progress = value; }
    void IncrementProgress() { ++this->m_progress; }
    void DecrementProgress() { --this->m_progress; }

private:
    std::shared_ptr<const Grid::GridEntityData> m_entity;
};

// Collect what damage shakes out of certain entities.
class CollectableObjective final : public EntriesObjective<CollectableObjective, ObjectiveType::CollectableObjective> {
    using EntriesObjective::EntriesObjective;
};
// Remove so many of certain entities.
class RemoveGridEntitiesObjective final
    : public EntriesObjective<RemoveGridEntitiesObjective, ObjectiveType::RemoveEntities> {
    using EntriesObjective::EntriesObjective;
};
// Collect what certain entities give again and again.
class PermanentCollectableObjective final
    : public EntriesObjective<PermanentCollectableObjective, ObjectiveType::PermanentCollectable> {
    using EntriesObjective::EntriesObjective;
};
// Collect tokens that may also be lost again.
class CollectProgressionTokenObjective final
    : public EntityObjective<CollectProgressionTokenObjective, ObjectiveType::CollectProgressionObjective> {
    using EntityObjective::EntityObjective;
};
// Let an entity grow over so many cells.
class SpreadGridEntityObjective final : public EntityObjective<SpreadGridEntityObjective, ObjectiveType::SpreadEntity> {
    using EntityObjective::EntityObjective;
};
// Uncover what lies hidden.
class UncoverObjectivesObjective final
    : public EntityObjective<UncoverObjectivesObjective, ObjectiveType::UncoverObjectives> {
    using EntityObjective::EntityObjective;
};

// Find every listed item of a hidden-object scene.
class FindAllHiddenObjectsObjective final : public IGameObjective {
public:
    FindAllHiddenObjectsObjective(NumericID id, std::vector<std::string> itemsToFind)
        : m_id(id), m_itemsToFind(std::move(itemsToFind)), m_remainingItems(m_itemsToFind) {}
    NumericID ID() const override { return m_id; }
    const std::string& Type() const override;
    bool IsMet() const override { return m_remainingItems.empty(); }
    std::int32_t PercentageComplete() const override;
    std::unique_ptr<IGameObjective> Clone() const override {
        return std::make_unique<FindAllHiddenObjectsObjective>(*this);
    }
    const std::vector<std::string>& ItemsToFind() const { return m_itemsToFind; }
    const std::vector<std::string>& RemainingItems() const { return m_remainingItems; }
    void SetItemFound(const std::string& itemID);

private:
    NumericID m_id;
    std::vector<std::string> m_itemsToFind;
    std::vector<std::string> m_remainingItems;
};

// Only shown, never met: what hero mode plays for.
class HeroModeObjective final : public IGameObjective {
public:
    HeroModeObjective(NumericID id, std::string viewName) : m_id(id), m_viewName(std::move(viewName)) {}
    NumericID ID() const override { return m_id; }
    const std::string& Type() const override;
    bool IsMet() const override { return false; }
    std::int32_t PercentageComplete() const override { return 0; }
    std::unique_ptr<IGameObjective> Clone() const override { return std::make_unique<HeroModeObjective>(*this); }
    const std::string& ViewName() const { return m_viewName; }

private:
    NumericID m_id;
    std::string m_viewName;
};

}  // namespace GameObjectiveDefs

// All goals of a game.
class GameObjectiveModel {
public:
    using ObjectiveList = std::vector<std::unique_ptr<IGameObjective>>;

    GameObjectiveModel() = default;
    explicit GameObjectiveModel(ObjectiveList objectives) : m_objectives(std::move(objectives)) {}
    GameObjectiveModel(const GameObjectiveModel& other) { SetObjectivesFromClone(other); }
    GameObjectiveModel(GameObjectiveModel&&) noexcept = default;
    GameObjectiveModel& operator=(GameObjectiveModel&&) noexcept = default;

    const ObjectiveList& Objectives() const { return m_objectives; }
    // Both add to those that are there.
    void SetObjectives(ObjectiveList objectives);
    void SetObjectivesFromClone(const GameObjectiveModel& other);

    bool Any() const { return !m_objectives.empty(); }
    // True also without objectives.
    bool AllObjectivesMet() const;
    IGameObjective* FindByID(NumericID id) const;

private:
    ObjectiveList m_objectives;
};

}  // namespace Velmora
