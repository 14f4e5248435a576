/*
 * Compares descriptions of entities with entities on the board and with each other. Checks against
 * an entity look up its property values in the model by the entity's id, while checks between two
 * descriptions need only their own lists. The latter differ in strictness: Equals wants everything
 * on one side to be found on the other, the overlap test is content with one shared entry, and the
 * match test looks for contradictions.
 */
#include "board/model/grid_entity_data.h"

#include <algorithm>

#include "board/model/grid_entity_model.h"

namespace Velmora::Grid {

namespace {

// Level data compares texts with stored values as they are, so numbers, flags and directions never match.
bool HasTextValue(const GridEntity& entity, const GridEntityModel& model, const GridEntityPropertyData& property) {
    // An unknown name, a type without a tracker for texts and an entity without a value all end in
    // null, and so in no match.
    const auto type = PropertyTypeFromName(property.type);
    const auto* tracker = type ? model.PropertyModel().GetTracker<SharedText>(*type) : nullptr;
    const SharedText* value = tracker ? tracker->Find(entity.ID()) : nullptr;
    return value && *value == property.stringValue;
}

// Both lists must have entries to be compared; two empty ones are alike.
template <class Compare>
bool CompareProperties(const GridEntityData& a, const GridEntityData& b, Compare compare) {
    // From here on the comparison can rely on two filled lists; one empty list against a filled
    // one is already a mismatch.
    if (a.Properties().empty() || b.Properties().empty()) return a.Properties().empty() && b.Properties().empty();
    return compare(a.Properties(), b.Properties());
}

}  // namespace

const GridEntityPropertyData* GridEntityData::FindProperty(SharedText name) const {
    const auto found =
        std::find_if(m_properties.begin(), m_properties.end(), [name](const auto& p) { return p.type == name; });
    // The pointer leads into this description's own list, so it must not be used after the
    // description is gone.
    return found == m_properties.end() ? nullptr : &*found;
}

bool GridEntityData::MatchesEntity(const GridEntity& entity, const GridEntityModel& model) const {
    // Cells play no part here, and a description without properties matches on the template alone.
    return m_templateID == entity.GridEntityTemplateID() &&
           std::all_of(m_properties.begin(), m_properties.end(),
                       [&](const auto& property) { return HasTextValue(entity, model, property); });
}

bool GridEntityData::CheckForMatchingProperty(const GridEntity& entity, const GridEntityModel& model,
                                              SharedText propertyName) const {
    const GridEntityPropertyData* property = FindProperty(propertyName);
    // The template isn't compared, and a name that this description lacks gives false, whatever
    // the entity has.
    return property && HasTextValue(entity, model, *property);
}

bool GridEntityData::Equals(const GridEntityData& other) const {
    if (m_templateID != other.m_templateID) return false;
    // Without cells of its own, this description accepts any. Otherwise the order counts as well:
    // (1, 1), (1, 2) differs from (1, 2), (1, 1).
    if (!m_gridIndices.empty() && m_gridIndices != other.m_gridIndices) return false;
    // Extra properties of the other are ignored: Color=red alone accepts Color=red, Size=2, but
    // not the other way round.
    return std::all_of(m_properties.begin(), m_properties.end(), [&](const auto& property) {
        return std::find(other.m_properties.begin(), other.m_properties.end(), property) != other.m_properties.end();
    });
}

namespace GridUtils {

GridEntityData BuildEntityDataWithProperties(const GridEntity& entity, std::vector<GridEntityPropertyData> properties) {
    // The cells are copied, so the description stays as it is when the entity moves later.
    const auto cells = entity.GridIndices();
    return GridEntityData(entity.GridEntityTemplateID(), {cells.begin(), cells.end()}, std::move(properties));
}

GridEntityData BuildEntityDataWithProperties(std::vector<GridEntityPropertyData> properties) {
    return GridEntityData(SharedText(), {}, std::move(properties));
}

bool HaveCommonProperties(const GridEntityData& lhs, const GridEntityData& rhs) {
    return lhs.TemplateID() == rhs.TemplateID() && EntityPropertiesOverlap(lhs, rhs);
}

bool HaveMatchingProperties(const GridEntityData& lhs, const GridEntityData& rhs) {
    return lhs.TemplateID() == rhs.TemplateID() && EntityPropertiesMatch(lhs, rhs);
}

bool EntityPropertiesOverlap(const GridEntityData& a, const GridEntityData& b) {
    return CompareProperties(a, b, [](const auto& left, const auto& right) {
        // Entries are compared whole, not by name: Color=red, Size=1 overlaps with Size=1, but not
        // with Size=2.
        return std::find_first_of(left.begin(), left.end(), right.begin(), right.end()) != left.end();
    });
}

bool EntityPropertiesMatch(const GridEntityData& a, const GridEntityData& b) {
    return CompareProperties(a, b, [](const auto& left, const auto& right) {
        // With equal counts, a name that only one side has does no harm: Color=red, Size=1 matches
        // Color=red, Shape=round, but not Color=blue, Size=1.
        if (left.size() != right.size()) return false;
        for (const auto& p : left) {
            for (const auto& q : right) {
                if (p.type == q.type && p.stringValue != q.stringValue) return false;
            }
        }
        return true;
    });
}

}  // namespace GridUtils

}  // namespace Velmora::Grid
