#pragma once

#include "backend/client/relinking_players.h"
#include "core/persistence/conflicts/conflict_resolution_interfaces.h"
#include "services/accounts/linking/social_linking_results.h"

namespace Velmora {

// What the player compares when an account belongs to another progress: this device's beside the account's. One that
// can't be read, or only by a newer game, can't be chosen.
SaveConflict ConflictBetween(const GetRelinkingPlayersResult& players, const ItemManager& goods);

// What to go on with when there is nothing to compare: with one of them nothing was done, and nothing won or bought.
// Unknown when the player must choose.
RelinkingResult OnlyChoiceBetween(const GetRelinkingPlayersResult& players, const SaveConflict& conflict,
                                  const ItemManager& goods);

}  // namespace Velmora
