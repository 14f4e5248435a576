#!/usr/bin/env bash
# Starts the game like a new player, without a window: accepts the terms, sees the opening film, and looks at both.
set -euo pipefail
build=$1
here=$(dirname "$0")
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT

"$build/game" --offscreen --data "$work/player" --for 8.1 --touches "$here/first_start.touches" \
    --picture "$work/terms.png@1.9" --picture "$work/start.png@8"
"$build/check_picture" "$work/terms.png" "$here/terms.expected"
"$build/check_picture" "$work/start.png" "$here/start.expected"
