"""Checks that includes go down or sideways, never up: tools/floors.txt has the order and its exceptions."""
import re
import sys
from collections import Counter
from pathlib import Path

MOST_FILES = 26  # side by side in one folder of game/


def read_rules():
    floors, exceptions = {}, set()
    for line in Path("tools/floors.txt").read_text().splitlines():
        words = line.split("#")[0].split()
        if words and words[0].isdigit():
            floors.update({folder: int(words[0]) for folder in words[1:]})
        elif words:
            exceptions.add((words[0], words[2]))
    return floors, exceptions


def main():
    floors, exceptions = read_rules()
    floor_of = lambda path: next((floor for folder, floor in floors.items() if path.startswith(folder)), None)
    sources = sorted(
        path for top in ("engine", "game", "playtest", "app") for path in Path(top).rglob("*") if path.is_file()
    )
    mistakes, unused = [], set(exceptions)
    for source in sources:
        name = source.as_posix()
        if floor_of(name) is None:
            mistakes.append(f"{name}: its folder stands on no floor")
            continue
        for header in re.findall(r'^#include "(.*)"', source.read_text(), re.M):
            if floor_of(header) is not None and floor_of(header) <= floor_of(name):
                continue
            unused.discard((name, header))
            if (name, header) not in exceptions:
                mistakes.append(f"{name} includes {header}, which stands on a higher floor")
    mistakes += [f"{name} no longer includes {header}: remove the exception" for name, header in sorted(unused)]
    for folder, count in Counter(source.parent for source in sources if source.parts[0] == "game").items():
        if count > MOST_FILES:
            mistakes.append(f"{folder} has {count} files side by side: divide it")
    for mistake in mistakes:
        print(mistake, file=sys.stderr)
    return 1 if mistakes else 0


if __name__ == "__main__":
    sys.exit(main())
