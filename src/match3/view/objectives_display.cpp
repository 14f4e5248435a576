/*
 * Turns the level's objectives into icons with counters and keeps these up to date.
 * SetUpObjectives reduces each objective to a Goal, finds its picture in the settings record and
 * creates a view, filed under the objective's ID. Later changes come by that ID and go through
 * SetObjectiveCounter, which stores the amount at once and leaves the visible number to an
 * animation callback.
 */
#include "match3/view/objectives_display.h"

#include <algorithm>

#include "core/finder/object_identifier.h"
#include "core/utils/log_utils.h"
#include "engine/animation/animator.h"
#include "engine/base/resources.h"
#include "ui/text/localisation_utils.h"

namespace Velmora {

REGISTER_COMPONENT(ObjectiveView);
REGISTER_COMPONENT(ObjectivesDisplay);

namespace {

using namespace GameObjectiveDefs;

// Only a view into the objective's own data, so it must not outlive the objective it was read
// from.
struct Goal {
    std::span<const Grid::GridEntityData> things;  // what it is about
    int remaining = 0;
};

template <class Objective>
bool ReadEntries(const IGameObjective& objective, Goal& goal) {
    const auto* found = dynamic_cast<const Objective*>(&objective);
    if (!found) return false;
    goal.remaining = found->Quota() - found->Progress();
    goal.things = found->Entries();
    return true;
}
template <class Objective>
bool ReadEntity(const IGameObjective& objective, Goal& goal) {
    const auto* found = dynamic_cast<const Objective*>(&objective);
    if (!found) return false;
    goal.remaining = found->Quota() - found->Progress();
    // A span of one over the objective's entity, so that single things and lists are handled alike
    // from here on.
    goal.things = {&found->Entity(), 1};
    return true;
}

Goal ReadGoal(const IGameObjective& objective) {
    Goal goal;
    // The chain stops at the first class that fits. An objective of none of these classes leaves
    // things empty, and SetUpObjectives then gives it no view.
    ReadEntries<RemoveGridEntitiesObjective>(objective, goal) || ReadEntries<CollectableObjective>(objective, goal) ||
        ReadEntries<PermanentCollectableObjective>(objective, goal) ||
        ReadEntity<CollectProgressionTokenObjective>(objective, goal) ||
        ReadEntity<SpreadGridEntityObjective>(objective, goal) ||
        ReadEntity<UncoverObjectivesObjective>(objective, goal);
    return goal;
}

engine::SpriteRef FindIcon(const Goal& goal) {
    const auto settings = engine::Resources::Record<ObjectiveViewSettings>(ObjectiveViewSettings::k_path);
    if (const engine::SpriteRef* icon = settings->PictureOf(goal.things)) return *icon;
    // front() needs at least one thing; SetUpObjectives has skipped goals without any before it
    // asks for an icon.
    LogUtils::ErrorLog(fmt::format("Settings/ObjectiveViews: there is no picture for {}",
                                   ObjectiveViewSettings::NameOf(goal.things.front())));
    return engine::PictureLibrary::Placeholder();
}

}  // namespace

const engine::SpriteRef* ObjectiveViewSettings::PictureOf(std::span<const Grid::GridEntityData> things) const {
    if (things.empty()) return nullptr;
    std::vector<std::string> names;
    std::ranges::transform(things, std::back_inserter(names), NameOf);
    // Sorting makes the key independent of the order in the level: Parcel and Crate also look for
    // "Crate+Parcel". Only the names are sorted, so the fallback below still takes the first thing
    // as the level lists it, here "Parcel".
    std::ranges::sort(names);
    const engine::SpriteRef* own = objectiveViews.Find(fmt::format("{}", fmt::join(names, "+")));
    return own ? own : objectiveViews.Find(NameOf(things.front()));
}

std::string ObjectiveViewSettings::NameOf(const Grid::GridEntityData& entity) {
    const std::string name = entity.TemplateID();
    // A mark wins over template and colour: whatever carries the value 2 is named "Mark2".
    if (const auto* mark = entity.FindProperty("Marked")) return "Mark" + mark->Value().ToString();
    const auto* colour = entity.FindProperty("MatchCategory");
    return colour ? name + colour->Value().ToString() : name;
}

void ObjectiveView::Initialise(const engine::SpriteRef& icon, int amount) {
    if (m_icon) m_icon->SetSprite(icon);
    if (m_glow) m_glow->SetSprite(icon);
    m_amount = amount;
    // The first number is written directly, without a jump. The subscription below writes it again
    // in the new format when the language changes, and OnDestroyed has to end it because it points
    // to this view.
    SetObjectiveText();
    LocalisationUtils::SubscribeLocaleChangedEvent(this, &ObjectiveView::SetObjectiveText);
}

void ObjectiveView::OnDestroyed() { LocalisationUtils::UnSubscribeLocaleChangedEvent(this); }

void ObjectiveView::SetObjectiveCounter(int amount) {
    // The new amount is stored even while an animation still runs; setting the same amount again
    // starts none.
    if (std::exchange(m_amount, amount) != amount) RefreshObjectiveCounter();
}

void ObjectiveView::SetObjectiveText() {
    // More may be collected than was asked for.
    if (m_counter) m_counter->SetText(LocalisationUtils::GetLocalisedDouble(std::max(m_amount, 0)));
}

void ObjectiveView::SetShown(bool isShown) {
    if (m_icon) m_icon->GetObject().SetActive(isShown);
    if (m_counter) m_counter->GetObject().SetActive(isShown);
}

void ObjectiveView::Arrive() {
    SetShown(true);
    TriggerAnimation("Punch");
}

void ObjectiveView::RefreshObjectiveCounter() {
    const engine::Animator* animator = GetAnimator();
    // Whatever arrives shortly after another piece finds its number shown.
    if (animator && animator->IsInState("ClaimObjective")) ExecuteAnimationCallback("Punch");
    // The callback reads m_amount when it runs, not when it was made. If 5 falls to 4 and then to
    // 3 during the jump, the early call above already writes 3. Below 1 the number is not written
    // any more, as "Complete" plays instead.
    TriggerAnimation("Punch", [this] {
        if (m_amount < 1) TriggerAnimation("Complete");
        else SetObjectiveText();
    });
}

void ObjectivesDisplay::ClearObjectives() {
    for (const auto& [id, view] : m_objectiveViews) {
        if (view) view->GetObject().Destroy();
    }
    m_objectiveViews.clear();
}

void ObjectivesDisplay::SetUpObjectives(const GameObjectiveModel& objectives) {
    // Makes a repeated call replace the old views instead of adding to them.
    ClearObjectives();
    for (const auto& objective : objectives.Objectives()) {
        const Goal goal = ReadGoal(*objective);
        if (objective->IsMet() || goal.things.empty()) continue;
        auto* view = m_objectiveView.Instantiate(&GetObject()).Get<ObjectiveView>();
        if (!view) continue;
        view->Initialise(FindIcon(goal), goal.remaining);
        // Stored before the key is made, so numbering starts at 1 and counts shown goals only: if
        // the first of three is met already, the other two become Objective1 and Objective2.
        m_objectiveViews[objective->ID()] = view;
        // Lessons point at single goals.
        if (auto* identifier = view->Get<ObjectIdentifier>())
            identifier->ChangeKey(fmt::format("Objective{}", m_objectiveViews.size()));
    }
}

bool ObjectivesDisplay::AreNearlyMet(const GameObjectiveModel& objectives) {
    constexpr int k_nearly = 80;
    // Either test is enough: a goal at 50 percent passes if a single thing is left. Without any
    // objectives the answer is true.
    return std::ranges::all_of(objectives.Objectives(), [](const auto& objective) {
        return objective->PercentageComplete() >= k_nearly || ReadGoal(*objective).remaining <= 1;
    });
}

void ObjectivesDisplay::SetObjectiveProgress(NumericID objectiveID, int remaining) {
    if (ObjectiveView* view = Find(objectiveID)) view->SetObjectiveCounter(remaining);
}

// Null also when the view was filed but its object is gone, so callers check one result for both
// cases.
ObjectiveView* ObjectivesDisplay::Find(NumericID objectiveID) const {
    const auto* view = m_objectiveViews.Find(objectiveID);
    return view ? view->Get() : nullptr;
}

void ObjectivesDisplay::Change(NumericID objectiveID, int difference) {
    // Counts from the stored amount, not from the number on screen, so quick claims add up. The
    // amount may fall below 0, and a later unclaim then starts from there.
    if (ObjectiveView* view = Find(objectiveID)) view->SetObjectiveCounter(view->Amount() + difference);
}

}  // namespace Velmora
