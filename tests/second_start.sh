#!/usr/bin/env bash
# second_start.sh PROGRAM: while the game runs, a second start with the same saves says so and ends. When the first one
# is gone, however it ended, the next start plays on.
set -eu
program=$1
folder=$(mktemp -d)
first=
trap 'kill -9 $first 2>/dev/null || true; rm -r "$folder"' EXIT
play() { "$program" --headless --seconds 0.1 --data "$folder/$1" 2>"$folder/log"; }

# The first one takes the saves, and then waits for its script.
mkfifo "$folder/script"
"$program" --headless --data "$folder/saves" --fingers "$folder/script" &
first=$!
exec 3>"$folder/script"

if play saves; then exit 1; fi
grep "already running" "$folder/log"
[ "$(ls "$folder/saves")" = lock ]  # It has saved nothing.
play others

kill -9 $first
wait $first || true
play saves
