/*
 * Keeps a table of receivers, each with its set of keys, and calls those that asked for the key
 * the input service reports. Registering finds or creates the receiver's entry, and asking twice
 * for a key still brings one call. Deregistering takes out the key but leaves the entry, so a
 * receiver keeps its place in the order of calls.
 */
#include "core/input/keyboard_listener.h"

#include <algorithm>

namespace Velmora {

KeyboardListener::KeyboardListener(InputService& inputService) {
    inputService.OnKeyPressedEvent.Add(this, &KeyboardListener::OnKeyPressed);
}

KeyboardListener::Entry* KeyboardListener::Find(const Receiver& receiver) {
    const auto found = std::find_if(m_receiverTable.begin(), m_receiverTable.end(),
                                    [&receiver](const Entry& entry) { return entry.receiver == receiver; });
    // Points into the vector, so it holds only until the next entry is added.
    return found == m_receiverTable.end() ? nullptr : &*found;
}

void KeyboardListener::RegisterCallbackForKey(const Receiver& receiver, const std::string& key) {
    Entry* entry = Find(receiver);
    if (!entry) entry = &m_receiverTable.emplace_back(Entry{receiver, {}});
    entry->keys.insert(key);
}

void KeyboardListener::DeregisterCallbackForKey(const Receiver& receiver, const std::string& key) {
    if (Entry* entry = Find(receiver)) entry->keys.erase(key);
}

void KeyboardListener::RegisterCallbackForKeys(const Receiver& receiver, const std::vector<std::string>& keys) {
    for (const std::string& key : keys) RegisterCallbackForKey(receiver, key);
}

void KeyboardListener::DeregisterCallbackForKeys(const Receiver& receiver, const std::vector<std::string>& keys) {
    for (const std::string& key : keys) DeregisterCallbackForKey(receiver, key);
}

void KeyboardListener::OnKeyPressed(const std::string& key) {
    // Over a copy, since receivers may register more.
    for (const Entry& entry : std::vector<Entry>(m_receiverTable)) {
        // Asked just before the call, as an earlier receiver may have destroyed this one. One
        // deregistered meanwhile still gets this key, because the copy lists it.
        if (entry.keys.contains(key) && entry.receiver.IsAlive()) entry.receiver(key);
    }
}

}  // namespace Velmora
