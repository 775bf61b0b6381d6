/*
 * Sends orders and page requests to the local server as a client would and checks the replies. The
 * tests with a fixture share a player who has signed up and been given many possessions, and
 * compare later replies with the first full one. Where an order is refused, they look for its
 * error and often also load everything again to see that nothing has changed. Some restart the
 * server in between, so that only what was stored can pass. The last two tests need no server:
 * they load stored data, save them and expect the same back.
 */
#include "Player.h"
#include "base/Files.h"
#include "state/Notes.h"
#include "state/Profile.h"

#include <algorithm>
#include <sstream>

namespace {

// A player with many possessions, who has just started his client.
class Playing : public ServerTest {
  protected:
    // The order counts: signing up gives the number that `Enrich` needs, and `Info` is asked for
    // last so that it shows the new possessions. It stays as it was then, whatever a test does
    // later.
    Playing() {
        Ann.SignUp("Ann");
        Enrich(Ann.UserID);
        Info = Ann.Play("fullinfo");
    }
    // Gives an empty text if the order was carried out. Some refusals are read from `errortext`
    // instead, which this does not look at.
    std::string ErrorOf(const std::string& action, const Values& values) {
        return Ann.Play(action, values)["error"].Text();
    }
    // Asks the server anew for how many copies of a card the player has, and gives 0 if the card
    // has no record. The bar after the number keeps card 11 from matching the record of card 111.
    int Count(int card) {
        const Json info = Ann.Play("fullinfo");
        for (const Json& record : info["campaign"]["cards"].AsItems())
            if (record.Text().starts_with(std::to_string(card) + "|")) {
                // Starts with one empty field, so that `back()` is valid for the first letter.
                // Each bar opens a new field, and empty ones are kept, as in `a||b` with three
                // fields; otherwise the later positions would shift.
                std::vector<std::string> fields(1);
                for (const char letter : record.Text())
                    letter == '|' ? fields.emplace_back() : fields.back() += letter;
                // The number of copies is the 28th field. A record with fewer fields makes `at`
                // throw, so a changed format can't pass as a wrong count.
                return std::stoi(fields.at(27));
            }
        return 0;
    }

    Player Ann{Running, "device-a"};
    Json Info{};
};

TEST_F(Playing, ANewPlayerHasOneHeroAndOneArea) {
    // Ben is a second player because Ann has been enriched and no longer shows how one begins.
    Player ben(Running, "device-b");
    ben.SignUp("Ben");
    const Json first = ben.Play("fullinfo"), campaign = first["campaign"];
    EXPECT_EQ(first["initialOptions"]["longPress"].Text(), "0") << "a tap attacks";
    EXPECT_FALSE(ben.Play("fullinfo").Has("initialOptions")) << "he may have chosen otherwise by now";
    EXPECT_EQ(campaign["gold"].Int(), 500);
    EXPECT_EQ(campaign["heroes"].Size(), 1u);
    // Hero 11 has the first place and the two zeros are free places. The deck's cards are written
    // as number and copies, so `111=4` is card 111 four times.
    EXPECT_EQ(campaign["decks"].At(0)["hs"].Text(), "11|0|0");
    EXPECT_EQ(campaign["decks"].At(0)["cards"].Text(), "111=4");
    ASSERT_EQ(campaign["areas"].Size(), 1u) << "the others are told when they open";
    EXPECT_EQ(campaign["areas"].At(0)["ID"].Int(), 6);
    EXPECT_EQ(campaign["areaID"].Int(), 6);
    EXPECT_EQ(campaign["started"].Int(), 0);
}

TEST_F(Playing, ClientsFindThePagesThatTheyNeed) {
    EXPECT_EQ(Info["ccards"].At(0).Size(), 3u);
    EXPECT_EQ(Info["ini"]["craft"]["cj"].Size(), 2u);
    EXPECT_GT(Info["ini"]["store"]["refresh"].Int(), 0);

    // Pages are asked for straight from the server, without a player or a session.
    const HttpReply rules = Running->Answer({"GET", "/data/rules.json", "", "", ""});
    EXPECT_GT(Json::Parse(rules.Body)["cards_std"].Size(), 40u);
    const Json crafts = Json::Parse(Running->Answer({"GET", "/data/craftcards.json", "", "", ""}).Body);
    EXPECT_EQ(crafts["rules"]["ability"]["classcard"]["mage"].Int(), 413);
    EXPECT_EQ(crafts["rules"]["potion"]["potion_heal"].Int(), 301);
    EXPECT_EQ(Running->Answer({"GET", "/data/changelog.json", "", "", ""}).Status, 200);
    EXPECT_EQ(Running->Answer({"GET", "/data/images/prodHouse.png", "", "", ""}).Type, "image/png");
    // A path that climbs out of the data directory must be answered as not found, whether or not
    // such a file exists.
    EXPECT_EQ(Running->Answer({"GET", "/data/../world/start.json", "", "", ""}).Status, 404);
}

TEST_F(Playing, ADeckIsKeptAndARefusedOneChangesNothing) {
    // A client sends lists with commas, but the server gives the cards back with semicolons.
    // `heq0` is the gear of the hero in the first place, here 201 for hero 12.
    const Values good{{"deckID", "3"},
                      {"name", "Marsh Rats"},
                      {"cards", "101=4,151=2"},
                      {"heroes", "12,0,0"},
                      {"heq0", "201,0,0"}};
    EXPECT_EQ(Ann.Play("deck", good)["deck"]["cards"].Text(), "101=4;151=2");
    // The deck is read after a restart, so it must have been stored and not only been held in
    // memory.
    Restart();
    const Json decks = Ann.Play("fullinfo")["campaign"]["decks"];
    ASSERT_EQ(decks.Size(), 3u);
    EXPECT_EQ(decks.At(1)["v"].Int(), 1);
    EXPECT_EQ(decks.At(2)["v"].Int(), 1) << "a battle fills it up";
    EXPECT_EQ(decks.At(2)["n"].Text(), "Marsh Rats");
    EXPECT_EQ(decks.At(2)["heq"].Print(), "[[201,0,0],[0,0,0],[0,0,0]]");

    // Each order is wrong in one way, for example a card listed twice, hero 11 in two places, gear
    // 201 worn by two heroes at once or a card that is no number. The last value of the order goes
    // into the message to tell which one got through.
    for (const Values& wrong :
         std::vector<Values>{{{"deckID", "0"}},
                             {{"deckID", "2"}, {"cards", "101=5"}},
                             {{"deckID", "2"}, {"cards", "101=2,101=2"}},
                             {{"deckID", "2"}, {"cards", "401=1"}},
                             {{"deckID", "2"}, {"heroes", "11,11,0"}},
                             {{"deckID", "2"}, {"heq0", "101,0,0"}},
                             {{"deckID", "2"}, {"cards", "104=1"}},
                             {{"deckID", "2"}, {"heroes", "16,0,0"}},
                             {{"deckID", "2"}, {"heq0", "201,0,0"}, {"heq1", "201,0,0"}},
                             {{"deckID", "2"}, {"cards", "x=1"}}})
        EXPECT_NE(ErrorOf("deck", wrong), "") << wrong.back().second;
    // The text of all decks must be the same as before the ten orders, so no refused order may
    // have been carried out in part.
    EXPECT_EQ(Ann.Play("fullinfo")["campaign"]["decks"].Print(), decks.Print());
}

// Each save starts from the deck that the one before has left. What the server adds depends on
// which heroes are new in it, so the lines can't change places.
TEST_F(Playing, ANewHeroInADeckBringsCardsOfHisClass) {
    const auto save = [&](const char* heroes, const char* cards) {
        return Ann.Play("deck", {{"deckID", "3"}, {"heroes", heroes}, {"cards", cards}})["deck"]["cards"]
            .Text();
    };
    EXPECT_EQ(save("11,0,0", "111=1"), "111=1") << "the player has chosen some himself";
    // Hero 12 is new and the order holds no card of his, so some are added. In the next save he is
    // already there, and the same order is taken as it stands.
    EXPECT_EQ(save("11,12,0", "111=1"), "111=1;101=4;102=3;103=2");
    EXPECT_EQ(save("11,12,0", "111=1"), "111=1") << "and may take them out again";
    EXPECT_EQ(save("12,0,0", "101=2"), "101=2");
    // Hero 11 left with the save before. He brings back one copy of 111, as the player had chosen,
    // and not the four of a new player's deck.
    EXPECT_EQ(save("12,11,0", "101=2"), "101=2;111=1") << "who comes back brings what was chosen for him";
}

// `first` is the gear sent for the first place only; nothing is sent for the other two. What shows
// up there comes from what the server remembers of the hero.
TEST_F(Playing, AHeroWhoReturnsToADeckWearsHisGearAgain) {
    const auto save = [&](const char* heroes, const char* first = "0,0,0") {
        return Ann.Play("deck", {{"deckID", "3"}, {"heroes", heroes}, {"heq0", first}})["deck"]["heq"]
            .Print();
    };
    save("12,0,0", "201,0,0");
    EXPECT_EQ(save("11,0,0"), "[[0,0,0],[0,0,0],[0,0,0]]");
    // Hero 12 wore 201 when he left and gets it back in the second place, so the memory belongs to
    // the hero and not to the place. Sending the same heroes again without gear then takes it off
    // him.
    EXPECT_EQ(save("11,12,0"), "[[0,0,0],[201,0,0],[0,0,0]]");
    EXPECT_EQ(save("11,12,0"), "[[0,0,0],[0,0,0],[0,0,0]]") << "he may put it down";
    // Now hero 11 wears 201 and leaves with the next save. Hero 12 puts it on before 11 returns,
    // so 11 has to come back without it.
    save("11,12,0", "201,0,0");
    save("12,0,0");
    EXPECT_EQ(save("12,13,0", "201,0,0"), "[[201,0,0],[0,0,0],[0,0,0]]");
    EXPECT_EQ(save("12,11,0", "201,0,0"), "[[201,0,0],[0,0,0],[0,0,0]]") << "somebody else has it by now";
}

TEST_F(Playing, ALongNameOfADeckIsCutBetweenLetters) {
    Json deck;
    // Each of these is one letter to a reader, but they are made of different numbers of code
    // points, up to a whole family or flag. A cut that counted bytes or code points would split
    // them.
    for (const std::string letter :
         {"é", "e\u0302\u0331", "मि", "👨‍👩‍👧‍👦", "🏴󠁧󠁢󠁳󠁣󠁴󠁿"}) {
        std::string name = "a", cut = "a";
        for (int i = 0; i < 40; ++i) name += letter;
        // The leading `a` and 23 letters make 24, which is what remains of the 41 in the name.
        for (int i = 0; i < 23; ++i) cut += letter;
        deck = Ann.Play("deck", {{"deckID", "3"}, {"name", name}})["deck"];
        EXPECT_EQ(deck["n"].Text(), cut);
    }
    EXPECT_EQ(deck["v"].Int(), 0) << "nobody leads it";
}

TEST_F(Playing, ANewPlayersDecksCanBeSavedUnchanged) {
    Player ben(Running, "device-b");
    ben.SignUp("Ben");
    // Turns the separators of a reply into those of an order: `11|0|0` becomes `11,0,0`. It takes
    // the text by value, so the deck to compare with is not touched.
    const auto commas = [](std::string text) {
        std::ranges::replace_if(
            text, [](char letter) { return letter == ';' || letter == '|'; }, ',');
        return text;
    };
    for (const Json& deck : ben.Play("fullinfo")["campaign"]["decks"].AsItems()) {
        Values values{{"deckID", deck["ID"].Text()},
                      {"name", deck["n"].Text()},
                      {"cards", commas(deck["cards"].Text())},
                      {"heroes", commas(deck["hs"].Text())}};
        for (std::size_t slot = 0; slot < 3; ++slot) {
            // The list is printed as `[201,0,0]`; without its brackets it is the form in which
            // gear is sent.
            const std::string pieces = deck["heq"].At(slot).Print();
            values.emplace_back("heq" + std::to_string(slot), pieces.substr(1, pieces.size() - 2));
        }
        // Compares the whole record, so a save must not add cards, take off gear or change whether
        // the deck is valid.
        EXPECT_EQ(ben.Play("deck", values)["deck"].Print(), deck.Print());
    }
}

TEST_F(Playing, PotionsAreUsedUp) {
    const Values drink{{"t", "consume"}, {"id", "301"}, {"heroid", "11"}};
    // Gives hero 11 one wound. A potion is refused to a hero without wounds, so this comes before
    // each one that he is to drink.
    const auto wound = [&] {
        Control("profile", {{"uid", Ann.UserID}, {"heroes", {{"11", {{"wounds", 1}}}}}});
    };
    EXPECT_EQ(Ann.Play("consume", drink)["errortext"].Text(),
              "Aldwen has no wounds. Keep the potion for a hero who has some.");
    wound();
    const Json reply = Ann.Play("consume", drink);
    EXPECT_EQ(reply["campaign"]["heroes"].At(0)["ID"].Int(), 11);
    // She began with two potions. The order for hero 16 is refused and must not cost one, the next
    // one takes the last, and then the cards are missing.
    EXPECT_EQ(Count(301), 1);
    EXPECT_EQ(ErrorOf("consume", {{"id", "301"}, {"heroid", "16"}}), "CONSUME");
    EXPECT_EQ(Count(301), 1);
    wound();
    Ann.Play("consume", drink);
    EXPECT_EQ(ErrorOf("consume", drink), "CARDS");
    EXPECT_EQ(ErrorOf("consume", {{"id", "101"}}), "CONSUME");
}

// Paying takes two steps: a request opens an order with a number, and a receipt that names the
// product and this number settles it. The same receipt must not pay twice.
TEST_F(Playing, APurchaseAndAVideoArePaidOutOnce) {
    const Json order = Ann.Play("iap", {{"action", "req"}, {"prodid", "1"}})["order"];
    const Values validate{{"action", "val"}, {"productid", "gems_100"}};
    const auto receipt = [&](const std::string& text) { return Values{{"receipt", text}}; };
    const std::string good = "desk:gems_100:" + order["dpl"].Text();
    // A receipt that ends before the order's number settles nothing, and the order stays open for
    // the good one.
    EXPECT_EQ(Ann.Play("iap", validate, receipt("desk:gems_100:"))["orderValidated"].Int(), 0);
    EXPECT_EQ(Ann.Play("iap", validate, receipt(good))["campaign"]["gold2"].Int(), 150);
    EXPECT_EQ(Ann.Play("iap", validate, receipt(good))["orderValidated"].Int(), 0);

    const auto buyPack = [&] { return Ann.Play("iap", {{"action", "req"}, {"prodid", "9"}}); };
    // Both orders are opened before either is paid. So the second can't be turned down when it is
    // asked for, and the payment itself has to check that the pack is already owned.
    const std::string first = buyPack()["order"]["dpl"].Text(), second = buyPack()["order"]["dpl"].Text();
    const auto pay = [&](const std::string& id) {
        return Ann.Play("iap", {{"action", "val"}, {"productid", "starter_pack"}},
                        receipt("desk:starter_pack:" + id));
    };
    const Json store = pay(first)["update"]["store"]["full"]["iap"];
    EXPECT_EQ(store["OWN"]["a"].Print(), "[\"starter_pack\"]");
    EXPECT_EQ(store["STP"]["cb"].Int(), 0);
    EXPECT_EQ(pay(second)["orderValidated"].Int(), 0) << "it is sold once";
    EXPECT_EQ(buyPack()["error"].Text(), "IAP");

    // The number given for the video is needed to report it as seen, and it is used up by that:
    // the second report with it is refused.
    const std::string video = Ann.Play("ads", {{"type", "reqShowVid"}, {"slot", "std"}})["rewardVid"].Text();
    const Values seen{{"type", "complVid"}, {"aid", video}, {"slot", "std"}};
    EXPECT_EQ(Info["ads"]["slots"].Size(), 1u);
    EXPECT_EQ(Ann.Play("ads", seen)["campaign"]["gold2"].Int(), 302);
    EXPECT_EQ(Ann.Play("fullinfo")["ads"]["slots"].Size(), 0u) << "the next video has to wait";
    EXPECT_EQ(ErrorOf("ads", seen), "ADS");
    const Json refused = Ann.Play("ads", {{"type", "reqShowVid"}, {"slot", "std"}});
    EXPECT_EQ(refused["rewardVid"].Text(), "0");
    EXPECT_EQ(refused["ads"]["slots"].Print(), "[]") << "another device offers it no longer";
}

// A 0 leaves a place empty. The cards accepted for 501 must still be there after all the refused
// orders, which the last line checks.
TEST_F(Playing, TheKeepTakesOnlyOwnedCardsThatFitTheirPlace) {
    const auto change = [&](const char* level, const char* cards) {
        return Ann.Play("war", {{"type", "changeDefenseMods"}, {"levelID", level}, {"modIDs", cards}});
    };
    EXPECT_EQ(change("501", "531,0,521")["campaign"]["wMods"].Print(), "[531,0,521]");
    EXPECT_EQ(change("502", "531,0,521")["error"].Text(), "WAR");
    for (const char* cards : {"512", "101", "531,531", "531,0,521,511"})
        EXPECT_EQ(change("501", cards)["error"].Text(), "WAR") << cards;
    EXPECT_EQ(change("101", "531")["error"].Text(), "WAR") << "no battlefield";
    EXPECT_EQ(Ann.Play("fullinfo")["campaign"]["wMods"].Print(), "[531,0,521]");
}

// Every help may be reported twice without an error but is stored once, and an unknown one is not
// stored at all. So after the restart there must be as many entries as names.
TEST_F(Playing, HelpOnceSeenStaysSeen) {
    const auto see = [&](const std::string& help) {
        return Ann.Play("userdata", {{"action", "save"}, {"type", "tutorial"}, {"val", help}});
    };
    // The names are read from the source, so a help added there is tested without a change here.
    // This relies on the list beginning with `NA,` and ending at the first closing brace with a
    // semicolon.
    const std::string header = *ReadFile(SOURCE_DIR "/src/state/codes/HelpTrigger.h");
    // The 3 stands for the letters of `NA,`. From `NA,Cards,Hero};` it cuts 13 - 0 - 3 = 10
    // letters, which are `Cards,Hero`.
    std::istringstream helps(
        header.substr(header.find("NA,") + 3, header.find("};") - header.find("NA,") - 3));
    std::size_t seen = 0;
    // `std::ws` skips line breaks and indentation before each name. `seen` counts names, not
    // reports, because it goes up once after both.
    for (std::string help; std::getline(helps >> std::ws, help, ','); ++seen)
        for (int i = 0; i < 2; ++i) EXPECT_FALSE(see(help).Has("error")) << help;
    EXPECT_EQ(see("Anything")["error"].Text(), "USERDATA");
    Restart();
    EXPECT_EQ(Ann.Play("userdata", {{"action", "load"}})["udata"]["tu"].Size(), seen);
}

TEST_F(Playing, ResettingTheStoryTakesOnlyTheCardsThatItGivesAgain) {
    // Prepares progress that a reset has to undo: area 6 is won, card 431 is owned, and the notes
    // hold something of the story.
    Control("profile", Json::Parse("{\"uid\":" + Ann.UserID + R"(,"areas":{"6":{"won":4,"done":1}},
        "cards":{"431":[2,0]},"notes":{"story":{"spared":1},"skipped":{"6.3":1}}})"));
    EXPECT_GT(Ann.Play("fullinfo")["campaign"]["areas"].Size(), 1u);
    // A battle is left running on purpose; after the reset `gameID` must be 0.
    ASSERT_TRUE(Ann.Play("newgame", {{"area", "6"}, {"deck", "1"}}).Has("game"));
    const Json reply = Ann.Play("profile", {{"type", "resetStory"}});
    EXPECT_EQ(reply["resetStoryOK"].Int(), 1);
    const Json campaign = Ann.Play("fullinfo")["campaign"];
    EXPECT_EQ(campaign["areas"].Size(), 1u);
    EXPECT_EQ(campaign["gameID"].Int(), 0);
    // Gold and heroes are compared with those from before the progress was added, since a reset
    // must not take them.
    EXPECT_EQ(campaign["gold"].Int(), Info["campaign"]["gold"].Int());
    EXPECT_EQ(campaign["heroes"].Size(), Info["campaign"]["heroes"].Size());
    EXPECT_EQ(Count(431), 0) << "the story gives it once more";
    // Unlike 431, this card must stay with all its copies.
    EXPECT_EQ(Count(401), 20);
    // An order with the `uid` alone changes nothing and is used only to read the stored notes,
    // which clients are not sent in this form.
    EXPECT_FALSE(Control("profile", {{"uid", Ann.UserID}})["notes"].Has("story"));
}

// Loads notes and saves them again without a change in between. A key that is renamed or forgotten
// on either side would lose what players have stored.
TEST(StoredNotes, KeepTheirKeys) {
    const Json stored =
        Json::Parse(R"({"tester":1,"premium":1,"visited":1,"seen":500000,"there":500001,"luck":4,"rolls":7,
        "renamed":2,"rated":0,"tutorials":["Cards"],"battles":9,"wins":5,"deck":2,"area":3,"gifts":4,"tips":6,
        "story":{"spared":1},"skipped":{"6.3":1},"explored":{"6":1},"given":{"9.7.431":1},"deckPages":1,"rations":{"war":8589934592},"gauntlet":303,
        "gauntletWeek":2900,"gauntletTold":2901,"gauntletRank":12,"gauntletPrize":3,"keep":{"level":501},
        "war":{"score":1200},"events":{"event7":{"points":5}},"quest":{"clan":1},"login":{"day":3},
        "dailyGems":{"gems":10},"video":{"next":8},"messages":[{"t":"news"}],"packs":{"cp":{"5":3}},
        "dealt":["Bolt"],"shelves":{"s":{"filling":1}},"orders":{"ab":"gems1"},"jobs":{"0":{"type":"Upgrade"}},
        "lent":{"hero":11},"helped":{"1000001":4},"bought":["starter"],"shelvesTold":77,"clan":2,"sharedWeeks":{"8":1}})");
    const Json saved = Notes(stored).Save();
    // The equal size rules out added keys, and the loop below then names each one that is lost or
    // different. Some values are chosen to be hard to keep: `rated` is 0, and the time in
    // `rations` is 2 to the power of 33, too large for 32 bits.
    EXPECT_EQ(saved.Size(), stored.Size());
    for (const auto& [key, value] : stored.AsMembers()) EXPECT_EQ(saved[key].Print(), value.Print()) << key;
}

TEST(StoredProfile, KeepsWhatANewerServerHasAdded) {
    // Additions stand at several depths, from `guild` at the top down to `moss` beside the times
    // of a single card in the keep. Each level has to carry along what it does not know.
    const Json stored = Json::Parse(R"({"gold":500,"cards":{"111":[4,1]},
        "heroes":{"11":{"level":4,"xp":900,"wounds":3,"restedAt":1700000000,"mood":"glad"}},
        "decks":{"1":{"name":"First","valid":1,"heroes":[11,0,0],"worn":[[202,0,0]],"cards":{"111":4},
                      "kept":{"121":2},"gear":{"12":[201,0,0]},"banner":7}},
        "areas":{"6":{"won":2,"done":1,"modes":{"swift":1},"tries":{"day":20000,"n":2,"last":5},"weather":[1]}},
        "gifts":{"1":{"text":"Hello","at":1700000000,"list":[{"t":"gold","v":5}],"taken":[1],"from":"Ben"}},
        "notes":{"keep":{"level":501,"cards":[531],"times":{"531":{"spent":60,"each":[60],"moss":1}},"moat":{"deep":2}},
                 "war":{"score":1200,"aside":{"1001":{"gold":30,"until":1700000000,"silver":1}},"allies":[1002]},
                 "jobs":{"0":{"type":"Craft","made":111,"number":1,"parts":[[401,2]],"seconds":60,"apprentice":1}},
                 "pets":{"cat":1}},
        "quests":{"day":20000,"streak":1,"renewed":1,"raids":0,"daily":{"1":[2,1]},"hints":1},
        "spoils":{"battle":7,"claim":{"xp":[]},"gained":5,"deeds":["win"],
                  "won":{"deck":1,"cards":{"111":2},"ribbon":1},
                  "news":{"cards":[111],"heroes":[],"decks":[],"areas":[6],"gifts":[]},"told":1,"echo":2},
        "guild":{"rank":3}})");
    // The whole text is compared, so saving must neither drop a member nor write defaults for what
    // the stored profile leaves out.
    EXPECT_EQ(Profile(1000, stored).Save().Print(), stored.Print());
}

}  // namespace
