/*
 * Answers questions about layers and forbidden combinations by searching the lists from front to
 * back, without changing anything.
 */
#include "match3/editor/entity_layers_data.h"

#include <algorithm>

namespace Velmora::LevelEditor {

namespace {

bool Contains(const std::vector<SharedText>& list, SharedText text) {
    return std::find(list.begin(), list.end(), text) != list.end();
}

}  // namespace

bool EntityLayersData::IsToken(SharedText templateID) const {
    return std::any_of(layers.begin(), layers.end(),
                       [&](const Layer& layer) { return layer.isOfTokens && Contains(layer.entries, templateID); });
}

// One layer must hold both, so an id that no layer lists doesn't even share a layer with itself.
bool EntityLayersData::InSameLayer(SharedText first, SharedText second) const {
    return std::any_of(layers.begin(), layers.end(), [&](const Layer& layer) {
        return Contains(layer.entries, first) && Contains(layer.entries, second);
    });
}

std::optional<SharedText> EntityLayersData::FindConflict(SharedText templateID,
                                                         const std::vector<SharedText>& others) const {
    for (const auto& combination : forbiddenCombinations) {
        if (!Contains(combination, templateID)) continue;
        // The order of the combination decides: for {A, B, C}, templateID A and others {C, B}, the
        // answer is B. A itself would be reported too if the others held it.
        for (const SharedText member : combination) {
            if (Contains(others, member)) return member;
        }
    }
    return std::nullopt;
}

}  // namespace Velmora::LevelEditor
