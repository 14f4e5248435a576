#!/usr/bin/env bash
# Installs the Debian packages that the game is built from, and those named here, if any are missing.
set -euo pipefail
cd "$(dirname "$0")"

missing=()
for package in $(grep -v '^#' packages.txt) "$@"; do
    # Who has 32-bit libraries as well gets a line for each.
    dpkg-query -W -f='${db:Status-Status}\n' "$package" 2>/dev/null | grep -x installed >/dev/null || missing+=("$package")
done
[ ${#missing[@]} -eq 0 ] && exit 0

echo "These packages are needed and will be installed: ${missing[*]}"
run=()
if [ "$(id -u)" -ne 0 ]; then
    echo "Installing packages needs root's rights, so sudo may ask for your password."
    # Debian gives no such rights to who has chosen a password for root.
    if ! command -v sudo >/dev/null || ! sudo true; then
        echo "Install them with root's own password, then begin again:" >&2
        echo "    su - -c 'apt-get install ${missing[*]}'" >&2
        exit 1
    fi
    run=(sudo)
fi
"${run[@]}" apt-get update -qq
"${run[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends "${missing[@]}"
