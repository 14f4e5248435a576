/*
 * Builds the list of the board, scrolls it to a place and keeps chosen rows in sight by means of
 * copies. AddEntry makes the row and, where asked, a hidden copy in a layer over the list; each
 * scroll then compares the real rows with the visible area and shows or hides the copies. Rows
 * have to be added from the best place down, because the copies are stacked in the order of
 * m_entries. After the last one CentreViewOnPosition arranges the list and places the copies for
 * the first time.
 */
#include "events/league/leader_board_view_controller.h"

#include <algorithm>
#include <ranges>

#include "engine/animation/easing.h"
#include "engine/base/frame_time.h"
#include "engine/scene/layout.h"

namespace Velmora {

REGISTER_COMPONENT(LeaderBoardViewController);

void LeaderBoardViewController::OnCreated() {
    m_scroll->ChangeEvent().Add(this, [this](engine::Vec2) { UpdatePinnedEntries(); });
}

void LeaderBoardViewController::Clear() {
    m_entries.clear();
    // The inner loop relies on Destroy taking the child out of its parent at once.
    for (engine::Object* list : {m_scroll->Content(), m_pinnedRows.Get()}) {
        while (!list->Children().empty()) list->Children().front()->Destroy();
    }
}

engine::Object& LeaderBoardViewController::MakeRow(const LeaderBoardRow& row, engine::Object* parent) {
    // The player is asked about first, so he keeps his own template even when he leads.
    const engine::TemplateLink& made = row.IsCurrentPlayer ? m_playerTemplate
                                       : row.Position == 1 ? m_firstPlaceTemplate
                                                           : m_entryTemplate;
    engine::Object& object = made.Instantiate(parent);
    if (auto* view = object.Get<LeaderBoardEntryView>()) view->Init(row);
    return object;
}

void LeaderBoardViewController::AddEntry(const LeaderBoardRow& row, bool staysInSight) {
    engine::Object& made = MakeRow(row, m_scroll->Content());
    engine::Object* pinned = staysInSight ? &MakeRow(row, m_pinnedRows) : nullptr;
    if (pinned) pinned->SetActive(false);
    m_entries.push_back({row.Position, &made, pinned});
}

void LeaderBoardViewController::CentreViewOnPosition(int position, std::optional<int> from) {
    // Rows just added have no final place before the layout has run, and everything below measures
    // them.
    engine::Layouts::ArrangeNow(GetObject());
    const auto end = ScrollPositionOf(position);
    const auto start = from ? ScrollPositionOf(*from) : end;
    // Without a row for the starting position the list jumps straight to the end position, and
    // nothing is animated.
    if (end) m_scroll->SetNormalizedPosition({0, start.value_or(*end)});
    UpdatePinnedEntries();
    if (start && end && *start != *end) StartRoutine(Scroll(*start, *end));
}

// From 0 at the lower end to 1 at the top; none when there is no such row.
std::optional<float> LeaderBoardViewController::ScrollPositionOf(int position) const {
    const auto entry = std::ranges::find(m_entries, position, &Entry::position);
    if (entry == m_entries.end()) return {};
    const float viewHeight = m_scroll->GetObject().Size().y, hidden = m_scroll->Content()->Size().y - viewHeight;
    if (hidden <= 0) return 1.0f;
    // With a view of 500 over a content of 2000, 1500 are hidden. A row whose centre lies 700
    // below the top gives 1 - (700 - 250) / 1500 = 0.7. Near both ends the clamp holds the list at
    // its edge.
    const float wayDown = PlaceInView(*m_scroll->Content()).Max().y - PlaceInView(*entry->row).Center().y;
    return 1 - engine::Clamp01((wayDown - viewHeight / 2) / hidden);
}

// Until a finger takes over.
engine::Routine LeaderBoardViewController::Scroll(float from, float to) {
    for (float time = 0; time < m_scrollSeconds && !m_scroll->IsDragged(); time += engine::Time::Delta()) {
        m_scroll->SetNormalizedPosition(
            {0, engine::Eased(engine::Ease::EaseInOutCubic, from, to, time / m_scrollSeconds)});
        co_await engine::NextFrame();
    }
    // The loop stops short of the full time, so the exact end is set here, unless the player is
    // dragging.
    if (!m_scroll->IsDragged()) m_scroll->SetNormalizedPosition({0, to});
}

engine::Rect LeaderBoardViewController::PlaceInView(const engine::Object& row) const {
    // Measured in the space of the pinned rows, so that places can be compared with its edges and
    // handed to the copies as they are.
    const engine::Affine toView = m_pinnedRows->ToWorld().Inverse();
    const auto corners = row.WorldCorners();
    const engine::Vec2 low = toView.Point(corners[0]), high = toView.Point(corners[2]);
    return engine::Rect::FromCorners(low, high);
}

// The better places wait above, one below the other, the others at the lower end.
void LeaderBoardViewController::UpdatePinnedEntries() {
    constexpr float k_tolerance = 0.5f;
    const engine::Rect view = m_pinnedRows->LocalRect();
    float top = view.Max().y, bottom = view.y;
    const auto pin = [](const Entry& entry, const engine::Rect& place, float y) {
        entry.pinned->SetActive(true);
        entry.pinned->SetSize(place.Size());
        entry.pinned->SetAnchoredPosition({place.Center().x, y});
    };
    std::vector<const Entry*> others;
    for (const Entry& entry : m_entries) {
        if (!entry.pinned) continue;
        const engine::Rect place = PlaceInView(*entry.row);
        // Every pinned copy lowers the edge for the next row. With the top at 250, a row 80 high
        // whose upper edge is at 300 is pinned with its centre at 210, and the next one is pinned
        // once it rises over 170.
        if (place.Max().y <= top + k_tolerance) {
            others.push_back(&entry);
            continue;
        }
        pin(entry, place, top - place.height / 2);
        top -= place.height;
    }
    // From the last row up, so that the lowest place takes the bottom edge and better ones stack
    // above it. Rows in full sight end up here too and have their copies hidden.
    for (const Entry* entry : std::views::reverse(others)) {
        const engine::Rect place = PlaceInView(*entry->row);
        if (place.y >= bottom - k_tolerance) {
            entry->pinned->SetActive(false);
            continue;
        }
        pin(*entry, place, bottom + place.height / 2);
        bottom += place.height;
    }
}

}  // namespace Velmora
