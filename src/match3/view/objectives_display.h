#pragma once

#include <string>

#include "board/objectives/game_objectives.h"
#include "engine/base/ordered_map.h"
#include "engine/graphics/picture_library.h"
#include "engine/scene/template.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

namespace Velmora {

// The pictures of what levels can ask for, by template and colour: "TokenRed", "Crate".
struct ObjectiveViewSettings {
    engine::OrderedMap<std::string, engine::SpriteRef> objectiveViews;
    DESCRIBE(ObjectiveViewSettings, (), objectiveViews)
};

// One goal: what it is about, and how many are still to go. The number jumps with each piece that arrives, and gives
// way to a tick at the end.
class ObjectiveView : public engine::Component {
public:
    void Initialise(const engine::SpriteRef& icon, int amount);
    int Amount() const { return m_amount; }
    void SetObjectiveCounter(int amount);

private:
    void Refresh();

    engine::Ref<engine::Image> m_icon;
    engine::Ref<engine::Label> m_counter;
    engine::Ref<engine::Object> m_tick;
    int m_amount = 0;
    DESCRIBE(ObjectiveView, (engine::Component), m_icon, m_counter, m_tick)
};

// All goals of the level that are not met yet, below this object.
class ObjectivesDisplay : public engine::Component {
public:
    void SetUpObjectives(const GameObjectiveModel& objectives);
    // None for a goal that is not shown.
    ObjectiveView* Find(NumericID objectiveID) const;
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
