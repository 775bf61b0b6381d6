/*
 * Shows a text: styles and setters fill a format, Laid arranges the text with it, and Build makes
 * a quad for each visible character. A change of text or format only marks the layout as old, and
 * the work is done when Build, a search for a link or a caller next asks for Laid. The preferred
 * sizes and ShownText don't use that layout.
 */
#include "engine/ui/Label.h"

#include "engine/authored/Registry.h"
#include "engine/core/AssetFiles.h"
#include "engine/core/Object.h"
#include "engine/data/Unicode.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Material.h"
#include "engine/text/Font.h"
#include "engine/text/TextTags.h"
#include "engine/ui/QuadMesh.h"

#include <fmt/format.h>

#include <map>

namespace engine {

AUTHORED(Label, Graphic)
    .Property("Style", &Label::Style, &Label::SetStyle)
    .Property("Text", &Label::Text, &Label::SetText)
    .Property("Font", &Label::Font, &Label::SetFont)
    .Property("FontSize", &Label::FontSize, &Label::SetFontSize)
    .Property("AutoSize", &Label::AutoSize, &Label::SetAutoSize)
    .Property("CutsWords", &Label::CutsWords, &Label::SetCutsWords)
    .Property("SizeMin", &Label::SizeMin, &Label::SetSizeMin)
    .Property("SizeMax", &Label::SizeMax, &Label::SetSizeMax)
    .Property("Bold", &Label::Bold, &Label::SetBold)
    .Property("SmallCaps", &Label::SmallCaps, &Label::SetSmallCaps)
    .Property("Markup", &Label::Markup, &Label::SetMarkup)
    .Property("Wrap", &Label::Wrap, &Label::SetWrap)
    .Property("Across", &Label::Across, &Label::SetAcross)
    .Property("Down", &Label::Down, &Label::SetDown)
    .Property("LineSpacing", &Label::LineSpacing, &Label::SetLineSpacing)
    .Property("ParagraphSpacing", &Label::ParagraphSpacing, &Label::SetParagraphSpacing)
    .Property("CharacterSpacing", &Label::CharacterSpacing, &Label::SetCharacterSpacing)
    .Property("Margins", &Label::Margins, &Label::SetMargins)
    .Property("HasGradient", &Label::HasGradient, &Label::SetHasGradient)
    .Property("GradientTop", &Label::GradientTop, &Label::SetGradientTop)
    .Property("GradientBottom", &Label::GradientBottom, &Label::SetGradientBottom);

namespace {

const std::shared_ptr<Material>& PlainLetters() {
    static const auto material = std::make_shared<Material>("text");
    return material;
}

std::map<std::string, TextStyle, std::less<>> ReadStyles() {
    std::map<std::string, TextStyle, std::less<>> styles;
    if (!ReadAsset("styles/text.xml")) return styles;
    Guard("styles/text.xml", [&] {
        for (const Node& node : ReadNode("styles/text.xml").Children) {
            TextStyle style;
            std::string name;
            for (const auto& [key, value] : node.Attributes) {
                // A colour that can't be read stays empty, so it passes the branches below and
                // ends in the error message, as a bad size or bold value does.
                const auto color = key == "color" ? Color::Parse(value) : std::nullopt;
                if (key == "name")
                    name = value;
                else if (key == "font")
                    style.Font = value;
                else if (key == "bold" && (value == "true" || value == "false"))
                    style.Bold = value == "true";
                else if (key == "size" && ReadNumbers(value, &style.Size, 1))
                    continue;
                else if (color)
                    style.Color = *color;
                else if (key == "material")
                    style.Material = Material::Load(value);
                else
                    LogError(fmt::format("{}: a text style has no {}=\"{}\"", node.Where(), key, value));
            }
            // Of two styles with the same name the first stays. A style without a name is the one
            // that Find gives for an empty name.
            styles.emplace(std::move(name), std::move(style));
        }
    });
    return styles;
}

}  // namespace

// The file is read once, at the first call, and the references stay valid until the program ends.
// An unknown name gives the defaults of TextStyle.
const TextStyle& TextStyle::Find(std::string_view name) {
    static const auto styles = ReadStyles();
    static const TextStyle plain;
    const auto found = styles.find(name);
    if (found == styles.end() && !name.empty()) LogError("There is no text style " + std::string(name));
    return found == styles.end() ? plain : found->second;
}

void Label::SetText(std::string text) {
    // Returning here also keeps corners that a caller has moved, as no new layout is made.
    if (text == _text) return;
    _text = std::move(text);
    MarkText();
}

// Overwrites font, sizes, bold and colour even if the name is the same, so the label's own values
// must be set afterwards. A style without a material leaves the present one.
void Label::SetStyle(std::string name) {
    const TextStyle& style = TextStyle::Find(name);
    _style = std::move(name);
    _format.Font = engine::Font::Load(style.Font);
    _format.Size = _format.SizeMax = style.Size;
    _format.Bold = style.Bold;
    SetColor(style.Color);
    if (style.Material) SetMaterial(style.Material);
    MarkText();
}

void Label::SetFormat(const TextFormat& format) { Change(_format, format); }

void Label::MarkText() {
    _isLaid = false;
    MarkDirty();
    if (Host().IsActiveInTree()) Layout::MarkDirty(Host());
}

void Label::OnFieldsWritten() {
    // If the fields brought neither a style nor a font, there would be none to arrange the text
    // with.
    if (!_format.Font) _format.Font = engine::Font::Load("Lato");
    MarkText();
}

TextLayout& Label::Laid() {
    const glm::vec2 size = Host().Rect() ? Host().Rect()->Size() : glm::vec2(0);
    if (!_isLaid || size != _laidSize) {
        // Set before Bend runs, so that a Bend that calls Laid gets this layout and doesn't start
        // itself again.
        _isLaid = true;
        _laidSize = size;
        _laid.Arrange(_text, _format, size);
        if (Bend) Bend(_laid);
    }
    return _laid;
}

void Label::ForceLayout() {
    _isLaid = false;
    Laid();
    // The mesh still has the old corners. Text and format are the same, so Layout needn't be told.
    MarkDirty();
}

void Label::Build(QuadMesh& mesh) {
    if (_text.empty()) return;
    const glm::vec2 corner = Host().Rect()->Local().Min;
    const auto& letters = PlainLetters();
    for (const TextCharacter& character : Laid().Characters) {
        if (!character.Visible) continue;
        const glm::vec2 low = character.UvMin, high = character.UvMax;
        // The corners go around in the same order as a gradient's colours, so one index serves
        // places, coordinates and colours.
        const glm::vec2 uvs[4] = {low, {low.x, high.y}, high, {high.x, low.y}};
        QuadVertex corners[4];
        for (size_t i = 0; i < 4; ++i) {
            corners[i].Position = {corner + character.Corners[i], 0};
            corners[i].Uv = uvs[i];
            corners[i].Tint = Pack(character.Colors[i]);
        }
        // Pictures among the letters are drawn without the font's and the label's material.
        mesh.Add({character.Picture, character.IsSprite ? nullptr : letters, {}}, corners,
                 {.Color = character.OwnColor, .Material = character.IsSprite});
    }
}

// Measured from text and format without touching _laid, so the layout can ask before the rectangle
// has its final size.
float Label::PreferredWidth() const { return TextLayout::Measure(_text, _format, 0).x; }
float Label::PreferredHeight(float width) const { return TextLayout::Measure(_text, _format, width).y; }

int Label::FindLink(glm::vec2 world) {
    const RectTransform* rect = Host().Rect();
    if (!rect) return -1;
    // Build adds the rectangle's Min to the corners of the characters, so it is taken off here to
    // get back to their space.
    return Laid().LinkAt(glm::vec2(rect->ToLocal({world, rect->Position().z})) - rect->Local().Min);
}

std::string Label::LinkAt(glm::vec2 world) {
    const int link = FindLink(world);
    // The layout can be read directly, as FindLink has just brought it up to date.
    return link < 0 ? "" : _laid.Links[static_cast<size_t>(link)];
}

std::string Label::LinkTextAt(glm::vec2 world) {
    const int link = FindLink(world);
    return link < 0 ? "" : _laid.LinkText(link);
}

std::string Label::ShownText() const {
    std::string text;
    // Reads the text, not the layout, so the result doesn't depend on the rectangle's size or on
    // which characters are Visible.
    for (const char32_t character : ReadTags(_text, _format.Markup).Characters)
        AppendCharacter(text, character);
    return text;
}

}  // namespace engine
