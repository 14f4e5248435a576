/*
 * Turns parsed JSON into a save document and lifts version 1 to version 2. ReadDocument checks the
 * shape, fills the fields and hands the document to the version check, which unpacks the player id
 * and models of version 1 from the text in m_data. A later version passes through unchanged, so a
 * caller has to ask IsTooNew before writing.
 */
#include "core/persistence/serialization/save_document.h"

#include <utility>

#include "core/persistence/json/json.h"
#include "core/utils/log_utils.h"

namespace Velmora {

namespace {

// What version 1 kept as a text inside the document.
struct PlayerData {
    std::string PlayerID;
    SavedModelMap SerializedProgressModels;

    DESCRIBE(PlayerData, (), PlayerID, SerializedProgressModels)
};

}  // namespace

std::uint64_t PlayerDataObj::SaveNumber() const {
    const engine::JsonValue* number = internalData.Find(k_saveNumber);
    // Only an unsigned integer counts: -3, 4.5 or a text gives 0, like a number that is absent.
    return number && number->is_number_unsigned() ? number->get<std::uint64_t>() : 0;
}
void PlayerDataObj::SetSaveNumber(std::uint64_t number) { internalData[k_saveNumber] = number; }

PlayerDataObj PlayerStateSaveVersionUtils::ReadDocument(const engine::JsonValue& json) {
    if (!json.is_object()) throw engine::DataError("the save document: expected an object");
    auto document = Json::Deserialize<PlayerDataObj>(json, "the save document");
    // Asked of the raw JSON, since a missing list and an empty one look alike once they are in the
    // document: {} passes, null throws.
    const auto models = json.find("m_typesDictionary");
    if (document.m_version == k_currentSaveVersion && (models == json.end() || models->is_null()))
        throw engine::DataError("the save document: m_typesDictionary is missing");
    TryForceUpdateSaveDataVersion(document);
    return document;
}

bool PlayerStateSaveVersionUtils::TryForceUpdateSaveDataVersion(PlayerDataObj& document) {
    if (IsTooNew(document)) {
        LogUtils::WarningLog(fmt::format("loaded SaveData version {} is beyond our expected version {}.",
                                         document.m_version, k_currentSaveVersion));
    }
    // Version 2 leaves here without a word, version 3 after the warning above.
    if (document.m_version > 1) return false;
    if (document.m_version == 1) UpdateSaveDataFromV1ToV2(document);
    if (document.m_version != k_currentSaveVersion) {
        LogUtils::WarningLog(
            fmt::format("conversion completed on SaveData ended at version {} but our expected version is {}.",
                        document.m_version, k_currentSaveVersion));
    }
    return true;
}

void PlayerStateSaveVersionUtils::UpdateSaveDataFromV1ToV2(PlayerDataObj& document) {
    // An empty text stands for a player without id or models and is not parsed.
    auto data =
        document.m_data.empty() ? PlayerData() : Json::Deserialize<PlayerData>(document.m_data, "the save's m_data");
    document.m_playerID = std::move(data.PlayerID);
    document.m_typesDictionary = std::move(data.SerializedProgressModels);
    document.m_version = k_currentSaveVersion;
    // The fields hold the content now; left in place, it would be in the document twice.
    document.m_data.clear();
}

}  // namespace Velmora
