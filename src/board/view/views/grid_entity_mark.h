#pragma once

#include "engine/scene/component.h"
#include "engine/ui/sprite_renderer.h"

namespace Velmora::Grid {

// A small thing that a piece carries, such as a shell on a drop. It can be collected instead of the piece, or with it.
// Its picture is on the same object.
class GridEntityMark : public engine::Component {
public:
    void SetMarkVisibility(bool isVisible) { GetObject().SetActive(isVisible); }
    // What stands for the mark elsewhere, as on its way to a counter.
    engine::SpriteRef RepresentativeMarkSprite() const {
        const auto* picture = Get<engine::SpriteRenderer>();
        return picture ? picture->GetSprite() : nullptr;
    }

private:
    DESCRIBE(GridEntityMark, (engine::Component))
};

}  // namespace Velmora::Grid
