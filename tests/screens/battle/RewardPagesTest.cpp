/*
 * Plays reward claims, written as JSON, through the battle summary and reads from its widgets what
 * the player would see. The tests share the fixture's Campaign, Game and Summary: balances and
 * game type are set first, Show then hands over the claim, and Frames and Tap move the pages on.
 * Where a test sets a balance, that amount already contains the rewards of the claim. Some tests
 * call the summary directly instead, to give it another claim or to show the same one again while
 * the scene stays loaded.
 */
#include "SummaryTest.h"
#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "foundation/look/CardConfig.h"
#include "gui/boxes/PopupAnimText.h"
#include "gui/counters/GUICounter.h"
#include "gui/counters/InfoBarCampaign.h"
#include "screens/battle/rewards/HeroCounter.h"
#include "screens/battle/rewards/PanelGauntlet.h"
#include "screens/battle/rewards/PanelHeroXP.h"
#include "screens/battle/rewards/PanelLoot.h"
#include "screens/battle/rewards/WarCounter.h"

using RewardPagesTest = SummaryTest;

TEST_F(RewardPagesTest, PlacesDependOnTheNumberOfHeroesAndOnlyANewLevelWaitsForATap) {
    auto& page = dynamic_cast<PanelHeroXP&>(*Summary->PanelHeroXP);
    // Gives one letter for each place, in the order of ModelDisplayPoints, so "-x-" is the middle
    // one of three alone. One hero stands in the middle, two take the outer places.
    const auto places = [&] {
        std::string shown;
        for (const auto& place : page.ModelDisplayPoints) shown += place->Host().IsActive() ? 'x' : '-';
        return shown;
    };
    // The fixture sets the tiers to 100, 250 and 450. The 90 and 300 of this hero lie on either
    // side of the first two, while the 0 and 5 of the heroes below stay under the first tier, so
    // nothing there has to wait for a tap.
    Show(R"({"noLootScreen":1,"xp":[{"h":"1|1|1|3|90|300|0|0|0|0|0","c":[)" + Card() + "," + Card() + "]}]}");
    EXPECT_EQ(places(), "-x-");
    Frames(150);
    EXPECT_FALSE(IsDone());
    EXPECT_TRUE(Summary->LabelClickToContinue->IsActive());
    // The claim lists two cards for this hero, yet a single one may lie on the anchor.
    EXPECT_EQ(page.ModelDisplayPoints[1]->CardAnchor->GetAllBelow<GUICard>().size(), 1u) << "for two levels";
    Tap({960, 540});
    EXPECT_TRUE(IsDone());

    // The summary is already on the screen, so the second claim goes in without Show. Its empty
    // callback leaves Seen as it is.
    Summary->SetRewardsJSON(
        {}, engine::Json::Parse(
                R"({"noLootScreen":1,"xp":[{"h":"1|1|1|1|0|5|0|0|0|0|0"},{"h":"2|2|1|1|0|5|0|0|0|0|0"}]})"));
    Summary->ShowRewards();
    Frames(10);
    EXPECT_EQ(places(), "x-x");
    Frames(100);
    EXPECT_TRUE(IsDone()) << "without a tap";
}

TEST_F(RewardPagesTest, TheLockedCardOpensWithPremiumOnly) {
    // The closing brace is left off, so that the second use can add "l":1 and become the locked
    // card while the first stays a plain one.
    const std::string card = R"({"t":"card","d":)" + Card();
    Show(R"({"rws":{"std":[)" + card + "}," + card + R"(,"l":1}]}})");
    PanelLoot& loot = *Summary->PanelLoot;
    EXPECT_EQ(Summary->GetGameIDForPremium(), 41);
    GUICard& locked = *loot.AnchorRewards[1]->GetBelow<GUICard>();
    EXPECT_EQ(locked.NumberDeck->Text(), "x 4");
    EXPECT_TRUE(locked.NumberDeck->Host().IsActive());
    Frames(60, 0.1);
    bool isAsked = false;
    // The popup need not be there in each frame, so 40 frames are sampled and one sighting is
    // enough.
    for (int i = 0; i < 40; ++i, Frames(1, 0.1)) isAsked |= loot.Host().GetBelow<PopupAnimText>() != nullptr;
    EXPECT_TRUE(isAsked) << "as long as they lie there";
    // This tap does not bring up the information about the lock yet; the next one does, and the
    // locked card then has the red shade.
    Tap({960, 540});
    EXPECT_FALSE(loot.LockInformation->IsActive());
    Tap({960, 540});
    EXPECT_TRUE(loot.LockInformation->IsActive());
    EXPECT_EQ(locked.CardBackground->Color(), CardConfig::Instance->ShadeRedColor);
    Frames(5);
    EXPECT_TRUE(IsDone());
    // Buying takes back both marks of the lock: the information goes and the card's background
    // returns to white.
    loot.BuyPremium();
    EXPECT_FALSE(loot.LockInformation->IsActive());
    EXPECT_EQ(locked.CardBackground->Color(), engine::Color::White());
}

TEST_F(RewardPagesTest, BuyingPremiumInTheShopOpensTheLockedCard) {
    Show(R"({"rws":{"std":[{"t":"card","d":)" + Card() + R"(,"l":1}]}})");
    // Another screen takes the place of the summary while its card is still locked, as on a visit
    // to the shop.
    engine::Object::FindActive("MainGUI")->Get<GUIScreen>()->Show();
    Frames(15);
    EXPECT_EQ(Summary->GetGameIDForPremium(), 41) << "it lies there face down";
    Campaign->IsPremium = true;
    // The summary's own Show, not the fixture's, because the claim must stay the one from above.
    // Premium has changed since it was handed over, so the page has to look at it again.
    Summary->Show();
    Frames(20);
    Tap({960, 540});
    EXPECT_TRUE(Summary->PanelLoot->Host().IsActiveInTree());
    EXPECT_FALSE(Summary->PanelLoot->LockInformation->IsActive());
}

TEST_F(RewardPagesTest, ARaidPaysWarTokensAndTellsBothRanks) {
    Game->Type = GameType::Duel;
    Campaign->GoldWar = 400;
    // One rank stays at 15, the other goes from 9 to 1200. The second name is a markup tag, to
    // prove that a name is shown letter by letter.
    Show(R"({"sg":5,"r":{"main":{"v":350}},"war":{"me":{"n":"Ann","old":15,"new":15,"scm":0},)"
         R"("op":{"n":"<b>","old":9,"new":1200,"scm":4}}})");
    Frames(60);
    EXPECT_EQ(InfoBarCampaign::Instance->WarCounter->Value(), 400) << "the balance has them already";
    EXPECT_EQ(InfoBarCampaign::Instance->GoldCounter->Value(), 5);
    const WarCounter &own = *Summary->PanelLoot->WarCounterOwn,
                     &foe = *Summary->PanelLoot->WarCounterOpponent;
    EXPECT_EQ(own.RankTitleLabel->Text(), "Rank");
    // An unchanged rank keeps the plain title and has no plus sign. The changed one gets the other
    // title, a dot between the thousands and no difference beside it.
    EXPECT_EQ(own.RankDifLabel->Text().find('+'), std::string::npos);
    EXPECT_EQ(foe.RankTitleLabel->Text(), "New Rank");
    EXPECT_EQ(foe.RankLabel->Text(), "1.200");
    EXPECT_FALSE(foe.RankDifLabel->Host().IsActive());
    EXPECT_FALSE(foe.UsernameLabel->Markup()) << "players choose their names";
}

TEST_F(RewardPagesTest, EveryCurrencyIsCountedOntoItsOldBalance) {
    // Written as the old balance plus each reward: gold 100 + 20 + 50 = 170, gems 30 + 10 + 4 = 44
    // with the 4 from the chest, war gold 400 + 40 = 440. The counters have to begin at the first
    // number of each sum and end at its total.
    Campaign->Gold = 100 + 20 + 50;
    Campaign->Gold2 = 30 + 10 + 4;
    Campaign->GoldWar = 400 + 40;
    Show(R"({"sg":100,"rws":{"main":{"v":20},"chests":[{"m":"chest","l":{"t":"gems","v":4}}],"area":[)"
         R"({"t":"gold","v":50},{"t":"gems","v":10},{"t":"goldw","v":40}]}})");
    const InfoBarCampaign& bar = *InfoBarCampaign::Instance;
    const auto shown = [&] {
        return std::array{bar.GoldCounter->Value(), bar.GemCounter->Value(), bar.WarCounter->Value()};
    };
    EXPECT_EQ(shown(), (std::array{100, 30, 400}));
    TapOn(60);
    // The summary can be complete before the counters stand still, so they get some more frames.
    Frames(30);
    EXPECT_EQ(shown(), (std::array{170, 44, 440}));
}

TEST_F(RewardPagesTest, LootIsNoWiderThanTheScreen) {
    // A screen of 4:3 is narrower than the 16:9 of the fixture, so the row of loot has to shrink
    // to fit.
    engine::Screen::Set({960, 720}, 160);
    const std::string card = R"({"t":"card","d":)" + Card() + "}",
                      resource = R"({"t":"res","d":)" + Card() + "}";
    Show(R"({"rws":{"main":{"v":90},"std":[)" + card + "," + card + R"(],"res":[)" + resource + "," +
         resource + "," + resource + "]}}");
    PanelLoot& loot = *Summary->PanelLoot;
    // The preferred width is in the row's own units, before its scale. The upper bound keeps the
    // row inside the page, the lower one keeps it from shrinking more than it must.
    const float width = loot.LootRow->PreferredWidth() * loot.LootRow->Host().Transform().LocalScale().x;
    EXPECT_LE(width, loot.Host().Rect()->Size().x);
    EXPECT_GT(width, 0.9F * loot.Host().Rect()->Size().x);
}

TEST_F(RewardPagesTest, TheQuestPopupStandsAboveTwoRowsOfCards) {
    // A card under "std" and gold under "area" give the two rows that leave the popup the least
    // room.
    Show(R"({"rws":{"main":{"v":90},"std":[{"t":"card","d":)" + Card() +
         R"(}],"area":[{"t":"gold","v":50}]}})");
    TapOn(60);
    engine::Prototype::Enter(
        engine::Build(engine::ParseNode(
            R"(<scene><use template="screens/flow/view/QuestPopup" name="Quest"/></scene>)", "test.xml")),
        engine::Object::FindActive("Canvas"), true);
    // The cards of the loot are tilted by up to 5 degrees.
    engine::Object& place = *Summary->PanelLoot->AnchorRewards[0];
    // Turned to the full 5 degrees, the card has its upper right corner at its highest, so the
    // check does not hang on the tilt it happened to get.
    place.Transform().SetLocalAngles({0, 0, 5});
    Frames(3);
    // The part is a fraction of the widget's size: {0, 0} is the lower left corner, {1, 1} the
    // upper right one.
    const auto corner = [](const engine::Object& widget, glm::vec2 part) {
        const engine::Rect area = widget.Rect()->Local();
        return widget.Transform().ToWorld({area.Min + area.Size * part, 0});
    };
    const engine::Object& quest = *engine::Object::FindActive("Quest");
    EXPECT_LE(corner(place.GetBelow<GUICard>()->CardAnimator->Host(), {1, 1}).y, corner(quest, {0, 0}).y);
}

TEST_F(RewardPagesTest, RewardCardsOfTheGauntletLieInOneRow) {
    auto& page = dynamic_cast<PanelGauntlet&>(*Summary->PanelGauntlet);
    page.RewardCardWidth = 200;
    page.RewardCardSpacing = 50;
    const float room = page.RewardCardsContainer->Rect()->Size().x;
    for (const int count : {2, 8}) {
        std::string rewards;
        for (int i = 0; i < count; ++i) rewards += std::string(i ? "," : "") + R"({"t":"gold","v":5})";
        Summary->SetRewardsJSON({}, engine::Json::Parse(R"({"plg":{"WV":{"rws":[)" + rewards + "]}}}"));
        // The second round replaces the rewards of a screen that is already up. Its count of 8
        // also proves that the two cards of the first round are gone, as 10 would be found
        // otherwise.
        if (count == 2) Summary->Show();
        Summary->ShowRewards();
        Frames(60);
        const auto cards = page.RewardCardsContainer->GetAllBelow<GUICard>();
        ASSERT_EQ(cards.size(), static_cast<size_t>(count));
        const auto at = [&](size_t i) { return cards[i]->Host().Rect()->AnchoredPosition().x; };
        // A card of 200 and a gap of 50 make a step of 250. Eight cards would need 2000 that way,
        // so in a narrower container the step falls to an eighth of its width.
        EXPECT_NEAR(at(1) - at(0), std::min(250.0F, room / static_cast<float>(count)), 0.1F);
        // The first and the last card are equally far from the middle, so the row is centred.
        EXPECT_NEAR(at(0), -at(cards.size() - 1), 0.1F);
    }
}
