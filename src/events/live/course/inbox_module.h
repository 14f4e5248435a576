#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "backend/transport/wire_record.h"
#include "engine/base/ordered_map.h"

namespace Velmora {

// Something that has happened in an event: a goal was reached, or the event began.
struct Notification {
    static constexpr WireRules k_wire{.required = "*"};

    static constexpr const char* k_eventLoading = "event-loading";
    static constexpr const char* k_eventAnnouncing = "event-announcing";
    static constexpr const char* k_eventStarted = "event-started";
    static constexpr const char* k_eventEnding = "event-ended";
    static constexpr const char* k_goalComplete = "goal-complete";
    static constexpr const char* k_rewardClaimable = "reward-claimable";
    static constexpr const char* k_rewardClaimed = "reward-claimed";

    std::string Id, Type;
    DESCRIBE(Notification, (), Id, Type)
};

struct SavedDataNotificationInbox {
    static constexpr const char* k_name = "NotificationInbox";
    engine::OrderedMap<std::string, Notification> PendingNotifications, ConsumedNotifications;
    DESCRIBE(SavedDataNotificationInbox, (), PendingNotifications, ConsumedNotifications)
};

// News of a live event for whoever shows them to the player. Each comes once in the event's whole life.
class InboxModule {
public:
    // The first finds the saved news, which another save may replace. The second asks for a save.
    InboxModule(std::function<SavedDataNotificationInbox&()> saved, std::function<void()> noteChange)
        : m_saved(std::move(saved)), m_noteChange(std::move(noteChange)) {}

    void AddNotification(const std::string& id, const std::string& type) const;
    bool HasPendingNotifications() const { return !m_saved().PendingNotifications.empty(); }
    // Of all types, unless one is named.
    std::vector<Notification> GetPendingNotifications(std::string_view type = {}) const;
    std::vector<Notification> GetConsumedNotifications() const;

    void ConsumeNotification(const std::string& id) const;
    void ConsumeAllNotifications(std::string_view type = {}) const;

private:
    std::function<SavedDataNotificationInbox&()> m_saved;
    std::function<void()> m_noteChange;
};

}  // namespace Velmora
