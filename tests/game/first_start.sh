#!/usr/bin/env bash
# Starts the game like a new player, without a window: accepts the terms, presses Play, sees the opening film, and looks
# at all three.
set -euo pipefail
build=$1
here=$(dirname "$0")
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT

"$build/game" --offscreen --title --data "$work/player" --for 9.1 --touches "$here/first_start.touches" \
    --picture "$work/terms.png@1.9" --picture "$work/title.png@2.9" --picture "$work/start.png@9"
"$build/check_picture" "$work/terms.png" "$here/terms.expected"
"$build/check_picture" "$work/title.png" "$here/title.expected"
"$build/check_picture" "$work/start.png" "$here/start.expected"
