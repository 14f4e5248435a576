/*
 * Shows the state of the device, the process and the save, and offers switches, a reset and
 * several ways to crash. Facts about the device are put in as finished text when the page is
 * built, while numbers that move are given as functions that read them anew. Two helpers serve the
 * pages: one shortens byte counts, the other picks a value out of Linux's text files. Resetting
 * the save is spread over time: saving stops at once, but the files go only when the process
 * exits.
 */
#include <csignal>
#include <exception>
#include <fstream>
#include <stdexcept>

#include <cxxabi.h>
#include <sys/utsname.h>
#include <unistd.h>

#include "core/persistence/player_state/player_state_controller.h"
#include "core/utils/build_info.h"
#include "debug/diagnostics/diagnostics_overlays.h"
#include "debug/diagnostics/screenshots.h"
#include "debug/framework/debug_menu_items.h"
#include "debug/framework/debug_menu_service.h"
#include "engine/app/main_loop.h"
#include "engine/audio/audio.h"
#include "engine/base/storage/player_files.h"
#include "engine/graphics/picture_library.h"
#include "engine/graphics/picture_memory.h"
#include "engine/graphics/shader_rehearsal.h"
#include "engine/scene/scene.h"
#include "engine/scene/screen.h"
#include "engine/scene/world.h"
#include "services/localisation/localisation_manager.h"

// What the machine and the program do, and what they are made to do.

namespace Velmora {

namespace {

// "3 KB": whole units, of which there are 1024 at most.
std::string SizeText(std::int64_t bytes) {
    // Each step divides by 1024 and drops the remainder: 5000000 bytes become 4882 KB and then "4
    // MB". Exactly 1024 still fits its unit and stays "1024 B". After four steps the rest is
    // counted in TB, however much it is.
    for (const char* unit : {"B", "KB", "MB", "GB"}) {
        if (bytes <= 1024) return fmt::format("{} {}", bytes, unit);
        bytes >>= 10;
    }
    return fmt::format("{} TB", bytes);
}

// What stands behind a word at the beginning of a line, as in /proc.
std::string ReadLineOf(const char* file, std::string_view word) {
    // A file that can't be opened gives no lines, so it ends in "unknown" just like a word that
    // isn't found.
    std::ifstream lines(file);
    for (std::string line; std::getline(lines, line);) {
        // The first line that begins with the word wins. In /proc/cpuinfo, which repeats its
        // entries for each processor, that is the first processor's.
        if (!line.starts_with(word)) continue;
        // Skips whatever separates word and value: "MemTotal:   16384 kB" gives "16384 kB", and
        // PRETTY_NAME="Some Linux" gives Some Linux. A word with nothing behind it gives an empty
        // text, not "unknown".
        const std::size_t value = line.find_first_not_of(" \t:=\"", word.size());
        line = value == std::string::npos ? "" : line.substr(value);
        // Cuts at the closing quote. Without one, find returns npos and substr keeps the whole
        // line.
        return line.substr(0, line.find('"'));
    }
    return "unknown";
}

// What can be put over the picture, and taken of it.
class DebugUtilsPage : public DebugPage {
public:
    DebugUtilsPage(FPSUtils& fps, TextureMemoryUtils& memory, OnScreenConsoleUtils& console, DebugMenuService& menu)
        : m_fps(fps), m_memory(memory), m_console(console), m_menu(menu) {}

    void Populate(DebugMenuItems& items) override {
        items.BeginGrid();
        items.AddToggle(
            "Display FPS", [this] { return m_fps.IsShown(); }, [this](bool shown) { m_fps.SetShown(shown); });
        items.AddToggle(
            "Display Texture Memory", [this] { return m_memory.IsShown(); },
            [this](bool shown) { m_memory.SetShown(shown); });
        // There is no separate flag for this one: it counts as on while the console object exists.
        items.AddToggle(
            "Display Console Output", [this] { return m_console.OnScreenConsole() != nullptr; },
            [this](bool shown) { m_console.SetOnScreenConsoleEnabled(shown); });
        items.AddToggle("Interface", &Screenshots::IsInterfaceShown, &Screenshots::SetInterfaceShown);
        items.AddButton("Give memory back", [] {
            engine::PictureLibrary::ReleaseUnused();
            engine::Audio::ReleaseUnused();
        });
        for (const int scale : {1, 2, 4}) {
            items.AddButton(fmt::format("Picture, {}x as large", scale), [this, scale] {
                // The menu is closed before the picture is asked for, so that it doesn't cover
                // what is to be taken.
                m_menu.CloseDebugMenu();
                Screenshots::TakeSuperScreenshot(scale);
            });
        }
    }

private:
    FPSUtils& m_fps;
    TextureMemoryUtils& m_memory;
    OnScreenConsoleUtils& m_console;
    DebugMenuService& m_menu;
};
REGISTER_DEBUG_PAGE(DebugUtilsPage);

// What the build, the hardware and the system say of themselves. All of it is read in Populate, so
// a change, such as another screen size, shows only when the page is built again.
class DeviceInfoPage : public DebugPage {
public:
    void Populate(DebugMenuItems& items) override {
        const BuildManager::BuildData& build = BuildManager::Data();
        AddTitle(items, "App");
        AddLine(items, "Product Name", build.ApplicationIdentifier);
        AddLine(items, "Version", build.ApplicationVersion);
        AddLine(items, "Backend", std::string(engine::EnumName(build.GMEnvironment)));
        AddLine(items, "Store", std::string(engine::EnumName(build.Vendor)));
        AddLine(items, "Player's files", engine::Folders::Persistent().string());
        AddTitle(items, "Device Hardware");
        AddLine(items, "Ram", ReadLineOf("/proc/meminfo", "MemTotal"));
        AddLine(items, "CPU", ReadLineOf("/proc/cpuinfo", "model name"));
        // Counts the processors that are online now; those switched off are left out.
        AddLine(items, "CPU Core Count", std::to_string(::sysconf(_SC_NPROCESSORS_ONLN)));
        AddLine(items, "Graphics", engine::ShaderRehearsal::Driver());
        const engine::Vec2 size = engine::Screen::Size();
        AddLine(items, "Screen", fmt::format("{}x{}, {} dpi", size.x, size.y, engine::Screen::Dpi()));
        // Zeroed first, so that the fields are empty texts and not arbitrary bytes if uname fails.
        utsname system{};
        ::uname(&system);
        AddTitle(items, "Device Software");
        AddLine(items, "OS", ReadLineOf("/etc/os-release", "PRETTY_NAME"));
        AddLine(items, "Kernel", system.release);
        AddLine(items, "Device Name", system.nodename);
        // getenv returns null for a variable that isn't set, and a std::string can't be made from
        // null.
        const char* language = std::getenv("LANG");
        AddLine(items, "System Language", language ? language : "none");
    }

private:
    // Also begins a new grid, so the lines added after a title are laid out apart from those
    // before it.
    static void AddTitle(DebugMenuItems& items, const std::string& title) {
        items.AddLongText([title] { return "--- " + title; });
        items.BeginGrid();
    }
    static void AddLine(DebugMenuItems& items, const std::string& key, const std::string& value) {
        items.AddText(fmt::format("{}: {}", key, value));
    }
};
REGISTER_DEBUG_PAGE(DeviceInfoPage);

// Numbers that should not grow from scene to scene.
class ResourcePage : public DebugPage {
public:
    void Populate(DebugMenuItems& items) override {
        items.BeginGrid();
        items.AddText([] { return fmt::format("Objects: {}", engine::World::CountObjects()); });
        items.AddText([] { return fmt::format("Components: {}", CountComponents()); });
        items.AddText([] { return TexturesText(); });
        items.AddText([] { return fmt::format("Sounds: {}", engine::Audio::CountLoaded()); });
        items.AddText([] { return fmt::format("Frames drawn: {}", engine::MainLoop::FramesDrawn()); });
        items.AddText([] { return "Memory: " + GetMemoryInUse(); });
    }

private:
    static std::size_t CountComponents() {
        // Adds up what each root of each loaded scene finds. Whole lists are gathered just for
        // their sizes, so the cost grows with the scenes.
        std::size_t count = 0;
        for (const auto& scene : engine::Scenes::Loaded()) {
            for (const engine::Object* root : scene->Roots()) count += root->GetAll<engine::Component>().size();
        }
        return count;
    }

    static std::string TexturesText() {
        // Measured in two halves, which are added up both in number and in bytes.
        const auto world = engine::PictureMemory::Measure(true), others = engine::PictureMemory::Measure(false);
        return fmt::format("Textures: {}, {}", world.textures + others.textures, SizeText(world.bytes + others.bytes));
    }

    static std::string GetMemoryInUse() {
        // The file begins with two page counts, the whole address space and the part resident in
        // memory. The first is read only to get to the second. 25600 resident pages of 4096 bytes
        // make "100 MB"; if the file can't be read, the result is "0 B".
        std::ifstream statistics("/proc/self/statm");
        std::int64_t all = 0, resident = 0;
        statistics >> all >> resident;
        return SizeText(resident * ::sysconf(_SC_PAGESIZE));
    }
};
REGISTER_DEBUG_PAGE(ResourcePage);

// What is stored of the player, and how to get rid of it.
class SaveStatePage : public DebugPage {
public:
    SaveStatePage(PlayerStateController& saves, PlayerPrefsUtils& preferences)
        : m_saves(saves), m_preferences(preferences) {}

    void Populate(DebugMenuItems& items) override {
        items.BeginGrid();
        items.AddText([this] { return fmt::format("The save was {}", StateText()); });
        items.AddText(
            [] { return engine::PlayerFiles::IsWriteDue() ? "The disk has not taken all" : "All is on the disk"; });
        items.BeginGrid();
        items.AddRiskyButton("Reset Save and quit", [this] { ResetSave(); });
        items.AddRiskyButton("Reset PlayerPrefs", [this] { m_preferences.ResetKZRPlayerPrefs(); });
    }

private:
    std::string StateText() const {
        // There is no default, so a compiler that warns about unhandled enum values will point
        // here when a state is added. The empty text below is for values outside the enum.
        switch (m_saves.State()) {
            case engine::FileState::Missing: return "missing: a new player";
            case engine::FileState::Whole: return "whole";
            case engine::FileState::Unreadable: return "unreadable";
            case engine::FileState::Damaged: return "damaged";
            case engine::FileState::TooNew: return "from a later version";
        }
        return {};
    }

    // When the program is over: until then somebody may still write.
    void ResetSave() {
        // Static because atexit takes a plain function, which can't capture anything. It is
        // constructed before the function is registered, and exit works in reverse order, so the
        // path still exists when the function runs.
        static engine::Path s_folder;
        // Empty only until the first press, so a second one before the program ends doesn't
        // register the removal again.
        if (s_folder.empty()) {
            std::atexit([] {
                // With an error code remove_all reports a failure there instead of throwing; an
                // exception that left an exit function would end in std::terminate.
                std::error_code failure;
                std::filesystem::remove_all(s_folder, failure);
            });
        }
        s_folder = engine::Folders::Persistent();
        // Saving is stopped before the quit is asked for, so the controller is told while the main
        // loop still runs. Whatever others write to the folder until the exit goes with it.
        m_saves.StopSaving();
        engine::MainLoop::Quit();
    }

    PlayerStateController& m_saves;
    PlayerPrefsUtils& m_preferences;
};
REGISTER_DEBUG_PAGE(SaveStatePage);

// Ends the game in all the ways in which it should not end: for those who look after saves and reports of crashes.
class CrashPage : public DebugPage {
public:
    void Populate(DebugMenuItems& items) override {
        items.BeginGrid();
        // Forget lets the task run on without anybody waiting for it, since the button returns
        // before the exception is thrown.
        Add(items, "Throw an exception", [] { ThrowInNextFrame().Forget(); });
        Add(items, "Quit with error", [] { engine::MainLoop::Quit(-1); });
        Add(items, "Abort", [] { std::abort(); });
        // Goes through the installed terminate handler first, which "Abort" passes by.
        Add(items, "Terminate", [] { std::terminate(); });
        // The function in which a call to a pure virtual method ends under the Itanium C++ ABI,
        // called here directly.
        Add(items, "Pure virtual function", [] { abi::__cxa_pure_virtual(); });
        // Only the signal is sent, without a bad access to memory. A handler for SIGSEGV gets to
        // run, whereas SIGKILL below can't be handled and leaves no time for exit functions.
        Add(items, "Access violation", [] { std::raise(SIGSEGV); });
        Add(items, "Kill", [] { std::raise(SIGKILL); });
    }

private:
    // What buttons, services and components throw is caught; what a condition throws that somebody waits for is not.
    static engine::Task<> ThrowInNextFrame() {
        // The frame of the press is kept, and the condition stays false as long as it lasts.
        // Pressed in frame 120, it throws when first asked in frame 121 or later, and thus outside
        // the button's own call.
        const std::uint64_t now = engine::Time::Frame();
        co_await engine::Until([now] {
            if (engine::Time::Frame() == now) return false;
            throw std::runtime_error("[Crash reports] Exception forced from debug panel.");
        });
    }
    static void Add(DebugMenuItems& items, const std::string& label, DebugMenuItems::Action action) {
        items.AddRiskyButton(label, std::move(action));
    }
};
REGISTER_DEBUG_PAGE(CrashPage);

}  // namespace

}  // namespace Velmora
