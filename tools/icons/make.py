#!/usr/bin/python3
"""Writes the game's icons from the drawings in the text files beside this script; README.md tells how they are drawn."""
import re
import sys
from pathlib import Path

HERE = Path(__file__).resolve().parent
ICONS = HERE.parent.parent / "src" / "Client" / "Assets" / "Icons"

# Light, middle and dark of each material; the light comes from the upper left.
MATERIALS = {
    "gold": "#FFEBA0 #F5B838 #C9741A", "steel": "#FFFFFF #C3D0DC #8496A9", "bronze": "#F3BC8B #BC733A #7A4019",
    "wood": "#C98F5B #94592F #633720", "red": "#FF8A6E #D8402F #96211F", "green": "#B4E57A #5DAA3C #2F6E29",
    "blue": "#8FC8FA #2F74CF #1C4690", "purple": "#C9A0F7 #8043C9 #4B2184", "paper": "#FFFBEE #F5E3BC #D8B57A",
    "stone": "#F4ECDD #C4B49D #8B7967", "dark": "#7C6A80 #4C3E54 #2C2233", "skin": "#FFE0BF #F0B98C #CC8757",
    "pink": "#FFC4D2 #F0718F #B2345A", "glass": "#F4FCFF #BFE3F2 #7FB4CF",
}
INK = "#3A2115"
FRAMES = {
    # 64 x 64, outlined in ink
    "icon": ('viewBox="0 0 64 64"', f'stroke="{INK}" stroke-width="3" stroke-linejoin="round" stroke-linecap="round" fill="none"'),
    # flat and of one colour, which the place where it stands may change
    "sign": ('viewBox="0 0 64 64"', 'stroke="#FFF3D6" stroke-width="9" stroke-linejoin="round" stroke-linecap="round" fill="none"'),
    "flag": ('viewBox="0 0 60 40"', 'clip-path="url(#cloth)"'),
    # the layers of a coat of arms, one over the other; charges are white, so that they take any colour
    "arms": ('viewBox="-10 0 120 122"', 'stroke-linejoin="round" stroke-linecap="round" fill="#FFFFFF"'),
    "emblem": ('viewBox="-28 -28 120 122"', 'fill="#FFFFFF" fill-rule="evenodd"'),
    # something that several drawings share; it has no file of its own
    "part": ("", ""),
    # a picture of any size, which is told behind the name
    "picture": ("", f'stroke="{INK}" stroke-width="3" stroke-linejoin="round" stroke-linecap="round" fill="none"'),
}


def stripes(direction, colors):
    """The cloth of a flag."""
    for number, color in enumerate(colors):
        at, size = number / len(colors), 1 / len(colors)
        if direction == "across":
            yield f'<rect y="{40 * at:g}" width="60" height="{40 * size + .2:g}" fill="{color}"/>'
        else:
            yield f'<rect x="{60 * at:g}" width="{60 * size + .2:g}" height="40" fill="{color}"/>'


def read(files):
    """All drawings by name, as (kind, words of the head line, lines)."""
    drawings = {}
    for file in files:
        for number, line in enumerate(file.read_text().splitlines(), 1):
            if not line.strip() or line.startswith("#"):
                continue
            if line.startswith(" "):
                lines.append(line.strip())
                continue
            kind, _, head = line.partition(" ")
            name, _, words = head.partition(": ")
            if kind not in FRAMES or name in drawings:
                sys.exit(f"{file.name}:{number}: {'there is already a drawing' if name in drawings else 'no kind of drawing'}: {line}")
            lines = []
            drawings[name] = (kind, words.split(), lines)
    return drawings


def body(name, drawings):
    """The drawing with all that it takes over from others."""
    _, words, lines = drawings[name]
    text = "\n".join(lines)
    if words and words[0] in ("across", "upright"):
        text = "\n".join([*stripes(words[0], words[1:]), text])
    elif words and words[0] == "like":                      # another drawing in other materials, with something added
        swaps = dict(word.split("=") for word in words[2:])
        text = re.sub(r'"(\w+)"', lambda found: f'"{swaps.get(found[1], found[1])}"', body(words[1], drawings)) + "\n" + text
    return re.sub(r"\{([\w/ -]+)\}", lambda found: body(found[1], drawings), text)


def svg(name, drawings):
    kind, words, _ = drawings[name]
    view, style = FRAMES[kind]
    if kind == "picture":
        view = f'viewBox="0 0 {words[0]} {words[1]}"'
    text = body(name, drawings).replace('fill="shine"', 'stroke="none" fill="#FFFFFF" fill-opacity=".55"')
    used = [material for material in MATERIALS if f'"{material}"' in text]
    text = re.sub(r'"(\w+)"', lambda found: f'"url(#{found[1]})"' if found[1] in used else found[0], text)
    shades = "\n".join(
        f'<linearGradient id="{material}" x2=".35" y2="1"><stop stop-color="{light}"/>'
        f'<stop offset=".5" stop-color="{middle}"/><stop offset="1" stop-color="{dark}"/></linearGradient>'
        for material in used for light, middle, dark in [MATERIALS[material].split()])
    if kind == "flag":
        shades = '<clipPath id="cloth"><rect width="60" height="40"/></clipPath>\n' + shades
    return (f'<svg xmlns="http://www.w3.org/2000/svg" {view}>\n' + (f"<defs>\n{shades}\n</defs>\n" if shades else "")
            + f"<g {style}>\n{text.strip()}\n</g>\n</svg>\n".replace("<g >", "<g>"))


def main():
    drawings = read(sorted(HERE.glob("*.txt")))
    drawn = {name: ICONS / f"{name}.svg" for name, (kind, _, _) in drawings.items() if kind != "part"}
    for name, path in drawn.items():
        path.parent.mkdir(parents=True, exist_ok=True)
        path.write_text(svg(name, drawings))
    for path in set(ICONS.rglob("*.svg")) - set(drawn.values()) - set(ICONS.glob("art/*")):
        print("no drawing here makes", path.relative_to(ICONS))
    print(len(drawn), "icons")


if __name__ == "__main__":
    main()
