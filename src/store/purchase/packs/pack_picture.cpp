#include "store/purchase/packs/pack_picture.h"

#include "content/view/cask_self_destruct.h"
#include "core/utils/log_utils.h"
#include "engine/scene/template.h"

namespace Velmora {

void PackPicture::ShowIn(engine::Object* place, Content::ContentAbstractionSystem& content) const {
    if (imageVisualPrefabPath.empty()) return;
    const auto* assets = Content::CASKSelfDestruct::CreateSelfDestructingCASK(place, content);
    if (!assets) return;
    const auto load = [assets](const std::string& name) {
        // The settings give only the bare name: "parcel" is loaded from
        // "STORE/PackVisuals/parcel.prefab".
        return assets->Key()->LoadAsset<const engine::Template>("STORE/PackVisuals/" + name + ".prefab");
    };
    auto look = load(imageVisualPrefabPath);
    if (!look && !standInPrefabPath.empty()) {
        LogUtils::WarningLog("There is no pack picture " + imageVisualPrefabPath);
        look = load(standInPrefabPath);
    }
    if (look) look->Instantiate(place);
}

}  // namespace Velmora
