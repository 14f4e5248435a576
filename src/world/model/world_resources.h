#pragma once

#include <string>
#include <vector>

#include "engine/base/json_mapping.h"
#include "world/model/entry_list.h"

// What the places of the world can show: which picture belongs to which choice.

namespace Velmora {

// One thing that a place can show. resourceID is the path of its art below "WORLD/ASSETS/PLOTS".
struct WorldBuilderResourceData {
    std::string dataID;
    std::string resourceID;
    std::string unlockCriteria;

    DESCRIBE(WorldBuilderResourceData, (), dataID, resourceID, unlockCriteria)
};

struct WorldBuilderResourceDataLibrary {
    EntryList<&WorldBuilderResourceData::dataID> resourceData;

    DESCRIBE(WorldBuilderResourceDataLibrary, (), resourceData)
};

// What one place shows for one option.
struct WorldBuilderNodeOption {
    std::string nodeOptionID;
    std::string worldBuilderResourceDataID;

    DESCRIBE(WorldBuilderNodeOption, (), nodeOptionID, worldBuilderResourceDataID)
};

struct WorldBuilderNodeOptionLibrary {
    EntryList<&WorldBuilderNodeOption::nodeOptionID> optionData;

    DESCRIBE(WorldBuilderNodeOptionLibrary, (), optionData)
};

// What a choice puts on the places of its group: the first node option on the first place, and so on.
struct WorldBuilderOption {
    std::string optionID;  // the choice's id
    std::vector<std::string> worldBuilderNodeIDList;

    DESCRIBE(WorldBuilderOption, (), optionID, worldBuilderNodeIDList)
};

struct WorldBuilderOptionLibrary {
    EntryList<&WorldBuilderOption::optionID> Options;

    DESCRIBE(WorldBuilderOptionLibrary, (), Options)
};

}  // namespace Velmora
