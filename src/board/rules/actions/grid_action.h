#pragma once

#include "board/model/grid_entity.h"

namespace Velmora::Grid {

class GridResolver;

// Something that rules do when they fire. An action decides and files records; the next step of the board carries them
// out. One object serves all entities of a template, so it keeps nothing but its settings.
class IGridAction {
public:
    virtual ~IGridAction() = default;
    // self is the entity whose rule fires.
    virtual void Invoke(const GridEntity& self, GridResolver& resolver) const = 0;
};

}  // namespace Velmora::Grid
