#pragma once
#include "engine/text/Face.h"

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

namespace engine {

struct FontCut {
    bool Bold = false, Italic = false;
    friend bool operator==(const FontCut&, const FontCut&) = default;
};

// A type face in its cuts, with the fall-back for characters that it lacks. There are "Lato" and "Berenika".
class Font {
  public:
    // For an unknown name: a line in the log, and the face of ordinary texts.
    static std::shared_ptr<Font> Load(std::string_view name);

    const std::string& Name() const { return _name; }
    const Face& Main(FontCut cut) const { return *_faces[Index(cut)]; }
    // The face for a character, or for a letter with the marks on it; in this cut, if there is one. The main
    // face if no face has the character.
    const Face& For(std::u32string_view letter, FontCut cut) const;
    const Face& For(char32_t character, FontCut cut) const { return For({&character, 1}, cut); }

  private:
    static size_t Index(FontCut cut) { return (cut.Bold ? 1u : 0u) + (cut.Italic ? 2u : 0u); }
    const Face& Search(std::u32string_view letter, FontCut cut) const;

    std::string _name{};
    std::array<std::shared_ptr<Face>, 4> _faces{};
    mutable std::array<std::unordered_map<char32_t, const Face*>, 4> _known{};
};

}  // namespace engine
