#pragma once

#include <memory>
#include <set>
#include <string>
#include <vector>

#include "content/dlc/files/dlc_service.h"
#include "core/persistence/datastores/data_store_manager.h"
#include "core/persistence/settings/global_remote_settings_provider.h"
#include "engine/graphics/sprite.h"
#include "services/cross_promotion/cross_promo_settings.h"

namespace Velmora {

// A game that can be shown: its picture is on this device.
class CrossPromo : public CrossPromoDefinition {
public:
    CrossPromo(const CrossPromoDefinition& definition, engine::Path contentPath)
        : CrossPromoDefinition(definition), ContentPath(std::move(contentPath)) {}

    const engine::Path ContentPath;  // empty when the picture is one of this game's own
    bool IsStillToCome() const { return AndroidStoreUrl.empty(); }
    // Read when it is first shown; none, with an error in the log, when the file is broken.
    const engine::SpriteRef& GetPicture() const;

private:
    mutable engine::SpriteRef m_picture;
};

// Knows the other games of the house that the player can be told of. Those that come from the operators appear as soon
// as their files are there, and go with them.
class CrossPromoService : public engine::Tracked {
public:
    using Promo = std::shared_ptr<const CrossPromo>;

    CrossPromoService(GlobalRemoteSettingsProvider& settings, DLCService& dlcService)
        : m_settings(settings), m_dlcService(dlcService) {}

    // After every look at what there is.
    engine::Event<> OnCrossPromosLoaded;
    void CompleteInitialisation();
    void ReloadCrossPromos();

    bool IsAnyPromoAvailableForPopup() const { return !m_popupSequence.empty(); }
    std::vector<Promo> GetCrossPromoSequence() const;
    // One at a time, also over restarts. Looking ahead leaves it where it is; none when there are none.
    Promo GetNextCrossPromo(bool peek = false);

    // The player was told once without having asked; that is enough for one evening.
    bool WasShownUnasked = false;

private:
    Promo Load(const CrossPromoDefinition& definition);
    std::vector<Promo> Choose(const CrossPromoSequenceData& sequence) const;

    GlobalRemoteSettingsProvider& m_settings;
    DLCService& m_dlcService;
    DataStoreManager m_stores;
    std::vector<Promo> m_available;
    std::vector<Promo> m_popupSequence, m_badgeSequence;
    bool m_isPopupRandomised = false;
    std::set<std::string> m_missing;  // files that the log has told of
};

}  // namespace Velmora
