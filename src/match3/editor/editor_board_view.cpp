/*
 * Draws the level in the editor with the game's own grid view and adds badges and selection frames
 * to it. Show builds the whole board anew, fits it into the given area and applies the hidden
 * entities, which are remembered by ID between calls. Clicks take the opposite way, from the
 * screen to a cell and the nearest gap beside it. The palette's pictures come from the same view
 * factory.
 */
#include "match3/editor/editor_board_view.h"

#include <algorithm>
#include <cmath>

#include "board/rules/grid_utils.h"
#include "engine/scene/camera.h"
#include "engine/ui/label.h"

namespace Velmora::LevelEditor {

using Grid::GridEntity;
using Grid::GridEntityPropertyType;
using Grid::GridIndex;

EditorBoardView::EditorBoardView(const Grid::GridViewSettings& gameSettings, const LevelEditorSettings& settings)
    : m_settings(settings), m_looks(gameSettings) {
    // The editor's look wins over the game's for a template of the same name.
    for (const auto& [name, look] : settings.overrideTemplates) m_looks.templates[name] = look;
}

void EditorBoardView::Clear() {
    if (m_board) m_board->GetObject().Destroy();
}

void EditorBoardView::Show(const GridData& grid, const std::vector<NumericID>& selected, const engine::Object& area) {
    Clear();
    m_board = engine::Instantiate<Grid::GridView>("Prefabs/GridView");
    if (!m_board) return;
    m_board->Setup(m_factory, grid.Layout);
    m_board->PopulateGridEntityViews(grid.EntityModel());

    const engine::Rect place = area.WorldBounds();
    const engine::Vec2 size = grid.Layout.GetDimensions().Size();
    // The smaller ratio makes the board fit both ways: 9 by 9 cells in an area of 18 by 9 get a
    // scale of 1, not 2.
    const float scale = std::min(place.width / size.x, place.height / size.y);
    m_board->GetObject().SetScale(scale);
    // The board's origin is the middle of its first cell, not its corner, so one cell is
    // subtracted from the size. With 9 cells at a scale of 0.5, the origin lies 2 before the
    // centre of the area.
    m_board->GetObject().SetAnchoredPosition(place.Center() - (size - engine::Vec2{1, 1}) * (scale / 2));

    AddBadges(grid.EntityModel());
    for (const NumericID id : m_hidden) {
        if (Grid::GridEntityView* view = m_board->GetGridEntityView(id)) view->SetVisible(false);
    }
    for (const NumericID id : selected) {
        if (const GridEntity* entity = grid.EntityModel().Get(id)) AddSelection(*entity);
    }
}

// Belts and groups are told apart by the badge's colour, which comes from ConveyorID or GroupID,
// or from 0 if there is none.
void EditorBoardView::AddBadges(const Grid::GridEntityModel& entityModel) {
    const auto number = [&](const GridEntity& entity, GridEntityPropertyType type) {
        return entityModel.TryGetProperty<std::int32_t>(type, entity.ID());
    };
    for (const GridEntity* entity : entityModel.GridEntities()) {
        const auto place = number(*entity, GridEntityPropertyType::ConveyorOrder);
        const auto order = number(*entity, GridEntityPropertyType::GroupOrder);
        if (place) AddBadge(entity->Origin(), number(*entity, GridEntityPropertyType::ConveyorID).value_or(0), *place);
        if (order) AddBadge(entity->Origin(), number(*entity, GridEntityPropertyType::GroupID).value_or(0), *order);
    }
}

void EditorBoardView::AddBadge(GridIndex cell, int group, int order) {
    engine::Object& badge = m_settings.badge.Instantiate(&m_board->GetObject());
    badge.SetAnchoredPosition(m_board->Layout().GetPositionOfGridIndex(cell) + engine::Vec2{-0.3f, 0.3f});
    if (auto* ground = badge.GetInChildren<engine::SpriteRenderer>()) ground->SetColor(GenerateColour(group));
    if (auto* text = badge.GetInChildren<engine::Label>()) text->SetText(std::to_string(order));
}

void EditorBoardView::AddSelection(const GridEntity& entity) {
    for (const GridIndex cell : entity.GridIndices()) {
        m_settings.selection.Instantiate(&m_board->GetObject())
            .SetAnchoredPosition(m_board->Layout().GetPositionOfGridIndex(cell));
    }
}

// If at least one of them is hidden, they are all shown; otherwise they are all hidden. It changes
// the remembered IDs, and the board follows at the next Show.
void EditorBoardView::ToggleVisibility(const std::vector<NumericID>& entities) {
    const bool areAllShown =
        std::none_of(entities.begin(), entities.end(), [this](NumericID id) { return m_hidden.contains(id); });
    for (const NumericID id : entities) {
        if (areAllShown) m_hidden.insert(id);
        else m_hidden.erase(id);
    }
}

std::optional<EditorBoardView::Hit> EditorBoardView::HitAt(engine::Vec2 screenPoint) const {
    const engine::Camera* camera = engine::Camera::Main();
    if (!m_board || !camera) return std::nullopt;
    const engine::Vec2 place = m_board->GetObject().WorldToLocal(camera->ScreenToWorld(screenPoint));
    Hit hit;
    // Positions mean the middles of cells, so half a cell is added before looking up the cell.
    if (!m_board->Layout().TryGetGridIndexAtPosition(place + engine::Vec2{0.5f, 0.5f}, hit.cell)) return std::nullopt;
    const engine::Vec2 way = place - m_board->Layout().GetPositionOfGridIndex(hit.cell);
    const auto sign = [](float value) { return value > 0 ? 1 : value < 0 ? -1 : 0; };
    // The gap lies on the side where the point is farther from the middle. With 0.3 in x and -0.1
    // in y, gapOffset.x becomes 1. If both are equally far, y decides.
    if (std::abs(way.x) > std::abs(way.y)) hit.gapOffset.x = sign(way.x);
    else hit.gapOffset.y = sign(way.y);
    return hit;
}

std::optional<float> EditorBoardView::PictureDepthOf(const GridEntity& entity) const {
    const Grid::GridEntityView* view = m_board ? m_board->GetGridEntityView(entity) : nullptr;
    if (!view || !view->GetObject().IsActive()) return std::nullopt;
    std::optional<float> depth;
    // The drawable with the highest order decides: orders 3 and 7 give -7. The result is never
    // above 0, and a view without drawables has no depth.
    for (const engine::Drawable* drawable : view->GetObject().GetAll<engine::Drawable>(false))
        depth = std::min(depth.value_or(0), static_cast<float>(-drawable->Order()));
    return depth;
}

engine::SpriteRef EditorBoardView::PictureOf(const EntityLibraryData::Entity& entry) const {
    if (!entry.picture.empty()) return engine::PictureLibrary::Find(entry.picture);
    // Without a picture of its own, the entry is built as a real entity in a model of its own, and
    // its view is asked for a sprite. The stage holds that view and is destroyed once the sprite
    // has been taken.
    const Pattern pattern = entry.ToPattern();
    Grid::GridEntityModel model;
    Grid::GridEntityPropertyDefs::RegisterProperties(model.PropertyModel());
    Grid::GridEntityFactory entities;
    Grid::GridUtils::PopulateEntity(pattern, model, entities);
    engine::Object& stage = engine::Object::Create("Palette picture");
    const Grid::GridEntityView* view =
        m_factory.CreateEntityView(**model.GridEntities().begin(), model, Grid::GridLayoutSquare(9, 9), stage);
    const engine::SpriteRef picture = view ? view->RepresentativeView() : nullptr;
    stage.Destroy();
    return picture;
}

engine::Color EditorBoardView::GenerateColour(int number) {
    // Six hues a turn; each turn lies between the hues of those before.
    const int turn = number / 6;
    // Numbers 0 to 5 give the hues 0 to 5. With 6 the turn is 1, so 7 - 0.5 = 6.5 wraps to 0.5;
    // with 12 it is 12.75, which wraps to 0.75.
    const float hue = std::fmod(static_cast<float>(number) + 1 - std::ldexp(1.0f, -turn), 6.0f);
    // Hues form a ring of 6, so the distance to a peak is measured the shorter way round. A
    // channel is full, 0.85, up to 1 from its peak and falls to 0.25 at 2. Hue 0 gives red, hue 1
    // red and green alike.
    const auto channel = [hue](float peak) {
        const float distance = std::abs(hue - peak);
        return 0.25f + 0.6f * std::clamp(2 - std::min(distance, 6 - distance), 0.0f, 1.0f);
    };
    return {channel(0), channel(2), channel(4), 1};
}

}  // namespace Velmora::LevelEditor
