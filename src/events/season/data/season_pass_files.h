#pragma once

#include <optional>
#include <string>
#include <vector>

#include "economy/inventory/item_information.h"
#include "progression/raw_prerequisite.h"
#include "ui/characters/ceremony_characters.h"

// What the files of a season say. They lie in the content, in a folder for each season, and are written by hand.

namespace Velmora {

// Content that a season, or one of its tiers, can't do without.
struct SeasonPassDependencyData {
    struct Dialogues {
        std::vector<std::string> Characters, Props, Backgrounds;
        DESCRIBE(Dialogues, (), Characters, Props, Backgrounds)
    };
    engine::OrderedMap<std::string, std::vector<std::string>> WorldBuilderCollections;  // plots, by collection
    std::vector<std::string> HOGLevels, Cinematics;
    Dialogues DialogueAssets;

    // Nothing is listed twice.
    void Merge(const SeasonPassDependencyData& other);
    DESCRIBE(SeasonPassDependencyData, (), WorldBuilderCollections, HOGLevels, Cinematics, DialogueAssets)
};

// "EventData.json": the tiers, and what they give that is no item.
struct SeasonPassRawLocalData {
    struct TierReward {
        bool IsGiftbox = false;
        std::string HOGMasteryID;      // a hidden-object scene
        std::string WBUnlockableID;    // something for the world
        std::string ViewTypeOverride;  // older files say it; what a reward looks like follows from what it is
        std::string Series;            // of several rewards of a series, an offer shows only the latest
        DESCRIBE(TierReward, (), IsGiftbox, HOGMasteryID, WBUnlockableID, ViewTypeOverride, Series)
    };
    struct Tier {
        std::string ID;  // by which saves know its gifts, wherever it stands; its place from 0 when it is empty
        TierReward FreeRewards, PremiumRewards;
        SeasonPassDependencyData Dependencies;
        int TokensNeeded = 0;  // from the tier before it
        DESCRIBE(Tier, (), ID, FreeRewards, PremiumRewards, Dependencies, TokensNeeded)
    };
    std::vector<Tier> Tiers;
    SeasonPassDependencyData BaseDependencies;
    DESCRIBE(SeasonPassRawLocalData, (), Tiers, BaseDependencies)
};

// What the operators set, which comes with the event: whom the season is for, what levels and tiers bring, what the
// pass is called in the shop.
struct SeasonPassRawGMCData {
    struct Tier {
        std::string ID;  // of the tier that these lie in; without one its place says it
        std::vector<ItemInformation> FreeRewards, PremiumRewards;
        DESCRIBE(Tier, (), ID, FreeRewards, PremiumRewards)
    };
    // When the player is offered the pass in the middle of the season.
    struct MidEventPopup {
        int MinimumTierShown = 0;
        int MinimumHoursLeftToRun = 0;  // in spite of its name: no earlier than so many hours before the end
        int MinimumSecondsBetweenPopups = 0;
        DESCRIBE(MidEventPopup, (), MinimumTierShown, MinimumHoursLeftToRun, MinimumSecondsBetweenPopups)
    };

    std::string MinimumVisiblityTask;
    int MinimumVisibilityLevel = 0;  // to be won
    std::string MinimumParticipationTask;
    int MinimumParticipationLevel = 0;
    int TokensForLevel = 0;
    std::string PremiumPassPurchasableID;
    std::vector<Tier> Tiers;
    std::optional<MidEventPopup> MidEventPopupData;

    // None, with an error in the log, when it is no JSON.
    static std::optional<SeasonPassRawGMCData> FromText(const std::string& text, const std::string& source);
    DESCRIBE(SeasonPassRawGMCData, (), MinimumVisiblityTask, MinimumVisibilityLevel, MinimumParticipationTask,
             MinimumParticipationLevel, TokensForLevel, PremiumPassPurchasableID, Tiers, MidEventPopupData)
};

// "TierUnlockConfiguration.json": what a tier's gift asks for besides tokens. A season without the file asks nothing.
struct SeasonPassRewardEvaluatorConfig {
    struct TierPrerequisites {
        int TierIndex = 0;
        std::vector<RawPrerequisite> Prerequisites;
        DESCRIBE(TierPrerequisites, (), TierIndex, Prerequisites)
    };
    bool UnlockFreeTiersSequentially = false;  // the gift before it must have been collected
    std::vector<int> FreeTiersExemptFromSequentialUnlock;
    bool UnlockPremiumTiersSequentially = false;
    std::vector<int> PremiumTiersExemptFromSequentialUnlock;
    std::vector<TierPrerequisites> AdditionalFreeTierPrerequisites, AdditionalPremiumTierPrerequisites;
    DESCRIBE(SeasonPassRewardEvaluatorConfig, (), UnlockFreeTiersSequentially, FreeTiersExemptFromSequentialUnlock,
             UnlockPremiumTiersSequentially, PremiumTiersExemptFromSequentialUnlock, AdditionalFreeTierPrerequisites,
             AdditionalPremiumTierPrerequisites)
};

// What the player is told shortly before the end, by how far he is.
struct SeasonPassEndingSoonPopupViewConfig {
    int MinTier = 0, MaxTier = 0;
    bool SeasonPassPurchased = false;
    int popupVarientID = 0;  // which of the popup's messages it fills
    std::vector<std::string> popupBodyTextIDs;
    DESCRIBE(SeasonPassEndingSoonPopupViewConfig, (), MinTier, MaxTier, SeasonPassPurchased, popupVarientID,
             popupBodyTextIDs)
};

// "EventViewConfig.json": the season's words and pictures.
struct SeasonPassPopupViewConfig {
    struct TierIconMapping {
        std::vector<int> tiers;
        std::string taskIcon;
        DESCRIBE(TierIconMapping, (), tiers, taskIcon)
    };
    struct HOGIconMapping {
        std::vector<std::string> HOGMasteryIDs;
        std::string hogIcon, hogMasteryBrowserThumbnail, hogRewardIcon;
        DESCRIBE(HOGIconMapping, (), HOGMasteryIDs, hogIcon, hogMasteryBrowserThumbnail, hogRewardIcon)
    };
    struct CeremonyCharacters {
        std::string Theme;
        engine::OrderedMap<std::string, CeremonyCharacterDescription> CeremonyCharacterDescriptions;
        DESCRIBE(CeremonyCharacters, (), Theme, CeremonyCharacterDescriptions)
    };
    // Behind the boards of levels that were started from the season.
    struct MatchBackgrounds {
        std::string FallbackBackground;
        engine::OrderedMap<std::string, std::string> TaskToBackgroundMap;
        DESCRIBE(MatchBackgrounds, (), FallbackBackground, TaskToBackgroundMap)
    };

    std::string EventTitleLocaleKey, EventSubTitleLocaleKey;
    std::string BackgroundPath;       // nobody reads it
    std::string StartPopupIntroTask;  // is played when the season opens; empty when there is none
    std::string PurchasePremiumPassTitleLocaleKey, PurchasePremiumPassSubTitleLocaleKey;
    std::string PurchasePremiumPassInformationLocaleKey;
    std::string WBItemPreviewHeaderPassNotPurchasedLocaleKey, WBItemPreviewHeaderPassPurchasedLocaleKey;
    std::string HypeLockedInformationLocaleKey, HypeUnlockedInformationLocaleKey;
    std::string FeatureAdvertLockedInformationLocaleKey;  // nobody reads it
    int EndingSoonPopupTriggerPointInHours = 0;  // before the end
    int EndingSoonPopupMaxFrequencyInHours = 0;
    std::string HOGReplayBrowserTitleLocKey;
    std::vector<SeasonPassEndingSoonPopupViewConfig> EndingSoonPopupViewConfigs;
    std::vector<TierIconMapping> TaskIconMapping;
    std::vector<HOGIconMapping> HOGMasteryIconMapping;
    CeremonyCharacters CeremonyCharacterConfig;
    MatchBackgrounds MatchBackgroundConfig;
    DESCRIBE(SeasonPassPopupViewConfig, (), EventTitleLocaleKey, EventSubTitleLocaleKey, BackgroundPath,
             StartPopupIntroTask, PurchasePremiumPassTitleLocaleKey, PurchasePremiumPassSubTitleLocaleKey,
             PurchasePremiumPassInformationLocaleKey, WBItemPreviewHeaderPassNotPurchasedLocaleKey,
             WBItemPreviewHeaderPassPurchasedLocaleKey, HypeLockedInformationLocaleKey,
             FeatureAdvertLockedInformationLocaleKey, HypeUnlockedInformationLocaleKey,
             EndingSoonPopupTriggerPointInHours, EndingSoonPopupMaxFrequencyInHours, HOGReplayBrowserTitleLocKey,
             EndingSoonPopupViewConfigs, TaskIconMapping, HOGMasteryIconMapping, CeremonyCharacterConfig,
             MatchBackgroundConfig)
};

}  // namespace Velmora
