/*
 * Draws localised texts from a bag of indices that is refilled only when it is empty, so each key
 * comes once per round. A new round knows nothing of the last, so it may begin with the text just
 * shown.
 */
#include "ui/text/random_text_selector.h"

#include <algorithm>
#include <numeric>

#include "engine/base/random.h"
#include "ui/text/localisation_utils.h"

namespace Velmora::UI {

RandomTextSelector::RandomTextSelector(const std::vector<std::string>& keys) {
    for (const std::string& key : keys) {
        if (!key.empty() && std::ranges::find(m_masterKeyList, key) == m_masterKeyList.end())
            m_masterKeyList.push_back(key);
    }
}

std::string RandomTextSelector::GetNextRandomLocalisedText() {
    if (m_masterKeyList.empty()) return {};
    if (m_availableSelectionIndices.empty()) {
        m_availableSelectionIndices.resize(m_masterKeyList.size());
        std::iota(m_availableSelectionIndices.begin(), m_availableSelectionIndices.end(), 0);
    }
    const auto drawn = m_availableSelectionIndices.begin() +
                       engine::Random::Range(0, static_cast<int>(m_availableSelectionIndices.size()));
    // The reference points into the key list, not into the bag, so erasing the drawn index leaves
    // it valid.
    const std::string& key = m_masterKeyList[*drawn];
    m_availableSelectionIndices.erase(drawn);
    return LocalisationUtils::GetLocalisedTextFromKey(key);
}

}  // namespace Velmora::UI
