"""Checks that the files and folders exist which comments and pages name.

A name may leave out the first folders, and NAME or a star stands for any letters: arenas/NAME.json. What stands in double
quotes is not checked.
"""
import re
import sys
from pathlib import Path

PAGES = {".md", ".svg"}  # All of their text counts, not only comments.
BUILT = "/content/fonts\n"
SOURCES = PAGES | {"", ".cmake", ".cpp", ".glsl", ".h", ".inc", ".json", ".py", ".sh", ".txt"}


def main():
    tops = [path for path in Path().iterdir() if path.name not in ("build", ".git")]
    paths = tops + [path for top in tops for path in top.rglob("*")]
    ours = BUILT + "".join(f"/{path.as_posix()}\n" for path in paths)
    folders = "|".join(top.name for top in tops if top.is_dir())
    named = re.compile(rf'(?<![\w./"])(?:(?:{folders})/[\w./*-]*[\w*]|[\w*][\w./*-]*\.(?:cpp|glsl|h|json|md|py|sh|svg)\b)')
    mistakes = []
    for source in paths:
        if not source.is_file() or source.suffix not in SOURCES:
            continue
        for number, line in enumerate(source.read_text().splitlines(), 1):
            text = line if source.suffix in PAGES else "".join(re.split("(?://|#) ", line, maxsplit=1)[1:])
            for name in named.findall(text):
                pattern = re.escape(name).replace("NAME", r"\*").replace(r"\*", "[^/\n]*")
                if not re.search(f"/{pattern}\n", ours):
                    mistakes.append(f"{source}:{number} names {name}, which doesn't exist")
    for mistake in mistakes:
        print(mistake, file=sys.stderr)
    return 1 if mistakes else 0


if __name__ == "__main__":
    sys.exit(main())
