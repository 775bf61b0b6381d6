#pragma once
#include "engine/core/Color.h"
#include "engine/core/Counted.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Sum.h"

#include <cstdint>
#include <cstdlib>
#include <functional>
#include <glm/vec2.hpp>
#include <list>
#include <memory>
#include <new>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

enum class TextureKind { Color, Coverage };  // four bytes a pixel, or one: white with that alpha
enum class TextureFilter { Point, Smooth, Mipmaps };
enum class TextureWrap { Hold, Repeat };

// Zeroed memory that takes room only where it is used: much of a large texture may stay empty.
template <class T>
struct ClearMemory {
    using value_type = T;
    T* allocate(size_t count) {
        if (void* memory = std::calloc(count, sizeof(T))) return static_cast<T*>(memory);
        throw std::bad_alloc();
    }
    void deallocate(T* memory, size_t) noexcept { std::free(memory); }
    void construct(T*) noexcept {}
    friend bool operator==(ClearMemory, ClearMemory) { return true; }
};

// Pixels that can be drawn. They may be read and written at any time, rows from the bottom; changes show in
// the next drawing. The pixels of a RenderTarget's texture can be neither read nor written here. Textures
// need no screen. Pixels that can be read again lie in memory only until the graphics card has them.
class Texture : public Counted<Texture> {
  public:
    Texture(int width, int height, TextureKind kind = TextureKind::Color);
    explicit Texture(const Bitmap& pixels, TextureFilter filter = TextureFilter::Mipmaps);
    using ReadAgain = std::function<Bitmap()>;  // none: the pixels can't be read again
    Texture(Bitmap pixels, ReadAgain again);
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    // The asset <name>.png or .jpg, read once and shared. A placeholder and a line in the log if the file is
    // missing or damaged.
    static std::shared_ptr<Texture> Load(std::string_view name);
    // From the bytes of a PNG or JPEG; `name` is for the log.
    static std::shared_ptr<Texture> Decode(std::string_view bytes, std::string_view name);

    // Frees the textures on the graphics card that nothing has drawn since the last call, if their files can
    // be read again quickly. They are read when the textures are drawn again.
    static void ReleaseUnseen();

    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    int Width() const { return _width; }
    int Height() const { return _height; }
    glm::vec2 Size() const { return {_width, _height}; }
    TextureKind Kind() const { return _kind; }

    std::vector<Color> GetPixels() const;
    void SetPixels(const std::vector<Color>& pixels);  // one for each pixel
    Bitmap ToBitmap() const;
    void SetPart(int x, int y, const Bitmap& pixels);
    void SetPart(int x, int y, Bitmap pixels, ReadAgain again);
    // For one byte a pixel, such as glyphs: `bytes` holds width x height of them.
    void SetCoverage(int x, int y, int width, int height, const uint8_t* bytes);
    void Resize(int width, int height);  // clears all pixels

    TextureFilter Filter() const { return _filter; }
    void SetFilter(TextureFilter filter);
    TextureWrap Wrap() const { return _wrap; }
    void SetWrap(TextureWrap wrap);

    // For the drawing code: the name of the texture in the graphics library, after changes were handed over.
    // 0 if nothing can be drawn.
    uint32_t Native() const;
    void HandOverAhead() const;  // hands the pixels over before the texture is first drawn
    bool IsHandedOver() const { return _allocated && _changedMin == _changedMax; }
    uint64_t Version() const { return _version; }  // changes whenever the pixels do

  private:
    friend class RenderTarget;
    struct Part;
    void BeDrawnInto(int width, int height);  // makes it a target for cameras, without pixels in memory
    void Touch(int x, int y, int width, int height);
    void HandOver() const;
    void Release() const;
    static std::set<const Texture*>& All();
    int BytesAPixel() const { return _kind == TextureKind::Color ? 4 : 1; }

    std::string _name{};
    int _width, _height;
    TextureKind _kind;
    TextureFilter _filter = TextureFilter::Smooth;
    TextureWrap _wrap = TextureWrap::Hold;
    // Empty if cameras draw into the texture, or if `_parts` hold all its pixels.
    std::vector<uint8_t, ClearMemory<uint8_t>> _bytes{};
    mutable std::list<Part> _parts;
    uint64_t _version = NewVersion();
    mutable uint32_t _native = 0, _context = 0;
    mutable bool _allocated = false, _styled = false;
    mutable bool _wasDrawn = false;  // since the last ReleaseUnseen
    mutable glm::ivec2 _changedMin{0, 0}, _changedMax{0, 0};
    int _written = 0;  // how many rows, from the bottom, may hold pixels; all above are clear
};

// The pixels of a picture file, and a function that reads the file again. Load and Decode return none, and
// log a line, if the file is missing or damaged.
struct PictureFile {
    Bitmap Pixels{};
    Texture::ReadAgain Again{};

    static std::optional<PictureFile> Load(std::string_view name);  // the asset <name>.png or .jpg
    static std::optional<PictureFile> Decode(std::string bytes, std::string_view name);
};

}  // namespace engine
