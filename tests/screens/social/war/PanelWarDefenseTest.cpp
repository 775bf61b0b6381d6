/*
 * Checks the defence side of the war screen: choosing a battlefield, filling its places with
 * cards, choosing the deck and claiming rewards. A test clicks in the panel and then looks at the
 * request sent and at the state in War and Campaign. A new deck and a claimed stash show before
 * the server has answered, so a refusal has to take them back. The reward of a defence card waits
 * for the answer instead.
 */
#include "WarScreenTest.h"
#include "cards/filter/ModalCardList.h"
#include "cards/widget/GUICard.h"
#include "gui/counters/GUICounter.h"
#include "screens/shared/PanelRewardOverlay.h"

namespace {

class PanelWarDefenseTest : public WarScreenTest {
  protected:
    // Looked up afresh at each call, so it gives the card that stands there now.
    static GUICard& Ground() { return *Panel().AnchorWarCardLevel->GetBelow<GUICard>(); }
    static GUICard& Place(size_t slot) { return *Panel().AnchorWarCardMods[slot]->GetBelow<GUICard>(); }
    static int Places() {
        return static_cast<int>(std::ranges::count_if(Panel().AnchorWarCardMods,
                                                      [](const auto& anchor) { return anchor->IsActive(); }));
    }
    static GUICard& Choice(int card) {
        for (ListItem* item : ModalCardList::Instance->CardList->GetListItems())
            if (auto* widget = dynamic_cast<GUICard*>(item); widget->Card->CardID == card) return *widget;
        engine::Fail("there is no such card to choose");
    }
    static void Pick(GUICard& place, int card) {
        place.Click();
        Frames(5);
        Choice(card).Click();
        Frames(5);
    }
    void Refuse() { Answer(R"({"error":"WAR","errortext":"no"})"); }
};

TEST_F(PanelWarDefenseTest, AnotherBattlefieldEmptiesItsPlacesAndIsSaved) {
    EXPECT_EQ(Places(), 3);
    EXPECT_EQ(Place(0).Card->CardID, 11);
    EXPECT_EQ(Place(1).Card->Type, DetailedCardType::WarAlly) << "the face of an empty place";
    Pick(Ground(), 40);
    EXPECT_EQ(Sent("a", "war"), nullptr) << "the same again";
    Pick(Ground(), 41);
    EXPECT_EQ(Places(), 1);
    EXPECT_FALSE(Panel().ShadowBottom->IsActive());
    ASSERT_TRUE(Sent("type", "changeDefenseMods"));
    EXPECT_EQ(Sent("a", "war")->QueryValues().Get("levelID"), "41");
    // Nothing but zeros and commas may be in the list: 0,0,0 passes, while a card such as 12 would
    // be found.
    EXPECT_EQ(Sent("a", "war")->QueryValues().Get("modIDs").find_first_not_of("0,"), std::string::npos);
}

TEST_F(PanelWarDefenseTest, ABattlefieldRemembersItsCardsThatThePlayerStillOwns) {
    TellKeep(R"({"wDeck":1,"wLvl":40,"wMods":[11,12,7]})");
    Pick(Ground(), 41);
    TellKeep(R"({"wDeck":1,"wLvl":41,"wMods":[0,0,0]})");
    // The player loses card 12 while battlefield 41 is in use. Going back to 40 leaves a 0 in its
    // place, so card 7 does not move up.
    Campaign->Cards.Get(12)->Number = 0;
    Pick(Ground(), 40);
    EXPECT_EQ(War->DefenseTemp.DefenseModCards, (std::vector<int32_t>{11, 0, 7}));
}

TEST_F(PanelWarDefenseTest, ACardStandsInAsManyPlacesAsThereAreCopies) {
    Own(42, "wl|w|le", "wa=2");
    // Card 12 stands in the first place and there is no copy left for the second. With two copies
    // the same card may be chosen again, giving 12,12,0.
    TellKeep(R"({"wDeck":1,"wLvl":42,"wMods":[12,0,0]})");
    Panel().ShowMain();
    Place(1).Click();
    Frames(5);
    EXPECT_FALSE(Choice(12).Enabled());
    ModalCardList::Instance->ClickScreen();
    Frames(5);
    Campaign->Cards.Get(12)->Number = 2;
    Pick(Place(1), 12);
    EXPECT_EQ(Sent("a", "war")->QueryValues().Get("modIDs"), "12,12,0");
}

TEST_F(PanelWarDefenseTest, ARefusedDefenceDeckIsTakenBackAndAMissingOneShowsAnEmptyPlace) {
    const auto shown = [] { return Panel().DefenseDeckAnchor->GetBelow<DeckSelectItem>(); };
    Panel().ClickDefenseDeck();
    Frames(10);
    ModalRaidsPanel& news = *ModalRaidsPanel::Instance;
    // Opened while a deck is being chosen, to see that the choice does not close it.
    news.Show(ModalRaidsPanel::ShowType::Defenses);
    PickDeck(2);
    EXPECT_EQ(Current(), "PanelWarMain");
    EXPECT_TRUE(news.Host().IsActive()) << "what has come up meanwhile stays";
    news.Hide();
    EXPECT_EQ(Sent("type", "changeDeck")->QueryValues().Get("deckID"), "2");
    EXPECT_EQ(shown()->DeckID, 2);
    Refuse();
    Frames(3);
    EXPECT_EQ(shown()->DeckID, 1);
    // No deck has the number 99, so the item stays but has no deck.
    TellKeep(R"({"wDeck":99,"wLvl":40,"wMods":[0,0,0]})");
    Panel().ShowMain();
    EXPECT_FALSE(shown()->Deck);
}

TEST_F(PanelWarDefenseTest, TheRewardOfADefenceCardIsClaimedOnce) {
    TellKeep(R"({"wDeck":1,"wLvl":40,"wMods":[11,0,7],"wDC":{"cs":{"11":{"ar":[0,60],"rw":12,"n":1}}}})");
    Panel().ShowMain();
    Frames(2);
    // Two clicks without a frame between them must send a single claim.
    Place(0).Click();
    Place(0).Click();
    ASSERT_EQ(Asked("claimDefCardTimer"), 1);
    EXPECT_EQ(Sent("a", "war")->QueryValues().Get("claimCardID"), "11");
    const auto flying = [] { return PanelRewardOverlay::Instance->Host().GetAllBelow<GUICard>().size(); };
    Frames(3);
    EXPECT_EQ(flying(), 0u) << "he may have taken it on another device";
    AnswerWithoutNews();
    Frames(3);
    EXPECT_EQ(flying(), 1u);
    EXPECT_FALSE(ModalCardList::Instance->Host().IsActive());
}

TEST_F(PanelWarDefenseTest, ARefusedClaimOfTheStashIsUndoneUnlessNewDataHaveCome) {
    Panel().ClickDefenseStash();
    Panel().ClickDefenseStash();
    EXPECT_EQ(Asked("claimStash"), 1);
    // The stash of 70 goes to the 100 gold at once and comes back when the claim is refused.
    EXPECT_EQ(Campaign->Gold, 170);
    EXPECT_EQ(War->DefensekStashGold, 0);
    Frames(15);
    EXPECT_TRUE(Shows(Panel().StashAltTextLabel));
    Refuse();
    Frames(2);
    EXPECT_EQ(Campaign->Gold, 100);
    EXPECT_EQ(Panel().StashCounter->Value(), 70);

    // The server sends all data again while the claim is under way.
    Panel().ClickDefenseStash();
    // These data come before the refusal and already count as final. Undoing the claim now would
    // take 70 from 110 and fill the stash again.
    Campaign->UpdateFromJSON(engine::Json::Parse(R"({"gold":110})"), false);
    TellKeep(R"({"wGold":0,"wLvl":40})");
    Refuse();
    Frames(2);
    EXPECT_EQ(Campaign->Gold, 110);
    EXPECT_EQ(War->DefensekStashGold, 0);
}

}  // namespace
