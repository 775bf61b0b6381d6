/*
 * Checks how a record, a text of fields split by "|", becomes a ServerCard, and what the card then
 * tells about its price, picture key, filter tags and sort order. Tests mostly pass records
 * through Read into the fixture's one card, often several times, so a later step sees what earlier
 * ones left behind. The short records used in battles take their values from static catalogues,
 * which are filled from JSON and cleared around each test. Reads that are meant to fail are
 * announced to ExpectedLog beforehand.
 */
#include "engine/data/Folder.h"
#include "state/cards/ServerCard.h"
#include "state/upward/RunningBattle.h"
#include "support/CardTexts.h"
#include "support/ExpectedLog.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>

namespace {

class CardTest : public testing::Test {
  protected:
    void SetUp() override { ForgetCatalogue(); }
    void TearDown() override { ForgetCatalogue(); }
    // The catalogues are static and outlive the fixture. Clearing them both before and after a
    // test keeps cards from leaking in from an earlier test or out to a later one.
    static void ForgetCatalogue() {
        for (auto* cards :
             {&ServerCard::StandardCards, &ServerCard::ConsumableCards0, &ServerCard::ConsumableCards1})
            cards->Clear();
    }
    static void Read(ServerCard& card, const std::string& text, const JSONOptions& options = {}) {
        card.UpdateFromJSON(TextNode(text), options);
    }
    ServerCard Card{};
};

TEST_F(CardTest, EveryCardOfTheListIsRead) {
    const engine::Json list =
        engine::Json::Parse(engine::Folder(SOURCE_DIR "/content/cards").Read("cards.json").value());
    size_t upgraded = 0;
    for (const engine::Json& source : list["cards"]) {
        std::string text;
        // Looks a field up in the source card first and in the list's defaults second. A card
        // without its own catalogue entry uses its id there, not a default.
        const auto value = [&](const engine::Json& field) {
            const std::string name = field.TextOr("");
            if (name == "catalogue" && !source.Has(name)) return source["id"].TextOr("");
            return source.Has(name) ? source[name].TextOr("") : list["defaults"][name].TextOr("");
        };
        for (const engine::Json& field : list["fields"]) text += value(field) + "|";
        // The upgraded fields are appended only for cards that have an upgraded text, so that
        // HasUpgradeData can be compared with the source below.
        if (source.Has("upgradedText"))
            for (const engine::Json& field : list["upgradedFields"]) text += value(field) + "|";
        // Each field was followed by a separator. The last one must go, or the record would end
        // with an additional empty field.
        text.pop_back();

        const ServerCard card(TextNode(text));
        SCOPED_TRACE(text);
        EXPECT_EQ(card.CardID, source["id"].Int());
        EXPECT_EQ(card.Name, source["name"].TextOr(""));
        EXPECT_EQ(card.NameShort(), card.Name);
        EXPECT_EQ(card.Rarity, source["rarity"].Int());
        EXPECT_EQ(card.Number, source["number"].Int());
        EXPECT_EQ(card.HasUpgradeData, source.Has("upgradedText"));
        EXPECT_EQ(card.UpgText, source["upgradedText"].TextOr(""));
        EXPECT_EQ(card.IsRealCardType(), source["type"].View() != "i") << "innate ones belong to a creature";
        EXPECT_NE(card.SubType, CardSubType::NA);
        EXPECT_NE(card.Class, HeroClass::None);
        upgraded += card.HasUpgradeData;
    }
    // The checks above sit inside a loop and would pass on an empty list. These two lower bounds
    // make sure that enough cards, and enough upgraded ones, were really read.
    EXPECT_GE(list["cards"].Size(), 40u);
    EXPECT_GT(upgraded, 10u);
}

TEST_F(CardTest, ACardHasTheValuesOfItsRecord) {
    Read(Card, Bolt);
    EXPECT_EQ(Card.Type, ServerCard::CardType::Ability);
    EXPECT_EQ(Card.MainType, CardMainType::Ability);
    EXPECT_EQ(Card.Class, HeroClass::Mage);
    EXPECT_EQ(Card.Attack, ServerCard::AttackType::Range);
    EXPECT_EQ(Card.Target, ServerCard::TargetType::Enemy);
    EXPECT_TRUE(Card.ScopeNeg);
    EXPECT_FALSE(Card.ScopePos);
    EXPECT_EQ(Card.InPlayTargetID, -1);
    EXPECT_EQ(Card.ServerNumber, 4);
    EXPECT_EQ(Card.NumberUpgraded, 1);
    EXPECT_TRUE(Card.IsFree());
    EXPECT_EQ(Card.Price(), -1);
    EXPECT_EQ(Card.UpgAttackValue, 7);

    // Places count from 0, and those not given keep Bolt's values. The name holds a backslash and
    // an "n", which reading turns into a line break: NameSafe drops it along with the space and
    // the "!", while NameShort puts a space in its stead.
    Read(Card, BoltWith({{2, "Big\\nBolt 2!"},
                         {3, "u"},
                         {8, "-1"},
                         {9, "3"},
                         {18, "G17"},
                         {21, "n"},
                         {27, "6"},
                         {29, "G"},
                         {30, "25"}}));
    EXPECT_EQ(Card.Name, "Big\nBolt 2!");
    EXPECT_EQ(Card.NameSafe(), "BigBolt2");
    EXPECT_EQ(Card.NameShort(), "Big Bolt 2!");
    EXPECT_EQ(Card.Type, ServerCard::CardType::Ability);
    EXPECT_TRUE(Card.IsUpgrade);
    EXPECT_TRUE(Card.IsJunk);
    EXPECT_EQ(Card.Rarity, 0);
    EXPECT_TRUE(Card.ScopePos && Card.ScopeNeg);
    EXPECT_EQ(Card.InPlayTargetUserID, 17);
    EXPECT_EQ(Card.InPlayTargetID, -1);
    EXPECT_EQ(Card.ExpireCountTotal, -2);
    // The card was read before with number 4 and now gets 6 from place 27, so the old number is
    // the one of the earlier read.
    EXPECT_EQ(Card.ServerOldNumber, 4);
    EXPECT_EQ(Card.Price(), 25);
    EXPECT_EQ(Card.PriceGems, 25);

    // With onlyBaseData the 9 at place 27 is ignored and the 6 of the previous read stays.
    Read(Card, BoltWith({{27, "9"}}), {"onlyBaseData"});
    EXPECT_EQ(Card.Number, 6);
    Read(Card, BoltWith({{3, "g"}, {15, "150"}}));
    EXPECT_EQ(Card.TextNumberValue, 150);
    // Letters outside ASCII survive in NameSafe, while the degree sign, the dash and the spaces
    // are dropped.
    Read(Card, BoltWith({{2, "Éclair n°2 — Ж"}}));
    EXPECT_EQ(Card.NameSafe(), "Éclairn2Ж");
    // If one upgraded value is missing, the others are ignored.
    Read(Card, std::string(Bolt, std::string_view(Bolt).rfind('|')));
    EXPECT_FALSE(Card.HasUpgradeData);
}

TEST_F(CardTest, ModifiersTellHowACardIsPlayed) {
    // Modifiers are split at ";" and then at "=". Known keys such as r go to fields of their own
    // and are not found by HasMod, whereas the unknown xy stays available as text. The entry a=b=c
    // has two equals signs and yields "0" instead of a value.
    Read(Card, BoltWith({{17, "ratk;r=2;xy=5;a=b=c;re=st;sr=001,003;tt=4,5;d=-1"}}));
    EXPECT_TRUE(Card.PlayReqAttack);
    EXPECT_EQ(Card.PlayRange, 2);
    EXPECT_EQ(Card.GetMod("xy"), "5");
    EXPECT_EQ(Card.GetMod("a"), "0");
    EXPECT_FALSE(Card.HasMod("r"));
    EXPECT_EQ(Card.PlayRequireEffect, HeroEffect::Stealth);
    EXPECT_TRUE(Card.PlaySpecialRules.contains("003"));
    EXPECT_EQ(Card.PlayToolTips, (std::vector{4, 5}));
    EXPECT_EQ(Card.PlayDiscardHandSizeReq(), 2);

    // This copy takes over the modifiers but not the number of cards owned, which starts at 0.
    ServerCard copy(Card, false);
    EXPECT_TRUE(copy.PlayReqAttack);
    EXPECT_TRUE(copy.HasMod("xy"));
    EXPECT_EQ(copy.Number, 0);
    // A new read starts the modifiers afresh: nothing of the former list remains, and an r without
    // a value means range 0.
    Read(Card, BoltWith({{17, "r"}}));
    EXPECT_EQ(Card.PlayRange, 0);
    EXPECT_FALSE(Card.PlayReqAttack || Card.HasMod("xy"));
    EXPECT_TRUE(Card.PlayToolTips.empty());
}

TEST_F(CardTest, AnUnreadableFieldIsLoggedAndLaterFieldsKeepTheirOldValues) {
    Read(Card, Bolt);
    // Place 0 comes before each bad field and is taken over as 102. Place 28 comes after all of
    // them, so its 3 must not arrive and NumberUpgraded stays at Bolt's 1.
    for (const auto& [place, value] : std::map<size_t, std::string>{
             {1, ""}, {3, "zz"}, {12, "Bite"}, {14, "9"}, {17, "r=two"}, {27, "many"}}) {
        ExpectedLog::AllowExceptions(1);
        Read(Card, BoltWith({{0, "102"}, {place, value}, {28, "3"}}));
        EXPECT_EQ(Card.CardID, 102) << place;
        EXPECT_EQ(Card.Number, 4) << place;
        EXPECT_EQ(Card.NumberUpgraded, 1) << place;
    }
    for (const char* text : {"", "5|6", "101|101|Bolt|a|a|ab|0|bolt"}) {
        ExpectedLog::AllowExceptions(1);
        Read(Card, text);
    }
    // Six records with one bad field and three that end too early make 9 failures, one log entry
    // for each read.
    EXPECT_EQ(ExpectedLog::Count("CARD READ FAILED: "), 9);
    EXPECT_EQ(Card.Number, 4);
}

TEST_F(CardTest, InBattlesCardsComeFromTheCatalogue) {
    ServerCard::ReadStandardCards(engine::Json::Parse(R"([")" + BoltWith({{21, "3"}}) + R"("])"));
    // A record of three fields is the battle form: the card's own id, the id in the catalogue and
    // the target.
    Read(Card, "12|101|42");
    EXPECT_EQ(Card.Name, "Bolt");
    EXPECT_EQ(Card.CardID, 12);
    EXPECT_EQ(Card.RealCardID, 101);
    EXPECT_EQ(Card.InPlayTargetID, 42);
    // Id 999 is not in the catalogue, so the name from the read before stays, but the card's id is
    // still replaced. The empty target becomes -1.
    Read(Card, "13|999|");
    EXPECT_EQ(Card.Name, "Bolt");
    EXPECT_EQ(Card.CardID, 13);
    EXPECT_EQ(Card.InPlayTargetID, -1);
    const ServerCard played(101, 14, 7);
    EXPECT_EQ(played.ExpireCount, 3);
    EXPECT_EQ(played.InPlayTargetID, 7);
}

TEST_F(CardTest, TheKeyOfACardsPictureStaysWhenItsRecordChanges) {
    Read(Card, Bolt);
    EXPECT_EQ(Card.Hash(), "Bo2046486866");
    Card.ShowUpgradedIfAny = true;
    EXPECT_EQ(Card.Hash(), "Bo1024154194");
    // ShowUpgradedIfAny is still true here. With no upgraded copies left the key falls back to the
    // plain one, and the changed name has no influence on it.
    Card.NumberUpgraded = 0;
    Read(Card, BoltWith({{2, "Changed"}, {28, "0"}}));
    EXPECT_EQ(Card.Hash(), "Bo2046486866");
    EXPECT_NE(ServerCard(Card, true).Hash(), Card.Hash());
}

TEST_F(CardTest, ThePriceOfPlayingDependsOnTheHero) {
    struct Board : RunningBattle {
        std::optional<SelectedHero> SelectedOwnHero() override { return Hero; }
        std::optional<SelectedHero> Hero{};
    } board;
    // The board is a local object registered globally, so it has to be unregistered at the end of
    // the test, before it is destroyed.
    RunningBattle::Use(&board);
    Read(Card, Bolt);
    EXPECT_EQ(Card.PowerActual(), 3);
    // A hero of the card's class adds its PowerCost to the price: 3 - 1 = 2. With -5 the sum would
    // be -2 and is raised to 0. A Rogue leaves the Mage card at 3 until the card's class is All. A
    // Power of -1 is returned as it is, not raised to 0.
    board.Hero = {11, HeroClass::Mage, -1};
    EXPECT_EQ(Card.PowerActual(), 2);
    board.Hero->PowerCost = -5;
    EXPECT_EQ(Card.PowerActual(), 0);
    board.Hero->Class = HeroClass::Rogue;
    EXPECT_EQ(Card.PowerActual(), 3);
    Card.Class = HeroClass::All;
    EXPECT_EQ(Card.PowerActual(), 0);
    Card.Power = -1;
    EXPECT_EQ(Card.PowerActual(), -1);
    RunningBattle::Use(nullptr);
}

TEST_F(CardTest, FiltersKnowCardsByTextAndModifiers) {
    Read(Card, BoltWith({{15, "Remove one enemy card. A CRITICAL hit."}, {17, "ar=2"}}));
    EXPECT_FALSE(Card.HasCardFilterTag(CardFilterType::Remove));
    // Reading a card does not set its tags, so this call has to come before any filtering. Upper
    // and lower case make no difference in the text, and Armor comes from the ar modifier.
    Card.InitFilterTags();
    std::vector<CardFilterType> tags;
    for (const CardFilterType tag : engine::EnumValues<CardFilterType>())
        if (Card.HasCardFilterTag(tag)) tags.push_back(tag);
    EXPECT_EQ(tags, (std::vector{CardFilterType::Armor, CardFilterType::Critical, CardFilterType::Remove}));
}

TEST_F(CardTest, CardsAreSortedByTypeClassOrRarity) {
    using Type = ServerCard::CardType;
    const auto card = [](const char* name, Type type, HeroClass heroClass, int rarity) {
        auto made = std::make_shared<ServerCard>(type);
        made->Name = name;
        made->Class = heroClass;
        made->Rarity = rarity;
        return made;
    };
    const RecordList<ServerCard> cards{
        card("b", Type::Ability, HeroClass::Mage, 0), card("", Type::IAP, HeroClass::Archer, 4),
        card("A", Type::Consumable, HeroClass::Mage, 0), card("", Type::Gold, HeroClass::None, 4)};
    // Sorts positions instead of cards, so that the result can be written as numbers. A negative
    // comparison means "comes first", and the stable sort leaves equal cards in list order.
    const auto order = [&](int (*compare)(const ServerCard&, const ServerCard&)) {
        std::vector<size_t> places{0, 1, 2, 3};
        std::stable_sort(places.begin(), places.end(),
                         [&](size_t a, size_t b) { return compare(*cards[a], *cards[b]) < 0; });
        return places;
    };
    EXPECT_EQ(order(ServerCard::CompareByType), (std::vector<size_t>{3, 2, 0, 1}));
    // Cards 2 and 0 are both Mage, so their names decide: "A" before "b".
    EXPECT_EQ(order(ServerCard::CompareByClass), (std::vector<size_t>{3, 1, 2, 0}));
    // Higher rarities come first, and the names decide again between 2 and 0.
    EXPECT_EQ(order(ServerCard::CompareByRarity), (std::vector<size_t>{1, 3, 2, 0}));
}

TEST_F(CardTest, ACardReadAgainReplacesTheOneInTheCatalogue) {
    const auto list = [](const std::string& text) { return "[\"" + text + "\"]"; };
    ExpectedLog::AllowExceptions(1);
    // The outer list holds one list per kind, heal and then power. The broken record costs one
    // logged exception but does not stop the rest, and the second record with id 101 replaces
    // "Old" instead of adding a card.
    ServerCard::ReadConsumableCards(engine::Json::Parse("[[\"" + BoltWith({{2, "Old"}}) + "\",\"broken\",\"" +
                                                        Bolt + "\"]," + list(Bolt) + "]"));
    ASSERT_EQ(ServerCard::getConsumableCards("heal")->size(), 1u);
    EXPECT_EQ(ServerCard::getConsumableCards("heal")->Get(101)->Name, "Bolt");
    EXPECT_EQ(ServerCard::getConsumableCards("power")->size(), 1u);
    EXPECT_FALSE(ServerCard::getConsumableCards("other"));
}

}  // namespace
