/*
 * Turns text with tags in angle brackets into plain characters, each with an index into a list of
 * distinct looks. The scanner passes the inside of a possible tag to a reader, which keeps the
 * open tags in order and builds the current look anew whenever one opens or closes. So an inner
 * tag overrides an outer one, and closing it brings the outer setting back. A rejected tag stays
 * in the text as ordinary characters. A picture becomes one mark character, with its details in a
 * list of their own.
 */
#include "engine/text/TextTags.h"

#include "engine/core/Numbers.h"
#include "engine/data/Unicode.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <utility>

namespace engine {
namespace {

struct Tag {
    std::string Name{};
    std::string Value{};
    std::vector<std::pair<std::string, std::string>> Attributes{};
    bool Closes = false;
};

std::string Unquoted(std::string_view text) {
    if (text.size() >= 2 && text.front() == text.back() && (text.front() == '"' || text.front() == '\''))
        text = text.substr(1, text.size() - 2);
    return std::string(text);
}

// Reads the inside of a tag, "sprite name="up" color=#fff": a name, perhaps with a value, then attributes.
Tag Read(std::string_view text) {
    Tag tag;
    tag.Closes = text.starts_with('/');
    if (tag.Closes) text.remove_prefix(1);
    bool first = true;
    while (!text.empty()) {
        const size_t start = text.find_first_not_of(' ');
        if (start == std::string_view::npos) break;
        text.remove_prefix(start);
        size_t end = 0;
        // A quote opens directly after "=" and keeps blanks inside the word, so name="a b" is one
        // word. Without its closing quote the word runs to the end of the tag.
        for (char quote = 0; end < text.size() && (quote != 0 || text[end] != ' '); ++end) {
            if (quote == 0 && (text[end] == '"' || text[end] == '\'') && end > 0 && text[end - 1] == '=')
                quote = text[end];
            else if (text[end] == quote)
                quote = 0;
        }
        const std::string_view word = text.substr(0, end);
        text.remove_prefix(end);
        const size_t equals = word.find('=');
        std::string name(word.substr(0, equals));
        std::string value = equals == std::string_view::npos ? "" : Unquoted(word.substr(equals + 1));
        if (std::exchange(first, false)) {
            tag.Name = std::move(name);
            tag.Value = std::move(value);
        } else {
            tag.Attributes.emplace_back(std::move(name), std::move(value));
        }
    }
    return tag;
}

// Sets percent even if no number is found. The value is not yet divided: "50%" gives 50, and
// "+2em" is read as "2". Infinity and NaN are refused.
std::optional<float> Number(std::string_view text, bool& percent) {
    percent = text.ends_with('%');
    if (percent) text.remove_suffix(1);
    if (text.ends_with("em")) text.remove_suffix(2);
    if (text.starts_with('+')) text.remove_prefix(1);
    const auto value = ParseNumber<float>(text);
    return value && std::isfinite(*value) ? value : std::nullopt;
}

bool IsOfName(char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' || c == '-';
}

// Holds the open tags and the index of the look in force. Characters and LookOf grow together, so
// they have the same length.
class Reader {
  public:
    // Makes the default look entry 0, so Looks is filled even for an empty text; the cache in
    // TextLayout.cpp relies on that.
    explicit Reader(TaggedText& text) : _text(text) { Apply(); }

    void Add(char32_t character) {
        _text.Characters.push_back(character);
        _text.LookOf.push_back(_now);
    }

    // Applies a tag to the text that follows. False if the tag is unknown or wrong.
    bool Take(std::string_view inside) {
        if (inside.starts_with('#')) {
            const auto color = Color::Parse(inside);
            // Opened under the name "color", so it is closed like the long form.
            if (color) Open("color", [c = *color](TextLook& look) { look.Color = c; });
            return color.has_value();
        }
        const Tag tag = Read(inside);
        if (tag.Closes) return Close(tag.Name);
        bool percent = false;
        const std::optional<float> number = Number(tag.Value, percent);
        const float part = number.value_or(0) / (percent ? 100 : 1);
        if (tag.Name == "b" || tag.Name == "i" || tag.Name == "smallcaps" || tag.Name == "nobr") {
            // Keeps ordinary text between brackets from vanishing: in "a <b and c> d" the words
            // after "b" count as attributes, and the tag is refused.
            if (!tag.Value.empty() || !tag.Attributes.empty()) return false;
            Open(tag.Name, [name = tag.Name](TextLook& look) {
                (name == "b"      ? look.Bold
                 : name == "i"    ? look.Italic
                 : name == "nobr" ? look.NoBreak
                                  : look.SmallCaps) = true;
            });
        } else if (tag.Name == "color") {
            const auto color = Color::Parse(tag.Value);
            if (!color) return false;
            Open(tag.Name, [c = *color](TextLook& look) { look.Color = c; });
        } else if (tag.Name == "size") {
            // Takes changes of size alone: "+4" and "-2" pass, "20" does not. A number was found,
            // so Value is not empty and Value[0] exists.
            if (!number || percent || (tag.Value[0] != '+' && tag.Value[0] != '-')) return false;
            Open(tag.Name, [part](TextLook& look) { look.SizeChange = part; });
        } else if (tag.Name == "width" || tag.Name == "indent" || tag.Name == "line-indent") {
            if (!number || !percent) return false;
            Open(tag.Name, [part, name = tag.Name](TextLook& look) {
                if (name == "width")
                    look.Width = part;
                else
                    (name == "indent" ? look.Indent : look.LineIndent) = part;
            });
        } else if (tag.Name == "line-height") {
            if (!number) return false;
            // "120%" sets LineHeight to 1.2, while "30" sets LineUnits to 30.
            Open(tag.Name,
                 [part, percent](TextLook& look) { (percent ? look.LineHeight : look.LineUnits) = part; });
        } else if (tag.Name == "cspace") {
            if (!number) return false;
            Open(tag.Name, [part](TextLook& look) { look.Spacing = part; });
        } else if (tag.Name == "link") {
            // Each opening tag gets an entry of its own, so two links with the same id stay apart.
            _text.Links.push_back(tag.Value);
            Open(tag.Name, [n = static_cast<int>(_text.Links.size()) - 1](TextLook& look) { look.Link = n; });
        } else if (tag.Name == "sprite") {
            return Sprite(tag);
        } else {
            return false;
        }
        return true;
    }

  private:
    struct Opened {
        std::string Name{};
        std::function<void(TextLook&)> Change{};
    };

    void Open(std::string name, std::function<void(TextLook&)> change) {
        _open.push_back({std::move(name), std::move(change)});
        Apply();
    }

    bool Close(std::string_view name) {
        static constexpr std::string_view known[] = {
            "b",      "i",           "smallcaps",   "nobr",   "color", "size",  "width",
            "indent", "line-indent", "line-height", "cspace", "link",  "sprite"};
        // A known name is accepted even if no such tag is open, and then just disappears from the
        // text.
        if (std::find(std::begin(known), std::end(known), name) == std::end(known)) return false;
        const auto last =
            std::find_if(_open.rbegin(), _open.rend(), [&](const Opened& tag) { return tag.Name == name; });
        // Removes the innermost tag of that name; tags opened after it stay in force. The reverse
        // iterator must step on by one before base() for both to mean the same element.
        if (last != _open.rend()) _open.erase(std::next(last).base());
        Apply();
        return true;
    }

    bool Sprite(const Tag& tag) {
        TextSprite sprite;
        sprite.Name = tag.Value;
        for (const auto& [name, value] : tag.Attributes) {
            if (name == "name") sprite.Name = value;
            // A colour that cannot be read leaves the picture without one; the tag still counts.
            if (name == "color") sprite.Color = Color::Parse(value);
            if (name == "tint") sprite.Tinted = value.empty() || value == "1";
        }
        // Players can write tags, too: a name must not lead out of the folder of these pictures.
        if (sprite.Name.empty() || !std::all_of(sprite.Name.begin(), sprite.Name.end(), IsOfName))
            return false;
        // Marks and entries are added in pairs, so the first mark belongs to the first entry, and
        // so on.
        _text.Sprites.push_back(std::move(sprite));
        Add(TextSprite::Mark);
        return true;
    }

    void Apply() {
        TextLook look;
        // Runs from the outermost tag to the innermost, and changes replace each other: a size of
        // "+4" inside "+2" gives 4, not 6.
        for (const Opened& tag : _open) tag.Change(look);
        const auto known = std::find(_text.Looks.begin(), _text.Looks.end(), look);
        // Must come before push_back, which may invalidate the iterator. For a new look this is
        // the old length, the index it is about to get.
        _now = static_cast<uint16_t>(known - _text.Looks.begin());
        if (known == _text.Looks.end()) _text.Looks.push_back(look);
    }

    TaggedText& _text;
    std::vector<Opened> _open{};
    uint16_t _now = 0;
};

}  // namespace

// Without "\r", a Windows line end becomes a single "\n". A mark typed in the text is dropped, as
// it would have no entry in Sprites.
bool IsShown(char32_t character) { return character != '\r' && character != TextSprite::Mark; }

TaggedText ReadTags(std::string_view text, bool markup) {
    TaggedText tagged;
    Reader reader(tagged);
    while (!text.empty()) {
        if (markup && text.front() == '<') {
            // If another "<" comes before the next ">", this is no tag.
            const size_t end = text.find_first_of("<>", 1);
            // Take changes nothing when it returns false, so reading can go on with "<" as a plain
            // character.
            if (end != std::string_view::npos && text[end] == '>' && reader.Take(text.substr(1, end - 1))) {
                text.remove_prefix(end + 1);
                continue;
            }
        }
        const char32_t character = TakeCharacter(text);
        if (IsShown(character)) reader.Add(character);
    }
    return tagged;
}

}  // namespace engine
