// The player builds a deck by taps and drags, and the server has it.
#include "engine/data/Json.h"
#include "house/DrivenClient.h"

#include <gtest/gtest.h>

#include <sstream>
#include <string>
#include <vector>

namespace {

// A player with five heroes, who has many cards and a weapon for three of them. He has fought a battle, and
// has had today's login reward.
std::string Profile(const std::string& today) {
    // `today` is inserted without quotes, so it must be valid JSON by itself. Hero 11 is not
    // listed here, though the test expects him in the finished deck. The first number of a card is
    // its copies.
    return R"({"uid":1000,"notes":{"battles":1,"login":{"streak":1,"day":)" + today + R"(}},
    "heroes":{"12":{"level":1,"xp":0},"13":{"level":1,"xp":0},"14":{"level":1,"xp":0},"15":{"level":1,"xp":0}},
    "cards":{"101":[4,0],"102":[4,0],"103":[4,0],"105":[4,0],"106":[4,0],"111":[5,0],"112":[4,0],"113":[4,0],"114":[4,0],
             "115":[4,0],"121":[4,0],"122":[4,0],"123":[4,0],"125":[4,0],"126":[4,0],"201":[1,0],"202":[1,0],"203":[1,0]}})";
}

class BuildingADeck : public testing::Test, protected DrivenClient {
  protected:
    // The first client only signs up. It has to end before the profile is replaced, so that the
    // second one starts with the new possessions.
    void SetUp() override {
        Do("wait MessageBoxInput 20; skip 1; tap MessageBoxInput/Panel/Consent/Box");
        Do("tap MessageBoxInput/Panel/Buttons/ButtonOK; wait PanelReady/Content 10; skip 2; quit");
        EXPECT_EQ(Client->End(), 0);
        Server.Control("profile", Profile(Server.Today()));
        StartClient();
        Do("wait ButtonDecks 20; skip 2; tap ButtonDecks/Button; skip 2");
    }
    // Cuts off the "ok " before the text. An error reply loses its first three letters too, and
    // then fails the comparison.
    std::string Text(const std::string& label) { return Ask("text " + label).substr(3); }
    // The points of the decks in the list.
    std::vector<std::string> Places() {
        std::vector<std::string> points;
        std::istringstream controls(Ask("controls"));
        // Entries are separated by semicolons, and each ends with its point:
        // "DeckSelectItem/Content/Back 300 200" gives "300 200". The search for the space starts
        // at the match, as names further up the path may contain spaces.
        for (std::string control; std::getline(controls, control, ';');)
            if (const size_t at = control.find("DeckSelectItem/Content/Back "); at != std::string::npos)
                points.push_back(control.substr(control.find(' ', at) + 1));
        return points;
    }
    // `card` is the row in the list, not the number of the card in the profile.
    void AddAllCopies(int card) {
        Do("tap CardList/CR: " + std::to_string(card) + "; skip 1");
        for (int copy = 0; copy < 4; ++copy) Do("tap ButtonPanel/ButtonAdd");
    }
};

TEST_F(BuildingADeck, ByTapAndDragReachesTheServer) {
    const std::vector<std::string> places = Places();
    // Stops the test here if decks are missing, because places[2] and places[3] are used below.
    ASSERT_GE(places.size(), 4U);
    const std::string drawn = Ask("faces");
    Do("tap " + places[2] + "; skip 2; tap MessageBoxInfo/Panel/ButtonOK; skip 1");  // closes a help box
    const std::vector<std::string> heroes{"Aldwen", "Ysolde Marsh", "Ivo of the Kiln"};
    // Slots and weapons count from 1, so i = 0 fills Slot1 with Weapon1. Three heroes with five
    // cards and four taps each make 60 attempts to add a card, of which some may be refused.
    for (size_t i = 0; i < heroes.size(); ++i) {
        const std::string slot = "Slot" + std::to_string(i + 1);
        Do("tap " + slot + "/ButtonHero; skip 1; tap ListHero: " + heroes[i] + "; skip 1");
        Do("tap " + slot + "/Info/Buttons/ButtonGear; skip 1; tap Weapon" + std::to_string(i + 1) +
           "/Item; skip 1");
        Do("tap GearList/CR: 0; skip 1");
        Do("tap " + slot + "/ButtonHero; skip 1");
        for (int card = 0; card < 5; ++card) AddAllCopies(card);
    }
    EXPECT_EQ(Ask("faces"), drawn) << "the content has the faces of all cards";
    EXPECT_EQ(Text("ButtonPanel/Refusal/Text"), "4 copies of a card allowed.");
    // Only the number at the beginning of the label is read; whatever follows it is ignored.
    EXPECT_GE(std::stoi(Text("Count/CardCount")), 50);
    // Uses Ask() instead of Text(), because here the reply must be something other than "ok".
    EXPECT_NE(Ask("text Count/CardCount/Missing/Text").substr(0, 2), "ok") << "it needs no basic cards";

    // The deck is left before its entry in the list is dragged onto the next one. Deck 4 must then
    // equal deck 3.
    Do("tap ButtonBack; skip 2; drag " + places[2] + " " + places[3] + "; skip 1; tap ButtonBack; skip 3");
    const engine::Json decks = engine::Json::Parse(Server.Control("profile", R"({"uid":1000})"))["decks"];
    EXPECT_EQ(decks["3"]["valid"].Int(), 1);
    // The heroes stand in the order of their slots.
    EXPECT_EQ(decks["3"]["heroes"].ToCompact(), "[11,12,13]");
    EXPECT_EQ(decks["4"]["cards"].ToCompact(), decks["3"]["cards"].ToCompact());
    EXPECT_EQ(decks["4"]["worn"].ToCompact(), decks["3"]["worn"].ToCompact());
}

}  // namespace
