#pragma once

#include <string>

#include "board/model/grid_entity_model.h"
#include "board/view/views/grid_entity_view.h"

namespace Velmora::Grid {

// What the things on all boards look like, and how large a board the screen must hold.
struct GridViewSettings {
    int maximumWidth = 9;
    int maximumHeight = 9;
    float dragThreshold = 0.1f;  // how far, in inches, a finger must have moved to pull a piece along
    // "TokenRed", "Crate", "BoardTileDark": see GridEntityObjectFactory.
    engine::OrderedMap<std::string, GridEntityLook> templates;
    // What pieces carry, by the type of the mark.
    engine::OrderedMap<std::string, engine::TemplateLink> marks;
    DESCRIBE(GridViewSettings, (), maximumWidth, maximumHeight, dragThreshold, templates, marks)
};

// Makes the view of an entity. Which look it gets follows from its template id and, for some, from a property: a red
// token looks like "TokenRed". Things without a look stay unseen.
class GridEntityObjectFactory {
public:
    explicit GridEntityObjectFactory(const GridViewSettings& settings) : m_settings(settings) {}

    GridEntityView* CreateEntityView(const GridEntity& entity, const GridEntityModel& model, const IGridLayout& layout,
                                     engine::Object& board) const;
    std::string LookOf(const GridEntity& entity, const GridEntityModel& model, const IGridLayout& layout) const;
    // The properties of an entity as texts, as looks name them.
    static std::vector<GridEntityPropertyData> GetEntityPropertyData(const GridEntity& entity,
                                                                     const GridEntityModel& model);

private:
    // One of the looks that are named after the entity with a number behind; always the same for the same entity.
    std::string AnyVariation(const GridEntity& entity) const;
    void AddMark(GridEntityView& view, const std::string& type) const;

    const GridViewSettings& m_settings;
};

}  // namespace Velmora::Grid
