/*
 * Builds the small world in which the tests of the war screens run. SetUp fills rules, cards,
 * decks and keep first, then loads the screens, connects and opens the war panel, so the screens
 * find their data when they start. The helpers then play both sides: TellKeep and SetRations
 * change the state as the server would, PickDeck taps like the player, and Asked counts what was
 * sent.
 */
#pragma once
#include "../../shared/ShopTest.h"
#include "engine/ui/Label.h"
#include "gui/counters/InfoBarCampaign.h"
#include "screens/shared/DeckSelectItem.h"
#include "screens/shared/DeckSelector.h"
#include "screens/shared/Offers.h"
#include "screens/social/war/ModalRaidsPanel.h"
#include "screens/social/war/PanelWar.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerCard.h"
#include "state/quests/ServerQuests.h"
#include "state/war/ServerWar.h"
#include "support/CardTexts.h"

#include <string>

// The screens of the war, with the test as the server. The player has two decks, 100 gold, 10 gems, and a
// keep with places for a landmark, an ally and a banner.
class WarScreenTest : public ShopTest, public Offers {
  protected:
    // The base comes first, because Hub, Rules and Campaign are used right after it.
    void SetUp() override {
        ShopTest::SetUp();
        // From here on this test is told when money is missing; TearDown has to withdraw it before
        // the object ends.
        Offers::Use(this);
        Hub->ServerWar = War = &engine::Object::Create("War").Add<ServerWar>();
        Hub->ServerQuests = Quests = &engine::Object::Create("Quests").Add<ServerQuests>();
        Rules->WarRationsRefreshGems = {3, 5};
        Rules->WarOpponentLockTime = 300;
        Campaign->DecksAvailable = 9;
        // Two of the nine places get a deck. Doubled braces stand for single ones in fmt, so the
        // first record begins with {"ID":1.
        for (const int32_t id : {1, 2})
            Campaign->UpdateDeckFull(
                engine::Json::Parse(fmt::format(R"({{"ID":{},"n":"Wolves","v":1}})", id)));
        Own(40, "wl|w|le", "wa=1;wl=1");
        Own(41, "wl|w|le", "");
        // Keep has 11 and 7 in place. Card 12 is owned but not placed, as the middle entry of
        // wMods is 0.
        Own(11, "wm|w|la", "");
        Own(12, "wa|w|al", "");
        Own(7, "wb|w|ba", "");
        TellKeep(Keep);
        SetRations(3, 2);
        // Tests find the inner screen by its name, Menu, so the name has to stay.
        Load(R"(<use template="gui/counters/InfoBarCampaign"/><use template="cards/face/CardScreenGrabber"/>
                <use template="cards/filter/ModalCardList"/><use template="screens/shared/PanelRewardOverlay"/>
                <use template="screens/social/war/ModalRaidsPanel"/><use template="screens/social/chat/Chat"/>
                <use template="Screen" name="MainGUI"><GUIScreen ScreenContent="Content"/>
                    <use template="Screen" name="Menu"><GUIScreen ScreenContent="Content"/></use>
                    <use template="screens/social/war/PanelWar"/>
                    <use template="screens/shared/PanelLoadLevel"/>
                </use>)");
        Connect();
        Panel().Show();
        Frames(10);
    }
    void TearDown() override {
        Offers::Forget(*this);
        ShopTest::TearDown();
    }
    // Notes the price instead of opening a shop, and reports the matter as dealt with. The last
    // price stays until another one replaces it.
    bool ShowMissingMoney(MoneyType, int32_t price, const StoreLists*) override {
        Missing = price;
        return true;
    }

    // Sets the record under its id, so a second call with the same id replaces the card.
    void Own(int id, const std::string& types, const std::string& mods, int copies = 1) const {
        const std::string text = fmt::format(
            "{0}|{0}|Card {0}|{1}|0|x|2|0|0|x|No|0|Self||0|{2}||0|0|||||||{3}|0||0", id, types, mods, copies);
        Campaign->Cards.Set(id, std::make_shared<ServerCard>(TextNode(text)));
    }
    void TellKeep(const std::string& keep) const { War->UpdateFromJSON(engine::Json::Parse(keep)); }
    // The limits are 3 rations and 2 refills, which gives texts such as "3/3" and "1/2".
    void SetRations(int32_t rations, int32_t refills) const {
        for (const auto& [resource, points, most] : {std::tuple(&Campaign->TimePointsWar, rations, 3),
                                                     {&Campaign->TimePointsWarRefresh, refills, 2}}) {
            resource->PointsMax = most;
            resource->Interval = 36000;
            resource->Update(points, 0);
        }
    }
    static PanelWar& Panel() { return *PanelWar::Instance; }
    // A part is asked directly, a label through the object it sits on.
    static bool Shows(const engine::Ref<engine::Object>& part) { return part->IsActive(); }
    static bool Shows(const engine::Ref<engine::Label>& label) { return label->Host().IsActive(); }
    static std::string Current() { return GUIScreen::CurrentActiveScreen()->Host().Name(); }
    static void PickDeck(int32_t id) {
        // Ids start at 1 and the list at 0: deck 2 is entry 1. The press comes before the click,
        // as with a real tap.
        DeckSelectItem& entry = *Panel().DeckSelector->Decks[static_cast<size_t>(id) - 1];
        entry.OnPressDown();
        entry.Click();
        Frames(12);
    }
    // Counts since the last time the list of sent packages was emptied, with repeated and refused
    // requests included. That is why the expected numbers grow during a test.
    int Asked(const std::string& type) const {
        return static_cast<int>(std::ranges::count_if(Connector->Sent, [&](const auto& package) {
            return package->QueryValues().Get("a") == "war" && package->QueryValues().Get("type") == type;
        }));
    }

    static constexpr const char* Keep = R"({"wRank":-1,"wGold":70,"wDeck":1,"wLvl":40,"wMods":[11,0,7]})";
    ServerWar* War = nullptr;
    ServerQuests* Quests = nullptr;
    int32_t Missing = 0;
};
