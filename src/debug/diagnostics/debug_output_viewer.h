#pragma once

#include "debug/diagnostics/log_lines.h"
#include "engine/ui/label.h"
#include "engine/ui/text_input.h"

namespace Velmora {

// The game's log over the picture, for machines without a terminal: to scroll, to search, and to take along.
class DebugOutputViewer : public engine::Component {
public:
    void OnPageUpPressed();
    void OnPageDownPressed();
    void OnFirstPressed();
    void OnLastPressed();
    void OnClearPressed();
    // Folds the panel away, or out again.
    void OnTogglePressed() { m_container->SetActive(!m_container->IsActive()); }
    void OnFilterValueChanged(const std::string& filter);
    void ChangeFilterValue(const std::string& filter) { m_filter->SetText(filter); }

    // The whole log, to paste it elsewhere, or as a file beside the player's.
    void CopyLogs() const;
    void SaveLogs() const;

protected:
    void OnCreated() override;
    void Update() override;
    void OnDestroyed() override;

private:
    static constexpr std::size_t k_linesOnScreen = 20;
    struct Arrived;  // written from any thread

    std::size_t LastScroll() const;
    void ScrollTo(std::size_t line, bool followsEnd);
    void Show();

    engine::Ref<engine::Label> m_logText;
    engine::Ref<engine::Label> m_scrollPositionText;
    engine::Ref<engine::Object> m_container;
    engine::Ref<engine::TextInput> m_filter;

    std::shared_ptr<Arrived> m_arrived;
    int m_listener = 0;
    LogLines m_lines;
    std::size_t m_scroll = 0;  // the first line that is shown
    bool m_autoScroll = true;
    bool m_modified = true;
    DESCRIBE(DebugOutputViewer, (engine::Component), m_logText, m_scrollPositionText, m_container, m_filter,
             OnPageUpPressed, OnPageDownPressed, OnFirstPressed, OnLastPressed, OnClearPressed, OnTogglePressed,
             OnFilterValueChanged, CopyLogs, SaveLogs)
};

}  // namespace Velmora
