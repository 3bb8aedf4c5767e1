#!/usr/bin/env bash
# Takes a device through a factory line, from the blank chip to the calibrated phone. Each step is an
# example, run as a user runs it; the device is simulated.
set -euo pipefail
examples=$(realpath "$1/examples")
simulators=$(realpath "$1/simulator")
database=$(realpath "$(dirname "$0")/../simulator/phone/calibration.xml")
work=$(mktemp -d)
devices=()
finish() {
  kill "${devices[@]}" 2>/dev/null && wait "${devices[@]}" 2>/dev/null
  rm -rf "$work"
}
trap finish EXIT
cd "$work"

# Starts a simulated device, which is reached at $port from then on.
plug_in() {
  exec {output}< <(exec "$@" 2>/dev/null)
  devices+=($!)
  read -r port <&"$output"
}
tell() { printf '\n%s\n' "$*"; }
run() {
  echo "\$ $*"
  "$examples/$1" "${@:2}"
}

tell "A blank chip gets its firmware."
plug_in "$simulators/chip/velk-chip-simulator" --blank .
run flash "$port" agent.bin layout.txt

tell "It starts as a smartphone, through which we also reach its modem."
plug_in "$simulators/velk-simulator"
run smartphone "$port"

tell "We calibrate the radio in one band, and give the phone its IMEI."
run calibrate_gsm "$port"
run imei "$port" 49015420323751

tell "We back the calibration up."
ln -s "$database" nvram.xml
touch backup.ini
mkdir backup
run backup "$port" backup.ini backup

tell "Somebody spoils it,"
field=(NVRAM_EF_L1_AGCPATHLOSS_LID 'agcPathLoss[2][0].gain_offset')
run nvram "$port" nvram.xml "${field[@]}" 99

tell "and we restore it."
run restore "$port" backup.ini backup
run nvram "$port" nvram.xml "${field[@]}"

tell "The phone leaves the line."
run switch_off "$port" off

tell "examples/ has the source of these programs, and of one for each other job. Copy them."
