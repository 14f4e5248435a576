/*
 * Files records that ask the view for animations, effects, sound and the hiding or showing of
 * contained entities. Actions with targets resolve their selector against self first and file
 * nothing when it finds nobody; the container actions look up what self holds instead. The records
 * go into the resolver's current stage. Hiding and showing also write to the current model, so
 * whoever reads it later in the same step sees the new state.
 */
#include "board/rules/actions/presentation_actions.h"

#include <algorithm>

#include "board/rules/grid_utils.h"

namespace Velmora::MatchThree {

using namespace Grid;
using enum GridEntityPropertyType;

namespace {

// Keeps the selector's order and drops the cells. Duplicates stay, so an entity listed for two
// cells appears twice.
std::vector<GridEntityPtr> OnlyEntities(const EntitiesWithIndices& targets) {
    std::vector<GridEntityPtr> entities;
    for (const GridEntityWithIndex& target : targets) entities.push_back(target.Entity);
    return entities;
}

// Hidden views and their containers remember it in the board itself, at once.
void SetContainedEntitiesVisible(const GridEntity& container, GridResolver& resolver, bool isVisible, bool copyTime) {
    GridEntityModel& model = resolver.CurrentModel();
    for (const GridEntity* entity : GridUtils::TryGetContainedEntities(resolver, model, container)) {
        // Skips an entity whose flag already has the wanted value. After a hide the flag is true,
        // so a second hide files no second record.
        if (model.TryGetProperty<bool>(HideEntityView, entity->ID()) == !isVisible) continue;
        resolver.CurrentResolutionStage().File<ChangeEntityVisibilityData>(entity, isVisible, copyTime);
        // The two flags run opposite ways: hiding writes false on the container and true on the
        // entity, showing the reverse.
        model.SetProperty(EntityContainer, container.ID(), isVisible);
        model.SetProperty(HideEntityView, entity->ID(), !isVisible);
    }
}

}  // namespace

void AnimationSettings::ApplyTo(AnimationTiming& timing, const GridEntity& self) const {
    timing.AllowAnimationInteruption = allowAnimationInteruption;
    // Without the setting the sync fields stay untouched, so a cell that the caller chose before
    // survives.
    if (!syncAllAnimationsToThis) return;
    timing.SyncWithOtherIndex = true;
    timing.timingSyncIndex = self.Origin();
}

void GridActionPlayAnimation::Invoke(const GridEntity& self, GridResolver& resolver) const {
    EntitiesWithIndices targets;
    GridRuleUtils::TryGetGridEntityListFromSelector(resolver, Targets(), self, targets);
    if (targets.empty()) return;
    const auto record =
        std::make_shared<PlayAnimationData>(OnlyEntities(targets), animationName, triggerName, resetTriggersFirst);
    ApplyTo(*record, self);
    resolver.CurrentResolutionStage().AddResolutionAction(record);
}

void GridActionPlayDirectionalReactionAnimation::Invoke(const GridEntity& self, GridResolver& resolver) const {
    EntitiesWithIndices targets;
    GridRuleUtils::TryGetGridEntityListFromSelector(resolver, Targets(), self, targets);
    if (targets.empty()) return;
    // Down is the fallback. It stays when the selector is another text or when no match lies next
    // to a target.
    const auto record = std::make_shared<PlayDirectionalAnimationReactionData>(
        OnlyEntities(targets), animationTypeName, Grid::Direction::Down, resetTriggersFirst);
    if (directionSelector == "AdjacentMatch") {
        const auto& matches = resolver.CurrentResolutionStage().MatchedEntities();
        for (const GridEntityWithIndex& target : targets) {
            // The first match whose origin is adjacent to the target's cell is taken; later ones
            // are not looked at.
            const auto match = std::find_if(matches.begin(), matches.end(), [&](const auto& candidate) {
                return resolver.Layout().IsAdjacentGridIndex(candidate->entity->Origin(), target.Index);
            });
            if (match == matches.end()) continue;
            // The reaction is timed by the match's cell and points from there to the target, so a
            // match on the left pushes to the right. The record holds one direction for all its
            // targets, and the last target with a match beside it sets it.
            record->timingSyncIndex = (*match)->entity->Origin();
            record->SyncWithOtherIndex = true;
            record->direction = resolver.Layout().GetDirectionOfGridIndex(record->timingSyncIndex, target.Index);
        }
    }
    // Comes after the loop on purpose: with syncAllAnimationsToThis, self's cell replaces the
    // match's cell as the timing source, while the direction found above stays.
    ApplyTo(*record, self);
    resolver.CurrentResolutionStage().AddResolutionAction(record);
}

void GridActionPlayFX::Invoke(const GridEntity& self, GridResolver& resolver) const {
    EntitiesWithIndices targets;
    GridRuleUtils::TryGetGridEntityListFromSelector(resolver, Targets(), self, targets);
    if (!targets.empty()) resolver.CurrentResolutionStage().File<PlayFXData>(OnlyEntities(targets), key);
}

void GridActionPlayCascadeAudio::Invoke(const GridEntity& self, GridResolver& resolver) const {
    resolver.CurrentResolutionStage().File<PlayCascadeAudioData>(&self, cascadeAudioKey);
}

void GridActionCopyEntityViewToContainer::Invoke(const GridEntity& self, GridResolver& resolver) const {
    // A container that holds nothing files no record.
    const GridEntity* contained = GridUtils::TryGetContainedEntity(resolver, resolver.CurrentModel(), self);
    if (contained) resolver.CurrentResolutionStage().File<CopyEntityViewToContainerData>(&self, contained, copyTime);
}

void GridActionHideContainedEntity::Invoke(const GridEntity& self, GridResolver& resolver) const {
    SetContainedEntitiesVisible(self, resolver, false, copyTime);
}

void GridActionShowContainedEntity::Invoke(const GridEntity& self, GridResolver& resolver) const {
    SetContainedEntitiesVisible(self, resolver, true, copyTime);
}

}  // namespace Velmora::MatchThree
