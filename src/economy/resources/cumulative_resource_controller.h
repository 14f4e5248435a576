#pragma once

#include <memory>
#include <optional>
#include <string>

#include "core/persistence/settings/global_remote_settings_provider.h"
#include "economy/player/economy_models.h"
#include "economy/player/player.h"
#include "economy/resources/resource_settings_models.h"
#include "engine/base/container.h"

namespace Velmora {

// Lets something in the inventory come back with time, also while the game is closed: up to a soft maximum, above which
// it can only be won or bought. It can be unlimited for a while, too. Runs on the device's clock.
class CumulativeResourceController : public engine::Tracked, public engine::IUpdatable {
public:
    // How the rest of the game sees it.
    enum class ResourceMode { Empty, BelowMax, AtSoftMax, AboveSoftMax, Infinite };

    // An unlimited period has begun.
    engine::Event<> OnInfiniteResourceTriggeredEvent;

    virtual const std::string& ResourceId() const = 0;

    ResourceMode GetResourcesState() const {
        return m_suppressFunctionality ? ResourceMode::Infinite : m_resourceState;
    }
    bool IsInfinite() const { return GetResourcesState() == ResourceMode::Infinite; }
    // Whether the inventory knows the item yet.
    bool IsInitialised() const { return m_isInitialised; }
    std::optional<ItemInformation> TryGetItemInformationForResource() {
        return Inventory().TryGetItemInformation(ResourceId());
    }
    std::optional<int> TryGetItemQuantityForResource() { return Inventory().TryGetItemQuantity(ResourceId()); }
    const ResourceSettingsModel& GetResourceSettingsModel() const { return *m_resourceSettingsModel; }
    int GetItemSoftMax() const { return m_resourceSettingsModel->SoftMax(); }
    DateTime GetTimeOfNextResourceAward();
    // When it will be full; none when it is.
    std::optional<DateTime> TryGetTimeOfResourcesRefill();
    DateTime GetEndTimeOfInfiniteResources() { return ResourceStatus().GetEndDateTimeOfInfiniteResources(); }

    // Adds up to the soft maximum; false, and nothing is added, when it is too much.
    bool TryAwardResources(int resourcesDelta);
    // Adds whatever was won or bought.
    void AwardExtraResources(int resourcesDelta) { Add(resourcesDelta); }
    void AwardExtraResource();
    bool CanDeductResources(int numberOfResources = 1);
    bool TryDeductResources(int numberOfResources = 1);
    // For those who take it from the full inventory themselves: until now nothing was waited for.
    void RestartWaiting();
    void RefillResources();
    // A running period is replaced.
    void TriggerUnlimitedResources();
    // For what was bought or won: it comes on top of a running period.
    void AddUnlimitedPeriods(int count);
    int SecondsOfAnUnlimitedPeriod() const { return m_resourceSettingsModel->LengthOfInfiniteResourcesSeconds(); }
    // While suppressed it reads as unlimited and nothing comes or goes.
    void EnableFunctionalitySuppression(bool suppress) { m_suppressFunctionality = suppress; }

    void Update() override;

protected:
    CumulativeResourceController(PlayerProvider& playerProvider, GameDataModelProvider& dataModelProvider,
                                 GlobalRemoteSettingsProvider& globalRemoteSettingsProvider);

    virtual ResourceStatusModel& ResourceStatus() = 0;
    virtual std::unique_ptr<ResourceSettingsModel> FetchSettings() const = 0;
    void UpdateResourceSettings();

    GameDataModelProvider& m_dataModelProvider;
    GlobalRemoteSettingsProvider& m_globalRemoteSettingsProvider;

private:
    // More than anybody buys at a time. An end that lies farther ahead comes from a clock that was set back while the
    // game was closed.
    static constexpr int k_mostPeriodsAhead = 100;

    PlayerInventory& Inventory() { return m_playerProvider.Player().Inventory(); }
    void OnInventoryItemQuantityChanged(const std::string& itemId);
    void UpdateResourceState();
    // Corrects times that lie where only a clock that was set back can have put them.
    void CheckClock();
    void TryAwardRegeneratedResources();
    void BeUnlimitedUntil(std::int64_t end);
    void Add(int amount) { Inventory().AddItemToInventory(ResourceId(), amount, true); }
    void AddResourcesToMax();
    void SetTimeOfLastCheck(std::int64_t seconds);
    void StatusChanged();

    PlayerProvider& m_playerProvider;
    std::unique_ptr<ResourceSettingsModel> m_resourceSettingsModel;
    ResourceMode m_resourceState = ResourceMode::Empty;
    bool m_suppressFunctionality = false;
    bool m_isInitialised = false;
    std::int64_t m_jointlySavedTime = 0;
    std::int64_t m_lastSeen = 0;  // by the clock
};

// Binds the controller to the save and the settings of one resource.
template <class StatusModel, class SettingsModel>
class ResourceController : public CumulativeResourceController {
public:
    ResourceController(PlayerProvider& playerProvider, GameDataModelProvider& dataModelProvider,
                       GlobalRemoteSettingsProvider& globalRemoteSettingsProvider)
        : CumulativeResourceController(playerProvider, dataModelProvider, globalRemoteSettingsProvider) {
        UpdateResourceSettings();
    }

protected:
    ResourceStatusModel& ResourceStatus() override {
        // A new player has none yet; without one nothing would ever come back.
        return m_dataModelProvider.GetOrRegisterForCurrentPlayer<StatusModel>();
    }
    std::unique_ptr<ResourceSettingsModel> FetchSettings() const override {
        auto settings = m_globalRemoteSettingsProvider.TryGetDataModelCopy<SettingsModel>();
        return settings ? std::move(settings) : std::make_unique<SettingsModel>();
    }
};

// Lives are spent on match-three levels.
class PlayerLivesController : public ResourceController<PlayerLivesStatusModel, LivesSettingsModel> {
public:
    using ResourceController::ResourceController;
    const std::string& ResourceId() const override { return s_id; }

private:
    static inline const std::string s_id = ItemBankTypes::k_lives;
};

// Energy is spent on playing hidden-object scenes again.
class EnergyController : public ResourceController<EnergyStatusModel, EnergySettingsModel> {
public:
    using ResourceController::ResourceController;
    const std::string& ResourceId() const override { return s_id; }

private:
    static inline const std::string s_id = ItemBankTypes::k_energy;
};

}  // namespace Velmora
