/*
 * Checks the tag classes by sending bytes through them in both directions. A body written as hex
 * is parsed from the middle of a larger buffer, turned into text for comparison, then published
 * again and compared with the hex it came from. The tests after the table cover what one such pass
 * cannot show: layouts that depend on the movie version, tags built in code, long headers, codes
 * without a class, a second reader for placements, and the reflected class information. Each test
 * makes its own tags and buffers, so none relies on another having run.
 */
import { expect, test } from 'vitest';
import { SWFTagFactory } from '../factories/SWFTagFactory';
import { SWFShape } from '../data/SWFShape';
import { SWFData } from '../SWFData';
import { ByteArray } from '../../core/utils/ByteArray';
import { Described } from '../layout';
import { getClassInfo } from '../../kernel/classInfo';
import { is } from '../../kernel/types';
import { bytesOf, hexOf } from '../testing/hex';
import './all';
import { TagDoABC, TagDoABCDeprecated } from './actionTags';
import { IDefinitionTag, IDisplayListTag, type ITag } from './ITag';
import { TagDefineFont3 } from './TagDefineFont';
import { TagPlaceObject2 } from './TagPlaceObject';

/** The tag of a body that stands between other bytes, and what it writes behind its header. */
function readTag(code: uint, hex: string, version = 8): { tag: ITag; body: string; header: string } {
  // The body goes in the middle of the buffer so that a reader that counts from position 0, or
  // runs to the end of the data, gives a wrong result.
  const data = new SWFData();
  // The number of body bytes is needed three times below: for the factory, for the parser and for
  // the check of the position.
  const bytes = bytesOf(hex);
  // One byte in front shifts the body to position 1.
  data.__write(Uint8Array.of(0xaa));
  data.__write(bytes);
  // Eight bytes behind let a reader that goes too far carry on for a while, so that the position
  // check can report it. Being 0xaa and not zero, they also show up in the values if they are
  // read.
  data.__write(Uint8Array.of(0xaa, 0xaa, 0xaa, 0xaa, 0xaa, 0xaa, 0xaa, 0xaa));
  // Parsing has to begin at the first byte of the body, just past the filler.
  data.position = 1;
  // A damaged tag leaves some behind. They belong to no other.
  data.bitsPending = 5;
  // The factory picks the class by code, so a row of the table also checks that its code leads to
  // the right class.
  const tag = new SWFTagFactory().create(code, bytes.length);
  tag.parse(data, bytes.length, version);
  // The filler byte is taken off again. A body of four bytes has to leave the position at 5; a tag
  // that reads too little or too much fails here, before its text is looked at.
  expect(data.position - 1, 'bytes read').toBe(bytes.length);
  // A fresh buffer, so that what is written cannot be mixed up with the bytes that were read.
  const written = new SWFData();
  tag.publish(written, version);
  // The header is read back from the start to learn its length, which differs between tags: two
  // bytes in the short form, six in the long one.
  written.position = 0;
  const { headerLength } = written.readTagHeader();
  // The hex covers header and body together, with two digits for a byte. That is why the cuts
  // below are at twice the header length.
  const all = hexOf(written);
  return { tag, header: all.slice(0, 2 * headerLength), body: all.slice(2 * headerLength) };
}

/**
 * A matrix of one byte: two clear bits for no scale and no rotation, then five bits that give the
 * translation a width of zero. These seven bits are filled up to eight.
 */
const identity = '00';
/**
 * A rectangle of one byte: the five-bit field width is zero, so the four sides take no bits and
 * come out as 0.
 */
const bounds = '00';

/** Code, body, text; where the body comes back otherwise, how. */
test.each<[uint, string, string, string?]>([
  [0, '', '[00:End] '],
  [1, '', '[01:ShowFrame] '],
  // Placements
  [4, `0500 0300 ${identity}`, '[04:PlaceObject] Depth: 3, CharacterID: 5, Matrix: (a=1, b=0, c=0, d=1, tx=0, ty=0)'],
  [5, '0500 0300', '[05:RemoveObject] CharacterID: 5, Depth: 3'],
  [26, '01 0300', '[26:PlaceObject2] Depth: 3'],
  // 00 00111 1011000 0111100: no scale, no rotation, -40 and 60 twips in seven bits each.
  [26, '04 0300 0f61e0', '[26:PlaceObject2] Depth: 3, Matrix: (a=1, b=0, c=0, d=1, tx=-2, ty=3)'],
  [26, '70 0300 0080 6100 0900', '[26:PlaceObject2] Depth: 3, Ratio: 32768, Name: a, ClipDepth: 9'],
  [28, '0300', '[28:RemoveObject2] Depth: 3'],
  [70, '00 90 0300', '[70:PlaceObject3] Depth: 3', '00 10 0300'],
  [70, '00 01 0300 00', '[70:PlaceObject3] Depth: 3\n  Filters:'],
  [
    70,
    '00 6e 0300 4100 03 01 00 11223344',
    '[70:PlaceObject3] Depth: 3, ClassName: A, BlendMode: multiply, CacheAsBitmap: 1, Visible: 0, BackgroundColor: #112233(44)',
  ],
  [
    70,
    '00 01 0300 01 01 00000200 00000300 2f',
    '[70:PlaceObject3] Depth: 3\n  Filters:\n    [0] [BlurFilter] BlurX: 2, BlurY: 3, Passes: 5',
    '00 01 0300 01 01 00000200 00000300 28',
  ],
  [94, '00 00 0300', '[94:PlaceObject4] Depth: 3'],
  [94, '00 00 0300 06 05 4869', '[94:PlaceObject4] Depth: 3\n  MetaData: yes'],
  // Timelines
  [
    39,
    '0500 0200 4000 4000 0000',
    '[39:DefineSprite] ID: 5, FrameCount: 2\n  Tags:\n    [01:ShowFrame] \n    [01:ShowFrame] \n    [00:End] ',
  ],
  [43, '6100', '[43:FrameLabel] Name: a'],
  [43, '6100 01', '[43:FrameLabel] Name: a, NamedAnchor = true'],
  [43, '6100 00', '[43:FrameLabel] Name: a', '6100'],
  [86, '00 00', '[86:DefineSceneAndFrameLabelData] '],
  [
    86,
    '02 00 4100 8001 4200 01 07 6c00',
    '[86:DefineSceneAndFrameLabelData] \n  Scenes:\n    [0] Frame: 0, Name: A\n    [1] Frame: 128, Name: B\n' +
      '  FrameLabels:\n    [0] Frame: 7, Name: l',
  ],
  // Actions
  [12, '00', '[12:DoAction] Records: 0'],
  [12, '06 81 0200 0500 00', '[12:DoAction] Records: 2\n  [0] [ActionPlay]\n  [1] [ActionGotoFrame] Frame: 5'],
  [59, '0700 00', '[59:DoInitAction] SpriteID: 7, Records: 0'],
  // The movie as a whole
  [9, 'ff8000', '[09:SetBackgroundColor] Color: #ff8000'],
  [
    69,
    'ff000000',
    '[69:FileAttributes] AS3: true, HasMetadata: true, UseDirectBlit: true, UseGPU: true, UseNetwork: true',
    '79000000',
  ],
  [
    41,
    '01000000 02000000 09 01 05000000 01000000 00000000 00000000',
    `[41:ProductInfo] ProductID: 1, Edition: 2, Version: 9.1 r4294967301, CompileDate: ${String(new Date(0))}`,
  ],
  [65, '0001 0f00', '[65:ScriptLimits] MaxRecursionDepth: 256, ScriptTimeoutSeconds: 15'],
  [66, '0300 0100', '[66:SetTabIndex] Depth: 3, TabIndex: 1'],
  [77, '3c612f3e00', '[77:Metadata]  <a/>'],
  [77, '3c6100', '[77:Metadata]  <a'],
  [63, '00112233445566778899aabbccddeeff', '[63:DebugID] UUID: 00112233-4455-6677-8899-aabbccddeeff'],
  [63, '0011', '[63:DebugID] UUID: (invalid length: 2)'],
  [24, '', '[24:Protect] '],
  [58, '616200', '[58:EnableDebugger] '],
  [64, '0a1b 6100', '[64:EnableDebugger2] Password: null, Reserved: 0x1b0a'],
  [93, '0102 6100', '[93:EnableTelemetry] ', '0000 6100'],
  [93, '01', '[93:EnableTelemetry] ', '0000'],
  [87, '0500 00000000 010203', '[87:DefineBinaryData] ID: 5, Length: 3'],
  [87, '0500 0102', '[87:DefineBinaryData] ID: 5, Length: 0', '0500 00000000'],
  // Symbols
  [76, '0100 0000 4d00', '[76:SymbolClass] \n  Symbols:\n    [0] TagID: 0, Name: M'],
  [56, '0100 0500 4d00', '[56:ExportAssets] \n  Assets:\n    [0] CharacterID: 5, Name: M'],
  [
    71,
    '7500 0909 0100 0500 4d00',
    '[71:ImportAssets2] \n  Assets:\n    [0] TagID: 5, Name: M',
    '7500 0100 0100 0500 4d00',
  ],
  [40, '0500', '[40:NameCharacter] ID: 5'],
  [40, '0500 616200', '[40:NameCharacter] ID: 5, Name: ab'],
  // Video and grids
  [
    60,
    '0500 0300 4001 f000 fb 04',
    '[60:DefineVideoStream] ID: 5, Frames: 3, Width: 320, Height: 240, Deblocking: LEVEL4, Smoothing: true, Codec: VP6',
    '0500 0300 4001 f000 0b 04',
  ],
  [61, '0500 0700 0102', '[61:VideoFrame] StreamID: 5, Frame: 7'],
  // 01100 and four fields of twelve bits: 200, 1800, 100, 900.
  [78, '0c00 60643840321c20', '[78:DefineScalingGrid] CharacterID: 12, Splitter: (x=10, y=5, w=80, h=40)'],
  // Fonts
  [
    13,
    '0500 05 4172696100 01 6100 6200',
    '[13:DefineFontInfo] FontID: 5, FontName: Aria\0, Italic: false, Bold: false, Codes: 2',
  ],
  [
    62,
    '0500 01 41 04 07 616263',
    '[62:DefineFontInfo2] FontID: 5, FontName: A, Italic: true, Bold: false, LanguageCode: 7, Codes: 3',
  ],
  [88, '0500 4100 4300', '[88:DefineFontName] FontID: 5, Name: A, Copyright: C'],
  [
    73,
    '0500 9f 01 003c 0040 02',
    '[73:DefineFontAlignZones] FontID: 5, CSMTableHint: THICK, Records: 1\n  [0] MaskY: true, MaskX: false, 0: (1,2)',
    '0500 80 01 003c 0040 02',
  ],
  [
    74,
    '0500 4f 0000803f 00000040 07',
    '[74:CSMTextSettings] TextID: 5, UseFlashType: 1, GridFit: 1, Thickness: 1, Sharpness: 2',
    '0500 48 0000803f 00000040 00',
  ],
  [91, '0500 07 4100 0102', '[91:DefineFont4] ID: 5, FontName: A, HasFontData: true, Italic: true, Bold: true'],
  [10, '0500 0200 1000', '[10:DefineFont] ID: 5, Glyphs: 0'],
  // Two glyphs: offsets, outlines (a move and an edge; nothing), codes; then heights, advances, boxes, a pair.
  [
    48,
    '0500 80 01 06 417269616c00 0200 0600 0b00 0d00 1014270a80 0000 4142' +
      'e803 2201 0000 6400 c800 00 00 0100 4142 f6ff',
    '[48:DefineFont2] ID: 5, FontName: Arial, Italic: false, Bold: false, Glyphs: 0\n  Ascent: 1000\n  Descent: 290\n' +
      '  Leading: 0\n  CodeTable:\n    65, 66',
  ],
  // Texts: the second run only moves on.
  [
    11,
    `0500 ${bounds} ${identity} 01 02 8f 0700 ff0000 e2ff 1400 fa00 01 80 81 2800 00 00`,
    '[11:DefineText] ID: 5, Bounds: (x=0, y=0, w=0, h=0), Matrix: (a=1, b=0, c=0, d=1, tx=0, ty=0)\n  TextRecords:\n' +
      '    [0] Glyphs: 1, FontID: 7, Height: 12, Color: #ff0000, XOffset: -1.5, YOffset: 1\n' +
      '      [0] [SWFGlyphEntry] Index: 1, Advance: 0\n    [1] Glyphs: 0, XOffset: 2',
    `0500 ${bounds} ${identity} 01 00 8f 0700 ff0000 e2ff 1400 f000 01 80 81 2800 00 00`,
  ],
  [
    37,
    `0500 ${bounds} 84 a0 4600 f000 01020304 00 0000 0000 f6ff 0000 7600 7400`,
    '[37:DefineEditText] ID: 5, Text: t, VariableName: v, Bounds: (x=0, y=0, w=0, h=0)',
  ],
  // Buttons
  [
    7,
    `0500 09 0600 0100 ${identity} 00 00`,
    '[07:DefineButton] ID: 5\n  Characters:\n    [0] Depth: 1, CharacterID: 6, States: up,hit',
  ],
  [
    34,
    `0500 01 0a00 01 0600 0100 ${identity} 04 00 0600 80 ff 06 00 0000 00 00 00`,
    '[34:DefineButton2] ID: 5, TrackAsMenu: true\n  Characters:\n    [0] Depth: 1, CharacterID: 6, States: up\n' +
      '  CondActions:\n    [0] CondActionRecord (idleToOverDown, overDownToIdle), KeyPress: 127\n' +
      '      [0] [ActionPlay]\n    [1] CondActionRecord ()',
  ],
  [17, '0500 0000 0000 0000 0000', '[17:DefineButtonSound] ButtonID: 5, ButtonSoundChars: 0,0,0,0'],
  [17, '0500 0000 0700 04 0300 0000 0000', '[17:DefineButtonSound] ButtonID: 5, ButtonSoundChars: 0,7,0,0'],
  [
    23,
    '0500 00',
    '[23:DefineButtonCxform] ID: 5, ColorTransform: (redMultiplier=1, greenMultiplier=1, blueMultiplier=1, ' +
      'alphaMultiplier=1, redOffset=0, greenOffset=0, blueOffset=0, alphaOffset=0)',
  ],
  // Sounds
  [
    14,
    '0500 1e 64000000',
    '[14:DefineSound] SoundID: 5, Format: ADPCM, Rate: KHZ_44, Size: BIT_16, Type: MONO, Samples: 100',
  ],
  [15, '0500 3f 01000000 02000000 0300 01 04000000 0080 0040', '[15:StartSound] SoundID: 5, SoundInfo: [SWFSoundInfo]'],
  [89, '4100 c0', '[89:StartSound2] SoundClassName: A, SoundInfo: [SWFSoundInfo]', '4100 00'],
  [18, '0f 2f 0000 ffff', '[18:SoundStreamHead] Samples: 0, LatencySeek: 4294967295'],
  [45, '0f 1f 0000', '[45:SoundStreamHead2] Samples: 0'],
  [45, '0f 1f 0a00', '[45:SoundStreamHead2] Format: ADPCM, Rate: KHZ_44, Size: BIT_16, Type: STEREO, Samples: 10'],
  [19, '', '[19:SoundStreamBlock] Length: 0'],
  // Pictures
  [6, '0500', '[06:DefineBits] ID: 5, BitmapLength: 0'],
  [8, 'ffd8ffd9', '[08:JPEGTables] Length: 4'],
  [21, '0500 ffd9ffd8', '[21:DefineBitsJPEG2] ID: 5, Type: JPEG, BitmapLength: 4'],
  [21, '0500 89504e470d0a1a0a', '[21:DefineBitsJPEG2] ID: 5, Type: PNG, BitmapLength: 8'],
  [35, '0500 02000000 ffd8', '[35:DefineBitsJPEG3] ID: 5, Type: JPEG, HasAlphaData: false, BitmapLength: 2'],
  [
    90,
    '0500 06000000 8000 474946383961 0102',
    '[90:DefineBitsJPEG4] ID: 5, Type: GIF89A, DeblockParam: 0.5, HasAlphaData: true, BitmapAlphaLength: 2, BitmapLength: 6',
  ],
  [20, '0500 03 0200 0300 01 78da', '[20:DefineBitsLossless] ID: 5, Format: BIT_8, Size: (2,3)'],
  [36, '0500 05 0200 0300 78da', '[36:DefineBitsLossless2] ID: 5, Format: BIT_24, Size: (2,3)'],
])('%i %s is %j', (code, hex, text, back = hex) => {
  // No version is given, so the rows are read and written as version 8.
  const { tag, body } = readTag(code, hex);
  // Nested lists depend on the indent, which starts at 0 here: a list title stands two spaces in
  // and its items four.
  expect(tag.toString()).toBe(text);
  // Without a fourth entry the body has to come back unchanged. A frame label of 6100 00 returns
  // as 6100, because a flag that is false is not written. Spaces in the table merely group the
  // fields and are dropped before comparing.
  expect(body).toBe(back.replace(/ /g, ''));
});

// Events of two bytes up to version 5, of four from then on; a key where a key press counts; the length of the rest.
test.each([
  [5, '80 0300 0000 0300 0100 02000000 06 00 0000', 'enterframe,load', 'ClipActionRecord (load)'],
  [
    6,
    '80 0300 0000 00000200 00000200 03000000 0d 06 00 00000000',
    'keypress',
    'ClipActionRecord (keypress), KeyCode: 13',
  ],
])('clip actions of version %i', (version, hex, events, record) => {
  // The version decides the width of the event flags. In the second row the record length of 3
  // counts the key code 0d and the two action bytes 06 00; in the first row there is no key, so
  // the length is 2.
  const { tag, body } = readTag(26, hex, version);
  // Writing must choose the same widths as reading, down to the empty flags that end the records:
  // two bytes in version 5, four in version 6.
  expect(body).toBe(hex.replace(/ /g, ''));
  // The title lists the events of the whole placement, the numbered line those of the one record.
  // In the first row these differ: enterframe and load against load alone.
  expect(tag.toString()).toBe(
    `[26:PlaceObject2] Depth: 3\n  ClipActions (${events}):\n    [0] ${record}\n      [0] [ActionPlay]`,
  );
});

// Publishes a font that was told it has a layout but was given no metrics, then parses the result.
test('a font without metrics of its own has empty ones', () => {
  const font = new TagDefineFont3();
  // The members are set directly, without parsing. There are two codes for two empty outlines, so
  // the tables that go by glyph agree in length.
  Object.assign(font, { hasLayout: true, _codeTable: [65, 66], glyphShapeTable: [new SWFShape(), new SWFShape()] });
  const data = new SWFData();
  font.publish(data, 8);
  data.position = 0;
  // This also moves the position past the header, to where the parser has to start.
  const { contentLength } = data.readTagHeader();
  const back = new TagDefineFont3();
  back.parse(data, contentLength, 8);
  // The codes alone would not reveal metrics written in one size and read in another. That nothing
  // is left over shows that both sides agree on the length.
  expect([back.codeTable, data.bytesAvailable]).toEqual([[65, 66], 0]);
});

test('bytecode is written, though files are read without it', () => {
  // Two bytes stand in for bytecode; the tags write them as they are.
  const block = new ByteArray();
  block.__write(Uint8Array.of(1, 2));
  // The first two bytes are code times 64 plus length, low byte first. For the named block that is
  // 82 * 64 + 13 = 0x148d, written 8d14; the 13 are four bytes of flags, seven for the name with
  // its closing zero, and two of content. Without a name the closing zero remains, which gives a
  // length of 5.
  for (const [tag, text, hex] of [
    [
      TagDoABC.create(block, 'frame1'),
      '[82:DoABC] Lazy: true, Name: frame1, Length: 2',
      '8d14010000006672616d6531000102',
    ],
    [TagDoABC.create(), '[82:DoABC] Lazy: true, Length: 0', '85140100000000'],
    [TagDoABCDeprecated.create(block), '[72:DoABCDeprecated] Length: 2', '02120102'],
  ] as const) {
    const data = new SWFData();
    // These tags come from their own create methods, since the factory has no class for codes 72
    // and 82, as a later test shows.
    tag.publish(data, 9);
    expect([tag.toString(), hexOf(data)]).toEqual([text, hex]);
  }
});

test('headers are long where the format wants it', () => {
  // The low six bits of the first two bytes hold the length, and 63 there means that four more
  // bytes give it. Code 5 with four bytes is 5 * 64 + 4 = 0x0144, written 4401. Code 20 with ten
  // bytes is 20 * 64 + 63 = 0x053f, followed by 0a000000. Codes 19 and 20 take the long form
  // although their lengths of 0 and 10 would fit the short one.
  const headers = { 5: '4401', 19: 'ff0400000000', 20: '3f050a000000' };
  const bodies: Record<uint, string> = { 5: '0500 0300', 19: '', 20: '0500 05 0200 0300 78da00' };
  // Object keys are strings, so the code is turned back into a number before use.
  for (const [code, header] of Object.entries(headers))
    expect(readTag(+code, bodies[+code]!).header, code).toBe(header);
});

test('codes without a class are passed over, and cannot be written', () => {
  // 72 and 82 are in the list although classes for them exist: the factory does not hand those
  // out.
  for (const code of [3, 16, 72, 82, 92, 254]) {
    // The buffer stays empty. Position 2 after parsing therefore comes from the length that was
    // passed in, not from bytes that were read.
    const data = new SWFData();
    const tag = new SWFTagFactory().create(code, 2);
    tag.parse(data, 2, 8);
    expect([tag.type, tag.name, data.position]).toEqual([code, '????', 2]);
    // The content is not kept while passing over it, so publishing throws instead of writing an
    // empty tag.
    expect(() => tag.publish(data, 8)).toThrow('No raw tag data available.');
  }
  // In contrast to its neighbour 254, this code is known by name.
  expect(new SWFTagFactory().create(253, 0).toString()).toBe('[253:SWFEncryptActions] ');
});

test('the quick way to read a placement is that of its description', () => {
  // Everything at once: character, matrix, colours, ratio, name, clip depth and actions.
  const body = bytesOf('fe 0300 0500 0f61e0 04 0080 6100 0900 0000 00000000 00000000');
  // The two read methods are borrowed from their prototypes and run on tags of the same class, so
  // any difference in the text comes from the reading. The first byte, fe, sets each flag but the
  // lowest.
  const [quick, described] = [TagPlaceObject2, Described].map(({ prototype }) => {
    const data = new SWFData();
    data.__write(body);
    data.position = 0;
    const tag = new TagPlaceObject2();
    prototype.__read.call(tag, data, 2, 8);
    // Both ways must use up the whole body; a field skipped at the end would otherwise go
    // unnoticed.
    expect(data.bytesAvailable).toBe(0);
    return tag;
  });
  expect(quick!.toString()).toBe(described!.toString());
  // Equal texts would also result if both readers left out the same field, so the values are
  // checked too. The translation is stored in twentieths: -40 and 60 become -2 and 3.
  expect(quick!.toString()).toContain('tx=-2, ty=3), ColorTransform: (redMultiplier=1');
  expect(quick!.toString()).toContain('Ratio: 32768, Name: a, ClipDepth: 9\n  ClipActions ():');
});

test('every class tells its members and what kind of tag it is', () => {
  const info = getClassInfo('flash.__native.format.swf.tags::TagSetTabIndex')!;
  // Joins the two parts of an entry with a colon. Without a type the part behind the colon is
  // empty, as in "parse:", and an absent list counts as empty.
  const names = (members: readonly { n: string; t?: string }[] = []): string[] =>
    members.map(({ n, t }) => `${n}:${t ?? ''}`);
  // The order counts in this comparison. It is also the order of the fields in the body, where
  // 0300 0100 is depth 3 and tab index 1.
  expect(names(info.fa.tr.v)).toEqual(['depth:uint', 'tabIndex:uint']);
  expect(names(info.fa.tr.a)).toEqual(['type:uint', 'name:String', 'version:uint', 'level:uint']);
  expect(names(info.fa.tr.m)).toEqual(['parse:', 'publish:', 'toString:', 'clone:']);
  expect(names(info.tr!.v)).toEqual(['TYPE:uint']);

  // The index in this table is the tag code. Codes without a class have to be holes, which flatMap
  // skips; a stored undefined would be called as a constructor and throw.
  const kinds = SWFTagFactory.sTypeToClass.flatMap((type, code) => {
    const tag = new type!(0);
    // A class registered under a code other than its own fails here, with its name as the message.
    expect(tag.type, tag.name).toBe(code);
    // The display test comes first, so a tag that is of both kinds is counted once, as display.
    return is(tag, IDisplayListTag) ? ['display'] : is(tag, IDefinitionTag) ? ['definition'] : ['other'];
  });
  const count = (kind: string): number => kinds.filter(other => other === kind).length;
  // The three counts add up to the 70 classes in the table. Registering another class, or changing
  // the interfaces of one, means adjusting these numbers.
  expect([count('display'), count('definition'), count('other')]).toEqual([7, 28, 35]);
});
