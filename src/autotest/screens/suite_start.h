#pragma once

#include <string>

namespace Velmora::Rivet {

// What the command line asked for.
struct SuiteStart {
    std::string suite;      // begins by itself; empty: the tester chooses
    bool endsGame = false;  // with the suite; the exit code tells whether it passed
};

}  // namespace Velmora::Rivet
