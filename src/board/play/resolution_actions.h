#pragma once

#include <functional>

#include "board/resolution/grid_resolver.h"

// What a game does with a board at each of its states: take the player's move, match, let things fall, and so on.
// Each works on the resolver's current step and writes down what happens; AdvanceStage then makes the next step of it.
namespace Velmora::MatchThree::MatchGameResolutionActions {

// What the player's input came to. A boost is a move that costs none.
enum class PlayerMove { None, Regular, Boost };

// Takes the input that waits, if it is not too old, and runs the rules of what it touched.
PlayerMove ResolutionAction_PlayerInput(Grid::GridResolver& resolver);

// Finds the matches and damages their cells.
void ResolutionAction_Match(Grid::GridResolver& resolver);
// Puts down the special tokens that the matches earned.
void ResolutionAction_CreateSpecials(Grid::GridResolver& resolver);
// Sets off what was activated, and tells of each before it goes off.
void ResolutionAction_ActivateEntities(Grid::GridResolver& resolver,
                                       const std::function<void(const Grid::GridEntity&)>& onActivated = {});
// Hero mode's own move: everything that can go off does.
void ResolutionAction_HeroModeAutoPlay(Grid::GridResolver& resolver);

// One step down for everything that falls.
void ResolutionAction_ApplyGravity(Grid::GridResolver& resolver);
void ResolutionAction_Spawn(Grid::GridResolver& resolver);
void ResolutionAction_MoveConveyors(Grid::GridResolver& resolver);
void ResolutionAction_ShuffleGrid(Grid::GridResolver& resolver);

// These follow a move: pieces that change, covers that spread, chargers that are full.
void ResolutionAction_AutoTransform(Grid::GridResolver& resolver);
void ResolutionAction_AutoSpread(Grid::GridResolver& resolver);
void ResolutionAction_ProcessChargers(Grid::GridResolver& resolver);

// Runs the rules that answer transforms, removals and what was uncovered.
void InvokeLifecycleRules(Grid::GridResolver& resolver);
// Makes the next step, unless nothing happened.
void ResolutionAction_AdvanceStage(Grid::GridResolver& resolver, bool evaluateObjectives);
void ResolutionAction_InvokeRemoveOnLevelComplete(Grid::GridResolver& resolver);
void ResolutionAction_NoMoves(Grid::GridResolver& resolver);
void ResolutionAction_Synchronize(Grid::GridResolver& resolver);

// Lets the game's states work on the board until it rests. Called after each pass with whether it was the last; may
// answer false to stop early. Throws when the board never comes to rest.
void ResolveToRest(Grid::GridResolver& resolver, const std::function<bool(bool isLast)>& onPass);

}  // namespace Velmora::MatchThree::MatchGameResolutionActions
