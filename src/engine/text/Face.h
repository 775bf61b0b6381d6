#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// One file of a type face, opened when the first character needs it. Measures are parts of the font size. If
// the file is missing, there is a line in the log, Has() is always false, and letters are drawn as boxes.
class Face {
  public:
    explicit Face(std::string file);  // below a folder of fonts: the client's own, then the system's
    ~Face();
    Face(const Face&) = delete;
    Face& operator=(const Face&) = delete;

    uint32_t Number() const { return _number; }
    bool Has(char32_t character) const;
    bool IsItalic() const;
    float Ascent() const;
    float Descent() const;  // below the baseline, positive
    float LineHeight() const;
    float CapHeight() const;

    struct Glyph {
        uint32_t Number = 0;
        uint32_t Character = 0;  // index of the first character that it stands for
        float Advance = 0, X = 0, Y = 0;
    };
    struct Word {
        std::vector<Glyph> Glyphs{};  // from left to right
        float Width = 0;
    };
    // Shapes characters of one direction. Keeps the words, since most come again.
    std::shared_ptr<const Word> Shape(std::u32string_view text, bool rightToLeft) const;

    // A glyph's grey picture at a size in pixels; empty for a blank.
    struct Picture {
        int Width = 0, Height = 0;
        int Left = 0, Top = 0;  // top left corner, from the origin on the baseline
        std::vector<uint8_t> Grey{};
    };
    Picture Draw(uint32_t glyph, int size) const;

  private:
    struct Opened;
    Opened* Open() const;

    std::string _file;
    uint32_t _number;
    mutable std::unique_ptr<Opened> _opened;
    mutable bool _failed = false;
};

}  // namespace engine
