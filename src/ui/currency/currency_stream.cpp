/*
 * Launches pictures on a timer, counts them as they land and destroys its object once all are
 * down. Update drives this and idles until Initialise has supplied the info, so Create alone
 * starts nothing. Complete and Shutdown both empty m_info first, which marks the stream as over.
 */
#include "ui/currency/currency_stream.h"

#include "core/views/arcing_self_destructor.h"
#include "engine/base/log.h"
#include "engine/scene/drawable.h"
#include "engine/ui/image.h"

namespace Velmora::UI {

REGISTER_COMPONENT(CurrencyStream);

CurrencyStream& CurrencyStream::Create(engine::Object* container, int sortingOrder) {
    engine::Object& object = engine::Object::Create("CurrencyStream", container);
    object.Add<engine::SortingGroup>().SetOrder(sortingOrder);
    return object.Add<CurrencyStream>();
}

void CurrencyStream::Update() {
    if (!m_info) return;
    m_elapsed += engine::Time::Delta();
    const float nextLaunch = m_info->timeBetweenCurrency * static_cast<float>(m_launched);
    // The first picture leaves at once; at 0.07 seconds apart the fourth is due at 0.21. At most
    // one leaves per frame, so after a long frame the late ones follow frame by frame.
    if (m_launched < m_info->currencyQuantity && m_elapsed >= nextLaunch) Launch();
    // Launch may have ended the stream, hence the second look at m_info. A quantity of 0 completes
    // here in the first update.
    if (m_info && *m_landed >= m_info->currencyQuantity) Complete();
}

void CurrencyStream::Launch() {
    const Info info = *m_info;  // a listener may end the stream
    if (info.onCurrencyLaunched) info.onCurrencyLaunched();
    const engine::Vec3 start = info.start.Now(), end = info.end.Now();
    engine::Object& icon = info.currencyTemplate.Instantiate(&GetObject());
    icon.SetWorldPosition(start);
    if (auto* image = info.picture ? icon.Get<engine::Image>() : nullptr) image->SetSprite(info.picture);
    // Holds the shared counter and not the stream, which may be gone by then. The index is the
    // order of landing, not of launch.
    const auto onLanded = [land = info.onCurrencyLand, landed = m_landed] {
        const int index = (*landed)++;
        if (land) land(index);
    };
    if (auto* flight = icon.Get<ArcingSelfDestructor>()) {
        flight->Initialise({start, end, start + info.cp1Offset, end + info.cp2Offset, info.travelDuration, info.scales},
                           onLanded);
    } else {
        engine::Log::Error("{} can't fly: it has no ArcingSelfDestructor", info.currencyTemplate.Path());
        icon.Destroy();
        // Counts as landed, or the stream would wait for it forever.
        onLanded();
    }
    if (++m_launched == info.currencyQuantity && info.onFinalCurrencyLaunched) info.onFinalCurrencyLaunched();
}

void CurrencyStream::Complete() {
    if (!m_info) return;
    // Emptied before the callbacks and Destroy, so that a nested call or OnDisabled finds nothing
    // left to complete.
    const Info info = *std::exchange(m_info, std::nullopt);
    if (m_launched < info.currencyQuantity && info.onFinalCurrencyLaunched) info.onFinalCurrencyLaunched();
    if (info.onStreamCompleted) info.onStreamCompleted();
    GetObject().Destroy();
}

void CurrencyStream::Shutdown() {
    // Without the info, OnDisabled can't report completion when the object goes.
    m_info.reset();
    GetObject().Destroy();
}

}  // namespace Velmora::UI
