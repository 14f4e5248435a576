#pragma once

#include <memory>
#include <set>
#include <string>

#include "core/utils/date_time.h"
#include "engine/base/json_mapping.h"
#include "engine/base/ordered_map.h"

namespace Velmora {

// What the player has done in one live event, a record for each purpose. A type of event brings records of its own:
//
//     struct RegattaSavedData {
//         static constexpr const char* k_name = "RegattaSavedData";
//         int boatsSeen = 0;
//         DESCRIBE(RegattaSavedData, (), boatsSeen)
//     };
//     event.GetSavedDataOfType<RegattaSavedData>().boatsSeen++;
class EventSavedData {
public:
    EventSavedData() = default;
    // As Serialise wrote it.
    explicit EventSavedData(const engine::JsonValue& saved);

    // Made when it is first asked for. Valid until another save is loaded.
    template <class T>
    T& GetSavedDataOfType() {
        // Asked for many times a second: mostly it is there.
        Record* const known = m_data.Find(T::k_name);
        Record& record = known ? *known : m_data[T::k_name];
        if (!record.object) {
            auto object = std::make_shared<T>();
            engine::JsonReader reader(T::k_name);
            if (!record.stored.is_null()) reader.Read(*object, std::exchange(record.stored, nullptr)).LogProblems();
            record.object = std::move(object);
            record.write = [](const void* written) { return engine::ToJson(*static_cast<const T*>(written)); };
        }
        return *static_cast<T*>(record.object.get());
    }
    // Records that nobody has asked for go back as they came, also those that only another version of the game knows.
    engine::JsonValue Serialise() const;

private:
    struct Record {
        engine::JsonValue stored;
        std::shared_ptr<void> object;
        engine::JsonValue (*write)(const void* written) = nullptr;
    };
    engine::OrderedMap<std::string, Record> m_data;
};

// --- records of every event

struct SavedDataCompletedGoal {
    static constexpr const char* k_name = "CompletedGoals";
    std::set<std::string> CompletedGoals;
    DESCRIBE(SavedDataCompletedGoal, (), CompletedGoals)
};
struct SavedDataCollectedItems {
    static constexpr const char* k_name = "CollectedItems";
    engine::OrderedMap<std::string, int> CollectedItems;
    DESCRIBE(SavedDataCollectedItems, (), CollectedItems)
};
struct SavedDataRewards {
    static constexpr const char* k_name = "Rewards";
    std::set<std::string> Claimable, Claimed;
    DESCRIBE(SavedDataRewards, (), Claimable, Claimed)
};
struct SavedDataEvent {
    static constexpr const char* k_name = "Event";
    DateTime TerminationTime;  // when the backend took the news of the event's end
    DESCRIBE(SavedDataEvent, (), TerminationTime)
};

}  // namespace Velmora
