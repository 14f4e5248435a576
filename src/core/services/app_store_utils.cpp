/*
 * Reads the store address from the build data and has the desktop open it; an empty address never
 * reaches the desktop.
 */
#include "core/services/app_store_utils.h"

#include "core/utils/build_info.h"
#include "engine/platform/desktop.h"

namespace Velmora {

bool AppStoreUtils::HasPage() { return !BuildManager::Data().StorePage.empty(); }
bool AppStoreUtils::OpenAppStore() { return HasPage() && engine::Desktop::Open(BuildManager::Data().StorePage); }

}  // namespace Velmora
