#pragma once

#include "content/asset_loaders.h"
#include "content/asset_resolution.h"
#include "content/content_abstraction_system.h"

namespace Velmora::Content {

// Lets the content system load what the engine draws: textures, sprites and templates.
void RegisterEngineAssets(AssetLoaders& loaders);

// Lets data name sprites by resource ids: built-in ones, and those of the packs.
void RegisterSpriteResolvers(ResolvedAssetProvider& provider, ContentAbstractionSystem* cas);

}  // namespace Velmora::Content
