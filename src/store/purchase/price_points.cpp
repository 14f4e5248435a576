/*
 * Rounds a wished price to one that a store would plausibly have. The base set knows exact prices
 * only. The quasi set also sorts its known prices into bands and trains one range per band on
 * their common ending. GetBestTier then prefers a known price close above, and otherwise lets the
 * band's range align the price.
 */
#include "store/purchase/price_points.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>

namespace Velmora {

namespace {

// Lower bounds of the bands, in whole units of the currency. They must ascend, as the constructor
// of IAPQuasiTierSet walks them once alongside the sorted prices.
constexpr std::array k_bands{5,    10,    25,    50,    100,    250,    500,    1000,   2500,
                             5000, 10000, 25000, 50000, 100000, 250000, 500000, 1000000};

std::int64_t Hundredths(Decimal value) { return static_cast<std::int64_t>((value * Decimal(100)).ToDouble()); }

// Whether all values have the same digit at this place, which counts hundredths: 1, 10, 100 ...
bool DoesUnitMatchInAllDecimals(const std::vector<Decimal>& values, std::int64_t place, int& unit) {
    unit = 0;
    if (values.size() < 2) return true;
    const auto digit = [place](Decimal value) { return static_cast<int>(Hundredths(value) / place % 10); };
    unit = digit(values.front());
    return std::ranges::all_of(values, [&](Decimal value) { return digit(value) == unit; });
}

}  // namespace

IAPTierSet::IAPTierSet(std::vector<Decimal> examples) : m_knownValues(std::move(examples)) {
    std::ranges::sort(m_knownValues);
    // Needs the sorting before it, since unique drops only neighbours that are equal. The binary
    // search in TryGetNextKnownValue relies on the order too.
    const auto repeated = std::ranges::unique(m_knownValues);
    m_knownValues.erase(repeated.begin(), repeated.end());
}

std::optional<Decimal> IAPTierSet::TryGetNextKnownValue(Decimal price) const {
    const auto next = std::ranges::upper_bound(m_knownValues, price);
    // Zero counts as no price, which also keeps GetBestTier from dividing by it.
    return next == m_knownValues.end() || *next == Decimal() ? std::nullopt : std::optional(*next);
}

IAPQuasiTierRange::IAPQuasiTierRange(Decimal min, const std::vector<Decimal>& knownValues) : m_min(min) {
    if (TryTrain(knownValues)) return;
    // Nothing in common was found, so prices end in 9 hundredths, a tenth apart: 6.42 aligns to
    // 6.49.
    m_offset = Decimal(9) / Decimal(100);
    m_interval = Decimal(1) / Decimal(10);
}

bool IAPQuasiTierRange::TryTrain(const std::vector<Decimal>& knownValues) {
    m_offset = {};
    m_interval = Decimal(1) / Decimal(100);
    bool hasLearnt = false;
    // Goes from the last digit leftwards until the prices differ. For 5.99, 6.99 and 7.99 both
    // nines match and the units don't, which leaves an offset of 0.99 and an interval of 1.
    for (const std::int64_t place : {1, 10, 100, 1000}) {
        int unit = 0;
        if (!DoesUnitMatchInAllDecimals(knownValues, place, unit)) break;
        m_offset += Decimal(unit) * m_interval;
        m_interval = m_interval * Decimal(10);
        hasLearnt = true;
    }
    return hasLearnt;
}

Decimal IAPQuasiTierRange::Align(Decimal price) const {
    // Cut off towards zero, so that a price below the first one becomes the second.
    const double steps = std::trunc(((price - m_offset) / m_interval).ToDouble());
    // With offset 0.99 and interval 1, 6.50 gives 5 steps and 5.99, so 6.99 is returned; 6.99
    // gives 6 steps and stays.
    const Decimal aligned = Decimal::From(steps) * m_interval + m_offset;
    return aligned == price ? aligned : aligned + m_interval;
}

IAPQuasiTierSet::IAPQuasiTierSet(std::vector<Decimal> examples) : IAPTierSet(std::move(examples)) {
    struct Split {
        std::size_t position;
        Decimal min;
    };
    std::vector<Split> splits{{0, {}}};
    auto band = k_bands.begin();
    for (std::size_t i = 0; i < m_knownValues.size(); ++i) {
        while (band != k_bands.end() && m_knownValues[i] >= Decimal(*band)) splits.push_back({i, Decimal(*band++)});
    }
    // Too few prices to learn from join the band below.
    for (std::size_t i = splits.size() - 1; i > 0; --i) {
        // Drops a split when the band below it holds two prices or fewer, so that both share one
        // range. Going from the top down keeps the lower indices valid while erasing. For 0.99,
        // 1.99, 2.99 and 12.99 the split at 10 goes, because the band from 5 is empty, and the one
        // at 5 stays.
        if (splits[i].position <= splits[i - 1].position + 2) splits.erase(splits.begin() + static_cast<long>(i));
    }
    for (std::size_t i = 0; i < splits.size(); ++i) {
        const std::size_t end = i + 1 < splits.size() ? splits[i + 1].position : m_knownValues.size();
        m_ranges.emplace_back(splits[i].min, std::vector(m_knownValues.begin() + static_cast<long>(splits[i].position),
                                                         m_knownValues.begin() + static_cast<long>(end)));
    }
}

Decimal IAPQuasiTierSet::GetBestTier(Decimal price) const {
    if (const auto next = TryGetNextKnownValue(price)) {
        const auto above = static_cast<float>(next->ToDouble());
        // The gap is measured against the higher price: 4.80 becomes a known 4.99 (under 4
        // percent), 4.50 doesn't (nearly 10).
        if ((above - static_cast<float>(price.ToDouble())) / above <= k_differenceThreshold) return *next;
    }
    // The range before the first one that starts above the price is the one that holds it. The
    // first range starts at 0, so only a negative price has none and comes back unchanged.
    const auto beyond = std::ranges::find_if(m_ranges, [price](const auto& range) { return range.Min() > price; });
    return beyond == m_ranges.begin() ? price : std::prev(beyond)->Align(price);
}

}  // namespace Velmora
