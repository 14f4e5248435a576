/*
 * Holds two tables of boost icons by id, one for each condition, and reads both through the same
 * lookup. AfterRead goes through three known boosts and logs each icon that is missing, but
 * changes nothing, so a lookup can still come back empty later.
 */
#pragma once

#include <array>
#include <string>

#include "economy/inventory/item_information.h"
#include "engine/base/log.h"
#include "engine/base/ordered_map.h"
#include "engine/graphics/picture_library.h"

namespace Velmora::UI {

// The icons of the boosts that are chosen before a level, for when they can be had and when they can't.
struct BoostsIconSet {
    // Also names the settings in the error messages below.
    static constexpr const char* k_path = "Settings/BoostsIconSet";

    engine::OrderedMap<std::string, engine::SpriteRef> ActiveIcons;
    engine::OrderedMap<std::string, engine::SpriteRef> DisabledIcons;

    // None for unknown boosts.
    engine::SpriteRef GetActiveIcon(const std::string& boostId) const { return Get(ActiveIcons, boostId); }
    engine::SpriteRef GetDisabledIcon(const std::string& boostId) const { return Get(DisabledIcons, boostId); }

    void AfterRead() const {
        for (const char* id : {ItemBankTypes::k_boostM3PreGameDoubleRocket, ItemBankTypes::k_boostM3PreGameColourBomb,
                               ItemBankTypes::k_boostM3PreGameAreaBomb}) {
            // Catches a missing id as well as an id whose picture is empty, since both lookups
            // give null for either.
            if (!GetActiveIcon(id)) engine::Log::Error("{}: Active icon not found: {}", k_path, id);
            if (!GetDisabledIcon(id)) engine::Log::Error("{}: Disabled icon not found: {}", k_path, id);
        }
    }
    DESCRIBE(BoostsIconSet, (), ActiveIcons, DisabledIcons)

private:
    static engine::SpriteRef Get(const engine::OrderedMap<std::string, engine::SpriteRef>& icons,
                                 const std::string& boostId) {
        const engine::SpriteRef* icon = icons.Find(boostId);
        // Find gives a pointer into the table, null for an unknown id; callers get their own
        // reference instead.
        return icon ? *icon : nullptr;
    }
};

}  // namespace Velmora::UI
