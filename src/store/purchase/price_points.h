#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/utils/decimal.h"

namespace Velmora {

// The prices that a store allows in one currency: those that are known, exactly.
class IAPTierSet {
public:
    explicit IAPTierSet(std::vector<Decimal> examples);
    virtual ~IAPTierSet() = default;

    // The price at which the store would sell something for about so much.
    virtual Decimal GetBestTier(Decimal price) const { return TryGetNextKnownValue(price).value_or(price); }
    // The first one above the price; a price that is known itself moves up as well.
    std::optional<Decimal> TryGetNextKnownValue(Decimal price) const;

protected:
    std::vector<Decimal> m_knownValues;  // ascending, each once
};

// Prices of one band, such as from 5 to 10, which all end alike: 5.99, 6.99. Learns the ending from some of them.
class IAPQuasiTierRange {
public:
    IAPQuasiTierRange(Decimal min, const std::vector<Decimal>& knownValues);

    Decimal Min() const { return m_min; }
    // The next price that ends so; one that does already stays.
    Decimal Align(Decimal price) const;

private:
    bool TryTrain(const std::vector<Decimal>& knownValues);

    Decimal m_min;
    Decimal m_offset;    // the ending
    Decimal m_interval;  // from one price to the next
};

// Guesses a store's prices from the few that the game knows.
class IAPQuasiTierSet : public IAPTierSet {
public:
    explicit IAPQuasiTierSet(std::vector<Decimal> examples);
    Decimal GetBestTier(Decimal price) const override;

private:
    static constexpr float k_differenceThreshold = 0.05f;

    std::vector<IAPQuasiTierRange> m_ranges;
};

}  // namespace Velmora
