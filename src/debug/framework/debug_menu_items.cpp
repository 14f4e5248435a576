/*
 * Turns calls such as AddButton or AddSlider into template objects in a column and keeps what they
 * show in step with the game. Elements that show a value leave a function in m_refreshers, which
 * Refresh runs after a touch and about four times a second. Buttons, switches, sliders and
 * drop-downs act through Then, which also puts a failure on top of the column. Add keeps a page in
 * m_pages and lets it fill the column; Clear moves the pages to m_closedPages, where they live
 * until the next Update.
 */
#include "debug/framework/debug_menu_items.h"

#include <algorithm>
#include <map>

#include "debug/framework/debug_texts.h"
#include "debug/framework/debug_travel.h"
#include "engine/base/frame_time.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/ui/scroll_view.h"

namespace Velmora {

REGISTER_COMPONENT(DebugMenuItems);

namespace {

// Made at the first call, so it is ready even if a page is added while other statics are still
// being set up.
std::map<std::string, DebugPages::Kind>& Kinds() {
    static std::map<std::string, DebugPages::Kind> kinds;
    return kinds;
}

engine::Label& LabelOf(engine::Object& item, std::string_view part) {
    return *item.FindChild(part)->Get<engine::Label>();
}

}  // namespace

const DebugPages::Kind* DebugPages::Find(const std::string& name) {
    const auto found = Kinds().find(name);
    return found == Kinds().end() ? nullptr : &found->second;
}

bool DebugPages::Add(const std::string& name, Kind kind) { return Kinds().emplace(name, std::move(kind)).second; }

engine::Object& DebugMenuItems::Make(const std::string& name, engine::Object* parent) {
    return engine::TemplateLink("Prefabs/UI/Popups/Debug/" + name).Instantiate(parent);
}

engine::Object* DebugMenuItems::Group() {
    if (!m_currentMenuItemsGroup) BeginGrid();
    return m_currentMenuItemsGroup;
}

// --- what stands in it

void DebugMenuItems::Show(engine::Label& label, Text text) {
    m_refreshers.push_back([shown = engine::Ref(&label), text = std::move(text)] {
        if (shown) shown->SetText(text());
    });
    m_refreshers.back()();
}

DebugMenuItems::Action DebugMenuItems::Then(Action action) {
    return [self = engine::Ref(this), action = std::move(action)] {
        // It may end this page, and with it the button that holds the action.
        const Action running = action;
        // Copied like the action, because the captured one dies with the button. The reference is
        // asked again after the action, which may have destroyed this component.
        const auto page = self;
        if (page && page->m_failure) page->m_failure->Destroy();
        try {
            if (running) running();
            if (page) page->Refresh();
        } catch (const std::exception& error) {
            engine::Log::Exception("The debug menu", error);
            if (page) page->ShowFailure(error.what());
        }
    };
}

void DebugMenuItems::ShowFailure(const std::string& reason) {
    m_failure = &Make("DebugLongText", &GetObject());
    m_failure->SetAsFirstSibling();
    m_failure->Get<engine::Label>()->SetText("That failed: " + reason);
    if (auto* list = GetObject().GetInParents<engine::ScrollView>()) list->SetNormalizedPosition({0, 1});
}

engine::Button& DebugMenuItems::AddButton(const std::string& label, Action action) {
    engine::Object& item = Make("DebugMenuButton", Group());
    LabelOf(item, "Label").SetText(label);
    item.SetName(label);  // test suites press it by its name
    auto& button = *item.Get<engine::Button>();
    button.ClickEvent().Add(this, Then(std::move(action)));
    return button;
}

void DebugMenuItems::AddRiskyButton(const std::string& label, Action action) {
    const auto isAsked = std::make_shared<bool>(false);
    engine::Button& button = AddButton(label, [isAsked, action = std::move(action)] {
        // The first touch finds false, sets the flag and does nothing more; the refresh that
        // follows turns "Reset" into "Sure? Reset". The second touch finds true and runs the
        // action.
        if (std::exchange(*isAsked, true)) action();
    });
    Show(*button.GetObject().GetInChildren<engine::Label>(),
         [label, isAsked] { return *isAsked ? "Sure? " + label : label; });
}

void DebugMenuItems::AddText(const std::string& text) {
    AddText([text] { return text; });
}

void DebugMenuItems::AddText(Text text) { Show(LabelOf(Make("DebugText", Group()), "Label"), std::move(text)); }

void DebugMenuItems::AddLongText(Text text) {
    Show(*Make("DebugLongText", &GetObject()).Get<engine::Label>(), std::move(text));
    // What comes next must begin a new grid below this text, not go on filling the group above it.
    m_currentMenuItemsGroup = nullptr;
}

void DebugMenuItems::AddSteps(const std::string& name, std::vector<int> steps, Text text,
                              std::function<void(int)> change) {
    engine::Object& item = Make("MultiStepItem", Group());
    item.SetName(name);
    Show(LabelOf(item, "Display"), std::move(text));
    const auto add = [&](int step) -> engine::Object& {
        engine::Object& made = Make("MultiStepButton", &item);
        made.SetName(step == 0 ? "0" : fmt::format("{:+}", step));
        LabelOf(made, "Label").SetText(made.Name());
        made.Get<engine::Button>()->ClickEvent().Add(this, Then([change, step] { change(step); }));
        return made;
    };
    // The small steps lie next to the value.
    std::ranges::sort(steps);
    // Each pass puts the negative button in front and the positive one at the end: {1, 100} gives
    // -1, value, +1 and then -100, -1, value, +1, +100.
    for (const int step : steps) {
        add(-step).SetAsFirstSibling();
        add(step);
    }
}

void DebugMenuItems::AddSlider(const std::string& label, float min, float max, std::function<float()> value,
                               std::function<void(float)> change) {
    engine::Object& item = Make("SliderField", Group());
    LabelOf(item, "Label").SetText(label);
    Show(LabelOf(item, "Value"), [value] { return fmt::format("{:.2f}", value()); });
    auto& slider = *item.GetInChildren<engine::Slider>(true);
    slider.SetRange(min, max);
    m_refreshers.push_back([shown = engine::Ref(&slider), value] {
        // A slider under the finger is left alone, or the refresh would pull the handle back.
        // Setting it silently keeps the refresh from calling change.
        if (shown && !shown->IsPressed()) shown->SetValueSilently(value());
    });
    m_refreshers.back()();
    slider.ChangeEvent().Add(this,
                             [this, change = std::move(change)](float chosen) { Then([&] { change(chosen); })(); });
}

void DebugMenuItems::AddToggle(const std::string& label, std::function<bool()> isOn, std::function<void(bool)> change) {
    engine::Object& item = Make("ToggleItem", Group());
    LabelOf(item, "Label").SetText(label);
    auto& toggle = *item.GetInChildren<engine::Toggle>(true);
    m_refreshers.push_back([shown = engine::Ref(&toggle), isOn = std::move(isOn)] {
        // Read back after each touch, so a change that the game didn't take flips the switch back.
        if (shown) shown->SetOnSilently(isOn());
    });
    m_refreshers.back()();
    toggle.ChangeEvent().Add(this, [this, change = std::move(change)](bool isSet) { Then([&] { change(isSet); })(); });
}

engine::TextInput& DebugMenuItems::AddInput(const std::string& placeholder,
                                            std::function<void(const std::string&)> change) {
    auto& input = *Make("DebugInput", Group()).Get<engine::TextInput>();
    input.SetPlaceholder(placeholder);
    input.ChangeEvent().Add(this, std::move(change));
    return input;
}

void DebugMenuItems::AddFilter(const std::string& placeholder) {
    BeginRow();
    // The row is captured now, since the member moves on to the next group. Whatever should be
    // filtered needs a group begun after this row.
    AddInput(placeholder, [this, row = m_currentMenuItemsGroup](const std::string& term) { ShowOnly(term, *row); });
}

void DebugMenuItems::ShowOnly(const std::string& term, const engine::Object& filterRow) {
    const auto& groups = GetObject().Children();
    // The index is asked for at each letter, because ShowFailure can push the row down. With the
    // row at 2, groups from 3 on are filtered; a long text stands in the column itself and stays.
    for (std::size_t i = static_cast<std::size_t>(filterRow.SiblingIndex()) + 1; i < groups.size(); ++i) {
        for (engine::Object* item : groups[i]->Children()) {
            const auto* label = item->GetInChildren<engine::Label>(true);
            if (label) item->SetActive(DebugTexts::Holds(label->Text(), term));
        }
    }
}

engine::DropDown& DebugMenuItems::AddDropDown(std::vector<std::string> options, int selected,
                                              std::function<void(int)> change) {
    auto& menu = *Make("DebugDropDown", Group()).Get<engine::DropDown>();
    menu.SetOptions(std::move(options));
    menu.SelectSilently(selected);
    menu.ChangeEvent().Add(this, [this, change = std::move(change)](int index) { Then([&] { change(index); })(); });
    return menu;
}

// --- pages

void DebugMenuItems::Add(const std::string& name) {
    const DebugPages::Kind* kind = DebugPages::Find(name);
    if (!kind) return engine::Log::Error("{}: there is no page of that name for the debug menu", name);
    // The scene is checked before the page is made, because make takes its services from the
    // scene's container.
    if (!kind->scene.empty() && engine::Scenes::Active().Name() != kind->scene)
        return AddHintToScene(name, kind->scene);
    try {
        // Kept before it fills the column, so that its elements can refer to it. If Populate
        // fails, the page and what it has added so far remain, with the reason below.
        m_pages.push_back(kind->make(engine::Scenes::Active().GetContainer()));
        m_pages.back()->Populate(*this);
    } catch (const std::exception& error) {
        // Copied, as error ends with this block while the text is asked for at each refresh.
        const std::string reason = error.what();
        AddLongText([=] { return fmt::format("{} can't be used here: {}", name, reason); });
    }
}

void DebugMenuItems::AddHintToScene(const std::string& page, const std::string& scene) {
    AddLongText([=] { return fmt::format("{} works in the {} only.", page, scene); });
    BeginRow();
    AddButton("Go there",
              [scene] { engine::Scenes::Active().GetContainer().Get<DebugTravel>().GoTo("Scenes/" + scene); });
}

// --- its life

void DebugMenuItems::Refresh() {
    // Set first, so that after a refresher throws, Update waits a whole interval before it tries
    // again.
    m_lastPoll = engine::Time::RealNow();
    for (std::size_t i = 0; i < m_refreshers.size(); ++i) m_refreshers[i]();
}

void DebugMenuItems::Update() {
    // Clear can run inside an action of such a page, so the pages are let go only here.
    m_closedPages.clear();
    // Testers stop the game's own time.
    if (engine::Time::RealNow() - m_lastPoll > k_pollRate) Refresh();
}

void DebugMenuItems::RemoveObjects() {
    m_refreshers.clear();
    m_currentMenuItemsGroup = nullptr;
    // A copy, since destroying a child may change the list being walked.
    const std::vector<engine::Object*> children = GetObject().Children();
    for (engine::Object* child : children) child->Destroy();
}

// The page objects stay, and with them their state. Only what Populate adds comes back, not
// elements added from outside, such as subpage buttons.
void DebugMenuItems::Rebuild() {
    RemoveObjects();
    for (const auto& page : m_pages) page->Populate(*this);
}

void DebugMenuItems::Leave() {
    // Pages hear of it before their elements are removed. Clear alone, as in
    // DebugMenuPage::Forget, tells them nothing.
    for (const auto& page : m_pages) page->OnClosed();
    Clear();
}

void DebugMenuItems::Clear() {
    RemoveObjects();
    for (auto& page : std::exchange(m_pages, {})) m_closedPages.push_back(std::move(page));
}

}  // namespace Velmora
