#pragma once

#include <string>
#include <vector>

#include "core/persistence/settings/game_settings_data_model.h"

namespace Velmora {

// Another game of the house, as the operators describe it.
struct CrossPromoDefinition {
    std::string Id;
    std::string AndroidStoreUrl;  // its page in a store or on the web; none for a game that is still to come
    std::string TitleKey;         // what it is about
    std::string ButtonTitleNotInstalledKey;
    std::string OtaContentFileName;  // a packed file from the operators, with its Picture.png
    std::string Picture;             // one of this game's own instead
    std::string SourceGameId, TargetGameId, CreativeId, Deeplink;  // for who counts

    bool operator==(const CrossPromoDefinition&) const = default;
    DESCRIBE(CrossPromoDefinition, (), Id, AndroidStoreUrl, TitleKey, ButtonTitleNotInstalledKey, OtaContentFileName,
             Picture, SourceGameId, TargetGameId, CreativeId, Deeplink)
};

struct CrossPromoSequenceData {
    std::vector<std::string> IdSequence;
    bool IsRandomised = false;
    DESCRIBE(CrossPromoSequenceData, (), IdSequence, IsRandomised)
};

// Which games the player is told of, and in which order.
struct CrossPromoSettingsDataModel : SettingsModel<CrossPromoSettingsDataModel> {
    static constexpr const char* k_typeAndVersion = "st.cross-promo-settings-model.v1";

    std::vector<CrossPromoDefinition> CrossPromoLibrary;
    CrossPromoSequenceData PopupSequence;       // all at once
    CrossPromoSequenceData BadgeCycleSequence;  // one after the other

    DESCRIBE(CrossPromoSettingsDataModel, (GameSettingsDataModel), CrossPromoLibrary, PopupSequence, BadgeCycleSequence)
};

}  // namespace Velmora
