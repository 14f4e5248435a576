/*
 * Converts between live models and JSON entries keyed by saved name, through the serializer
 * registered for each model. Loading a save sorts its entries into models and leftovers, and the
 * caller has to pass the leftovers back on the next save for them to survive. A whole save is read
 * leniently, so a damaged entry still gives a partly filled model, while reading a single model
 * gives nothing as soon as one problem is noted.
 */
#include "core/persistence/serialization/serialization_service.h"

#include "core/utils/log_utils.h"

namespace Velmora {

using engine::JsonReader;
using engine::JsonValue;

namespace {

constexpr std::string_view k_damaged = " (damaged)";

}  // namespace

std::shared_ptr<IDataModel> SerializationService::Read(const SavedModels::Serializer& serializer,
                                                       const JsonValue& saved, JsonReader& reader) {
    auto model = serializer.make();
    try {
        // An exception ends the reading but becomes one more problem in the reader, so the model
        // comes back with what was set before it. The callers decide by HasProblems what such a
        // model is worth.
        serializer.deserialize(*model, saved, reader);
    } catch (const std::exception& error) { reader.Problem(error.what()); }
    return model;
}

std::vector<std::shared_ptr<IDataModel>> SerializationService::MakeNewModels() const {
    std::vector<std::shared_ptr<IDataModel>> models;
    for (const auto& [name, serializer] : SavedModels::All()) models.push_back(serializer.make());
    return models;
}

SavedModelMap SerializationService::ConvertToSerializableFormat(const GameDataModelProvider::DataModelMap& models,
                                                                const SavedModelMap& unknownEntries) const {
    SavedModelMap entries;
    for (const auto& [key, model] : models) {
        // The entry goes under the model's own SavedName, not the map's key, because loading looks
        // up the serializer by that name.
        if (auto saved = Serialize(*model)) entries[model->SavedName()] = std::move(*saved);
    }
    // Goes in after the fresh entries: insert skips names that are taken, so a leftover can't
    // overwrite what a live model has just written.
    entries.insert(unknownEntries.begin(), unknownEntries.end());
    return entries;
}

SerializationService::Converted SerializationService::ConvertFromSerializedFormat(const SavedModelMap& entries) const {
    Converted converted;
    for (const auto& [name, saved] : entries) {
        const SavedModels::Serializer* serializer = SavedModels::Find(name);
        if (!serializer) {
            converted.unknownEntries.emplace(name, saved);
            continue;
        }
        JsonReader reader(name);
        auto model = Read(*serializer, saved, reader);
        if (reader.HasProblems()) {
            // What could be read counts; the entry itself stays in the save under a name of its own.
            reader.LogProblems();
            // A damaged "A" gives a model and a leftover "A (damaged)", and the next save holds
            // the rewritten "A" beside the copy. With no serializer registered under the longer
            // name, later loads carry the copy along as an unknown entry.
            converted.unknownEntries[name + std::string(k_damaged)] = saved;
        }
        converted.models.push_back(std::move(model));
    }
    return converted;
}

std::optional<JsonValue> SerializationService::Serialize(const IDataModel& model) const {
    const SavedModels::Serializer* serializer = SavedModels::Find(model.SavedName());
    return serializer ? std::optional(serializer->getSerializableObject(model)) : std::nullopt;
}

std::shared_ptr<IDataModel> SerializationService::DeserializeDataModel(const std::string& savedName,
                                                                       const JsonValue& saved) const {
    const SavedModels::Serializer* serializer = SavedModels::Find(savedName);
    if (!serializer) return nullptr;
    JsonReader reader(savedName);
    auto model = Read(*serializer, saved, reader);
    if (!reader.HasProblems()) return model;
    LogUtils::ErrorLog("Impossible to deserialise correctly, returning null. Data: " + engine::FormatJson(saved));
    return nullptr;
}

}  // namespace Velmora
