#pragma once

#include <string>

#include "core/persistence/json/naming.h"
#include "engine/base/json_mapping.h"
#include "engine/base/ordered_map.h"

namespace Velmora {

// Saved models in their JSON form, by the models' saved names.
using SavedModelMap = engine::OrderedMap<std::string, engine::JsonValue>;

// What every save document has room for: blocks of other services, by the services' names.
struct PlayerState {
    SavedModelMap internalData;

    DESCRIBE(PlayerState, (), internalData)
};

// The whole save of a player.
struct PlayerDataObj : PlayerState {
    using Naming = DeclaredNames;

    std::string m_data;  // held everything in version 1
    SavedModelMap m_typesDictionary;
    std::string m_playerID;
    std::string m_deviceID;  // of the device that wrote it
    int m_version = 0;

    static constexpr const char* k_saveNumber = "SaveNumber";
    // How long the row of saves is that ends with this one; 0 when nobody counted. Lies among the internal data.
    std::uint64_t SaveNumber() const;
    void SetSaveNumber(std::uint64_t number);

    DESCRIBE(PlayerDataObj, (PlayerState), m_data, m_typesDictionary, m_playerID, m_deviceID, m_version)
};

// Brings save documents of older versions to the present one.
class PlayerStateSaveVersionUtils {
public:
    static constexpr int k_currentSaveVersion = 2;

    // The document brought up to the present version. Throws engine::DataError when it is damaged. The backend gives
    // new players one without any model; a list of models that isn't there is nobody's.
    static PlayerDataObj ReadDocument(const engine::JsonValue& json);
    // True when the document was older and has been brought up to date. One of a later version stays as it is, with a
    // warning; it must not be written over.
    static bool TryForceUpdateSaveDataVersion(PlayerDataObj& document);
    static bool IsTooNew(const PlayerDataObj& document) { return document.m_version > k_currentSaveVersion; }

private:
    static void UpdateSaveDataFromV1ToV2(PlayerDataObj& document);
};

}  // namespace Velmora
