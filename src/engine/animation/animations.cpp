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

// A little less than two frames, which are never quite of the same length.
constexpr float k_calmStep = 1.5f / 60;
float s_calmSeconds = 0;  // since calm things moved
double s_calmNow = 0;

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

double Animations::CalmNow() { return s_calmNow; }

void Animations::Update() {
    if (std::exchange(s_hasGaps, false)) {
        std::erase_if(s_entries, [](const Entry& entry) { return !entry.component; });
    }
    s_calmSeconds += Time::Delta();
    const bool isForCalm = s_calmSeconds >= k_calmStep;
    if (isForCalm) s_calmNow = Time::Now();
    // By index: what the clips call may switch others on and off.
    for (std::size_t i = 0, count = s_entries.size(); i < count; ++i) {
        const Entry entry = s_entries[i];
        if (!entry.component) continue;
        const bool isCalm = entry.animated->IsCalm();
        if (isCalm && !isForCalm) continue;
        try {
            const Container::Scope scope(entry.component->GetObject().GetScene().GetContainer());
            entry.animated->Advance(isCalm ? s_calmSeconds : Time::Delta());
        } catch (...) {
            Log::CurrentException(fmt::format("Animating {} failed", entry.component->GetObject().Path()));
        }
    }
    if (isForCalm) s_calmSeconds = 0;
}

}  // namespace engine
