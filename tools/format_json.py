"""format_json.py [--check] FILE...: gives content, which is JSON with comments, its one layout.

An object or a list stands on one line when its author wrote it so and it fits. Otherwise its brackets stand on lines of
their own, and its members are indented by four. The author's line breaks between members stay, as do comments and
single empty lines. Lines that are too long are broken between members.
"""
import re
import sys
from dataclasses import dataclass, field

WIDTH = 120
INDENT = "    "
TOKEN = re.compile(r'(\s*)(//[^\n]*|/\*.*?\*/|"(?:[^"\\]|\\.)*"|[{}\[\],:]|[^\s{}\[\],:"/]+)', re.S)
CLOSING = {"{": "}", "[": "]"}


@dataclass
class Node:
    """A comment, a plain value, or a bracket with its members."""

    text: str
    breaks: int  # line breaks before it
    key: str = ""
    members: list = field(default_factory=list)
    is_broken: bool = False  # its author put a line break between its brackets

    def is_comment(self):
        return self.text.startswith("/")


def read_members(tokens, parent):
    key = None
    for space, text in tokens:
        breaks = space.count("\n")
        parent.is_broken |= breaks > 0
        if text in "}]":
            return
        if text == ":":
            key = parent.members.pop()
        elif text != ",":
            node = Node(text, breaks)
            if key and not node.is_comment():
                node.key, node.breaks, key = key.text + ": ", key.breaks, None
            if text in CLOSING:
                read_members(tokens, node)
            parent.is_broken |= node.is_broken or node.is_comment()
            parent.members.append(node)


def one_line(node):
    if node.text not in CLOSING:
        return node.key + node.text
    padding = " " if node.members and (node.text == "{" or node.members[0].text == "{") else ""
    members = ", ".join(map(one_line, node.members))
    return f"{node.key}{node.text}{padding}{members}{padding}{CLOSING[node.text]}"


def write(node, indent):
    """Answers the lines of a node, without the comma behind it."""
    line = indent + one_line(node)
    if not node.members or (not node.is_broken and len(line) < WIDTH):
        return [line]
    opening, closing, members = node.text, CLOSING[node.text], node.members
    if opening == "[" and len(members) == 1 and members[0].text == "{" and members[0].breaks == 0:
        opening, closing, members = "[ {", "} ]", members[0].members
    return [indent + node.key + opening, *write_members(members, indent + INDENT), indent + closing]


def write_members(members, indent):
    lines = []
    last_value = next((member for member in reversed(members) if not member.is_comment()), None)
    has_room = False  # the last line may take a further member
    is_overflow = False  # the last line holds what didn't fit into the line before it
    for member in members:
        if member.breaks > 1 and lines:
            lines.append("")
        if member.is_comment():
            if member.breaks == 0 and lines:
                lines[-1] += "  " + member.text
            else:
                lines.append(indent + member.text)
            has_room = is_overflow = False
            continue
        written = write(member, indent)
        written[-1] += "" if member is last_value else ","
        joined = f"{lines[-1]} {written[0].lstrip()}" if has_room else ""
        may_join = member.breaks == 0 or (member.breaks == 1 and is_overflow and not member.text == "{")
        if has_room and may_join and len(written) == 1 and len(joined) <= WIDTH:
            lines[-1] = joined
        else:
            lines += written
            is_overflow = has_room and member.breaks == 0
        has_room = len(written) == 1
    return lines


def lay_out(text):
    root = Node("", 0)
    read_members(iter(TOKEN.findall(text)), root)
    return "\n".join(write_members(root.members, "")) + "\n"


def main(arguments):
    checks = "--check" in arguments
    status = 0
    for path in (argument for argument in arguments if argument != "--check"):
        with open(path, encoding="utf-8") as file:
            text = file.read()
        wanted = lay_out(text)
        if wanted == text:
            continue
        if re.sub(r"[\s,]", "", wanted) != re.sub(r"[\s,]", "", text):
            print(f"{path}: this is no JSON that can be laid out", file=sys.stderr)
            status = 1
        elif checks:
            print(f"{path}: the layout differs", file=sys.stderr)
            status = 1
        else:
            with open(path, "w", encoding="utf-8") as file:
                file.write(wanted)
    return status


if __name__ == "__main__":
    sys.exit(main(sys.argv[1:]))
