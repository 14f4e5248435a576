#include "autotest/actions/general_actions.h"

#include "autotest/framework/rivet_method_consts.h"
#include "autotest/framework/rivet_test_runner.h"
#include "autotest/hooks/rivet_exceptions.h"
#include "autotest/screens/rivet_test_canvas.h"
#include "core/finder/object_request.h"
#include "core/persistence/player_state/player_state_controller.h"
#include "engine/base/preferences.h"
#include "engine/base/storage/player_files.h"
#include "engine/scene/drawable.h"
#include "engine/scene/painter.h"
#include "engine/scene/screen.h"
#include "engine/ui/button.h"
#include "engine/ui/scroll_view.h"
#include "services/consent/consent_records.h"

namespace Velmora::Rivet::TestActions::General {

REGISTER_TEST_ACTION(ClearSaveDataAction);
REGISTER_TEST_ACTION(PinchScreenAction);
REGISTER_TEST_ACTION(PressButtonAction);
REGISTER_TEST_ACTION(TakeScreenshotAction);
REGISTER_TEST_ACTION(WaitForSecondsAction);

namespace {

// Where a finger would touch it: through the camera of its canvas, and without one through the last that sees it.
std::optional<engine::Vec2> PlaceOnScreen(const engine::Object& object) {
    const engine::Vec2 middle = object.WorldBounds().Center();
    const auto* canvas = object.GetInParents<engine::Canvas>();
    std::optional<engine::Vec2> place;
    for (const engine::Camera* camera : engine::Camera::All()) {
        const bool shows = canvas ? canvas->GetCamera() == camera : camera->ShownLayers().empty();
        if (shows && !camera->Target() && camera->WorldView().Contains(middle)) place = camera->WorldToScreen(middle);
    }
    return place;
}

// Who would take the touch instead; none when nobody would. What testers see of the run doesn't count.
const engine::Object* FindCover(const engine::Object& object, engine::Vec2 place) {
    for (const engine::Painter::Hit& hit : engine::Painter::HitsAt(place)) {
        const engine::Object& front = hit.drawable->GetObject();
        if (front.GetInParents<UI::RivetTestCanvas>()) continue;
        return &front == &object || front.IsBelow(object) ? nullptr : &front;
    }
    return nullptr;
}

// What keeps a player from pressing it, who waits too while a button is on its way, grey, or behind something. What is
// no button never becomes one.
std::string HindranceFor(ObjectRequest& request) {
    if (!request.Available()) return "is not there";
    const engine::Object& object = *request.SceneObject();
    const auto* button = object.Get<engine::Button>();
    if (!button) return {};
    if (!button->IsInteractable() || !engine::CanvasGroup::IsInteractable(object)) return "can't be used";
    // Lists can be scrolled.
    if (object.GetInParents<engine::ScrollView>()) return {};
    const auto place = PlaceOnScreen(object);
    if (!place) return "is not on the screen";
    const engine::Object* cover = FindCover(object, *place);
    return cover ? "lies behind " + cover->Path() : std::string();
}

}  // namespace

engine::Task<> ClearSaveDataAction::Invoke() {
    engine::Container& container = engine::Scenes::Active().GetContainer();
    if (container.Get<PlayerStateController>().CanSave()) Fail("The game has begun, and would write everything again");
    // What is still on its way to the disk must not come back.
    engine::PlayerFiles::WriteDue();
    for (const auto& entry : std::filesystem::directory_iterator(engine::Folders::Persistent())) {
        const std::string name = entry.path().filename().string();
        // The game holds on to the first, and the second tells what went wrong in earlier runs.
        if (name != ".lock" && name != "Crashes") std::filesystem::remove_all(entry.path());
    }
    // Both were read when the program started.
    container.Get<engine::Preferences>().DeleteAll();
    container.Get<ConsentRecords>().Delete();
    co_return;
}

engine::Task<> PinchScreenAction::Invoke() {
    const float amount = Direction == PinchDirection::In ? -1.0f : 1.0f;
    const engine::Vec2 middle = engine::Screen::Size() * 0.5f;
    const auto pinching =
        InvokeTestMethod(RivetMethodConsts::Velmora_CoreFramework_InputService_SpoofPinchZoom, -1, -1, amount, middle);
    co_await pinching;
    const engine::Task<> pausing = Wait(0.5f);
    co_await pausing;
}

engine::Task<> PressButtonAction::Invoke() {
    ObjectRequest request(ObjectIdentifierKey);
    const auto asking =
        InvokeTestMethod(RivetMethodConsts::Velmora_ObjectFinderSystem_AddRequest, -1, 0.5f, std::ref(request));
    co_await asking;
    std::string hindrance;
    const std::function<bool()> canBePressed = [&] { return (hindrance = HindranceFor(request)).empty(); };
    const engine::Task<> finding = UntilWithTimeout(canBePressed);
    std::exception_ptr error;
    try {
        co_await finding;
    } catch (...) { error = std::current_exception(); }
    if (error) throw RivetException(ObjectIdentifierKey + " " + hindrance, error);
    const engine::Ref<engine::Button> button = request.SceneObject()->Get<engine::Button>();
    if (!button) Fail(request.SceneObject()->Path() + " is no button");
    const engine::Task<> aiming = Wait(0.2f);
    co_await aiming;
    if (button) button->OnTouchDown({});
    const engine::Task<> pressing = Wait(0.2f);
    co_await pressing;
    if (!button) Fail(ObjectIdentifierKey + " went away under the finger");
    button->Click();
}

engine::Task<> TakeScreenshotAction::Invoke() {
    TestRunner()->TakeScreenshot(ScreenshotPath);
    co_return;
}

engine::Task<> WaitForSecondsAction::Invoke() { return Wait(Seconds); }

}  // namespace Velmora::Rivet::TestActions::General
