/*
 * Holds pixels in main memory and hands them to the graphics card only when Native() or
 * HandOverAhead() is called. The contents are either in _bytes, which can be written piece by
 * piece, or in _parts, pictures that may free their pixels and read them again. Touch() gathers
 * the changed rectangle and takes a new version number; HandOver() sends what has changed.
 * Release() gives up the graphics card's copy, and the next Native() builds it anew.
 */
#include "engine/render/Texture.h"

#include "engine/core/AssetCache.h"
#include "engine/core/Log.h"
#include "engine/render/Bitmap.h"
#include "engine/render/gl/Context.h"

#include <algorithm>
#include <cstring>
#include <utility>

namespace engine {
namespace {

constexpr int MostQuickPixels = 1'000'000;  // reading a larger picture again would delay a screen noticeably

// Colours are drawn times their alpha: edges then mix without dark or light seams, also in mipmaps.
void Premultiply(const uint8_t* from, uint8_t* to, size_t pixels) {
    for (size_t i = 0; i < pixels; ++i, from += 4, to += 4) {
        const unsigned alpha = from[3];
        // The 127 rounds to the nearest value: 200 at alpha 128 becomes 25727 / 255 = 100, and
        // alpha 255 leaves a colour as it was.
        for (int c = 0; c < 3; ++c) to[c] = static_cast<uint8_t>((from[c] * alpha + 127) / 255);
        to[3] = from[3];
    }
}

// Works in strips: copying a whole large picture would take longer than handing it over. Strips above the
// first `filled` rows are clear and are not read, since the system would have to find memory for them.
void HandOverColors(glm::ivec2 at, glm::ivec2 size, const uint8_t* from, int filled) {
    constexpr int Strip = 64;
    std::vector<uint8_t> drawn;
    for (int first = 0; first < size.y; first += Strip) {
        const int rows = std::min(Strip, size.y - first);
        const size_t pixels = static_cast<size_t>(rows) * size.x;
        drawn.resize(pixels * 4);
        // With 100 of 256 rows filled, the strips at 0 and 64 are read, and those at 128 and 192
        // are sent as zeros. With `filled` 0, `from` is never read and may be null.
        if (first < filled)
            Premultiply(from + static_cast<size_t>(first) * size.x * 4, drawn.data(), pixels);
        else
            std::fill(drawn.begin(), drawn.end(), 0);
        glTexSubImage2D(GL_TEXTURE_2D, 0, at.x, at.y + first, size.x, rows, GL_RGBA, GL_UNSIGNED_BYTE,
                        drawn.data());
    }
}

std::optional<std::string> ReadPicture(std::string_view name) {
    for (const char* kind : {".png", ".jpg"})
        if (auto bytes = ReadAsset(std::string(name) + kind)) return bytes;
    LogError("There is no picture " + std::string(name));
    return {};
}

}  // namespace

// A picture placed in the texture. Its Pixels are freed after the handing over, or when the
// texture goes unseen, but only if Again is set, since Read() then has no other source.
struct Texture::Part {
    glm::ivec2 At{0, 0}, Size{0, 0};
    Bitmap Pixels{};
    ReadAgain Again{};
    bool IsHandedOver = false;

    Bitmap Read() const {
        if (!Pixels.IsEmpty()) return Pixels;
        Bitmap pixels = Again();
        // Size is fixed when the part is placed. A file that has changed since, or a placeholder
        // in its stead, is scaled so that it fills the same place.
        return glm::ivec2(pixels.Width(), pixels.Height()) == Size ? pixels : pixels.Scaled(Size.x, Size.y);
    }
};

Texture::Texture(int width, int height, TextureKind kind) : _width(width), _height(height), _kind(kind) {
    Resize(width, height);
    All().insert(this);
}

Texture::Texture(const Bitmap& pixels, TextureFilter filter) : Texture(pixels.Width(), pixels.Height()) {
    _filter = filter;
    SetPart(0, 0, pixels);
}

Texture::~Texture() {
    All().erase(this);
    Release();
}

std::set<const Texture*>& Texture::All() {
    // Never destroyed: the last textures may end after all other statics.
    static auto* all = new std::set<const Texture*>;
    return *all;
}

// Frees textures that were not asked for through Native() since the last call. Only those made of
// a single picture that can be read again qualify, and only up to a million pixels: 1000 x 1000 is
// freed, 2048 x 2048 is kept.
void Texture::ReleaseUnseen() {
    for (const Texture* texture : All()) {
        const bool isOneFile = texture->_parts.size() == 1 && texture->_parts.front().Again;
        const bool isQuick = texture->_width * texture->_height <= MostQuickPixels;
        // The exchange stands first so that the mark is reset for every texture, also for those
        // kept for another reason.
        if (std::exchange(texture->_wasDrawn, false) || !isOneFile || !isQuick) continue;
        texture->_parts.front().Pixels = {};
        texture->Release();
    }
}

void Texture::Release() const {
    // A texture number has a meaning only in the context that made it. In another one it could
    // belong to a different texture, so it is just forgotten.
    if (_native != 0 && _context == gl::Context()) glDeleteTextures(1, &_native);
    _native = 0;
    _allocated = _styled = false;
}

Texture::Texture(Bitmap pixels, ReadAgain again) : Texture(pixels.Width(), pixels.Height()) {
    _filter = TextureFilter::Mipmaps;
    SetPart(0, 0, std::move(pixels), std::move(again));
}

std::optional<PictureFile> PictureFile::Load(std::string_view name) {
    auto bytes = ReadPicture(name);
    // Files in a folder can be read again; a content bundle may be gone by then.
    const bool stays = LastAssetSource() == 0;
    auto picture = bytes ? Decode(std::move(*bytes), name) : std::nullopt;
    // Otherwise Again stays as Decode() made it and keeps the undecoded bytes of the file in
    // memory.
    if (picture && stays)
        picture->Again = [name = std::string(name)] {
            const auto again = ReadPicture(name);
            return (again ? Bitmap::Decode(*again) : std::nullopt).value_or(Bitmap::Placeholder());
        };
    return picture;
}

std::optional<PictureFile> PictureFile::Decode(std::string bytes, std::string_view name) {
    auto pixels = Bitmap::Decode(bytes);
    if (!pixels) {
        LogError("Picture " + std::string(name) + " cannot be read");
        return {};
    }
    return PictureFile{std::move(*pixels), [bytes = std::move(bytes)] { return *Bitmap::Decode(bytes); }};
}

std::shared_ptr<Texture> Texture::Decode(std::string_view bytes, std::string_view name) {
    auto file = PictureFile::Decode(std::string(bytes), name);
    auto texture = file ? std::make_shared<Texture>(std::move(file->Pixels), std::move(file->Again))
                        : std::make_shared<Texture>(Bitmap::Placeholder());
    texture->SetName(std::string(name));
    return texture;
}

std::shared_ptr<Texture> Texture::Load(std::string_view name) {
    static AssetCache<Texture> textures(Forget::WhenUnused);
    return textures.Get(
        name,
        [name]() -> std::shared_ptr<Texture> {
            auto file = PictureFile::Load(name);
            if (!file) return nullptr;
            auto texture = std::make_shared<Texture>(std::move(file->Pixels), std::move(file->Again));
            texture->SetName(std::string(name));
            return texture;
        },
        [name] {
            auto texture = std::make_shared<Texture>(Bitmap::Placeholder());
            texture->SetName(std::string(name));
            return texture;
        });
}

// Discards all contents and leaves clear pixels, at least 1 x 1. The changed rectangle needs no
// reset: with _allocated false, HandOver() marks the whole texture as changed.
void Texture::Resize(int width, int height) {
    _width = std::max(width, 1);
    _height = std::max(height, 1);
    _parts.clear();
    _bytes = {};  // frees the old pixels first; a resize would not clear the memory that it reuses
    _bytes = decltype(_bytes)(static_cast<size_t>(_width) * _height * BytesAPixel());
    _written = 0;
    _allocated = false;
    _version = NewVersion();
}

// Drops the pixels in main memory. Empty _bytes without parts then tell ToBitmap(), SetPart() and
// HandOver() that there is nothing here to read, write or send.
void Texture::BeDrawnInto(int width, int height) {
    _width = width;
    _height = height;
    _bytes = decltype(_bytes)();
    _allocated = false;
    _version = NewVersion();
}

void Texture::SetFilter(TextureFilter filter) {
    _filter = filter;
    _styled = false;
    _allocated = false;  // mipmaps are made only when pixels are handed over
    _version = NewVersion();
}

void Texture::SetWrap(TextureWrap wrap) {
    _wrap = wrap;
    _styled = false;
    _version = NewVersion();
}

// Reads a part again if its pixels are gone, which may mean decoding a file, and lays later parts
// over earlier ones.
Bitmap Texture::ToBitmap() const {
    Bitmap pixels(_width, _height);
    for (const Part& part : _parts) {
        const Bitmap own = part.Read();
        for (int y = 0; y < part.Size.y; ++y)
            std::memcpy(pixels.Row(part.At.y + y) + static_cast<size_t>(part.At.x) * 4, own.Row(y),
                        static_cast<size_t>(part.Size.x) * 4);
    }
    if (!_parts.empty()) return pixels;
    Check(!_bytes.empty(), "What cameras draw into is read from its target");
    if (_kind == TextureKind::Color) {
        std::memcpy(pixels.Row(0), _bytes.data(), _bytes.size());
        return pixels;
    }
    for (size_t i = 0; i < _bytes.size(); ++i) {
        std::memset(pixels.Row(0) + i * 4, 255, 3);
        pixels.Row(0)[i * 4 + 3] = _bytes[i];
    }
    return pixels;
}

std::vector<Color> Texture::GetPixels() const {
    const Bitmap pixels = ToBitmap();
    std::vector<Color> colors;
    colors.reserve(static_cast<size_t>(_width) * _height);
    for (int y = 0; y < _height; ++y)
        for (int x = 0; x < _width; ++x) colors.push_back(pixels.At(x, y));
    return colors;
}

void Texture::SetPixels(const std::vector<Color>& pixels) {
    Check(pixels.size() == static_cast<size_t>(_width) * _height, "SetPixels: not as many colours as pixels");
    Bitmap bitmap(_width, _height);
    for (size_t i = 0; i < pixels.size(); ++i) {
        const uint32_t packed = Pack(pixels[i]);
        std::memcpy(bitmap.Row(0) + i * 4, &packed, 4);
    }
    SetPart(0, 0, bitmap);
}

void Texture::SetPart(int x, int y, const Bitmap& pixels) {
    Check(x >= 0 && y >= 0 && x + pixels.Width() <= _width && y + pixels.Height() <= _height,
          "SetPart: the pixels do not fit into the texture");
    if (pixels.IsEmpty()) return;
    // Parts can't be written into, so they are first merged into _bytes. ToBitmap() has to run
    // before Resize(), which drops the parts; the inner call then finds none and doesn't get here
    // again.
    if (!_parts.empty()) {
        const Bitmap before = ToBitmap();
        Resize(_width, _height);
        SetPart(0, 0, before);
    }
    Check(!_bytes.empty(), "What cameras draw into cannot be written");
    const size_t size = static_cast<size_t>(BytesAPixel());
    for (int row = 0; row < pixels.Height(); ++row) {
        uint8_t* to = _bytes.data() + (static_cast<size_t>(y + row) * _width + x) * size;
        if (_kind == TextureKind::Color)
            std::memcpy(to, pixels.Row(row), static_cast<size_t>(pixels.Width()) * 4);
        else
            for (int i = 0; i < pixels.Width(); ++i) to[i] = pixels.Row(row)[i * 4 + 3];
    }
    Touch(x, y, pixels.Width(), pixels.Height());
}

void Texture::SetPart(int x, int y, Bitmap pixels, ReadAgain again) {
    // If the texture holds earlier pixels that can't be read again, these and the new pixels stay in memory.
    if (_parts.empty() && _written > 0) return SetPart(x, y, pixels);
    // The contents now live in _parts alone, so the clear bytes aren't needed.
    _bytes = decltype(_bytes)();
    const glm::ivec2 size(pixels.Width(), pixels.Height());
    Touch(x, y, size.x, size.y);
    _parts.push_back({{x, y}, size, std::move(pixels), std::move(again)});
}

void Texture::SetCoverage(int x, int y, int width, int height, const uint8_t* bytes) {
    Check(_kind == TextureKind::Coverage && x >= 0 && y >= 0 && x + width <= _width && y + height <= _height,
          "SetCoverage: the pixels do not fit into the texture");
    for (int row = 0; row < height; ++row)
        std::memcpy(_bytes.data() + static_cast<size_t>(y + row) * _width + x,
                    bytes + static_cast<size_t>(row) * width, static_cast<size_t>(width));
    Touch(x, y, width, height);
}

// Equal corners mean that nothing has changed, so the first change starts a new rectangle instead
// of stretching one from the origin. After that, 5 x 5 at (10, 20) and 10 x 10 at (30, 5) together
// give (10, 5) to (40, 25). _written is the end of the highest row written since Resize(); the
// rows from there on are still clear.
void Texture::Touch(int x, int y, int width, int height) {
    if (_changedMin == _changedMax) _changedMin = {x, y}, _changedMax = {x, y};
    _changedMin = {std::min(_changedMin.x, x), std::min(_changedMin.y, y)};
    _changedMax = {std::max(_changedMax.x, x + width), std::max(_changedMax.y, y + height)};
    _written = std::max(_written, y + height);
    _version = NewVersion();
}

// Returns 0 without a context. Otherwise it makes or updates the graphics card's copy where needed
// and marks the texture as drawn, which spares it in the next ReleaseUnseen().
uint32_t Texture::Native() const {
    if (gl::Context() == 0) return 0;
    _wasDrawn = true;
    if (gl::Renew(_context, _native)) _allocated = _styled = false;
    if (_native == 0) glGenTextures(1, &_native);
    if (!_allocated || !_styled || _changedMin != _changedMax) HandOver();
    return _native;
}

void Texture::HandOverAhead() const {
    // Loading ahead isn't use: the mark is put back so that ReleaseUnseen() can still free the
    // texture.
    const bool drawn = _wasDrawn;
    Native();
    _wasDrawn = drawn;
}

void Texture::HandOver() const {
    glBindTexture(GL_TEXTURE_2D, _native);
    if (!_styled) {
        const bool mipmaps = _filter == TextureFilter::Mipmaps;
        const GLint small = gl::IsSoftware() ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR;
        const GLint plain = _filter == TextureFilter::Point ? GL_NEAREST : GL_LINEAR;
        const GLint wrap = _wrap == TextureWrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, mipmaps ? small : plain);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, plain);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
        // The single channel is read for all four, so coverage looks like white already multiplied
        // by its alpha.
        if (_kind == TextureKind::Coverage)
            for (const GLenum part : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
                glTexParameteri(GL_TEXTURE_2D, part, GL_RED);
        _styled = true;
    }
    const bool color = _kind == TextureKind::Color;
    const GLenum format = color ? GL_RGBA : GL_RED;
    if (!_allocated) {
        glTexImage2D(GL_TEXTURE_2D, 0, color ? GL_RGBA8 : GL_R8, _width, _height, 0, format, GL_UNSIGNED_BYTE,
                     nullptr);
        _allocated = true;
        _changedMin = {0, 0};
        _changedMax = {_width, _height};
        for (Part& part : _parts) part.IsHandedOver = false;
        // New storage has undefined contents. Unless the first part covers the whole texture, all
        // of it is cleared, so that gaps between parts are transparent.
        if (!_parts.empty() && _parts.front().Size != _changedMax)
            HandOverColors({0, 0}, _changedMax, nullptr, 0);
    }
    const bool isChanged = _changedMin != _changedMax && !(_bytes.empty() && _parts.empty());
    // Rows are packed tightly. The default alignment of 4 would take a row of 5 one-byte pixels as
    // 8 bytes long.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    for (Part& part : _parts) {
        if (std::exchange(part.IsHandedOver, true)) continue;
        // Empty if the pixels were freed earlier and the graphics card's copy has to be built
        // again.
        if (part.Pixels.IsEmpty()) part.Pixels = part.Read();
        HandOverColors(part.At, part.Size, part.Pixels.Row(0), part.Size.y);
        if (part.Again) part.Pixels = {};
    }
    if (isChanged && !_bytes.empty()) {
        // Hands over whole rows, from the first changed one to the last.
        const int first = _changedMin.y, rows = _changedMax.y - first;
        const uint8_t* from = _bytes.data() + static_cast<size_t>(first) * _width * BytesAPixel();
        // _written counts from row 0, but HandOverColors() from the first row it gets: with 100
        // rows written and `first` 64, 36 are filled.
        if (color)
            HandOverColors({0, first}, {_width, rows}, from, _written - first);
        else
            glTexSubImage2D(GL_TEXTURE_2D, 0, 0, first, _width, rows, format, GL_UNSIGNED_BYTE, from);
    }
    if (isChanged && _filter == TextureFilter::Mipmaps) glGenerateMipmap(GL_TEXTURE_2D);
    _changedMin = _changedMax = {0, 0};
}

}  // namespace engine
