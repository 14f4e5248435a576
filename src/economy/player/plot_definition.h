#pragma once

#include <string>

#include "engine/base/json_mapping.h"
#include "engine/base/math.h"

namespace Velmora {

// A piece of ground of the player's world: where it lies and how near the camera comes to it.
struct PlotDefinition {
    std::string PlotID;
    std::string NodeID;
    engine::Vec2 Offset;
    float FocusZoom = 0;
    float PreviewZoom = 0;
    engine::Vec2 ResolvedPosition;
    DESCRIBE(PlotDefinition, (), PlotID, NodeID, Offset, FocusZoom, PreviewZoom, ResolvedPosition)
};

}  // namespace Velmora
