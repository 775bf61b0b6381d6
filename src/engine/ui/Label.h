#pragma once
#include "engine/text/TextLayout.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ShowsText.h"

#include <string>

namespace engine {

// assets/styles/text.xml: what labels of one kind have in common. A label's own fields replace these.
struct TextStyle {
    std::string Font = "Lato";
    float Size = 32;
    bool Bold = false;
    engine::Color Color{};
    std::shared_ptr<engine::Material> Material{};
    static const TextStyle& Find(std::string_view name);
};

// A text on a widget. See TextTags.h for its tags.
class Label : public Graphic, public MeasuresItself, public ShowsText {
  public:
    const std::string& Text() const { return _text; }
    void SetText(std::string text);
    const std::string& Style() const { return _style; }
    void SetStyle(std::string name);

    const TextFormat& Format() const { return _format; }
    void SetFormat(const TextFormat& format);
    // The single values of the format, for files and clips.
    std::shared_ptr<engine::Font> Font() const { return _format.Font; }
    void SetFont(std::shared_ptr<engine::Font> font) { Change(_format.Font, std::move(font)); }
    float FontSize() const { return _format.Size; }
    void SetFontSize(float size) { Change(_format.Size, size); }
    bool AutoSize() const { return _format.AutoSize; }
    void SetAutoSize(bool on) { Change(_format.AutoSize, on); }
    bool CutsWords() const { return _format.CutsWords; }
    void SetCutsWords(bool on) { Change(_format.CutsWords, on); }
    float SizeMin() const { return _format.SizeMin; }
    void SetSizeMin(float size) { Change(_format.SizeMin, size); }
    float SizeMax() const { return _format.SizeMax; }
    void SetSizeMax(float size) { Change(_format.SizeMax, size); }
    bool Bold() const { return _format.Bold; }
    void SetBold(bool on) { Change(_format.Bold, on); }
    bool SmallCaps() const { return _format.SmallCaps; }
    void SetSmallCaps(bool on) { Change(_format.SmallCaps, on); }
    bool Markup() const { return _format.Markup; }
    void SetMarkup(bool on) { Change(_format.Markup, on); }
    bool Wrap() const { return _format.Wrap; }
    void SetWrap(bool on) { Change(_format.Wrap, on); }
    TextAcross Across() const { return _format.Across; }
    void SetAcross(TextAcross across) { Change(_format.Across, across); }
    TextDown Down() const { return _format.Down; }
    void SetDown(TextDown down) { Change(_format.Down, down); }
    float LineSpacing() const { return _format.LineSpacing; }
    void SetLineSpacing(float spacing) { Change(_format.LineSpacing, spacing); }
    float ParagraphSpacing() const { return _format.ParagraphSpacing; }
    void SetParagraphSpacing(float spacing) { Change(_format.ParagraphSpacing, spacing); }
    float CharacterSpacing() const { return _format.CharacterSpacing; }
    void SetCharacterSpacing(float spacing) { Change(_format.CharacterSpacing, spacing); }
    glm::vec4 Margins() const { return _format.Margins; }
    void SetMargins(glm::vec4 margins) { Change(_format.Margins, margins); }
    bool HasGradient() const { return _format.HasGradient; }
    void SetHasGradient(bool on) { Change(_format.HasGradient, on); }
    // The colours of the corners: bottom left, top left, top right, bottom right. GradientTop and
    // GradientBottom each stand for two of them.
    void SetGradient(const std::array<engine::Color, 4>& corners) { Change(_format.Gradient, corners); }
    engine::Color GradientTop() const { return _format.Gradient[1]; }
    void SetGradientTop(engine::Color c) { SetGradient({_format.Gradient[0], c, c, _format.Gradient[3]}); }
    engine::Color GradientBottom() const { return _format.Gradient[0]; }
    void SetGradientBottom(engine::Color c) { SetGradient({c, _format.Gradient[1], _format.Gradient[2], c}); }

    // The layout as it is drawn. Callers may move the corners of characters. A new layout resets them and
    // calls Bend.
    TextLayout& Laid();
    void ForceLayout();  // lays the text out again and calls Bend, even if nothing has changed
    std::function<void(TextLayout&)> Bend{};

    // The id and the text of the link under a point of the world, which is a pixel on a canvas of mode
    // Screen. Empty if there is no link.
    std::string LinkAt(glm::vec2 world);
    std::string LinkTextAt(glm::vec2 world);
    std::string ShownText() const override;

    void Build(QuadMesh& mesh) override;
    float PreferredWidth() const override;
    float PreferredHeight(float width) const override;
    void OnFieldsWritten() override;

  private:
    template <class T>
    void Change(T& field, std::type_identity_t<T> value) {
        if (field == value) return;
        field = std::move(value);
        MarkText();
    }
    void MarkText();
    int FindLink(glm::vec2 world);  // -1 for none

    std::string _text{}, _style{};
    TextFormat _format{};
    TextLayout _laid{};
    bool _isLaid = false;
    glm::vec2 _laidSize{0, 0};
};

}  // namespace engine
