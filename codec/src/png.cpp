#include "codec.h"

#include <png.h>
#include <string.h>

struct Input {
  const uint8_t* next;
  uint32_t left;
};

static void fail(png_structp png, png_const_charp text) {
  report("PNG", text);
  png_longjmp(png, 1);
}
static void ignore(png_structp, png_const_charp) {}

static void read(png_structp png, png_bytep to, size_t length) {
  Input* input = (Input*)png_get_io_ptr(png);
  if (length > input->left) png_error(png, "the file ends early");
  memcpy(to, input->next, length);
  input->next += length;
  input->left -= length;
}

bool decodePng(const uint8_t* file, uint32_t length, Image& image, bool headOnly) {
  png_structp png = png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, fail, ignore);
  png_infop info = png ? png_create_info_struct(png) : nullptr;
  bool ok = false;
  if (info && !setjmp(png_jmpbuf(png))) {
    Input input = {file, length};
    png_set_read_fn(png, &input, read);
    png_read_info(png, info);
    image.width = png_get_image_width(png, info);
    image.height = png_get_image_height(png, info);
    if (!headOnly) {
      png_set_expand(png);
      png_set_scale_16(png);
      png_set_gray_to_rgb(png);
      png_set_add_alpha(png, 255, PNG_FILLER_AFTER);
      const int passes = png_set_interlace_handling(png);
      png_read_update_info(png, info);
      if (!image.allocate()) png_error(png, "no memory for the pixels");
      // An interlaced picture is completed pass by pass over what is there.
      if (passes > 1) memset(image.pixels, 0, image.width * image.height * 4);
      for (int pass = 0; pass < passes; pass++)
        for (uint32_t y = 0; y < image.height; y++) png_read_row(png, image.pixels + y * image.width * 4, nullptr);
    }
    ok = true;
  }
  png_destroy_read_struct(&png, &info, nullptr);
  return ok;
}

static void write(png_structp png, png_bytep bytes, size_t length) {
  if (!((Output*)png_get_io_ptr(png))->write(bytes, length)) png_error(png, "no memory for the file");
}
static void flush(png_structp) {}

bool encodePng(const Image& image, Output& out) {
  png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, fail, ignore);
  png_infop info = png ? png_create_info_struct(png) : nullptr;
  bool ok = false;
  if (info && !setjmp(png_jmpbuf(png))) {
    png_set_write_fn(png, &out, write, flush);
    png_set_IHDR(png, info, image.width, image.height, 8, PNG_COLOR_TYPE_RGBA, PNG_INTERLACE_NONE, 0, 0);
    png_write_info(png, info);
    for (uint32_t y = 0; y < image.height; y++) png_write_row(png, image.pixels + y * image.width * 4);
    png_write_end(png, info);
    ok = true;
  }
  png_destroy_write_struct(&png, &info);
  return ok;
}
