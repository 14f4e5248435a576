#pragma once

#include "engine/base/resources.h"
