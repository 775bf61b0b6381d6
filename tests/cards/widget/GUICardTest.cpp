/*
 * Puts cards from a pool on the screen and checks what a player sees and touches: size, clicks,
 * long presses, markers, timer, numbers, rewards and hook-ins, and what remains when a widget is
 * used again. Show is the common path: it spawns a widget, resets it, gives it parent and width,
 * and then Init binds the record and the click handler. Boxes notes which detail box would open.
 * Two tests take the widget away soon after a change has begun, to see that the record or the gold
 * bar still gets its final value.
 */
#include "cards/CardBoxes.h"
#include "cards/hookins/HookIn.h"
#include "cards/widget/CardGlowManager.h"
#include "cards/widget/CardMini.h"
#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/authored/Registry.h"
#include "foundation/look/CardConfig.h"
#include "gui/buttons/GUIButton.h"
#include "gui/counters/GUICounter.h"
#include "gui/counters/InfoBarCampaign.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"
#include "support/CardTexts.h"
#include "support/ExpectedLog.h"
#include "support/UiTest.h"

#include <functional>
#include <string>
#include <vector>

namespace {

using CardPointer = std::shared_ptr<ServerCard>;

struct Boxes : CardBoxes {
    std::string Shown{};
    void ShowCard(const CardPointer&, IItemList*) override { Shown += "card "; }
    void ShowHero(const std::shared_ptr<ServerHero>&, HeroCard::ShowAs) override { Shown += "hero "; }
    void ShowContents(const CardPointer&) override { Shown += "contents "; }
};

class GUICardTest : public UiTest {
  protected:
    void SetUp() override {
        UiTest::SetUp();
        CardBoxes::Use(&Opened);
        Scene = Load(R"(<use template="config/All"/>
            <widget name="Bar"><GUIRootSimple/><use template="gui/counters/InfoBarCampaign"/></widget>
            <object name="Pool"><Pool>
                <Lists><item Name="cards" Template="template:cards/widget/GUICard"/></Lists></Pool></object>)");
    }
    void TearDown() override {
        CardBoxes::Forget(Opened);
        UiTest::TearDown();
    }
    static CardPointer MakeCard(DetailedCardType type = DetailedCardType::Ability) {
        auto card = std::make_shared<ServerCard>(TextNode(Bolt));
        card->Type = type;
        return card;
    }
    // Shows the card in the middle of the screen, 200 pixels wide.
    GUICard& Show(const CardPointer& card, ListItem::Function click = {}) {
        engine::Object* made = engine::Pool::Instance()->Spawn("cards");
        auto& item = *made->Get<GUICard>();
        item.ResetOnSpawn();
        made->SetParent(Scene.Get(), engine::Keep::Local);
        item.SetWidth(200);
        item.Init(nullptr, card, 0, 1, {}, std::move(click), {});
        Frames(3);
        return item;
    }
    static std::string Pips(const GUICard& card) {
        std::string pips;
        // One sign per pip, a star for a visible one: three markers read "***...".
        for (const engine::Object* pip : card.MarkerPanel->Children()) pips += pip->IsActive() ? '*' : '.';
        return pips;
    }

    Boxes Opened{};
    engine::Ref<engine::Object> Scene{};
};

// ---- size and touches ----

TEST_F(GUICardTest, ACardIsAsLargeAsItsWidgetAndTakesTouchesAllOverItself) {
    int clicks = 0;
    GUICard& card = Show(MakeCard(), [&](ListItem&) { ++clicks; });
    const engine::RectTransform& face = *card.CardBackground->Host().Rect();
    EXPECT_NEAR(face.ToWorld({face.Local().Size, 0}).x - face.ToWorld({0, 0, 0}).x, 200, 0.1f);
    EXPECT_NEAR(card.Content->Rect()->Size().y, 286, 0.1f);
    // The card is 200 by 286 around (500, 250), so it covers 400 to 600 and 107 to 393. Two of the
    // taps lie 10 and 8 pixels inside opposite corners; the later tap at 610 lies 10 pixels
    // outside.
    for (const glm::vec2& at : {glm::vec2(410, 115), glm::vec2(500, 250), glm::vec2(590, 385)}) {
        Tap(at);
        Frames(20);
    }
    EXPECT_EQ(clicks, 3);
    // Still enabled, so this tap fails only for its place; the next one hits, but the card is
    // disabled.
    Tap({610, 250});
    card.SetEnabled(false);
    Tap({500, 250});
    EXPECT_EQ(clicks, 3);
}

TEST_F(GUICardTest, ALongPressOpensTheDetailsOnceAndClicksNothing) {
    int clicks = 0;
    GUICard& card = Show(MakeCard(), [&](ListItem&) { ++clicks; });
    const auto press = [&](int frames) {
        Press({500, 250});
        Frames(frames);
        Release({500, 250});
        Frames(20);
        return std::exchange(Opened.Shown, {});
    };
    EXPECT_EQ(press(20), "");
    EXPECT_EQ(clicks, 1);
    // Held for 60 frames, the card opens its box once, and the release does not add a click; 20
    // frames were still a click.
    EXPECT_EQ(press(60), "card ");
    EXPECT_EQ(clicks, 1);
    card.Card->Type = DetailedCardType::Pack;
    EXPECT_EQ(press(40), "contents ");
    // A pack shows its contents only with EnableClickInfo; without it, a long press falls back to
    // the box for a card.
    card.EnableClickInfo = false;
    EXPECT_EQ(press(40), "card ");
    card.CardAnimator->ShowFaceUp(false);
    EXPECT_EQ(press(40), "");
}

// ---- what changes on a card ----

TEST_F(GUICardTest, MarkersComeAndGoOneByOne) {
    // Seen starts with the pips before the change, then has one entry for each change.
    struct Case {
        int From, To;
        std::vector<std::string> Seen;
    };
    for (const Case& c : std::vector<Case>{{2, 4, {"**....", "***...", "****.."}},
                                           {4, 2, {"****..", "***...", "**...."}},
                                           {2, 0, {"**....", "*.....", "......"}},
                                           {0, 1, {"......", "*....."}}}) {
        const CardPointer record = MakeCard();
        record->Markers = c.From;
        GUICard& card = Show(record);
        // The markers have to move on although the clock stands still, so they cannot depend on
        // paused time.
        engine::Clock::SetPause(0);  // as in a paused battle
        std::vector<std::string> seen{Pips(card)};
        card.UpdateMarkersAnimate(c.To);
        for (int i = 0; i < 120; ++i) {
            Frame();
            // Only changes are kept, so the list shows the order of the steps and not their
            // timing.
            if (Pips(card) != seen.back()) seen.push_back(Pips(card));
        }
        EXPECT_EQ(seen, c.Seen);
        EXPECT_EQ(record->Markers, c.To);
        engine::Clock::SetPause(1);
    }
}

TEST_F(GUICardTest, NewMarkersAreNotLostWithTheWidget) {
    const CardPointer record = MakeCard();
    GUICard& card = Show(record);
    card.UpdateMarkersAnimate(3);
    Frames(5);
    // The widget leaves after five frames; the record must have the full 3 all the same.
    engine::Pool::Return(card.Host());
    Frame();
    EXPECT_EQ(record->Markers, 3);
}

TEST_F(GUICardTest, TheTimerShowsTheTurnsThatAreLeft) {
    const CardPointer record = MakeCard();
    GUICard& card = Show(record);
    const auto shown = [&](int target, int total, int left) {
        record->InPlayTargetID = target;
        record->ExpireCountTotal = total;
        record->ExpireCount = left;
        card.RefreshDynamicValues();
        return card.TimerCircle->Host().IsActiveInTree() ? card.TimerCircle->FillAmount() : -1;
    };
    // With target -1 the timer is hidden, and a total of one turn has no circle either. With 1 of
    // 2 turns left the circle is half full.
    EXPECT_EQ(shown(-1, 4, 2), -1);
    EXPECT_EQ(shown(5, 1, 1), -1);
    EXPECT_EQ(shown(5, 2, 1), 0.5f);
    EXPECT_EQ(card.TimerCircle->Sprite(), CardConfig::Instance->TimerCircles[0]);
    EXPECT_EQ(shown(5, 99, 1), 0.5f) << "no circle has so many parts";
}

TEST_F(GUICardTest, OwnedCopiesAreCountedPlainAndUpgraded) {
    const CardPointer record = MakeCard();
    GUICard& card = Show(record);
    const auto shown = [&](int number, int upgraded, bool evenNone) {
        record->Number = number;
        record->NumberUpgraded = upgraded;
        card.UpdateCardNumber(true, evenNone);
        std::string text;
        for (const auto& label : {card.NumberTotalReg, card.NumberTotalUpg})
            text += (label->Host().IsActiveInTree() ? label->Text() : "-") + " ";
        return text;
    };
    EXPECT_EQ(shown(0, 0, false), "- - ");
    EXPECT_EQ(shown(0, 0, true), "0 - ");
    EXPECT_EQ(shown(3, 3, false), "- 3 ");
    // Number includes the upgraded copies: 1203 - 3 leaves 1200 plain ones, written with a dot for
    // the thousands. With 3 and 3 no plain copy is left, so that label is hidden.
    EXPECT_EQ(shown(1203, 3, false), "1.200 3 ");
    record->MainType = CardMainType::Hero;
    EXPECT_EQ(shown(3, 1, true), "- - ");
}

// ---- rewards ----

TEST_F(GUICardTest, WonGoldReachesTheBarOnceWhateverBecomesOfTheCard) {
    const std::vector<std::pair<std::string, std::function<void(GUICard&)>>> fates = {
        {"nothing", [](GUICard&) {}},
        {"switched off", [](GUICard& card) { card.Host().SetActive(false); }},
        {"pooled", [](GUICard& card) { engine::Pool::Return(card.Host()); }},
        {"destroyed", [](GUICard& card) { engine::Destroy(card.Host()); }},
        {"another card", [](GUICard& card) { card.SetDisplayObject(MakeCard(), 0, 1); }}};
    engine::Object& object = engine::Object::Create("Hub");
    object.SetActive(false);  // so that it sends no requests
    auto& hub = object.Add<Quillvane::GameManager>();
    hub.ServerCampaign = &object.Add<ServerCampaign>();
    hub.ServerCampaign->Gold = 1050;
    hub.MakeCurrent();
    InfoBarCampaign& bar = *InfoBarCampaign::Instance;
    for (const auto& [fate, happen] : fates) {
        const CardPointer gold = MakeCard(DetailedCardType::Gold);
        gold->TextNumberValue = 1000;
        GUICard& card = Show(gold);
        // The campaign holds 1050 already; withholding 1000 keeps the bar at 50 until the card has
        // paid out.
        bar.Withhold({.Gold = 1000});
        card.AwardAsReward(1);
        EXPECT_EQ(card.CurrentTextContent()->Text->Text(), "0");
        Frames(10);
        EXPECT_EQ(bar.GoldCounter->Value(), 50) << fate;
        happen(card);
        Frames(200);
        // Exactly 1050: lost gold would leave the bar at 50, and gold counted twice would give
        // 2050.
        EXPECT_EQ(bar.GoldCounter->Value(), 1050) << fate;
        // After the other fates the widget is hidden, gone or shows another card, so its text
        // proves nothing.
        if (fate == "nothing") {
            EXPECT_EQ(card.CurrentTextContent()->Text->Text(), "1.000");
        }
    }
}

// ---- widgets that are used again ----

class Note : public HookIn {
  public:
    std::string Heard{};
    void Refresh() override { Heard += "refresh "; }
    void SelectChange(bool selected) override { Heard += selected ? "selected " : "unselected "; }
    void EnabledRefresh() override { Heard += "enabled "; }
};
AUTHORED(Note, HookIn);

TEST_F(GUICardTest, HookInsHearChangesOfTheirCardAndEndWhenItIsPooled) {
    GUICard& card = Show(MakeCard());
    engine::Object& source = engine::Object::Create("Note", Scene.Get(), true);
    source.Add<Note>();
    auto& note = dynamic_cast<Note&>(*HookIn::AddToCard(source, card));
    EXPECT_EQ(HookIn::AddToCard(source, card), &note);
    EXPECT_EQ(card.GetHookIn<Note>(), &note);
    card.SetSelected(true);
    card.SetEnabled(false);
    EXPECT_EQ(note.Heard, "refresh refresh selected enabled ");
    // The plain reference dangles once the pool has taken the card, as the hook-in is destroyed;
    // the Ref can still be asked.
    const engine::Ref<Note> kept = note;
    engine::Pool::Return(card.Host());
    EXPECT_FALSE(kept);
}

TEST_F(GUICardTest, AWidgetKeepsNothingOfItsLastCard) {
    int clicks = 0;
    const CardPointer old = MakeCard();
    old->Markers = 3;
    // A click returns the widget to the pool.
    GUICard& card = Show(old, [&](ListItem& clicked) {
        // The widget goes back to the pool in the middle of its own click, so the click must work
        // out without it.
        engine::Pool::Return(clicked.Host());
        ++clicks;
    });
    card.SetGlowing(true);
    card.SetSelected(true);
    card.Click();
    EXPECT_EQ(clicks, 1);

    GUICard& again = Show(MakeCard());
    // Only if the same widget comes back do the checks below say anything about leftovers.
    ASSERT_EQ(&again, &card);
    EXPECT_FALSE(again.Selected() || again.Glowing() || again.GlowManager->GlowImage->Host().IsActive());
    EXPECT_FALSE(again.MarkerPanel->IsActive());
    // The second card has no click handler; a count of 2 would mean that the old one was still
    // attached.
    again.Click();
    EXPECT_EQ(clicks, 1);
}

TEST_F(GUICardTest, AnObjectThatIsNoCardIsRefusedAndLogged) {
    int refreshed = 0;
    GUICard& card = Show(MakeCard());
    card.Init(nullptr, std::make_shared<std::string>("no card"), 0, 1, {}, {},
              [&](ListItem&) { ++refreshed; });
    EXPECT_TRUE(ExpectedLog::Has("Invalid class of object set on List Item"));
    EXPECT_EQ(card.GetID(), 0);
    EXPECT_EQ(refreshed, 1);
}

// ---- small entries ----

TEST_F(GUICardTest, ARowShowsTheValuesThatItsTypeOfCardHas) {
    auto& row = *engine::Copy(engine::Template("cards/widget/CardMini"), Scene.Get()).Get<CardMini>();
    const auto shown = [&] {
        std::string parts;
        for (const engine::Object* part : row.Host().Children())
            if (part->IsActive()) parts += part->Name() + " ";
        return parts;
    };
    const CardPointer card = MakeCard();
    // The size tags and the line break must not reach the row: the name becomes "Long Bolt". The
    // joined text below is this name, then the cost 2 and the count "x 2".
    card->Name = "Long<size=-8>\nBolt</size>";
    row.SetCard(*card, 2);
    EXPECT_EQ(shown(), "ManaIcon NameLabel AttackIcon NumberLabel ");
    EXPECT_EQ(row.NameLabel->Text() + row.ManaLabel->Text() + row.NumberLabel->Text(), "Long Bolt2x 2");
    card->MainType = CardMainType::Equipment;
    card->SubType = CardSubType::Other;
    card->Attack = ServerCard::AttackType::No;
    // A single copy shows no number, and equipment without an attack gets a shield and no mana.
    row.SetCard(*card, 1);
    EXPECT_EQ(shown(), "ShieldIcon NameLabel ");
    row.SetEmpty();
    EXPECT_EQ(shown(), "");
}

}  // namespace
