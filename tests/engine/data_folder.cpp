#include <gtest/gtest.h>

#include "engine/base/files.h"

// Tests that draw or measure see the same fonts and pictures as the game.
class DataFolder : public testing::Environment {
public:
    void SetUp() override {
        const engine::Path program = std::filesystem::read_symlink("/proc/self/exe").parent_path();
        const engine::Path aside = std::filesystem::temp_directory_path() / "engine-tests";
        engine::Folders::Set(program / "data", aside, aside);
    }
};
static testing::Environment* const s_dataFolder = testing::AddGlobalTestEnvironment(new DataFolder);
