#!/usr/bin/env bash
# Deletes the named build folders that another compiler was set up for, or another copy of these sources.
set -euo pipefail
cd "$(dirname "$0")/.."
for build in "$@"; do
    home=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$build/CMakeCache.txt" 2>/dev/null || true)
    [ "$home" -ef . ] && grep -qs clang++-19 "$build/CMakeFiles/rules.ninja" || rm -rf "$build"
done
