#!/usr/bin/env bash
# Runs examples of a build against simulated devices: test.sh BUILD GROUP. Each has to say what it
# should, and to end with a failing status when anything has failed.
set -uo pipefail
examples=$(realpath "$1/examples")
simulators=$(realpath "$1/simulator")
tests=$(realpath "$0")
sources=$(realpath "$(dirname "$0")/../..")
work=$(mktemp -d)
devices=()
finish() {
  kill "${devices[@]}" 2>/dev/null && wait "${devices[@]}" 2>/dev/null
  rm -rf "$work"
}
trap finish EXIT
cd "$work" || exit
has_failed=0
missing_port=  # where examples have to fail, too; empty for those that wait for a port to appear

# Starts a simulated device, which is reached at $port from then on.
plug_in() {
  exec {output}< <(exec "$@" 2>/dev/null)
  devices+=($!)
  read -r port <&"$output"
}

# Runs an example that has to end with a status, and to say something.
expect() {
  local status=$1 text=$2 name=$3 said result
  shift 3
  said=$("$examples/$name" "$@" 2>&1 </dev/null)
  result=$?
  [ $result -eq "$status" ] && [[ $said == *"$text"* ]] && return
  printf 'FAILED: %s\nended with %s instead of %s, or did not say "%s":\n%s\n' "$name $*" \
    $result "$status" "$text" "$said"
  has_failed=1
}
works() {
  [ -z "$missing_port" ] || expect 1 "$missing_port" "$2" "$missing_port" "${@:3}"
  expect 0 "$1" "$2" "$port" "${@:3}"
}
fails() { expect 1 "$1" "$2" "$port" "${@:3}"; }
same() { cmp "$@" || has_failed=1; }
holds() {
  grep -q "$2" "$1" && return
  echo "FAILED: $1 doesn't hold \"$2\""
  has_failed=1
}

test_modem() {
  missing_port=$work/none
  plug_in "$simulators/velk-simulator"
  for protocol in tst dhl mipc; do works "register 0x80000010 holds 0x1234" modem $protocol; done
  works "NR, 3500 MHz: -60.0 dBm" measure
  works "it transmits" transmit
  works "channel 124: -60.0 dBm, so the path loses 2.0 dB" calibrate_gsm
  works "wrote 12, read 12" calibrate_lte
  works "wrote 2140000 kHz, read 2140000 kHz" calibrate_nr
  works "hears -75.00 dBm of -73.50" calibrate_cdma2000 7 -73.5
  expect 2 "usage: " calibrate_cdma2000 "$port" 7 -73,5
  works "band 41 on route 12: level -480, 10 good blocks" final_test
  works "" log velk.log
  holds velk.log "VELK_ConnectModem"
  works "trace is OFF" log /dev/stdout
  fails "/dev/full: " log /dev/full

  # Ctrl+C stops the signal, too.
  mkfifo keys
  "$examples/transmit" "$port" <>keys >transmit.txt &
  until grep -q "it transmits" transmit.txt; do sleep 0.1; done 2>/dev/null
  kill -INT $!
  wait $! || has_failed=1

  # Ctrl+C, until it is heard.
  plug_in "$simulators/velk-simulator" --protocol mipc
  "$examples/cancel" "$port" >cancel.txt 2>&1 &
  until grep -q "Ctrl+C ends" cancel.txt; do sleep 0.1; done 2>/dev/null
  while kill -INT $!; do sleep 0.1; done 2>/dev/null
  wait $! && has_failed=1
  holds cancel.txt "Operation was canceled"
}

test_nvram() {
  missing_port=$work/none
  local loss=(NVRAM_EF_L1_AGCPATHLOSS_LID 'agcPathLoss[2][0].gain_offset')
  for nvram in secured long-ids ""; do
    plug_in "$simulators/velk-simulator" ${nvram:+--nvram $nvram}
    works "on 700" nvram "$sources/simulator/phone/nvram.xml" NVRAM_EF_AUDIO_LID volume 700
    fails "70000 doesn't fit" nvram "$sources/simulator/phone/nvram.xml" NVRAM_EF_AUDIO_LID \
      volume 70000
  done
  works "gain:3             0" nvram_tree "$sources/simulator/phone/nvram.xml" NVRAM_EF_AUDIO_LID
  local svn=("$sources/simulator/phone/calibration.xml" NVRAM_EF_IMEI_IMEISV_LID svn)
  works "on 7" nvram "${svn[@]}" 7
  works "490154203237518" imei 49015420323751
  works "svn is 7" nvram "${svn[@]}"
  expect 2 "usage: " imei "$port" 4901542032375181
  fails "CheckDigit" imei 490154203237510

  touch settings.ini
  mkdir backup
  works "5 of 5" backup settings.ini backup
  fails "" backup settings.ini backup
  works "is 9" nvram "$sources/simulator/phone/calibration.xml" "${loss[@]}" 99
  works "5 of 5" restore settings.ini backup
  works "is 9" nvram "$sources/simulator/phone/calibration.xml" "${loss[@]}" 020
  # A modem may keep more in its record than the library's struct has.
  local more=("$PWD/more.xml" "${loss[0]}" 'agcPathLoss[2][0].more')
  sed '/"gain_offset"/s|$|<Field name="more" offset="3" size="1" type="char"/>|' \
    "$sources/simulator/phone/calibration.xml" >more.xml
  works "on 7" nvram "${more[@]}" 7
  works ": 20, from now on 24" calibration_record "$sources/simulator/phone/calibration.xml" 4
  fails "doesn't fit" calibration_record "$sources/simulator/phone/calibration.xml" 120
  works "is 24" nvram "$sources/simulator/phone/calibration.xml" "${loss[@]}"
  works "is 7" nvram "${more[@]}"
  rm -r backup/Z
  fails "" restore settings.ini backup

  head -c 10000 /dev/urandom >file
  works "10000 bytes" modem_files put file 'Z:\@USER\FILE'
  fails "misspelt: No such file" modem_files put misspelt 'Z:\@USER\FILE'
  works "10000 bytes" modem_files get copy 'Z:\@USER\FILE'
  same file copy
  printf '[Upload PC files to Target List]\nfile = Z:\\@USER\\TOO\n[IMEI]\nIMEI1 = 35791100000001\n' \
    >settings.ini
  printf '[WIFI MAC ADDR]\nMAC ADDR = 00-11-22-AA-BB-CC\n' >>settings.ini
  works "1 of 1" upload settings.ini
  works "10000 bytes" modem_files get copy 'Z:\@USER\TOO'
  sed -i 's/-CC//' settings.ini
  fails "Invalid string format" upload settings.ini
  fails "" modem_files get copy 'Z:\@USER\NONE'
  fails "" modem_files get none/copy 'Z:\@USER\FILE'

  local other=$port
  plug_in "$simulators/velk-simulator"
  fails "2 of 3 phones are good" many_phones "$other" "$missing_port"
  missing_port=
  works "2 of 2 phones are good" many_phones "$other"
}

test_smartphone() {
  plug_in "$simulators/velk-simulator"
  works "its modem runs SIMULATED.W25.08" smartphone
  works "battery: voltage 3987" phone_parts
  works "02:22:33:44:55:66" bluetooth
  works "89.9 MHz" fm
  works "tag 123C5A04" nfc
  works 'PSIM,ACK*62' gps '$PSIM*07'
  works "chip 2730" wifi
  head -c 100000 /dev/urandom >file
  works "" phone_files put file /data/file
  works "" phone_files get copy /data/file
  same file copy
  fails "" phone_files get copy /data/none
  works "" install_key file
  works "on 0900" phone_nvram "$sources/simulator/smartphone/nvram.xml" AP_DISPLAY_LID \
    brightness 0900
  fails "doesn't fit" phone_nvram "$sources/simulator/smartphone/nvram.xml" AP_DISPLAY_LID \
    brightness 70000
  works "" phone_backup save nvram.map nvram.dat
  works "on 1" phone_nvram "$sources/simulator/smartphone/nvram.xml" AP_DISPLAY_LID brightness 1
  works "" phone_backup restore nvram.map nvram.dat
  works "is 900" phone_nvram "$sources/simulator/smartphone/nvram.xml" AP_DISPLAY_LID brightness
  mkdir logs
  works "" phone_logs /data/logs.bin logs
  holds logs/modem.log "the modem is ready"
  for ending in off reboot recovery; do works "" switch_off $ending; done
  fails "" switch_off sideways
}

test_flash() {
  plug_in "$simulators/chip/velk-chip-simulator" --blank .
  mv system.img misspelt.img
  works "system gets no image" flash agent.bin layout.txt
  mv misspelt.img system.img
  works "100% of 10485828" flash agent.bin layout.txt
  # The reader leaves early.
  "$examples/flash" "$port" agent.bin layout.txt | grep -q "100%" || has_failed=1
  works "system       at 0x000900000,    32.0 MiB" read_partition agent.bin layout.txt
  works "" read_partition agent.bin layout.txt system system.read
  same -n "$(stat -c %s system.raw)" system.raw system.read
  works "erased 8388608 bytes" erase_partition agent.bin layout.txt boot
  works "" read_partition agent.bin layout.txt boot boot.read
  same -n 8388608 boot.read /dev/zero
  fails "" erase_partition agent.bin layout.txt none
  fails "no package" flash agent.bin agent.bin
  works "Secure boot                  no" read_fuses agent.bin layout.txt
  works "battery: 3850 mV" diagnose agent.bin layout.txt dump.bin
  printf '%s\n{\n}\n' "PRELOADER 0x0" "BOOTIMG 0x1C00000" "USRDATA 0x2C00000" >QX2690_EMMC.txt
  works "100%" flash agent.bin QX2690_EMMC.txt
  fails "linear address" read_partition agent.bin QX2690_EMMC.txt BOOTIMG boot.read
  fails "linear address" erase_partition agent.bin QX2690_EMMC.txt BOOTIMG
  : >boot.img
  fails 'from "boot.img"' flash agent.bin layout.txt
}

test_chip() {
  head -c 4096 /dev/urandom >code.bin
  plug_in "$simulators/chip/velk-chip-simulator" .
  works "100%" flash agent.bin layout.txt
  mkdir no_images  # which this chip doesn't need, as its DRAM is up
  cp layout.txt no_images
  works "Secure boot" read_fuses agent.bin no_images/layout.txt
  works "dumped" diagnose agent.bin no_images/layout.txt dump.bin
  fails "S_DL_READ_PT_FAIL" read_partition agent.bin no_images/layout.txt  # it has no table
  fails "S_DL_READ_PT_FAIL" erase_partition agent.bin no_images/layout.txt boot
  works "4096 bytes run" bootrom code.bin
  plug_in "$simulators/chip/velk-chip-simulator" --faulty
  fails "0x480F1234 holds 0x5A5A4A5A instead of 0x5A5A5A5A" diagnose agent.bin layout.txt dump.bin
  plug_in "$simulators/chip/velk-chip-simulator" --preloader
  works "starts in test mode" test_mode
  expect 1 "No new port" find_port 0.1
  expect 2 "usage: " find_port abc
}

# Each example tells how it is used, and runs in a test above.
test_usage() {
  local source name
  for source in "$sources"/examples/*.c; do
    name=$(basename "$source" .c)
    expect 2 "usage: " "$name"
    grep -qE "(works|fails|expect 1) (\"[^\"]*\"|'[^']*') $name\\b|/$name\"" "$tests" && continue
    echo "FAILED: $name is in no test"
    has_failed=1
  done
}

"test_$2"
exit $has_failed
