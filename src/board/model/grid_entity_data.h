#pragma once

#include <utility>
#include <vector>

#include "board/model/grid_entity.h"
#include "board/model/grid_entity_properties.h"

namespace Velmora::Grid {

class GridEntityModel;

// Describes an entity without being one: what to create, what to turn an entity into, or what to look for.
class GridEntityData {
public:
    GridEntityData() = default;
    explicit GridEntityData(SharedText templateID, GridIndexList gridIndices = {},
                            std::vector<GridEntityPropertyData> properties = {})
        : m_templateID(templateID), m_gridIndices(std::move(gridIndices)), m_properties(std::move(properties)) {}

    SharedText TemplateID() const { return m_templateID; }
    // Empty where cells don't matter.
    std::span<const GridIndex> GridIndices() const { return {m_gridIndices.data(), m_gridIndices.size()}; }
    const std::vector<GridEntityPropertyData>& Properties() const { return m_properties; }
    // The first property of this name, or none.
    const GridEntityPropertyData* FindProperty(SharedText name) const;

    GridEntityData CloneWithCoordinates(GridIndexList gridIndices) const {
        return GridEntityData(m_templateID, std::move(gridIndices), m_properties);
    }

    // Whether the entity has this template and all these properties. Only properties whose values are texts can match.
    bool MatchesEntity(const GridEntity& entity, const GridEntityModel& model) const;
    bool CheckForMatchingProperty(const GridEntity& entity, const GridEntityModel& model,
                                  SharedText propertyName) const;
    // Whether the other has everything that this one asks for. Not symmetric.
    bool Equals(const GridEntityData& other) const;

private:
    SharedText m_templateID;
    GridIndexList m_gridIndices;
    std::vector<GridEntityPropertyData> m_properties;
};

// A description in a settings file.
struct GridEntityDataSetting {
    SharedText templateID;
    std::vector<GridEntityPropertyData> properties;

    GridEntityData ToGridEntityData() const { return GridEntityData(templateID, {}, properties); }

    DESCRIBE(GridEntityDataSetting, (), templateID, properties)
};

namespace GridUtils {

// The entity's template and cells with these properties only: how a change of properties is described.
GridEntityData BuildEntityDataWithProperties(const GridEntity& entity, std::vector<GridEntityPropertyData> properties);
// Properties alone, for comparing them.
GridEntityData BuildEntityDataWithProperties(std::vector<GridEntityPropertyData> properties);

// The same template, and one property in common or none on both sides.
bool HaveCommonProperties(const GridEntityData& lhs, const GridEntityData& rhs);
// The same template, as many properties, and no name with different values.
bool HaveMatchingProperties(const GridEntityData& lhs, const GridEntityData& rhs);
bool EntityPropertiesOverlap(const GridEntityData& a, const GridEntityData& b);
bool EntityPropertiesMatch(const GridEntityData& a, const GridEntityData& b);

}  // namespace GridUtils

}  // namespace Velmora::Grid
