#include "engine/animation/animations.h"

#include <algorithm>
#include <vector>

#include "engine/base/frame_time.h"
#include "engine/base/log.h"
#include "engine/scene/scene.h"

namespace engine {

namespace {

struct Entry {
    Component* component;  // null once it left
    IAnimated* animated;
};
std::vector<Entry> s_entries;
bool s_hasGaps = false;

}  // namespace

void Animations::Add(Component& component, IAnimated& animated) { s_entries.push_back({&component, &animated}); }

void Animations::Remove(const Component& component) {
    // From the back, since scenes leave as they came.
    const auto found = std::find_if(s_entries.rbegin(), s_entries.rend(),
                                    [&component](const Entry& entry) { return entry.component == &component; });
    if (found == s_entries.rend()) return;
    found->component = nullptr;
    s_hasGaps = true;
}

void Animations::Update() {
    if (std::exchange(s_hasGaps, false)) {
        std::erase_if(s_entries, [](const Entry& entry) { return !entry.component; });
    }
    // By index: what the clips call may switch others on and off.
    for (std::size_t i = 0, count = s_entries.size(); i < count; ++i) {
        const Entry entry = s_entries[i];
        if (!entry.component) continue;
        try {
            const Container::Scope scope(entry.component->GetObject().GetScene().GetContainer());
            entry.animated->Advance(Time::Delta());
        } catch (...) {
            Log::CurrentException(fmt::format("Animating {} failed", entry.component->GetObject().Path()));
        }
    }
}

}  // namespace engine
