#include "engine/drawing/textures/image_file.h"

#include <SDL2/SDL_image.h>
#include <png.h>

#include <csetjmp>
#include <cstdio>
#include <cstring>
#include <memory>
#include <stdexcept>
#include <vector>

// These use what <cstdio> declares.
#include <jerror.h>
#include <jpeglib.h>

namespace vorn {
namespace {

[[noreturn]] void FailAsDamaged(std::string_view why) {
  throw std::runtime_error("the image is damaged: " + std::string(why));
}

// A file of which its decoder has read the header. So the size is the decoder's own word: whoever
// looked for it in the bytes himself could find another one than the decoder then goes by.
class ImageReader {
 public:
  virtual ~ImageReader() = default;

  const ImageHeader& Header() const { return header_; }
  void ReadInto(Image& image) {  // of the header's size and format
    std::vector<uint8_t*> fromTheTop;
    for (int y = image.height; y-- > 0;) fromTheTop.push_back(image.PixelBytes(0, y));
    ReadRows(fromTheTop.data());
  }

 protected:
  // Both libraries end a failed call by a jump. `work` calls only them, and owns nothing.
  template <class Work>
  void Try(Work work) {
    if (setjmp(wayBack_)) FailAsDamaged(why_);
    work();
  }
  // Instead of a return from within a library.
  [[noreturn]] void JumpBack() { std::longjmp(wayBack_, 1); }

  char why_[JMSG_LENGTH_MAX] = "";
  ImageHeader header_;

 private:
  virtual void ReadRows(uint8_t** rows) = 0;

  std::jmp_buf wayBack_;
};

class PngReader : public ImageReader {
 public:
  explicit PngReader(std::string_view bytes) : PngReader() {
    rest_ = bytes;
    png_set_read_fn(png_, this, Read);
    // Texts and the like could unpack to gigabytes. What the colours depend on is all we need.
    static constexpr png_byte kNeeded[] = "gAMA\0cHRM\0sRGB";
    png_set_keep_unknown_chunks(png_, PNG_HANDLE_CHUNK_NEVER, nullptr, -1);
    png_set_keep_unknown_chunks(png_, PNG_HANDLE_CHUNK_AS_DEFAULT, kNeeded, sizeof kNeeded / 5);
    Try([this] { png_read_info(png_, info_); });
    header_ = {static_cast<int>(png_get_image_width(png_, info_)),
               static_cast<int>(png_get_image_height(png_, info_)), PixelFormat::kRgba};
  }
  PngReader(const PngReader&) = delete;
  PngReader& operator=(const PngReader&) = delete;
  ~PngReader() override { png_destroy_read_struct(&png_, &info_, nullptr); }

 private:
  PngReader()
      : png_(png_create_read_struct(PNG_LIBPNG_VER_STRING, this, Fail, [](auto, auto) {})),
        info_(png_ ? png_create_info_struct(png_) : nullptr) {
    if (!info_) throw std::bad_alloc();
  }

  static void Fail(png_structp png, png_const_charp why) {
    auto& self = *static_cast<PngReader*>(png_get_error_ptr(png));
    std::snprintf(self.why_, sizeof self.why_, "%s", why);
    self.JumpBack();
  }

  static void Read(png_structp png, png_bytep to, size_t count) {
    std::string_view& rest = static_cast<PngReader*>(png_get_io_ptr(png))->rest_;
    if (count > rest.size()) png_error(png, "it is cut short");
    std::memcpy(to, rest.data(), count);
    rest.remove_prefix(count);
  }

  void ReadRows(uint8_t** rows) override {
    Try([=, this] {
      png_set_alpha_mode(png_, PNG_ALPHA_PNG, PNG_DEFAULT_sRGB);
      png_set_expand(png_);
      png_set_scale_16(png_);
      png_set_gray_to_rgb(png_);
      png_set_add_alpha(png_, 0xff, PNG_FILLER_AFTER);
      png_set_interlace_handling(png_);
      png_read_update_info(png_, info_);
      const size_t rowSize = 4 * png_get_image_width(png_, info_);
      if (png_get_rowbytes(png_, info_) != rowSize) png_error(png_, "its rows are too long");
      png_read_image(png_, rows);
    });
  }

  png_structp png_;
  png_infop info_;
  std::string_view rest_;
};

class JpegReader : public ImageReader {
 public:
  explicit JpegReader(std::string_view bytes) : JpegReader() {
    Try([=, this] {
      jpeg_create_decompress(&jpeg_);
      jpeg_.mem->max_memory_to_use = kMaxMemory;
      jpeg_.progress = &progress_;
      jpeg_mem_src(&jpeg_, reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size());
      jpeg_read_header(&jpeg_, TRUE);
    });
    header_ = {static_cast<int>(jpeg_.image_width), static_cast<int>(jpeg_.image_height),
               PixelFormat::kRgb};
  }
  JpegReader(const JpegReader&) = delete;
  JpegReader& operator=(const JpegReader&) = delete;
  ~JpegReader() override { jpeg_destroy_decompress(&jpeg_); }

 private:
  // [bytes] besides the pixels. A picture that is stored in passes needs twice its pixels.
  static constexpr long kMaxMemory = 100 << 20;

  JpegReader() {
    jpeg_.err = jpeg_std_error(&errors_);
    errors_.error_exit = Fail;
    errors_.emit_message = Warn;
    jpeg_.client_data = this;
  }

  // Each takes as long as a whole picture, and may have but a few bytes.
  static void CheckPasses(j_common_ptr jpeg) {
    constexpr int kMaxPasses = 100;  // ten are usual
    auto& self = *static_cast<JpegReader*>(jpeg->client_data);
    if (self.jpeg_.input_scan_number <= kMaxPasses) return;
    std::snprintf(self.why_, sizeof self.why_, "it has too many passes");
    self.JumpBack();
  }

  static void Fail(j_common_ptr jpeg) {
    auto& self = *static_cast<JpegReader*>(jpeg->client_data);
    jpeg->err->format_message(jpeg, self.why_);
    self.JumpBack();
  }

  // The decoder would fill up a file without an end in grey, and call that a success.
  static void Warn(j_common_ptr jpeg, int level) {
    if (level < 0 && jpeg->err->msg_code == JWRN_JPEG_EOF) Fail(jpeg);
  }

  void ReadRows(uint8_t** rows) override {
    Try([=, this] {
      jpeg_.out_color_space = JCS_RGB;
      jpeg_start_decompress(&jpeg_);
      while (jpeg_.output_scanline < jpeg_.output_height) {
        jpeg_read_scanlines(&jpeg_, rows + jpeg_.output_scanline,
                            jpeg_.output_height - jpeg_.output_scanline);
      }
      jpeg_finish_decompress(&jpeg_);
    });
  }

  jpeg_decompress_struct jpeg_{};
  jpeg_error_mgr errors_{};
  jpeg_progress_mgr progress_{.progress_monitor = CheckPasses};
};

std::unique_ptr<ImageReader> Open(std::string_view bytes) {
  std::unique_ptr<ImageReader> reader;
  if (bytes.starts_with("\x89PNG")) {
    reader = std::make_unique<PngReader>(bytes);
  } else if (bytes.starts_with("\xff\xd8")) {
    reader = std::make_unique<JpegReader>(bytes);
  } else {
    FailAsDamaged("it is no PNG and no JPEG");
  }
  Image::CheckSize(reader->Header().width, reader->Header().height);
  return reader;
}

}  // namespace

ImageHeader ReadImageHeader(std::string_view bytes) {
  return Open(bytes)->Header();
}

Image DecodeImage(std::string_view bytes) {
  const std::unique_ptr<ImageReader> reader = Open(bytes);
  const ImageHeader& header = reader->Header();
  Image image(header.width, header.height, header.format);
  reader->ReadInto(image);
  return image;
}

std::string EncodePng(const Image& image) {
  if (image.format == PixelFormat::kAlpha) return EncodePng(image.As(PixelFormat::kRgba));
  const bool isRgb = image.format == PixelFormat::kRgb;
  const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> surface(
      SDL_CreateRGBSurfaceWithFormat(0, image.width, image.height, 0,
                                     isRgb ? SDL_PIXELFORMAT_RGB24 : SDL_PIXELFORMAT_RGBA32),
      SDL_FreeSurface);
  if (!surface) throw std::runtime_error(SDL_GetError());
  for (int y = 0; y < image.height; ++y) {
    auto* const row =
        static_cast<uint8_t*>(surface->pixels) + (image.height - 1 - y) * surface->pitch;
    std::memcpy(row, image.PixelBytes(0, y), image.width * image.BytesPerPixel());
  }

  std::string bytes;
  SDL_RWops file{};
  file.hidden.unknown.data1 = &bytes;
  file.write = [](SDL_RWops* self, const void* data, size_t size, size_t count) {
    static_cast<std::string*>(self->hidden.unknown.data1)
        ->append(static_cast<const char*>(data), size * count);
    return count;
  };
  if (IMG_SavePNG_RW(surface.get(), &file, 0) != 0) throw std::runtime_error(SDL_GetError());
  return bytes;
}

}  // namespace vorn
