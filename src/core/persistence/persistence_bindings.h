#pragma once

#include "engine/base/container.h"
#include "engine/base/files.h"

namespace Velmora {

// Where the preferences lie.
engine::Path PreferencesFile();

// Binds what keeps the player's progress, preferences and settings.
void BindPersistence(engine::Container& container);

}  // namespace Velmora
