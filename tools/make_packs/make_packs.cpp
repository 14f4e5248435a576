#include <cstdio>
#include <set>

#include "content/packs/pack_maker.h"
#include "content/packs/pack_plan.h"
#include "content/packs/package_list.h"
#include "core/utils/log_utils.h"

namespace {

using namespace Velmora::Content;

bool Make(const PackPlan& plan, const engine::Path& source, const engine::Path& target) {
    std::set<std::string> made;
    bool isWhole = true;
    for (const PackPlan::Pack& pack : plan.Packs()) {
        if (!plan.HasContent(pack)) continue;
        const std::string name = pack.FullName();
        made.insert(name);
        const auto takes = [&](const std::string& file) { return &plan.PackOf(file) == &pack; };
        isWhole &= PackMaker(source, target / name, name, takes).Make();
    }
    // Those that the plan knew once.
    std::vector<engine::Path> old;
    for (const auto& entry : std::filesystem::directory_iterator(target)) {
        if (!made.contains(entry.path().filename())) old.push_back(entry.path());
    }
    for (const engine::Path& pack : old) std::filesystem::remove_all(pack);
    return isWhole;
}

}  // namespace

// make_packs PLAN SOURCE TARGET: makes the packs of the plan from a folder of content. They are the last of the game's
// files, so that it also lists all of those, beside the target.
int main(int argc, char** argv) {
    if (argc != 4) {
        std::fputs("usage: make_packs PLAN SOURCE TARGET\n", stderr);
        return 2;
    }
    try {
        const engine::Path target = argv[3];
        if (!Make(PackPlan(argv[1]), argv[2], target)) return 1;
        PackageList::Write(target.parent_path());
        return 0;
    } catch (const std::exception& error) {
        Velmora::LogUtils::ErrorLog(error.what());
        return 1;
    }
}
