// Compares what the client shows of packs, goods, offers, quests and challenges with what the real server
// gives for them.
#include "AccountTest.h"
#include "cards/hookins/HookInPack.h"
#include "cards/lists/GUICardList.h"
#include "cards/widget/GUICard.h"
#include "engine/data/Pattern.h"
#include "engine/ui/Label.h"
#include "gui/buttons/GUIButton.h"
#include "gui/lists/ScrollInfinite.h"
#include "screens/campaign/CampaignMapAreaBox.h"
#include "screens/campaign/ListItemQuest.h"
#include "screens/campaign/ModalCrateContent.h"
#include "screens/campaign/PanelQuests.h"
#include "screens/campaign/PanelStoreParent.h"
#include "screens/flow/boxes/MessageBoxOffer.h"
#include "screens/shared/PackCards.h"
#include "state/campaign/ServerArea.h"
#include "state/cards/ServerCard.h"
#include "state/quests/ServerQuests.h"
#include "state/rules/ChallengeMode.h"
#include "state/rules/ServerRules.h"
#include "state/store/ServerStore.h"
#include "support/Riches.h"

#include <gmock/gmock.h>

#include <numeric>
#include <sstream>

using Quillvane::GameManager;
using testing::EndsWith;
using testing::HasSubstr;

namespace {

constexpr int Day = 24 * 3600;

// As the player reads it: without markup, in one line.
std::string Words(const std::string& text) {
    static const engine::Pattern Markup("<[^>]*>");
    // A tag becomes a space, so that the words on both sides of it stay apart. Reading word by
    // word then drops surplus spaces and line breaks.
    std::istringstream plain(Markup.Replace(text, " "));
    std::string words;
    for (std::string word; plain >> word;) words += (words.empty() ? "" : " ") + word;
    return words;
}
std::string Words(const engine::Ref<engine::Label>& label) {
    // A hidden label reads as empty, whatever text it still holds. The tests therefore read their
    // labels while the screen is open.
    return label->Host().IsActiveInTree() ? Words(label->Text()) : "";
}

// The numbers of a text, in their order: "25 cards, 5 rare" has 25 and 5.
std::vector<int> Numbers(const std::string& text) {
    // Only digits count: a sign is dropped, and "1,000" would give 1 and 0.
    static const engine::Pattern Number("[0-9]+");
    std::vector<int> numbers;
    for (const auto& number : Number.FindAll(text)) numbers.push_back(std::stoi(std::string(number[0])));
    return numbers;
}

class PromisesTest : public AccountTest {
  protected:
    using Values = std::vector<std::pair<std::string, std::string>>;
    using Cards = RecordList<ServerCard>;

    // Sends a request without the help of a screen, and returns the reply.
    static engine::Json Ask(const std::string& action, const Values& values = {}) {
        const PackagePointer package = VanePackage::Make("play", OrderKind::Once);
        package->AddValue("a", action);
        for (const auto& [key, value] : values) package->AddValue(key, value);
        // Success and failure both set the flag, so a refused order returns as well and the caller
        // can look at its error text. The callback refers to this local, which is why the function
        // waits for the answer before it returns.
        bool isAnswered = false;
        package->CallbackSuccess = package->CallbackError = [&](VanePackage&) { isAnswered = true; };
        VaneNetwork::Instance->SessionSend(package);
        EXPECT_TRUE(Until([&] { return isAnswered; })) << action;
        return package->ResponseJSON;
    }
    // Loads the player's data and the shop's stock from the server again.
    static void Reload() {
        // Cleared first, or the wait below could end at once on the data of an earlier load.
        GameManager::Instance->InfoLoaded = false;
        GameManager::Instance->Payments.ReloadInfo();
        EXPECT_TRUE(
            Until([] { return GameManager::Instance->InfoLoaded && !GameManager::Store()->Loading; }));
        // The shelves are built anew only after the player's data and the products have come,
        // since they are made from what the store then holds.
        GameManager::Store()->RefreshStore();
        EXPECT_TRUE(Until([] { return GameManager::Store()->Ready; }));
    }
    // Moves the server's clock only. The client shows the old state until Reload().
    void Pass(int seconds) const { Server.Control("clock", fmt::format(R"({{"seconds":{}}})", seconds)); }
    // All that the player owns: money and cards.
    std::map<std::string, int> Books() const {
        // Asks the server and not the client, so a wrong display cannot hide a wrong booking.
        // Cards go by their number and money by its name, so the first character of a key tells
        // them apart.
        const engine::Json own = Profile();
        std::map<std::string, int> books;
        for (const char* money : {"gold", "gems", "goldw"}) books[money] = own[money].Int();
        for (const auto& [card, copies] : own["cards"].Members()) books[std::string(card)] = copies[0].Int();
        return books;
    }
    // What the player has gained since `before`, or lost, with a minus.
    std::map<std::string, int> Since(const std::map<std::string, int>& before) const {
        // Kinds that have not changed are left out, so a test can compare the whole map and notice
        // any unexpected gain. With 500 gold before and 400 now the map has "gold" at -100; a card
        // that was not there before counts from 0.
        std::map<std::string, int> changes;
        for (const auto& [kind, number] : Books()) {
            const auto old = before.find(kind);
            if (const int more = number - (old == before.end() ? 0 : old->second); more != 0)
                changes[kind] = more;
        }
        return changes;
    }
    // Wins the battle that has begun with the reply `begun`: by the order "tm", which testers may give, or in
    // a raid by ending the player's turn. Returns the claim, which names the rewards.
    engine::Json Win(const engine::Json& begun) const {
        // A refused order has no game, and then the message shows the whole reply with its reason.
        const std::string battle(begun["game"]["ID"].View());
        EXPECT_NE(battle, "") << begun.ToCompact();
        const bool isRaid = begun["game"]["ty"].View() == "v";
        if (isRaid) Server.Control("battle", R"({"end":"won"})");
        std::string last = isRaid ? "eti" : "tm", question;
        // Dialogues and chests may come before the end, and want an answer.
        for (int answers = 0; last != "egf" && answers < 20; ++answers) {
            Values values{{"gameid", battle}, {"aCount", "1"}, {"A0t", last}};
            // The first round has no question to answer. Later rounds choose option 2, 3, 4, 1 and
            // so on, so that one option which leads nowhere is not chosen forever.
            if (!question.empty())
                values.insert(values.end(),
                              {{"A0blockid", question}, {"A0oc", std::to_string(1 + answers % 4)}});
            for (const engine::Json& element : Ask("actions", values)["actions"].Elements()) {
                last = element["t"].TextOr("");
                question = element["bid"].TextOr("0");
            }
        }
        // The rewards are claimed before the closing "egf" goes out, which carries the block ID
        // that came with the last action.
        const engine::Json reply = Ask("claim", {{"t", "game"}, {"gameid", battle}}), claim = reply["claim"];
        EXPECT_TRUE(claim.IsPresent()) << reply.ToCompact();
        Ask("actions", {{"gameid", battle}, {"aCount", "1"}, {"A0t", "egf"}, {"A0blockid", question}});
        return claim;
    }
    // Needed before Win() in any battle but a raid, because the order "tm" is open to testers
    // only.
    void BecomeTester() const { Profile(R"(,"notes":{"tester":1})"); }
};

// ---- packs ------------------------------------------------------------------------------------------------

// What a pack promises: "3 Card Epic Pack, All epic or better".
struct Promise {
    // The text must begin with the number of cards, as the first number found is taken for it; a
    // text without a number throws.
    explicit Promise(const std::string& text)
        : Number(Numbers(text).at(0)), AreCards(text.find("piece") == text.npos) {
        // The first letter is missing because it may be large or small, and the dot in the
        // patterns stands for it. It also keeps two rarities apart: "All uncommon" has two letters
        // before "ommon" and so does not match the pattern for common.
        const char* rarities[] = {"ommon", "ncommon", "are", "pic", "ythic"};
        for (int rarity = 0; rarity < 5; ++rarity) {
            const std::string name = rarities[rarity];
            if (engine::Pattern("All ." + name + " or better").IsIn(text)) LeastOfAll = rarity;
            if (engine::Pattern("[Ll]east 1 ." + name).IsIn(text)) LeastOfBest = rarity;
        }
    }
    int Number = 0;
    bool AreCards = true;
    // Rarities run from 0, common, to 4, mythic. A pack that guarantees nothing stays at 0, which
    // every card meets.
    int LeastOfAll = 0, LeastOfBest = 0;
};

TEST_F(PromisesTest, EachPackHoldsWhatItsShelfAndItsInfoTell) {
    std::string goods;
    // Puts one good for each known kind of pack on a single shelf, so a new kind in the rules is
    // tested without a change here.
    for (const auto& [kind, pack] : GameManager::Rules()->PackInfo)
        goods +=
            fmt::format(R"({}{{"t":"pack","tt":"{}","a":-1,"c":["C",1]}})", goods.empty() ? "" : ",", kind);
    Profile(R"(,"gold":9999,"notes":{"shelves":{"GE":{"places":[)" + goods + "]}}}");
    Reload();
    // Gives an empty list while the shelf is not there yet, so that the wait below can go on
    // asking.
    const auto packs = [] {
        for (const auto& list : PanelStoreParent::Instance->StoreLists->CardLists)
            if (list->ListIdentifier == "GE") return list->GetCards();
        return std::vector<GUICard*>();
    };
    ModalCrateContent& info = *ModalCrateContent::Instance;
    const size_t kinds = GameManager::Rules()->PackInfo.size();
    for (size_t place = 0; place < kinds; ++place) {
        // Each round opens the shop again and fetches the cards anew, since the info box has
        // covered the shop in between.
        PanelStoreParent::Instance->ShopGold->ShowWhenFree();
        ASSERT_TRUE(Until([&] { return packs().size() == kinds; }));
        Frames(60);
        GUICard* card = packs()[place];
        HookInPack& shown = *card->GetHookIn<HookInPack>();
        // The pack is selected before its texts are read, because Words() returns nothing for a
        // label that is hidden.
        shown.SelectChange(true);
        const std::string shelf =
            Words(shown.LabelNumber) + " " + Words(shown.LabelTitle) + " " + Words(shown.LabelExtraInfo);
        const Promise promise(shelf);
        // The slot is kept as text for the purchases below, where the server finds the pack by
        // shelf and slot.
        const std::string kind = card->Card->Text, slot = std::to_string(card->Card->UniqueID);

        info.Show(card->Card);
        ASSERT_TRUE(Until([&] { return info.Host().IsActive(); })) << kind;
        Frames(30);
        EXPECT_THAT(Words(shown.LabelTitle), EndsWith(Words(info.TitlePackLabel))) << "it has one name";
        EXPECT_EQ(Numbers(Words(info.SubTitlePackLabel)).at(0), promise.Number) << kind;
        // The index is the rarity, and a label without text counts as 0 percent. The position
        // matters further down, where the best card of an opened pack looks up its own rate.
        std::vector<int> rates;  // for the best card of the pack: the chance of each rarity, in percent
        for (const auto& label : info.RatesLabels)
            rates.push_back(Words(label).empty() ? 0 : Numbers(Words(label)).at(0));
        EXPECT_EQ(std::accumulate(rates.begin(), rates.end(), 0), 100) << kind;
        // Has to be read before the box is hidden, or it would be empty and the check of the
        // guarantees would find nothing to test.
        const std::string guaranteed = Words(info.MessagePack);
        info.Hide();
        Frames(30);

        std::vector<int> best;
        // A hundred packs in a row let a guarantee for every 40 packs fall due twice. They are
        // bought from the same slot, so the server counts them as one series.
        for (int opened = 0; opened < 100; ++opened) {
            const engine::Json reply =
                Ask("store", {{"type", "Buy"}, {"li", "GE"}, {"slot", slot}, {"cardID", "0"}});
            const Cards cards = ServerCard::CreateCardsFromRewards(reply["storeaction"]["cards"]);
            ASSERT_EQ(cards.size(), static_cast<size_t>(promise.Number)) << shelf;
            // One entry for each pack, which starts at common and rises to the rarity of its best
            // card.
            best.push_back(0);
            for (const auto& one : cards) {
                EXPECT_EQ(one->MainType == CardMainType::Ability, promise.AreCards) << shelf;
                EXPECT_GE(one->Rarity, promise.LeastOfAll) << shelf << ": " << one->Name;
                best.back() = std::max(best.back(), one->Rarity);
            }
            EXPECT_GE(best.back(), promise.LeastOfBest) << shelf;
            // Proves only that nothing comes which the box gives no chance; how often it comes is
            // not measured.
            EXPECT_GT(rates.at(static_cast<size_t>(best.back())), 0) << shelf << ", " << best.back();
        }
        // "Guaranteed Epic every 10 packs, Mythic every 40 packs."
        for (const auto& [name, rarity] : {std::pair("Rare", 2), {"Epic", 3}, {"Mythic", 4}}) {
            const auto every = engine::Pattern(std::string(name) + " every ([0-9]+) packs").Find(guaranteed);
            // A pack whose text does not name this rarity has no such guarantee to keep.
            if (!every) continue;
            int without = 0;
            for (const int one : best) {
                // Counts the packs since the last card of this rarity or a better one. For "every
                // 10 packs" the count may reach 9, but the tenth pack has to bring one and set it
                // back to 0.
                without = one >= rarity ? 0 : without + 1;
                EXPECT_LT(without, std::stoi(std::string((*every)[1]))) << kind << ": " << guaranteed;
            }
        }
    }
}

// ---- the store --------------------------------------------------------------------------------------------

TEST_F(PromisesTest, EachGoodCostsItsPriceAndBringsOneCopy) {
    // Enough of all three kinds of money, so that a purchase does not fail for lack of it.
    Profile(R"(,"gold":9999,"gems":999,"goldw":9999,"cards":{"511":[0,0],"521":[0,0],"531":[0,0]})");
    // Kept over all fillings, so each card is bought once, however often and on whichever shelf it
    // returns.
    std::set<int> seen;
    for (int filling = 0; filling < 12; ++filling) {
        // Twelve steps of eight hours make four days, in which the shelves change their goods.
        Pass(Day / 3);
        Reload();
        // Walks through a copy, as the replies to the purchases may change the store's own shelves
        // during the loop.
        for (const auto shelves = GameManager::Store()->StoreCards; const auto& [shelf, goods] : shelves) {
            std::set<int> ids;
            for (const auto& good : goods) {
                // Packs have their own test. They are sorted out before the insertion, so their
                // numbers do not get into `seen`.
                if (good->MainType == CardMainType::Pack || !seen.insert(good->CardID).second) continue;
                const auto before = Books();
                Ask("store", {{"type", "Buy"},
                              {"li", shelf},
                              {"slot", std::to_string(good->UniqueID)},
                              {"cardID", std::to_string(good->CardID)}});
                // Must give the same names as Books(). Whatever is not priced in gems or war
                // tokens is taken to cost gold.
                const char* money = good->PriceType == MoneyType::Gem        ? "gems"
                                    : good->PriceType == MoneyType::WarToken ? "goldw"
                                                                             : "gold";
                // Compared as a whole: a second copy, another card or a change in another kind of
                // money fails the test too.
                const std::map<std::string, int> expected{{std::to_string(good->CardID), 1},
                                                          {money, -good->Price()}};
                EXPECT_EQ(Since(before), expected) << good->Name;
            }
        }
    }
    // The player owns all war cards by now. A paid restock must still change the shelf, and bring no war card
    // that he owns.
    PanelStoreParent::Instance->ShopWar->ShowWhenFree();
    Frames(30);
    // A set, so that the same goods in another order do not pass for a new shelf.
    const auto war = [] {
        std::set<int> goods;
        for (const auto& good : GameManager::Store()->StoreCards.Get("W")) goods.insert(good->CardID);
        return goods;
    };
    for (int restock = 0; restock < 4; ++restock) {
        const auto before = war();
        PanelStoreParent::Instance->ClickRefresh("W");
        // The lock is held while the request is under way; until it falls the shelf still has its
        // old goods.
        ASSERT_TRUE(Until([] { return !VanePackage::IsSyncLocked("refreshList_W"); }));
        EXPECT_NE(war(), before);
        // Only war cards are barred. Other goods on this shelf may come again although the player
        // owns them.
        for (const int card : war())
            EXPECT_FALSE(Campaign().GetCard(card, false)->MainType == CardMainType::War &&
                         Campaign().GetCardCount(card) > 0)
                << card << " is his already";
    }
}

TEST_F(PromisesTest, EachProductBringsWhatItsOfferTells) {
    const auto isThere = [](const char* kind) {
        return std::ranges::any_of(GameManager::Store()->Products_All,
                                   [&](const auto& one) { return one.second->TypeIAP == kind; });
    };
    // Not each day offers a product of the kind "progress", so up to a week passes until one is
    // there. If none comes, the test goes on with the products it finds.
    for (int day = 0; day < 7 && !isThere("progress"); ++day) {
        Pass(Day);
        Reload();
    }
    MessageBoxOffer& offer = *MessageBoxOffer::Instance;
    // A list of its own, since purchases and passing days may change the store's map. The shared
    // pointers keep each product alive after the store has dropped it.
    std::vector<std::pair<int, std::shared_ptr<ServerIAPProduct>>> products;
    for (const auto& [id, product] : GameManager::Store()->Products_All) products.emplace_back(id, product);
    // The daily gems come last: the test waits for their days, and other products expire meanwhile.
    std::ranges::stable_partition(products,
                                  [](const auto& one) { return one.second->TypeIAP != "gemsTime"; });
    for (const auto& [id, product] : products) {
        // Products without a page of their own return false; for them the texts stay empty and the
        // checks that depend on them are skipped.
        const bool hasPage = offer.ShowProduct(product, {}, false);
        const std::string note = hasPage ? Words(offer.Note) : "", gems = Words(offer.GemsTimeMainLabel),
                          more = hasPage ? Words(offer.StarterRightSubTitle) : "";
        // The card on the offer's page, which the purchase has to bring in addition to the cards
        // that the note counts.
        const auto* gear = hasPage ? offer.PanelStarterCardAnchor->GetBelow<GUICard>() : nullptr;
        const int card = gear ? gear->Card->CardID : 0;
        if (hasPage) offer.Hide();
        // Taken after the page has been read and right before the purchase, so that `came` holds
        // what this product brought and nothing else.
        const auto before = Books();
        bool isBought = false;
        GameManager::Store()->PurchaseIAP([&] { isBought = true; }, id);
        ASSERT_TRUE(Until([&] { return isBought; })) << product->Name;
        // Not const, because asking the map for a kind that did not come adds it with 0, and the
        // comparison then fails with a readable number.
        auto came = Since(before);
        EXPECT_TRUE(product->TypeIAP != "premium" || Campaign().IsPremium);
        if (product->TypeIAP == "gems" || more.find("gems") != more.npos) {
            // The page's own words count first. A product without a page is measured by the number
            // that it shows in the shop.
            const int promised = hasPage ? Numbers(more).at(0) : product->TextNumberValue;
            EXPECT_EQ(came["gems"], promised) << product->Name;
        }
        if (!note.empty()) {
            EXPECT_EQ(came[std::to_string(card)], 1) << product->Name;
            EXPECT_EQ(gear->Card->Rarity, 2) << "a rare weapon, or a unique item";
            // The note does not count the card shown beside it, so the sum starts at -1: with a
            // note of 25 cards, 26 copies have to come. The rare ones leave that card out by its
            // number.
            int cards = -1, rare = 0;
            for (const auto& [kind, copies] : came)
                if (std::isdigit(static_cast<unsigned char>(kind[0]))) {
                    cards += copies;
                    if (Campaign().GetCard(std::stoi(kind), false)->Rarity >= 2 && std::stoi(kind) != card)
                        rare += copies;
                }
            EXPECT_EQ(cards, Numbers(note).at(0)) << note;
            // At least as many, because a card that was promised without a rarity may turn out
            // rare as well.
            EXPECT_GE(rare, Numbers(note).at(1)) << note;
        }
        if (product->TypeIAP != "gemsTime") continue;
        // "700 Gems Total! Get 100 NOW + 20 gems every day for 30 days."
        const std::vector<int> told = Numbers(gems);
        // For the text above these are 700, 100, 20 and 30, where 100 + 30 * 20 makes the 700.
        ASSERT_EQ(told.size(), 4U) << gems;
        EXPECT_EQ(came["gems"], told[1]);
        // Claims at once and then after each day, with one more claim after the last. That is one
        // claim more than there are days, and still the sum has to be the promised total, no less
        // and no more.
        for (int day = 0; day < told[3]; ++day) {
            Ask("timedEvent", {{"do", "claim"}, {"teid", "gems"}});
            Pass(Day);
        }
        Ask("timedEvent", {{"do", "claim"}, {"teid", "gems"}});
        EXPECT_EQ(Since(before)["gems"], told[0]) << gems;
    }
}

// ---- quests -----------------------------------------------------------------------------------------------

class QuestPromises : public PromisesTest, public testing::WithParamInterface<const char*> {
  protected:
    // Does what the text of a quest asks for.
    void Fulfil(const std::string& text) {
        // "Craft 3 ..." is done three times; a text without a number asks for one time.
        const std::vector<int> told = Numbers(text);
        const int times = told.empty() ? 1 : told[0];
        const auto begin = [](const char* area) { return Ask("newgame", {{"area", area}, {"deckID", "1"}}); };
        if (text.ends_with("battles.")) {
            for (int i = 0; i < times; ++i) Win(begin("6"));
        } else if (text == "Complete an area.") {
            // Goes on from battle to battle until a claim says that the area is finished, as the
            // number of its battles is not fixed here.
            while (Win(begin("6"))["next"]["action"].View() != "area") {
            }
        } else if (text.starts_with("Craft ")) {
            for (int i = 0; i < times; ++i) {
                Ask("crafting", {{"action", "craft"}, {"slot", "0"}, {"type", "Craft"}, {"cards", "302"}});
                // A craft takes time on the server's clock, so it cannot be claimed right after
                // its start.
                Pass(61);
                Ask("crafting", {{"action", "claim"}, {"slot", "0"}});
            }
        } else if (text == "Win a raid.") {
            ASSERT_TRUE(Campaign().RaidAllowed()) << "the war is locked to him";
            // Takes the first opponent that the server proposes, so the list must not be empty.
            const engine::Json found = Ask("war", {{"type", "find"}})["oppo"]["us"];
            Win(Ask("war", {{"type", "start"}, {"deckID", "1"}, {"userID", found[0]["uid"].TextOr("")}}));
        } else if (text.ends_with("potions.")) {
            // Uses up one copy of card 306 each time, which the test puts into the profile every
            // morning.
            for (int i = 0; i < times; ++i)
                Ask("consume", {{"t", "consume"}, {"id", "306"}, {"heroid", "11"}});
        } else {
            // A quest with a new wording ends here, so that it fails loudly and is not passed
            // over. It needs a branch of its own above.
            ADD_FAILURE() << "what does he have to do? " << text;
        }
    }
    // The rows of the panel, first the quest to claim all three daily quests.
    static std::vector<ListItemQuest*> Rows() {
        std::vector<ListItemQuest*> rows;
        // Runs again at each poll: it asks for the panel, turns it to the daily quests and
        // collects the rows from the start, so rows of an earlier attempt are not counted twice.
        const auto areShown = [&] {
            PanelQuests::Instance->ShowWhenFree();
            if (PanelQuests::Instance->QuestType != ServerQuest::QuestType::Daily)
                PanelQuests::Instance->ClickDaily();
            rows.clear();
            for (ListItem* item : PanelQuests::Instance->QuestList->GetListItems())
                if (auto* row = dynamic_cast<ListItemQuest*>(item); row && row->Host().IsActiveInTree())
                    rows.push_back(row);
            // While the panel gives way to another screen, its rows can still be seen.
            return PanelQuests::Instance->IsActive() && rows.size() == 4;
        };
        EXPECT_TRUE(Until(areShown));
        return rows;
    }
    // Claims by the button, and compares with what the row has shown.
    void Claim(ListItemQuest& row) const {
        // All that the row shows is read before the click, since claiming changes the row.
        const std::string text = Words(row.Text);
        const auto& reward = *row.Quest->Reward;
        // The names are those of Books(), so that the expected map can be compared directly.
        const std::string kind = reward.SubType == CardSubType::Gold   ? "gold"
                                 : reward.SubType == CardSubType::Gems ? "gems"
                                                                       : std::to_string(reward.CardID);
        // The label reads like "x 3", and its first number is the amount.
        const std::map<std::string, int> expected{{kind, Numbers(Words(row.RewardCountLabel)).at(0)}};
        const std::string lock = "claimQuest_Daily_" + row.Quest->ID;
        const auto before = Books();
        // The button shows only on a finished quest, so this also proves that Fulfil() did what
        // the text asked for.
        ASSERT_TRUE(row.ButtonClaim->Host().IsActiveInTree()) << text;
        row.ClickClaim();
        ASSERT_TRUE(Until([&] { return !VanePackage::IsSyncLocked(lock); }));
        EXPECT_EQ(Since(before), expected) << text;
    }
};

TEST_P(QuestPromises, EachQuestOfEachDayCanBeDoneAndPaysWhatItShows) {
    BecomeTester();
    Profile(GetParam());
    // If the server's time is 13600 seconds into its day, 86400 - 13600 + 3600 = 76400 seconds
    // pass. The hour after midnight leaves room for the time that the crafts take, so that no day
    // ends too early.
    Pass(Day - Ask("infoRefresh")["t"].Int() % Day + 3600);  // to one o'clock on the next day
    std::string days;  // each day's reward for claiming all three quests
    for (int day = 1; day <= 7; ++day) {
        // Filled up each day, so that the quests of one day cannot fail for what an earlier day
        // has used up.
        Profile(
            R"(,"gold":500,"cards":{"306":[9,0],"403":[90,0],"421":[90,0]},"notes":{"rations":{"war":0}})");
        Reload();
        std::set<std::string> texts;
        for (const ListItemQuest* row : Rows()) texts.insert(Words(row->Text));
        // The texts are in a set, so two quests with the same wording would make fewer than four
        // and fail here.
        EXPECT_EQ(texts.size(), 4U);
        for (const std::string& text : texts)
            if (text != "Claim all three daily quests.") Fulfil(text);
        // The battles and orders went past the screens, so the client learns of the progress only
        // now.
        Reload();
        // Quest "0" is the one for claiming the other three, so it is left for last.
        for (ListItemQuest* row : Rows())
            if (row->Quest->ID != "0") Claim(*row);
        // Fetched anew after the three claims, by which this quest has become complete.
        ListItemQuest& whole = *Rows().front();
        days += Words(whole.RewardCountLabel) + " ";
        Claim(whole);
        Pass(Day);
    }
    // Words() drops the space at the end. The reward grows by one each day and stays at 5 from the
    // fifth day on.
    EXPECT_EQ(Words(days), "x 1 x 2 x 3 x 4 x 5 x 5 x 5") << "as many as the row of days tells";
}
// Two players: one as the test account starts, and one with three heroes at level 4. Each value is
// put into the middle of the profile's JSON, hence the comma at its start.
INSTANTIATE_TEST_SUITE_P(Players, QuestPromises,
                         testing::Values("", R"(,"heroes":{"11":{"level":4},"12":{"level":4,"xp":450},
                                                           "13":{"level":4,"xp":450}})"));

// ---- challenges -------------------------------------------------------------------------------------------

class ChallengePromises : public PromisesTest {
  protected:
    struct Walk {
        // Level starts above any real level, since it is lowered to the smallest one met. The
        // other numbers are sums over all battles of the area.
        int Gold = 0, Experience = 0, Life = 0, Level = 99;  // Life: of all enemies; Level: of the weakest
        int Cards = 0;                                       // in the enemies' decks
        engine::Json Last{};
    };
    // Plays the whole area.
    Walk Through(const std::string& area, const std::string& challenge) const {
        Walk walk;
        std::string from;
        // A claim with the next action "level" means that another battle of the same area follows;
        // anything else ends the walk.
        for (std::string action = "level"; action == "level";) {
            Values values{{"area", area}, {"deckID", "1"}};
            // The challenge is named with the first battle only. The later ones name the battle
            // before them, from which the server knows what is being played.
            if (from.empty() && !challenge.empty()) values.emplace_back("chl", challenge);
            if (!from.empty()) values.emplace_back("fromGameID", from);
            const engine::Json begun = Ask("newgame", values);
            from = begun["game"]["ID"].TextOr("");
            for (const engine::Json& unit : begun["game"]["hs"].Elements()) Add(walk, unit.TextOr(""));
            // The second user is the opponent. His record is one text with fields between bars,
            // and at() throws if it is shorter than expected.
            std::vector<std::string> opponent;
            std::istringstream user(begun["game"]["us"][1].TextOr(""));
            for (std::string field; std::getline(user, field, '|');) opponent.push_back(field);
            walk.Cards += std::stoi(opponent.at(6)) + std::stoi(opponent.at(7));
            walk.Last = Win(begun);
            walk.Gold += walk.Last["rws"]["main"]["v"].Int();
            std::vector<std::string> hero;
            // The first hero's record after the battle's claim; its two fields stand for what this
            // battle brought him.
            std::istringstream record(walk.Last["xp"][0]["h"].TextOr(""));
            for (std::string field; std::getline(record, field, '|');) hero.push_back(field);
            walk.Experience += std::stoi(hero.at(5)) + std::stoi(hero.at(6));
            action = walk.Last["next"]["action"].TextOr("");
        }
        return walk;
    }
    static void Add(Walk& walk, const std::string& record) {
        std::vector<std::string> unit;
        std::istringstream text(record);
        for (std::string field; std::getline(text, field, '|');) unit.push_back(field);
        // Leaves out the player's own units and the chests, which would otherwise distort the sum
        // of life and the lowest level.
        if (unit.at(4) != "900" || unit.at(9) == "Chest") return;
        walk.Level = std::min(walk.Level, std::stoi(unit.at(7)));
        walk.Life += std::stoi(unit.at(16));
    }
};

TEST_F(ChallengePromises, EachIsHarderAndPaysMoreAsItsBoxTells) {
    BecomeTester();
    std::string done;
    // Areas count as done from the start, so that their challenges are open without playing them
    // first.
    for (const char* area : {"6", "2", "3", "5", "1", "7", "12", "9"})
        done += fmt::format(R"({}"{}":{{"done":1,"won":99}})", done.empty() ? "" : ",", area);
    Profile(R"(,"areas":{)" + done + "}");
    Reload();
    CampaignMapAreaBox& box = *CampaignMapAreaBox::Instance;
    for (const auto& [id, area] : Campaign().Areas) {
        if (area->GetChallengeModes().empty()) continue;
        const std::string number = std::to_string(id);
        // One walk without a challenge is the measure for all challenges of this area.
        const Walk plain = Through(number, "");
        for (size_t i = 0; i < area->GetChallengeModes().size(); ++i) {
            box.Area = area;
            // The box may have to wait for another screen, so it is asked to show at each poll
            // until its title can be read.
            ASSERT_TRUE(Until([&] {
                box.ShowWhenFree();
                return !Words(box.Title).empty();
            }));
            // A click on the chosen challenge takes the choice back. Without this, the click below
            // could switch off the very challenge that it is meant to choose.
            if (box.Area->GetCurrentChallengeIndex() >= 0)
                box.ClickChallenge(box.Area->GetCurrentChallengeIndex());
            box.ClickChallenge(static_cast<int>(i));
            Frames(5);
            const std::string text = Words(box.Text), title = Words(box.Subtitle);
            EXPECT_THAT(text, HasSubstr("tough elites with upgraded cards"));
            EXPECT_THAT(text, HasSubstr("extra Gold and XP"));
            const int level = Numbers(Words(box.LabelLevel)).at(0);
            ASSERT_TRUE(box.RewardPanel->IsActive()) << title << " in " << area->Name << " has no reward";
            const auto reward = box.RewardCards.at(0)->Card;
            // Noted before the battles, together with the level, so that the promise cannot change
            // with the result.
            const int copies = reward->Number;
            box.ClickBack();
            Frames(30);

            // Taken after the plain walk, so that its rewards do not count for the challenge.
            const auto before = Books();
            const Walk harder = Through(number, area->GetChallengeModes()[i]->ID);
            // Even the weakest enemy has to reach the level shown. The values below must be truly
            // higher than in the plain walk, as equal ones would break what the box says.
            EXPECT_GE(harder.Level, level) << title;
            EXPECT_GT(harder.Life, plain.Life) << title;
            EXPECT_GT(harder.Cards, plain.Cards) << title;
            EXPECT_GT(harder.Gold, plain.Gold) << title;
            EXPECT_GT(harder.Experience, plain.Experience) << title;
            EXPECT_EQ(harder.Last["xpb"][0]["d"].View(), "Challenge");
            // At least as many, because the battles on the way may bring copies of the same card.
            EXPECT_GE(Since(before)[std::to_string(reward->CardID)], copies) << title;
            // Tells the client that the challenge is won, before the box shows the next one.
            Reload();
        }
        EXPECT_EQ(Campaign().Areas.Get(id)->ChallengeCompletedCount, 3) << area->Name;
    }
}

TEST_F(ChallengePromises, AChallengeForOneHeroRefusesALargerParty) {
    BecomeTester();
    Profile(std::string(",") + Riches + R"(,"areas":{"6":{"done":1,"won":4}})");
    // The same request is sent twice, so only the change of the party in between can explain the
    // different answers.
    const Values alone{{"area", "6"}, {"chl", "alone"}, {"deckID", "1"}};
    EXPECT_THAT(Ask("newgame", alone)["errorText"].TextOr(""), HasSubstr("one hero"));
    // Leaves hero 11 in the deck and its other two places empty, which makes a party of one.
    Profile(R"(,"decks":{"1":{"heroes":[11,0,0]}})");
    EXPECT_TRUE(Ask("newgame", alone).Has("game"));
}

}  // namespace
