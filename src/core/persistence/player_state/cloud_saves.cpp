#include "core/persistence/player_state/cloud_saves.h"

#include "core/persistence/player_state/player_state_backend.h"
#include "core/utils/log_utils.h"
#include "engine/base/storage/player_files.h"

namespace Velmora {

// Nothing is sent before the next frame: until then more may be saved that belongs to it.
void CloudSaves::OnSaveWritten(bool isUrgent) {
    m_saveWaiting = true;
    if (isUrgent && CanStartSocialLinking()) m_cooldown = 0;
}

void CloudSaves::Update(float seconds) {
    if (m_isSocialLinking) return;
    m_cooldown -= seconds;
    if (m_saveWaiting && !m_isSaving && m_cooldown <= 0) Save().Forget();
}

engine::Task<> CloudSaves::Save() {
    m_saveWaiting = false;
    if (!Backend() || !IsCloudSavingActive) co_return;
    m_isSaving = true;
    const engine::Ref<CloudSaves> self(this);
    bool hasArrived = false;
    try {
        // A backend that is ahead of the disk would give a killed game back the level without the star that was won
        // with it.
        const engine::Task<bool> storing = engine::PlayerFiles::WhenStored();
        const bool isStored = co_await storing;
        if (!self) co_return;
        if (isStored) {
            const engine::Task<bool> saving = Backend()->Save();
            hasArrived = co_await saving;
        }
    } catch (const std::exception& error) { LogUtils::ExceptionLog(error, "sending the player's progress"); }
    if (!self) co_return;
    m_isSaving = false;
    m_cooldown = k_saveCooldown;
    // The player may stop here and go on elsewhere, so the next attempt doesn't wait for his next save.
    m_saveWaiting |= !hasArrived;
}

void CloudSaves::SetSocialLinkingInProgress(bool isSocialLinking, bool shouldDiscardWaitingSave) {
    if (m_isSocialLinking && !isSocialLinking && shouldDiscardWaitingSave) {
        m_saveWaiting = false;
        m_cooldown = k_saveCooldown;
    }
    m_isSocialLinking = isSocialLinking;
}

}  // namespace Velmora
