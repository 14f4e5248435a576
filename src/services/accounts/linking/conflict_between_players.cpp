/*
 * Puts the two progresses of a relinking side by side and finds out whether the player has to be
 * asked at all. ConflictBetween reads both saves, and its result goes on to OnlyChoiceBetween
 * together with the same players, because only the raw document tells a missing save from a
 * damaged one.
 */
#include "services/accounts/linking/conflict_between_players.h"

#include <algorithm>

#include "backend/client/conflict_backend.h"
#include "core/persistence/player_state/progress_mark.h"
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

// Who never got on has no more than everybody begins with.
bool IsAsNew(const PlayerDataObj* save, const InventoryState& has, const ItemManager& goods) {
    // Compares with the mark of a freshly made save. Without a save the goods alone decide.
    if (save && ProgressMark::Of(*save).Text != ProgressMark::Of(PlayerDataObj()).Text) return false;
    return std::ranges::none_of(has.ItemList, [&goods](const ItemInstance& item) {
        const ItemDefinition* definition = goods.FetchDefinition(item.DefinitionID);
        // Goods without a definition are passed over. With an initial allocation of 5, having 5 is
        // still as new and having 6 is not.
        return definition && item.quantity > definition->InitialAllocation;
    });
}

}  // namespace

SaveConflict ConflictBetween(const GetRelinkingPlayersResult& players, const ItemManager& goods) {
    const engine::JsonValue theirs = players.remotePlayerState ? players.remotePlayerState->data : engine::JsonValue();
    SaveConflict conflict{{ReadSave(players.localPlayerState), PurseIn(players.localInventoryState, goods)},
                          {ReadSave(theirs), PurseIn(players.remoteInventory.state, goods)}};
    // A save from a newer game is still shown for comparison, it just can't be loaded.
    conflict.canLoadTheirs = conflict.theirs.save && !PlayerStateSaveVersionUtils::IsTooNew(*conflict.theirs.save);
    return conflict;
}

RelinkingResult OnlyChoiceBetween(const GetRelinkingPlayersResult& players, const SaveConflict& conflict,
                                  const ItemManager& goods) {
    const PlayerDataObj* theirs = conflict.theirs.save.get();
    // A damaged document isn't null, so it doesn't count as none, and a player with progress of
    // his own is asked.
    const bool haveTheyNone = !players.remotePlayerState || players.remotePlayerState->data.is_null();
    // Also when the other did nothing either: he may have signed in on a first device, and gets on there.
    if (IsAsNew(conflict.mine.save.get(), players.localInventoryState, goods))
        return haveTheyNone || conflict.canLoadTheirs ? RelinkingResult::RemoteStateChosen : RelinkingResult::Unknown;
    // A save that was read but holds no types counts as new whatever goods lie beside it.
    const bool areTheyAsNew =
        theirs && (theirs->m_typesDictionary.empty() || IsAsNew(theirs, players.remoteInventory.state, goods));
    return haveTheyNone || areTheyAsNew ? RelinkingResult::LocalStateChosen : RelinkingResult::Unknown;
}

}  // namespace Velmora
