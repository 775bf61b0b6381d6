/*
 * Checks that the server's short codes become the right enum values: letter case counts, and an
 * unknown code gives NA, None or an empty result.
 */
#include "state/codes/ServerConst.h"

#include <gtest/gtest.h>

namespace {

TEST(Codes, CodesOfTheServerBecomeTypes) {
    using namespace ServerConst;
    EXPECT_EQ(ToCardType("w"), CardMainType::War);
    EXPECT_EQ(ToCardType("W"), CardMainType::NA);
    EXPECT_EQ(ToCardType(""), CardMainType::NA);
    EXPECT_EQ(ToCardSubType("gi"), CardSubType::GInstant);
    EXPECT_EQ(ToCardSubType("gem"), CardSubType::NA);
    EXPECT_EQ(ToHeroClass("Mage"), HeroClass::Mage);
    EXPECT_EQ(ToHeroClass('M'), HeroClass::None);
    // In these codes "gold" stands for gems, while ordinary gold has "c".
    EXPECT_EQ(ToMoneyType("gold"), MoneyType::Gem);
    EXPECT_EQ(ToMoneyType("c"), MoneyType::Gold);
    // The overload for one character does not know this code, unlike the one for strings.
    EXPECT_EQ(ToMoneyType('c'), MoneyType::None);
    EXPECT_EQ(ToOldCardType("Banner"), DetailedCardType::WarBanner);
    EXPECT_EQ(Short2CardType("cr"), DetailedCardType::Crate);
    EXPECT_FALSE(Short2CardType(""));
    EXPECT_LT(TypeSortOrder(DetailedCardType::Merchant), TypeSortOrder(DetailedCardType::Gold));
    EXPECT_GT(TypeSortOrder(DetailedCardType::IAP), TypeSortOrder(DetailedCardType::Pack));
}

}  // namespace
