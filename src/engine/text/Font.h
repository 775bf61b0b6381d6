#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// One file of a type face, opened when the first character needs it. Measures are parts of the font size.
class Face {
  public:
    explicit Face(std::string file, int index = 0);
    ~Face();
    Face(const Face&) = delete;
    Face& operator=(const Face&) = delete;

    bool Has(char32_t character) const;
    float Ascent() const;
    float Descent() const;  // below the baseline, positive
    float LineHeight() const;
    float CapHeight() const;

    struct Glyph {
        uint32_t Number = 0;
        uint32_t Character = 0;  // index of the first character that it stands for
        float Advance = 0, X = 0, Y = 0;
    };
    // Shapes characters of one direction. The glyphs stand from left to right.
    std::vector<Glyph> Shape(std::u32string_view text, bool rightToLeft) const;

    // A glyph's grey picture at a size in pixels; empty for a blank.
    struct Picture {
        int Width = 0, Height = 0;
        int Left = 0, Top = 0;  // of its top left corner, from the origin on the baseline
        std::vector<uint8_t> Grey{};
    };
    Picture Draw(uint32_t glyph, int size) const;
    uint32_t Number() const { return _number; }

  private:
    struct Opened;
    Opened* Open() const;

    std::string _file;
    int _index;
    uint32_t _number;
    mutable std::unique_ptr<Opened> _opened;
    mutable bool _failed = false;
};

// A type face in its weights, with the fall-back for characters that it lacks. Asset: "Lato", "Berenika".
class Font {
  public:
    // Faces below the fonts folder of the client or of the system. A line in the log and the next one if a
    // file is missing.
    static std::shared_ptr<Font> Load(std::string_view name);

    const std::string& Name() const { return _name; }
    // The face that shows a character; a bold one where there is one.
    const Face& For(char32_t character, bool bold) const;
    const Face& Main(bool bold) const;

  private:
    std::string _name{};
    std::vector<std::shared_ptr<Face>> _regular{}, _bold{};  // in the order in which they are asked
};

}  // namespace engine
