#pragma once

#include <optional>
#include <vector>

#include "engine/scene/template.h"
#include "engine/ui/scroll_view.h"
#include "events/league/leader_board_entry_view.h"

namespace Velmora {

// The league's board, a long list. Rows that matter stay in sight: when one scrolls away, a copy of it waits at the
// edge behind which it lies.
class LeaderBoardViewController : public engine::Component {
public:
    void Clear();
    void AddEntry(const LeaderBoardRow& row, bool staysInSight);
    // Some rows are left out here.
    void AddDivider() { m_dividerTemplate.Instantiate(m_scroll->Content()); }
    // As near to the middle as the list lets it. The way there from another position can be seen.
    void CentreViewOnPosition(int position, std::optional<int> from = {});
    void SetScrollable(bool isScrollable) { m_scroll->SetScrollable(isScrollable); }

protected:
    void OnCreated() override;

private:
    struct Entry {
        int position;
        engine::Ref<engine::Object> row;
        engine::Ref<engine::Object> pinned;  // its copy; none for those that may go out of sight
    };

    engine::Object& MakeRow(const LeaderBoardRow& row, engine::Object* parent);
    engine::Rect PlaceInView(const engine::Object& row) const;
    std::optional<float> ScrollPositionOf(int position) const;
    engine::Routine Scroll(float from, float to);
    void UpdatePinnedEntries();

    engine::Ref<engine::ScrollView> m_scroll;
    engine::Ref<engine::Object> m_pinnedRows;  // lies over the list, as large as what is seen of it
    engine::TemplateLink m_entryTemplate;
    engine::TemplateLink m_playerTemplate;
    engine::TemplateLink m_firstPlaceTemplate;
    engine::TemplateLink m_dividerTemplate;
    float m_scrollSeconds = 1.2f;
    std::vector<Entry> m_entries;
    DESCRIBE(LeaderBoardViewController, (engine::Component), m_scroll, m_pinnedRows, m_entryTemplate, m_playerTemplate,
             m_firstPlaceTemplate, m_dividerTemplate, m_scrollSeconds)
};

}  // namespace Velmora
