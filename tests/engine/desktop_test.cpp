#include "engine/platform/desktop.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"

namespace engine {
namespace {

TEST(Desktop, OpensPagesAndNothingElse) {
    std::vector<std::string> opened;
    Desktop::OpenedEvent().Add(&opened, [&opened](const std::string& address) { opened.push_back(address); });
    const std::vector<std::string> pages{"https://example.test/terms?lang=en#privacy", "HTTP://example.test",
                                         "market://details?id=bay.tern"};
    for (const std::string& page : pages) EXPECT_TRUE(Desktop::Open(page)) << page;
    const LogCapture log;
    for (const char* other : {"file:///bin/sh", "javascript:alert(1)", "mailto:me@example.test", "example.test",
                              "--help", "/etc/passwd", "https://example.test/\nfile:///bin/sh", ""})
        EXPECT_FALSE(Desktop::Open(other)) << other;
    EXPECT_EQ(opened, pages);
    Desktop::OpenedEvent().RemoveAll(&opened);
}

TEST(Desktop, RemembersWhatWasCopied) {
    Desktop::CopyText("Größe 7");
    EXPECT_EQ(Desktop::CopiedText(), "Größe 7");
}

}  // namespace
}  // namespace engine
