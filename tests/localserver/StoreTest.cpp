/*
 * Checks purchases, payments, packs, rewards for videos and potions by sending the requests of a
 * player to a running server. A test usually writes the profile or a shelf through Control, sends
 * a request as the client would, and compares the reply with the stored profile that Known reads
 * back. What Set does not name stays as it was, so cards, counters and money from earlier steps of
 * a test still count. Time passes in leaps, by moving the server's clock.
 */
#include "Player.h"
#include "base/authored/Authored.h"
#include "battle/cards/CardList.h"

#include <map>
#include <set>
#include <utility>

namespace {

constexpr std::int64_t Hour = 3600, Day = 24 * Hour;

class Buying : public ServerTest {
  protected:
    // Prices marked "C" are paid with gold. Gems are called "gems" in the profile, but "gold2" in
    // the campaign that the client gets.
    Buying() {
        Ann.SignUp("Ann");
        Set(R"("gold":1000,"gems":100,"goldw":100)");
        Ann.Play("fullinfo");
    }
    // The wish holds the members of a JSON object without its braces. It is merged into the
    // profile, and null removes an entry.
    void Set(const std::string& wish) {
        Control("profile", Json::Parse("{\"uid\":" + Ann.UserID + "," + wish + "}"));
    }
    void Lay(const std::string& shelf, const std::string& goods) {
        Set(R"("notes":{"shelves":{")" + shelf + R"(":{"places":)" + goods + "}}}");
    }
    Json Known() { return Control("profile", {{"uid", Ann.UserID}}); }
    static std::string IdOf(const Json& record) { return record.Text().substr(0, record.Text().find('|')); }
    int CountOf(const char* card) { return int(Known()["cards"][card].At(0).Int()); }
    Json Store() { return Ann.Play("storeupdate")["store"]; }
    Json Buy(const char* shelf, int slot, int card, int number = 1) {
        return Ann.Play("store", {{"type", "Buy"},
                                  {"li", shelf},
                                  {"slot", std::to_string(slot)},
                                  {"cardID", std::to_string(card)},
                                  {"number", std::to_string(number)}});
    }
    // Orders a product, pays for it, and returns the reply to its receipt.
    Json Pay(const char* number, const std::string& vendor, const Values& more = {}) {
        // The order's "dpl" goes into the receipt and ties the payment to this one order; a
        // receipt for another order of the same product would differ in that last part.
        const Json order = Ann.Play("iap", {{"action", "req"}, {"prodid", number}})["order"];
        EXPECT_EQ(order["vendID"].Text(), vendor);
        Values receipt{{"action", "val"}, {"productid", vendor}};
        receipt.insert(receipt.end(), more.begin(), more.end());
        return Ann.Play("iap", receipt, {{"receipt", "desk:" + vendor + ":" + order["dpl"].Text()}});
    }

    Player Ann{Running, "tablet"};
};

TEST_F(Buying, TheJournalCountsEachRequestThatTookEffect) {
    const auto restock = [&](const char* number) {
        return Ann.Play("store", {{"type", "Refresh"}, {"li", "G"}, {"netID", number}});
    };
    const auto effects = [&] { return Control("journal")["effects"].Print(); };
    const std::string once = R"({"a":"store","uid":)" + Ann.UserID + R"(,"netID":"7"})";
    EXPECT_TRUE(restock("7").Has("store"));
    EXPECT_TRUE(restock("7").Has("store"));  // repeated: gets the stored reply
    // Neither a look at the store nor a refused purchase may enter the journal. With no gems left,
    // the next restocking fails, so there is one entry although four requests were sent.
    Store();
    Set(R"("gems":0)");
    EXPECT_TRUE(restock("8").Has("error"));
    EXPECT_EQ(effects(), "[" + once + "]");

    Set(R"("gems":100)");
    Ann.Play("fullinfo");  // the client starts again, so this is a new purchase
    restock("7");
    EXPECT_EQ(effects(), "[" + once + "," + once + "]");
}

TEST_F(Buying, APurchaseAtAnOldPriceIsRefused) {
    const auto buy = [&] {
        return Ann.Play("store",
                        {{"type", "Buy"}, {"li", "GE"}, {"slot", "0"}, {"cardID", "0"}, {"c", "150"}});
    };
    // The gold suffices for both packs: 1000 - 150 leaves 850, more than 750. The second request
    // is refused because it still names 150, not for lack of money.
    Lay("GE", R"([{"t":"pack","tt":"cp","a":-1,"c":["C",150]}])");
    EXPECT_TRUE(buy().Has("storeaction"));
    Lay("GE", R"([{"t":"pack","tt":"cp2","a":-1,"c":["C",750]}])");
    EXPECT_EQ(buy()["errortext"].Text(), "The Shop has new goods: this one is gone.");
}

TEST_F(Buying, SoldGoodsLeaveTheShelfUntilItIsRestocked) {
    // "a" is the stock, and -1 means that it has no end. Ten cards at 60 take 600 of the 1000 gold
    // and leave 2 in stock; three cards at 10 then leave 370 gold.
    Lay("G", R"([{"t":"card","id":302,"a":12,"c":["C",60]},{"t":"card","id":401,"a":-1,"c":["C",10]}])");
    const Json reply = Buy("G", 0, 302, 10);
    EXPECT_EQ(reply["storeaction"].Print(), R"({"li":"G","slot":0})");
    EXPECT_EQ(reply["campaign"]["gold"].Int(), 400);
    EXPECT_EQ(CountOf("302"), 10);
    Buy("G", 1, 401, 3);
    Restart();
    const Json shelf = Store()["cards"]["G"];
    EXPECT_EQ(shelf.At(0)["a"].Int(), 2);
    EXPECT_FALSE(shelf.At(0).Has("n"));
    EXPECT_EQ(shelf.At(1)["a"].Int(), -1);

    const std::string before = Known().Print();
    // In turn: more than the 2 that are left, another card than the one in the slot, the card of
    // the neighbouring slot, slots past either end, and a number too large for one purchase.
    for (const auto& [slot, card, number] :
         {std::tuple(0, 302, 3), {0, 303, 1}, {1, 302, 1}, {2, 302, 1}, {-1, 302, 1}, {1, 401, 100'000'000}})
        EXPECT_EQ(Buy("G", slot, card, number)["error"].Text(), "STORE") << slot << " " << card;
    // 38 * 10 = 380 is more than the 370 gold left, so this fails for money and not for stock.
    EXPECT_EQ(Buy("G", 1, 401, 38)["error"].Text(), "MONEY");
    EXPECT_EQ(Buy("X", 0, 302)["error"].Text(), "STORE");
    EXPECT_EQ(Known().Print(), before);

    EXPECT_EQ(Store()["r"].Int(), 0);
    Control("clock", {{"seconds", 8 * Hour}});
    const Json next = Store();
    EXPECT_EQ(next["r"].Int(), 1);
    EXPECT_EQ(next["cards"]["G"].Size(), 5u);
    EXPECT_NE(next["cards"]["G"].Print(), shelf.Print());
}

// Each week, the merchant sells enough materials for every recipe; for mythic cards, each month. Relics are
// left out: the story gives them.
TEST_F(Buying, TheMerchantSellsEnoughForEveryRecipe) {
    // A shelf is filled every 8 hours, which makes 21 fillings a week. Goods whose stock has no
    // end count as 1000 in each filling.
    constexpr int Weeks = 4, FillingsOfWeek = 7 * Day / (8 * Hour), NoEnd = 1000, Mythic = 4;
    std::map<std::string, int> offered[Weeks], inMonth;
    for (auto& week : offered)
        for (int filling = 0; filling < FillingsOfWeek; ++filling) {
            for (const auto& [name, shelf] : Store()["cards"].AsMembers())
                for (const Json& good : shelf.AsItems()) {
                    const int stock = good["a"].Int() < 0 ? NoEnd : int(good["a"].Int());
                    if (!good.Has("d")) continue;
                    week[IdOf(good["d"])] += stock;
                    inMonth[IdOf(good["d"])] += stock;
                }
            Control("clock", {{"seconds", 8 * Hour}});
        }
    const CardList cards(SOURCE_DIR "/content/cards/cards.json");
    const Json areas = ReadAuthored(SOURCE_DIR "/localserver/world/areas.json");
    const auto isOfStory = [&](int part) {
        const auto gives = [&](const Json& reward) { return reward["id"].Int() == part; };
        // The subtype alone is not enough to leave a part out: an area must also give it as a
        // reward, or a recipe might ask for something that comes from nowhere.
        return cards.Find(part)->SubType == "qu" &&
               std::ranges::any_of(areas.AsItems(), [&](const Json& area) {
                   return std::ranges::any_of(area["rewards"].AsItems(), gives);
               });
    };
    int asked = 0;
    const auto expect = [&](const Json& part, const Json& number, int rarity, const std::string& what) {
        // Parts from the story are counted too, since the count just shows that recipes were read
        // at all. An ID that was not offered reads as 0 in the maps, so a demand for it fails.
        ++asked;
        if (isOfStory(int(part.Int()))) return;
        const std::string id = part.Text();
        if (rarity == Mythic) {
            EXPECT_GE(inMonth[id], number.Int()) << id << " for " << what;
            return;
        }
        for (auto& week : offered) EXPECT_GE(week[id], number.Int()) << id << " for " << what;
    };
    const Json page = cards.CraftPage(), rules = page["rules"]["ability"];
    for (const Json& recipe : page["recipes"].AsItems())
        for (const Json& part : recipe["in"].AsItems()) {
            const CardList::Card& made = *cards.Find(int(recipe["ID"].Int()));
            expect(part.At(0), part.At(1), made.Rarity, made.Values["name"].Text());
        }
    for (int rarity = 0; rarity <= Mythic; ++rarity) {
        const auto place = std::size_t(rarity);
        const std::string what = "abilities of rarity " + std::to_string(rarity);
        // The costs are lists with one place for each rarity from 0 to 4. The base card is the
        // same for all of them, the power card differs by rarity, and the card of each class is
        // checked on its own.
        expect(rules["basecard"], rules["basecost"].At(place), rarity, what);
        expect(rules["powercard"].At(place), rules["powercost"].At(place), rarity, what);
        for (const auto& [name, part] : rules["classcard"].AsMembers())
            expect(part, rules["classcost"].At(place), rarity, what);
    }
    EXPECT_GT(asked, 60);
}

TEST_F(Buying, AShelfIsFilledAnewForGems) {
    Lay("W", R"([{"t":"card","id":511,"a":0,"c":["W",60]}])");
    const Json reply = Ann.Play("store", {{"type", "Refresh"}, {"li", "W"}});
    // Restocking costs 5 gems: 100 become 95, and 4 are too few in the last check. The store shows
    // the same goods afterwards, so the new shelf was kept and not drawn again.
    EXPECT_EQ(reply["campaign"]["gold2"].Int(), 95);
    EXPECT_EQ(reply["store"]["cards"]["W"].Size(), 4u);
    EXPECT_EQ(reply["store"]["cards"]["W"].Print(), Store()["cards"]["W"].Print());
    EXPECT_EQ(Ann.Play("store", {{"type", "Refresh"}, {"li", "GE"}})["error"].Text(), "STORE");
    Set(R"("gems":4)");
    EXPECT_EQ(Ann.Play("store", {{"type", "Refresh"}, {"li", "G"}})["error"].Text(), "MONEY");
}

TEST_F(Buying, AnEpicCardComesWithTheTenthPackAtTheLatest) {
    Lay("GE", R"([{"t":"pack","tt":"cp","a":-1,"c":["C",1]}])");
    int packs = 0;
    bool isEpic = false;
    // "3" tells in how many packs an epic card is due. It stands at 9 after a first pack without
    // one and at 1 after the ninth; the tenth must bring the card and sets it to 10 again. The
    // loop ends after the first epic card, and the pack that held it is included in packs and so
    // in the gold spent.
    for (; packs < 10 && !isEpic; ++packs) {
        const Json reply = Buy("GE", 0, 0);
        const Json& cards = std::as_const(reply)["storeaction"]["cards"];
        ASSERT_EQ(cards.Size(), 5u);
        EXPECT_EQ(reply["storeaction"]["pack"].Text(), "cp");
        for (const Json& card : cards.AsItems()) {
            EXPECT_EQ(card["n"].Int(), 1) << "so many the client gives him";
            const std::string id = IdOf(card["d"]);
            EXPECT_GE(CountOf(id.c_str()), 1);
            EXPECT_LE(CountOf(id.c_str()), 4) << "more do not fit into a deck";
            const auto fields = Fields(card["d"].Text());
            const std::string &rarity = fields.at(8), &heroClass = fields.at(11);
            EXPECT_TRUE(heroClass == "f" || heroClass == "x" || rarity == "4")
                << "he has a fighter only: " << card["d"].Text();
        }
        const Json& left = std::as_const(reply)["campaign"]["ps"]["cp"];
        isEpic = left["3"].Int() == 10;
        EXPECT_EQ(left["3"].Int(), isEpic ? 10 : 9 - packs);
    }
    EXPECT_TRUE(isEpic) << "an epic card is due with the tenth pack";
    EXPECT_EQ(Known()["gold"].Int(), 1000 - packs);
}

TEST_F(Buying, AMessageNamesTheCardsOfAPackThatWasNotOpened) {
    // Asking for "fullinfo" delivers the message, so a second call no longer finds it: each call
    // of told uses up what it returns.
    const auto told = [&] {
        for (const Json& message : Ann.Play("fullinfo")["msgs"].AsItems())
            if (message["t"].Text() == "pack") return message["txt"].Text();
        return std::string();
    };
    Lay("GE", R"([{"t":"pack","tt":"cp","a":-1,"c":["C",1]}])");
    Buy("GE", 0, 0);
    EXPECT_NE(told(), "");
    EXPECT_EQ(told(), "") << "once";
    Pay("9", "starter_pack");
    EXPECT_EQ(told().substr(0, 33), "You have received 150 gems.\nYou h")
        << "nobody asks again after what he owns";
    EXPECT_EQ(told(), "");
    Buy("GE", 0, 0);
    Ann.Play("newgame", {{"area", "6"}, {"deckID", "1"}});
    EXPECT_EQ(told(), "") << "he has seen it and plays on";
    for (const bool hasTurnedAll : {true, false}) {
        const Json pack = Buy("GE", 0, 0);
        // "seen" tells up to what time the player has looked at cards. With the pack's own time,
        // no message is due; with 9 seconds less, the pack counts as not seen.
        Ann.Play("infoRefresh", {{"seen", std::to_string(pack["t"].Int() - (hasTurnedAll ? 0 : 9))}});
        EXPECT_EQ(told() == "", hasTurnedAll) << "or those of the pack before";
    }
}

// Of the cards 101 to 199, the player lacks only 104.
TEST_F(Buying, NoPackHoldsACardTwice) {
    std::string cards;
    // With a single missing card, a pack that favours what the player lacks could draw it for
    // several places. The cards are set anew before each of the 8 packs, since the pack before has
    // changed them.
    for (int id = 101; id < 200; ++id)
        if (id != 104) cards += (cards.empty() ? "\"" : ",\"") + std::to_string(id) + "\":[4,0]";
    for (int pack = 0; pack < 8; ++pack) {
        Set("\"cards\":{" + cards + R"(,"104":[0,0]})");
        Lay("GE", R"([{"t":"pack","tt":"cp","a":-1,"c":["C",1]}])");
        const Json reply = Buy("GE", 0, 0);
        std::set<std::string> drawn;
        for (const Json& card : std::as_const(reply)["storeaction"]["cards"].AsItems())
            EXPECT_TRUE(drawn.insert(IdOf(card["d"])).second) << IdOf(card["d"]) << " in pack " << pack;
        EXPECT_EQ(drawn.size(), 5u);
    }
}

// A deck holds at most two mythic cards of a class, and four copies of each other card.
TEST_F(Buying, APackBringsTheMythicCardThatADeckCanStillTake) {
    Set(R"("heroes":{"12":{"level":1},"13":{"level":1},"14":{"level":1}})");
    for (const std::string lacking : {"104", "124", "164"}) {
        // A "4" of 1 makes a mythic card due with the next pack. All three cards are first set to
        // two copies, then one is lowered to 1, so it alone among them has room left in a deck.
        Set(R"("cards":{"104":[2,0],"124":[2,0],"164":[2,0]},"notes":{"packs":{"cp":{"4":1}}})");
        Set("\"cards\":{\"" + lacking + "\":[1,0]}");
        Lay("GE", R"([{"t":"pack","tt":"cp","a":-1,"c":["C",1]}])");
        const Json reply = Buy("GE", 0, 0);
        EXPECT_EQ(IdOf(reply["storeaction"]["cards"].At(4)["d"]), lacking);
    }
}

// Clients may show an old price for the four orders of this test: it rises with each purchase, or only the
// server knows it.
TEST_F(Buying, AnOrderAtAnOldPriceIsRefusedWithTheNewPrice) {
    Set(R"("gems":2000,"notes":{"premium":1,"rations":{"war":9000000000}})");
    const auto gems = [&] { return Known()["gems"].Int(); };
    struct Order {
        std::string Page{};
        Values What{};
    };
    // Each order is first given with a price of 1, which must cost nothing, and then with the
    // price read from the refusal, which must be exactly what is taken.
    for (const auto& [page, what] :
         {Order{"profile", {{"type", "nameChange"}, {"name", "Mirela"}}},
          Order{"deck", {{"deckAction", "buyPage"}}}, Order{"store", {{"type", "Refresh"}, {"li", "G"}}},
          Order{"war", {{"type", "refill"}, {"pay", "gems"}}}}) {
        const auto order = [&](int shown) {
            Values values = what;
            values.emplace_back("c", std::to_string(shown));
            return Ann.Play(page, values);
        };
        const auto before = gems();
        const Json refused = order(1);
        EXPECT_EQ(refused["error"].Text(), "PRICE") << page;
        EXPECT_EQ(gems(), before) << page;
        const int price =
            std::stoi(refused["errortext"].Text().substr(std::string("The price is now ").size()));
        EXPECT_FALSE(order(price).Has("error")) << page;
        EXPECT_EQ(gems(), before - price) << page;
    }
}

TEST_F(Buying, ARepeatedReceiptGetsTheSameMessagesAgain) {
    const Json order = Ann.Play("iap", {{"action", "req"}, {"prodid", "9"}})["order"];
    const auto settle = [&] {
        return Ann.Play("iap", {{"action", "val"}, {"productid", "starter_pack"}},
                        {{"receipt", "desk:starter_pack:" + order["dpl"].Text()}});
    };
    const Json first = settle();
    // The restart shows that the messages are stored with the settled order and not just held in
    // memory. The goods are not given again: the gems stay at 100 + 150 = 250.
    Restart();
    const Json again = settle();
    EXPECT_EQ(again["rejectAction"].Text(), "complete");
    EXPECT_EQ(again["orderMsgs"].Print(), first["orderMsgs"].Print());
    EXPECT_EQ(Known()["gems"].Int(), 250) << "handed over once";
}

TEST_F(Buying, AReceiptIsSettledOnlyForItsBuyer) {
    const std::string order = Ann.Play("iap", {{"action", "req"}, {"prodid", "1"}})["order"]["dpl"].Text();
    Player ben(Running, "the same tablet");
    ben.SignUp("Ben");
    const auto bring = [&](Player& who) {
        return who.Play("iap", {{"action", "val"}, {"productid", "gems_100"}},
                        {{"receipt", "desk:gems_100:" + order}});
    };
    // A receipt that is already settled gets "complete" as its "rejectAction", so Ben must not see
    // that field: the receipt is still open for Ann. Twenty further orders of the same product
    // must not push hers out either.
    EXPECT_FALSE(bring(ben).Has("rejectAction"));
    for (int month = 0; month < 20; ++month) Pay("1", "gems_100");  // the open order stays
    EXPECT_EQ(bring(Ann)["orderValidated"].Int(), 1);
}

TEST_F(Buying, AProductHandsOverAllOfItsGoods) {
    const Json starter = Store()["iap"]["STP"];
    EXPECT_EQ(starter["is"]["card"].Text().substr(0, 4), "231|");
    const Json reply = Pay("9", "starter_pack");
    EXPECT_EQ(reply["campaign"]["gold2"].Int(), 250);
    EXPECT_EQ(reply["orderMsgs"].Size(), 3u);
    EXPECT_EQ(CountOf("231"), 1);
    int cards = 0;
    for (const auto& [card, copies] : Known()["cards"].AsMembers()) cards += int(copies.At(0).Int());
    EXPECT_GE(cards, 26);

    // Daily gems can be bought again only when their 30 days are over.
    const Json daily = Pay("6", "gems_daily");
    const Json told = daily["update"]["store"]["full"]["iap"]["MSC"].At(0);
    EXPECT_EQ(told["cb"].Int(), 0);
    EXPECT_EQ(told["exp"].Int() / Day, 30) << "as many as he is promised";
    EXPECT_EQ(told["gems"].Int(), 700);
    EXPECT_EQ(Ann.Play("iap", {{"action", "req"}, {"prodid", "6"}})["error"].Text(), "IAP");
    EXPECT_EQ(Ann.Play("timedEvent", {{"do", "claim"}, {"teid", "gems"}})["campaign"]["gold2"].Int(), 370);
    // The claim above is the first of 30, and the loop adds the other 29. Before each of these the
    // product is still closed, and after the last it can be bought again.
    for (int day = 1; day < 30; ++day) {
        EXPECT_EQ(Store()["iap"]["MSC"].At(0)["cb"].Int(), 0);
        Control("clock", {{"seconds", Day}});
        Ann.Play("timedEvent", {{"do", "claim"}, {"teid", "gems"}});
    }
    EXPECT_EQ(Store()["iap"]["MSC"].At(0)["cb"].Int(), 1);
}

TEST_F(Buying, ABundleIsSoldForTwoDaysAWeek) {
    const auto isThere = [&] {
        const Json products = Store()["iap"]["MSC"];
        // The daily gems take the first place in this list, so the bundle is there when a second
        // product is.
        if (products.Size() < 2) return false;
        EXPECT_GT(products.At(1)["exp"].Int(), 0) << "it says until when";
        return true;
    };
    // Starts on a full hour.
    Control("clock", {{"seconds", Hour - Ann.Play("infoRefresh")["t"].Int() % Hour}});
    int hours = 0;
    // The week is sampled once an hour, just after the hour has begun. 48 hits are therefore two
    // days, even if the sale runs across the end of the sampled week and shows up in two pieces.
    for (int hour = 0; hour < 168; ++hour) {
        hours += isThere();
        Control("clock", {{"seconds", Hour}});
    }
    EXPECT_EQ(hours, 48);
}

TEST_F(Buying, APremiumAccountUnlocksDecksAndTheLockedReward) {
    const auto leaveACard = [this] {
        // Battle 7 holds a locked card, and the second reward of its claim is marked with "l".
        // Clearing "premium" and "bought" lets the test pay for the same product twice.
        Set(R"("notes":{"premium":0,"bought":[]},"spoils":{"battle":7,"locked":{"t":"card","id":113,"n":2},
            "claim":{"rws":{"std":[{"t":"card","d":"101|"},{"t":"card","d":"113|","l":1,"ad":1}]}}})");
    };
    leaveACard();
    EXPECT_EQ(Pay("8", "premium")["orderMsgs"].At(1).Text(), "You have received this: Reaper's Waltz (2).")
        << "the proof came after he had left the battle";
    EXPECT_EQ(CountOf("113"), 2);
    Set(R"("cards":{"113":null})");
    leaveACard();
    const Json reply = Pay("8", "premium", {{"gid", "7"}});
    EXPECT_EQ(reply["orderMsgs"].Size(), 1u) << "it opens before his eyes";
    EXPECT_EQ(reply["campaign"]["pr"].Int(), 1);
    EXPECT_EQ(reply["campaign"]["ds"].Int(), 9);
    EXPECT_FALSE(reply["update"]["store"]["full"]["iap"].Has("PRM"));
    EXPECT_EQ(CountOf("113"), 2);
    const Json claim = Ann.Play("claim", {{"t", "game"}, {"gameid", "7"}})["claim"];
    EXPECT_FALSE(claim["rws"]["std"].At(1).Has("l"));
}

TEST_F(Buying, AVideoUnlocksTheCardOfItsBattleOnce) {
    const char* spoils =
        R"("spoils":{"battle":7,"locked":{"t":"card","id":113,"n":2},"claim":{"rws":{"std":[]}}})";
    const auto request = [&](const char* battle) {
        return Ann.Play("ads", {{"type", "reqShowVid"}, {"slot", "rwc"}, {"gid", battle}})["rewardVid"]
            .Text();
    };
    // The server answers "0" when there is nothing to unlock, be it that there are no spoils or
    // that they belong to another battle. Starting a video hands over nothing, and its ID is good
    // for one completion.
    EXPECT_EQ(request("7"), "0");
    Set(spoils);
    EXPECT_EQ(Ann.Play("claim", {{"t", "game"}, {"gameid", "7"}})["ads"]["slots"].Print(),
              R"(["std","rwc"])");
    EXPECT_EQ(request("6"), "0");
    const Values seen{{"type", "complVid"}, {"aid", request("7")}, {"slot", "rwc"}};
    EXPECT_EQ(CountOf("113"), 0) << "not before he has seen it";
    EXPECT_EQ(Ann.Play("ads", seen)["ads"]["slots"].Print(), R"(["std"])");
    EXPECT_EQ(CountOf("113"), 2);
    EXPECT_EQ(Ann.Play("ads", seen)["error"].Text(), "ADS");

    // The video may end after the player has left the battle.
    Set(spoils);
    // The spoils are gone when this video ends, so the card has to be remembered with the video
    // from its start. Two more copies make 4.
    const Values late{{"type", "complVid"}, {"aid", request("7")}, {"slot", "rwc"}};
    Set(R"("spoils":null)");
    Ann.Play("ads", late);
    EXPECT_EQ(CountOf("113"), 4);
}

// The player begins both videos before the first one ends.
TEST_F(Buying, VideosForGemsAndForACardCanOverlap) {
    const auto begin = [&](const char* slot) {
        return Ann.Play("ads", {{"type", "reqShowVid"}, {"slot", slot}, {"gid", "7"}})["rewardVid"].Text();
    };
    const auto finish = [&](const std::string& video) {
        return !Ann.Play("ads", {{"type", "complVid"}, {"aid", video}}).Has("error");
    };
    Set(R"("spoils":{"battle":7,"locked":{"t":"card","id":113,"n":2},"claim":{"rws":{"std":[]}}})");
    const std::string card = begin("rwc"), gems = begin("std");
    EXPECT_EQ(begin("other"), "0");
    EXPECT_TRUE(finish(gems));
    EXPECT_EQ(begin("std"), "0") << "the next one is due in some hours";
    EXPECT_TRUE(finish(card));
    // All four must be refused for this to hold. The empty ID and the "0" of a refused request
    // must not pass for a video.
    EXPECT_FALSE(finish(card) || finish(gems) || finish("") || finish("0"));
    EXPECT_EQ(CountOf("113"), 2);
    EXPECT_EQ(Known()["gems"].Int(), 102);

    // An older server has stored videos together with the card that they unlock.
    const std::string old = R"(","slot":"rwc","battle":6,"card":{"t":"card","id":113,"n":1},"next":8}})";
    // A video stored under the ID "0" is still refused, as that is the answer for no video. The
    // other one gives its single card: 2 + 1 = 3.
    for (const std::string id : {"0", "old"}) {
        Set(R"("notes":{"video":{"id":")" + id + old);
        EXPECT_EQ(finish(id), id == "old") << "or refused there";
    }
    EXPECT_EQ(CountOf("113"), 3);
}

TEST_F(Buying, PlayersAreAskedForARatingAfterFiveVictories) {
    const auto isAsked = [&] { return Ann.Play("fullinfo")["campaign"].Has("rate"); };
    Set(R"("notes":{"wins":4})");
    EXPECT_FALSE(isAsked());
    Set(R"("notes":{"wins":5})");
    EXPECT_TRUE(isAsked());
    // The five wins stay in the profile, so it is the answer that ends the asking.
    Ann.Play("ratePrompt", {{"choice", "2"}});
    EXPECT_FALSE(isAsked());
}

TEST_F(Buying, ExperiencePotionsRaiseAHerosLevel) {
    Set(R"("cards":{"306":[2,0]},"heroes":{"11":{"level":1,"xp":90,"renown":0,"renownXP":8}})");
    const Json reply = Ann.Play("consume", {{"t", "consume"}, {"id", "306"}, {"heroid", "11"}});
    const Json& learned = std::as_const(reply)["heroXP"];
    // Both pairs are values before and after. The experience runs on from 90 to 150, while the
    // renown counts anew once its level has risen to 1, so that 5 can follow 8.
    EXPECT_EQ(learned["xp"].Print(), "[90,150]");
    EXPECT_EQ(learned["xp2"].Print(), "[8,5]");
    ASSERT_EQ(learned["levelcards"].Size(), 1u) << "one for the second level";
    EXPECT_EQ(CountOf(IdOf(learned["levelcards"].At(0)).c_str()), 1) << "that he did not know";
    const Json hero = reply["campaign"]["heroes"].At(0);
    EXPECT_EQ(hero["l"].Int(), 2);
    EXPECT_EQ(hero["l2"].Int(), 1);
    EXPECT_EQ(CountOf("306"), 1);

    Lay("G", R"([{"t":"card","id":306,"a":3,"c":["C",15]}])");
    EXPECT_TRUE(Buy("G", 0, 306).Has("storeaction"));
    // The shelf still has two potions and the gold suffices, so the refusal comes from the hero,
    // who has nothing more to gain at level 15 with renown 3.
    Set(R"("heroes":{"11":{"level":15,"renown":3}})");
    EXPECT_TRUE(Buy("G", 0, 306).Has("error")) << "nobody is left to drink it";
}

}  // namespace
