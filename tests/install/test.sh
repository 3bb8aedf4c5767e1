#!/usr/bin/env bash
# Installs a build into a temporary folder, moves it, and builds the README's program against it, with
# CMake and with pkg-config. The examples are built with pkg-config, too.
set -euo pipefail
build=$1
source=$(dirname "$(readlink -f "$0")")
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT

rm -f "$build/install_manifest.txt"  # root's, after an installation with sudo
cmake --install "$build" --prefix "$work/first" >/dev/null
mv "$work/first" "$work/installed"
libraries=$(dirname "$(find "$work/installed" -name libVelkCore.so)")

# No port has that name, so the program says so and fails.
sed -n '/^```c$/,/^```$/{/^```/d;s|/dev/ttyACM0|/dev/velk-none|;p}' "$source/../../README.md" \
  >"$work/tool.c"
fails_without_port() {
  ! output=$("$1") && [ "$output" = "Communication through either RS232 or IPC error" ]
}

cmake -G Ninja -S "$source" -B "$work/build" -DCMAKE_PREFIX_PATH="$work/installed" \
  -DPROGRAM="$work/tool.c" >/dev/null
cmake --build "$work/build" >/dev/null
fails_without_port "$work/build/tool"

export PKG_CONFIG_PATH=$libraries/pkgconfig LD_LIBRARY_PATH=$libraries
eval "flags=($(pkg-config --cflags --libs velk))"  # which has blanks quoted
cc -std=c11 "$work/tool.c" -o "$work/tool" "${flags[@]}"
fails_without_port "$work/tool"
for example in "$source"/../../examples/*.c; do
  cc "$example" "${flags[@]}" -o "$work/$(basename "$example" .c)"
done

# A folder of that name is a database that nobody can read, and no reason to take the built-in one.
mkdir -p "$work/installed/share/velk/modem.xml"
if "$work/log" /dev/velk-none "$work/log.txt" 2>"$work/said"; then exit 1; fi
grep -q "^Start: Invalid VELK handle" "$work/said"
grep -q "modem.xml\" can't be read" "$work/log.txt"

# A smartphone's is no reason to wait for the phone either.
mv "$work/installed/share/velk/"{modem,ap}.xml
exec {output}< <(exec "$build/simulator/velk-simulator" 2>/dev/null)
simulator=$!
read -r port <&"$output"
"$work/smartphone" "$port" 2>"$work/said" || true
kill "$simulator"
grep -q "InternalDB is incorrect" "$work/said"
