/*
 * Keeps an event's news in two saved maps, pending and consumed. News enters as pending and moves
 * to consumed when it has been dealt with; a consumed id stays there and keeps the same news from
 * coming again. The saved data is fetched anew in each method, and only consuming asks for a save.
 */
#include "events/live/course/inbox_module.h"

namespace Velmora {

void InboxModule::AddNotification(const std::string& id, const std::string& type) const {
    SavedDataNotificationInbox& saved = m_saved();
    if (id.empty() || type.empty() || saved.ConsumedNotifications.contains(id)) return;
    saved.PendingNotifications.emplace(id, Notification{id, type});
}

std::vector<Notification> InboxModule::GetPendingNotifications(std::string_view type) const {
    std::vector<Notification> found;
    for (const auto& [id, notification] : m_saved().PendingNotifications) {
        if (type.empty() || notification.Type == type) found.push_back(notification);
    }
    return found;
}

std::vector<Notification> InboxModule::GetConsumedNotifications() const {
    std::vector<Notification> found;
    for (const auto& [id, notification] : m_saved().ConsumedNotifications) found.push_back(notification);
    return found;
}

void InboxModule::ConsumeNotification(const std::string& id) const {
    SavedDataNotificationInbox& saved = m_saved();
    const Notification* pending = saved.PendingNotifications.Find(id);
    if (!pending) return;
    // Copied before the erase, because the pointer leads into the map that loses the entry.
    saved.ConsumedNotifications.emplace(id, *pending);
    saved.PendingNotifications.erase(id);
    m_noteChange();
}

void InboxModule::ConsumeAllNotifications(std::string_view type) const {
    // Walks over a copy, since each call erases from the pending map.
    for (const Notification& notification : GetPendingNotifications(type)) ConsumeNotification(notification.Id);
}

}  // namespace Velmora
