#pragma once

#include <initializer_list>
#include <string>
#include <vector>

#include "core/input/input_service.h"
#include "core/utils/callback.h"

namespace Velmora {

// Calls each receiver for the keys it asked for, so that nobody has to sift through all of them.
class KeyboardListener {
public:
    using Receiver = Callback<const std::string& /* key */>;

    explicit KeyboardListener(InputService& inputService);

    // listener.RegisterCallbackForKey({this, &LanguageSwitch::OnKey}, "F");
    void RegisterCallbackForKey(const Receiver& receiver, const std::string& key);
    void DeregisterCallbackForKey(const Receiver& receiver, const std::string& key);
    void RegisterCallbackForKeys(const Receiver& receiver, const std::vector<std::string>& keys);
    void DeregisterCallbackForKeys(const Receiver& receiver, const std::vector<std::string>& keys);

    void OnKeyPressed(const std::string& key);

private:
    struct Entry {
        Receiver receiver;
        std::set<std::string> keys;
    };
    Entry* Find(const Receiver& receiver);

    std::vector<Entry> m_receiverTable;  // in the order of first registration
};

}  // namespace Velmora
