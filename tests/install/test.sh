#!/usr/bin/env bash
# Installs a build into a temporary folder, moves it, and builds C programs against it, one with
# CMake, and that one and the examples with pkg-config.
set -euo pipefail
build=$1
source=$(dirname "$(readlink -f "$0")")
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT

cmake --install "$build" --prefix "$work/first" >/dev/null
mv "$work/first" "$work/installed"
libraries=$(dirname "$(find "$work/installed" -name libVelkCore.so)")

cmake -G Ninja -S "$source" -B "$work/build" -DCMAKE_PREFIX_PATH="$work/installed" >/dev/null
cmake --build "$work/build" >/dev/null
"$work/build/tool"

export PKG_CONFIG_PATH=$libraries/pkgconfig
read -ra flags <<<"$(pkg-config --cflags --libs velk)"
cc -std=c11 "$source/main.c" -o "$work/tool" -Wl,--no-as-needed "${flags[@]}"
LD_LIBRARY_PATH=$libraries "$work/tool"
for example in "$source"/../../examples/*.c; do
  cc "$example" "${flags[@]}" -o "$work/example"
done
