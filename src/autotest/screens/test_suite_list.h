/*
 * Pairs a list with the rows it makes. A tapped row raises its own event, and the list raises
 * EntryTappedEvent with that same row, so a screen listens once to each list and not to each row.
 * A tap does not change the mark; that is left to the listener, who calls SetSelected.
 */
#pragma once

#include <vector>

#include "autotest/framework/test_libraries.h"
#include "engine/scene/component.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

namespace Velmora::Rivet::UI {

// A row of the list: a suite, how many tests it has, and whether it was chosen.
class TestSuiteEntry : public engine::Component {
public:
    engine::Event<TestSuiteEntry&> TappedEvent;

    void Setup(const Rivet::RawTestSuite& suite);
    const Rivet::RawTestSuite& RawTestSuite() const { return m_suite; }
    bool Selected() const { return m_selected; }
    void SetSelected(bool isSelected);
    void SetAlternateBackground(bool isAlternate);
    void OnTapped() { TappedEvent.Raise(*this); }

private:
    Rivet::RawTestSuite m_suite;
    engine::Ref<engine::Label> m_nameText, m_testCount;
    engine::Ref<engine::Object> m_unselectedIcon, m_selectedIcon;
    engine::Ref<engine::Image> m_background;
    engine::Color m_bgNormal, m_bgAlternate;
    // Change it only through SetSelected, which keeps the two icons in step with it.
    bool m_selected = false;
    DESCRIBE(TestSuiteEntry, (engine::Component), m_nameText, m_testCount, m_unselectedIcon, m_selectedIcon,
             m_background, m_bgNormal, m_bgAlternate, OnTapped)
};

// Suites, one below the other.
class TestSuiteList : public engine::Component {
public:
    engine::Event<TestSuiteEntry&> EntryTappedEvent;

    // Below those that are there.
    void Setup(const std::vector<const RawTestSuite*>& suites);
    // Destroys the rows, so a row got from Entries or from an event must not be used afterwards.
    void Clear();
    // From top to bottom, in the order in which Setup was given the suites.
    const std::vector<engine::Ref<TestSuiteEntry>>& Entries() const { return m_entries; }

private:
    engine::Ref<engine::Object> m_content;
    engine::TemplateLink m_testSuiteEntryTemplate;
    float m_startingY = 0;  // of the first row
    std::vector<engine::Ref<TestSuiteEntry>> m_entries;
    DESCRIBE(TestSuiteList, (engine::Component), m_content, m_testSuiteEntryTemplate, m_startingY)
};

// "1 test", "2 tests"
std::string CountOf(std::size_t number, const std::string& thing);

}  // namespace Velmora::Rivet::UI
