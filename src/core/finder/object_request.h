#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "core/finder/object_position_provider.h"
#include "core/utils/request_utils.h"
#include "engine/scene/object.h"

namespace Velmora {

class ObjectIdentifier;
class ObjectRequest;

// Hears when a wanted object appears and when it goes. May add and remove requests meanwhile.
class IObjectRequestListener {
public:
    virtual ~IObjectRequestListener() = default;
    virtual void OnObjectBecomesAvailable(ObjectRequest& request) = 0;
    virtual void OnObjectBecomesUnavailable(ObjectRequest& request) = 0;
};

// The wish for an object on the screen, by a key and what is to be known of its place: "PlayButton?Anchor=TopCenter".
// A key with "@" in front means the name of an object in the scene, else the key of an ObjectIdentifier.
// The ObjectFinderSystem fulfils it. Belongs to whoever asks, together with the listener.
class ObjectRequest : public engine::Tracked {
public:
    enum class ResolutionState { Unresolved, Resolved, Regressed /* found once, and lost */ };

    // Throws when the text is empty or names a parameter twice.
    explicit ObjectRequest(std::string_view request, IObjectRequestListener* listener = nullptr);

    const std::string& Key() const { return m_requestInfo.Key; }
    const std::optional<StringDictionary>& Parameters() const { return m_requestInfo.Parameters; }
    bool InScene() const { return m_inScene; }
    bool Available();
    ResolutionState State() const { return m_state; }
    ObjectIdentifier* Identifier() const { return m_identifier; }
    engine::Object* SceneObject() const { return m_sceneObject; }
    // None while there is no object.
    ObjectPositionProvider* PositionProvider() const { return m_positionProvider.get(); }

    void ResolveWithObjectIdentifier(ObjectIdentifier& identifier);
    void ResolveWithSceneObject(engine::Object& object);
    void UnresolveObject();
    // Takes over what another request for the same key has found.
    void SynchronizeWithOtherRequest(ObjectRequest& other);
    bool RequestCanShareObject(const ObjectRequest& other) const {
        return Key() == other.Key() && m_inScene == other.m_inScene;
    }
    // Notices a destroyed object.
    void VerifyState();

private:
    void Resolve(ObjectIdentifier* identifier, engine::Object& object);

    bool m_inScene = false;
    engine::Ref<ObjectIdentifier> m_identifier;
    engine::Ref<engine::Object> m_sceneObject;
    ResolutionState m_state = ResolutionState::Unresolved;
    std::unique_ptr<ObjectPositionProvider> m_positionProvider;
    RequestInfo m_requestInfo;
    IObjectRequestListener* m_listener;
};

}  // namespace Velmora
