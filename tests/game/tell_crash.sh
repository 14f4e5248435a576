#!/usr/bin/env bash
# Tells how far a suite had come when the game crashed, and where it was: the next start puts the crash into words.
set -euo pipefail
build=$1 files=$2/persistent
[ -f "$files/Crashes/last.record" ] || exit 0
cat "$files/RivetLogFile.txt" || true
"$build/game" --offscreen --for 5 --data "$2" >/dev/null 2>&1 || true
cat "$files"/Crashes/*.txt
