#pragma once

#include <vector>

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
    float finalScale = 0.6f;
    engine::Ease easeMethod = engine::Ease::EaseInOutSine;
    DESCRIBE(ClaimFlightSettings, (), duration, staggerTime, cellOccupationTime, popOffDuration, popOffScale,
             popOffOffset, firstPull, secondPull, randomRange, finalScale, easeMethod)
};

// How matched pieces become a special one: they slide into its cell, and it pops out.
struct MergeSettings {
    float timeToComplete = 0.18f;
    engine::Curve movement;  // from 0 to 1 both ways, as are the next two
    engine::Curve fadeOut;
    engine::Curve stretch;
    engine::TemplateLink effect;
    DESCRIBE(MergeSettings, (), timeToComplete, movement, fadeOut, stretch, effect)
};

// After a win: the moves that are left fly to tokens and turn them, and what goes off pays coins.
struct HeroModePlaybackSettings {
    engine::TemplateLink beam;
    float beamTravelTime = 0.4f;
    float beamInterval = 0.14f;
    engine::TemplateLink coin;
    float coinTravelTime = 0.6f;
    float coinInterval = 0.06f;
    DESCRIBE(HeroModePlaybackSettings, (), beam, beamTravelTime, beamInterval, coin, coinTravelTime, coinInterval)
};

// The rhythm of everything that happens on a board. Speeds in cells a second, times in seconds.
struct PlaybackSettings {
    float playbackSpeed = 1;
    bool landUsingMovementDirection = true;  // or along the gravity of the cell
    float inputMoveTime = 0.17f;             // of a swap
    engine::Ease inputMoveEase = engine::Ease::EaseInOutQuad;

    float initialFallSpeed = 3;
    float initialSpawnSpeed = 3;
    float movementMaxSpeed = 16;
    float movementAcceleration = 45;
    float staggerTimeAfterMove = 0.05f;  // until the next piece may enter the cell that one leaves
    float incomingTokenSpawnDelay = 0;
    int zMoveSortingOrder = 5;

    engine::Curve outwardMovementPosition;  // the nudge of the pieces around a match, in cells
    float conveyorMovementTime = 0.3f;
    float preConveyorMovementDelay = 0.05f;
    float postConveyorMovementDelay = 0.05f;
    engine::Curve conveyorMotion;

    float shuffleStagger = 0.03f;
    float shuffleCeremonyLength = 1.2f;
    float outOfMovesCeremonyLength = 1.2f;

    ClaimFlightSettings claim;
    MergeSettings merge;
    HeroModePlaybackSettings heroMode;
    engine::TemplateLink key;    // flies from what opens a cover to the cover
    engine::TemplateLink light;  // flies from a creator to what it changes
    float pieceTravelTime = 0.45f;
    float boostDelay = 0.25f;  // before the first boost arrives that was chosen before the level
    float boostInterval = 0.18f;

    void AfterRead() {
        // Nothing would ever move.
        if (playbackSpeed <= 0) playbackSpeed = 1;
        if (movementMaxSpeed <= 0) movementMaxSpeed = 16;
    }
    DESCRIBE(PlaybackSettings, (), playbackSpeed, landUsingMovementDirection, inputMoveTime, inputMoveEase,
             initialFallSpeed, initialSpawnSpeed, movementMaxSpeed, movementAcceleration, staggerTimeAfterMove,
             incomingTokenSpawnDelay, zMoveSortingOrder, outwardMovementPosition, conveyorMovementTime,
             preConveyorMovementDelay, postConveyorMovementDelay, conveyorMotion, shuffleStagger, shuffleCeremonyLength,
             outOfMovesCeremonyLength, claim, merge, heroMode, key, light, pieceTravelTime, boostDelay, boostInterval)
};

}  // namespace Velmora::Grid
