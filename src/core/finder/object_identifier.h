#pragma once

#include <string>

#include "core/finder/object_finder_system.h"
#include "engine/scene/component.h"

namespace Velmora {

// Makes an object findable by a key while it is there, for tutorials and tests that point at it.
class ObjectIdentifier : public engine::Component {
public:
    const std::string& Key() const { return m_key; }
    // Views that show many things with one template name each of them.
    void ChangeKey(const std::string& key);

    void RegisterWithSystem();
    void DeregisterFromSystem();

protected:
    void OnEnabled() override { RegisterWithSystem(); }
    void OnStart() override { RegisterWithSystem(); }
    void OnDisabled() override { DeregisterFromSystem(); }

private:
    std::string m_key;
    engine::Inject<ObjectFinderSystem> m_system;
    bool m_registeredWithSystem = false;

    DESCRIBE(ObjectIdentifier, (engine::Component), m_key)
};

}  // namespace Velmora
