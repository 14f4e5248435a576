/*
 * Turns cached model snapshots into their saved form and back, and registers both directions under
 * the provider's type name.
 */
#include "core/persistence/savemodels/cached_progress_model_provider.h"

#include "core/persistence/serialization/serialization_service.h"

namespace Velmora {

using engine::JsonReader;
using engine::JsonValue;

namespace {

struct CachedProgressSaveModel {
    SavedModelMap SerializedDataModels;
    SavedVersion<1> Version;

    DESCRIBE(CachedProgressSaveModel, (), SerializedDataModels, Version)
};

// The snapshots are saved as the models themselves are.
JsonValue Save(const IDataModel& model) {
    CachedProgressSaveModel saveModel;
    for (const auto& [name, cached] : static_cast<const CachedProgressModelProvider&>(model).CachedProgressModels()) {
        // A model for which Serialize gives nothing is left out of the save, without an empty
        // entry in its place.
        if (auto saved = SerializationService().Serialize(*cached))
            saveModel.SerializedDataModels[name] = std::move(*saved);
    }
    return engine::ToJson(saveModel);
}

void Load(IDataModel& model, const JsonValue& saved, JsonReader& reader) {
    CachedProgressSaveModel saveModel;
    reader.Read(saveModel, saved);
    // A snapshot that is lost is taken anew, so what does not read is dropped.
    const auto converted = SerializationService().ConvertFromSerializedFormat(saveModel.SerializedDataModels);
    for (const auto& cached : converted.models) {
        // The provider stores a clone under the model's own SavedName, so the converted models may
        // go when this function ends.
        static_cast<CachedProgressModelProvider&>(model).CacheProgressModel(*cached);
    }
}

// Nothing reads this constant; it is there because its initializer registers the provider during
// static initialization.
[[maybe_unused]] const bool k_saved =
    SavedModels::Register(engine::TypeName<CachedProgressModelProvider>(),
                          {[] { return std::make_shared<CachedProgressModelProvider>(); }, Save, Load});

}  // namespace

}  // namespace Velmora
