/*
 * Checks that one level of indentation is four spaces and that unindenting too far stops at the
 * margin.
 */
#include "core/utils/code_builder.h"

#include <gtest/gtest.h>

namespace Velmora {
namespace {

TEST(CodeBuilder, IndentsItsLines) {
    CodeBuilder code;
    code.Line("a");
    code.Indent(2);
    code.Line("b");
    code.Unindent(5);
    code.Line("c");
    EXPECT_EQ(code.Text(), "a\n        b\nc\n");
}

}  // namespace
}  // namespace Velmora
