/*
 * Finds the rectangles that single cells of a board cover in the viewport. A maker registered at
 * start-up yields a provider for objects that carry a GridView, and null for others.
 * ParseParameters stores the wanted cells, and GetViewportRectsForObject later projects one
 * rectangle for each of them.
 */
#include "board/view/grid_object_position_provider.h"

#include "board/model/parse_grid_indices.h"
#include "board/view/views/grid_view.h"
#include "core/utils/log_utils.h"

namespace Velmora {

// Setting this constant is what runs the registration; its value is not read.
[[maybe_unused]] static const bool k_isRegistered =
    ObjectPositionProviderFactory::Register(20, [](engine::Object& object) -> std::unique_ptr<ObjectPositionProvider> {
        return object.Get<Grid::GridView>() ? std::make_unique<GridObjectPositionProvider>(object) : nullptr;
    });

void GridObjectPositionProvider::ParseParameters(const StringDictionary& parameters) {
    ObjectPositionProvider::ParseParameters(parameters);
    const auto indices = parameters.find("Indices");
    m_indices = indices == parameters.end() ? std::vector<Grid::GridIndex>() : Grid::ParseGridIndices(indices->second);
}

std::vector<RectDefinition> GridObjectPositionProvider::GetViewportRectsForObject(engine::Object& object,
                                                                                  const engine::Camera& camera) const {
    std::vector<RectDefinition> rects;
    const auto* board = object.Get<Grid::GridView>();
    if (!board) LogUtils::ErrorLog(fmt::format("{} has no grid view", object.Path()));
    // Without a board the loop gets an empty list, so the error is logged and no rectangle comes
    // back.
    for (const Grid::GridIndex index : board ? m_indices : std::vector<Grid::GridIndex>()) {
        const engine::Vec2 middle = board->Layout().GetPositionOfGridIndex(index);
        // A cell is one unit wide around its middle: (2, 3) gives a rectangle from (1.5, 2.5) to
        // (2.5, 3.5).
        rects.push_back(Projected(object.ToWorld().BoundsOf({middle.x - 0.5f, middle.y - 0.5f, 1, 1}), camera));
    }
    return rects;
}

}  // namespace Velmora
