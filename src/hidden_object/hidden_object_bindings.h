/*
 * Declares the function that registers the hidden-object services with a container.
 */
#pragma once

#include "engine/base/container.h"

namespace Velmora::HiddenObject {

void BindHiddenObject(engine::Container& container);

}  // namespace Velmora::HiddenObject
