#pragma once

#include <string>

#include "content/content_abstraction_system.h"
#include "engine/scene/object.h"

namespace Velmora {

// The picture and the name of something that is sold, as its settings have them.
struct PackPicture {
    std::string imageVisualPrefabPath;  // in the content's STORE/PackVisuals
    std::string standInPrefabPath;      // when that can't be loaded
    std::string BundleNameLocalisationKey;

    // The place keeps it until it is destroyed itself.
    void ShowIn(engine::Object* place, Content::ContentAbstractionSystem& content) const;
    DESCRIBE(PackPicture, (), imageVisualPrefabPath, standInPrefabPath, BundleNameLocalisationKey)
};

}  // namespace Velmora
