/*
 * Lets lives and energy be tuned apart yet read alike. Each struct keeps its numbers in plain
 * described fields and answers the questions of the common interface from them, so code that works
 * on a ResourceSettingsModel needn't know which resource it has. The initial values stand until
 * something else is written to the fields.
 */
#pragma once

#include "core/persistence/settings/game_settings_data_model.h"

namespace Velmora {

// How something comes back with time.
class ResourceSettingsModel : public GameSettingsDataModel {
public:
    virtual int RefillCost() const = 0;          // in coins
    virtual int SecondsPerResource() const = 0;  // for one to come back; none does when it is 0
    virtual int LengthOfInfiniteResourcesSeconds() const = 0;
    virtual int SoftMax() const = 0;  // no more come back by themselves
};

struct LivesSettingsModel : SettingsModel<LivesSettingsModel, ResourceSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.lives-settings-model.v2";

    int livesRefillCost = 900;
    // With softMaxLives this sets the wait from none to full: 5 times 1800 is 9000 seconds, or two
    // and a half hours.
    int secondsPerLife = 1800;
    int lengthOfInfiniteLivesSeconds = 100;
    int softMaxLives = 5;

    int RefillCost() const override { return livesRefillCost; }
    int SecondsPerResource() const override { return secondsPerLife; }
    int LengthOfInfiniteResourcesSeconds() const override { return lengthOfInfiniteLivesSeconds; }
    int SoftMax() const override { return softMaxLives; }
    // The base named is GameSettingsDataModel, because ResourceSettingsModel in between has
    // functions only and no fields to describe.
    DESCRIBE(LivesSettingsModel, (GameSettingsDataModel), livesRefillCost, secondsPerLife, lengthOfInfiniteLivesSeconds,
             softMaxLives)
};

struct EnergySettingsModel : SettingsModel<EnergySettingsModel, ResourceSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.energy-settings-model.v2";

    int energyRefillCost = 900;
    int secondsPerEnergy = 10;
    int lengthOfInfiniteEnergySeconds = 100;
    int softMaxEnergy = 100;

    int RefillCost() const override { return energyRefillCost; }
    int SecondsPerResource() const override { return secondsPerEnergy; }
    int LengthOfInfiniteResourcesSeconds() const override { return lengthOfInfiniteEnergySeconds; }
    int SoftMax() const override { return softMaxEnergy; }
    DESCRIBE(EnergySettingsModel, (GameSettingsDataModel), energyRefillCost, secondsPerEnergy,
             lengthOfInfiniteEnergySeconds, softMaxEnergy)
};

}  // namespace Velmora
