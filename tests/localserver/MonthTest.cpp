// A player who plays at random for 30 days. Each change of his money and cards has to be exactly what the
// replies have announced.
#include "Player.h"
#include "battle/rules/Dice.h"

#include <map>
#include <sstream>

namespace {

constexpr int Hour = 3600, Day = 24 * Hour;

// Amounts of "gold", "gems" and "goldw", and of cards by their number.
using Goods = std::map<std::string, std::int64_t>;

// An empty field at the end is dropped, and an empty record gives no fields at all, so check the
// size before taking a field by its place.
std::vector<std::string> Fields(const std::string& record) {
    std::vector<std::string> fields;
    std::istringstream text(record);
    for (std::string field; std::getline(text, field, '|');) fields.push_back(field);
    return fields;
}

// Adds a card of a reply, with the number of copies in its record unless `copies` is given.
void AddCard(Goods& goods, const Json& record, std::int64_t copies = 0) {
    constexpr std::size_t Number = 27;
    const std::vector<std::string> fields = Fields(record.Text());
    // The assertion leaves only this function. The test goes on without the card, so the
    // comparison in `Expect` will most likely fail as well.
    ASSERT_GT(fields.size(), Number) << record.Print();
    goods[fields[0]] += copies > 0 ? copies : std::stoi(fields[Number]);
}

// Adds an entry of a list of rewards.
void AddReward(Goods& goods, const Json& reward) {
    // Cards count by "n", or else by "a", but at least once. Anything else is added under the name
    // of its kind, which has to be a name that `Books` uses, or `Expect` finds a difference.
    const std::string kind = reward["t"].Text();
    if (kind == "card")
        AddCard(goods, reward["d"], reward["n"].Int(std::max<std::int64_t>(reward["a"].Int(), 1)));
    else
        goods[kind] += reward["v"].Int();
}

// Plays against the test server and keeps books on the player. An action calls `Forget`, sends its
// requests, collects in `Goods` what the replies promise, and passes that to `Expect`, which
// compares it with the profile on the server. `Info` is a snapshot that actions read but don't
// renew, so the test has to load it again before actions that depend on it.
class Month : public ServerTest {
  public:
    // ---- actions of the player ----
    void Arm();
    void Fight();
    void Compete();
    void FightIn(const Json& area);
    void Raid();
    void End(const std::string& battle, const std::string& source);
    void OpenGifts();
    void ClaimQuests();
    void TakeLogin();
    void Shop();
    void Craft();
    void Drink();
    void TakeEarnings();
    void WatchVideo();

  protected:
    // The clock is moved to midnight and 7 hours on. At 10:00 that is 86400 - 36000 + 25200 =
    // 75600 seconds, or 21 hours, which leads to 7:00 of the next day. `Info` is loaded after
    // this, so that it fits the new time.
    Month() {
        Ann.SignUp("Ann");
        Control("profile", {{"uid", Ann.UserID}, {"notes", {{"tester", 1}}}});
        // The player begins to play at 7 o'clock each day.
        Control("clock", {{"seconds", Day - Ann.Play("infoRefresh")["t"].Int() % Day + 7 * Hour}});
        Info = Ann.Play("fullinfo");
    }

    // Callers use the result as an index, so they rely on 0 to `count` - 1. One source of chance
    // serves all choices, so an added or removed call shifts every later one.
    int Below(int count) { return _chance.Roll(count); }
    // Read from the profile and not from a reply to the player, so that the announcements are
    // checked against a separate source. Money and cards share one map, with card numbers as
    // names.
    Goods Books() {
        const Json own = Control("profile", {{"uid", Ann.UserID}});
        Goods books;
        for (const char* money : {"gold", "gems", "goldw"}) books[money] = own[money].Int();
        for (const auto& [card, copies] : own["cards"].AsMembers()) books[card] = copies.At(0).Int();
        return books;
    }
    // Expects that the player's possessions have changed by exactly this since the last call.
    void Expect(const std::string& source, const Goods& announced) {
        // Stores the new books and keeps the old ones for the comparison, so each call also sets
        // the start of the next one. A card that the old books lack counts as 0.
        const Goods before = std::exchange(_books, Books());
        Goods came;
        for (const auto& [kind, number] : _books) {
            const auto old = before.find(kind);
            if (const auto more = number - (old == before.end() ? 0 : old->second); more != 0)
                came[kind] = more;
        }
        Goods told = announced;
        // `came` holds only real changes, so an announced 0, such as the gems of a battle without
        // a toll, has to go before the two are compared.
        std::erase_if(told, [](const auto& one) { return one.second == 0; });
        EXPECT_EQ(came, told) << "day " << Today << ": " << source;
        // Counted even if the comparison failed. The end of the test reads this to see which
        // sources occurred at all.
        ++Account[source];
    }
    void Forget() { _books = Books(); }  // `Expect` will ignore all changes until now

    Player Ann{Running, "ann's phone"};
    Json Info{};
    // The test uses this as its loop variable, so that a failure in `Expect` can name the day.
    int Today = 0;
    std::map<std::string, int> Account{};  // how often `Expect` was called for each source

  private:
    Dice _chance{7};
    std::int64_t _toll = 0;  // the toll of the area that the player has entered
    Goods _books{};
};

// Saves a deck with the player's first heroes and as many cards as fit.
void Month::Arm() {
    constexpr std::size_t Type = 3, Rarity = 8, Number = 27;
    constexpr int Most = 80, CopiesOfOne = 4;
    std::string heroes, cards;
    const Json& own = std::as_const(Info)["campaign"];
    // Needs a player with at least three heroes.
    for (std::size_t i = 0; i < 3; ++i)
        heroes += (i == 0 ? "" : ",") + std::to_string(own["heroes"].At(i)["ID"].Int());
    int size = 0;
    for (const Json& card : own["cards"].AsItems()) {
        const std::vector<std::string> fields = Fields(card.Text());
        // The smallest of the copies owned, the limit for one card and the room left: with 78
        // cards in the deck and 6 copies owned, it is 2. Once 80 are in, it is 0 and the remaining
        // cards are skipped below.
        const int copies = std::min({std::stoi(fields[Number]), CopiesOfOne, Most - size});
        if (fields[Type] != "a" || fields[Rarity] == "4" || copies < 1) continue;
        cards += (cards.empty() ? "" : ",") + fields[0] + "=" + std::to_string(copies);
        size += copies;
    }
    const Json reply =
        Ann.Play("deck", {{"deckID", "1"}, {"name", "All"}, {"heroes", heroes}, {"cards", cards}});
    EXPECT_TRUE(reply.Has("deck")) << reply.Print();
}

// Fights in the next area of the story, or in a random open one.
void Month::Fight() {
    const Json& areas = std::as_const(Info)["campaign"]["areas"];
    Json area = areas.At(std::size_t(Below(int(areas.Size()))));
    const std::int64_t next = Info["campaign"]["areaID"].Int();
    // The area with the id "areaID" replaces the random choice in one of three cases. The chance
    // is drawn only when that area is in the list.
    for (const Json& one : areas.AsItems())
        if (one["ID"].Int() == next && Below(3) == 0) area = one;
    FightIn(area);
}

// Fights for the clan's quest and in the gauntlet.
void Month::Compete() {
    // Uses the deck that `Arm` has saved as number 1, so it has to come after it.
    const Json areas = std::as_const(Info)["campaign"]["areas"];
    for (const Json& area : areas.AsItems())
        if (area["type"].Text() == "Clan" || area["cp"].Text() == "gauntlet") FightIn(area);
}

void Month::FightIn(const Json& area) {
    Values values{{"area", area["ID"].Text()}, {"deckID", "1"}};
    const Json& modes = area["chl"]["t"];
    // A challenge is possible only in an area with "cpl" 1, "og" 0 and at least one mode, and is
    // then chosen half of the time. It adds a third value to the request, by which the name of the
    // source is chosen below.
    if (area["cpl"].Int() == 1 && area["og"].Int() == 0 && modes.Size() > 0 && Below(2) == 0)
        values.emplace_back("chl", modes.At(std::size_t(Below(int(modes.Size())))).Text());
    // Comes before "newgame", so that whatever the start of the battle costs is part of the
    // comparison in `End`.
    Forget();
    const Json reply = Ann.Play("newgame", values);
    // A refusal must give a reason and must not change the player's possessions.
    if (reply.Has("loadGameError")) {
        EXPECT_NE(reply["errorText"].Text(), "");
        return Expect("refused", {});
    }
    // Kept for `End`, where the toll is counted against the rewards.
    _toll = area["entry"]["gemcost"].Int();
    End(reply["game"]["ID"].Text(), values.size() > 2 ? "challenge" : "battle");
}

void Month::Raid() {
    const Json found = Ann.Play("war", {{"type", "find"}})["oppo"]["us"];
    // Without opponents there is no raid, and nothing is counted for it.
    if (found.Size() == 0) return;
    const std::string opponent = found.At(std::size_t(Below(int(found.Size()))))["uid"].Text();
    Forget();
    const Json reply = Ann.Play("war", {{"type", "start"}, {"userID", opponent}, {"deckID", "1"}});
    if (!reply.Has("loadGameError")) End(reply["game"]["ID"].Text(), "raid");
}

// Gives up the battle with a chance of 1 in 4. Otherwise wins it, and checks what the player gets.
void Month::End(const std::string& battle, const std::string& source) {
    // Taking the toll also resets it, so that a later raid, which sets none, doesn't count it
    // again.
    const std::int64_t toll = std::exchange(_toll, 0);
    if (Below(4) == 0) {
        Ann.Play("cancelgame", {{"gameid", battle}});
        // Expects no change at all since before the start, so after giving up the player must not
        // be missing a toll either.
        return Expect("given up", {});
    }
    // `last` is the element that the player answers next. The first answer is "tm", and after that
    // it is the last element of each reply, until an "egf" arrives or 20 answers have been given.
    Json last{{"t", "tm"}};
    std::string surplus;
    Goods goods{{"gems", -toll}};
    // Before the end, scenes may ask questions or give a chest.
    for (int answers = 0; last["t"].Text() != "egf" && answers < 20; ++answers) {
        if (source == "raid") {
            // The order "tm" cannot end a real raid. The server is told instead that the next end of a turn
            // wins, and the player answers the questions that come before.
            Control("battle", {{"end", "won"}});
            const Json kept = Control("profile", {{"uid", Ann.UserID}})["battle"];
            last = kept["scene"]["question"].IsNull() ? Json{{"t", "eti"}} : kept["scene"]["question"];
            surplus = SurplusOf(kept);
        }
        // The answers run through 1, 2, 3, 4 and begin again, so a question that is asked
        // repeatedly gets different ones.
        const int choice = last["t"].Text() == "cs" ? 0 : 1 + answers % 4;  // 0: no help from the clan
        // The choice goes out as "A0oc" if the element has "opt", and otherwise as "A0claim".
        const Json reply =
            Ann.Play("actions", {{"gameid", battle},
                                 {"aCount", "1"},
                                 {"A0t", last["t"].Text()},
                                 {"A0dc", surplus},
                                 {last.Has("bid") ? "A0blockid" : "A0none", last["bid"].Text()},
                                 {last.Has("opt") ? "A0oc" : "A0claim", std::to_string(choice)}});
        // "gold" in a scene is the player's new total, so the difference from the books is
        // assigned and not added. With 500 in the books, totals of 530 and then 510 leave 10, not
        // 40.
        for (const Json& element : reply["actions"].AsItems()) {
            // A scene gives or takes gold.
            if (const Json& now = element["c"]["gold"]; element["t"].Text() == "ac" && !now.IsNull())
                goods["gold"] = now.Int() - _books["gold"];
            // The cards of "nac" are plain records, while those of "nacr" are entries of rewards
            // with a kind and a number.
            for (const Json& card : element["cs"].AsItems())
                if (element["t"].Text() == "nac")
                    AddCard(goods, card);
                else if (element["t"].Text() == "nacr")
                    AddReward(goods, card);
            last = element;
        }
    }
    const Json claim = Ann.Play("claim", {{"t", "game"}, {"gameid", battle}})["claim"];
    const Json& rewards = claim["rws"];
    // Added to what scenes have already changed. A raid pays its main reward in "goldw", any other
    // battle in "gold".
    goods[source == "raid" ? "goldw" : "gold"] += rewards["main"]["v"].Int();
    // Cards with an "l" of 1 are in the list but are not expected to reach the player.
    for (const char* kind : {"std", "res"})
        for (const Json& card : rewards[kind].AsItems())
            if (card["l"].Int() != 1) AddCard(goods, card["d"]);
    for (const char* list : {"area", "war"})
        for (const Json& reward : rewards[list].AsItems()) AddReward(goods, reward);
    for (const Json& chest : rewards["chests"].AsItems()) AddReward(goods, chest["l"]);
    // Cards that came with the experience of the heroes are listed apart from the other rewards.
    for (const Json& hero : claim["xp"].AsItems())
        for (const Json& card : hero["c"].AsItems()) AddCard(goods, card);
    // Compared before the closing "egf" is sent, so changes made by that request are not part of
    // this check.
    Expect(source, goods);
    Ann.Play("actions", {{"gameid", battle},
                         {"aCount", "1"},
                         {"A0t", "egf"},
                         {"A0blockid", last["bid"].Text()},
                         {"A0clientResponse", "claimOK"}});
}

// Goes by the gifts in `Info`, which has to be fresh, or rewards that are already taken would be
// claimed again.
void Month::OpenGifts() {
    for (const Json& gift : std::as_const(Info)["campaign"]["rewards"].AsItems())
        for (std::size_t place = 0; place < gift["rw"].Size(); ++place) {
            const Json& reward = gift["rw"].At(place);
            // Places with an "a" of 0 are passed over but still counted, because the server is
            // told the place in the full list.
            if (reward["a"].Int() == 0) continue;
            Forget();
            const Json reply = Ann.Play(
                "claim", {{"t", "reward"}, {"rid", gift["ID"].Text()}, {"rslot", std::to_string(place)}});
            // What the reply names goes first: a single card, then a list of rewards. Only if it
            // has neither does the gift's own entry count as the announcement.
            const Json& action = reply["rewardaction"];
            Goods goods;
            if (action.Has("rCard"))
                AddCard(goods, action["rCard"]);
            else if (action.Has("ris"))
                for (const Json& inside : action["ris"].AsItems()) AddReward(goods, inside);
            else
                AddReward(goods, reward);
            // Without this, a reply that the test fails to read would pass if the player got
            // nothing either.
            EXPECT_GT(goods.size(), 0u) << gift.Print();
            const std::string text = gift["t"].Text();
            // The name ends at the first ":" or ".", so gifts that differ only after it share one
            // count: "Clan quest won: 3" is counted as "gift: Clan quest won". A text without
            // either is used whole.
            Expect("gift: " + text.substr(0, text.find_first_of(":.")), goods);
        }
}

void Month::ClaimQuests() {
    // Asks for the quests again until a round finds nothing to claim, so quests that become ready
    // through a claim are taken too. The loop ends only if the server stops reporting claimed
    // quests with "cl".
    for (const char* kind : {"d", "a"})
        for (bool isAny = true; isAny;) {
            isAny = false;
            for (const Json& quest : Ann.Play("questupdate")["quest"]["qs"][kind].AsItems()) {
                if (quest["cl"].Int() == 0) continue;
                Forget();
                const Json reply =
                    Ann.Play("quest", {{"action", "claim"}, {"t", kind}, {"id", quest["ID"].Text()}});
                Goods goods;
                // A pack shows its contents only in the reply. Any other reward is known from the
                // quest itself.
                if (quest["rw"]["t"].Text() == "pack")
                    for (const Json& card : reply["packItems"].AsItems()) AddReward(goods, card);
                else
                    AddReward(goods, quest["rw"]);
                EXPECT_GT(goods.size(), 0u) << quest.Print();
                Expect("quest: " + quest["tt"].Text(), goods);
                isAny = true;
            }
        }
}

void Month::TakeLogin() {
    for (const Json& message : std::as_const(Info)["msgs"].AsItems()) {
        // "txt" is JSON inside a string and has to be parsed by itself. Messages without an entry
        // "0" in "rws" offer nothing to claim.
        if (message["t"].Text() != "dailyLogin" || !Json::Parse(message["txt"].Text())["rws"].Has("0"))
            continue;
        Forget();
        Goods goods;
        for (const Json& reward :
             Ann.Play("timedEvent", {{"do", "claim"}, {"teid", "l"}})["claim"]["ris"].AsItems())
            AddReward(goods, reward);
        EXPECT_GT(goods.size(), 0u);
        Expect("fifth day", goods);
    }
}

void Month::Shop() {
    const Json shelves = Ann.Play("storeupdate")["store"]["cards"];
    const auto& [name, shelf] = shelves.AsMembers()[std::size_t(Below(int(shelves.Size())))];
    if (shelf.Size() == 0) return;
    const int slot = Below(int(shelf.Size()));
    // "c" holds the kind of money and the price: "G" and 30 become -30 "gems", "W" stands for
    // "goldw", and anything else is paid in "gold".
    const Json& good = shelf.At(std::size_t(slot));
    const std::string money = good["c"].At(0).Text();
    Forget();
    const Json reply = Ann.Play("store", {{"type", "Buy"},
                                          {"li", name},
                                          {"slot", std::to_string(slot)},
                                          {"cardID", good.Has("d") ? Fields(good["d"].Text())[0] : "0"}});
    // A purchase may fail, but then it must not cost anything.
    if (reply.Has("error")) return Expect("not bought", {});
    Goods goods{{money == "G" ? "gems" : money == "W" ? "goldw" : "gold", -good["c"].At(1).Int()}};
    // The contents of a pack are known only from the reply. A single card counts as one copy,
    // whatever number its record has.
    if (good["t"].Text() == "pack")
        for (const Json& card : reply["storeaction"]["cards"].AsItems()) AddReward(goods, card);
    else
        AddCard(goods, good["d"], 1);
    Expect("shop", goods);
}

// Each visit either claims a finished job or tries to start a new one. The reply to a new job is
// not looked at and its cost is not compared, because the next action calls `Forget` first.
void Month::Craft() {
    const Json job = Ann.Play("craftupdate")["craft"]["cj"].At(0);
    if (job["st"].Text() == "Done") {
        Forget();
        Ann.Play("crafting", {{"action", "claim"}, {"slot", "0"}});
        Goods goods;
        // The result counts "m" times, or once if the job doesn't say.
        AddCard(goods, job["rc"], job["m"].Int(1));
        return Expect("workshop", goods);
    }
    const char* cards[] = {"302", "111", "151", "201"};
    Ann.Play("crafting", {{"action", "craft"}, {"slot", "0"}, {"type", "Craft"}, {"cards", cards[Below(4)]}});
}

void Month::Drink() {
    // Potions are cards too, so the books hold them under these numbers. One that is drunk costs a
    // copy and may bring cards for new levels, while a refusal must give a reason and leave
    // everything as it was.
    for (const char* potion : {"301", "306"}) {
        const Json& heroes = std::as_const(Info)["campaign"]["heroes"];
        const Json& hero = heroes.At(std::size_t(Below(int(heroes.Size()))));
        Forget();
        const Json reply =
            Ann.Play("consume", {{"t", "consume"}, {"id", potion}, {"heroid", hero["ID"].Text()}});
        if (reply.Has("error")) {
            EXPECT_NE(reply["errortext"].Text(), "");
            Expect("not drunk", {});
            continue;
        }
        Goods goods{{potion, -1}};
        for (const Json& card : reply["heroXP"]["levelcards"].AsItems()) AddCard(goods, card);
        Expect("potion", goods);
    }
}

void Month::TakeEarnings() {
    for (const auto& [card, earned] : std::as_const(Info)["campaign"]["wDC"]["cs"].AsMembers()) {
        // Leaves out earnings with a "cl" of 1 and those whose first "ar" is still above 0.
        if (earned["cl"].Int() == 1 || earned["ar"].At(0).Int() > 0) continue;
        Forget();
        Ann.Play("war", {{"type", "claimDefCardTimer"}, {"claimCardID", card}});
        Goods goods;
        // If "n" is 0, `AddCard` falls back on the number in the card's record.
        AddCard(goods, earned["rwd"], earned["n"].Int());
        Expect("keep", goods);
    }
    // The amount expected is the one in `Info`, so it has to be loaded shortly before, or the
    // stash may have changed since.
    if (const std::int64_t gold = Info["campaign"]["wGold"].Int(); gold > 0) {
        Forget();
        Ann.Play("war", {{"type", "claimStash"}});
        Expect("stash", {{"gold", gold}});
    }
}

void Month::WatchVideo() {
    Forget();
    const std::string video = Ann.Play("ads", {{"type", "reqShowVid"}, {"slot", "std"}})["rewardVid"].Text();
    // "0" means that there is no video to watch. Otherwise a finished one has to bring exactly 2
    // gems.
    if (video == "0") return;
    Ann.Play("ads", {{"type", "complVid"}, {"aid", video}, {"slot", "std"}});
    Expect("video", {{"gems", 2}});
}

TEST_F(Month, APlayerGetsExactlyWhatRepliesAnnounce) {
    using Step = void (Month::*)();
    // `Fight` fills four of the eight places, so it makes up about half of the steps, and each of
    // the others about an eighth.
    constexpr Step Steps[] = {&Month::Fight, &Month::Fight, &Month::Fight, &Month::Fight,
                              &Month::Raid,  &Month::Shop,  &Month::Craft, &Month::Drink};
    for (Today = 1; Today <= 30; ++Today) {
        if (Today == 3) {
            const Json clan = Ann.Play("clan", {{"type", "search"}, {"name", "Lantern"}})["clans"].At(0);
            Ann.Play("clan", {{"type", "apply"}, {"cid", clan["ID"].Text()}});
        }
        // Loaded before `Arm`, so that cards won the day before can go into the deck.
        Info = Ann.Play("fullinfo");
        Arm();
        Compete();
        for (int step = 0; step < 14; ++step) {
            // Loaded again in each step, because the step before may have opened areas, brought
            // messages or changed the heroes.
            Info = Ann.Play("fullinfo");
            TakeLogin();
            (this->*Steps[Below(int(std::size(Steps)))])();
            Control("clock", {{"seconds", Hour}});
        }
        WatchVideo();
        Info = Ann.Play("fullinfo");
        OpenGifts();
        ClaimQuests();
        TakeEarnings();
        // The 14 steps took an hour each, so 10 more make a full day and the next one begins at 7
        // o'clock again.
        Control("clock", {{"seconds", 10 * Hour}});
    }
    // Takes what the last night has brought, so that the checks below find nothing left open.
    Info = Ann.Play("fullinfo");
    OpenGifts();
    ClaimQuests();
    const Json told = Ann.Play("fullinfo");
    for (const Json& gift : told["campaign"]["rewards"].AsItems())
        EXPECT_EQ(gift["c"].Int(), 1) << gift.Print();
    // "urw" has to be 1 exactly for events that have an "a" of 0 and an "rs" above 0, so a reward
    // that is missing and one that is shown wrongly both fail.
    for (const Json& event : told["ini"]["quest"]["ev"].AsItems())
        EXPECT_EQ(event["a"].Int() == 0 && event["rs"].Int() > 0, event["urw"].Int() == 1) << event.Print();
    // A source that never occurred was never compared, and the test would pass without having
    // checked it. Refused and abandoned actions have names of their own and don't count here.
    for (const char* source :
         {"battle", "challenge", "raid", "fifth day", "shop", "keep", "gift: Weekly war reward",
          "gift: The Drowned Arena", "gift: Clan quest won", "quest: Day's Work"})
        EXPECT_GT(Account[source], 0) << source << " has never paid";
    std::string account;
    for (const auto& [source, times] : Account) account += source + " " + std::to_string(times) + "; ";
    // Puts the counts into the test's report, which shows how often each source was checked even
    // if all went well.
    RecordProperty("account", account);
}

}  // namespace
