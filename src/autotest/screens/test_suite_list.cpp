/*
 * Builds one row for each suite from a template, stacks the rows downwards and passes their taps
 * on to the list's own listeners.
 */
#include "autotest/screens/test_suite_list.h"

#include <cmath>

namespace Velmora::Rivet::UI {

REGISTER_COMPONENT(TestSuiteEntry);
REGISTER_COMPONENT(TestSuiteList);

std::string CountOf(std::size_t number, const std::string& thing) {
    return fmt::format("{} {}{}", number, thing, number == 1 ? "" : "s");
}

void TestSuiteEntry::Setup(const Rivet::RawTestSuite& suite) {
    // A copy, so the row does not depend on the caller's suite.
    m_suite = suite;
    m_nameText->SetText(suite.Name);
    m_testCount->SetText(CountOf(suite.Tests.size(), "test"));
}

void TestSuiteEntry::SetSelected(bool isSelected) {
    m_selected = isSelected;
    m_selectedIcon->SetActive(isSelected);
    m_unselectedIcon->SetActive(!isSelected);
}

void TestSuiteEntry::SetAlternateBackground(bool isAlternate) {
    m_background->SetColor(isAlternate ? m_bgAlternate : m_bgNormal);
}

void TestSuiteList::Setup(const std::vector<const RawTestSuite*>& suites) {
    float y = m_startingY;
    bool isAlternate = false;
    for (const RawTestSuite* suite : suites) {
        auto* row = engine::Instantiate<TestSuiteEntry>(m_testSuiteEntryTemplate.Path(), m_content);
        if (!row) return;
        row->GetObject().SetAnchoredPosition({row->GetObject().AnchoredPosition().x, y});
        // Down is negative: from 0, rows 40 high sit at 0, -40 and -80, and y ends at -120, which
        // makes the content 120 high.
        y -= row->GetObject().Size().y;
        row->Setup(*suite);
        row->SetSelected(false);
        // Hands over the old value and flips it for the next row, so the first has the normal
        // background.
        row->SetAlternateBackground(std::exchange(isAlternate, !isAlternate));
        row->TappedEvent.Add(this, [this](TestSuiteEntry& tapped) { EntryTappedEvent.Raise(tapped); });
        m_entries.emplace_back(row);
    }
    m_content->SetSize({m_content->Size().x, std::abs(y)});
}

void TestSuiteList::Clear() {
    // The list is already empty while its rows are being destroyed.
    for (const auto& row : std::exchange(m_entries, {})) {
        if (row) row->GetObject().Destroy();
    }
}

}  // namespace Velmora::Rivet::UI
