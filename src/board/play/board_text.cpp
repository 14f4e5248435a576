/*
 * Translates boards to and from text by a legend, and writes the records of a resolution stage.
 * The constructor parses the legend into entries; Read looks up each character of a picture and
 * puts its things into the cell. Write and WriteRest go the other way through FindEntry, which
 * picks the entry that says most about a cell, and WriteRest lists the entities which that entry
 * doesn't describe. Text begins with the top row while y grows upwards, so reading and writing
 * both turn the rows round.
 */
#include "board/play/board_text.h"

#include <algorithm>

#include <fmt/format.h>
#include <boost/algorithm/string/classification.hpp>
#include <boost/algorithm/string/split.hpp>
#include <boost/algorithm/string/trim.hpp>

#include "board/resolution/grid_resolution_stage.h"

namespace Velmora::Grid {

namespace {

// Trims before it drops empty parts, so parts made of blanks vanish as well: "a, ,b" gives "a" and
// "b". For the same reason a blank line in a picture is no row.
std::vector<std::string> Split(std::string_view text, const char* separators) {
    std::vector<std::string> parts;
    boost::split(parts, text, boost::is_any_of(separators), boost::token_compress_on);
    for (std::string& part : parts) boost::trim(part);
    std::erase(parts, "");
    return parts;
}

}  // namespace

BoardText::BoardText(std::string_view legend) {
    const auto entries =
        engine::FromJson<engine::OrderedMap<std::string, std::string>>(engine::ParseJson(legend, "legend"), "legend");
    for (const auto& [character, description] : entries) {
        // Counts bytes, so a character that takes several in UTF-8 is refused.
        if (character.size() != 1)
            throw engine::DataError(fmt::format("legend: expected one character, found \"{}\"", character));
        // An empty description is allowed and gives an entry without things, which leaves its cell
        // empty when read.
        Entry& entry = m_entries.emplace_back(Entry{character.front(), {}});
        for (const std::string& thing : Split(description, ",")) {
            // The first word is the template, the rest are properties: "Token MatchCategory=Red"
            // gives the template Token with one property. Split returns no empty things, so there
            // is a first word.
            const std::vector<std::string> words = Split(thing, " ");
            Thing& described = entry.things.emplace_back(Thing{words.front(), {}});
            for (std::size_t i = 1; i < words.size(); ++i) {
                // Only the first equals sign separates: "A=b=c" is the property A with the value
                // "b=c". A value can't contain blanks or commas, as those have been split at
                // before.
                const std::size_t equals = words[i].find('=');
                if (equals == std::string::npos)
                    throw engine::DataError(
                        fmt::format("legend \"{}\": expected NAME=VALUE, found \"{}\"", character, words[i]));
                described.properties.push_back({words[i].substr(0, equals), words[i].substr(equals + 1)});
            }
        }
    }
}

GridLoader::RawGridData BoardText::Read(std::string_view picture) const {
    std::vector<std::string> rows = Split(picture, "\n");
    // Blanks are there for the eye only: "r g b" and "rgb" read the same. A cell without anything
    // therefore needs a character of its own, or the rest of its row would move to the left.
    for (std::string& row : rows) std::erase(row, ' ');
    GridLoader::RawGridData grid;
    grid.height = static_cast<std::int32_t>(rows.size());
    for (std::size_t row = 0; row < rows.size(); ++row) {
        // The longest row sets the width; a shorter one leaves its missing cells on the right
        // without tiles or tokens.
        grid.width = std::max(grid.width, static_cast<std::int32_t>(rows[row].size()));
        for (std::size_t column = 0; column < rows[row].size(); ++column) {
            const char character = rows[row][column];
            const auto entry = std::find_if(m_entries.begin(), m_entries.end(),
                                            [character](const Entry& other) { return other.character == character; });
            if (entry == m_entries.end())
                throw engine::DataError(fmt::format("picture of a board: \"{}\" is not in the legend", character));
            // Turns the rows round: with a height of 3, row 0 lies at y = 2 and row 2 at y = 0.
            const GridIndex index{static_cast<std::int32_t>(column), grid.height - 1 - static_cast<std::int32_t>(row)};
            for (const Thing& thing : entry->things) {
                // Whatever isn't exactly a "BoardTile" goes to the tokens.
                auto& list = thing.templateID == "BoardTile" ? grid.tiles : grid.tokens;
                list.push_back({{index}, thing.templateID, thing.properties});
            }
        }
    }
    return grid;
}

// Compares only the properties that the legend names; others of the entity don't matter. An
// unknown property name or an absent value is a mismatch, while "Random" accepts any value that is
// present.
bool BoardText::Thing::IsLike(const GridEntity& entity, const GridEntityModel& model) const {
    return entity.GridEntityTemplateID() == templateID &&
           std::all_of(properties.begin(), properties.end(), [&](const auto& property) {
               const auto type = PropertyTypeFromName(property.name);
               const PropertyValue value = type ? model.PropertyModel().RawGet(*type, entity.ID()) : PropertyValue();
               return value.IsPresent() &&
                      (property.value.ToString() == "Random" || value.ToString() == property.value.ToString());
           });
}

// Each thing needs a matching entity, but the cell may hold more than the entry tells, and one
// entity may match two things. An entry without things fits every cell.
bool BoardText::Entry::Fits(GridIndex index, const GridEntityModel& model) const {
    const CellEntities& entities = model.EntitiesAt(index);
    return std::all_of(things.begin(), things.end(), [&](const Thing& thing) {
        return std::any_of(entities.begin(), entities.end(),
                           [&](const GridEntity* entity) { return thing.IsLike(*entity, model); });
    });
}

const BoardText::Entry* BoardText::FindEntry(GridIndex index, const GridEntityModel& model) const {
    const Entry* best = nullptr;
    for (const Entry& entry : m_entries) {
        // More things win, and the earlier entry wins a tie. If "BoardTile" and "BoardTile, Token"
        // both fit, the second is taken; an entry without things is chosen only when no other
        // fits.
        if (entry.Fits(index, model) && (!best || entry.things.size() > best->things.size())) best = &entry;
    }
    return best;
}

std::string BoardText::Write(const GridEntityModel& model, const IGridLayout& layout) const {
    std::string picture;
    for (std::int32_t y = layout.Height() - 1; y >= 0; --y) {
        for (std::int32_t x = 0; x < layout.Width(); ++x) {
            const Entry* entry = FindEntry({x, y}, model);
            if (x > 0) picture += ' ';
            picture += entry ? entry->character : '?';
        }
        picture += '\n';
    }
    return picture;
}

// Uses the same entry as Write, so that picture and rest complement each other. When no entry
// fits, all entities of the cell are written.
std::string BoardText::WriteRest(const GridEntityModel& model, const IGridLayout& layout) const {
    std::string rest;
    for (const GridIndex index : layout.GridIndices()) {
        const Entry* entry = FindEntry(index, model);
        std::string line;
        for (const GridEntity* entity : model.EntitiesAt(index)) {
            const auto isTold = [&](const Thing& thing) { return thing.IsLike(*entity, model); };
            if (entry && std::any_of(entry->things.begin(), entry->things.end(), isTold)) continue;
            line += ' ' + entity->GridEntityTemplateID().ToString();
            // Writes every property that is present, even those that a legend entry for a similar
            // entity would name.
            for (const GridEntityPropertyType type : model.PropertyModel().RegisteredTypes()) {
                const PropertyValue value = model.PropertyModel().RawGet(type, entity->ID());
                if (value.IsPresent()) line += fmt::format(" {}={}", PropertyName(type), value.ToString());
            }
            line += ',';
        }
        // A cell that the picture tells in full gets no line. Otherwise the line ends with the
        // comma of its last entity, which is removed.
        if (line.empty()) continue;
        line.pop_back();
        rest += fmt::format("{}{}\n", index.ToString(), line);
    }
    return rest;
}

// Each line holds the name of the action type, then the entities, then details by the kind of
// record.
std::string WriteRecords(const GridResolutionStage& stage) {
    std::string records;
    for (const auto& action : stage.ChronologicalActions()) {
        records += engine::EnumName(action->ActionType());
        const auto add = [&](const GridEntity* entity) { records += entity ? ' ' + entity->ToString() : ""; };
        // These three tests are independent, as an action may implement more than one of the
        // interfaces; an entity reachable through two of them is written twice. A null entity adds
        // nothing.
        if (const auto* single = dynamic_cast<const ISingleEntityResolutionAction*>(action.get()))
            add(single->Entity());
        if (const auto* several = dynamic_cast<const IMultiEntityResolutionAction*>(action.get())) {
            for (const GridEntityPtr& entity : several->Entities()) add(entity.get());
        }
        if (const auto* collection = dynamic_cast<const ICollectionResolutionAction*>(action.get())) {
            for (const auto& entry : collection->CollectionData()) add(entry->Entity());
        }
        // Here the first matching type decides, so a record gets the details of one kind at most.
        // Records of other kinds end after their entities.
        if (const auto* move = dynamic_cast<const EntityMovementData*>(action.get())) {
            records += fmt::format(" by {} {}", move->offset.ToString(), engine::EnumName(move->cause));
        } else if (const auto* spawn = dynamic_cast<const EntitySpawnData*>(action.get())) {
            // Only the first cell of the spawned entity is written, so its list of cells must not
            // be empty.
            records += fmt::format(" {} {}", spawn->entityData.TemplateID(),
                                   spawn->entityData.GridIndices().front().ToString());
            for (const auto& property : spawn->entityData.Properties())
                records += fmt::format(" {}={}", property.type, property.stringValue);
        } else if (const auto* transform = dynamic_cast<const EntityTransformedData*>(action.get())) {
            records += fmt::format(" into {}", transform->transformData.TemplateID());
            for (const auto& property : transform->transformData.Properties())
                records += fmt::format(" {}={}", property.type, property.stringValue);
        } else if (const auto* damage = dynamic_cast<const GridDamageData*>(action.get())) {
            for (const GridIndex index : damage->damagedIndices) records += ' ' + index.ToString();
        }
        records += '\n';
    }
    return records;
}

}  // namespace Velmora::Grid
