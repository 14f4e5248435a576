#pragma once

#include <vector>

#include "engine/animation/clip.h"
#include "engine/animation/curve.h"
#include "engine/animation/easing.h"
#include "engine/scene/template.h"

namespace Velmora::Grid {

// The way of a collected piece to its objective: it pops off the board, and then flies in a curve.
struct ClaimFlightSettings {
    float duration = 0.5f;
    float staggerTime = 0.06f;         // between two arrivals at one counter
    float cellOccupationTime = 0.12f;  // how long the piece keeps its cell
    float popOffDuration = 0.15f;
    engine::Curve popOffScale;
    engine::Vec2 popOffOffset;           // in world units
    engine::Vec2 firstPull, secondPull;  // what bends the curve, from its start
    float randomRange = 0;               // how much the pulls differ from piece to piece, as a part of them
    engine::Curve flyingScale;           // from the size after popping off, at 0, to the final one, at 1
    float finalScale = 0.6f;
    engine::Ease easeMethod = engine::Ease::EaseInOutSine;
    // For each piece of a special token that leaves together with others: closer behind each other, and further apart.
    float specialStaggerFactor = 0;
    float specialRangeFactor = 0;
    float copyRangeFactor = 1;     // how much further apart the copies of one piece fly
    float markFinalScale = 1;      // of the size that a mark has on its piece
    engine::TemplateLink trail;    // grows on the piece as it leaves
    engine::TemplateLink shadow;   // takes its picture
    engine::TemplateLink landing;  // where it arrives
    engine::Vec2 shadowOffset;     // in the middle of the flight, where the piece is highest

    // Pieces may have a time of their own; below 0 they have none.
    float PopOffTime(float timeOverride) const { return timeOverride >= 0 ? timeOverride : popOffDuration; }
    DESCRIBE(ClaimFlightSettings, (), duration, staggerTime, cellOccupationTime, popOffDuration, popOffScale,
             popOffOffset, firstPull, secondPull, randomRange, flyingScale, finalScale, easeMethod,
             specialStaggerFactor, specialRangeFactor, copyRangeFactor, markFinalScale, trail, shadow, landing,
             shadowOffset)
};

// How matched pieces become a special one: they slide into its cell, and it pops out.
struct MergeSettings {
    float timeToComplete = 0.18f;
    engine::Curve movement;  // from 0 to 1 both ways, as are the next two
    engine::Curve fadeOut;
    engine::Curve stretch;
    engine::TemplateLink trail;        // behind each of them
    float explosionStartTime = 0.15f;  // when the effect plays, and they are no longer seen
    engine::TemplateLink effect;
    DESCRIBE(MergeSettings, (), timeToComplete, movement, fadeOut, stretch, trail, explosionStartTime, effect)
};

// How two special tokens become one: both gather strength where they are, and then meet.
struct CombineSettings {
    std::shared_ptr<const engine::Clip> activationAnimation;
    std::shared_ptr<const engine::Clip> moveAnimation;
    // Towards the other one's cell, which is 1: of the one that the player moved, and of the one that waits.
    engine::Curve activeMovement;
    engine::Curve passiveMovement;
    engine::TemplateLink effect;  // on each of them; its right side looks at the other one
    DESCRIBE(CombineSettings, (), activationAnimation, moveAnimation, activeMovement, passiveMovement, effect)
};

// After a win: the moves that are left fly to tokens and turn them, and what goes off pays coins.
struct HeroModePlaybackSettings {
    engine::TemplateLink beam;
    float beamTravelTime = 0.4f;
    float beamTravelTimeExtension = 0;  // longer with each beam of a step
    float beamInterval = 0.14f;
    engine::TemplateLink coin;
    float coinInterval = 0.06f;
    float coinMinimumTravelTime = 0.5f;
    float coinTravelTimeDistanceFactor = 0;  // seconds for each unit of the way
    float coinTravelTimeStaggerFactor = 0;   // and for each coin that set out before
    // How far a coin swings up and down on its way, and which part of the way that is at most.
    float coinOscillationMinAmplitude = 0;
    float coinOscillationMaxAmplitude = 0;
    float coinMaxAmplitudeToDistanceRatio = 0.2f;
    float coinInitialScale = 1;
    float coinFinalScale = 1;
    DESCRIBE(HeroModePlaybackSettings, (), beam, beamTravelTime, beamTravelTimeExtension, beamInterval, coin,
             coinInterval, coinMinimumTravelTime, coinTravelTimeDistanceFactor, coinTravelTimeStaggerFactor,
             coinOscillationMinAmplitude, coinOscillationMaxAmplitude, coinMaxAmplitudeToDistanceRatio,
             coinInitialScale, coinFinalScale)
};

// What opens a cover flies there, the longer the further it is.
struct InterEntityMovementSettings {
    float minTravelTime = 0.35f;
    float timeDistFactor = 0;  // seconds for each unit of the way
    DESCRIBE(InterEntityMovementSettings, (), minTravelTime, timeDistFactor)
};

// A boost that lets two pieces change places swirls around them first.
struct FreeSwapSettings {
    float startTime = 0.3f;  // of the swap itself
    engine::TemplateLink effect;
    DESCRIBE(FreeSwapSettings, (), startTime, effect)
};

// The rhythm of everything that happens on a board. Speeds in cells a second, times in seconds.
struct PlaybackSettings {
    float playbackSpeed = 1;
    float boardSlideTime = 0.55f;            // of a board that makes room for the next one
    bool landUsingMovementDirection = true;  // or along the gravity of the cell
    float inputMoveTime = 0.17f;             // of a swap
    engine::Ease inputMoveEase = engine::Ease::EaseInOutQuad;
    engine::TemplateLink selection;  // on the first of two pieces that are tapped to be swapped

    float initialFallSpeed = 3;
    float initialSpawnSpeed = 3;
    float movementMaxSpeed = 16;
    float movementAcceleration = 45;
    float staggerTimeAfterMove = 0.05f;  // until the next piece may enter the cell that one leaves
    float incomingTokenSpawnDelay = 0;
    int zMoveSortingOrder = 5;
    float zMaxSortingOffsetDuringMove = 0;  // how much nearer to the eye pieces fall at the bottom than at the top

    engine::Curve outwardMovementPosition;  // the nudge of the pieces around a match, in cells
    float conveyorMovementTime = 0.3f;
    float preConveyorMovementDelay = 0.05f;
    float postConveyorMovementDelay = 0.05f;
    engine::Curve conveyorMotion;

    float removeDurationScaleOnCoveringTile = 1;  // for the cells of what goes from under a cover

    float shuffleStagger = 0.03f;
    float shuffleCeremonyLength = 1.2f;
    float outOfMovesCeremonyLength = 1.2f;

    ClaimFlightSettings claim;
    MergeSettings merge;
    CombineSettings combine;
    HeroModePlaybackSettings heroMode;
    InterEntityMovementSettings interEntityMovement;
    FreeSwapSettings freeSwap;
    engine::TemplateLink light;  // flies from a creator to what it changes
    float lightInterval = 0.07f;
    float pieceTravelTime = 0.45f;
    float boostDelay = 0.25f;  // before the first boost arrives that was chosen before the level
    float boostInterval = 0.18f;

    void AfterRead() {
        // Nothing would ever move.
        if (playbackSpeed <= 0) playbackSpeed = 1;
        if (movementMaxSpeed <= 0) movementMaxSpeed = 16;
        if (boardSlideTime <= 0) boardSlideTime = 0.01f;
    }
    DESCRIBE(PlaybackSettings, (), playbackSpeed, boardSlideTime, landUsingMovementDirection, inputMoveTime,
             inputMoveEase, selection, initialFallSpeed, initialSpawnSpeed, movementMaxSpeed, movementAcceleration,
             staggerTimeAfterMove, incomingTokenSpawnDelay, zMoveSortingOrder, zMaxSortingOffsetDuringMove,
             outwardMovementPosition, conveyorMovementTime, preConveyorMovementDelay, postConveyorMovementDelay,
             conveyorMotion, removeDurationScaleOnCoveringTile, shuffleStagger, shuffleCeremonyLength,
             outOfMovesCeremonyLength, claim, merge, combine, heroMode, interEntityMovement, freeSwap, light,
             lightInterval, pieceTravelTime, boostDelay, boostInterval)
};

}  // namespace Velmora::Grid
