/*
 * Checks the box that tells what a crate may hold and with which rates a pack deals its cards. The
 * fixture loads it together with the area box and gives the rules two packs. Each test then hands
 * a card to Show, which lets three frames run, and reads the labels and slots of the single
 * instance. Crates bring their content as JSON, while a pack carries just a key in its Text. Some
 * tests show two cards in a row, because the same box serves both and must keep nothing of the
 * first.
 */
#include "../shared/ShopTest.h"
#include "engine/ui/Label.h"
#include "screens/campaign/CampaignMapAreaBox.h"
#include "screens/campaign/ModalCrateContent.h"
#include "state/campaign/ServerArea.h"
#include "state/cards/ServerCardCrate.h"

namespace {

class ModalCrateContentTest : public ShopTest {
  protected:
    void SetUp() override {
        ShopTest::SetUp();
        Load(
            R"(<use template="screens/campaign/CampaignMapAreaBox"/><use template="screens/campaign/ModalCrateContent"/>)");
        // The streak mixes usable and useless entries: the message expected below names those for
        // 2 and 3 and passes over "9" and "x". The rates have no "2", so the second label must
        // stay hidden.
        const engine::Json kind = engine::Json::Parse(
            R"({"name":"Pack","cards":5,"type":"a","rates":{"1":"60","3":"2.5"},"streak":{"2":15,"9":4,"x":1,"3":60}})");
        for (const char* key : {"cp", "eq"}) Rules->PackInfo[key] = std::make_shared<PackInfo>(key, kind);
    }
    static ModalCrateContent& Box() { return *ModalCrateContent::Instance; }
    static bool IsOpen() { return Box().Host().IsActive(); }
    static void Show(const std::shared_ptr<ServerCard>& card) {
        Box().Show(card);
        Frames(3);
    }
    static std::shared_ptr<ServerCardCrate> Crate(const std::string& json) {
        auto crate = std::make_shared<ServerCardCrate>(ServerCard::CardType::Crate);
        crate->ReadJSON(engine::Json::Parse(json));
        return crate;
    }
    static std::shared_ptr<ServerCard> Pack(const std::string& key) {
        auto pack = std::make_shared<ServerCard>(ServerCard::CardType::Pack);
        pack->Text = key;
        return pack;
    }
    // A slot of a crate that holds one of `cards` cards, of which the last is the rarest.
    static std::string Place(int cards) {
        std::string place;
        // Just the last entry gets "r":1. Place(2) gives a list of two entries, the first with
        // "r":0 and the second with "r":1, so a test can tell whether the box sorts them.
        for (int i = 0; i < cards; ++i)
            place += (place.empty() ? "" : ",") +
                     fmt::format(R"({{"t":"random","d":{{"t":"gear","r":{}}},"n":1,"o":12.5}})",
                                 i == cards - 1 ? 1 : 0);
        return "[" + place + "]";
    }
    static engine::Object& Slot(int place) { return *Box().SlotsContainer->Child(place); }
    // A hidden row counts as empty, whatever still hangs below it. A size of 0 therefore means
    // that nothing of the row is seen, not that its cards were removed.
    static std::vector<GUICard*> CardsOf(int place, const char* row) {
        const engine::Object& cards = *Slot(place).Find(row);
        return cards.IsActive() ? cards.GetAllBelow<GUICard>() : std::vector<GUICard*>();
    }
    // A hidden title reads as empty text, so text left in it by an earlier crate does not count.
    static std::string TitleOf(int place) {
        const engine::Object& title = *Slot(place).Find("CrateBackImage/Title");
        return title.IsActive() ? title.Get<engine::Label>()->Text() : "";
    }
};

TEST_F(ModalCrateContentTest, EachSlotOfACrateShowsTheCardsThatItMayHold) {
    // The three places cover a certain card, a full single row and a choice that needs two rows.
    Show(Crate(R"({"n":"Chest","i":"crate_iron","c":[)" + Place(1) + "," + Place(6) + "," + Place(7) + "]}"));
    ASSERT_TRUE(IsOpen());
    EXPECT_EQ(Box().TitleLabel->Text(), "Chest");
    EXPECT_EQ(TitleOf(0), "");
    EXPECT_EQ(TitleOf(1), "One of:");
    EXPECT_FALSE(Slot(0).Find("CrateBackImage/Plus")->IsActive());
    EXPECT_EQ(CardsOf(1, "Cards").size(), 6u);
    EXPECT_EQ(CardsOf(1, "LowerCards").size(), 0u);
    // Six cards still share one row, while seven are split into 4 above and 3 below.
    EXPECT_EQ(CardsOf(2, "Cards").size(), 4u);
    EXPECT_EQ(CardsOf(2, "LowerCards").size(), 3u);
    // Place puts the rare card last, so finding it in front proves that the box sorted them.
    const GUICard& first = *CardsOf(2, "Cards").front();
    EXPECT_EQ(first.Card->Rarity, 1) << "the rarest comes first";
    EXPECT_EQ(first.NumberDeck->Text(), " \n<size=-50><#B0A89C>12.5%");
    const engine::RectTransform &slots = *Box().SlotsContainer->Rect(),
                                &room = *slots.Host().Parent()->Rect();
    // The container may be scaled down to fit, so its width counts only after multiplying by the
    // scale. The extra 1 allows for rounding.
    EXPECT_LE(slots.Size().x * slots.LocalScale().x, room.Size().x + 1) << "all of it is on the screen";

    GUIRoot::Instance->ClickBackKey();
    EXPECT_FALSE(IsOpen());
    // The crate before had three places, so one child means that the old ones are gone.
    Show(Crate(R"({"n":"Chest","multi":3,"c":[)" + Place(1) + "]}"));
    EXPECT_EQ(Box().SlotsContainer->ChildCount(), 1);
    EXPECT_EQ(TitleOf(0), "Get 3 from:");
}

TEST_F(ModalCrateContentTest, APackTellsItsRatesAndWhatItGuarantees) {
    Show(Pack(""));
    ASSERT_TRUE(IsOpen());
    EXPECT_EQ(Box().SubTitlePackLabel->Text(), "5 Cards");
    // The labels count from 0 and the rates from 1: the rate under "3" belongs to label 2.
    EXPECT_EQ(Box().RatesLabels[2]->Text(), "2.5%");
    EXPECT_FALSE(Box().RatesLabels[1]->Host().IsActiveInTree());
    EXPECT_TRUE(Box().RatesInfoLabel->Host().IsActiveInTree());
    EXPECT_EQ(Box().MessagePack->Text(), "Guaranteed Rare every 15 packs, Epic every 60 packs.");

    // This crate asks for the look of a pack. Its single place offers two candidates but yields
    // one card, hence "1 Card".
    Show(Crate(R"({"n":"Chest","show":"pack","msg":"Yours.","c":[)" + Place(2) + "]}"));
    EXPECT_EQ(Box().SubTitlePackLabel->Text(), "1 Card");
    EXPECT_FALSE(Box().RatesLabels[0]->Host().IsActiveInTree()) << "nothing of the pack is left";
    EXPECT_FALSE(Box().MessagePack->Host().IsActiveInTree());
    EXPECT_TRUE(Box().MessagePackCustom->Host().IsActiveInTree());
}

TEST_F(ModalCrateContentTest, ACrateOfAClanSaysWhoGetsIt) {
    CampaignMapAreaBox& area = *CampaignMapAreaBox::Instance;
    area.Area = std::make_shared<ServerArea>();
    area.ShowWhenFree();
    Frames(10);
    for (const auto type : {ServerArea::AreaType::Main, ServerArea::AreaType::Clan}) {
        // The area is changed in place while its box is open, so the next Show has to look at the
        // type again.
        area.Area->Type = type;
        Show(Crate(R"({"n":"Chest"})"));
        EXPECT_EQ(Box().Message->Host().IsActive(), type == ServerArea::AreaType::Clan);
    }
}

TEST_F(ModalCrateContentTest, TheBoxStaysClosedForAnUnknownPack) {
    Show(Pack("moon"));
    EXPECT_FALSE(IsOpen());
    // This crate has never read any JSON, unlike those that Crate makes.
    Show(std::make_shared<ServerCard>(ServerCard::CardType::Crate));
    EXPECT_TRUE(IsOpen()) << "a crate of which nothing is known has its title";
}

}  // namespace
