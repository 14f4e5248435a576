#include <cstdio>

#include "content/packs/pack_maker.h"
#include "content/packs/pack_utils.h"

// make_pack SOURCE TARGET: makes the pack TARGET, whose last part is the pack's name, from a folder of content.
int main(int argc, char** argv) {
    if (argc != 3) {
        std::fputs("usage: make_pack SOURCE TARGET\n", stderr);
        return 2;
    }
    const engine::Path target = engine::Path(argv[2]).lexically_normal();
    const std::string name = target.filename().string();
    if (!Velmora::Content::PackUtils::GetPermutationsAndDesignationsFromPackName(name, {})) return 1;
    return Velmora::Content::PackMaker(argv[1], target, name).Make() ? 0 : 1;
}
