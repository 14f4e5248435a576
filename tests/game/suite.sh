#!/usr/bin/env bash
# Plays a test suite as somebody who has never played. When it fails, the folder has a picture of the last moment.
set -euo pipefail
build=$1 suite=$2
player="$build/suites/$suite"
rm -rf "$player"
"$build/game" --suite "$suite" --offscreen --data "$player" || {
    result=$?
    "$(dirname "$0")/tell_crash.sh" "$build" "$player"
    exit $result
}
