#include "core/persistence/serialization/serialization_service.h"

#include "core/persistence/savemodels/account_models.h"
#include "core/persistence/savemodels/economy_models.h"
#include "core/persistence/savemodels/event_models.h"
#include "core/persistence/savemodels/level_progress_models.h"
#include "core/persistence/savemodels/story_progress_models.h"
#include "core/persistence/serialization/data_updater.h"
#include "core/utils/log_utils.h"

namespace Velmora {

using engine::JsonReader;
using engine::JsonValue;

namespace {

constexpr std::string_view k_damaged = " (damaged)";

// The saved form of the tasks' states, the only one that can be carried from version to version.
struct TaskProgressSaveModel {
    int Version = 1;
    std::vector<TaskStateModel> Tasks;

    DESCRIBE(TaskProgressSaveModel, (), Version, Tasks)
};

struct CachedProgressSaveModel {
    SavedModelMap SerializedDataModels;
    SavedVersion<1> Version;

    DESCRIBE(CachedProgressSaveModel, (), SerializedDataModels, Version)
};

}  // namespace

SerializationService::SerializationService() {
    RegisterCachedProgress();
    Register<CachedTaskManagerView>();
    Register<CaseProgressModel>();
    Register<ChapterProgressModel>();
    Register<EpisodeProgressModel>();
    Register<MatchThreeLevelsProgressModel>();
    Register<HiddenObjectLevelsProgressModel>();
    Register<HOGUnseenProgressModel>();
    RegisterTaskProgress();
    Register<SeenByUserProgressModel>();
    Register<WorldBuilderProgressModel>();
    Register<TutorialProgressModel>();
    Register<AnalyticsDataModel>();
    Register<SessionDataModel>();
    Register<IAPUserData>();
    Register<TriggerableEventUserData>();
    Register<AdsDataModel>();
    Register<SocialLoginModel>();
    Register<PlayerProfileDataModel>();
    Register<OnboardingModel>();
    Register<MatchBackgroundModel>();
    Register<FakeLeaderboardCacheModel>();
    Register<RateUsDataModel>();
    Register<PlayerLivesStatusModel>();
    Register<EnergyStatusModel>();
    Register<PlayerBehaviourDataModel>();
    Register<VaultUserData>();
    Register<DailyRewardDataModel>();
    Register<RewardAdDataModel>();
    Register<ServerSyncedTimeServiceDataModel>();
    Register<EoCLeagueModel>();
    Register<LeaderboardModel>();
    Register<UnlockableDataModel>();
    Register<WorldBuilderPendingChoicesModel>();
    Register<EventCurrencyProgressModel>();
    Register<SeasonPassProgressModel>();
    Register<UnlimitedInventoryTrackerDataModel>();
    Register<Match3LevelStatsDataModel>();
}

template <class Model>
void SerializationService::Register() {
    m_serializers[engine::TypeName<Model>()] = {
        [] { return std::make_shared<Model>(); },
        [](const IDataModel& model) { return engine::ToJson(static_cast<const Model&>(model)); },
        [](IDataModel& model, const JsonValue& saved, JsonReader& reader) {
            reader.Read(static_cast<Model&>(model), saved);
        }};
}

void SerializationService::RegisterTaskProgress() {
    // When the saved form changes, its updaters go in here.
    const DataUpdater<TaskProgressSaveModel> updater;
    m_serializers[engine::TypeName<TaskProgressModel>()] = {
        [] { return std::make_shared<TaskProgressModel>(); },
        [](const IDataModel& model) {
            const auto& tasks = static_cast<const TaskProgressModel&>(model).Tasks;
            return engine::ToJson(TaskProgressSaveModel{1, {tasks.begin(), tasks.end()}});
        },
        [updater](IDataModel& model, const JsonValue& saved, JsonReader& reader) {
            TaskProgressSaveModel saveModel;
            reader.Read(saveModel, saved);
            auto& tasks = static_cast<TaskProgressModel&>(model).Tasks;
            for (TaskStateModel& task : updater.Update(std::move(saveModel)).Tasks) tasks.Add(std::move(task));
        }};
}

void SerializationService::RegisterCachedProgress() {
    m_serializers[engine::TypeName<CachedProgressModelProvider>()] = {
        [] { return std::make_shared<CachedProgressModelProvider>(); },
        [this](const IDataModel& model) {
            CachedProgressSaveModel saveModel;
            for (const auto& [name, cached] :
                 static_cast<const CachedProgressModelProvider&>(model).CachedProgressModels()) {
                if (auto saved = Serialize(*cached)) saveModel.SerializedDataModels[name] = std::move(*saved);
            }
            return engine::ToJson(saveModel);
        },
        [this](IDataModel& model, const JsonValue& saved, JsonReader& reader) {
            CachedProgressSaveModel saveModel;
            reader.Read(saveModel, saved);
            // A snapshot that is lost is taken anew, so what does not read is dropped.
            for (const auto& cached : ConvertFromSerializedFormat(saveModel.SerializedDataModels).models) {
                static_cast<CachedProgressModelProvider&>(model).CacheProgressModel(*cached);
            }
        }};
}

std::shared_ptr<IDataModel> SerializationService::Read(const Serializer& serializer, const JsonValue& saved,
                                                       JsonReader& reader) {
    auto model = serializer.make();
    try {
        serializer.deserialize(*model, saved, reader);
    } catch (const std::exception& error) { reader.Problem(error.what()); }
    return model;
}

std::vector<std::shared_ptr<IDataModel>> SerializationService::MakeNewModels() const {
    std::vector<std::shared_ptr<IDataModel>> models;
    for (const auto& [name, serializer] : m_serializers) models.push_back(serializer.make());
    return models;
}

SavedModelMap SerializationService::ConvertToSerializableFormat(const GameDataModelProvider::DataModelMap& models,
                                                                const SavedModelMap& unknownEntries) const {
    SavedModelMap entries;
    for (const auto& [key, model] : models) {
        if (auto saved = Serialize(*model)) entries[model->SavedName()] = std::move(*saved);
    }
    entries.insert(unknownEntries.begin(), unknownEntries.end());
    return entries;
}

SerializationService::Converted SerializationService::ConvertFromSerializedFormat(const SavedModelMap& entries) const {
    Converted converted;
    for (const auto& [name, saved] : entries) {
        const Serializer* serializer = m_serializers.Find(name);
        if (!serializer) {
            converted.unknownEntries.emplace(name, saved);
            continue;
        }
        JsonReader reader(name);
        auto model = Read(*serializer, saved, reader);
        if (reader.HasProblems()) {
            // What could be read counts; the entry itself stays in the save under a name of its own.
            reader.LogProblems();
            converted.unknownEntries[name + std::string(k_damaged)] = saved;
        }
        converted.models.push_back(std::move(model));
    }
    return converted;
}

std::optional<JsonValue> SerializationService::Serialize(const IDataModel& model) const {
    const Serializer* serializer = m_serializers.Find(model.SavedName());
    return serializer ? std::optional(serializer->getSerializableObject(model)) : std::nullopt;
}

std::shared_ptr<IDataModel> SerializationService::DeserializeDataModel(const std::string& savedName,
                                                                       const JsonValue& saved) const {
    const Serializer* serializer = m_serializers.Find(savedName);
    if (!serializer) return nullptr;
    JsonReader reader(savedName);
    auto model = Read(*serializer, saved, reader);
    if (!reader.HasProblems()) return model;
    LogUtils::ErrorLog("Impossible to deserialise correctly, returning null. Data: " + engine::FormatJson(saved));
    return nullptr;
}

}  // namespace Velmora
