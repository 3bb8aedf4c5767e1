#!/usr/bin/env bash
# Runs the examples of a build against simulated targets, as a user runs them with real ones.
set -euo pipefail
build=$1
work=$(mktemp -d)
targets=()
finish() {
  kill "${targets[@]}" 2>/dev/null && wait "${targets[@]}" 2>/dev/null
  rm -rf "$work"
}
trap finish EXIT

# Starts a simulated target, whose serial device is $device from then on.
start() {
  exec {output}< <(exec "$@")
  targets+=($!)
  read -r device <&"$output"
}

start "$build/simulator/velk-simulator"
for protocol in tst dhl mipc; do
  echo "--- Talking to a phone's modem over ${protocol^^}"
  "$build/examples/modem" "$device" "$protocol"
done
echo "--- Measuring with the phone's radios"
"$build/examples/radio" "$device"
for ending in unmount reboot; do
  echo "--- A smartphone's application processor, its modem through it, and the end: $ending"
  "$build/examples/smartphone" "$device" "$ending"
done
echo "--- Calibrating and testing the LTE radio"
"$build/examples/lte" "$device"
echo "--- Calibrating the GSM radio"
"$build/examples/calibration" "$device"
echo "--- Finding and changing a calibration block of the multi-mode radio"
"$build/examples/multi_mode" "$device"
echo "--- Backing the calibration up, spoiling it and restoring it"
mkdir "$work/phone"
touch "$work/backup.ini"
"$build/examples/backup" "$device" "$work/backup.ini" "$work/phone"
echo "--- A smartphone's five radios"
"$build/examples/smartphone_radios" "$device"
echo "--- Measuring with the CDMA2000 modem"
"$build/examples/cdma2000" "$device" 7
echo "--- What can go wrong"
"$build/examples/trouble" "$device"

databases=$(dirname "$0")/../simulator
echo "--- Changing a record in the modem's NVRAM, and editing it as a tree"
start "$build/simulator/velk-simulator"
"$build/examples/nvram" "$device" "$databases/phone/nvram.xml" tree
echo "--- Changing a record of the application processor"
"$build/examples/smartphone_nvram" "$device" "$databases/smartphone/nvram.xml"
echo "--- A smartphone's factory steps: readings, a file there and back, a backup of its NVRAM"
head -c 100000 /dev/urandom >"$work/factory.bin"
env --chdir="$work" "$(realpath "$build/examples/factory")" "$device" factory.bin
cmp "$work/factory.bin" "$work/factory.copy"
echo "--- An IMEI and a calibration record, composed, written and read back"
"$build/examples/records" "$device" "$databases/phone/calibration.xml" 49015420323751
for nvram in long-ids secured; do
  echo "--- A record on a modem with --nvram $nvram"
  start "$build/simulator/velk-simulator" --nvram "$nvram"
  "$build/examples/nvram" "$device" "$databases/phone/nvram.xml"
done
echo "--- Running code of one's own through a chip's boot ROM"
start "$build/simulator/chip/velk-chip-simulator"
head -c 4096 /dev/urandom >"$work/code.bin"
"$build/examples/bootrom" "$device" "$work/code.bin"

echo "--- Writing an image of 64 MiB to a chip's eMMC"
start "$build/simulator/chip/velk-chip-simulator" "$work"
"$build/examples/download" "$device" "$work/agent.bin" "$work/layout.txt"

echo "--- Flashing a whole firmware onto a blank device"
start "$build/simulator/chip/velk-chip-simulator" --blank "$work"
"$build/examples/firmware" "$device" "$work/agent.bin" "$work/layout.txt" "$work"
index=0
for image in preloader.bin boot.img system.raw; do
  cmp --bytes "$(stat -c %s "$work/$image")" "$work/$image" "$work/$((index++)).read"
  echo "$image is as it should be"
done
echo "--- The same again, which leaves the partition table alone"
"$build/examples/firmware" "$device" "$work/agent.bin" "$work/layout.txt"

echo "--- Looking into a device with a stuck bit in its DRAM, over a line that damages packets"
start "$build/simulator/chip/velk-chip-simulator" --faulty "$work"
"$build/examples/diagnose" "$device" "$work/agent.bin" "$work/dump.bin"
