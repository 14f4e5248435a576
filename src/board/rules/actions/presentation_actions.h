#pragma once

#include <string>

#include "board/rules/actions/action_targets.h"
#include "board/rules/actions/grid_action.h"

// Ask the board view to show something; nothing on the board changes.
namespace Velmora::MatchThree {

// How the animations of a rule are timed.
struct AnimationSettings : FilteredTargets {
    bool allowAnimationInteruption = false;
    bool syncAllAnimationsToThis = false;  // by self's cell
    bool resetTriggersFirst = false;

    void ApplyTo(Grid::AnimationTiming& timing, const Grid::GridEntity& self) const;

    DESCRIBE(AnimationSettings, (FilteredTargets), allowAnimationInteruption, syncAllAnimationsToThis,
             resetTriggersFirst)
};

class GridActionPlayAnimation final : public Grid::IGridAction, public AnimationSettings {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    std::string animationName;
    std::string triggerName;

    DESCRIBE(GridActionPlayAnimation, (AnimationSettings), animationName, triggerName)
};

// The selected entities shrink back from something: from the match next to them ("AdjacentMatch"), or downwards.
class GridActionPlayDirectionalReactionAnimation final : public Grid::IGridAction, public AnimationSettings {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    std::string animationTypeName;
    std::string directionSelector;

    DESCRIBE(GridActionPlayDirectionalReactionAnimation, (AnimationSettings), animationTypeName, directionSelector)
};

class GridActionPlayFX final : public Grid::IGridAction, public FilteredTargets {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    std::string key;

    DESCRIBE(GridActionPlayFX, (FilteredTargets), key)
};

// Rules can't name this one; code that files rules of its own may.
class GridActionPlayCascadeAudio final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    std::string cascadeAudioKey;

    DESCRIBE(GridActionPlayCascadeAudio, (), cascadeAudioKey)
};

// Containers show what they hold by a copy of its view, or hide and show the view itself.
class GridActionCopyEntityViewToContainer final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    bool copyTime = false;

    DESCRIBE(GridActionCopyEntityViewToContainer, (), copyTime)
};

class GridActionHideContainedEntity final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    bool copyTime = false;

    DESCRIBE(GridActionHideContainedEntity, (), copyTime)
};

class GridActionShowContainedEntity final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    bool copyTime = false;

    DESCRIBE(GridActionShowContainedEntity, (), copyTime)
};

}  // namespace Velmora::MatchThree
