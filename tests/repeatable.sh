#!/usr/bin/env bash
# repeatable.sh PROGRAM: two duels against a generated opponent leave the same log and the same saves when they have
# one seed, and others with another seed.
set -eu
program=$1
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT
cat >"$folder/duel.txt" <<'SCRIPT'
given tutorial Game Tutorial
given wins 1
wait-for Safe/Play
tap Safe/Play
repeat
    aim Opponent/Figure/Hips/Spine/Chest/Neck/Head 3
until Continue 900
SCRIPT

# play NAME SEED
play() {
    mkdir "$folder/$1"
    "$program" --headless --seed "$2" --data "$folder/$1" --fingers "$folder/duel.txt" 2>"$folder/$1/log" ||
        { tail -40 "$folder/$1/log"; exit 1; }
}
play first 7
play again 7
play other 8
diff -r "$folder/first" "$folder/again"
! diff -q "$folder/first/log" "$folder/other/log" >/dev/null
