#pragma once

#include <memory>

#include "core/persistence/settings/remote_settings_service.h"

namespace Velmora {

// How the game reads its settings: each call gives a copy of the current model, which the caller owns. Later changes
// are seen by asking again, best when OnRemoteSettingsUpdated is raised.
class GlobalRemoteSettingsProvider {
public:
    explicit GlobalRemoteSettingsProvider(RemoteSettingsService* service) : m_remoteSettingsService(service) {
        if (service) service->OnRemoteSettingsUpdated.Add(this, [this] { OnRemoteSettingsUpdated(); });
    }
    ~GlobalRemoteSettingsProvider() {
        if (m_remoteSettingsService) m_remoteSettingsService->OnRemoteSettingsUpdated.RemoveAll(this);
    }
    GlobalRemoteSettingsProvider(const GlobalRemoteSettingsProvider&) = delete;
    GlobalRemoteSettingsProvider& operator=(const GlobalRemoteSettingsProvider&) = delete;

    engine::Event<> OnRemoteSettingsUpdated;

    // None when there is no such model, which the log tells.
    template <class Model>
    std::unique_ptr<Model> GetDataModelCopy() const {
        return m_remoteSettingsService ? m_remoteSettingsService->GetDataModelCopy<Model>() : nullptr;
    }
    template <class Model>
    std::unique_ptr<Model> TryGetDataModelCopy() const {
        return m_remoteSettingsService ? m_remoteSettingsService->TryGetDataModelCopy<Model>() : nullptr;
    }

private:
    RemoteSettingsService* m_remoteSettingsService;
};

}  // namespace Velmora
