/*
 * Turns the bare addresses of a recorded crash into text. NameStack opens a Symbols session on the
 * memory map in the record, then asks it for one name per frame. The constructor reports the
 * modules before the first lookup, and each lookup falls back on a plainer answer when symbols or
 * lines are missing.
 */
#include "analytics/reports/crashes/stack_names.h"

#include <cstdio>
#include <cstdlib>
#include <memory>

#include <cxxabi.h>
#include <elfutils/libdwfl.h>
#include <fmt/format.h>

namespace Velmora {

namespace {

std::string Readable(const char* symbol) {
    int status = 0;
    // The demangler allocates the name with malloc, so free has to release it. It gives null for a
    // symbol that is no C++ name, such as a C function, and the symbol then stays as it is.
    const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(symbol, nullptr, nullptr, &status),
                                                           std::free);
    return name ? name.get() : symbol;
}

// Reads the symbols of the program and its libraries, which lay in memory as the record says.
class Symbols {
public:
    explicit Symbols(const std::string& memoryMap) : m_session(dwfl_begin(&k_callbacks), dwfl_end) {
        if (!m_session || memoryMap.empty()) return;
        const std::unique_ptr<std::FILE, decltype(&std::fclose)> map(
            fmemopen(const_cast<char*>(memoryMap.data()), memoryMap.size(), "r"), std::fclose);
        // Modules can be reported only between begin and end. Without a readable map the session
        // knows no modules, and NameOf gives plain addresses.
        dwfl_report_begin(m_session.get());
        if (map) dwfl_linux_proc_maps_report(m_session.get(), map.get());
        dwfl_report_end(m_session.get(), nullptr, nullptr);
    }

    std::string NameOf(std::uint64_t address) const {
        Dwfl_Module* module = m_session ? dwfl_addrmodule(m_session.get(), address) : nullptr;
        if (!module) return fmt::format("{:#x}", address);
        Dwarf_Addr start = 0;
        const std::string file = dwfl_module_info(module, nullptr, &start, nullptr, nullptr, nullptr, nullptr, nullptr);
        const char* symbol = dwfl_module_addrname(module, address);
        // A library file.so loaded at 0x7000 and an address of 0x7123 give "file.so+0x123". A path
        // without a slash is kept whole, as npos + 1 is 0.
        if (!symbol) return fmt::format("{}+{:#x}", file.substr(file.rfind('/') + 1), address - start);
        int line = 0;
        Dwfl_Line* source = dwfl_module_getsrc(module, address);
        const char* path = source ? dwfl_lineinfo(source, nullptr, &line, nullptr, nullptr, nullptr) : nullptr;
        if (!path) return Readable(symbol);
        const std::string_view place(path);
        return fmt::format("{} ({}:{})", Readable(symbol), place.substr(place.rfind('/') + 1), line);
    }

private:
    static constexpr Dwfl_Callbacks k_callbacks{dwfl_linux_proc_find_elf, dwfl_standard_find_debuginfo, nullptr,
                                                nullptr};
    std::unique_ptr<Dwfl, decltype(&dwfl_end)> m_session;
};

}  // namespace

std::string NameStack(const engine::CrashRecord& record) {
    const bool isSameProgram = record.program == engine::CrashRecord::CurrentProgram();
    // Another build may have other code at the same places, so its map is withheld rather than
    // giving wrong names.
    const Symbols symbols(isSameProgram ? record.memoryMap : "");
    std::string stack;
    for (std::size_t i = 0; i < record.frames.size(); ++i) {
        // All but the place of a crash stand behind their call, which may be another line.
        const bool isPlaceOfCrash = i == 0 && record.signal != 0;
        // A return address of 0x1005 is looked up as 0x1004, which lies inside the call.
        stack += symbols.NameOf(record.frames[i] - (isPlaceOfCrash ? 0 : 1)) + "\n";
    }
    return stack;
}

}  // namespace Velmora
