#include "engine/app/main_loop.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <thread>

#include <malloc.h>

#include "engine/app/frame.h"
#include "engine/app/frame_diary.h"
#include "engine/app/last_work.h"
#include "engine/app/start_pictures.h"
#include "engine/audio/audio.h"
#include "engine/base/device/crash_handler.h"
#include "engine/base/frame_time.h"
#include "engine/base/log.h"
#include "engine/base/main_thread.h"
#include "engine/base/random.h"
#include "engine/base/resources.h"
#include "engine/base/storage/player_files.h"
#include "engine/base/worker_pool.h"
#include "engine/graphics/picture_library.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/shader_rehearsal.h"
#include "engine/input/input.h"
#include "engine/platform/graphics_worker.h"
#include "engine/platform/window.h"
#include "engine/scene/camera.h"
#include "engine/scene/painter.h"
#include "engine/scene/screen.h"
#include "engine/scene/template.h"
#include "engine/ui/look.h"

namespace engine {

namespace {

constexpr double k_step = 1.0 / 60;

constexpr double k_secondsToStart = 2;
constexpr double k_hurriedFrame = 0.05;

using Clock = std::chrono::steady_clock;

double s_secondsPerFrame = k_step;
Clock::time_point s_hurryEnd;
bool s_isQuitting = false;
int s_exitCode = 0;
long s_framesDrawn = 0;

double SecondsSince(Clock::time_point start) { return std::chrono::duration<double>(Clock::now() - start).count(); }

Path DesktopFolder(const char* variable, const char* below, const std::string& name) {
    if (const char* folder = std::getenv(variable); folder && *folder) return Path(folder) / name;
    const char* home = std::getenv("HOME");
    return Path(home ? home : "/tmp") / below / name;
}

// What a picture took goes back to the machine with it. By default memory that was given back once is kept, in pieces
// that later pictures don't fit into: after an evening that was as much again as the game needs.
void GiveMemoryBack() {
    mallopt(M_MMAP_THRESHOLD, 1 << 20);
    // But what a frame takes stays for the next one: fetching it anew from the machine sixty times a second took longer
    // than all the rest, and now and then a tenth of a second.
    mallopt(M_TRIM_THRESHOLD, 32 << 20);
}

void SetFolders(const RunOptions& options, const std::string& name) {
    const Path program = std::filesystem::read_symlink("/proc/self/exe");
    const Path content = options.content ? std::filesystem::absolute(*options.content) : program.parent_path() / "data";
    const Path persistent =
        options.data ? *options.data / "persistent" : DesktopFolder("XDG_DATA_HOME", ".local/share", name);
    const Path cache = options.data ? *options.data / "cache" : DesktopFolder("XDG_CACHE_HOME", ".cache", name);
    Folders::Set(content, persistent, cache);
    std::error_code error;
    std::filesystem::create_directories(persistent, error);
    std::filesystem::create_directories(cache, error);
}

// A game that was closed a moment ago may still have something to finish, and stores what is due only after that.
bool OpenPlayerFiles() {
    constexpr double k_longest = LastWork::k_longest + 3;
    const Clock::time_point start = Clock::now();
    while (!PlayerFiles::Open(Folders::Persistent(), Folders::Cache())) {
        if (SecondsSince(start) > k_longest) return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
    return true;
}

// Where the player left the window last time.
Path PlaceFile() { return Folders::Persistent() / "Window.json"; }

std::optional<WindowPlace> LastPlace(const RunOptions& options) {
    if (options.isOffscreen || options.hasSize) return std::nullopt;
    const auto text = Files::Read(PlaceFile());
    if (!text) return std::nullopt;
    try {
        return FromJson<WindowPlace>(ParseJson(*text, PlaceFile().string()), PlaceFile().string());
    } catch (const DataError&) {
        return std::nullopt;  // it opens where it would for a new player
    }
}

// The player leaves the game alone, and may switch off the machine.
void TurnAway() {
    Input::FeedFocus(false);
    PlayerFiles::WriteDue();
}

void Feed(const InputEvent& event) {
    switch (event.kind) {
        case InputKind::TouchBegan: return Input::FeedTouch(event.finger, TouchPhase::Began, event.position);
        case InputKind::TouchMoved: return Input::FeedTouch(event.finger, TouchPhase::Moved, event.position);
        case InputKind::TouchEnded: return Input::FeedTouch(event.finger, TouchPhase::Ended, event.position);
        case InputKind::Hover: return Input::FeedHover(event.position);
        case InputKind::Wheel: return Input::FeedWheel(event.wheel);
        case InputKind::KeyDown: return Input::FeedKey(event.text, true);
        case InputKind::KeyUp: return Input::FeedKey(event.text, false);
        case InputKind::Text: return Input::FeedText(event.text);
        case InputKind::Focus: return Input::FeedFocus(true);
        case InputKind::Unfocus: return TurnAway();
        case InputKind::Resize: return;  // the size is read every frame
        case InputKind::Quit: return MainLoop::Quit();
    }
}

}  // namespace

MainLoop::MainLoop(RunOptions options, const std::string& title, const std::string& name)
    : m_options(std::move(options)) {
    s_isQuitting = false;
    s_exitCode = 0;
    Hurry(m_options.scene.empty() ? k_secondsToStart : 0);
    MainThread::Claim();
    GiveMemoryBack();
    SetFolders(m_options, name);
    Resources::AddRoot(Folders::Content() / "resources");
    if (!OpenPlayerFiles()) throw FolderInUse(Folders::Persistent().string() + " belongs to a game that is running");
    CrashHandler::Install(Folders::Persistent() / "Crashes" / "last.record");
    Look::Load();
    if (m_options.stats) FrameDiary::Open();
    if (m_options.isOffscreen || m_options.seed) Random::Seed(static_cast<std::uint32_t>(m_options.seed.value_or(1)));
    if (m_options.isOffscreen) {
        WorkerPool::WorkInStep();
        Time::FollowGameTimeFrom(std::chrono::sys_days{std::chrono::January / 5 / 2026} + std::chrono::hours(10));
    }
    // Workers read while the window opens, which takes as long.
    if (!m_options.isOffscreen && m_options.scene.empty() && !m_options.level) StartPictures::Expect();
    const Vec2 size{static_cast<float>(m_options.width), static_cast<float>(m_options.height)};
    m_window = std::make_unique<Window>(WindowOptions{title, size, m_options.isOffscreen, LastPlace(m_options)});
    FrameDiary::NoteMoment("the window is open");
    if (!m_options.isOffscreen) GraphicsWorker::Start();
    m_renderer = std::make_unique<Renderer>();
    s_renderer = m_renderer.get();
    Screen::Set(m_window->Size(), m_window->Dpi());
    Audio::Open(m_options.isOffscreen);
    if (!m_options.touches) return;
    if (const auto text = Files::Read(*m_options.touches)) m_touches = TouchScript(*text, m_options.touches->string());
    else Log::Error("{} can't be read", m_options.touches->string());
}

MainLoop::~MainLoop() {
    WorkerPool::Stop();
    GraphicsWorker::Stop();
    Audio::Close();
    Template::Forget();
    StartPictures::Forget();
    PictureLibrary::Clear();
    PlayerFiles::Close();
}

void MainLoop::Quit(int exitCode) {
    s_isQuitting = true;
    s_exitCode = exitCode;
}

void MainLoop::SetFrameRate(int frameRate) { s_secondsPerFrame = 1.0 / std::max(frameRate, 1); }

void MainLoop::Hurry(double seconds) {
    s_hurryEnd = Clock::now() + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(seconds));
}
bool MainLoop::IsHurrying() { return Clock::now() < s_hurryEnd; }

long MainLoop::FramesDrawn() { return s_framesDrawn; }

Event<>& MainLoop::QuittingEvent() {
    static Event<> event;
    return event;
}

void MainLoop::FeedInput() {
    Input::BeginFrame();
    for (const InputEvent& event : std::vector<InputEvent>(m_window->TakeEvents())) Feed(event);
    Screen::Set(m_window->Size(), m_window->Dpi());
    m_touches.Play(m_now);
}

// Without a window only the frames that somebody looks at are drawn, so that hours of play pass in minutes. The game
// itself looks at what a camera draws into a picture.
bool MainLoop::IsDrawnNow() const {
    if (!m_options.isOffscreen)
        return !IsHurrying() || (!Camera::All().empty() && m_now - m_lastDrawn >= k_hurriedFrame);
    if (m_options.stats) return true;
    if (std::ranges::any_of(Camera::All(), [](const Camera* camera) { return camera->Target() != nullptr; }))
        return true;
    return IsPictureDue();
}

bool MainLoop::IsPictureDue() const {
    return std::ranges::any_of(m_options.pictures, [this](const auto& picture) { return m_now >= picture.second; });
}

// Whether the last frame can stay on the screen. While everything moves, only a few frames in a row are compared now
// and then: enough to notice when only calm things do, which stand still in every second frame.
bool MainLoop::ShowsTheSame() {
    constexpr int k_round = 16, k_looks = 3;
    const bool wasUncovered = m_window->WasUncovered();
    if (m_options.isOffscreen || m_options.stats || IsPictureDue()) return false;
    const bool isLookedAt = m_movingFrames++ % k_round < k_looks;
    if (!isLookedAt || !m_renderer->WouldRepeat([this] { Draw(); }) || wasUncovered) return false;
    m_movingFrames = 0;
    return true;
}

void MainLoop::Draw() {
    m_renderer->BeginFrame(Screen::Size());
    Painter::Paint(*m_renderer);
}

void MainLoop::TakePictures() {
    std::erase_if(m_options.pictures, [this](const RunOptions::Picture& picture) {
        if (m_now < picture.second) return false;
        if (!m_renderer->ReadScreen().SavePng(picture.file)) s_exitCode = 1;
        return true;
    });
}

void MainLoop::WaitForNextFrame() {
    if (IsHurrying()) return std::this_thread::sleep_for(std::chrono::microseconds(500));
    static Clock::time_point s_next = Clock::now();
    const auto step = std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(s_secondsPerFrame));
    s_next = std::max(s_next + step, Clock::now());
    std::this_thread::sleep_until(s_next);
}

int MainLoop::Run(Container& project) {
    Clock::time_point last = Clock::now();
    while (!s_isQuitting) {
        const double seconds = m_options.isOffscreen ? k_step : SecondsSince(last);
        last = Clock::now();
        m_now += seconds;
        const double start = FrameDiary::SecondsWorked();
        const double heldUpBefore = m_options.stats ? FrameDiary::SecondsHeldUp() : 0;
        FeedInput();
        Frame::BeforeDrawing(seconds, project);
        const double work = FrameDiary::SecondsWorked() - start;
        if (IsDrawnNow() && !ShowsTheSame()) {
            m_lastDrawn = m_now;
            Draw();
            const double draw = FrameDiary::SecondsWorked() - start - work;
            const double heldUp = m_options.stats ? FrameDiary::SecondsHeldUp() - heldUpBefore : 0;
            TakePictures();
            m_window->Present();
            ++s_framesDrawn;
            if (m_options.stats) m_statistics.AddFrame(m_now, work, draw, heldUp, m_renderer->Statistics().drawCalls);
        } else {
            if (m_options.stats) m_statistics.AddFrame(m_now, work, 0, FrameDiary::SecondsHeldUp() - heldUpBefore, 0);
            if (!m_options.isOffscreen && IsHurrying()) ShaderRehearsal::Update();
        }
        Frame::AfterDrawing();
        StartPictures::Update();
        if (m_options.seconds && m_now >= *m_options.seconds) Quit(s_exitCode);
        if (!m_options.isOffscreen) WaitForNextFrame();
    }
    if (!m_options.isOffscreen && !m_options.hasSize)
        Files::Write(PlaceFile(), FormatJson(ToJson(m_window->Place()), true));
    // Who closes the game turns away from it, too.
    TurnAway();
    QuittingEvent().Raise();
    LastWork::Finish([this] {
        Audio::Close();
        if (!m_options.isOffscreen) m_window->Hide();
    });
    if (m_options.stats && !m_statistics.Write(*m_options.stats, m_window->SecondsToFirstFrame())) s_exitCode = 1;
    return s_exitCode;
}

}  // namespace engine
