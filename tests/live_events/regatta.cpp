/*
 * Registers both test events, so that catalogue entries can be turned into them.
 */
#include "regatta.h"

namespace Velmora {

REGISTER_EVENT(Regatta);
REGISTER_EVENT(GrandRegatta);

}  // namespace Velmora
