/*
 * Sends the save and the pending goods when the game loses focus or is about to end. On lost focus
 * both are only started. At the end FinishSave and FinishGoods are handed over as tasks, so their
 * completion can be awaited.
 */
#include "backend/client/parting_uploads.h"

#include "backend/client/game_manager_service.h"
#include "backend/inventory/gm_inventory_service.h"
#include "core/persistence/player_state/player_state_controller.h"
#include "engine/app/last_work.h"
#include "engine/input/input.h"

namespace Velmora {

PartingUploads::PartingUploads(PlayerStateController& saves, GameManagerService& gameManagerService)
    : m_saves(saves), m_gameManagerService(gameManagerService) {
    engine::Input::FocusEvent().Add(this, [this](bool hasFocus) {
        // The event comes for both directions; gaining focus sends nothing.
        if (hasFocus) return;
        SendSave().Forget();
        m_gameManagerService.InventoryService->SendPending();
    });
    engine::LastWork::AskingEvent().Add(this, [this](std::vector<engine::Task<>>& work) {
        work.push_back(FinishSave());
        work.push_back(FinishGoods());
    });
}

bool PartingUploads::IsUploading() const { return !m_saves.Cloud().CanStartSocialLinking(); }

engine::Task<> PartingUploads::SendSave() {
    // Nobody holds on to this object while the task waits, so the reference is tested again after
    // each wait before a member is touched.
    const engine::Ref<PartingUploads> self(this);
    // Others save in this very moment, too.
    co_await engine::NextFrame();
    if (!self || !m_saves.CanSave()) co_return;
    m_saves.RequestSave("parting", true, true, true);  // what is still waiting
    // An upload that is on its way may lack the latest.
    const auto isReady = engine::Until([self] { return !self || !self->IsUploading(); });
    co_await isReady;
    if (self) m_saves.Cloud().OnSaveWritten(true);
}

engine::Task<> PartingUploads::FinishSave() {
    const engine::Ref<PartingUploads> self(this);
    const auto sending = SendSave();
    co_await sending;
    if (!self) co_return;
    // No frame does it any more.
    m_saves.Update();
    // Waits for the upload that SendSave has started, not just for the one that was under way
    // before it.
    const auto isOver = engine::Until([self] { return !self || !self->IsUploading(); });
    co_await isOver;
}

engine::Task<> PartingUploads::FinishGoods() {
    const auto sending = m_gameManagerService.InventoryService->FinishPending();
    co_await sending;
}

}  // namespace Velmora
