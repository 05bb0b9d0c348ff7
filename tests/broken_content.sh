#!/usr/bin/env bash
# tests/broken_content.sh PARAPET: the content check must find these mistakes in a copy of the game, which reads nothing
# but its own folder.
set -euo pipefail
game=$(mktemp -d)
trap 'rm -rf "$game"' EXIT
cp "$1" "$game/parapet"
cp -r "$(dirname "$1")/sprites" "$game"

# expect TEXT: the check fails and says this.
expect() {
    if said=$("$game/parapet" --check-content 2>&1); then
        echo "The check passes, but should say: $1"
        exit 1
    fi
    grep -qF -- "$1" <<<"$said" || { echo "The check should say \"$1\", not:"; echo "$said"; exit 1; }
}
# change FILE EXPRESSION: begins with sound content and edits one file of it.
change() {
    rm -rf "$game/content"
    cp -r content "$game"
    sed -i "$2" "$game/content/$1"
    ! cmp -s "content/$1" "$game/content/$1" || { echo "$1 is unchanged by $2"; exit 1; }
}

expect "there is no folder $game/content"
mkdir "$game/content"
expect "there is no content in $game/content"
change screens/shell/settings.json 's/"Settings.Sound"/"Settings.Soud"/'
expect 'there is no text Settings.Soud; did you mean Settings.Sound?'
change game_scope.json 's/{ "service": "NarrativeManager", "with": .*\] }/{ "service": "NarrativeManager" }/'
expect 'NarrativeManager asks for a NarrativeGlobalConfig'
