/*
 * Brings requests and objects together in two ways. Requests for identifiers are settled by
 * events: an identifier that comes or goes resolves or unresolves those filed under its key.
 * Requests for scene names are polled, once when added and again at each Update, with one search
 * per key whose result is passed on to the key's other requests. Listeners called on the way may
 * change the maps, so the loops run over copies and test each reference before use.
 */
#include "core/finder/object_finder_system.h"

#include <algorithm>

#include "core/finder/object_identifier.h"
#include "engine/scene/scene.h"

namespace Velmora {

namespace {

// Depth first, a parent before its children, so the first match in tree order wins. An inactive
// object is skipped together with everything below it.
engine::Object* FindActiveBelow(const std::vector<engine::Object*>& objects, std::string_view name) {
    for (engine::Object* object : objects) {
        if (!object->IsActiveInTree()) continue;
        if (object->Name() == name) return object;
        if (engine::Object* found = FindActiveBelow(object->Children(), name)) return found;
    }
    return nullptr;
}

// Loaded scenes are searched before the kept one, so a name found in both gives the loaded scene's
// object.
engine::Object* FindActive(std::string_view name) {
    for (const auto& scene : engine::Scenes::Loaded()) {
        if (engine::Object* found = FindActiveBelow(scene->Roots(), name)) return found;
    }
    return FindActiveBelow(engine::Scenes::Kept().Roots(), name);
}

// By name, or by a path that leads from an object to a part of it.
engine::Object* FindActiveObject(std::string_view path) {
    // "Panel/List/Item" looks for an active "Panel" and hands "List/Item" to FindChild. Without a
    // slash, substr takes the whole text as the name.
    const auto slash = path.find('/');
    engine::Object* top = FindActive(path.substr(0, slash));
    if (!top || slash == path.npos) return top;
    engine::Object* part = top->FindChild(path.substr(slash + 1));
    // The search has only shown the top object to be active; the part can be switched off by
    // itself.
    return part && part->IsActiveInTree() ? part : nullptr;
}

}  // namespace

ObjectFinderSystem::ObjectFinderSystem(UpdateController& updateController) : m_updateController(&updateController) {
    updateController.RegisterCallback({this, &ObjectFinderSystem::Update});
}

// Clearing the reference makes a second call do nothing, which matters because the destructor
// calls this again after an explicit Dispose.
void ObjectFinderSystem::Dispose() {
    if (m_updateController) m_updateController->RemoveCallback({this, &ObjectFinderSystem::Update});
    m_updateController = nullptr;
}

ObjectFinderSystem::Requests ObjectFinderSystem::Snapshot(const RequestMap& map, const std::string& key) {
    const Requests* requests = map.Find(key);
    return requests ? *requests : Requests();
}

void ObjectFinderSystem::AddRequest(ObjectRequest& request) {
    Requests& requests = MapFor(request)[request.Key()];
    // Whoever is gone without a word must not keep the others from their object.
    std::erase_if(requests, [](const engine::Ref<ObjectRequest>& other) { return !other; });
    requests.emplace_back(&request);
    // The poll is forced, because a leader that was already resolved shows no change and the
    // newcomer would otherwise not be given the object.
    if (request.InScene()) PollInSceneObjectRequestList(Snapshot(m_inSceneObjectRequests, request.Key()), true);
    else PollObjectReferenceRequest(request);
}

bool ObjectFinderSystem::RemoveRequest(ObjectRequest& request) {
    RequestMap& map = MapFor(request);
    Requests* requests = map.Find(request.Key());
    if (!requests) return false;
    const auto found = std::find(requests->begin(), requests->end(), &request);
    if (found == requests->end()) return false;
    requests->erase(found);
    // Dropping the empty list keeps the frame's poll from visiting a key that has no requests
    // left.
    if (requests->empty()) map.erase(request.Key());
    return true;
}

void ObjectFinderSystem::PollObjectReferenceRequest(ObjectRequest& request) {
    const auto* identifiers = m_availableObjectIdentifiers.Find(request.Key());
    // front() needs no check, since a list is erased from the map as soon as its last identifier
    // goes.
    if (identifiers) request.ResolveWithObjectIdentifier(*identifiers->front());
    else request.UnresolveObject();
}

void ObjectFinderSystem::OnObjectIdentifierBecomesAvailable(ObjectIdentifier& identifier) {
    m_availableObjectIdentifiers[identifier.Key()].push_back(&identifier);
    for (const auto& request : Snapshot(m_objectIdentifierRequests, identifier.Key())) {
        if (request) request->ResolveWithObjectIdentifier(identifier);
    }
}

void ObjectFinderSystem::OnObjectIdentifierBecomesUnavailable(ObjectIdentifier& identifier) {
    // A copy, since Key() refers into the identifier, which a listener called below could change.
    const std::string key = identifier.Key();
    auto* identifiers = m_availableObjectIdentifiers.Find(key);
    if (!identifiers) return;
    // Has to be read before the erase, after which front() is a different identifier or none.
    const bool wasEarliest = identifiers->front() == &identifier;
    std::erase(*identifiers, &identifier);
    ObjectIdentifier* next = identifiers->empty() ? nullptr : identifiers->front();
    if (!next) m_availableObjectIdentifiers.erase(key);
    for (const auto& request : Snapshot(m_objectIdentifierRequests, key)) {
        // Requests follow the latest identifier, which need not be the one that goes.
        if (!request || (!wasEarliest && request->Identifier() != &identifier)) continue;
        request->UnresolveObject();
        // Tested again, because UnresolveObject runs a listener that may have destroyed the
        // request. With A and B registered and a request on B, the loss of B leads here and puts
        // the request on A.
        if (next && request) request->ResolveWithObjectIdentifier(*next);
    }
}

// Resolving with the object already held does nothing, so polling every frame raises no repeated
// events.
bool ObjectFinderSystem::PollInSceneObjectRequest(ObjectRequest& request) {
    engine::Object* object = FindActiveObject(request.Key());
    if (object) request.ResolveWithSceneObject(*object);
    else request.UnresolveObject();
    return object != nullptr;
}

void ObjectFinderSystem::PollInSceneObjectRequestList(const Requests& requests, bool mustSynchronize) {
    // The first one searches for all.
    const engine::Ref<ObjectRequest> leader = requests.empty() ? nullptr : requests.front();
    if (!leader) return;
    const bool wasFound = leader->Available();
    const bool isFound = PollInSceneObjectRequest(*leader);
    if (wasFound == isFound && !mustSynchronize) return;
    for (const auto& request : requests) {
        // The leader is tested in each round too, as the listener of an earlier request may have
        // destroyed it.
        if (request && leader && request != leader) request->SynchronizeWithOtherRequest(*leader);
    }
}

void ObjectFinderSystem::PollSceneObjectRequests() {
    // The map is copied for the loop, but each list is read afresh from the live map, so a request
    // removed by a listener under an earlier key is no longer polled.
    for (const auto& [key, requests] : RequestMap(m_inSceneObjectRequests)) {
        PollInSceneObjectRequestList(Snapshot(m_inSceneObjectRequests, key), false);
    }
}

}  // namespace Velmora
