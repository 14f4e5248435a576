#pragma once

#include <string>

#include "progression/prerequisite_advice.h"
#include "world/choices/world_builder_choice_prerequisite_provider.h"
#include "world/model/world_choices.h"

namespace Velmora {

// Whether a choice shows what it costs: nothing, its own price, or another one.
enum class CostVisuals { None, Normal, Overridden };

// A choice as the strip over the world shows it.
struct ChoiceSetUIData {
    ChoiceSetChoice Choice;
    std::string CollectionID;  // empty for choices of no collection
    WorldBuilderChoiceVisibility Visibility = WorldBuilderChoiceVisibility::VisibleUnlocked;
    PrerequisiteAdviceList UnlockAdvice;
    Velmora::CostVisuals CostVisuals = Velmora::CostVisuals::Normal;
};

}  // namespace Velmora
