#pragma once

#include <memory>

#include "core/persistence/serialization/data_model.h"
#include "engine/base/ordered_map.h"

namespace Velmora {

// Snapshots of other models, one of each type, to compare the present with what the player saw last.
class CachedProgressModelProvider : public DataModel<CachedProgressModelProvider> {
public:
    using Models = engine::OrderedMap<std::string, std::shared_ptr<const IDataModel>>;  // by the models' saved names

    void CacheProgressModel(const IDataModel& model) { m_cachedProgressModels[model.SavedName()] = model.Clone(); }
    // None when there is no snapshot of exactly this type.
    template <class Model>
    const Model* TryGet() const {
        const auto* model = m_cachedProgressModels.Find(engine::TypeName<Model>());
        return model ? static_cast<const Model*>(model->get()) : nullptr;
    }
    const Models& CachedProgressModels() const { return m_cachedProgressModels; }

private:
    Models m_cachedProgressModels;
};

}  // namespace Velmora
