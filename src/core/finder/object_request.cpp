/*
 * Holds what one request asks for and the object found for it, and tells the listener of each
 * change. A loss is reported before the fields are cleared or replaced, a gain after the new ones
 * are set, so the listener can read the matching state in both calls. Destruction of the object is
 * noticed only when VerifyState runs, as it does in Available.
 */
#include "core/finder/object_request.h"

#include <stdexcept>

#include "core/finder/object_identifier.h"

namespace Velmora {

ObjectRequest::ObjectRequest(std::string_view request, IObjectRequestListener* listener) : m_listener(listener) {
    auto info = RequestUtils::ParseRequestInfoFromString(request);
    if (!info) throw std::invalid_argument("a request for an object names none");
    m_requestInfo = std::move(*info);
    constexpr char k_inScenePrefix = '@';
    m_inScene = m_requestInfo.Key.starts_with(k_inScenePrefix);
    // "@Board/Piece" leaves the key "Board/Piece", which the finder can use as a path as it
    // stands.
    if (m_inScene) m_requestInfo.Key.erase(0, 1);
}

bool ObjectRequest::Available() {
    VerifyState();
    return m_state == ResolutionState::Resolved;
}

void ObjectRequest::ResolveWithObjectIdentifier(ObjectIdentifier& identifier) {
    // The same identifier again changes nothing and raises no event.
    if (m_identifier.Get() != &identifier) Resolve(&identifier, identifier.GetObject());
}

void ObjectRequest::ResolveWithSceneObject(engine::Object& object) {
    if (m_sceneObject.Get() != &object) Resolve(nullptr, object);
}

void ObjectRequest::Resolve(ObjectIdentifier* identifier, engine::Object& object) {
    if (m_state == ResolutionState::Resolved && m_listener) m_listener->OnObjectBecomesUnavailable(*this);
    m_identifier = identifier;
    m_sceneObject = &object;
    m_positionProvider = ObjectPositionProviderFactory::CreateObjectPositionProviderForSceneObject(object);
    // Each new provider starts with defaults, so the request's parameters have to be read again.
    m_positionProvider->ParseRequest(m_requestInfo);
    m_state = ResolutionState::Resolved;
    if (m_listener) m_listener->OnObjectBecomesAvailable(*this);
}

void ObjectRequest::UnresolveObject() {
    if (m_state != ResolutionState::Resolved) return;
    if (m_listener) m_listener->OnObjectBecomesUnavailable(*this);
    m_positionProvider = nullptr;
    m_identifier = nullptr;
    m_sceneObject = nullptr;
    m_state = ResolutionState::Regressed;
}

void ObjectRequest::SynchronizeWithOtherRequest(ObjectRequest& other) {
    if (!other.Available()) return UnresolveObject();
    // Both requests must be of the same kind, since one resolved by scene name has no identifier
    // to dereference.
    if (m_inScene) ResolveWithSceneObject(*other.m_sceneObject);
    else ResolveWithObjectIdentifier(*other.m_identifier);
}

void ObjectRequest::VerifyState() {
    if (m_state == ResolutionState::Resolved && (!m_sceneObject || m_sceneObject->IsDestroyed())) UnresolveObject();
}

}  // namespace Velmora
