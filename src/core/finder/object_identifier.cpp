/*
 * Reports this component to the ObjectFinderSystem under its key, with a flag that keeps it from
 * being reported twice.
 */
#include "core/finder/object_identifier.h"

namespace Velmora {

REGISTER_COMPONENT(ObjectIdentifier);

void ObjectIdentifier::RegisterWithSystem() {
    if (m_registeredWithSystem || !m_system) return;
    m_system->OnObjectIdentifierBecomesAvailable(*this);
    m_registeredWithSystem = true;
}

void ObjectIdentifier::DeregisterFromSystem() {
    if (!m_registeredWithSystem || !m_system) return;
    m_system->OnObjectIdentifierBecomesUnavailable(*this);
    m_registeredWithSystem = false;
}

void ObjectIdentifier::ChangeKey(const std::string& key) {
    // Must come before the new key is set, since the system looks the identifier up under its
    // current key.
    DeregisterFromSystem();
    m_key = key;
    RegisterWithSystem();
}

}  // namespace Velmora
