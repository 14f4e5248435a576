/*
 * Times three parts of a popup's life: building it and laying it out, updating it while nothing
 * changes, and drawing it. Stage gives each benchmark a project of its own with a camera and a
 * canvas, and MakePopup the template that is instantiated below that canvas. Stage keeps Update
 * and Draw apart, so that either half of a frame can be timed alone.
 */
#include "allocations.h"

#include "engine/app/frame.h"
#include "engine/base/resources.h"
#include "engine/graphics/picture_library.h"
#include "engine/graphics/renderer.h"
#include "engine/platform/window.h"
#include "engine/scene/camera.h"
#include "engine/scene/drawable.h"
#include "engine/scene/layout.h"
#include "engine/scene/painter.h"
#include "engine/scene/scene.h"
#include "engine/scene/screen.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/ui/look.h"

namespace engine {
namespace {

constexpr double k_step = 1.0 / 60;

// A screen to put a popup on, drawn without a window.
class Stage {
public:
    // The folders are set first, because the resource root is derived from them two lines further
    // on.
    Stage() {
        const Path program = std::filesystem::read_symlink("/proc/self/exe").parent_path();
        Folders::Set(program / "data", program, program);
        Resources::AddRoot(Folders::Content() / "resources");
        Look::Load();
        Scenes::SetProject(&m_project);
        m_window = std::make_unique<Window>(WindowOptions{"benchmark", {1920, 1080}, true});
        m_renderer = std::make_unique<Renderer>();
        Screen::Set({1920, 1080}, 0);
        Object::Create("Camera").Add<Camera>();
        m_canvas = &Object::Create("Canvas");
        m_canvas->Add<Canvas>();
    }
    // This body runs before the members are destroyed, so the frame's work ends and the pictures
    // are dropped while project, window and renderer still exist.
    ~Stage() {
        Frame::EndAll();
        Scenes::SetProject(nullptr);
        PictureLibrary::Clear();
    }

    Object& GetCanvas() { return *m_canvas; }
    void Update() { Frame::Step(k_step, m_project); }
    void Draw() {
        m_renderer->BeginFrame({1920, 1080});
        Painter::Paint(*m_renderer);
        m_window->Present();
    }
    int DrawCalls() const { return m_renderer->Statistics().drawCalls; }

private:
    // The order of the members counts: they are destroyed from the bottom up, the renderer before
    // its window and the project last. The canvas is a plain pointer that this class never
    // deletes.
    Container m_project{"the project"};
    std::unique_ptr<Window> m_window;
    std::unique_ptr<Renderer> m_renderer;
    Object* m_canvas;
};

// A popup of some 200 objects: a panel with a list of rows, each with its icon, its texts and a button.
std::unique_ptr<Template> MakePopup() {
    const JsonValue row = ParseJson(R"({"extends": "Controls/ListRow", "children": [
        {"extends": "Controls/GreenButton", "anchor": "right"}]})",
                                    "row");
    // An array of 31 equal rows, made from a count and a value.
    const JsonValue rows(31, row);
    JsonValue popup = ParseJson(R"({"extends": "Controls/PopupPanel", "parts": {"Content": {"children": [
        {"extends": "Controls/ScrollList", "parts": {"View/Content": {}}}]}}})",
                                "popup");
    // "View/Content" is a single key that names a part by its path, not two levels of JSON. Child
    // 0 is the ScrollList from the text above.
    popup["parts"]["Content"]["children"][0]["parts"]["View/Content"]["children"] = rows;
    return Template::FromJson(popup, "popup");
}

void BM_OpeningAPopup(benchmark::State& state) {
    Stage stage;
    const auto popup = MakePopup();
    stage.Update();
    // Counted before the first popup, so that the stage's own objects stay out of the figure.
    const int before = World::CountObjects();
    for (auto _ : state) {
        Object& made = popup->Instantiate(&stage.GetCanvas());
        // Asked for here so that the layout falls into the timed part, and not into the Update
        // below, where the clock stands still.
        Layouts::ArrangeNow(made);
        state.PauseTiming();
        state.counters["objects"] = World::CountObjects() - before;
        // Each round removes its popup off the clock; otherwise they would pile up on the canvas
        // and later rounds would measure a fuller screen.
        made.Destroy();
        stage.Update();
        state.ResumeTiming();
    }
}
BENCHMARK(BM_OpeningAPopup)->Unit(benchmark::kMicrosecond);

// Everything that the main thread does for a frame in which nothing changes.
void BM_SteadyPopup(benchmark::State& state) {
    Stage stage;
    MakePopup()->Instantiate(&stage.GetCanvas());
    // Ten whole frames go by first, so that work done only when a popup appears isn't taken for
    // the cost of a steady frame.
    for (int i = 0; i < 10; ++i) stage.Update(), stage.Draw();
    {
        const AllocationCounter counter(state);
        for (auto _ : state) stage.Update();
    }
}
BENCHMARK(BM_SteadyPopup)->Unit(benchmark::kMicrosecond);

void BM_DrawingASteadyPopup(benchmark::State& state) {
    Stage stage;
    MakePopup()->Instantiate(&stage.GetCanvas());
    for (int i = 0; i < 10; ++i) stage.Update(), stage.Draw();
    {
        // The braces end the counter before the draw calls are stored, since adding that entry may
        // itself take from the heap.
        const AllocationCounter counter(state);
        for (auto _ : state) stage.Draw();
    }
    state.counters["draw calls"] = stage.DrawCalls();
}
BENCHMARK(BM_DrawingASteadyPopup)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
