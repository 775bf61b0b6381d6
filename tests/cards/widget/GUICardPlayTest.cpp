/*
 * Asks a card whether a hero may play it, and checks which message refuses, which hint warns and
 * how the cost badge looks. Hero, Table and Battle answer the card's questions from plain fields
 * that the tests set. SetUp puts the table and the battle in use before it makes the card, Answer
 * calls CanPlay and returns its message, and ExpectSteps mends one broken rule after another, so
 * that the order of the steps is the order in which the rules are checked.
 */
#include "cards/CardPlayer.h"
#include "cards/CardTable.h"
#include "cards/widget/GUICard.h"
#include "state/cards/ServerCard.h"
#include "state/upward/RunningBattle.h"
#include "support/UiTest.h"

#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

namespace {

struct Hero : CardPlayer {
    State Is{};
    std::map<HeroEffect, int> Effects{};
    bool HasCard = false;
    State ForCards() const override { return Is; }
    bool HasEffect(HeroEffect effect) const override { return Effects.contains(effect); }
    // -1 stands for a missing effect, but tests also store -1 as the value of a present one, so
    // only HasEffect can tell the two apart.
    int32_t GetEffect(HeroEffect effect) const override {
        const auto found = Effects.find(effect);
        return found == Effects.end() ? -1 : found->second;
    }
    bool HasRealCard(int32_t) const override { return HasCard; }
};
struct Table : CardTable {
    int32_t Hand = 0;
    bool HasEnemies = false;
    int32_t HandSize() const override { return Hand; }
    bool HitsAnybody(const CardPlayer&, const ServerCard&) const override { return HasEnemies; }
};
struct Battle : RunningBattle {
    int32_t PowerCost = 0;
    std::optional<SelectedHero> SelectedOwnHero() override {
        return SelectedHero{.Class = HeroClass::Fighter, .PowerCost = PowerCost};
    }
};

class GUICardPlayTest : public UiTest {
  protected:
    void SetUp() override {
        UiTest::SetUp();
        CardTable::Use(&Cards);
        RunningBattle::Use(&Fight);
        Card = engine::Copy(engine::Template("cards/widget/GUICard"), &Load("")).Get<GUICard>();
        Card->Card = std::make_shared<ServerCard>();
    }
    void TearDown() override {
        // Both are members of the fixture and must be out of use before they die with it.
        CardTable::Forget(Cards);
        RunningBattle::Forget(Fight);
        UiTest::TearDown();
    }
    std::string Answer() {
        std::string message;
        const bool canPlay = Card->CanPlay(&Player, false, message);
        // A refusal has to give a reason, and a card that can be played must give none.
        EXPECT_EQ(canPlay, message.empty());
        return message;
    }
    // At first every rule is broken; each step mends the one that the message names.
    using Steps = std::vector<std::pair<std::string, std::function<void()>>>;
    void ExpectSteps(const Steps& steps) {
        for (const auto& [message, mend] : steps) {
            EXPECT_EQ(Answer(), message);
            mend();
        }
        // After the last step nothing may be left to refuse the card, which shows that the steps
        // named every rule it broke.
        EXPECT_EQ(Answer(), "");
    }

    Hero Player{};
    Table Cards{};
    Battle Fight{};
    engine::Ref<GUICard> Card{};
};

TEST_F(GUICardPlayTest, AnAttackIsRefusedForTheFirstReasonThatApplies) {
    ServerCard& card = *Card->Card;
    card.MainType = CardMainType::Ability;
    card.Class = HeroClass::Mage;
    card.Rarity = 3;
    card.Power = 4;
    card.PlayDiscard = 1;
    card.Attack = ServerCard::AttackType::Range;
    card.PlayRequireEffect = HeroEffect::Stealth;
    card.PlayReqMove = true;  // has no effect on attacks
    // Two rules share one message: the effect CannotPlayCards is asked first, and PlayCardAllowed
    // only after class and life. NoPlayRarity 3 forbids rarity 3 and lets rarity 2 pass.
    Player.Effects = {{HeroEffect::CannotPlayCards, -1}, {HeroEffect::NoPlayRarity, 3}};
    // This refuses cards that the hero plays on himself, but no attack.
    Player.HasCard = true;
    ExpectSteps({
        {"Select a hero to play card", [&] { Player.Is.IsAlly = true; }},
        {"Hero cannot play cards", [&] { Player.Effects.erase(HeroEffect::CannotPlayCards); }},
        {"Card is Mage only", [&] { card.Class = HeroClass::All; }},
        {"Hero is dead", [&] { Player.Is.Life = 1; }},
        {"Hero cannot play cards", [&] { Player.Is.PlayCardAllowed = true; }},
        {"Hero cannot play Epic cards", [&] { card.Rarity = 2; }},
        {"Not enough mana", [&] { Player.Is.Power = 4; }},
        {"Too few cards in hand", [&] { Cards.Hand = 2; }},
        {"No attacks left", [&] { Player.Is.CanAttack = true; }},
        {"Requires Stealth", [&] { Player.Effects[HeroEffect::Stealth] = -1; }},
        {"Hero has no ranged attack", [&] { Player.Is.Range = 2; }},
    });
}

TEST_F(GUICardPlayTest, AnAttackThatSeemsToMissCanStillBePlayed) {
    using enum ServerCard::AttackType;
    Card->Card->Class = HeroClass::All;
    Player.Is = {.IsAlly = true, .PlayCardAllowed = true, .CanAttack = true, .Life = 1, .Range = 2};
    const struct {
        ServerCard::AttackType Attack;
        bool HasEnemies;
        std::string Hint;
    } cases[]{{MeleeAll, false, "No adjacent targets"},
              {RangeAll, false, "No targets in range"},
              {RangeAll, true, ""},
              {Range, false, ""},
              {No, false, ""}};
    for (const auto& card : cases) {
        Card->Card->Attack = card.Attack;
        Cards.HasEnemies = card.HasEnemies;
        // CanPlay stays silent even without a target; only WhyInVain warns, and only for the two
        // attacks on all. A plain Range attack gets no hint.
        EXPECT_EQ(Answer(), "");
        EXPECT_EQ(GUICard::WhyInVain(*Card->Card, Player), card.Hint);
    }
}

TEST_F(GUICardPlayTest, CardsThatAHeroPlaysOnHimselfHaveTheirOwnRules) {
    ServerCard& card = *Card->Card;
    card.Class = HeroClass::Fighter;
    card.MainType = CardMainType::Consumable;  // NoPlayRarity concerns only abilities
    card.PlayReqAttack = card.PlayReqMove = card.PlayReqSprint = true;
    Player.Is = {.IsAlly = true, .PlayCardAllowed = true, .Class = HeroClass::Fighter, .Life = 5};
    // The value of CannotMove is 0 here: its presence counts, not its number.
    Player.Effects = {{HeroEffect::CannotMove, 0}, {HeroEffect::NoPlayRarity, 0}};
    Player.HasCard = true;
    card.Target = ServerCard::TargetType::Ally;
    // With an ally as target none of the rules below applies; the same card with target Self meets
    // all of them in turn.
    EXPECT_EQ(Answer(), "");
    card.Target = ServerCard::TargetType::Self;
    ExpectSteps({
        {"Card already on hero", [&] { Player.HasCard = false; }},
        {"No attacks left", [&] { Player.Is.AttacksLeft = 1; }},
        {"Must be used before moving", [&] { Player.Is.CanMove = true; }},
        {"Must be used before sprinting", [&] { Player.Is.CanSprint = true; }},
        {"Hero cannot move", [&] { Player.Effects.erase(HeroEffect::CannotMove); }},
    });
}

TEST_F(GUICardPlayTest, TheBadgeShowsAChangedCostWhetherOrNotTheCardCanBePlayed) {
    Card->Card->Class = HeroClass::All;
    Card->Card->Power = 2;
    Card->CardBackground->SetTint({0.5f, 0.5f, 0.5f, 1});
    const engine::Object& badge = Card->CostCustomContainer->Host();
    std::string message = "kept";
    EXPECT_FALSE(Card->CanPlay(nullptr, false, message));
    EXPECT_FALSE(badge.IsActive());
    // The card costs 2 and the hero adds 1, so the badge shows 3, though Player is no ally and
    // cannot play.
    Fight.PowerCost = 1;
    EXPECT_FALSE(Card->CanPlay(&Player, true, message));
    EXPECT_EQ(message, "kept");
    EXPECT_TRUE(badge.IsActive());
    EXPECT_EQ(Card->CostCustom->Text(), "3");
    EXPECT_EQ(Card->CostCustom->Tint(), engine::Color::White()) << "the button fades both";
    // Enabled, the badge stays white on the grey card; disabled, it takes the grey of the
    // background itself.
    Card->SetEnabled(false);
    Card->CanPlay(nullptr, false, message);
    EXPECT_EQ(Card->CostCustom->Tint(), Card->CardBackground->Tint());
}

}  // namespace
