#!/usr/bin/env bash
# Installs the Debian packages that the game is built from, and those named here, if any are missing.
set -euo pipefail
cd "$(dirname "$0")"

missing=()
for package in $(grep -v '^#' packages.txt) "$@"; do
    [ "$(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || missing+=("$package")
done
[ ${#missing[@]} -eq 0 ] && exit 0

echo "These packages are needed and will be installed: ${missing[*]}"
run=()
if [ "$(id -u)" -ne 0 ]; then
    if ! command -v sudo >/dev/null; then
        echo "Run this once as root, or install them yourself: apt-get install ${missing[*]}" >&2
        exit 1
    fi
    echo "Installing packages needs root's rights, so sudo may ask for your password."
    run=(sudo)
fi
"${run[@]}" apt-get update -qq
"${run[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends "${missing[@]}"
