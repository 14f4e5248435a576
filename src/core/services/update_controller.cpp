/*
 * Runs the registered callbacks once a frame while letting them register and remove others as they
 * run. Three lists make this possible: those running, those waiting to join and those waiting to
 * leave. Registering and removing touch only the waiting lists; Update alone changes the running
 * one, before and after its loop.
 */
#include "core/services/update_controller.h"

#include <algorithm>

#include "core/utils/log_utils.h"
#include "engine/base/log.h"

namespace Velmora {

REGISTER_COMPONENT(UpdateController);

namespace {

bool Contains(const std::vector<Callback<>>& callbacks, const Callback<>& callback) {
    return std::find(callbacks.begin(), callbacks.end(), callback) != callbacks.end();
}

// Takes out the first match only. When a dead callback and its lookalike successor are both
// listed, the older one goes.
bool RemoveOne(std::vector<Callback<>>& callbacks, const Callback<>& callback) {
    const auto found = std::find(callbacks.begin(), callbacks.end(), callback);
    if (found == callbacks.end()) return false;
    callbacks.erase(found);
    return true;
}

}  // namespace

UpdateController& UpdateController::Create() {
    engine::Object& object = engine::Object::Create("UpdateController");
    object.KeepAcrossScenes();
    return object.Add<UpdateController>();
}

void UpdateController::RegisterCallback(const Callback<>& callback) {
    // An object may lie where one that has gone lay. They look alike, but only the old one's callback is to go.
    const auto alike = std::find(m_updateCallbacks.begin(), m_updateCallbacks.end(), callback);
    if (alike == m_updateCallbacks.end() || alike->IsAlive()) {
        // Taking back a removal that is still pending is enough: the callback never left the
        // running list and keeps its place there.
        if (RemoveOne(m_callbacksToRemove, callback)) return;
        if (alike != m_updateCallbacks.end() || Contains(m_callbacksToAdd, callback)) {
            LogUtils::ErrorLog("Adding existing callback multiple times");
            return;
        }
    }
    m_callbacksToAdd.push_back(callback);
}

void UpdateController::RemoveCallback(const Callback<>& callback) {
    // A running callback is only marked, as the list may be in use by Update. One that still waits
    // to join is dropped at once and never runs.
    if (Contains(m_updateCallbacks, callback)) {
        m_callbacksToRemove.push_back(callback);
    } else if (!RemoveOne(m_callbacksToAdd, callback)) {
        LogUtils::ErrorLog("Callback to be removed could not be found");
    }
}

// Searches the running list only, so a service still waiting to join isn't found yet. The target
// is the address of the whole object and its type the exact class, which is what makes the cast in
// GetTargetOfType valid.
void* UpdateController::FindTarget(const std::type_info& type) const {
    const auto found = std::find_if(m_updateCallbacks.begin(), m_updateCallbacks.end(),
                                    [&type](const Callback<>& callback) { return callback.TargetType() == type; });
    return found == m_updateCallbacks.end() ? nullptr : found->Target();
}

void UpdateController::Update() {
    for (const Callback<>& callback : m_callbacksToRemove) RemoveOne(m_updateCallbacks, callback);
    m_callbacksToRemove.clear();
    for (const Callback<>& callback : m_updateCallbacks) {
        // Whoever was removed during this frame may be gone already.
        if (!callback.IsAlive() || Contains(m_callbacksToRemove, callback)) continue;
        try {
            callback();
        } catch (...) {
            // One failing service must not hold up the others.
            engine::Log::CurrentException("the frame update of " + engine::TypeNameOf(callback.TargetType()));
        }
    }
    // Joins after the loop, because growing the vector would invalidate the iteration. The
    // newcomers first run in the following Update.
    m_updateCallbacks.insert(m_updateCallbacks.end(), m_callbacksToAdd.begin(), m_callbacksToAdd.end());
    m_callbacksToAdd.clear();
}

}  // namespace Velmora
