#include "services/accounts/linking/conflict_between_players.h"

#include "backend/client/conflict_backend.h"
#include "core/utils/log_utils.h"

namespace Velmora {

namespace {

// None when there is none, or when it is damaged.
std::shared_ptr<const PlayerDataObj> ReadSave(const engine::JsonValue& document) {
    if (document.is_null()) return nullptr;
    try {
        return std::make_shared<PlayerDataObj>(PlayerStateSaveVersionUtils::ReadDocument(document));
    } catch (const engine::DataError& error) {
        LogUtils::ExceptionLog(error, "comparing two players");
        return nullptr;
    }
}

}  // namespace

SaveConflict ConflictBetween(const GetRelinkingPlayersResult& players, const ItemManager& goods) {
    const engine::JsonValue theirs = players.remotePlayerState ? players.remotePlayerState->data : engine::JsonValue();
    SaveConflict conflict{{ReadSave(players.localPlayerState), PurseIn(players.localInventoryState, goods)},
                          {ReadSave(theirs), PurseIn(players.remoteInventory.state, goods)}};
    conflict.canLoadTheirs = conflict.theirs.save && !PlayerStateSaveVersionUtils::IsTooNew(*conflict.theirs.save);
    return conflict;
}

}  // namespace Velmora
