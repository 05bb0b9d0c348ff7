#!/usr/bin/env bash
# whole_run.sh PROGRAM SCRIPT: plays a finger script headless, with saves of its own.
# A folder of the script's name holds saves to begin with, or further scripts that follow in new processes.
# A first line such as "# options: --show samples/range" gives the program further options.
set -eu
program=$1 script=$2
data=$(mktemp -d)
trap 'rm -r "$data"' EXIT
[ ! -d "${script%.txt}" ] || cp -r "${script%.txt}/." "$data"
for visit in "$script" "${script%.txt}"/*.txt; do
    [ -f "$visit" ] || continue
    read -ra options < <(sed -n '1s/^# options://p' "$visit"; echo)
    "$program" --headless --seed 1 --data "$data" --fingers "$visit" "${options[@]}"
done
