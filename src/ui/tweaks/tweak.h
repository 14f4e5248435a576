#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/tweaks/property_tweak.h"
#include "engine/base/ordered_map.h"
#include "engine/scene/component.h"

namespace Velmora::UI {

// A name by which tweaks in event data find an object, wherever in a screen it stands.
class TweakIdentifier : public engine::Component {
public:
    const std::string& ID() const { return m_id; }

private:
    std::string m_id;
    DESCRIBE(TweakIdentifier, (engine::Component), m_id)
};

// What event data changes about a screen that it shares with the rest of the game: properties of one object, and
// further changes for parts below it.
//
//     {"Tweaks": [{"type": "ObjectActive", "data": {"Value": true}}],
//      "Children": {"@Panel/Title": {...}, "ribbon": {...}}}
//
// A child's key is a path behind an "@", or the ID of all parts that carry such a TweakIdentifier.
class Tweak {
public:
    // Own changes come first, then those of the children in their order.
    void Apply(engine::Object& object) const;
    void AfterRead();

private:
    std::vector<RawPropertyTweak> Tweaks;
    engine::OrderedMap<std::string, Tweak> Children;
    std::vector<std::shared_ptr<const PropertyTweak>> m_made;
    DESCRIBE(Tweak, (), Tweaks, Children)
};

}  // namespace Velmora::UI
