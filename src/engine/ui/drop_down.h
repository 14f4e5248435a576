#pragma once

#include <string>
#include <vector>

#include "engine/ui/control.h"
#include "engine/ui/label.h"
#include "engine/ui/wired_calls.h"

namespace engine {

// Shows one of several texts, and opens a list of all of them to choose from.
// The row in its list is a pattern, copied for each text: a Button with a Label, and perhaps a part "Tick" that marks
// the chosen one.
class DropDown : public Control {
public:
    const std::vector<std::string>& Options() const { return m_options; }
    void SetOptions(std::vector<std::string> options);
    void AddOption(std::string option);

    int Selected() const { return m_selected; }
    // Tells listeners when it changes something; the silent one never does.
    void Select(int index);
    void SelectSilently(int index);

    void Open();
    void Close();
    bool IsOpen() const;

    Event<int>& ChangeEvent() { return m_changeEvent; }

    void OnClick(Vec2 point) override;

protected:
    void OnCreated() override;
    void OnDisabled() override;

private:
    void Show();
    void MakeRows();

    std::vector<std::string> m_options;
    int m_selected = 0;
    WiredCalls m_onChange;
    Ref<Label> m_caption;
    Ref<Object> m_list;  // there while it is open
    Ref<Object> m_row;
    std::vector<Ref<Object>> m_rows;
    Event<int> m_changeEvent;
    DESCRIBE(DropDown, (Control), m_options, m_selected, m_onChange, m_caption, m_list, m_row, Select, SelectSilently,
             Open, Close)
};

}  // namespace engine
