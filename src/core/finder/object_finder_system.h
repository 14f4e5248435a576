#pragma once

#include <string>
#include <vector>

#include "core/finder/object_request.h"
#include "core/services/update_controller.h"
#include "engine/base/container.h"

namespace Velmora {

// Brings those who look for objects on the screen together with the objects, which come and go as scenes load and views
// are rebuilt. Objects with an identifier announce themselves; names in the scene are searched for once a frame.
class ObjectFinderSystem : public engine::Tracked, public engine::IDisposable {
public:
    explicit ObjectFinderSystem(UpdateController& updateController);
    ~ObjectFinderSystem() override { Dispose(); }
    void Dispose() override;

    // Looks for the object at once, and goes on until the request is removed.
    void AddRequest(ObjectRequest& request);
    // False when it was not there.
    bool RemoveRequest(ObjectRequest& request);
    void Update() { PollSceneObjectRequests(); }

    void OnObjectIdentifierBecomesAvailable(ObjectIdentifier& identifier);
    void OnObjectIdentifierBecomesUnavailable(ObjectIdentifier& identifier);

private:
    using Requests = std::vector<engine::Ref<ObjectRequest>>;
    using RequestMap = engine::OrderedMap<std::string, Requests>;

    RequestMap& MapFor(const ObjectRequest& request) {
        return request.InScene() ? m_inSceneObjectRequests : m_objectIdentifierRequests;
    }
    // Copies, since listeners may add and remove requests.
    static Requests Snapshot(const RequestMap& map, const std::string& key);
    void PollObjectReferenceRequest(ObjectRequest& request);
    static bool PollInSceneObjectRequest(ObjectRequest& request);
    static void PollInSceneObjectRequestList(const Requests& requests, bool mustSynchronize);
    void PollSceneObjectRequests();

    // In order of registration.
    engine::OrderedMap<std::string, std::vector<ObjectIdentifier*>> m_availableObjectIdentifiers;
    RequestMap m_objectIdentifierRequests;
    RequestMap m_inSceneObjectRequests;
    engine::Ref<UpdateController> m_updateController;
};

}  // namespace Velmora
