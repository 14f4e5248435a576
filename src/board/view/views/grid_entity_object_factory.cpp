/*
 * Turns an entity of the model into a view on the board. LookOf builds a name from the template id
 * and perhaps a property, and CreateEntityView finds the look of that name, instantiates its
 * template and then sets state, mark, shape and rotation. The settings are held by reference and
 * views are given looks from inside them, so the settings must outlive both the factory and its
 * views.
 */
#include "board/view/views/grid_entity_object_factory.h"

#include <unordered_map>

#include <fmt/format.h>

#include "board/rules/grid_utils.h"
#include "board/view/views/linked_direction_tile_view.h"
#include "board/view/views/linked_segment_view.h"
#include "core/utils/log_utils.h"

namespace Velmora::Grid {

namespace {

using Property = GridEntityPropertyType;

// What is put behind the template id to name the look; LookOf has a case for each.
enum class Naming { MatchCategory, CustomType, Size, Variation, Parity, WallDirection };

// All others are named by their template alone.
const std::unordered_map<std::string, Naming> k_namings = {
    {"BoardTile", Naming::Parity},
    {"BreakableWall", Naming::WallDirection},
    {"PermanentWall", Naming::WallDirection},
    {"Token", Naming::MatchCategory},
    {"ColorChangingTile", Naming::MatchCategory},
    {"CoveringBlockerUnlockToken", Naming::MatchCategory},
    {"CreatorStaticBlocker", Naming::MatchCategory},
    {"SharedStateBlocker", Naming::CustomType},
    {"LinkedBlocker", Naming::CustomType},
    {"CoveredObjective", Naming::Size},
    {"SpreadableCage", Naming::Variation},
};

// The direction from the first cell of the wall to the last decides. Cells side by side are parted
// by an upright wall, hence "Vertical" for left and right. Another direction is logged and adds
// nothing to the name.
const char* WallDirection(const GridEntity& wall, const IGridLayout& layout) {
    const Direction direction = layout.GetDirectionOfGridIndex(wall.GridIndices().front(), wall.GridIndices().back());
    if (direction == Direction::Right || direction == Direction::Left) return "Vertical";
    if (direction == Direction::Up || direction == Direction::Down) return "Horizontal";
    LogUtils::ErrorLog(fmt::format("Invalid wall direction {}", engine::EnumName(direction)));
    return "";
}

// These are rotated by their Direction property when the view is made.
bool IsTurned(const GridEntity& entity) {
    const SharedText id = entity.GridEntityTemplateID();
    return id == "GravityTile" || id == "SpawnerTile" || id == "TokenExit";
}

}  // namespace

// A token whose match category is "Red" gives "TokenRed"; an id that is not in k_namings is
// returned as it is.
std::string GridEntityObjectFactory::LookOf(const GridEntity& entity, const GridEntityModel& model,
                                            const IGridLayout& layout) const {
    const std::string& id = entity.GridEntityTemplateID();
    const auto naming = k_namings.find(id);
    if (naming == k_namings.end()) return id;
    // A missing property reads as empty text, which leaves the bare template id as the name.
    const auto text = [&](Property property) {
        return model.TryGetProperty<SharedText>(property, entity.ID()).value_or(SharedText()).ToString();
    };
    // A missing size counts as 1, so a width of 2 without a height gives "CoveredObjective2x1".
    const auto number = [&](Property property) {
        return model.TryGetProperty<std::int32_t>(property, entity.ID()).value_or(1);
    };
    switch (naming->second) {
        case Naming::MatchCategory: return id + text(Property::MatchCategory);
        case Naming::CustomType: return id + text(Property::CustomType);
        case Naming::Size: return fmt::format("{}{}x{}", id, number(Property::Width), number(Property::Height));
        case Naming::Variation:
            return model.TryGetProperty<std::int32_t>(Property::Variation, entity.ID())
                       ? fmt::format("{}{}", id, number(Property::Variation))
                       : AnyVariation(entity);
        // Neighbouring cells alternate as on a chessboard: (2, 2) has the sum 4 and is light, (2,
        // 3) has 5 and is dark.
        case Naming::Parity: return id + ((entity.Origin().x + entity.Origin().y) % 2 == 0 ? "Light" : "Dark");
        case Naming::WallDirection: return id + WallDirection(entity, layout);
    }
    return id;
}

// Used when the entity has no Variation of its own. Without numbered looks the bare template id is
// returned.
std::string GridEntityObjectFactory::AnyVariation(const GridEntity& entity) const {
    const std::string& id = entity.GridEntityTemplateID();
    std::vector<const std::string*> candidates;
    for (const auto& [name, look] : m_settings.templates) {
        // The length test keeps out the bare id, which has no wrong character behind it and would
        // pass the digit test. "SpreadableCage12" passes, "SpreadableCageBig" does not.
        const bool isNumbered = name.size() > id.size() && name.starts_with(id) &&
                                name.find_first_not_of("0123456789", id.size()) == std::string::npos;
        if (isNumbered) candidates.push_back(&name);
    }
    // The entity's id picks the look, so asking again gives the same one: id 7 among 3 candidates
    // takes index 1. Adding or removing numbered looks can change the pick.
    return candidates.empty() ? id : *candidates[entity.ID().Value() % candidates.size()];
}

void GridEntityObjectFactory::AddMark(GridEntityView& view, const std::string& type) const {
    if (const engine::TemplateLink* mark = m_settings.marks.Find(type)) view.AddMark(*mark);
    else LogUtils::ErrorLog(fmt::format("There is no mark {}", type));
}

// Goes through the registered types and keeps those for which the entity has a value;
// GridEntityView compares the result with the states of its look.
std::vector<GridEntityPropertyData> GridEntityObjectFactory::GetEntityPropertyData(const GridEntity& entity,
                                                                                   const GridEntityModel& model) {
    std::vector<GridEntityPropertyData> properties;
    for (const Property type : model.PropertyModel().RegisteredTypes()) {
        const PropertyValue value = model.PropertyModel().RawGet(type, entity.ID());
        if (value.IsPresent()) properties.emplace_back(type, value);
    }
    return properties;
}

// Returns null when there is no look, no template behind it, or no GridEntityView on the made
// object, so callers must expect an entity without a view.
GridEntityView* GridEntityObjectFactory::CreateEntityView(const GridEntity& entity, const GridEntityModel& model,
                                                          const IGridLayout& layout, engine::Object& board) const {
    const std::string name = LookOf(entity, model, layout);
    const GridEntityLook* look = m_settings.templates.Find(name);
    // Falls back to the look of the plain template id: without a "TokenRed", "Token" is tried.
    if (!look) look = m_settings.templates.Find(entity.GridEntityTemplateID().ToString());
    // What is named by its template alone may be something that players never see.
    if (!look && name != entity.GridEntityTemplateID().ToString())
        LogUtils::ErrorLog(fmt::format("Settings/BoardLooks: there is no look {}", name));
    const engine::Template* pattern = look ? look->templatePath.Get() : nullptr;
    if (!pattern) return nullptr;
    engine::Object& object = pattern->Instantiate(&board);
    auto* view = object.Get<GridEntityView>();
    if (!view) {
        LogUtils::ErrorLog(fmt::format("{}: the template has no GridEntityView", pattern->Source()));
        object.Destroy();
        return nullptr;
    }
    object.SetName(fmt::format("{}_{}View", entity.ID().ToString(), entity.GridEntityTemplateID()));
    // Must come before RefreshState, which searches the states of the look set here.
    view->SetLook(*look);
    if (!look->states.empty()) {
        // The name of the spawn sound that this returns is dropped, so making a view does not play
        // it from here. The idle clip follows because it is taken from the state just set.
        view->RefreshState(GetEntityPropertyData(entity, model));
        view->PlayIdleAnimationForState();
    }

    if (const auto mark = model.TryGetProperty<SharedText>(Property::Marked, entity.ID()))
        AddMark(*view, mark->ToString());

    // A missing beginning counts as Right, and a missing end as the same direction as the
    // beginning.
    const Direction begin =
        model.TryGetProperty<Direction>(Property::DirectionBegin, entity.ID()).value_or(Direction::Right);
    const Direction end = model.TryGetProperty<Direction>(Property::DirectionEnd, entity.ID()).value_or(begin);
    // Shapes that build themselves from the cells come first; another view over many cells is
    // merely moved to their middle.
    if (auto* segments = object.Get<LinkedSegmentView>()) {
        segments->CalculateViewSegments(entity.GridIndices());
    } else if (auto* path = object.Get<LinkedDirectionTileView>()) {
        path->CalculateViewSegments(entity.GridIndices(), begin, end, layout);
    } else if (entity.MultiCell()) {
        // The middle is counted in cells from the origin. An origin of (2, 3) with bounds that
        // start there and are 2 wide and 2 high gives (0.5, 0.5).
        const GridUtils::GridBounds bounds = GridUtils::GetBoundsOfGridIndices(entity.GridIndices());
        view->SetCenter(
            {static_cast<float>(bounds.left - entity.Origin().x) + static_cast<float>(bounds.width - 1) / 2,
             static_cast<float>(bounds.bottom - entity.Origin().y) + static_cast<float>(bounds.height - 1) / 2});
    }
    // The quarter turn is added because the picture already points down: if the layout has down at
    // -90 degrees, the sum is 0 and the picture stays as drawn. Without a Direction, down is
    // assumed.
    if (IsTurned(entity)) {
        const Direction direction =
            model.TryGetProperty<Direction>(Property::Direction, entity.ID()).value_or(Direction::Down);
        // Drawn for pieces that fall down.
        view->SetRotation(layout.GetAngleFromDirection(direction) + 90);
    }
    return view;
}

}  // namespace Velmora::Grid
