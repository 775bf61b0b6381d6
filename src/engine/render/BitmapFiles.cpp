// Some pictures come from servers: their width and height are checked before memory is taken for them.
#include "engine/core/Log.h"
#include "engine/render/Bitmap.h"

#include <jpeglib.h>
#include <png.h>

#include <csetjmp>
#include <cstddef>
#include <cstdio>
#include <cstring>

namespace engine {
namespace {

constexpr unsigned LargestSide = 4096;
constexpr int MostScans = 100;  // in a JPEG: each takes as long as a whole picture

// Both libraries report a fault by a longjmp into the function that called them. What has to be cleaned up is
// therefore a member, never a local of that function.
class PngFile {
  public:
    explicit PngFile(std::string_view bytes)
        : _left(bytes),
          _png(png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, Refuse, Ignore)),
          _info(png_create_info_struct(_png)) {}
    ~PngFile() { png_destroy_read_struct(&_png, &_info, nullptr); }
    PngFile(const PngFile&) = delete;
    PngFile& operator=(const PngFile&) = delete;

    bool ReadInto(Bitmap& picture) {
        if (setjmp(png_jmpbuf(_png)) != 0) return false;
        png_set_user_limits(_png, LargestSide, LargestSide);
        // Skips the notes beside the pixels: compressed, they can unpack to gigabytes.
        png_set_keep_unknown_chunks(_png, PNG_HANDLE_CHUNK_NEVER, nullptr, -1);
        png_set_read_fn(_png, this, Read);
        png_read_info(_png, _info);
        png_set_expand(_png);
        png_set_strip_16(_png);
        png_set_gray_to_rgb(_png);
        png_set_add_alpha(_png, 255, PNG_FILLER_AFTER);
        const int passes = png_set_interlace_handling(_png);
        png_read_update_info(_png, _info);
        const int height = static_cast<int>(png_get_image_height(_png, _info));
        picture = Bitmap(static_cast<int>(png_get_image_width(_png, _info)), height);
        for (int pass = 0; pass < passes; ++pass)
            for (int y = height - 1; y >= 0; --y) png_read_row(_png, picture.Row(y), nullptr);
        png_read_end(_png, nullptr);
        return true;
    }

  private:
    [[noreturn]] static void Refuse(png_structp png, png_const_charp) { png_longjmp(png, 1); }
    static void Ignore(png_structp, png_const_charp) {}
    static void Read(png_structp png, png_bytep to, size_t count) {
        std::string_view& left = static_cast<PngFile*>(png_get_io_ptr(png))->_left;
        if (count > left.size()) Refuse(png, nullptr);
        std::memcpy(to, left.data(), count);
        left.remove_prefix(count);
    }

    std::string_view _left;
    png_structp _png;
    png_infop _info;
};

class JpegFile {
  public:
    explicit JpegFile(std::string_view bytes) : _bytes(bytes) {
        _file.err = jpeg_std_error(&_errors);
        _errors.error_exit = [](j_common_ptr file) { Refuse(file); };
        // For damaged places, the library would only warn and paint something: refuses such a file.
        _errors.emit_message = [](j_common_ptr file, int level) {
            if (level < 0) Refuse(file);
        };
        _progress.progress_monitor = [](j_common_ptr file) {
            if (reinterpret_cast<j_decompress_ptr>(file)->input_scan_number > MostScans) Refuse(file);
        };
        _file.client_data = this;
    }
    ~JpegFile() { jpeg_destroy_decompress(&_file); }
    JpegFile(const JpegFile&) = delete;
    JpegFile& operator=(const JpegFile&) = delete;

    bool ReadInto(Bitmap& picture) {
        if (setjmp(_back) != 0) return false;
        jpeg_create_decompress(&_file);
        _file.progress = &_progress;
        jpeg_mem_src(&_file, reinterpret_cast<const unsigned char*>(_bytes.data()), _bytes.size());
        jpeg_read_header(&_file, TRUE);
        if (_file.image_width > LargestSide || _file.image_height > LargestSide) return false;
        _file.out_color_space = JCS_EXT_RGBA;
        jpeg_start_decompress(&_file);
        const int height = static_cast<int>(_file.output_height);
        picture = Bitmap(static_cast<int>(_file.output_width), height);
        for (int y = height - 1; y >= 0; --y) {
            JSAMPROW row = picture.Row(y);
            jpeg_read_scanlines(&_file, &row, 1);
        }
        jpeg_finish_decompress(&_file);
        return true;
    }

  private:
    [[noreturn]] static void Refuse(j_common_ptr file) {
        std::longjmp(static_cast<JpegFile*>(file->client_data)->_back, 1);
    }

    std::string_view _bytes;
    jpeg_decompress_struct _file{};
    jpeg_error_mgr _errors{};
    jpeg_progress_mgr _progress{};
    std::jmp_buf _back{};
};

}  // namespace

std::optional<Bitmap> Bitmap::Decode(std::string_view bytes) {
    std::optional<Bitmap> picture(std::in_place);
    const bool isRead = bytes.starts_with("\xFF\xD8") ? JpegFile(bytes).ReadInto(*picture)
                                                      : PngFile(bytes).ReadInto(*picture);
    if (!isRead) picture.reset();
    return picture;
}

std::string Bitmap::EncodePng() const {
    if (IsEmpty()) return {};
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(_width);
    image.height = static_cast<png_uint_32>(_height);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;  // a quick answer matters more than a small file
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string bytes(size, '\0');
    // A PNG file begins with the top row, a Bitmap with the bottom row: a negative step reverses the order.
    const int step = -_width * 4;
    Check(png_image_write_to_memory(&image, bytes.data(), &size, 0, _bytes.data(), step, nullptr) != 0,
          image.message);
    bytes.resize(size);
    return bytes;
}

}  // namespace engine
