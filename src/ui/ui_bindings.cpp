/*
 * Connects the content system to the engine's asset and sprite lookups, then registers the
 * services that screens share with the container. The lookups are connected during the call, while
 * the toast factory is made by a function handed to the container.
 */
#include "ui/ui_bindings.h"

#include "content/view/engine_assets.h"
#include "engine/base/resources.h"
#include "ui/characters/ceremony_characters.h"
#include "ui/currency/currency_stream_service.h"
#include "ui/items/item_icon_provider.h"
#include "ui/items/reward_names.h"
#include "ui/notifications/toast_view_controller.h"

namespace Velmora::UI {

void BindUI(engine::Container& container) {
    // Whoever shows something may ask the content for pictures and templates.
    Content::RegisterEngineAssets(container.Get<Content::AssetLoaders>());
    // These Get calls run at once, so the container must be able to supply the content services
    // before BindUI is called.
    Content::RegisterSpriteResolvers(container.Get<Content::ResolvedAssetProvider>(),
                                     &container.Get<Content::ContentAbstractionSystem>());
    container.Single<TopMenuController>();
    container.Single<CurrencyStreamService>();
    container.Single<CeremonyCharacterDescriptionProvider>();
    container.Single<ItemIconProvider>();
    container.Single<RewardIconProvider>();
    container.Single<RewardNames>();
    container.Single<ToastViewFactory>([](engine::Container&) {
        using Settings = ToastViewFactory::Settings;
        // The factory's constructor takes its settings, so it gets a maker of its own that reads
        // them from the record.
        return std::make_unique<ToastViewFactory>(*engine::Resources::Record<Settings>(Settings::k_path));
    });
}

}  // namespace Velmora::UI
