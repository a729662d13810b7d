#include "codec.h"

#include <setjmp.h>
#include <stdio.h>
#include <stdlib.h>
#include <jpeglib.h>
#include <jerror.h>

struct Errors : jpeg_error_mgr {
  jmp_buf jump;
};

static void fail(j_common_ptr jpeg) {
  char text[JMSG_LENGTH_MAX];
  jpeg->err->format_message(jpeg, text);
  report("JPEG", text);
  longjmp(((Errors*)jpeg->err)->jump, 1);
}

// Damage that the decoder would paint over in grey is a failure; a missing end marker alone is not.
static void warn(j_common_ptr jpeg, int level) {
  const int code = jpeg->err->msg_code;
  if (level < 0 && code != JWRN_JPEG_EOF && code != JWRN_EXTRANEOUS_DATA && code != JWRN_ADOBE_XFORM) fail(jpeg);
}

static jpeg_error_mgr* useErrors(Errors& errors) {
  jpeg_std_error(&errors);
  errors.error_exit = fail;
  errors.emit_message = warn;
  return &errors;
}

static uint8_t scale(uint32_t a, uint32_t b) { return (a * b + 127) / 255; }

// The decoder leaves the conversion of print colours to its callers. Adobe's files store them inverted.
static void fromInks(uint8_t* row, uint32_t width, bool inverted) {
  for (uint8_t* p = row; width--; p += 4) {
    const uint8_t flip = inverted ? 0 : 255;
    for (int i = 0; i < 3; i++) p[i] = scale(p[i] ^ flip, p[3] ^ flip);
    p[3] = 255;
  }
}

bool decodeJpeg(const uint8_t* file, uint32_t length, Image& image, bool headOnly) {
  Errors errors;
  jpeg_decompress_struct jpeg = {};
  jpeg.err = useErrors(errors);
  if (setjmp(errors.jump)) {
    jpeg_destroy_decompress(&jpeg);
    return false;
  }
  jpeg_create_decompress(&jpeg);
  // Old movies put an end and a start marker in front of the file.
  const uint32_t extra = length > 4 && file[1] == 0xD9 ? 4 : 0;
  jpeg_mem_src(&jpeg, file + extra, length - extra);
  // Pictures of a movie may share their tables, which then come first, as a file of their own.
  while (jpeg_read_header(&jpeg, FALSE) == JPEG_HEADER_TABLES_ONLY) continue;
  image.width = jpeg.image_width;
  image.height = jpeg.image_height;
  if (!headOnly) {
    const bool inks = jpeg.jpeg_color_space == JCS_CMYK || jpeg.jpeg_color_space == JCS_YCCK;
    jpeg.out_color_space = inks ? JCS_CMYK : JCS_EXT_RGBA;
    jpeg_start_decompress(&jpeg);
    if (!image.allocate()) ERREXIT1(&jpeg, JERR_OUT_OF_MEMORY, 0);
    while (jpeg.output_scanline < jpeg.output_height) {
      uint8_t* row = image.pixels + jpeg.output_scanline * image.width * 4;
      jpeg_read_scanlines(&jpeg, &row, 1);
      if (inks) fromInks(row, image.width, jpeg.saw_Adobe_marker);
    }
  }
  jpeg_destroy_decompress(&jpeg);
  return true;
}

struct Destination : jpeg_destination_mgr {
  Output* out;
};

static boolean emptyOutput(j_compress_ptr jpeg) {
  Destination* to = (Destination*)jpeg->dest;
  to->out->size = to->out->room;
  if (!to->out->reserve(to->out->room / 2 + 4096)) ERREXIT1(jpeg, JERR_OUT_OF_MEMORY, 0);
  to->next_output_byte = to->out->data + to->out->size;
  to->free_in_buffer = to->out->room - to->out->size;
  return TRUE;
}

bool encodeJpeg(const Image& image, int quality, Output& out) {
  Errors errors;
  jpeg_compress_struct jpeg = {};
  jpeg.err = useErrors(errors);
  if (setjmp(errors.jump)) {
    jpeg_destroy_compress(&jpeg);
    return false;
  }
  jpeg_create_compress(&jpeg);
  Destination to = {};
  to.out = &out;
  to.init_destination = [](j_compress_ptr jpeg) { emptyOutput(jpeg); };
  to.empty_output_buffer = emptyOutput;
  to.term_destination = [](j_compress_ptr jpeg) {
    Output* out = ((Destination*)jpeg->dest)->out;
    out->size = out->room - jpeg->dest->free_in_buffer;
  };
  jpeg.dest = &to;
  jpeg.image_width = image.width;
  jpeg.image_height = image.height;
  jpeg.input_components = 4;
  jpeg.in_color_space = JCS_EXT_RGBX;
  jpeg_set_defaults(&jpeg);
  jpeg_set_quality(&jpeg, quality, TRUE);
  // Who asks for the best quality wants sharp colours too.
  if (quality >= 90) jpeg.comp_info[0].h_samp_factor = jpeg.comp_info[0].v_samp_factor = 1;
  jpeg_start_compress(&jpeg, TRUE);
  while (jpeg.next_scanline < jpeg.image_height) {
    uint8_t* row = image.pixels + jpeg.next_scanline * image.width * 4;
    jpeg_write_scanlines(&jpeg, &row, 1);
  }
  jpeg_finish_compress(&jpeg);
  jpeg_destroy_compress(&jpeg);
  return true;
}
