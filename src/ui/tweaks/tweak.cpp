/*
 * Turns raw tweak records into ready ones after reading, then applies them to an object and,
 * through paths or identifiers, to the parts below it.
 */
#include "ui/tweaks/tweak.h"

namespace Velmora::UI {

REGISTER_COMPONENT(TweakIdentifier);

void Tweak::AfterRead() {
    m_made.clear();
    for (auto& tweak : PropertyTweakProvider().CreateFromRaw(Tweaks)) m_made.push_back(std::move(tweak));
}

void Tweak::Apply(engine::Object& object) const {
    for (const auto& tweak : m_made) tweak->Apply(object);
    if (Children.empty()) return;
    // Collected once, before any child's changes, so all IDs are matched against the same list.
    const auto identifiers = object.GetAll<TweakIdentifier>(false);
    for (const auto& [key, child] : Children) {
        // A lone "@" has no path behind it and is matched as an ID.
        if (key.size() > 1 && key.starts_with('@')) {
            if (engine::Object* part = object.FindChild(key.substr(1))) child.Apply(*part);
            continue;
        }
        for (const TweakIdentifier* identifier : identifiers) {
            if (identifier->ID() == key) child.Apply(identifier->GetObject());
        }
    }
}

}  // namespace Velmora::UI
