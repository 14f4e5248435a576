/*
 * Counts a finished step towards unmet objectives and searches the board for entities whose loss
 * would help them. Visit turns an objective into its concrete type and hands it to a visitor.
 * Progress and SilentProgress read the records of the stage and change the objective; Progress
 * also files claims into that stage, SilentProgress leaves it as it is. PrimaryTargets and
 * SecondaryTargets gather entities, each paired with a cell, over several objectives, so that an
 * entity can turn up more than once. The two search functions then drop gathered results on whose
 * cell nothing damageable stands.
 */
#include "board/solvers/objective_resolver.h"

#include <algorithm>

#include <fmt/format.h>

#include "board/rules/damage.h"
#include "board/rules/grid_utils.h"
#include "board/rules/rule_runner.h"
#include "board/rules/selectors.h"
#include "board/rules/spreading.h"
#include "board/solvers/gravity_model.h"
#include "core/utils/log_utils.h"

namespace Velmora::Grid::ObjectiveResolver {

namespace {

using namespace GameObjectiveDefs;
using enum GridEntityRuleID;
using CollectObjective = GameObjectiveDefs::CollectableObjective;  // there is a rule of that name, too
using Entries = std::vector<GridEntityData>;
using Removals = GridResolutionStage::Records<EntityRemovedData>;

// Calls the visitor with the objective as what it is. Goals that are only shown are passed over.
template <class Objective, class Visitor>
void Visit(Objective& objective, Visitor visitor) {
    // Ends the attempts after the first fit, so that the visitor runs at most once even if one
    // kind should derive from another. The order of the calls below would then decide.
    bool isKnown = false;
    // The null pointer only carries the type to the lambda and is never dereferenced. The visitor
    // is compiled for each of the kinds below and must therefore accept all of them.
    const auto tryAs = [&]<class Kind>(Kind*) {
        using Wanted = std::conditional_t<std::is_const_v<Objective>, const Kind, Kind>;
        if (isKnown) return;
        if (Wanted* known = dynamic_cast<Wanted*>(&objective)) {
            isKnown = true;
            visitor(*known);
        }
    };
    tryAs(static_cast<CollectObjective*>(nullptr));
    tryAs(static_cast<CollectProgressionTokenObjective*>(nullptr));
    tryAs(static_cast<RemoveGridEntitiesObjective*>(nullptr));
    tryAs(static_cast<PermanentCollectableObjective*>(nullptr));
    tryAs(static_cast<SpreadGridEntityObjective*>(nullptr));
    tryAs(static_cast<UncoverObjectivesObjective*>(nullptr));
    // Stands apart from the attempts: this kind leaves an error in the log and has no visitor of
    // its own. A goal that fits nothing here passes without a message.
    if (dynamic_cast<const FindAllHiddenObjectsObjective*>(&objective)) {
        LogUtils::ErrorLog(
            fmt::format("Unsupported objective type {}", engine::EnumName(ObjectiveType::FindAllHiddenObjects)));
    }
}

// The first entry that fits wins. The result points into the given list, so it lasts only as long
// as that list is left unchanged. An empty list yields null, unlike CountsFor, which accepts
// everything then.
const GridEntityData* FindMatchingEntry(const Entries& entries, const GridEntity& entity,
                                        const GridEntityModel& model) {
    const auto found = std::find_if(entries.begin(), entries.end(),
                                    [&](const auto& entry) { return entry.MatchesEntity(entity, model); });
    return found == entries.end() ? nullptr : &*found;
}
// Goals without entries take whatever comes.
bool CountsFor(const Entries& entries, const GridEntity& entity, const GridEntityModel& model) {
    return entries.empty() || FindMatchingEntry(entries, entity, model);
}
// Compares the template alone; properties play no part. An objective that names no template
// accepts any entity.
bool IsHidden(const UncoverObjectivesObjective& objective, const GridEntity& entity) {
    const SharedText wanted = objective.Entity().TemplateID();
    return wanted.empty() || entity.GridEntityTemplateID() == wanted;
}

// Everybody who is removed, once: the list itself may name somebody again.
Removals EachRemovedOnce(const GridResolutionStage& stage) {
    // The first record of an entity is the one that stays, and with it its flags. Records for A, B
    // and A again become A and B, and a later record of A has no say in whether A may be
    // collected.
    Removals once;
    for (const auto& removal : stage.RemovedEntities()) {
        // Compares the entities themselves, not their pointers, so two records that hold equal
        // entities behind different pointers count as one.
        const auto isKnown = [&](const auto& other) { return *other->entity == *removal->entity; };
        if (std::none_of(once.begin(), once.end(), isKnown)) once.push_back(removal);
    }
    return once;
}

// Visits what takes progression tokens off the board and what brings new ones, with the step that it counts.
template <class Counter>
void CountProgressionTokens(const GridEntityData& token, const GridResolutionStage& stage, Counter count) {
    // The last argument of the counter tells the direction: true when a token leaves the board,
    // false when one arrives. Two tokens that shrink away and one that spreads thus add up to 2 -
    // 1 = 1 step forward.
    const GridEntityModel& model = stage.GridEntityModel();
    for (const auto& record : stage.ProgressionObjectives()) {
        if (token.MatchesEntity(*record->entity, model)) count(record->entity.get(), record->entity->Origin(), true);
    }
    // A token that spreads keeps its entity, so the cell comes from the record; the origin would
    // show the change in the wrong place.
    for (const auto& record : stage.UnspreadEntities()) {
        if (token.MatchesEntity(*record->entity, model)) count(record->entity.get(), record->destinationIndex, true);
    }
    for (const auto& record : stage.SpreadEntities()) {
        if (token.MatchesEntity(*record->entity, model)) count(record->entity.get(), record->destinationIndex, false);
    }
    // A spawn record is matched by its template, since it carries the data of the newcomer. The
    // entity passed on is the spawner. Without one the counter gets null and the zero index, which
    // it must not take for a real place.
    for (const auto& record : stage.SpawnedEntities()) {
        if (record->entityData.TemplateID() != token.TemplateID()) continue;
        count(record->spawner.get(), record->spawner ? record->spawner->Origin() : GridIndex::Zero, false);
    }
}

void ChangeProgress(CollectProgressionTokenObjective& objective, bool isAdding) {
    if (isAdding) objective.IncrementProgress();
    else objective.DecrementProgress();
}

// Counts the level's objectives in one step and claims what counted.
class Progress {
public:
    // Holds nothing but references, so the copy that Visit takes still writes to the same stage.
    // Neither the container nor the stage may go away before the visit ends.
    Progress(const GridRuleContainer& ruleContainer, GridResolutionStage& stage)
        : m_ruleContainer(ruleContainer), m_stage(stage) {}

    void operator()(CollectObjective& objective) const {
        // One record can stand for several things: a spawnCount of 3 moves the objective by 3. No
        // claim is filed on this path.
        for (const auto& record : m_stage.CollectableEntities()) {
            if (CountsFor(objective.Entries(), *record->entity, Model()))
                objective.IncrementProgress(record->spawnCount);
        }
    }
    void operator()(CollectProgressionTokenObjective& objective) const {
        CountProgressionTokens(objective.Entity(), m_stage,
                               [&](const GridEntity* entity, GridIndex index, bool isAdding) {
                                   // Tokens that came out of nowhere have nobody to show the loss on.
                                   if (entity) Claim(entity, index, objective.ID(), isAdding);
                                   // Runs with or without a claim, so that the count stays right
                                   // even when there is no entity to show it on.
                                   ChangeProgress(objective, isAdding);
                               });
    }
    void operator()(RemoveGridEntitiesObjective& objective) const;
    void operator()(PermanentCollectableObjective& objective) const {
        for (const auto& record : m_stage.SpawnedCollectionEntities()) {
            if (!CountsFor(objective.Entries(), *record->entity, Model())) continue;
            // One claim stands for the whole record, while progress grows by its spawnCount: a
            // record of 3 gives one claim and three steps.
            Claim(record->entity.get(), record->entity->Origin(), objective.ID(), true);
            objective.IncrementProgress(record->spawnCount);
        }
    }
    // Gains are handled before losses. Three matching spread records and one unspread record leave
    // the objective two steps further and file four claims.
    void operator()(SpreadGridEntityObjective& objective) const {
        for (const auto& record : m_stage.SpreadEntities()) HandleSpreadEntity(objective, *record->entity, true);
        for (const auto& record : m_stage.UnspreadEntities()) HandleSpreadEntity(objective, *record->entity, false);
    }
    void operator()(UncoverObjectivesObjective& objective) const {
        for (const auto& removal : EachRemovedOnce(m_stage)) {
            // Being removed is not enough: the entity must be open to collection, fit the template
            // and carry the Coverable rule. Thus the cover that was taken off doesn't count in
            // place of what it hid, unless it is Coverable as well.
            if (removal->forbidCollection || !IsHidden(objective, *removal->entity) ||
                !m_ruleContainer.GridEntityHasRule(*removal->entity, Coverable)) {
                continue;
            }
            Claim(removal->entity.get(), removal->entity->Origin(), objective.ID(), true);
            objective.IncrementProgress();
        }
    }

private:
    const GridEntityModel& Model() const { return m_stage.GridEntityModel(); }
    // The removal stays null for claims that don't stem from a removal record, as with tokens,
    // spreading or mere transformation.
    void Claim(const GridEntity* entity, GridIndex index, NumericID objectiveID, bool isAdding,
               std::shared_ptr<EntityRemovedData> removal = nullptr) const {
        m_stage.File<ClaimedObjectiveData>(entity, index, objectiveID, isAdding, std::move(removal));
    }
    void ClaimMarked(const GridEntity& entity, const GridEntityData& entry, NumericID objectiveID,
                     const std::shared_ptr<EntityRemovedData>& removal) const;
    void HandleSpreadEntity(SpreadGridEntityObjective& objective, const GridEntity& entity, bool isAdding) const;
    void ProcessRemovedActionsImpactedByClaim(const EntityRemovedData& claimed, const Removals& removals) const;

    const GridRuleContainer& m_ruleContainer;
    // Claims are filed here while the loops above are still walking its records. Filing one must
    // therefore not disturb the record list that is being walked.
    GridResolutionStage& m_stage;
};

void Progress::operator()(RemoveGridEntitiesObjective& objective) const {
    // A list of its own, taken before anything is filed. The last loop takes removals out of the
    // stage and puts them back, which would upset a walk over the stage's own list.
    const Removals removals = EachRemovedOnce(m_stage);
    std::vector<GridEntityPtr> counted;
    Removals synchronised;
    for (const auto& removal : removals) {
        if (removal->forbidCollection) continue;
        // Those that go together with another removal wait for the last loop, because their claims
        // also rearrange other removals.
        if (removal->syncWithRemovedEntity) synchronised.push_back(removal);
        else counted.push_back(removal->entity);
    }
    // Whoever becomes something else is gone, too.
    const auto countTransform = [&](const EntityTransformedData& transform) {
        // Keeps an entity that was both removed and transformed, or transformed twice, from
        // counting again among those gathered so far.
        const bool isKnown =
            std::any_of(counted.begin(), counted.end(), [&](const auto& other) { return *other == *transform.entity; });
        // A transformation that keeps the template is no loss: the entity is still of its kind,
        // whatever else has changed about it.
        if (!isKnown && transform.transformData.TemplateID() != transform.entity->GridEntityTemplateID())
            counted.push_back(transform.entity);
    };
    for (const auto& transform : m_stage.TransformedEntities()) countTransform(*transform);
    for (const auto& collection : m_stage.TransformedCollectionEntities()) {
        for (const auto& transform : collection->entityTransformDataCollection) countTransform(*transform);
    }

    for (const GridEntityPtr& entity : counted) {
        const GridEntityData* entry = FindMatchingEntry(objective.Entries(), *entity, Model());
        if (!entry) continue;
        // An entity that was only transformed has no removal record; its claim then carries null.
        const auto found = std::find_if(removals.begin(), removals.end(),
                                        [&](const auto& removal) { return *removal->entity == *entity; });
        const std::shared_ptr<EntityRemovedData> removal = found == removals.end() ? nullptr : *found;
        // A marked entity may serve two objectives at once, so its claim has to look for a partner
        // first. Others are claimed directly.
        if (Model().PropertyModel().HasEntry(GridEntityPropertyType::Marked, entity->ID())) {
            ClaimMarked(*entity, *entry, objective.ID(), removal);
        } else {
            Claim(entity.get(), entity->Origin(), objective.ID(), true, removal);
        }
        // One step per entity, whichever way it was claimed and however many entries would fit it.
        objective.IncrementProgress();
    }

    // Handled after the plain removals, so that these claims are filed behind theirs. The mark
    // isn't looked at here, and each claim carries its own removal.
    for (const auto& removal : synchronised) {
        if (!FindMatchingEntry(objective.Entries(), *removal->entity, Model())) continue;
        Claim(removal->entity.get(), removal->entity->Origin(), objective.ID(), true, removal);
        // Must come after the claim, since the removals that depend on it are to be filed behind
        // it.
        ProcessRemovedActionsImpactedByClaim(*removal, removals);
        objective.IncrementProgress();
    }
}

// An objective that wants the mark, and another one that wants what carries it, are shown together.
void Progress::ClaimMarked(const GridEntity& entity, const GridEntityData& entry, NumericID objectiveID,
                           const std::shared_ptr<EntityRemovedData>& removal) const {
    // Tells the two sides of a pair apart: true if the matching entry asks for the Marked
    // property, false if it wants the entity for another reason.
    const bool collectsMark = entry.FindProperty(PropertyName(GridEntityPropertyType::Marked)) != nullptr;
    const auto claim =
        std::make_shared<ClaimMarkedObjectiveData>(&entity, entity.Origin(), objectiveID, true, collectsMark, removal);
    // Looks for an earlier claim on the same entity from the other side that has no partner yet.
    // If there is one, the new claim is hung on it and not filed by itself. Say one objective
    // wants the mark and is claimed first: a second that wants the carrier joins it, and a third
    // that wants the carrier finds it taken and gets a claim of its own.
    for (const auto& other : m_stage.ClaimedObjectives()) {
        const auto marked = std::dynamic_pointer_cast<ClaimMarkedObjectiveData>(other);
        if (marked && AreSameEntity(marked->Entity(), &entity) && marked->CollectMark != collectsMark &&
            !marked->simultaneousClaimAction)
            return marked->SetSimultaniousClaimAction(claim);
    }
    m_stage.AddResolutionAction(claim);
}

// Counts one step per record, however many cells the entity covers. SilentProgress instead sets
// progress to the size of the entity.
void Progress::HandleSpreadEntity(SpreadGridEntityObjective& objective, const GridEntity& entity, bool isAdding) const {
    if (!objective.Entity().MatchesEntity(entity, Model())) return;
    if (isAdding) objective.IncrementProgress();
    else objective.DecrementProgress();
    Claim(&entity, entity.Origin(), objective.ID(), isAdding);
}

// Removals that are shown together with the claimed one shall follow its claim: they are filed again.
void Progress::ProcessRemovedActionsImpactedByClaim(const EntityRemovedData& claimed, const Removals& removals) const {
    // Gathered first and moved afterwards, in the order in which they were found.
    GridResolutionStage::Records<IResolutionActionData> impacted;
    for (const auto& removal : removals) {
        if (!removal->syncWithRemovedEntity || !AreSameEntity(removal->sourceEntity.Entity.get(), claimed.Entity()))
            continue;
        // The record is shared with the stage, so this changes the filed removal as well. From
        // here on it names the claimed entity and its origin as source.
        removal->sourceEntity = {claimed.Entity(), claimed.entity->Origin()};
        impacted.push_back(removal);
    }
    // Taking them out before adding them again keeps each in the stage just once. Without the
    // first call they would be there twice.
    m_stage.RemoveResolutionActions(impacted);
    m_stage.AddResolutionActions(impacted);
}

// Counts the objectives that lead on to the next board.
class SilentProgress {
public:
    // Takes the stage as const: progress is counted here, but nothing can be claimed or filed
    // again.
    SilentProgress(const GridRuleContainer& ruleContainer, const GridResolutionStage& stage)
        : m_ruleContainer(ruleContainer), m_stage(stage) {}

    void operator()(CollectObjective& objective) const {
        for (const auto& record : m_stage.CollectableEntities()) {
            // Asks for a matching entry, so an objective with an empty list counts nothing here,
            // whereas Progress accepts everything in that case.
            if (FindMatchingEntry(objective.Entries(), *record->entity, Model()))
                objective.IncrementProgress(record->spawnCount);
        }
    }
    void operator()(CollectProgressionTokenObjective& objective) const {
        // Shares the counting rules with Progress and ignores entity and cell, which matter for
        // claims alone.
        CountProgressionTokens(objective.Entity(), m_stage, [&](const GridEntity*, GridIndex, bool isAdding) {
            ChangeProgress(objective, isAdding);
        });
    }
    void operator()(RemoveGridEntitiesObjective& objective) const {
        // Looks at removal records alone. Transformations don't count here, and the flags for
        // forbidden collection and for synchronised removal make no difference.
        for (const auto& removal : EachRemovedOnce(m_stage)) {
            if (FindMatchingEntry(objective.Entries(), *removal->entity, Model())) objective.IncrementProgress();
        }
    }
    void operator()(PermanentCollectableObjective& objective) const {
        for (const auto& record : m_stage.SpawnedCollectionEntities()) {
            if (FindMatchingEntry(objective.Entries(), *record->entity, Model()))
                objective.IncrementProgress(record->spawnCount);
        }
    }
    void operator()(SpreadGridEntityObjective& objective) const {
        const auto takeSize = [&](const GridEntity& entity) {
            // Sets progress and doesn't add to it. If an entity that now covers 5 cells appears in
            // two records of the step, progress is 5 after the first and still 5 after the second.
            if (objective.Entity().MatchesEntity(entity, Model()))
                objective.SetProgress(static_cast<std::int32_t>(entity.GridIndices().size()));
        };
        for (const auto& record : m_stage.SpreadEntities()) takeSize(*record->entity);
        // Comes last, so if several entities match, the last matching record here decides the
        // value.
        for (const auto& record : m_stage.UnspreadEntities()) takeSize(*record->entity);
    }
    void operator()(UncoverObjectivesObjective& objective) const {
        for (const auto& removal : EachRemovedOnce(m_stage)) {
            if (removal->forbidCollection || !IsHidden(objective, *removal->entity)) continue;
            if (m_ruleContainer.GridEntityHasRule(*removal->entity, Coverable)) objective.IncrementProgress();
        }
    }

private:
    const GridEntityModel& Model() const { return m_stage.GridEntityModel(); }
    const GridRuleContainer& m_ruleContainer;
    const GridResolutionStage& m_stage;
};

// What the searches for targets have in common.
class TargetSearch {
public:
    // Self may be null. It matters for spread objectives alone, where its place decides which
    // entities qualify.
    TargetSearch(GridRuleContainer& ruleContainer, GridResolutionStage& stage, const GridEntity* self)
        : m_ruleContainer(ruleContainer), m_stage(stage), m_model(stage.GridEntityModel()), m_self(self) {}

    // Hands out the list itself so that the caller can move it away. Whatever needs the results
    // must run before that.
    Targets& Results() { return m_results; }
    // Asks about the cell, not about the entity that was found there. A target that can't be hit
    // itself thus stays valid while something damageable shares its cell.
    bool IsIndexDamagable(GridIndex index) const {
        return GridRuleUtils::GetFirstGridEntityAtIndexWithRule(m_model, m_ruleContainer, index, Damageable) != nullptr;
    }

protected:
    bool HasRule(const GridEntity& entity, GridEntityRuleID rule) const {
        return m_ruleContainer.GridEntityHasRule(entity, rule);
    }
    GridEntityList WithRule(GridEntityRuleID rule) const { return m_ruleContainer.GetEntitiesWithRule(rule, m_model); }
    void Add(const GridEntity* entity) { m_results.emplace_back(entity, entity->Origin()); }
    // An entity of four cells gives four results. Each cell is later checked by itself, so a part
    // that can't be hit drops out without the rest.
    void AddEveryCell(const GridEntity* entity) {
        for (const GridIndex index : entity->GridIndices()) m_results.emplace_back(entity, index);
    }

    // What stands on progression tokens that can't be hit themselves.
    void FindCoversOfToken(SharedText tokenTemplate, bool includeBlockers) {
        // The results name the cover but the cell of the token, so that the hit lands where the
        // token lies. A cover that stretches over two cells of a token is listed once for each.
        for (const GridEntity* token : m_model.GridEntities()) {
            if (token->GridEntityTemplateID() != tokenTemplate) continue;
            for (const GridIndex index : token->GridIndices()) {
                for (const GridEntity* other : m_model.EntitiesAt(index)) {
                    if (other != token && HasRule(*other, Damageable) && (includeBlockers || !HasRule(*other, Blocker)))
                        m_results.emplace_back(other, index);
                }
            }
        }
    }

    void FindSpreadTargets(const SpreadGridEntityObjective& objective, bool respectBlockers) {
        const auto entities = m_model.GridEntities();
        // The first match stands for the whole spread; further entities that match aren't
        // considered. Without a match there are no targets.
        const auto spread = std::find_if(entities.begin(), entities.end(), [&](const GridEntity* entity) {
            return objective.Entity().MatchesEntity(*entity, m_model);
        });
        if (spread == entities.end()) return;
        const bool isOnSpread = m_self && (*spread)->Covers(m_self->Origin());
        for (const GridEntity* entity : entities) {
            // If self is null or its origin lies off the spread, every entity on the board is
            // added, and the later check by cell thins them out. If it stands on the spread, only
            // entities that the spread could reach next are added.
            if (!isOnSpread || IsNextSpreadTarget(**spread, *entity, respectBlockers)) Add(entity);
        }
    }

    GridRuleContainer& m_ruleContainer;
    GridResolutionStage& m_stage;
    GridEntityModel& m_model;
    const GridEntity* m_self;
    Targets m_results;

private:
    bool IsNextSpreadTarget(const GridEntity& spread, const GridEntity& entity, bool respectBlockers) const {
        // What already touches the spread brings no growth, and what can't be damaged offers
        // nothing to hit.
        if (entity.IntersectsOther(spread) || !HasRule(entity, Damageable)) return false;
        if (respectBlockers && m_ruleContainer.GetGridEntityAtIndexWithRule(m_model, entity.Origin(), BlocksSpread))
            return false;
        // Leaves out cells that the spread is already entering in this step, so that a further hit
        // goes to new ground.
        const auto& spreading = m_stage.SpreadEntities();
        return std::none_of(spreading.begin(), spreading.end(),
                            [&](const auto& record) { return entity.Covers(record->destinationIndex); });
    }
};

class PrimaryTargets : public TargetSearch {
public:
    using TargetSearch::TargetSearch;

    void operator()(const CollectObjective& objective) {
        for (const GridEntity* entity : WithRule(CollectableObjective)) {
            if (CountsFor(objective.Entries(), *entity, m_model)) AddEveryCell(entity);
        }
    }
    void operator()(const CollectProgressionTokenObjective& objective) {
        const GridEntityData& token = objective.Entity();
        // Tokens that can be hit are targets themselves, cell by cell. For others the way leads
        // over what covers them; blockers among the covers are left to SecondaryTargets.
        if (!m_ruleContainer.GridTemplateIDHasRuleNonCached(token.TemplateID(), Damageable)) {
            return FindCoversOfToken(token.TemplateID(), false);
        }
        for (const GridEntity* entity : m_model.GridEntities()) {
            if (token.MatchesEntity(*entity, m_model)) AddEveryCell(entity);
        }
    }
    void operator()(const RemoveGridEntitiesObjective& objective) {
        for (const GridEntity* entity : m_model.GridEntities()) {
            if (!FindMatchingEntry(objective.Entries(), *entity, m_model)) continue;
            // A matching entity that can't lose health at present would swallow the hit without
            // getting closer to removal.
            if (GridRuleUtils::CanLoseHealth(m_model, m_ruleContainer.EntityDamageModel(), *entity)) Add(entity);
        }
    }
    void operator()(const PermanentCollectableObjective& objective) {
        // Aims at the spawners, since the things wanted come from them. The entries are therefore
        // compared with the spawner.
        for (const GridEntity* entity : WithRule(PermanentCollectableSpawner)) {
            if (CountsFor(objective.Entries(), *entity, m_model)) Add(entity);
        }
    }
    void operator()(const SpreadGridEntityObjective& objective) { FindSpreadTargets(objective, true); }
    void operator()(const UncoverObjectivesObjective& objective) {
        const GridEntityList covers = WithRule(Covering);
        for (const GridEntity* hidden : WithRule(Coverable)) {
            if (!IsHidden(objective, *hidden)) continue;
            for (const GridEntity* cover : covers) {
                // The origin of the cover decides. A large hidden entity yields each cover whose
                // origin lies on one of its cells.
                if (hidden->Covers(cover->Origin())) Add(cover);
            }
        }
    }

    void IncludeResultsThatMayProgressObjective() {
        // To be called after all objectives were visited, since it compares with their results.
        // Without an entity that may lock progress nothing needs unlocking, and the list stays as
        // it is.
        if (!m_ruleContainer.AnyEntitiesWithRule(MayLockProgressObjective)) return;
        for (const GridEntity* entity : WithRule(MayUnlockObjectiveProgress)) {
            // Compares cells, not entities: where a target already lies on the origin, a second
            // one would add nothing. Entities added by this loop count as well.
            const auto isThere = [&](const GridEntityWithIndex& result) { return result.Index == entity->Origin(); };
            if (std::none_of(m_results.begin(), m_results.end(), isThere)) Add(entity);
        }
    }

    // What keeps those that want to fall out of the board from doing so.
    Targets GetSecondaryObjectiveForDroppable() const {
        // Reads the results before they are filtered or moved away: a droppable that can't be hit
        // itself still needs its way cleared.
        Targets ways;
        const GridEntityList walls = WithRule(BlocksMoveBetweenGridIndices);
        for (const GridEntityWithIndex& target : m_results) {
            if (!HasRule(*target.Entity, Droppable)) continue;
            const GridEntity* cage = m_ruleContainer.GetGridEntityAtIndexWithRule(m_model, target.Index, Cage);
            // A cage that can take damage is the first thing to open, so the fall below it isn't
            // followed. With no cage, or one that can't be hit now, the cells further down are
            // searched.
            if (cage && m_ruleContainer.EntityDamageModel().IsEntityAllowedToReceiveDamage(cage->ID(), target.Index)) {
                ways.emplace_back(cage, target.Index);
            } else {
                FollowFall(target.Index, walls, ways);
            }
        }
        return ways;
    }

private:
    // Down to the first cell that holds nothing to hit and is not being cleared either.
    void FollowFall(GridIndex current, const GridEntityList& walls, Targets& ways) const {
        const GravityModel& gravity = m_ruleContainer.GravityModel();
        // Gravity may lead in a circle. With cells A to B and back to A, the second visit to A
        // ends the walk, which otherwise might never stop.
        std::vector<GridIndex> processed;
        while (std::find(processed.begin(), processed.end(), current) == processed.end()) {
            processed.push_back(current);
            GridIndex next;
            if (!gravity.TryGetGridIndexInDirection(current, gravity.AllGravityData()[current].gravityDirection,
                                                    next) ||
                !GridUtils::IsBoardTile(m_model, m_ruleContainer, next)) {
                return;
            }
            // A wall separates two cells if it covers both. Clearing what lies behind it wouldn't
            // let the droppable through.
            const bool isWalled = std::any_of(walls.begin(), walls.end(), [&](const GridEntity* wall) {
                return wall->Covers(current) && wall->Covers(next);
            });
            if (isWalled) return;
            const GridEntity* obstacle =
                GridRuleUtils::GetFirstGridEntityAtIndexWithRule(m_model, m_ruleContainer, next, Damageable);
            if (!obstacle) return;
            // An obstacle that goes anyway needs no further hit, but the walk continues past it.
            // With obstacles in the next three cells, the middle one being removed, and the fourth
            // free, the first and third are added.
            if (!GridRuleUtils::WillEntityBeRemoved(*obstacle, m_stage)) {
                // Another droppable ends the walk, and so does an obstacle that no hit can wear
                // down: cells beyond it wouldn't help yet.
                if (m_ruleContainer.GetGridEntityAtIndexWithRule(m_model, next, Droppable) ||
                    !GridRuleUtils::CanLoseHealth(m_model, m_ruleContainer.EntityDamageModel(), *obstacle)) {
                    return;
                }
                ways.emplace_back(obstacle, next);
            }
            current = next;
        }
    }
};

class SecondaryTargets : public TargetSearch {
public:
    using TargetSearch::TargetSearch;

    void operator()(const CollectProgressionTokenObjective& objective) {
        const SharedText token = objective.Entity().TemplateID();
        // Blockers are included this time, so whatever PrimaryTargets finds as cover turns up
        // here, too.
        if (!m_ruleContainer.GridTemplateIDHasRuleNonCached(token, Damageable)) FindCoversOfToken(token, true);
    }
    // Those who could create what is wanted.
    void operator()(const RemoveGridEntitiesObjective& objective) {
        const SharedText category = PropertyName(GridEntityPropertyType::MatchCategory);
        for (const GridEntity* creator : WithRule(IsCreator)) {
            // A creator that can't be charged now wouldn't create anything when hit.
            if (!m_ruleContainer.EntityChargeModel().CanCharge(m_model, creator->ID())) continue;
            const auto isWanted = [&](const auto& entry) {
                // Only the match category is compared: the creator itself need not be what the
                // objective wants.
                return entry.CheckForMatchingProperty(*creator, m_model, category);
            };
            if (std::any_of(objective.Entries().begin(), objective.Entries().end(), isWanted)) Add(creator);
        }
    }
    void operator()(const SpreadGridEntityObjective& objective) { FindSpreadTargets(objective, false); }
    // Takes the kinds without a secondary way. The overloads above fit their own types better and
    // are preferred; without this one, Visit wouldn't compile for the rest.
    void operator()(const IGameObjective&) {}
};

}  // namespace

void EvaluateObjectives(GridRuleContainer& ruleContainer, GameObjectiveModel& objectiveModel, GridResolver&,
                        GridResolutionStage& stage) {
    for (const auto& objective : objectiveModel.Objectives()) {
        // Asked once before the step is counted, not between its records. An objective that is met
        // is left alone, so tokens that spread later can't undo it. The order of the objectives
        // decides which claim on a marked entity comes first.
        if (!objective->IsMet()) Visit(*objective, Progress(ruleContainer, stage));
    }
}

void EvaluateObjectivesModel(GridRuleContainer& ruleContainer, GameObjectiveModel& objectiveModel,
                             const GridResolutionStage& stage) {
    for (const auto& objective : objectiveModel.Objectives()) {
        if (!objective->IsMet()) Visit(*objective, SilentProgress(ruleContainer, stage));
    }
}

Targets FindEntitiesToDamageForObjectives(GridRuleContainer& ruleContainer, const GameObjectiveModel& objectiveModel,
                                          GridResolutionStage& stage, const IGridLayout&, const GridEntity* self) {
    PrimaryTargets search(ruleContainer, stage, self);
    for (const auto& objective : objectiveModel.Objectives()) {
        // Visit takes its visitor by value. Without std::ref each objective would fill a copy, and
        // the results would be lost.
        if (!objective->IsMet()) Visit(std::as_const(*objective), std::ref(search));
    }
    search.IncludeResultsThatMayProgressObjective();

    // Has to come before the next line, which empties the results of the search.
    Targets ways = search.GetSecondaryObjectiveForDroppable();
    Targets targets = std::move(search.Results());
    // Runs before the ways are added, as those were chosen by checks of their own. Direct targets
    // stay in front, the ways follow.
    std::erase_if(targets, [&](const GridEntityWithIndex& target) { return !search.IsIndexDamagable(target.Index); });
    targets.insert(targets.end(), ways.begin(), ways.end());
    return targets;
}

Targets FindSecondaryEntitiesToDamageForObjectives(GridRuleContainer& ruleContainer,
                                                   const GameObjectiveModel& objectiveModel, GridResolutionStage& stage,
                                                   const IGridLayout&, const GridEntity* self) {
    SecondaryTargets search(ruleContainer, stage, self);
    for (const auto& objective : objectiveModel.Objectives()) {
        if (!objective->IsMet()) Visit(std::as_const(*objective), std::ref(search));
    }
    Targets targets = std::move(search.Results());
    // Filtered by cell as above, but the path of droppables isn't followed here.
    std::erase_if(targets, [&](const GridEntityWithIndex& target) { return !search.IsIndexDamagable(target.Index); });
    return targets;
}

}  // namespace Velmora::Grid::ObjectiveResolver
