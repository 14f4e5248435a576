#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/resources.h"
#include "engine/base/storage/player_files.h"

// Base of tests that store things: each one has empty folders of its own and the game's real built-in files.
class GameFoldersTest : public testing::Test {
protected:
    void SetUp() override {
        engine::Log::SetPrintedLevel(engine::LogLevel::Warning);
        std::filesystem::remove_all(m_root);
        engine::Folders::Set("assets", m_root / "persistent", m_root / "cache");
        engine::Resources::AddRoot("assets/resources");
    }
    void TearDown() override {
        engine::PlayerFiles::Close();
        engine::Resources::Forget();
        std::filesystem::remove_all(m_root);
    }

    engine::Path Persistent(const engine::Path& file) const { return m_root / "persistent" / file; }

    const engine::Path m_root = std::filesystem::temp_directory_path() / ("game_test_" + std::to_string(::getpid()));
};
