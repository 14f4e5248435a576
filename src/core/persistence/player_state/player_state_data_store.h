#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "core/persistence/datastores/data_store_base.h"
#include "core/persistence/json/json.h"
#include "core/persistence/player_state/progress_mark.h"
#include "core/persistence/serialization/save_document.h"
#include "engine/base/storage/late_text.h"

namespace Velmora {

// The player's save on this device, and what is known of the backend's copy of it.
struct PlayerStateData {
    bool SavedWhileOffline = false;
    engine::LateText Data;        // the save document as JSON
    std::string Etag;             // the backend's tag of the copy that it confirmed last
    std::uint64_t UpdatedAt = 0;  // Unix seconds
    ProgressMark Common;          // of the save that this device and the backend had in common last
    // The number of the save that was sent first, while no tag is known. Its answer may have been lost.
    std::uint64_t FirstUpload = 0;

    // Brought up to the present version. Throws engine::DataError when it is damaged.
    PlayerDataObj Document() const {
        return PlayerStateSaveVersionUtils::ReadDocument(engine::ParseJson(Data.Get(), "the save document"));
    }
    // Unknown when the document is of no use here.
    ProgressMark Mark() const {
        try {
            return IsTooNew() ? ProgressMark() : ProgressMark::Of(Document());
        } catch (const engine::DataError&) { return {}; }
    }
    // Then nothing else of the document may be relied on.
    bool IsTooNew() const {
        const auto json = engine::ParseJson(Data.Get(), "the save document");
        const auto version = json.is_object() ? json.find("m_version") : json.end();
        return version != json.end() && version->is_number_integer() &&
               version->get<std::int64_t>() > PlayerStateSaveVersionUtils::k_currentSaveVersion;
    }
    // A file with a damaged document is no whole version: the store falls back on the one before.
    void AfterRead() const {
        if (!IsTooNew()) Document();
    }

    DESCRIBE(PlayerStateData, (), SavedWhileOffline, Data, Etag, UpdatedAt, Common, FirstUpload)
};

class PlayerStateDataStore : public DataStoreBase {
public:
    static constexpr const char* k_typeName = "Velmora.GameManager.PlayerState.PlayerStateDataStore";
    static constexpr bool k_isIrreplaceable = true;

    const std::optional<PlayerStateData>& PlayerState() const { return m_playerState; }
    void SetPlayerState(PlayerStateData state) {
        // Comparing would make a text that only the worker needs.
        m_playerState = std::move(state);
        PropertyChanged(*this, "PlayerState");
    }
    void AfterRead() const {
        if (!m_playerState) throw engine::DataError("the player's save is missing in its file");
    }

private:
    std::optional<PlayerStateData> m_playerState;

    DESCRIBE(PlayerStateDataStore, (), m_playerState)
};

}  // namespace Velmora
