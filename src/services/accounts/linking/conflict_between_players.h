#pragma once

#include "backend/client/relinking_players.h"
#include "core/persistence/conflicts/conflict_resolution_interfaces.h"

namespace Velmora {

// What the player compares when an account belongs to another progress: this device's beside the account's. One that
// can't be read, or only by a newer game, can't be chosen.
SaveConflict ConflictBetween(const GetRelinkingPlayersResult& players, const ItemManager& goods);

}  // namespace Velmora
