#pragma once

#include <span>
#include <string>

#include "board/objectives/game_objectives.h"
#include "core/animation/animated_game_component.h"
#include "engine/base/ordered_map.h"
#include "engine/graphics/picture_library.h"
#include "engine/scene/template.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

namespace Velmora {

// The pictures of what levels can ask for, by template and colour: "TokenRed", "Crate". A goal that counts several
// things may have one of its own, named after all of them in the order of the alphabet: "Crate+Parcel".
struct ObjectiveViewSettings {
    static constexpr const char* k_path = "Settings/ObjectiveViews";

    engine::OrderedMap<std::string, engine::SpriteRef> objectiveViews;
    // Their own, or else that of the first; none when it has none either.
    const engine::SpriteRef* PictureOf(std::span<const Grid::GridEntityData> things) const;
    static std::string NameOf(const Grid::GridEntityData& entity);
    DESCRIBE(ObjectiveViewSettings, (), objectiveViews)
};

// One goal: what it is about, and how many are still to go. It jumps with each piece that arrives, the number changes
// at the height of the jump, and a tick takes its place at the end. It lights up meanwhile.
class ObjectiveView : public AnimatedGameComponent {
public:
    void Initialise(const engine::SpriteRef& icon, int amount);
    // How many are still to go; the number that is seen may lag behind.
    int Amount() const { return m_amount; }
    void SetObjectiveCounter(int amount);
    const engine::Image& Icon() const { return *m_icon; }
    // Nothing is seen of it until it arrives.
    void Await() { SetShown(false); }
    void Arrive();

protected:
    void OnDestroyed() override;

private:
    void SetObjectiveText();
    void RefreshObjectiveCounter();
    void SetShown(bool isShown);

    engine::Ref<engine::Image> m_icon;
    engine::Ref<engine::Image> m_glow;  // the same picture over it
    engine::Ref<engine::Label> m_counter;
    int m_amount = 0;
    DESCRIBE(ObjectiveView, (AnimatedGameComponent), m_icon, m_glow, m_counter)
};

// All goals of the level that are not met yet, below this object.
class ObjectivesDisplay : public engine::Component {
public:
    void SetUpObjectives(const GameObjectiveModel& objectives);
    // Whether each goal lacks one thing, or a fifth at most.
    static bool AreNearlyMet(const GameObjectiveModel& objectives);
    void ClearObjectives();
    const engine::OrderedMap<NumericID, engine::Ref<ObjectiveView>>& Views() const { return m_objectiveViews; }
    // None for a goal that is not shown.
    ObjectiveView* Find(NumericID objectiveID) const;
    void SetObjectiveProgress(NumericID objectiveID, int remaining);
    // One less, or one more, to go.
    void ClaimObjective(NumericID objectiveID) { Change(objectiveID, -1); }
    void UnclaimObjective(NumericID objectiveID) { Change(objectiveID, 1); }

private:
    void Change(NumericID objectiveID, int difference);

    engine::TemplateLink m_objectiveView;
    engine::OrderedMap<NumericID, engine::Ref<ObjectiveView>> m_objectiveViews;
    DESCRIBE(ObjectivesDisplay, (engine::Component), m_objectiveView)
};

}  // namespace Velmora
