#pragma once

#include <memory>

#include "content/cask.h"
#include "engine/scene/object.h"

namespace Velmora::Content {

// Gives a content key's assets back when its object is destroyed. Several objects may hold the same key.
class CASKSelfDestruct : public engine::Component {
public:
    // None without an object to hold on to.
    static CASKSelfDestruct* AttachCASKAsSelfDestructing(engine::Object* anchor, std::shared_ptr<CASK> key);
    static CASKSelfDestruct* CreateSelfDestructingCASK(engine::Object* anchor, ContentAbstractionSystem& cas) {
        return AttachCASKAsSelfDestructing(anchor, std::make_shared<CASK>(cas));
    }

    const std::shared_ptr<Content::CASK>& Key() const { return m_CASK; }

protected:
    void OnDestroyed() override;

private:
    std::shared_ptr<Content::CASK> m_CASK;
    DESCRIBE(CASKSelfDestruct, (engine::Component))
};

}  // namespace Velmora::Content
