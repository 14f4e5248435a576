#pragma once

#include "core/persistence/player_state/player_state_backend.h"
#include "engine/base/container.h"
#include "engine/base/task.h"

namespace Velmora {

// Decides when a save that lies on this device goes to the backend, too. The disk hears of every save, the backend of
// fewer: urgent ones go at once, the others wait until half a minute has passed since the last upload ended. One upload
// runs at a time, and none while accounts are being linked. Without a backend nothing happens.
class CloudSaves : public engine::Tracked {
public:
    // There is a new save, on the disk or on its way there; the upload waits for that.
    void OnSaveWritten(bool isUrgent);
    void Update(float seconds);

    // Switched off, every save stays on this device.
    bool IsCloudSavingActive = true;

    bool CanStartSocialLinking() const { return !m_isSocialLinking && !m_isSaving; }
    // What was due before may belong to another player afterwards; then it is discarded.
    void SetSocialLinkingInProgress(bool isSocialLinking, bool shouldDiscardWaitingSave);

    IPlayerStateBackend* Backend() const { return m_backend.Find(); }

private:
    static constexpr float k_saveCooldown = 30;  // seconds

    engine::Task<> Save();

    engine::Inject<IPlayerStateBackend> m_backend;
    float m_cooldown = 0;
    bool m_saveWaiting = false;
    bool m_isSaving = false;
    bool m_isSocialLinking = false;
};

}  // namespace Velmora
