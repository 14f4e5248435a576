/*
 * Registers each DataModel declared in the header as a saved model; the smaller structs that those
 * models hold get no line here.
 */
#include "events/event_progress_models.h"

#include "core/persistence/serialization/saved_models.h"

namespace Velmora {

REGISTER_SAVED_MODEL(TriggerableEventUserData);
REGISTER_SAVED_MODEL(FakeLeaderboardCacheModel);
REGISTER_SAVED_MODEL(VaultUserData);
REGISTER_SAVED_MODEL(EoCLeagueModel);
REGISTER_SAVED_MODEL(LeaderboardModel);
REGISTER_SAVED_MODEL(EventCurrencyProgressModel);
REGISTER_SAVED_MODEL(SeasonPassProgressModel);

}  // namespace Velmora
