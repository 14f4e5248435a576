#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <utility>

#include "engine/graphics/sprite.h"
#include "engine/scene/template.h"

namespace Velmora::UI {

// A shower of small pictures that fly one after another along an arc from one place to another: won coins on their way
// to their counter. It destroys itself when the last one has landed.
class CurrencyStream : public engine::Component {
public:
    // A place that may move; the object's counts while there is one.
    struct Place {
        engine::Ref<engine::Object> object;
        engine::Vec3 position;
        engine::Vec3 Now() const { return object ? object->WorldPosition() : position; }
    };
    struct Info {
        Place start, end;
        engine::Vec3 cp1Offset, cp2Offset;  // where the arc is pulled to, from its start and from its end
        std::optional<std::pair<engine::Vec2, engine::Vec2>> scales;  // in the world, at the start and at the end
        float travelDuration = 0;                                     // seconds for each picture
        float timeBetweenCurrency = 0;                                // seconds
        int currencyQuantity = 0;                                     // pictures
        engine::TemplateLink currencyTemplate;                        // an ArcingSelfDestructor
        engine::SpriteRef picture;                                    // none: that of the template
        std::function<void()> onCurrencyLaunched;
        std::function<void()> onFinalCurrencyLaunched;
        std::function<void(int index)> onCurrencyLand;
        std::function<void()> onStreamCompleted;
    };

    // On a new object below the container, which it lies over.
    static CurrencyStream& Create(engine::Object* container, int sortingOrder);

    void Initialise(Info info) { m_info = std::move(info); }
    // Ends it now: what flies lands, and nobody hears that the stream is complete.
    void Shutdown();

protected:
    void Update() override;
    // A popup that closes or hides takes its streams along; whoever waits for them must go on.
    void OnDisabled() override { Complete(); }

private:
    void Launch();
    void Complete();

    std::optional<Info> m_info;  // none before the start and after the end
    float m_elapsed = 0;
    int m_launched = 0;
    std::shared_ptr<int> m_landed =
        std::make_shared<int>(0);  // what still flies at the end counts on without the stream
    DESCRIBE(CurrencyStream, (engine::Component))
};

}  // namespace Velmora::UI
