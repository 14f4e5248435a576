/*
 * Decides once, on creation, whether the player's id is shown, so a sign-in that comes later
 * doesn't bring the row up. A press asks the service for the id again and copies that.
 */
#include "services/accounts/linking/player_id_row.h"

#include "engine/platform/desktop.h"
#include "engine/scene/object.h"

namespace Velmora {

REGISTER_COMPONENT(PlayerIdRow);

void PlayerIdRow::OnCreated() {
    const bool isKnown = m_gameManagerService->Authenticated() && !m_gameManagerService->IsOffline();
    GetObject().SetActive(isKnown);
    if (isKnown) m_text->Populate("B[GM_ID_COPY]", {m_gameManagerService->Id()});
}

void PlayerIdRow::OnUserIDButtonPressed() {
    engine::Desktop::CopyText(m_gameManagerService->Id());
    Get<engine::Animator>()->SetTrigger("Copied");
}

}  // namespace Velmora
