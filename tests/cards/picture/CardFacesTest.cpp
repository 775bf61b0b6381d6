#include "cards/AllCards.h"
#include "cards/face/CardScreenGrabber.h"
#include "content/AssetBundleManager.h"
#include "engine/render/Texture.h"
#include "support/PictureTest.h"
#include "support/TestServer.h"
#include "support/UiTest.h"

#include <fmt/format.h>

#include <thread>

namespace {

using CardType = ServerCard::CardType;

// Every face, drawn with the content as it is made.
class CardFacesTest : public PictureTest {
  protected:
    void SetUp() override {
        PictureTest::SetUp();
        engine::StartEngine();
        AssetBundleManager::OverrideAddress = Server.Url("");
        const std::string packed = SOURCE_DIR "/build/content/packed/";
        std::string entries;
        for (const char* name : {"images.kelb", "portraits.kelb", "cards.kelb"}) {
            const std::string bytes = WholeFile(packed + name);
            Server.Answer(std::string("/live/android/") + name, {.Body = bytes});
            entries += fmt::format(R"({}{{"name":"{}","hash128":"{:032}","version":1,"size":{}}})",
                                   entries.empty() ? "" : ",", name, 1, bytes.size());
        }
        Server.Answer("/live/android/versions.json", {.Body = "{\"assets\":[" + entries + "]}"});
        engine::Prototype::Enter(engine::Build(engine::ParseNode(R"(<scene>
            <use template="config/All"/><object name="Content"><AssetBundleManager/></object>
            <use template="cards/face/CardScreenGrabber"/></scene>)",
                                                                 "test.xml")),
                                 nullptr, true);
        AssetBundleManager& content = *AssetBundleManager::Instance;
        content.RefreshBundles();
        for (int i = 0; i < 5000 && content.Status() != AssetBundleManager::StatusOption::READY; ++i) {
            engine::World::Instance().Frame(0.01);
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        ASSERT_EQ(content.Status(), AssetBundleManager::StatusOption::READY);
        List = engine::Json::Parse(WholeFile(SOURCE_DIR "/content/cards/cards.json"));
    }
    void TearDown() override {
        engine::ResetEngine();
        AssetBundleManager::OverrideAddress.clear();
    }
    TestServer Server{};
    engine::Json List{};
};

void WriteSheet(const std::vector<engine::Bitmap>& faces, int columns, const std::string& path) {
    if (faces.empty()) return;
    const int w = faces[0].Width(), h = faces[0].Height();
    const int rows = (int(faces.size()) + columns - 1) / columns;
    engine::Bitmap sheet(w * columns, h * rows);
    for (int i = 0; i < int(faces.size()); ++i)
        for (int y = 0; y < h; ++y)
            for (int x = 0; x < w; ++x) {
                const engine::Color c = faces[size_t(i)].At(x, y);
                sheet.Set(i % columns * w + x, (rows - 1 - i / columns) * h + y,
                          engine::Lerp({0.25f, 0.28f, 0.32f, 1}, c.WithAlpha(1), c.A));
            }
    std::ofstream(path, std::ios::binary) << sheet.EncodePng();
}

TEST_F(CardFacesTest, Sheets) {
    RecordList<ServerCard> cards;
    for (const engine::Json& entry : List["cards"]) cards.push_back(CardOf(entry, List));
    const engine::Json more = engine::Json::Parse(WholeFile("/work/shared/drafts/battle-cards.json"));
    for (const engine::Json& entry : more) cards.push_back(CardOf(entry, List));
    for (const auto& card : MadeCards()) cards.push_back(card);
    const char* wanted = std::getenv("CARDS");
    int from = 0, count = 1000, columns = 10, upgraded = 0;
    if (wanted) std::sscanf(wanted, "%d,%d,%d,%d", &from, &count, &columns, &upgraded);
    std::vector<engine::Bitmap> faces;
    for (int i = from; i < std::min(from + count, int(cards.size())); ++i) {
        if (upgraded) {
            cards[size_t(i)]->ShowUpgradedIfAny = true;
            cards[size_t(i)]->NumberUpgraded = 1;
        }
        faces.push_back(CardScreenGrabber::Instance->GetCardTexture(cards[size_t(i)].get())->ToBitmap());
    }
    std::printf("cards: %d\n", int(cards.size()));
    WriteSheet(faces, columns, "/tmp/q/cards_sheet.png");
}

}  // namespace
