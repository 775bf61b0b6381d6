/*
 * Draws text in many styles, scripts and sizes on one canvas and checks the laid out boxes and the
 * pixels. Each test places widgets in pixels from the top left corner, runs a frame to get a
 * bitmap, and then compares it with the layout that the labels report. Bitmap rows count from the
 * bottom, so the tests turn label coordinates round before they look up a pixel. Backgrounds are
 * made before the text on them, because later widgets are drawn over earlier ones. The large sheet
 * is checked for fit alone and can be saved as a picture, while the two smaller tests measure
 * pixels.
 */
#include "engine/app/Engine.h"
#include "engine/core/Object.h"
#include "engine/core/Screen.h"
#include "engine/core/World.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/text/Font.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "support/PictureTest.h"

#include <cstdlib>
#include <fstream>

namespace {

using namespace engine;

// Serves as window size, screen size and canvas height at once. The places in the tests are plain
// pixel numbers chosen for it, so a smaller sheet would cut off the lower boxes, which reach down
// to 950.
constexpr glm::ivec2 SheetSize{1600, 970};

// A canvas with one unit per pixel and labels wherever a test puts them.
class SheetTest : public PictureTest {
  protected:
    // The window is opened once and shared by the tests of the suite, whereas the engine is
    // started and reset around each of them.
    static void SetUpTestSuite() { Window::Instance().Open({"sheet", SheetSize, true}); }
    void SetUp() override {
        PictureTest::SetUp();
        StartEngine();
        Screen::Set(SheetSize, 160);
        _canvas = &Object::Create("Canvas", nullptr, true);
        auto& canvas = _canvas->Add<Canvas>();
        // A reference height equal to the screen's gives the scale of 1 on which all pixel numbers
        // here depend. The field is written directly, so OnFieldsWritten has to follow it.
        canvas.ReferenceHeight = SheetSize.y;
        canvas.OnFieldsWritten();
    }
    void TearDown() override {
        // Undoes SetUp in reverse order. The pointers in the fixture need no clearing, since
        // GoogleTest builds a new fixture for each test.
        ResetEngine();
        PictureTest::TearDown();
    }

    // `place`: the widget's top left corner, in pixels to the right and down from the sheet's.
    Object& Put(glm::vec2 place, glm::vec2 size) {
        Object& widget = Object::Create("widget", _canvas, true);
        // Anchor and pivot are both the parent's and the widget's top left corner. Canvas y grows
        // upwards, hence the minus below: a place of {40, 16} becomes the position (40, -16), 16
        // pixels under the upper edge.
        widget.Rect()->SetAnchors({0, 1}, {0, 1});
        widget.Rect()->SetPivot({0, 1});
        widget.Rect()->SetSizeDelta(size);
        widget.Rect()->SetAnchoredPosition({place.x, -place.y});
        return widget;
    }
    // Also remembers the label for ExpectAllToFit. The returned reference lets a test set colour,
    // material or tint afterwards, which has to happen before See to show in the bitmap.
    Label& Write(glm::vec2 place, glm::vec2 size, std::string text, const TextFormat& format = {}) {
        auto& label = Put(place, size).Add<Label>();
        label.SetFormat(format);
        label.SetText(std::move(text));
        _labels.push_back(&label);
        return label;
    }
    void Fill(glm::vec2 place, glm::vec2 size, Color color) { Put(place, size).Add<Image>().SetColor(color); }
    // Runs one frame of 0.02 seconds and reads the window. A bitmap shows the state of that frame,
    // so a change made later needs another call.
    static Bitmap See() {
        World::Instance().Frame(0.02);
        return Window::Instance().Read();
    }

    // Loaded while the fixture is constructed, which is after SetUpTestSuite has opened the window
    // but before SetUp starts the engine.
    const std::shared_ptr<Font> Text = Font::Load("Lato"), Title = Font::Load("Berenika");
    const Color Parchment{0.95f, 0.9f, 0.81f, 1};

    // Expects that no text is larger than its box.
    void ExpectAllToFit() {
        for (Label* label : _labels) {
            // Compares the extent of the laid out text with the whole box and allows a tenth of a
            // pixel for rounding. EXPECT goes on after a failure, so one run names every label
            // that is too large.
            const glm::vec2 box = label->Host().Rect()->Size(), text = label->Laid().Extent;
            EXPECT_TRUE(text.x <= box.x + 0.1f && text.y <= box.y + 0.1f) << label->Text();
        }
    }

  private:
    Object* _canvas = nullptr;
    // Not owned: the labels belong to widgets under the canvas.
    std::vector<Label*> _labels{};
};

// QUILLVANE_SHEET=<file>.png saves the sheet for a look at it.
TEST_F(SheetTest, EveryTagStyleAndScriptIsDrawn) {
    // Comes before the first colour name is parsed, because ink, azure, slate and the brass tag
    // are palette names and the results of Parse are dereferenced directly.
    Color::LoadPalette();
    Fill({0, 0}, SheetSize, *Color::Parse("ink"));
    Write({40, 16}, {900, 60}, "The Quillvane Type Sheet", {.Font = Title, .Size = 48}).SetColor(Parchment);
    // Sizes with a sign are relative to the label's 24, so +14 gives 38 and -8 gives 16. The
    // unknown tag and the lone < must stay visible as text instead of being swallowed.
    Write({40, 80}, {700, 480},
          "Plain, <b>bold</b>, <i>italic</i>, <b><i>both</i></b>, <smallcaps>Small Caps</smallcaps>, "
          "<color=brass>brass</color>, <#ff8080>rose</color>, <#FFFFFF60>faint</color>.\n"
          "<size=+14>Larger</size> and <size=-8>smaller</size>, <cspace=0.15em>spaced</cspace> and "
          "<cspace=-0.05em>narrow</cspace>.\n"
          "5 <sprite name=\"heart\" color=#DB1616> 3 <sprite name=\"shield\"> 2 <sprite name=\"melee\" "
          "color=#D9A441> 7 <sprite name=\"trophy\" color=#FFD636FF tint=1> <#6FB04A>4 <sprite "
          "name=\"cstar\" tint></color> <cspace=-0.5em><sprite name=\"war\"><sprite name=\"war\"></cspace>\n"
          "An unknown <tag> is shown, x < y as well.\n"
          "<line-indent=8%>An indented paragraph that is long enough to be broken into a second and even a "
          "third line by the box around it.</line-indent>\n"
          "<width=60%>A narrow paragraph of sixty percent wraps well before its box ends.</width>\n"
          "<indent=1%>–<indent=5%>A list with a mark, whose second line stands under the first one and not "
          "under the mark, as lists do.</indent></indent>\n"
          "Read the <link=\"terms\"><#DDC369>terms of service</color></link>.",
          {.Font = Text, .Size = 24})
        .SetColor(Parchment);
    // Covers what simple left to right text does not: Hebrew and Arabic run from right to left,
    // Chinese and Japanese break without spaces, Thai and the Indic scripts combine signs, and the
    // thumb with a skin tone is one picture made of two code points.
    Write({40, 470}, {700, 400},
          "Ελληνικά κείμενα · Русский текст · Tiếng Việt · Český Łódź\n"
          "שלום עולם (12) · مرحبا بالعالم · עברית with English\n"
          "日本語の文章は空白なしで折り返す。中文聊天也可以，龍與地下城。한국어 텍스트\n"
          "ไทยสวัสดีครับ · हिन्दी क्षत्रिय · தமிழ் · বাংলা · ქართული\n"
          "<b>Ελληνικά Русский 中文聊天 עברית ไทย</b> <i>Ελληνικά Русский</i>\n"
          "♥ ★ ⚔ ♞ ☠ → ✓ 😀 👍🏽 ½ € ™",
          {.Font = Text, .Size = 24})
        .SetColor(Parchment);
    Write({40, 685}, {720, 60}, "Игрок 龍 Ærøskøbing Łukasz 09", {.Font = Title, .Size = 30})
        .SetColor(Parchment);
    Write({40, 735}, {700, 60}, "Small Capitals of the Title Face, &c.",
          {.Font = Title, .Size = 30, .SmallCaps = true})
        .SetColor(Parchment);

    float y = 30;
    // Each row starts 1.3 times its size below the last. The sizes add up to 162, so y ends at 30
    // + 210.6 = 240.6, where the two large words go; their boxes end near 351, above the panels
    // that begin at 400.
    for (const float size : {11.f, 13.f, 16.f, 20.f, 26.f, 34.f, 42.f}) {
        Write({780, y}, {400, 2 * size}, "AVAWA To Ty. Illicit", {.Font = Text, .Size = size})
            .SetColor(Parchment);
        Write({1180, y}, {400, 2 * size}, "Quick Foxes 09", {.Font = Title, .Size = size, .Wrap = false})
            .SetColor(Parchment);
        y += size * 1.3f;
    }
    Write({780, y}, {800, 110}, "Wave & Type", {.Font = Text, .Size = 80}).SetColor(Parchment);
    Write({1300, y}, {300, 110}, "Quill", {.Font = Title, .Size = 80}).SetColor(Parchment);

    const std::array<Color, 4> gold{*Color::Parse("#A8641C"), *Color::Parse("#FFE9A8"),
                                    *Color::Parse("#FFF4CF"), *Color::Parse("#C77F2A")};
    const TextFormat large{.Font = Title, .Size = 66, .HasGradient = true, .Gradient = gold};
    // Two separate materials, so that the outline set on one does not appear on the shadowed text,
    // nor the shadow on the outlined one.
    const auto outlined = std::make_shared<Material>("text");
    outlined->Set("_Outline", 0.06f);
    outlined->Set("_OutlineColor", Color{0.1f, 0.05f, 0, 1});
    const auto shaded = std::make_shared<Material>("text");
    shaded->Set("_ShadowSoftness", 0.08f);
    Fill({1110, 400}, {450, 100}, *Color::Parse("azure"));
    Fill({780, 510}, {780, 100}, Parchment);
    Write({790, 410}, {400, 90}, "Mythic!", large);
    Write({1125, 410}, {500, 90}, "Outline 42", large).SetMaterial(outlined);
    Write({800, 520}, {400, 90}, "Shadow", large).SetMaterial(shaded);
    // The label's own colour is ink, yet the tagged words and the heart have to keep theirs.
    // ColouredWordsAndPicturesIgnoreTheColourOfTheLabel checks the same rule by pixels.
    Write({1125, 515}, {425, 90},
          "<i>Ink on parchment, as cards have it: a quoted line,</i> then <#A31919>red</color>, "
          "<b><#20631B>green</color></b> and 3 <sprite name=\"heart\" color=#DB1616>, all in their own "
          "colours.",
          {.Font = Text, .Size = 20})
        .SetColor(*Color::Parse("ink"));

    const Color slate = *Color::Parse("slate");
    int box = 0;
    for (const TextDown down : {TextDown::Top, TextDown::Middle, TextDown::Bottom, TextDown::Midline})
        for (const TextAcross across : {TextAcross::Left, TextAcross::Center, TextAcross::Right}) {
            // Twelve boxes in two rows of six, found by integer division: box 7 has column 1 and
            // row 1 and so lies at (911, 720). Steps of 131 and 90 leave gaps of 6 pixels between
            // boxes of 125 by 84.
            const glm::vec2 place(780 + box % 6 * 131, 630 + box / 6 * 90);
            Fill(place, {125, 84}, slate);
            Write(place, {125, 84}, "Sample\ntype",
                  {.Font = Text, .Size = 22, .Across = across, .Down = down})
                .SetColor(Parchment);
            ++box;
        }
    float x = 40;
    // The same sentence goes into boxes of different shapes, and the label has to choose a size
    // from 10 to 60 for each. With gaps of 17 pixels the last box runs from 1058 to 1558, just
    // inside the sheet.
    for (const glm::vec2& size : {glm::vec2(100, 120), {170, 100}, {260, 80}, {420, 60}, {500, 120}}) {
        Fill({x, 830}, size, slate);
        Write({x, 830}, size, "A text that finds the size of its box",
              {.Font = Text, .AutoSize = true, .SizeMin = 10, .SizeMax = 60, .Margins = {6, 4, 6, 4}})
            .SetColor(Parchment);
        x += size.x + 17;
    }
    const Bitmap sheet = See();
    ExpectAllToFit();
    // Without the variable nothing is written. The picture is saved even if a text did not fit,
    // which is when a look at it helps most. Binary mode keeps Windows from changing line end
    // bytes inside the PNG.
    if (const char* file = std::getenv("QUILLVANE_SHEET")) {
        const std::string bytes = sheet.EncodePng();
        std::ofstream(file, std::ios::binary).write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    }
}

// Adds up the brightness of one pixel row across a letter l on black, which gives the stroke's
// width in pixels. Divided by the font size it has to stay near 0.093: at size 40 that is about
// 3.7 pixels, at 150 about 14.
TEST_F(SheetTest, StrokesKeepTheirWidthAndSharpEdgesAtEverySize) {
    Fill({0, 0}, SheetSize, Color::Black());
    const std::vector<float> sizes{24, 40, 64, 90, 150};
    std::vector<Label*> letters;
    // Starting at five times its size keeps the letters apart: the boxes cover 120 to 144, 200 to
    // 240, 320 to 384, 450 to 540 and 750 to 900.
    for (const float size : sizes)
        letters.push_back(&Write({size * 5, 0}, {size, 300}, "l", {.Font = Text, .Size = size}));
    const Bitmap seen = See();
    for (size_t i = 0; i < sizes.size(); ++i) {
        const auto& corners = letters[i]->Laid().Characters[0].Corners;
        const float left = sizes[i] * 5;
        // Corners 0 and 2 are opposite, so their mean is the letter's middle. They count from the
        // bottom left of the label's box, which is 300 high and hangs from the top edge, so its
        // bottom is bitmap row 670.
        const int y = SheetSize.y - 300 + static_cast<int>((corners[0].y + corners[2].y) / 2);
        float stroke = 0;
        int soft = 0;
        for (int x = static_cast<int>(left + corners[0].x); x <= static_cast<int>(left + corners[2].x); ++x) {
            const float ink = seen.At(x, y).R;
            stroke += ink;
            // Counts pixels that are neither empty nor full. At most 4 may occur at size 150 as at
            // 24, so a small glyph that is merely enlarged would fail by its blurred edges.
            soft += ink > 0.05f && ink < 0.95f;
        }
        EXPECT_NEAR(stroke / sizes[i], 0.093f, 0.012f) << sizes[i];
        EXPECT_LE(soft, 4) << sizes[i];
    }
}

TEST_F(SheetTest, ColouredWordsAndPicturesIgnoreTheColourOfTheLabel) {
    // The tag's name=test finds the picture registered as ui/sprite_test.
    Sprite::Name("ui/sprite_test", Sprite::Of(std::make_shared<Texture>(Bitmap(8, 8, {0, 1, 0, 1}))));
    const auto material = std::make_shared<Material>("text");
    Fill({0, 0}, SheetSize, Color::White());
    auto& label = Write({0, 0}, {800, 200}, "▮<#FF0000>▮</color><sprite name=test>", {.Size = 100});
    label.SetColor(Color::Black());
    label.SetMaterial(material);
    // Gives the bitmap pixel at the middle of character i. The label is 200 high and touches the
    // top edge, so its bottom is row 770. Solid blocks are used as text because their middle is
    // certain to be covered.
    const auto middle = [&](size_t i) {
        const TextCharacter& character = label.Laid().Characters[i];
        return glm::ivec2((character.Corners[0] + character.Corners[2]) / 2.f) +
               glm::ivec2(0, SheetSize.y - 200);
    };
    const Bitmap seen = See();
    for (const auto& [i, color] :
         {std::pair(0, Color::Black()), {1, Color{1, 0, 0, 1}}, {2, Color{0, 1, 0, 1}}}) {
        const glm::ivec2 at = middle(static_cast<size_t>(i));
        ExpectColor(seen, at.x, at.y, color);
    }
    // Unlike the colour, the tint does reach tagged words. Red at half alpha over white gives 0.5
    // * 0 + 0.5 * 1 = 0.5 for green and blue, while red stays 1.
    label.SetTint({1, 1, 1, 0.5f});
    const glm::ivec2 at = middle(1);
    ExpectColor(See(), at.x, at.y, {1, 0.5f, 0.5f, 1});
}

}  // namespace
