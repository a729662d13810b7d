#include "codec.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_BBOX_H
#include FT_OUTLINE_H
#include FT_TRUETYPE_TABLES_H

#include <math.h>
#include <string.h>

static FT_Library library;

// The file lies in a block of the caller's, which knows its length.
EXPORT FT_Face fontLoad(const uint8_t* file) {
  FT_Face face = nullptr;
  if (!library && FT_Init_FreeType(&library)) return nullptr;
  if (const FT_Error error = FT_New_Memory_Face(library, file, bufferSize(file), 0, &face)) {
    report("Font", FT_Error_String(error) ?: "not a TrueType file");
    return nullptr;
  }
  // Symbol faces have no Unicode table; any table is better than none.
  if (!face->charmap && face->num_charmaps) FT_Set_Charmap(face, face->charmaps[0]);

  static const TT_OS2 noOs2 = {};
  static const TT_Postscript noPost = {};
  const TT_OS2* os2 = (TT_OS2*)FT_Get_Sfnt_Table(face, FT_SFNT_OS2);
  const TT_Postscript* post = (TT_Postscript*)FT_Get_Sfnt_Table(face, FT_SFNT_POST);
  const bool hasOs2 = os2 && os2->version != 0xFFFF;
  if (!hasOs2) os2 = &noOs2;
  if (!post) post = &noPost;
  const int em = face->units_per_EM;
  // A line for faces that name none: a twentieth of the em thick, its centre a tenth below the baseline.
  const int thickness = post->underlineThickness ? post->underlineThickness : em / 20;
  const int top = post->underlinePosition ? -post->underlinePosition : em / 10 - thickness / 2;
  const int32_t metrics[] = {
      (int32_t)face->num_glyphs,
      em,
      hasOs2 ? os2->usWinAscent : face->ascender,
      hasOs2 ? os2->usWinDescent : -face->descender,
      face->max_advance_width,
      hasOs2 ? os2->sTypoAscender : face->ascender,
      hasOs2 ? os2->sTypoDescender : face->descender,
      hasOs2 ? os2->sTypoLineGap : face->height - face->ascender + face->descender,
      post->underlinePosition,
      post->underlineThickness,
      top,
      top + thickness,
      os2->ySubscriptYSize,
      os2->ySubscriptYOffset,
      os2->ySuperscriptYSize,
      os2->ySuperscriptYOffset,
      os2->yStrikeoutSize,
      os2->yStrikeoutPosition,
  };
  static_assert(sizeof metrics <= sizeof results, "the metrics must fit");
  memcpy(results, metrics, sizeof metrics);
  return face;
}

EXPORT void fontDelete(FT_Face face) { FT_Done_Face(face); }

static bool load(FT_Face face, uint32_t index) {
  return !FT_Load_Glyph(face, index, FT_LOAD_NO_SCALE | FT_LOAD_NO_BITMAP) &&
         face->glyph->format == FT_GLYPH_FORMAT_OUTLINE;
}

// Results: index, advance, left bearing, top, bottom; y grows downwards.
EXPORT int fontGlyph(FT_Face face, uint32_t code) {
  uint32_t index = FT_Get_Char_Index(face, code);
  // Symbol faces keep their signs in a private area.
  if (!index && code < 256 && face->charmap && face->charmap->encoding == FT_ENCODING_MS_SYMBOL)
    index = FT_Get_Char_Index(face, 0xF000 + code);
  memset(results, 0, 5 * sizeof *results);
  results[0] = index;
  if (load(face, index)) {
    const FT_Glyph_Metrics& metrics = face->glyph->metrics;
    results[1] = metrics.horiAdvance;
    results[2] = metrics.horiBearingX;
    results[3] = -metrics.horiBearingY;
    results[4] = metrics.height - metrics.horiBearingY;
  }
  return index != 0;
}

EXPORT int fontKern(FT_Face face, uint32_t left, uint32_t right) {
  FT_Vector kerning = {};
  FT_Get_Kerning(face, left, right, FT_KERNING_UNSCALED, &kerning);
  return kerning.x;
}

// The glyph's outline in 64ths of a pixel, y growing downwards, and its box in whole pixels.
static bool place(FT_Face face, uint32_t index, double a, double b, double c, double d, FT_BBox& box) {
  box = {};
  if (!load(face, index)) return false;
  FT_Outline& outline = face->glyph->outline;
  for (int i = 0; i < outline.n_points; i++) {
    FT_Vector& point = outline.points[i];
    const double x = (a * point.x - c * point.y) * 64;
    const double y = (b * point.x - d * point.y) * 64;
    // Beyond this the rasteriser's own numbers would overflow.
    if (!(fabs(x) < 1 << 22 && fabs(y) < 1 << 22)) return false;
    point = {lround(x), lround(y)};
  }
  if (outline.n_points == 0) return true;
  FT_Outline_Get_BBox(&outline, &box);
  box = {box.xMin >> 6, box.yMin >> 6, (box.xMax + 63) >> 6, (box.yMax + 63) >> 6};
  return true;
}

// Results: x1, y1, x2, y2.
EXPORT void fontBox(FT_Face face, uint32_t index, double a, double b, double c, double d) {
  FT_BBox box;
  place(face, index, a, b, c, d, box);
  results[0] = box.xMin;
  results[1] = box.yMin;
  results[2] = box.xMax;
  results[3] = box.yMax;
}

struct Canvas {
  uint32_t* pixels;
  uint32_t width;
};

static void paint(int y, int count, const FT_Span* spans, void* user) {
  const Canvas* canvas = (Canvas*)user;
  uint32_t* row = canvas->pixels + y * canvas->width;
  for (; count--; spans++)
    for (int i = 0; i < spans->len; i++) row[spans->x + i] = spans->coverage * 0x01010101u;
}

EXPORT uint8_t* fontRender(uint8_t* target, FT_Face face, uint32_t index, double a, double b, double c, double d,
                           uint32_t width, uint32_t height, int border) {
  if ((uint64_t)width * height * 4 > bufferSize(target)) {
    report("Font", "the target is too small for the glyph");
    return nullptr;
  }
  memset(target, 0, width * height * 4);
  FT_BBox box;
  if (!place(face, index, a, b, c, d, box)) return target;
  FT_Outline& outline = face->glyph->outline;
  FT_Outline_Translate(&outline, (border - box.xMin) * 64, (border - box.yMin) * 64);
  Canvas canvas = {(uint32_t*)target, width};
  FT_Raster_Params how = {};
  how.flags = FT_RASTER_FLAG_AA | FT_RASTER_FLAG_DIRECT | FT_RASTER_FLAG_CLIP;
  how.gray_spans = paint;
  how.user = &canvas;
  how.clip_box = {0, 0, (FT_Pos)width, (FT_Pos)height};
  FT_Outline_Render(library, &outline, &how);
  return target;
}
