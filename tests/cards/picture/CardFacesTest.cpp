/*
 * Draws the faces of all cards with the packed pictures and checks that texts fit, are large
 * enough and stand out from their ground. The fixture builds a scene with a screen grabber, serves
 * the bundles from a local test server, waits until they are ready and then collects the cards.
 * Layout checks read the labels of the grabber's face, while checks of color and order read the
 * pixels drawn. The shade test instead uses an ordinary card widget in the window.
 */
#include "cards/AllCards.h"
#include "cards/face/CardScreenGrabber.h"
#include "cards/face/GUICardTemplate.h"
#include "cards/widget/GUICard.h"
#include "content/AssetBundleManager.h"
#include "engine/core/Screen.h"
#include "engine/core/World.h"
#include "engine/render/Texture.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "support/PictureTest.h"
#include "support/TestServer.h"
#include "support/UiTest.h"
#include "support/Until.h"

#include <cmath>

namespace {

// All cards, drawn with the made pictures in build/content.
class CardFacesTest : public PictureTest {
  protected:
    void SetUp() override {
        PictureTest::SetUp();
        engine::StartEngine();
        engine::Screen::Set({200, 100}, 160);
        engine::Prototype::Enter(engine::Build(engine::ParseNode(R"(<scene>
            <use template="config/All"/><object name="Content"><AssetBundleManager/></object>
            <use template="cards/face/CardScreenGrabber"/>
            <object name="Eye"><Camera Background="#000000"/></object><widget name="Canvas"><Canvas ReferenceHeight="715"/></widget></scene>)",
                                                                 "test.xml")),
                                 nullptr, true);
        // The scene must stand first, since the bundle manager is one of its components. The cards
        // are read once the pictures are ready.
        LoadContent();
        const engine::Json list = engine::Json::Parse(WholeFile(SOURCE_DIR "/content/cards/cards.json"));
        for (const engine::Json& card : list["cards"]) Cards.push_back(CardOf(card, list));
        for (const auto& card : MadeCards()) Cards.push_back(card);
    }
    // The address is static and would otherwise still point to this test's server when the next
    // test starts.
    void TearDown() override {
        engine::ResetEngine();
        AssetBundleManager::OverrideAddress.clear();
    }
    void LoadContent() {
        std::string entries;
        for (const char* name : {"images.kelb", "portraits.kelb", "cards.kelb"}) {
            const std::string bytes = WholeFile(std::string(SOURCE_DIR "/build/content/packed/") + name);
            ASSERT_FALSE(bytes.empty()) << name << " is not made";
            Server.Answer(std::string("/live/android/") + name, {.Body = bytes});
            // Adds one entry to the list of versions, with a comma before all but the first. The
            // hash is the number 1 padded with zeros to 32 digits, and the size is that of the
            // bytes served.
            entries += fmt::format(R"({}{{"name":"{}","hash128":"{:032}","version":1,"size":{}}})",
                                   entries.empty() ? "" : ",", name, 1, bytes.size());
        }
        Server.Answer("/live/android/versions.json", {.Body = "{\"assets\":[" + entries + "]}"});
        // Set before RefreshBundles, which then asks the local server for the versions and the
        // bundles.
        AssetBundleManager::OverrideAddress = Server.Url("");
        AssetBundleManager& content = *AssetBundleManager::Instance;
        content.RefreshBundles();
        ASSERT_TRUE(Until([&] { return content.Status() == AssetBundleManager::StatusOption::READY; }));
        // Drops what loading has logged, so the check of the log after drawing judges only the
        // faces.
        ExpectedLog::Lines().clear();
    }
    static CardScreenGrabber& Faces() { return *CardScreenGrabber::Instance; }
    static engine::Bitmap Draw(const ServerCard* card) { return Faces().GetCardTexture(card)->ToBitmap(); }

    TestServer Server{};
    RecordList<ServerCard> Cards{};
};

// Allows half a unit for rounding. A "<" or a backslash among the laid out characters means that
// markup or an escape was not understood and would be seen by the player.
void ExpectFits(engine::Label& label, const std::string& card) {
    const engine::TextLayout& laid = label.Laid();
    const glm::vec2 size = label.Host().Rect()->Size();
    EXPECT_LE(laid.Extent.x, size.x + 0.5f) << card << ": " << label.Text();
    EXPECT_LE(laid.Extent.y, size.y + 0.5f) << card << ": " << label.Text();
    for (const engine::TextCharacter& character : laid.Characters)
        EXPECT_TRUE(character.Character != '<' && character.Character != '\\')
            << card << ": " << label.Text();
}

// A face is 500 units wide. In the hand it has 127 pixels on a screen of 720 lines, where letters of 43.5
// units have 11 pixels. Heroes, products and the locked place of a shelf are shown 150 pixels wide, or wider.
void ExpectLargeLetters(const GUICardTextContent& texts, const ServerCard& card) {
    using enum ServerCard::CardType;
    // Wide cards may use smaller letters: 30 units at 150 pixels are 30 * 150 / 500 = 9 pixels.
    const bool isWide = card.Type == Hero || card.Type == IAP || card.Type == Text;
    for (const auto& label : {texts.Title, texts.Text}) {
        if (!label || !label->Host().IsActiveInTree() || label->Text().empty()) continue;
        // Checks the size after layout, which may be smaller than the one asked for if the label
        // shrinks its text to fit.
        EXPECT_GE(label->Laid().Size, isWide ? 30 : 43.5f) << card.Name << ": " << label->Text();
        EXPECT_LE(label->Laid().Lines.size(), label == texts.Title ? 2U : 4U) << card.Name;
    }
}

// The relative luminance of an sRGB color, 0 for black and 1 for white. Alpha is ignored, so a
// label made transparent still gives the luminance of its letters.
float Luminance(engine::Color color) {
    const auto linear = [](float part) {
        return part <= 0.04045f ? part / 12.92f : std::pow((part + 0.055f) / 1.055f, 2.4f);
    };
    return 0.2126f * linear(color.R) + 0.7152f * linear(color.G) + 0.0722f * linear(color.B);
}

// The least contrast of a letter with what lies below it.
float Contrast(engine::Label& label, const engine::Bitmap& below) {
    // The highest possible ratio, white on black: 1.05 / 0.05. A label without visible letters
    // keeps it and passes.
    float least = 21;
    const engine::RectTransform& place = *label.Host().Rect();
    const engine::RectTransform& face = *label.Host().GetAbove<GUICardTemplate>()->Host().Rect();
    for (const engine::TextCharacter& character : label.Laid().Characters) {
        if (!character.Visible || character.IsSprite) continue;
        // The middle between two opposite corners of the letter. Adding the lower corner of the
        // label turns it into the label's own coordinates.
        const glm::vec2 middle = (character.Corners[0] + character.Corners[2]) / 2.f + place.Local().Min;
        // Goes from the label over world space to the face, counted from the face's corner. The
        // result is used directly as a pixel, so the picture must have one pixel for each unit of
        // the face.
        const glm::vec2 pixel = glm::vec2(face.ToLocal(place.ToWorld({middle, 0}))) - face.Local().Min;
        const float text = Luminance(character.OwnColor ? character.Colors[0] : label.Color());
        const float ground = Luminance(below.At(int(pixel.x), int(pixel.y)));
        least = std::min(least, (std::max(text, ground) + 0.05f) / (std::min(text, ground) + 0.05f));
    }
    return least;
}

TEST_F(CardFacesTest, EveryCardIsWholeAndReadable) {
    Draw(Cards[0].get());  // switches the canvas on, so that GetBelow finds the face
    auto& face = *Faces().Canv->Host().GetBelow<GUICardTemplate>();
    for (const bool upgraded : {false, true})
        for (const auto& card : Cards) {
            // The second round takes only cards with upgrade data, since the others would look the
            // same as in the first.
            if (upgraded && !card->HasUpgradeData) continue;
            card->ShowUpgradedIfAny = upgraded;
            card->NumberUpgraded = upgraded;
            const std::string name = engine::EnumName(card->Type) + " " + card->Name;
            face.SetCard(*card);
            // Setting a card only changes the contents. The layout must be done at once, because
            // the sizes are read before any frame has passed.
            engine::Layout::Now(face.Host());
            for (auto* label : face.Host().GetAllBelow<engine::Label>()) ExpectFits(*label, name);
            ExpectLargeLetters(*face.CurrentTextContent(), *card);
            engine::Label* rules = face.CurrentTextContent()->Text.Get();
            if (!rules || !rules->Host().IsActiveInTree() || rules->Text().empty()) continue;
            // The rules are made invisible, so the picture shows the ground behind their letters.
            // No card is passed to Draw, as the face has already been prepared here. The ratio of
            // 4.5 is the usual minimum for normal text in the WCAG.
            rules->SetAlpha(0);
            EXPECT_GE(Contrast(*rules, Draw(nullptr)), 4.5f) << name;
        }
    for (const engine::LogLine& line : ExpectedLog::Lines())
        EXPECT_TRUE(line.Text.find("FAIL") == std::string::npos && line.Kind != engine::LogKind::Error)
            << line.Text;
}

TEST_F(CardFacesTest, AShadeLeavesTheTextsOfACardReadable) {
    GUICard* card = GUICard::InstantiateCardOnObjectAndInit(engine::Template("cards/widget/GUICard"),
                                                            *engine::Object::FindActive("Canvas"), 500,
                                                            Cards[0], 0, {}, {});
    // How light the picture and the rules are. The card is 100 pixels high.
    const auto lights = [] {
        // Lets 0.4 seconds pass first, so that a new card or a new shade is fully drawn when the
        // window is read.
        for (int i = 0; i < 20; ++i) engine::World::Instance().Frame(0.02);
        const engine::Bitmap screen = engine::Window::Instance().Read();
        glm::vec2 sum(0);
        // Samples two fields of 30 by 20 pixels, one in the picture from row 60 and one in the
        // rules from row 12.
        for (int x = 85; x < 115; ++x)
            for (int y = 0; y < 20; ++y)
                sum += glm::vec2(Luminance(screen.At(x, 60 + y)), Luminance(screen.At(x, 12 + y)));
        return sum;
    };
    const glm::vec2 before = lights();
    card->SetShadeColor({0.5f, 0.5f, 0.5f});
    const glm::vec2 shaded = lights() / before;
    // A color part halved to 0.5 has a luminance of about 0.21, hence the limit of 0.3 for the
    // picture. The rules must keep more than 0.6, which they could not if they were shaded as
    // strongly.
    EXPECT_LT(shaded.x, 0.3f);
    EXPECT_GT(shaded.y, 0.6f);
}

TEST_F(CardFacesTest, TheOrderInWhichFacesAreDrawnDoesNotMatter) {
    const auto bytes = [&](const ServerCard& card) {
        // Hashes the whole picture as one block from its first row on, with four bytes for each
        // pixel. Keeping only hashes saves holding every face in memory.
        const engine::Bitmap face = Draw(&card);
        const size_t size = static_cast<size_t>(face.Width()) * static_cast<size_t>(face.Height()) * 4;
        return std::hash<std::string_view>()({reinterpret_cast<const char*>(face.Row(0)), size});
    };
    std::vector<size_t> first;
    for (const auto& card : Cards) first.push_back(bytes(*card));
    // Going backwards gives the cards other predecessors than in the first round. Anything a face
    // leaves behind for the next one would then change a hash.
    for (size_t i = Cards.size(); i-- > 0;) EXPECT_EQ(bytes(*Cards[i]), first[i]) << Cards[i]->Name;
}

}  // namespace
