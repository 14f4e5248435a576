#include "store/purchase/packs/pack_picture.h"

#include "content/view/cask_self_destruct.h"
#include "engine/scene/template.h"

namespace Velmora {

void PackPicture::ShowIn(engine::Object* place, Content::ContentAbstractionSystem& content) const {
    if (imageVisualPrefabPath.empty()) return;
    const auto* assets = Content::CASKSelfDestruct::CreateSelfDestructingCASK(place, content);
    if (!assets) return;
    const auto look =
        assets->Key()->LoadAsset<const engine::Template>("STORE/PackVisuals/" + imageVisualPrefabPath + ".prefab");
    if (look) look->Instantiate(place);
}

}  // namespace Velmora
