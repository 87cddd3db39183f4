// Lets OptiPNG work on bytes: its files are in memory, and it prints nothing.
#include <emscripten.h>
#include <stdio.h>
#include <stdlib.h>
#include <string.h>

#include "optipng/optipng.h"

static const char *INPUT = "/in.png";
static const char *OUTPUT = "/out.png";

static unsigned char *result;

static void print(const char *format, ...) {}
static void print_control(int code) {}
static void show_progress(unsigned long done, unsigned long total) {}
static void panic(const char *message) {
  fputs(message, stderr);
  abort();
}

EMSCRIPTEN_KEEPALIVE void free_result(void) {
  free(result);
  result = NULL;
}

EMSCRIPTEN_KEEPALIVE unsigned char *result_ptr(void) { return result; }

static int optimize(int level) {
  struct opng_ui ui = {print, print_control, show_progress, panic};
  struct opng_options options;
  memset(&options, 0, sizeof options);
  options.optim_level = level;
  options.interlace = -1; // as it is
  options.quiet = 1;
  options.clobber = 1;
  options.out_name = OUTPUT;
  if (opng_initialize(&options, &ui) != 0) return 0;
  int failed = opng_optimize(INPUT);
  opng_finalize();
  return !failed;
}

// The number of bytes at result_ptr(), 0 when the PNG can't be read.
EMSCRIPTEN_KEEPALIVE int compress_png(const unsigned char *png, int size, int level) {
  free_result();
  FILE *file = fopen(INPUT, "wb");
  if (!file) return 0;
  fwrite(png, 1, size, file);
  fclose(file);

  int read = 0;
  if (optimize(level)) {
    // There is no output when nothing could be saved.
    file = fopen(OUTPUT, "rb");
    if (!file) file = fopen(INPUT, "rb");
    fseek(file, 0, SEEK_END);
    long length = ftell(file);
    rewind(file);
    result = malloc(length);
    if (result) read = fread(result, 1, length, file);
    fclose(file);
  }
  remove(OUTPUT);
  remove(INPUT);
  return read;
}
