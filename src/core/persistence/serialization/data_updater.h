#pragma once

#include <algorithm>
#include <functional>
#include <utility>
#include <vector>

namespace Velmora {

// Rewrites saved records of one version into the next.
template <class SaveModel>
struct VersionedDataUpdater {
    int TargetVersion;  // of the records that it takes
    std::function<SaveModel(SaveModel)> Update;
};

// A chain of updaters that carries a saved record, which has a `Version`, from any older form to the present one.
template <class SaveModel>
class DataUpdater {
public:
    explicit DataUpdater(std::vector<VersionedDataUpdater<SaveModel>> updaters = {}) : m_updaters(std::move(updaters)) {
        std::ranges::stable_sort(m_updaters, {}, &VersionedDataUpdater<SaveModel>::TargetVersion);
    }

    SaveModel Update(SaveModel model) const {
        for (const auto& updater : m_updaters) {
            if (updater.TargetVersion == model.Version) model = updater.Update(std::move(model));
        }
        return model;
    }

private:
    std::vector<VersionedDataUpdater<SaveModel>> m_updaters;
};

}  // namespace Velmora
