#pragma once

#include <memory>
#include <string>
#include <vector>

#include "board/model/direction.h"
#include "engine/animation/clip.h"
#include "engine/animation/curve.h"
#include "engine/base/ordered_map.h"
#include "engine/base/resources.h"
#include "engine/scene/template.h"

namespace Velmora::Grid {

using ClipRef = std::shared_ptr<const engine::Clip>;
using DirectionalClips = engine::OrderedMap<Direction, ClipRef>;

inline float LengthOf(const ClipRef& clip) { return clip ? clip->Length() : 0; }
inline ClipRef ClipFor(const DirectionalClips& clips, Direction direction) {
    const ClipRef* clip = clips.Find(direction);
    return clip ? *clip : nullptr;
}

// How an explosion pushes the pieces around it.
struct AreaEffectModel {
    float duration = 0.4f;
    float maxDisplacement = 0.2f;  // in cells
    float maxAreaOfEffect = 4;     // how far it reaches
    float maxRotation = 0;
    engine::Curve amplitude;            // from the beginning to the end
    engine::Curve amplitudeVsDistance;  // from the middle to the edge
    DESCRIBE(AreaEffectModel, (), duration, maxDisplacement, maxAreaOfEffect, maxRotation, amplitude,
             amplitudeVsDistance)
};

enum class StaggerType {
    CartesianDistance,
    HalfRadial,
    Instant,
    Logarithmic,
    LogarithmicFirstThenManhattan,
    Manhattan,
    Queue,
    Radial,
    XHorizontalThenStaggeredVertical,
    XVerticalThenStaggeredHorizontal,
    StaggeredFromBoardTopLeft,
    ReverseQueue,
    MaxTimeByQuantity,
};
DESCRIBE_ENUM(StaggerType, CartesianDistance, HalfRadial, Instant, Logarithmic, LogarithmicFirstThenManhattan,
              Manhattan, Queue, Radial, XHorizontalThenStaggeredVertical, XVerticalThenStaggeredHorizontal,
              StaggeredFromBoardTopLeft, ReverseQueue, MaxTimeByQuantity)

// In which order the cells that an explosion hits react, in seconds after it went off.
struct StaggerInformation {
    StaggerType staggerType = StaggerType::Instant;
    float stepTime = 0;
    float delay = 0;
    float maxTime = 0;
    float startDelay = 0;
    float logMagnitude = 0;
    float logOffset = 0;
    float verticalManhattanDelay = 0;
    float horizontalManhattanDelay = 0;
    float staggerAwayFromOrigin = 0;
    DESCRIBE(StaggerInformation, (), staggerType, stepTime, delay, maxTime, startDelay, logMagnitude, logOffset,
             verticalManhattanDelay, horizontalManhattanDelay, staggerAwayFromOrigin)
};

// How a shape over many cells goes. All over seconds; the first one says how long it takes.
struct RemoveLinkedViewAnimationInformation {
    engine::Curve alphaCurve;
    engine::Curve scalingCurve = engine::Curve({{0, 1}});
    engine::Curve positionCurve;  // upwards, in cells
    DESCRIBE(RemoveLinkedViewAnimationInformation, (), alphaCurve, scalingCurve, positionCurve)
};

// How a piece shows which way it would fall.
struct GravityIdleAnimationInformation {
    engine::Curve OffsetCurve;      // along that way, in cells
    float RotationOffsetRatio = 0;  // how far it tilts meanwhile, in degrees for a cell
    float Duration() const { return OffsetCurve.Duration(); }
    DESCRIBE(GravityIdleAnimationInformation, (), OffsetCurve, RotationOffsetRatio)
};

// How a piece points out that it could be moved.
struct IdleHintAnimationInformation {
    engine::Curve OffsetCurve;  // along the way that it would go, in cells
    engine::Curve ScaleCurve;
    std::string AudioEventName;
    std::vector<float> AudioEventTriggerTimes;
    float Duration() const { return std::max(OffsetCurve.Duration(), ScaleCurve.Duration()); }
    DESCRIBE(IdleHintAnimationInformation, (), OffsetCurve, ScaleCurve, AudioEventName, AudioEventTriggerTimes)
};

// The clips of a piece that moves by the player's hand, by direction: for the one that was taken, and for the one that
// makes room.
struct SwapAnimationInformation {
    DirectionalClips active;
    DirectionalClips passive;
    DESCRIBE(SwapAnimationInformation, (), active, passive)
};

// How a tunnel or a conveyor treats the pieces that it carries.
struct TransportInformation {
    ClipRef rideAnimation;   // to the next cell
    ClipRef enterAnimation;  // as they vanish at one end, and come out at the other
    ClipRef exitAnimation;
    engine::TemplateLink enterEffect;
    engine::TemplateLink exitEffect;
    DESCRIBE(TransportInformation, (), rideAnimation, enterAnimation, exitAnimation, enterEffect, exitEffect)
};

// How a shape over many cells takes a cell, or loses one.
struct SpreadInformation {
    engine::TemplateLink animation;  // over the cell; drawn for a way to the right
    float duration = 0;              // of that
    float commitTime = 0;            // when the shape itself changes
    std::string audioEvent;
    DESCRIBE(SpreadInformation, (), animation, duration, commitTime, audioEvent)
};

// When pieces larger than a cell change, by the time at which each of their cells is free.
enum class MultiCellAnimationSynchronisationTiming { Default, Earliest, Latest, Average };
DESCRIBE_ENUM(MultiCellAnimationSynchronisationTiming, Default, Earliest, Latest, Average)

// How the pieces of one kind move, come and go. Files in Board/Playback; many views share one.
struct TokenPlaybackInformation {
    static constexpr float NoOverrideDefaultValue = -1;

    ClipRef spawnAnimation;
    ClipRef removeAnimation;
    RemoveLinkedViewAnimationInformation removeLinkedView;
    SpreadInformation spread;
    SpreadInformation unspread;
    TransportInformation transport;
    ClipRef claimObjectiveAnimation;  // on the way to a counter, as long as that takes
    ClipRef changeAnimation;          // when it loses a layer, or fills up
    ClipRef transformOutAnimation;    // before it becomes something else
    ClipRef cloningInAnimation;       // out of another piece, which goes meanwhile
    ClipRef cloningOutAnimation;
    ClipRef creatorInAnimation;  // by the light of a creator
    ClipRef shuffleInAnimation;
    ClipRef shuffleOutAnimation;
    DirectionalClips moveLandingAnimations;
    DirectionalClips adjacentMatchImmuneAnimations;
    DirectionalClips failedMoveAnimations;
    SwapAnimationInformation swap;
    // What rules ask for by name.
    engine::OrderedMap<std::string, ClipRef> animationMapping;
    engine::OrderedMap<std::string, engine::TemplateLink> effectMapping;
    IdleHintAnimationInformation idleHint;
    // How long a special token swells before it goes off, and how long when another one has set it off.
    float windUp = 0;
    float shortWindUp = 0;
    std::vector<AreaEffectModel> areaEffects;       // for the first explosion, the second...
    std::vector<StaggerInformation> damageStagger;  // in the same way; whatever flies to a cell keeps its time
    // How pieces leave for their counters. "Manhattan": those of this kind that go along with another one, by their
    // distance from it. "StaggeredFromBoardTopLeft": all that this one has set off.
    StaggerInformation collectionStagger;

    std::string spawnAudioEvent;
    std::string removalAudioEvent;
    std::string changeAudioEvent;
    std::string collectionAudioEvent;  // as it is collected, leaves the board, and arrives
    std::string startFlyAudioEvent;
    std::string endFlyAudioEvent;
    engine::TemplateLink removeEffect;
    engine::TemplateLink changeEffect;

    MultiCellAnimationSynchronisationTiming changeTiming = MultiCellAnimationSynchronisationTiming::Default;
    float boardLockTimeOnChange = 0;            // for which its cells are kept when it only takes a new state
    bool passiveRemoveAnimationTiming = false;  // nobody waits for its removal
    bool syncRemoveWithLastWindow = false;      // its removal begins with what is going on there, and not behind it
    float boardLockTimeOverrideOnRemove = NoOverrideDefaultValue;
    float removeAnimationLengthOverride = NoOverrideDefaultValue;
    float popOffTimeOverride = NoOverrideDefaultValue;  // before it flies to a counter
    bool collectMultiIndexAsIndividualEntities = false;  // a cell with a mark doesn't wait for the others

    // How long the removal lasts, and how long it keeps the cells of the piece.
    float RemoveAnimationPlaybackTime() const {
        return removeAnimationLengthOverride >= 0 ? removeAnimationLengthOverride : LengthOf(removeAnimation);
    }
    float BoardLockTimeOverrideOnRemove() const {
        return boardLockTimeOverrideOnRemove >= 0 ? boardLockTimeOverrideOnRemove : LengthOf(removeAnimation);
    }
    // The explosions behind the last entry are like that one.
    const StaggerInformation& DamageStagger(std::size_t explosion) const {
        return damageStagger[std::min(explosion, damageStagger.size() - 1)];
    }
    float RemoveActionDuration() const {
        return std::max(RemoveAnimationPlaybackTime(), BoardLockTimeOverrideOnRemove());
    }

    DESCRIBE(TokenPlaybackInformation, (), spawnAnimation, removeAnimation, changeAnimation, transformOutAnimation,
             cloningInAnimation, cloningOutAnimation, creatorInAnimation, shuffleInAnimation, shuffleOutAnimation,
             moveLandingAnimations, adjacentMatchImmuneAnimations, failedMoveAnimations, swap, animationMapping,
             effectMapping, idleHint, windUp, shortWindUp, areaEffects, damageStagger, collectionStagger,
             spawnAudioEvent, removalAudioEvent, changeAudioEvent, collectionAudioEvent, removeEffect, changeEffect,
             passiveRemoveAnimationTiming, syncRemoveWithLastWindow, boardLockTimeOverrideOnRemove,
             removeAnimationLengthOverride, removeLinkedView, spread, unspread, transport, changeTiming,
             boardLockTimeOnChange, claimObjectiveAnimation, startFlyAudioEvent, endFlyAudioEvent, popOffTimeOverride,
             collectMultiIndexAsIndividualEntities)
};

}  // namespace Velmora::Grid

// A component's field names the shared file.
template <>
struct engine::JsonConverter<std::shared_ptr<const Velmora::Grid::TokenPlaybackInformation>> {
    using Information = Velmora::Grid::TokenPlaybackInformation;
    static void Read(std::shared_ptr<const Information>& value, const JsonValue& json, JsonReader& reader) {
        if (json.is_string()) value = Resources::Record<Information>(json.get_ref<const std::string&>());
        else reader.Expected("the path of a playback file", json);
    }
    static void Write(const std::shared_ptr<const Information>&, JsonValue& json, JsonWriter&) { json = nullptr; }
};
