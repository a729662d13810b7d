"""Cuts the fonts down to what a game in Latin script writes: subset.py FOLDER_WITH_FONTS TARGET."""

import logging
import sys
from itertools import chain
from pathlib import Path

from fontTools.pens.cu2quPen import Cu2QuPen
from fontTools.pens.ttGlyphPen import TTGlyphPen
from fontTools.subset import Options, Subsetter
from fontTools.ttLib import TTFont, newTable
from fontTools.ttLib.tables._k_e_r_n import KernTable_format_0

logging.disable(logging.WARNING)

# The alphabets of western and central Europe and of Turkey, and the signs that texts are set with.
CHARACTERS = [
    *range(0x20, 0x7F),
    *range(0xA0, 0x180),
    *(ord(c) for c in "ȘșȚț–—‘’‚“”„•…‹›€™−"),
]

FACES = {
    "sans": "truetype/open-sans/OpenSans-Regular.ttf",
    "sans-bold": "truetype/open-sans/OpenSans-Bold.ttf",
    "sans-italic": "truetype/open-sans/OpenSans-Italic.ttf",
    "sans-bold-italic": "truetype/open-sans/OpenSans-BoldItalic.ttf",
    "narrow": "truetype/open-sans/OpenSans-CondBold.ttf",
    "wide": "opentype/sora/Sora-ExtraBold.otf",
    # Has no letters for Polish, Hungarian, Romanian and Turkish.
    "soft": "truetype/rocknroll/RocknRollOne-Regular.ttf",
    "merry": "opentype/lemonada/Lemonada-Bold.otf",
    "square": "truetype/play/Play-Regular.ttf",
    "square-bold": "truetype/play/Play-Bold.ttf",
}


def pairs_of(font):
    """Kerning by pairs of glyphs, from whichever table has it."""
    pairs = {}
    if "GPOS" in font:
        table = font["GPOS"].table
        indices = {i for f in table.FeatureList.FeatureRecord if f.FeatureTag == "kern" for i in f.Feature.LookupListIndex}
        lookups = [table.LookupList.Lookup[i] for i in sorted(indices)]
        subtables = chain.from_iterable(lookup.SubTable for lookup in lookups)
        for sub in (getattr(s, "ExtSubTable", s) for s in subtables):
            if sub.LookupType != 2:
                continue
            for i, left in enumerate(sub.Coverage.glyphs):
                if sub.Format == 1:
                    found = ((r.SecondGlyph, r.Value1) for r in sub.PairSet[i].PairValueRecord)
                else:
                    row = sub.Class1Record[sub.ClassDef1.classDefs.get(left, 0)].Class2Record
                    found = ((g, row[sub.ClassDef2.classDefs.get(g, 0)].Value1) for g in font.getGlyphOrder())
                for right, value in found:
                    pairs.setdefault((left, right), getattr(value, "XAdvance", 0) or 0)
    if not pairs and "kern" in font:
        for table in font["kern"].kernTables:
            pairs.update(getattr(table, "kernTable", {}))
    return pairs


def kern(font, pairs):
    """Writes the pairs of plain letters that show, and all that keep letters from running together."""
    cmap = font.getBestCmap()
    plain = {cmap[c] for c in range(0x21, 0x7F)}
    least = font["head"].unitsPerEm / 60
    table = KernTable_format_0()
    table.version, table.coverage, table.tupleIndex = 0, 1, None
    table.kernTable = {p: v for p, v in pairs.items() if (v > 0 or v <= -least) and plain.issuperset(p)}
    if table.kernTable:
        font["kern"] = newTable("kern")
        font["kern"].version, font["kern"].kernTables = 0, [table]


def to_true_type(font):
    """Turns cubic outlines into quadratic ones."""
    glyphs = font.getGlyphSet()
    glyf = newTable("glyf")
    glyf.glyphOrder = font.getGlyphOrder()
    glyf.glyphs = {}
    for name in glyf.glyphOrder:
        pen = TTGlyphPen(glyphs)
        glyphs[name].draw(Cu2QuPen(pen, font["head"].unitsPerEm / 1000, reverse_direction=True))
        glyf.glyphs[name] = pen.glyph()
    font["loca"], font["glyf"] = newTable("loca"), glyf
    glyf.compile(font)
    maxp = font["maxp"]
    maxp.tableVersion = 0x00010000
    for limit in ("maxTwilightPoints", "maxStorage", "maxFunctionDefs", "maxInstructionDefs", "maxStackElements"):
        setattr(maxp, limit, 0)
    maxp.maxZones, maxp.maxSizeOfInstructions = 1, 0
    maxp.maxComponentElements = 0
    maxp.recalc(font)
    font["post"].formatType = 3.0
    del font["CFF "]
    font.sfntVersion = "\0\1\0\0"


def rename(font, name):
    """Some licences keep their font's name for the unchanged font. Author and licence stay."""
    names = font["name"]
    names.names = [n for n in names.names if n.nameID in (0, 13, 14) and n.platformID == 3 and n.langID == 0x409]
    family = "Thornwatch " + name.replace("-", " ").title()
    for identifier, text in {1: family, 2: "Regular", 4: family, 6: family.replace(" ", "")}.items():
        names.setName(text, identifier, 3, 1, 0x409)


source, target = map(Path, sys.argv[1:])
for name, file in FACES.items():
    font = TTFont(source / file, recalcTimestamp=False)
    pairs = pairs_of(font)
    options = Options(hinting=False, layout_features=[], name_IDs=["*"], notdef_outline=True, glyph_names=False)
    options.drop_tables += ["GPOS", "GSUB", "GDEF", "kern", "DSIG", "meta", "vhea", "vmtx", "VORG", "gasp", "BASE", "STAT"]
    subsetter = Subsetter(options)
    subsetter.populate(unicodes=CHARACTERS)
    subsetter.subset(font)
    if "CFF " in font:
        to_true_type(font)
    kern(font, pairs)
    rename(font, name)
    if name == "wide":
        # The room for stacked accents would push lines apart, and single ones down.
        font["OS/2"].usWinAscent, font["OS/2"].usWinDescent = font["hhea"].ascent, -font["hhea"].descent
    font.save(target / f"{name}.ttf")
    pairs_kept = len(font["kern"].kernTables[0].kernTable) if "kern" in font else 0
    print(f"{name}.ttf: {(target / f'{name}.ttf').stat().st_size} bytes, {len(font.getBestCmap())} characters, {pairs_kept} pairs")

# The host SDK is on the page before the game, and has letters of its own for its few words.
font = TTFont(target / "wide.ttf", recalcTimestamp=False)
subsetter = Subsetter(Options(name_IDs=["*"], notdef_outline=True, glyph_names=False))
subsetter.populate(unicodes=range(0x20, 0x7F))
subsetter.subset(font)
font.flavor = "woff"
font.save(target / "../../src/sdk/ui/wide.woff")
