#pragma once

#include <optional>
#include <string>
#include <vector>

#include "board/model/shared_text.h"

namespace Velmora::LevelEditor {

using Grid::SharedText;

// Which pieces can lie in one cell: those of one layer take each other's place, and forbidden combinations never meet.
struct EntityLayersData {
    static constexpr const char* k_entityLayersFilePath = "LevelEditorEntityLayers";

    struct Layer {
        std::string name;
        std::vector<SharedText> entries;
        bool isOfTokens = false;  // level files list these among their tokens

        DESCRIBE(Layer, (), name, entries, isOfTokens)
    };
    std::vector<Layer> layers;
    std::vector<std::vector<SharedText>> forbiddenCombinations;

    bool IsToken(SharedText templateID) const;
    bool InSameLayer(SharedText first, SharedText second) const;
    // The first of the others that this one must not meet, or none.
    std::optional<SharedText> FindConflict(SharedText templateID, const std::vector<SharedText>& others) const;

    DESCRIBE(EntityLayersData, (), layers, forbiddenCombinations)
};

}  // namespace Velmora::LevelEditor
