/*
 * Ties a content key to an object by adding a component that holds the key until the object is
 * destroyed.
 */
#include "content/view/cask_self_destruct.h"

namespace Velmora::Content {

REGISTER_COMPONENT(CASKSelfDestruct);

CASKSelfDestruct* CASKSelfDestruct::AttachCASKAsSelfDestructing(engine::Object* anchor, std::shared_ptr<CASK> key) {
    if (!anchor || anchor->IsDestroyed()) return nullptr;
    auto& component = anchor->Add<CASKSelfDestruct>();
    component.m_CASK = std::move(key);
    return &component;
}

void CASKSelfDestruct::OnDestroyed() {
    // Happens even while other objects still hold the key, not just with the last of them.
    if (m_CASK) m_CASK->ReleaseAssets();
    m_CASK.reset();
}

}  // namespace Velmora::Content
