#!/usr/bin/env bash
# generated.sh GENERATOR: the generator refuses wrong arguments with their names, and writes nothing for them.
set -u
generate=$1
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT
status=0

# refuses MESSAGE ARGUMENT...
refuses() {
    local message=$1 answer
    shift
    if answer=$("$generate" "$@" 2>&1) || [[ $answer != *"$message"* ]]; then
        echo "generate $*: expected \"$message\", got \"$answer\""
        status=1
    fi
}
refuses "(baseClassType)" class "" "" NoSuchAttribute
refuses "Output directory cannot be null or empty." class "" "" FloatAttribute
refuses "New class name cannot be null or empty." class "$folder/a" "" FloatAttribute
refuses "is no identifier" class "$folder/a" ../Escape FloatAttribute
refuses "is no identifier" simple "$folder/a" "Two Words" FloatAttribute float
refuses "is no identifier" class "$folder/a" while FloatAttribute
refuses "(attributeType)" handler "$folder" NoSuchAttribute
refuses "is no attribute" handler "$folder" TutorialStepAddAttribute
refuses "is a template" handler "$folder" NumericAttribute
refuses "can't be written" handler "$folder/missing" PowerAttribute
[ -z "$(ls -A "$folder")" ] || { echo "A refused command wrote files."; status=1; }
exit $status
