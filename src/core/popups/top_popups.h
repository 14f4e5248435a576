#pragma once

#include "core/popups/popup_manager.h"

namespace Velmora {

// The popups of the scene that lies on top, such as the shop's over a level: for services that ask the player something
// wherever he is. None when no scene shows any.
PopupManager* TopPopups();

}  // namespace Velmora
