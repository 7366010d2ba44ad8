"""Cards: boosters, rewards and what is paid with them."""
import numpy as np

from ..matter import air, burst, layers, mallet, metal, played, swell, time, wood
from .recipe import (A4, A5, A6, B4, B5, CELESTA, D4, D5, D6, E5, E6, FS4, FS5, FS6, G5, GLOCKENSPIEL, HARP, HORN,
                     PIZZICATO, chord, effect, run, takes)


def flick(name):
    """A stiff card is turned over and laid on the table."""
    turn = air(0.16, lambda s: 1600 * 3.2 ** s, 0.9, f"{name} flick", swell(0.7, 1.6))
    snap = burst(0.05, 1800, 9000, f"{name} snap", 0.0006)
    return layers((0, -4, turn), (0.125, 0, snap), (0.127, -9, wood(620, 0.06, f"{name} table")))


@effect("card_turn")
def card_turn():
    return flick("card")


@takes("card_appears", [(A4, D5, FS5), (B4, D5, G5), (A4, E5, A5)], hall=0.9)
def card_appears(name, notes):
    """Several cards follow each other quickly; their chords belong together."""
    rise = air(0.3, lambda s: 700 * 5 ** s, 0.8, f"{name} rise", swell(0.8, 2))
    return layers((0, -8, rise), (0.2, -1, played(HARP, run(notes, 0, 0.045, 0.45, 84))),
                  (0.3, -9, played(GLOCKENSPIEL, [(0, notes[2], 0.4, 70)])))


@takes("card_collected", [(D6, A5), (B5, FS5), (E6, B5)], hall=0.6, wet=-17)
def card_collected(name, notes):
    """Turned down and slid onto the pile."""
    slide = air(0.22, lambda s: 3400 / 3 ** s, 0.8, f"{name} slide", swell(0.3, 1.3))
    return layers((0, -5, slide), (0.15, 0, burst(0.04, 1200, 7000, f"{name} pile", 0.0008)),
                  (0.15, -6, wood(410, 0.07, f"{name} pile")), (0.13, -6, played(PIZZICATO, run(notes, 0, 0.07, 0.2, 80))))


@effect("magic_card", hall=1.7, wet=-10)
def magic_card():
    """The last card of a row carries something special."""
    shimmer = air(1.1, lambda s: 4200 + 3200 * s, 0.7, "magic", swell(0.35, 1.3)) * (
        0.6 + 0.4 * np.sin(2 * np.pi * 13 * time(1.1)))
    stars = run((FS5, A5, B5, D6, E6, FS6, A6), 0, 0.058, 0.7, 70, 4)
    return layers((0, -14, shimmer), (0, -1, played(CELESTA, stars)), (0.03, -8, played(GLOCKENSPIEL, stars)),
                  (0.35, -6, played(HARP, chord((D4, A4, D5, FS5), 0.9, 82))))


@effect("card_pays", hall=0.9, wet=-15)
def card_pays():
    """A card from the player's stock is put to use; in a match it also says: your move."""
    return layers((0, -3, flick("pay")), (0.12, 0, played(HORN, [(0, A4, 0.09, 88), (0.11, D5, 0.32, 94)], dying=0.3)),
                  (0.12, -4, played(HARP, [(0, A4, 0.3, 88), (0.11, D5, 0.5, 92), (0.11, FS5, 0.5, 84)])))


@effect("booster_traded", hall=1.0, wet=-14)
def booster_traded():
    """Coins go over the counter, cards come back."""
    parts = [(at, level, metal(f0, 0.25, f"trade {f0}", 0.8), pan)
             for at, level, f0, pan in ((0, -4, 3050, -0.4), (0.07, -7, 3480, -0.3))]
    return layers(*parts, (0.16, -2, flick("trade 1"), 0.2), (0.27, -4, flick("trade 2"), 0.35),
                  (0.42, -3, played(HARP, run((D5, FS5, A5), 0, 0.05, 0.6, 84))), (0.42, -9, mallet(D6, 0.5)))


# --- boosters of the questions -------------------------------------------------------------

@effect("booster_half", hall=0.8, wet=-15)
def booster_half():
    """A blade halves the sheet; two pieces flutter down."""
    cut = air(0.2, lambda s: 2200 * 2.6 ** s, 0.6, "half cut", swell(0.6, 1.4))
    flutter = air(0.5, lambda s: 1900 / 2 ** s, 0.8, "half falls", swell(0.15, 1.6)) * (
        0.55 + 0.45 * np.sin(2 * np.pi * 16 * time(0.5)))
    return layers((0, -1, cut), (0.15, -4, metal(1720, 0.5, "half blade", 0.8)), (0.2, -8, flutter),
                  (0.22, -4, played(PIZZICATO, run((D6, A5, FS5, D5), 0, 0.07, 0.2, 88))))


@effect("booster_answers", hall=0.9, wet=-14)
def booster_answers():
    """Hands go up one after the other: what the others answered."""
    hands = [(0.055 * number, -2 - number % 3, wood(520 * 2 ** (number / 9), 0.07, f"hand {number}"),
              (-1) ** number * 0.6) for number in range(9)]
    return layers(*hands, (0.5, -1, played(HARP, chord((A4, D5, FS5), 0.5))),
                  (0.5, -6, played(GLOCKENSPIEL, [(0, A5, 0.5, 78)])))


@effect("booster_average", hall=0.9, wet=-14)
def booster_average():
    """A scale swings and comes to rest in the middle."""
    swings = [(0, FS5, 0.12, 86), (0.13, B4, 0.12, 84), (0.26, E5, 0.12, 82), (0.39, D5, 0.6, 90)]
    return layers((0, -1, played(HARP, swings)), (0, -6, played(CELESTA, swings)),
                  (0.39, -5, metal(880, 0.6, "scale pan", 0.55)), (0.39, -8, wood(300, 0.1, "scale foot")))


@effect("booster_range", hall=0.9, wet=-14)
def booster_range():
    """Two markers run apart and stop at both ends."""
    apart = [note for step, pair in enumerate(((D5, D5), (B4, E5), (A4, FS5), (FS4, A5), (D4, D6)))
             for note in chord(sorted(set(pair)), 0.4 if step == 4 else 0.15, 78 + 4 * step, step * 0.075)]
    return layers((0, 0, played(HARP, apart)), (0, -8, played(PIZZICATO, apart)),
                  (0.3, -5, wood(640, 0.08, "left end"), -0.7), (0.33, -5, wood(760, 0.08, "right end"), 0.7))
