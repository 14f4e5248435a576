/*
 * Registers the offline popup, whose texts are set when it awakes.
 */
#include "ui/popups/no_internet_connection_popup.h"

namespace Velmora {

REGISTER_COMPONENT(NoInternetConnectionPopup);

}  // namespace Velmora
