/*
 * Checks what a card's face shows, mostly on the plain data that CardFace::Of returns, without
 * drawing anything. Cards come from a base record with some fields replaced, or are made by type.
 * Two tests go further and put cards on real objects, to see that nothing remains of the card
 * before and that an empty place looks right. SetUp enters the configuration first, as the tests
 * use the sprites held in GameConfig and CardConfig.
 */
#include "cards/AllCards.h"
#include "cards/face/CardFace.h"
#include "cards/face/GUICardTemplate.h"
#include "cards/widget/GUICard.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Sprite.h"
#include "foundation/look/CardConfig.h"
#include "foundation/look/GameConfig.h"
#include "support/UiTest.h"

namespace {

class CardFaceTest : public UiTest {
  protected:
    void SetUp() override {
        UiTest::SetUp();
        engine::Prototype::Enter(
            engine::Build(engine::ParseNode("<scene><use template=\"config/All\"/></scene>", "test.xml")),
            nullptr, true);
    }
    // The keys are positions in the card's record and the values are the new texts; an empty map
    // leaves the base card as it is.
    static CardFace Picture(const std::map<size_t, std::string>& changes, bool upgraded = false) {
        return CardFace::Of(ServerCard(TextNode(BoltWith(changes))), CardFace::For::Picture, upgraded);
    }
    static CardFace Widget(const ServerCard& card) {
        return CardFace::Of(card, CardFace::For::Widget, false);
    }
    // The part is a pointer to a member, so it names a place on the face without needing an object
    // that has it.
    static bool Shows(const CardFace& face, CardFaceParts::ImagePart CardFaceParts::*part) {
        return std::any_of(face.Pictures.begin(), face.Pictures.end(),
                           [&](const auto& picture) { return picture.On == part; });
    }
};

// Everything that can be seen, as text.
std::string Seen(const engine::Object& object) {
    // An inactive object hides all below it, so its children are not visited. What an earlier card
    // left in a hidden part therefore does not count as a difference.
    if (!object.IsActive()) return "";
    const engine::RectTransform& place = *object.Rect();
    std::string seen =
        fmt::format("{} {} {} {} {}\n", object.Name(), place.AnchorMin().x, place.AnchorMax().x,
                    place.AnchoredPosition().x, place.AnchoredPosition().y);
    // Sprites, and materials below, are written as addresses, so two texts can be compared only
    // within one run.
    if (const auto* image = object.Get<engine::Image>())
        seen += fmt::format("{} {} {}\n", fmt::ptr(image->Sprite().get()), engine::Pack(image->Color()),
                            engine::Pack(image->Tint()));
    if (const auto* label = object.Get<engine::Label>())
        seen +=
            fmt::format("{} {} {} {} {}\n", label->Text(), engine::Pack(label->Color()),
                        fmt::ptr(label->Material().get()), label->HasGradient(), label->ParagraphSpacing());
    for (const engine::Object* child : object.Children()) seen += Seen(*child);
    return seen;
}

TEST_F(CardFaceTest, AFaceDependsOnItsCardAlone) {
    // One object shows all the cards in turn, forwards and then backwards. A card in the middle
    // thus follows a different neighbour each time, and whatever that neighbour left visible makes
    // the two texts differ.
    engine::Object& object = engine::Copy(engine::Template("cards/face/GUICardTemplate"), &Load(""));
    auto& shown = *object.Get<GUICardTemplate>();
    const RecordList<ServerCard> cards = MadeCards();
    std::vector<std::string> first;
    for (const auto& card : cards) {
        shown.SetCard(*card);
        first.push_back(Seen(object));
    }
    // The check comes before the decrement, so the body runs from the last index down to 0 and the
    // unsigned counter is not used after it wraps.
    for (size_t i = cards.size(); i-- > 0;) {
        shown.SetCard(*cards[i]);
        EXPECT_EQ(Seen(object), first[i]) << i << " " << cards[i]->Name;
    }
}

TEST_F(CardFaceTest, AnAbilityShowsItsValues) {
    // A number is shown with its sign, but 0 and -2 have signs of their own, and an attack type of
    // "No" leaves the value empty.
    EXPECT_EQ(Picture({{13, "4"}}).AttackValue, "+4");
    EXPECT_EQ(Picture({{13, "0"}}).AttackValue, "-");
    EXPECT_EQ(Picture({{13, "-2"}}).AttackValue, "x");
    EXPECT_EQ(Picture({{12, "No"}}).AttackValue, "");
    EXPECT_EQ(Picture({{10, "0"}}).Cost, "0");
    EXPECT_EQ(Picture({{10, "-1"}}).Cost, "");
    // The stars are one more than the field, so 4 gives 5, while an "sp" card has none whatever
    // its rarity.
    EXPECT_EQ(Picture({{8, "4"}}).Stars, 5);
    EXPECT_EQ(Picture({{5, "sp"}}).Stars, 0);
    // The digits after "ed" count one by one: 14 means elements 1 and 4, not fourteen.
    EXPECT_EQ(Picture({{17, "ed=14;mrk=3"}}).Elements, (std::vector{1, 4}));
    EXPECT_EQ(Picture({{17, "ed=14;mrk=3"}}).StartMarkers, "3");

    const CardFace upgraded = Picture({}, true);
    // Three values in one comparison: cost "2", attack "+7" and the rules text.
    EXPECT_EQ(upgraded.Cost + upgraded.AttackValue + *upgraded.Rules.Text, "2+7Deal 7 damage.");
    ServerCard plain(TextNode(BoltWith({{6, "1"}})));
    // Without upgrade data the cost stays at the base value of 3, even though an upgraded face is
    // asked for.
    plain.HasUpgradeData = false;
    const CardFace unchanged = CardFace::Of(plain, CardFace::For::Picture, true);
    EXPECT_EQ(unchanged.Cost, "3");
    EXPECT_EQ(unchanged.UpgradeFamily, 'A') << "it looks upgraded all the same";
}

TEST_F(CardFaceTest, TheAreaIconDependsOnTheTextOfTheCard) {
    // Gives 0 if the face has no icon for an area attack, 2 if it has the one for radius 2, and 1
    // for any other sprite in that place.
    const auto radius = [](const char* rules) {
        const CardFace face = Picture({{15, rules}});
        for (const auto& picture : face.Pictures)
            if (picture.On == &CardFaceParts::CardIconAreaAttack)
                return picture.Sprite == GameConfig::Instance->IconAreaRadius2 ? 2 : 1;
        return 0;
    };
    // The wording decides: a single adjacent target cancels the icon although "all adjacent"
    // follows, "nearby" outranks "adjacent", and capitals make no difference.
    for (const auto& [rules, expected] : {std::pair("Hit all adjacent enemies.", 1),
                                          {"Hit an adjacent target and all adjacent enemies.", 0},
                                          {"Hits in RADIUS 2.", 2},
                                          {"Hit all nearby and adjacent enemies.", 2},
                                          {"Deal 5 damage.", 0}})
        EXPECT_EQ(radius(rules), expected) << rules;
    // A card that does not attack has its area icon in a different place from the attacking ones.
    EXPECT_TRUE(
        Shows(Picture({{12, "No"}, {15, "Heal all adjacent allies."}}), &CardFaceParts::CardIconArea));
}

TEST_F(CardFaceTest, AGoldCardOnAWidgetShowsItsAmount) {
    auto& pictures = CardConfig::Instance->GoldRewardImages;
    // Three separate sprites, since the loop tells the steps apart by comparing pointers.
    pictures = {std::make_shared<engine::Sprite>(), std::make_shared<engine::Sprite>(),
                std::make_shared<engine::Sprite>()};
    ServerCard gold(DetailedCardType::Gold);
    // The picture changes at 250 and at 750, so each limit is tried from both sides. An amount of
    // 0 shows no text, and thousands are set off by a dot.
    for (const auto& [amount, picture, text] : {std::tuple(0, 0, ""),
                                                {249, 0, "249"},
                                                {250, 1, "250"},
                                                {749, 1, "749"},
                                                {750, 2, "750"},
                                                {1200, 2, "1.200"}}) {
        gold.TextNumberValue = amount;
        const CardFace face = Widget(gold);
        EXPECT_EQ(face.Pictures.back().Sprite, pictures[static_cast<size_t>(picture)]) << amount;
        EXPECT_EQ(face.Rules.Text, text);
    }
    // The card still holds 1200 from the last pass, yet the text is empty for this purpose.
    EXPECT_EQ(CardFace::Of(gold, CardFace::For::Picture, false).Rules.Text, "")
        << "a finished face is for all amounts";
}

TEST_F(CardFaceTest, AWarLevelShowsASlotForEachOfItsPlaces) {
    using enum CardFace::Slot;
    // The slots come in a fixed order, with the banner first. It is there even without field 17,
    // as the third check shows.
    EXPECT_EQ(Picture({{3, "wl"}, {17, "wl=1;wa=1;wg=150"}}).Slots, (std::vector{Banner, Landmark, Ally}));
    EXPECT_EQ(Picture({{3, "wl"}, {17, "wl=1;wa=1;wg=150"}}).WarGold, "+150");
    EXPECT_EQ(Picture({{3, "wl"}}).Slots, std::vector{Banner});
    // With an id of 0 the card is an empty place, which shows what belongs there.
    EXPECT_EQ(Picture({{0, "0"}, {3, "wb"}}).Rules.Text, "<size=+25>War\nBanner</size>");
}

TEST_F(CardFaceTest, AnEmptyEquipmentPlaceShowsItsTextAndGlows) {
    engine::Object& canvas = Load("");
    const auto empty = std::make_shared<ServerCard>(DetailedCardType::EquipmentEmpty);
    empty->Text = "Weapon for 2 hands";
    GUICard* widget = GUICard::InstantiateCardOnObjectAndInit(engine::Template("cards/widget/GUICard"),
                                                              canvas, 200, empty, 0, {}, {});
    // The space after the number becomes a no-break space, while the others stay ordinary, so the
    // shown text is not equal to the card's.
    EXPECT_EQ(widget->CurrentTextContent()->Text->Text(), "Weapon for 2\u00A0hands")
        << "never \"2\" at the end of a line";
    // Nothing here switches the glow on; it has to come from the widget's own initialisation with
    // this card.
    EXPECT_TRUE(widget->Glowing());
}

}  // namespace
