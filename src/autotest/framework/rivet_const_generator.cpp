/*
 * Turns the list of callable test methods into a header of string constants, and tells whether the
 * header compiled into this program still fits the game. Generate stores a checksum of the names
 * beside them; DoesNeedGenerated compares a fresh one from ChecksumOf with it.
 */
#include "autotest/framework/rivet_const_generator.h"

#include <algorithm>

#include "autotest/framework/rivet_method_consts.h"
#include "autotest/hooks/rivet_exceptions.h"
#include "autotest/hooks/rivet_utils.h"
#include "core/utils/code_builder.h"

namespace Velmora::Rivet {

// Joins the names with single spaces, so "A.B" and "C.D" are summed as "A.B C.D". The text depends
// on order too, so callers must pass the methods in a stable order.
std::int32_t RivetConstGenerator::ChecksumOf(const std::vector<RawTestMethodMeta>& methods) {
    std::string names;
    for (const RawTestMethodMeta& method : methods) names += (names.empty() ? "" : " ") + method.Name;
    return RivetUtils::GetChecksum(names);
}

// Compares with the constant built into this program, so a newly written header counts only after
// a rebuild.
bool RivetConstGenerator::DoesNeedGenerated(std::int32_t checksum) { return checksum != RivetMethodConsts::Checksum; }

void RivetConstGenerator::Generate(const std::vector<RawTestMethodMeta>& methods, const engine::Path& target) {
    RivetUtils::Log("Generating consts and saving to " + target.string());
    CodeBuilder code;
    code.Line("// This file is generated: changes will be overwritten.");
    code.Line("// " + DateTime::Now().ToText());
    code.Line(fmt::format("// {} names of methods that tests may call.", methods.size()));
    code.Line(
        "// Who uses these instead of texts has them completed by his editor, and a method that was renamed breaks");
    code.Line("// the build instead of a test.");
    code.Line("// clang-format off");
    code.Line("#pragma once");
    code.Line();
    code.Line("#include <cstdint>");
    code.Line();
    code.Line("namespace Velmora::Rivet {");
    code.Line();
    code.Line("struct RivetMethodConsts {");
    code.Indent();
    for (const RawTestMethodMeta& method : methods) {
        std::string name = method.Name;
        // Dots can't stand in an identifier, so A.B.C becomes A_B_C, while the value keeps its
        // dots because it is the lookup key. Names that differ only in dot and underscore would
        // clash and not compile.
        std::ranges::replace(name, '.', '_');
        code.Line(fmt::format("static constexpr const char* {} = \"{}\";", name, method.Name));
    }
    code.Line("// Of the names above, to find out whether they are still those of the game.");
    code.Line(fmt::format("static constexpr std::int32_t Checksum = {};", ChecksumOf(methods)));
    code.Unindent();
    code.Line("};");
    code.Line();
    code.Line("}  // namespace Velmora::Rivet");
    if (!code.Save(target)) throw RivetException(target.string() + " can't be written");
}

}  // namespace Velmora::Rivet
