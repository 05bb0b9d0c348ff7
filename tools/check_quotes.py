"""Checks that the code which the pages of docs/ quote is still the code of the files.

A comment in front of a code block names its source:
    <!-- file: docs/examples/game/presentation/sway.h -->    the block is the whole file
    <!-- from: docs/examples/content_folder.cpp -->          the block is a part of the file
White space doesn't count. With --update, whole files are quoted anew.
"""
import re
import sys
from pathlib import Path

QUOTE = re.compile(r"(<!-- (file|from): (\S+) -->\n```\w*\n)(.*?)(^```)", re.S | re.M)


def squeeze(text):
    return "".join(text.split())


def main():
    mistakes = []
    for page in [Path("README.md"), *sorted(Path("docs").glob("*.md"))]:

        def check(match):
            opening, kind, name, quote, closing = match.groups()
            if not Path(name).is_file():
                mistakes.append(f"{page} quotes {name}, which doesn't exist")
                return match[0]
            source = Path(name).read_text()
            if kind == "from":
                if not quote.strip() or squeeze(quote) not in squeeze(source):
                    mistakes.append(f"{page} quotes lines that {name} no longer has:\n{quote}")
            elif "--update" in sys.argv:
                return opening + source + closing
            elif squeeze(quote) != squeeze(source):
                mistakes.append(f"{page} quotes an old {name}: run python3 tools/check_quotes.py --update")
            return match[0]

        text = page.read_text()
        updated = QUOTE.sub(check, text)
        if updated != text:
            page.write_text(updated)
        if len(QUOTE.findall(text)) != len(re.findall(r"^<!-- (?:file|from): ", text, re.M)):
            mistakes.append(f"{page} names a source that no code block follows")
    for mistake in mistakes:
        print(mistake, file=sys.stderr)
    return 1 if mistakes else 0


if __name__ == "__main__":
    sys.exit(main())
