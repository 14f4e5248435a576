#pragma once

#include <memory>
#include <string>

#include "backend/services/progress/gm_player_state_service.h"
#include "events/live/saved/event_saved_data.h"

namespace Velmora {

// What the player has done in all live events. It lies in his save, and so comes along to his other devices.
class EventsPlayerState : public IPlayerStateProvider {
public:
    // Events that are gone may come back, and mustn't pay their gifts again. So many of them are remembered.
    static constexpr std::size_t k_rememberedEvents = 100;

    std::string Name() const override { return "EventsPlayerState"; }
    void Initialise() override { Clear(); }
    engine::JsonValue GetStateData() override;
    void LoadStateData(const engine::JsonValue* data) override;
    void Clear() override;

    // Counts until another save is loaded, or the event is forgotten.
    std::shared_ptr<EventSavedData> GetOrCreateEventData(const std::string& eventId) {
        auto& data = m_eventData[eventId];
        if (!data) data = std::make_shared<EventSavedData>();
        return data;
    }
    // Forgets the oldest of those that isListed doesn't know, if there are too many.
    template <class IsListed>
    void PurgeUnreferencedData(IsListed isListed) {
        std::vector<std::string> gone;
        for (const auto& [id, data] : m_eventData) {
            if (!isListed(id)) gone.push_back(id);
        }
        for (std::size_t i = 0; i + k_rememberedEvents < gone.size(); ++i) m_eventData.erase(gone[i]);
    }

    // Grows whenever another save takes the place of what was here.
    int Generation() const { return m_generation; }

private:
    engine::OrderedMap<std::string, std::shared_ptr<EventSavedData>> m_eventData;
    int m_generation = 0;
};

}  // namespace Velmora
