/*
 * Declares a provider that keeps a list of cells from its parameters and answers with their
 * rectangles.
 */
#pragma once

#include <vector>

#include "board/model/grid_index.h"
#include "core/finder/object_position_provider.h"

namespace Velmora {

// Lets tutorials and tests point at single cells of a board: "GridView?Indices=0,0:3,4".
class GridObjectPositionProvider final : public ObjectPositionProvider {
public:
    using ObjectPositionProvider::ObjectPositionProvider;
    void ParseParameters(const StringDictionary& parameters) override;

protected:
    std::vector<RectDefinition> GetViewportRectsForObject(engine::Object& object,
                                                          const engine::Camera& camera) const override;
    // Turns down every object; the maker registered in the source file looks for the board itself.
    bool CanHandleSceneObject(const engine::Object&) const override { return false; }

private:
    // Empty without an "Indices" parameter, which gives no rectangles.
    std::vector<Grid::GridIndex> m_indices;
};

}  // namespace Velmora
