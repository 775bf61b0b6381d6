/*
 * Attaches each kind of panel to one card widget and reads its labels back under changing game
 * state. The fixture keeps a single GUICard and an inactive hub whose rules, campaign and war
 * objects the tests fill directly. A test usually changes that state, calls Refresh or lets frames
 * pass, and then compares what a label shows. As a card keeps one panel of a kind, a reference
 * from an earlier Attach stays good when a test attaches the same kind again for another card.
 */
#include "cards/hookins/HookInCardOnTop.h"
#include "cards/hookins/HookInConsumable.h"
#include "cards/hookins/HookInHero.h"
#include "cards/hookins/HookInPack.h"
#include "cards/hookins/HookInReinforceCard.h"
#include "cards/hookins/HookInWarCard.h"
#include "cards/widget/GUICard.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/look/CardConfig.h"
#include "gui/GuiTest.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ClanCard.h"
#include "state/cards/GlobalCard.h"
#include "state/cards/HeroCard.h"
#include "state/cards/ServerHero.h"
#include "state/hub/GameManager.h"
#include "state/rules/ServerRules.h"
#include "state/war/ServerWar.h"
#include "support/CardTexts.h"

#include <fmt/format.h>

// Hook-ins: panels that are attached to cards.
namespace {

using engine::Json;
using engine::Label;
using engine::Object;

class HookInTest : public GuiTest {
  protected:
    // The manager gets its rules, campaign and war before MakeCurrent, so it is complete once the
    // panels can reach it. The raw pointers kept here own nothing: the manager holds the rules,
    // and the hub holds the other two as components.
    void SetUp() override {
        GuiTest::SetUp();
        LoadGui(R"(<use template="config/All"/><use template="cards/widget/GUICard"/>)");
        _card = &At<GUICard>("GUICard");
        Object& hub = Object::Create("Hub");
        hub.SetActive(false);  // so that it sends no requests
        auto& manager = hub.Add<Quillvane::GameManager>();
        manager.ServerRules = std::make_shared<ServerRules>();
        _rules = manager.ServerRules.get();
        manager.ServerCampaign = _campaign = &hub.Add<ServerCampaign>();
        manager.ServerWar = _war = &hub.Add<ServerWar>();
        manager.MakeCurrent();
    }
    // The card is set before the panel is added, so the panel already draws that card when it is
    // attached and tests can read labels without a Refresh. The cast to a reference throws if the
    // template holds a panel of another kind.
    template <class T>
    T& Attach(const engine::Ref<Object>& source, std::shared_ptr<ServerCard> card) {
        _card->Card = std::move(card);
        return dynamic_cast<T&>(*HookIn::AddToCard(*source, *_card));
    }
    static const CardConfig& Config() { return *CardConfig::Instance; }
    // Gives "hidden" when the label or anything above it is inactive, so one comparison checks
    // both visibility and text.
    static std::string Text(const engine::Ref<Label>& label) {
        return label->Host().IsActiveInTree() ? label->Text() : "hidden";
    }
    // The number 7 is the key under which the tests store global cards and war timers, and the
    // value they put into a defense place. Changing it here alone would leave the panels without
    // their data.
    static std::shared_ptr<ServerCard> CardOf(DetailedCardType type, const std::string& text = {}) {
        auto card = std::make_shared<ServerCard>(type);
        card->CardID = 7;
        card->Text = text;
        return card;
    }

    GUICard* _card = nullptr;
    ServerRules* _rules = nullptr;
    ServerCampaign* _campaign = nullptr;
    ServerWar* _war = nullptr;
};

TEST_F(HookInTest, ACardHasOnePanelOfAKindHoweverOftenItIsAdded) {
    _card->Card = CardOf(DetailedCardType::WarAlly);
    _war->WarCardBonusAvailable = {DetailedCardType::WarAlly};
    const Object& source = *Config().WarCardHookInTemplate;
    int calls = 0;
    // Sets the flag through the init callback rather than afterwards, because the alert must
    // already be right at the first drawing. The callback runs on both calls, hence two calls but
    // one child.
    const auto init = [&](HookIn& hookIn) {
        ++calls;
        dynamic_cast<HookInWarCard&>(hookIn).IsOnFrontpageCard = true;
    };
    auto* first = dynamic_cast<HookInWarCard*>(HookIn::AddToCard(source, *_card, init));
    EXPECT_TRUE(first->PanelAlert->IsActive()) << "it is drawn after the first words to it";
    EXPECT_EQ(HookIn::AddToCard(source, *_card, init), first);
    EXPECT_EQ(calls, 2);
    EXPECT_EQ(_card->PanelHookIn->Children().size(), 1);
    EXPECT_EQ(first->Host().Rect()->AnchoredPosition(), glm::vec2(0, 10));
}

TEST_F(HookInTest, APotionShowsHowLongItStillWorks) {
    auto& time =
        Attach<HookInConsumable>(Config().ConsumableHookInTemplate, CardOf(DetailedCardType::Consumable));
    EXPECT_EQ(Text(time.LabelCooldown), "hidden");
    // Until now the campaign has no global card under 7, so the label was hidden. With 65 seconds
    // left it reads 01:05, one minute and five seconds.
    auto active = std::make_shared<GlobalCard>();
    active->Deadline = std::make_shared<Timer>(65.f);
    _campaign->GlobalCards.Set(7, active);
    time.Refresh();
    EXPECT_EQ(Text(time.LabelCooldown), "<size=+10>Active</size>\n<size=+20>01:05");
    EXPECT_TRUE(_card->Glowing());
    // Eleven frames of half a second are 5.5 seconds, and no Refresh is called in between, so the
    // panel itself must bring the text to 01:00.
    Frames(11, 0.5);
    EXPECT_EQ(Text(time.LabelCooldown), "<size=+10>Active</size>\n<size=+20>01:00") << "it counts by itself";
    // Two seconds pass while the card is inactive. The old text is still there right after it is
    // shown again, which proves that a hidden panel does not update its label.
    _card->Host().SetActive(false);
    Frames(4, 0.5);
    _card->Host().SetActive(true);
    EXPECT_EQ(Text(time.LabelCooldown), "<size=+10>Active</size>\n<size=+20>01:00") << "nobody has seen it";
    // Seventy seconds outlast what is left of the 65, so both the label and the glow must end
    // without a Refresh.
    Frames(70, 1);
    EXPECT_EQ(Text(time.LabelCooldown), "hidden");
    EXPECT_FALSE(_card->Glowing());
}

TEST_F(HookInTest, AHeroShowsHisValuesWhichDarkenWhenHisCardIsDisabled) {
    // The placeholder is the fifth of the stats. With 3 the armor label reads "3" and with 5 it
    // reads "3/5", so two values appear only when they differ.
    for (const auto& [missile, armor] : {std::pair{"3", "3"}, {"5", "3/5"}}) {
        auto card = std::make_shared<HeroCard>(Json::Parse(fmt::format(
            R"({{"ID":11,"n":"Osric Vane","m":"archer","hc":"archer","l":3,"stats":"140|10|2|3|{}|14|0|3|3|2"}})",
            missile)));
        auto& hero = Attach<HookInHero>(Config().HeroHookInTemplate, card);
        EXPECT_EQ(Text(hero.LabelArmor), armor);
        EXPECT_EQ(Text(hero.LabelLife), std::to_string(card->Hero->Life()));
    }
    auto& hero = *_card->GetHookIn<HookInHero>();
    const engine::Color normal = hero.LabelLife->Color();
    EXPECT_EQ(normal, hero.LabelsColor);
    // Replaces the card behind the panel's back, without attaching anything. The hero panel stays
    // on the widget and must hide its labels for a card that is no hero.
    _card->Card = CardOf(DetailedCardType::Gold);
    hero.Refresh();
    EXPECT_EQ(Text(hero.LabelLife), "hidden") << "a list shows another card there";
    // White has a red part of 1, so the red of the darkened label is the factor itself, 0.6. The
    // color is checked although the label is still hidden.
    hero.LabelsColor = engine::Color::White();
    _card->SetEnabled(false);
    hero.EnabledRefresh();
    EXPECT_NEAR(hero.LabelLife->Color().R, 0.6f, 0.01f);
}

TEST_F(HookInTest, APackTellsWhenAPreciousCardIsNear) {
    auto info = std::make_shared<PackInfo>("cp", Json::Parse(R"({"streak":{"4":10,"3":8}})"));
    _rules->PackInfo["cp"] = info;
    auto& pack = Attach<HookInPack>(Config().PackHookInTemplate, CardOf(DetailedCardType::Pack, "cp"));
    struct Case {
        const char* Counts;
        const char* Note;
    };
    // A count is the number of packs still to open, and it is shown as it stands: 3 gives "Open
    // 3", not 10 - 3. In the first row both counts are low and rarity 4 wins over 3. Counts of 6
    // out of 10 and 5 out of 8 are still too far off to be shown.
    const Case cases[] = {
        {R"({"4":3,"3":1})", "Open <size=+30>3</size>\nmore for\n<line-height=110%>\n<size=+30>Mythic!"},
        {R"({"4":6,"3":2})", "Open <size=+30>2</size>\nmore for\n<line-height=110%>\n<size=+30>Epic!"},
        {R"({"4":10})", "hidden"},
        {R"({"4":6,"3":5})", "hidden"},
        {"{}", "hidden"}};
    for (const Case& one : cases) {
        info->UpdateStreaksUsers(Json::Parse(one.Counts));
        pack.Refresh();
        EXPECT_EQ(Text(pack.StarInfo), one.Note) << one.Counts;
    }
    EXPECT_EQ(Text(pack.LabelNumber), "5");
    EXPECT_FALSE(pack.ExtraInfo->IsActive());
    // The extra information belongs to a selected pack, so it is inactive until the selection
    // changes.
    pack.SelectChange(true);
    EXPECT_TRUE(pack.ExtraInfo->IsActive());
    // No pack information is stored for "eq", so the panel has a title but no number. The same
    // panel is reused, so the 5 of the pack before must also be gone.
    Attach<HookInPack>(Config().PackHookInTemplate, CardOf(DetailedCardType::Pack, "eq"));
    EXPECT_EQ(Text(pack.LabelNumber), "hidden");
    EXPECT_EQ(Text(pack.LabelTitle), "Arms\nChest");
}

// While a box shows a pack being opened, the number of packs that are left until a precious card is certain
// would give away what is in this pack.
TEST_F(HookInTest, ANewPackPanelShowsNoCountWhileABoxIsOpen) {
    struct Box : engine::Component, IGUIModalScreen {
        void OnSubmit() override {}
        void OnBack() override {}
    };
    Box& box = Object::Create("Box").Add<Box>();
    auto info = std::make_shared<PackInfo>("eqx5", Json::Parse(R"({"streak":{"3":8}})"));
    info->UpdateStreaksUsers(Json::Parse(R"({"3":1})"));
    _rules->PackInfo["eqx5"] = info;
    // The box is registered before the panel is attached, because the very first drawing must
    // already hold the count back.
    GUIRoot::Instance->RegisterModalScreen(box);
    auto& pack = Attach<HookInPack>(Config().PackHookInTemplate, CardOf(DetailedCardType::Pack, "eqx5"));
    EXPECT_EQ(Text(pack.LabelTitle), "War\nChest");
    EXPECT_EQ(Text(pack.StarInfo), "hidden");
    // The count of 1 out of 8 was low enough all along. Once the box is deregistered, a Refresh
    // alone brings it out, so only the box had kept it hidden.
    GUIRoot::Instance->DeregisterModalScreen(box);
    pack.Refresh();
    EXPECT_NE(Text(pack.StarInfo), "hidden");
}

TEST_F(HookInTest, ALentHeroIsDisabledUntilHisCooldownEnds) {
    // The argument is pasted in behind the last value, so it must be empty or begin with a comma
    // for the JSON to stay valid.
    const auto lend = [](const std::string& member) {
        return std::make_shared<ClanCard>(5, Json::Parse("{\"h\":11,\"hl\":4,\"hr\":2" + member + "}"),
                                          TextNode(Bolt));
    };
    auto& lent =
        Attach<HookInReinforceCard>(Config().ReinforceCardHookInTemplate, lend(R"(,"un":"<b>Ada","rft":90)"));
    // The name is shown letter by letter with its tag, because markup is off for this label.
    // Otherwise a player's name could change how the text looks.
    EXPECT_EQ(Text(lent.LabelClanMember), "<b>Ada");
    EXPECT_FALSE(lent.LabelClanMember->Markup());
    EXPECT_EQ(Text(lent.LabelCooldown), "<size=-10>Cooldown</size>\n01:30");
    EXPECT_FALSE(_card->Enabled());
    // Ninety-two seconds outlast the cooldown of 90. The panel must then hide the label and enable
    // the card by itself.
    Frames(92, 1);
    EXPECT_EQ(Text(lent.LabelCooldown), "hidden");
    EXPECT_TRUE(_card->Enabled());
    // Without a name the label falls back to a question mark instead of staying empty or keeping
    // the name of the card before.
    Attach<HookInReinforceCard>(Config().ReinforceCardHookInTemplate, lend(""));
    EXPECT_EQ(Text(lent.LabelClanMember), "?");
}

TEST_F(HookInTest, AWarCardTellsWhatItEarnsAndWhen) {
    struct Case {
        const char* Name;
        const char* Timer;  // null: none; outside the defense the card shows the usual time of its kind
        bool InDefense, OnFrontPage;
        const char* Text;
        bool Alert;
    };
    const char* paused = R"({"rw":101,"ar":[900,3600]})";
    // The first number of "ar" is the time left in seconds: 900 gives 15m 0s, 3900 gives 1h 5m,
    // and 0 gives Claim. Without a timer an unplaced card shows its default of 7200 seconds as 2
    // hours. The alert needs the front page and a card with nothing running or left to claim.
    const Case cases[] = {
        {"in general", nullptr, false, false, "2 hours", false},
        {"in general, placed", nullptr, true, true, "hidden", true},
        {"in general, placed, in a list", nullptr, true, false, "hidden", false},
        {"paused", paused, false, false, "15m 0s", false},
        {"at work", R"({"rw":101,"ar":[3900,7200]})", true, true, "1h 5m", false},
        {"over", R"({"rw":101,"ar":[0,7200]})", true, true, "Claim", false},
        {"claimed", R"({"rw":101,"ar":[0,7200],"cl":1})", true, true, "hidden", true},
    };
    auto reward = std::make_shared<ServerCard>(TextNode(Bolt));
    _campaign->Cards.Set(101, reward);
    _war->WarCardBonusAvailable = {DetailedCardType::WarAlly};
    // The key is made of the card's type and rarity, so it matches only because the card below is
    // a WarAlly of rarity 2.
    _war->WarCardDefaults.Set("warallyr2",
                              std::make_shared<WarCardDefaultData>(Json::Parse(R"({"rw":101,"at":7200})")));
    auto card = CardOf(DetailedCardType::WarAlly);
    card->Rarity = 2;
    auto& war = Attach<HookInWarCard>(Config().WarCardHookInTemplate, card);
    for (const Case& one : cases) {
        SCOPED_TRACE(one.Name);
        // Each case starts without timers, since one left from the row before would hide the
        // default time.
        _war->WarCardTimers.Clear();
        if (one.Timer) _war->WarCardTimers.Set(7, std::make_shared<WarCardTimerData>(Json::Parse(one.Timer)));
        _war->Defense.DefenseModCards[1] = one.InDefense ? 7 : 0;
        war.IsOnFrontpageCard = one.OnFrontPage;
        war.Refresh();
        EXPECT_EQ(Text(war.LabelTimer), one.Text);
        EXPECT_EQ(war.PanelAlert->IsActive(), one.Alert);
    }
    // The panel holds the very object stored in the campaign under 101, the number given as "rw",
    // and not a copy.
    EXPECT_EQ(war.RewardCard, reward);
    // While the defense is being saved the panel shows neither reward nor alert, and it also lets
    // go of the reward card.
    _war->SavingDefense = true;
    war.Refresh();
    EXPECT_FALSE(war.PanelReward->IsActive() || war.PanelAlert->IsActive() || war.RewardCard);
}

TEST_F(HookInTest, OneWidgetShowsTheCardThatReplacesAReward) {
    auto reward = std::make_shared<ServerCard>(TextNode(Bolt));
    reward->ReplaceCard = std::make_shared<ServerCard>(TextNode(BoltWith({{0, "102"}})));
    auto& onTop = Attach<HookInCardOnTop>(Config().CardReplacedHookInTemplate, reward);
    // Counts only active cards, while the next one counts inactive ones too. Together they tell a
    // widget that was hidden for reuse from one that was destroyed or made twice.
    const auto shown = [&] { return onTop.CardAnchor->GetAllBelow<GUICard>().size(); };
    const auto made = [&] { return onTop.CardAnchor->GetAllBelow<GUICard>(engine::Parts::All).size(); };
    EXPECT_EQ(shown(), 0);
    onTop.ShowCard();
    // Turns the delay into frames of 0.1 seconds and adds two, so that rounding down cannot end
    // the wait too early. The card is there by then, but the arrow follows later.
    Frames(static_cast<int>(onTop.Delay / 0.1f) + 2, 0.1);
    EXPECT_EQ(shown(), 1);
    EXPECT_FALSE(onTop.Arrow->IsActive());
    Frames(5, 0.1);
    EXPECT_TRUE(onTop.Arrow->IsActive());
    onTop.Refresh();
    EXPECT_EQ(shown(), 1) << "it stays where it lies";
    // Another replacement hides the card until ShowCard is called again, yet the widget made for
    // the first one is kept.
    reward->ReplaceCard = std::make_shared<ServerCard>(TextNode(BoltWith({{0, "103"}})));
    onTop.Refresh();
    EXPECT_EQ(shown(), 0);
    EXPECT_EQ(made(), 1);
    EXPECT_FALSE(onTop.Arrow->IsActive());
    // With nothing to replace the reward, ShowCard must stay without effect, even after two
    // seconds.
    reward->ReplaceCard = nullptr;
    onTop.Refresh();
    onTop.ShowCard();
    Frames(20, 0.1);
    EXPECT_EQ(shown(), 0);
}

}  // namespace
