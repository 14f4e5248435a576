#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include <fmt/format.h>

#include "debug/framework/debug_page.h"
#include "engine/scene/component.h"
#include "engine/ui/button.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "engine/ui/text_input.h"
#include "engine/ui/toggle.h"

namespace Velmora {

// A column that code fills with buttons, switches and texts, so that tools for testers need no design of their own.
// Things go into rows or grids, from the top:
//
//     items.BeginRow();
//     items.AddMultiStepItem("Coins", {1, 100}, [this] { return Coins(); }, [this](int step) { AddCoins(step); });
//     items.BeginGrid();
//     items.AddButton("Win the level", [this] { m_game.ForceLevelWin(); });
//
// Values are asked for again and again, and after each step at once: what is shown always holds.
class DebugMenuItems : public engine::Component {
public:
    using Action = std::function<void()>;
    using Text = std::function<std::string()>;

    // What is added next stands side by side, or in cells. Without either a grid begins by itself.
    void BeginRow() { m_currentMenuItemsGroup = &Make("DebugRow", &GetObject()); }
    void BeginGrid() { m_currentMenuItemsGroup = &Make("DebugGrid", &GetObject()); }

    engine::Button& AddButton(const std::string& label, Action action);
    // For what can't be undone: the first touch only asks.
    void AddRiskyButton(const std::string& label, Action action);
    void AddText(const std::string& text);
    void AddText(Text text);
    // A row of its own for what may be longer than a line.
    void AddLongText(Text text);
    // "250 Coins" between buttons such as -100 and +100. `value` gives a number or a text.
    template <class Value>
    void AddMultiStepItem(const std::string& label, std::vector<int> steps, Value value,
                          std::function<void(int)> change) {
        AddSteps(
            "Change " + label, std::move(steps), [label, value] { return fmt::format("{} {}", value(), label); },
            std::move(change));
    }
    void AddSlider(const std::string& label, float min, float max, std::function<float()> value,
                   std::function<void(float)> change);
    void AddToggle(const std::string& label, std::function<bool()> isOn, std::function<void(bool)> change);
    // Called at every letter.
    engine::TextInput& AddInput(const std::string& placeholder, std::function<void(const std::string&)> change);
    // Leaves only those things below it whose labels hold what is typed.
    void AddFilter(const std::string& placeholder);
    engine::DropDown& AddDropDown(std::vector<std::string> options, int selected, std::function<void(int)> change);
    // Something that the caller made by himself.
    void AddCustomElement(engine::Object& element) { element.SetParent(Group()); }

    // All that a page has, below what is there; by the name of its class.
    void Add(const std::string& page);

    // Asks for all values again.
    void Refresh();
    // Fills it anew, where a step changes what there is.
    void Rebuild();
    // The tester has gone elsewhere: the pages hear of it, and go.
    void Leave();
    void Clear();

protected:
    void Update() override;
    void OnDestroyed() override { Clear(); }

private:
    static constexpr double k_pollRate = 0.25;  // seconds

    static engine::Object& Make(const std::string& name, engine::Object* parent);
    engine::Object* Group();
    // Test suites press them by their names: "@Change Coin/+100".
    void AddSteps(const std::string& name, std::vector<int> steps, Text text, std::function<void(int)> change);
    void Show(engine::Label& label, Text text);
    // What a finger does: afterwards all values are asked for again, if the page is still there. What fails is told on
    // the page.
    Action Then(Action action);
    void ShowFailure(const std::string& reason);
    void ShowOnly(const std::string& term, const engine::Object& filterRow);
    void RemoveObjects();
    void AddHintToScene(const std::string& page, const std::string& scene);

    engine::Ref<engine::Object> m_currentMenuItemsGroup;
    engine::Ref<engine::Object> m_failure;  // of the last step
    std::vector<Action> m_refreshers;
    std::vector<std::unique_ptr<DebugPage>> m_pages;
    std::vector<std::unique_ptr<DebugPage>> m_closedPages;  // one of their own buttons may have closed them just now
    double m_lastPoll = 0;
    DESCRIBE(DebugMenuItems, (engine::Component))
};

}  // namespace Velmora
