/*
 * Files the player's transactions under free seconds, finds them again by type, and adds two
 * computed durations to a session's JSON.
 */
#include "core/persistence/savemodels/account_models.h"

#include "core/utils/log_utils.h"

namespace Velmora {

void PlayerBehaviourDataModel::AddTransaction(DateTime time, const std::string& type, const std::string& data) {
    // emplace leaves a taken key alone, so with 12:00:05 and 12:00:06 taken the entry lands on
    // 12:00:07. When all 100 seconds up to 12:01:44 are taken, it is dropped with an error in the
    // log.
    for (int i = 0; i < k_maxFindSlotLoopTime; ++i, time += std::chrono::seconds(1)) {
        if (m_transactions.emplace(time, TransactionDataModel{type, data}).second) return;
    }
    LogUtils::ErrorLog(fmt::format("[PlayerBehaviour] Couldn't find a slot for {} - {} after {} iterations",
                                   time.ToText(), type, k_maxFindSlotLoopTime));
}

std::vector<std::pair<DateTime, TransactionDataModel>> PlayerBehaviourDataModel::GetTransactionsByType(
    const std::string& type) const {
    std::vector<std::pair<DateTime, TransactionDataModel>> found;
    for (const auto& [time, transaction] : m_transactions) {
        if (transaction.Type == type) found.emplace_back(time, transaction);
    }
    return found;
}

}  // namespace Velmora

namespace engine {

void JsonConverter<Velmora::SessionData>::Read(Velmora::SessionData& value, const JsonValue& json, JsonReader& reader) {
    reader.ReadFields(&value, TypeOf<Velmora::SessionData>(), json);
}

void JsonConverter<Velmora::SessionData>::Write(const Velmora::SessionData& value, JsonValue& json,
                                                JsonWriter& writer) {
    writer.WriteFields(&value, TypeOf<Velmora::SessionData>(), json);
    // A session from 10:00 to 10:05 that is written at 10:07 gets 300 here and 420 below, so the
    // second value depends on the moment of writing.
    json["SessionTime"] = value.SessionTime();
    json["TransientSessionTime"] = value.TransientSessionTime();
}

}  // namespace engine
