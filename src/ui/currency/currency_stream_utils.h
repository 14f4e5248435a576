#pragma once

#include <functional>
#include <string>
#include <utility>

#include "engine/base/ordered_map.h"
#include "ui/currency/currency_stream.h"
#include "ui/currency/top_menu_items.h"

namespace Velmora::UI {

class TopMenuController;

// One stream of currency: how it looks, which designers say, and where it goes, which code adds.
struct CurrencyStreamConfig {
    engine::TemplateLink CurrencyTemplate;
    engine::TemplateLink CollectFXTemplate;  // placed where a picture lands
    float CurrencyTravelTime = 0.6f;         // seconds
    float TimePerCurrency = 0.07f;           // seconds
    int MAXAmountOfCurrencies = 10;
    int MINValuePerCurrency = 1;
    int CurrencySortingOrder = 25;
    TopMenuItems TopMenuItem = TopMenuItems::None;  // what the bar shows meanwhile
    engine::Vec3 Cp1Offset{-300, 0};                // from the start
    engine::Vec3 Cp2Offset{0, -200};                // from the end
    DESCRIBE(CurrencyStreamConfig, (), CurrencyTemplate, CollectFXTemplate, CurrencyTravelTime, TimePerCurrency,
             MAXAmountOfCurrencies, MINValuePerCurrency, CurrencySortingOrder, TopMenuItem, Cp1Offset, Cp2Offset)

    int Amount = 0;
    engine::SpriteRef Picture;  // none: that of the template
    CurrencyStream::Place Origin;
    CurrencyStream::Place Target;
    std::optional<std::pair<engine::Vec2, engine::Vec2>> Scales;  // none: the template's own
    engine::Ref<engine::Object> CurrencyStreamContainer;
};

// The streams that several screens share, by name.
struct CurrencyStreamConfigs {
    static constexpr const char* k_path = "Prefabs/Rewards/CurrencyStreamCfg";

    engine::OrderedMap<std::string, CurrencyStreamConfig> Configs;
    DESCRIBE(CurrencyStreamConfigs, (), Configs)
};

class CurrencyStreamUtils {
public:
    // Splits an amount into the value of one picture and their number. The last one carries what is left.
    static std::pair<int, int> GetCurrencyValues(int amount, int maxAmountOfCurrencies, int minValuePerCurrency);
};

// Plays one stream, and tells its owner how to count: down at the source as pictures leave, up at the counter as they
// land.
class CurrencyStreamHandler : public engine::Tracked {
public:
    // All may be left out.
    struct Callbacks {
        std::function<void(int remaining)> onCountUpdate;  // at the start and after every launch
        std::function<void(int value)> onAddCurrency;      // a picture has landed
        std::function<void()> onCurrencyUpdate;            // all have landed: time to show the true total
        std::function<void()> onFinalCurrencyLaunched;
        std::function<void()> onCompleted;
    };

    // Without a top menu nothing but the stream is shown.
    CurrencyStreamHandler(TopMenuController* topMenuController, CurrencyStreamConfig config, Callbacks callbacks);

    // Ends with the last launch or, if asked, when all have landed. Ends too when the stream is cut short, and at once
    // when there is nothing to stream.
    engine::Routine PlayCurrencyStream(bool waitOnCurrencyCount);
    // What flies lands now and counts; the rest is left out, and the stream does not complete.
    void Shutdown();

private:
    void OnCurrencyLaunched();
    void OnFinalCurrencyLaunched();
    void OnCurrencyLand(int index);
    void OnStreamCompleted();

    TopMenuController* m_topMenuController;
    CurrencyStreamConfig m_streamConfig;
    Callbacks m_callbacks;
    engine::Ref<CurrencyStream> m_currencyStream;
    int m_valuePerCurrency = 0;
    int m_numberOfCurrency = 0;
    int m_remainingAmount = 0;
    bool m_finished = false;  // the last picture has left
    bool m_countingFinished = false;
    bool m_isShutDown = false;
};

}  // namespace Velmora::UI
