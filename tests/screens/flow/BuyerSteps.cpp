// The steps of the buyer. Each returns a function that checks whether it has changed only what it may.
#include "cards/filter/ModalCardList.h"
#include "cards/lists/GUICardList.h"
#include "cards/widget/GUICard.h"
#include "engine/core/World.h"
#include "engine/device/ScriptedVideo.h"
#include "gui/boxes/MessageBox.h"
#include "gui/lists/ScrollInfinite.h"
#include "screens/campaign/ListItemQuest.h"
#include "screens/campaign/PanelQuests.h"
#include "screens/campaign/PanelStoreParent.h"
#include "screens/collection/CraftingJob.h"
#include "screens/collection/PanelCrafting.h"
#include "screens/collection/PanelDeckManagerEdit.h"
#include "screens/collection/PanelDeckManagerSelect.h"
#include "screens/collection/PanelInventory.h"
#include "screens/flow/Buyer.h"
#include "screens/shared/DeckSelector.h"
#include "state/ads/ServerAds.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerCard.h"
#include "state/crafting/ServerCrafting.h"
#include "state/hub/GameManager.h"
#include "state/rules/PackInfo.h"
#include "state/rules/ServerRules.h"
#include "state/store/ServerStore.h"

#include <fmt/format.h>

using Quillvane::GameManager;

namespace {

// The potion that Drink uses up, and the experience that one of it gives a hero.
constexpr int Training = 306, ExperienceOfTraining = 150;

bool Nothing(const Buyer::Books& before, const Buyer::Books& after) {
    // Fits steps that cost nothing and give nothing. Whether the decks agree is left to
    // Difference.
    return after.Cards() == before.Cards() && after.Money("gold") == before.Money("gold") &&
           after.Money("gems") == before.Money("gems");
}

// How many copies of the card `tap` gives the player at once, before any answer; negative if it uses some up.
int CopiesBy(int card, const std::function<void()>& tap) {
    // No frame runs between the two counts, so an answer from the server can't mix in and the
    // difference is the tap's own. With 9 copies before and 8 after, the result is -1.
    const int before = GameManager::Campaign()->GetCardCount(card);
    tap();
    return GameManager::Campaign()->GetCardCount(card) - before;
}

const char* NameOf(MoneyType money) {
    // These are the names in the server's profile; any kind other than gems and war tokens counts
    // as gold.
    return money == MoneyType::Gem ? "gems" : money == MoneyType::WarToken ? "goldw" : "gold";
}

// By how many copies of the card the workshop's jobs have changed the collection.
int CopiesByWorkshop(const Buyer::Books& before, const Buyer::Books& after, int card) {
    int copies = 0;
    for (const char* place : {"0", "1"}) {
        // Works out from the jobs alone, before and after, what the collection must have gained or
        // lost. WorkshopIsFair compares this with the real counts.
        const engine::Json old = before.Profile["notes"]["jobs"][place],
                           now = after.Profile["notes"]["jobs"][place];
        const bool wasBusy = old.Has("type"), isBusy = now.Has("type");
        // An idle place counts as 0, so a job that has just started with 3 pieces gives 3, and one
        // raised from 1 to 3 gives 2.
        const int more = (isBusy ? now["number"].Int() : 0) - (wasBusy ? old["number"].Int() : 0);
        // A finished job is gone from the new records, so its kind and result have to come from
        // the old ones.
        const engine::Json& job = isBusy ? now : old;
        const bool isUpgrade = job["type"].Text() == "Upgrade", isMade = job["made"].Int() == card;
        if (wasBusy && !isBusy) {
            // The job was collected: its pieces join the collection. An upgrade adds nothing to
            // the copies counted here.
            if (isMade && !isUpgrade) copies += old["number"].Int();
        } else if (isUpgrade) {
            // An upgrade takes its two copies when it starts, so a job that was already running
            // costs nothing more.
            if (isMade && !wasBusy) copies -= 2;
        } else if (isBusy) {
            // Dismantling takes its parts once, at the start. Other jobs take them for each added
            // piece: 2 more pieces that need 5 of a part each give -10.
            const int times = job["type"].Text() == "Dismantle" ? int(!wasBusy) : more;
            for (const auto& part : job["parts"].Elements())
                if (part[0].Int() == card) copies -= times * part[1].Int();
        }
    }
    return copies;
}

bool WorkshopIsFair(const Buyer::Books& before, const Buyer::Books& after) {
    for (const auto& [id, copies] : after.Profile["cards"].Members()) {
        const int card = std::stoi(std::string(id));
        // Has to match exactly, with no allowance for failed orders: an order that failed changes
        // neither the jobs nor the cards, so both sides stay 0.
        if (copies[0].Int() - before.CopiesOf(card) != CopiesByWorkshop(before, after, card)) return false;
    }
    return true;
}

}  // namespace

// ---- steps ------------------------------------------------------------------------------------------------

GUICard* Buyer::Open(const char* shelf, int slot) {
    // Only the first letter of the shelf chooses the shop, so "G" and "GE" open the same one; the
    // full name then finds the list.
    PanelStoreParent& store = *PanelStoreParent::Instance;
    (*shelf == 'W' ? store.ShopWar : store.ShopGold)->ShowWhenFree();
    Frames(20);
    for (const auto& list : store.StoreLists->CardLists)
        if (list->ListIdentifier == shelf)
            for (GUICard* card : list->GetCards())
                if (card->Card && card->Card->UniqueID == slot &&
                    card->Card->Type != ServerCard::CardType::Text)
                    return card;
    // Reached when the shelf has no such card or only a text in its place. Callers have to test
    // for null.
    return nullptr;
}

Buyer::Law Buyer::BuyCards() {
    // Two times out of three the shelf is "G".
    const char* shelf = Below(3) ? "G" : "W";
    const int slot = Below(5), taps = 1 + Below(8);
    // The reference becomes empty if the shelf is restocked and the card goes away, which the loop
    // below tests before each tap.
    engine::Ref<GUICard> card = Open(shelf, slot);
    // Nothing is tapped, so there is no price to check; Balance still compares client and server.
    if (!card) return [](const Books&, const Books&) { return true; };
    const ServerCard& offer = *card->Card;
    // Taken before the first tap and kept as values, since the offer may be gone by the time the
    // law is checked.
    const int id = offer.CardID, price = offer.Price();
    const std::string money = NameOf(offer.PriceType);
    Note(fmt::format("{} taps on {} {}", taps, shelf, offer.Name));
    int wanted = 0;
    // Taps once more than `taps`: the first tap only selects the card, unless it is still selected.
    for (int i = 0; i <= taps && card; ++i) {
        wanted += CopiesBy(id, [&] { card->Click(); });
        Frames(1 + Below(4));
        // Confirming the box can itself buy, so its copies are counted as well.
        if (MessageBox::Instance->Host().IsActive())
            wanted += CopiesBy(id, [] { MessageBox::Instance->ClickOK(); });
    }
    // Each copy is an order of its own, so the copies that the client has shown are also the most
    // payments allowed.
    _wanted = wanted;
    return [=](const Books& before, const Books& after) {
        // Orders may fail, so fewer copies than wanted pass, but those that came must be paid
        // exactly: 3 copies at 40 cost 120. The total may grow only by these copies, so no other
        // card has slipped in.
        const int bought = after.CopiesOf(id) - before.CopiesOf(id);
        return bought >= 0 && bought <= wanted && after.Cards() - before.Cards() == bought &&
               before.Money(money) - after.Money(money) == bought * price;
    };
}

Buyer::Law Buyer::BuyPack() {
    engine::Ref<GUICard> card = Open("GE", Below(4));
    if (!card) return [](const Books&, const Books&) { return true; };
    // Price and size are read before the clicks, as the card may vanish with them. The text of the
    // card is the key of its pack.
    const int price = card->Card->Price(),
              cards = GameManager::Rules()->PackInfo.at(card->Card->Text)->CardCount;
    const std::string money = NameOf(card->Card->PriceType);
    Note("a pack " + card->Card->Text);
    // The first click selects the pack and the second buys it.
    card->Click();
    Frames(2);
    if (card) card->Click();  // unless the shelf was restocked meanwhile
    return [=](const Books& before, const Books& after) {
        const int got = after.Cards() - before.Cards(), paid = before.Money(money) - after.Money(money);
        // A pack comes whole and is paid in full, or not at all.
        return (got == 0 && paid == 0) || (got == cards && paid == price);
    };
}

Buyer::Law Buyer::Restock() {
    const char* shelf = Below(2) ? "G" : "W";
    // Called only to bring the shelf on screen; the card it finds is not used.
    Open(shelf, 0);
    Note(fmt::format("restocks {}", shelf));
    PanelStoreParent::Instance->ClickRefresh(shelf);
    // A second click right after the first must not pay again: the law accepts 5 gems once, and a
    // cost of 10 fails it.
    PanelStoreParent::Instance->ClickRefresh(shelf);
    return [](const Books& before, const Books& after) {
        const int paid = before.Money("gems") - after.Money("gems");
        return (paid == 0 || paid == 5) && after.Cards() == before.Cards();
    };
}

Buyer::Law Buyer::Drink() {
    const int taps = 1 + Below(3);
    const auto potion = GameManager::Campaign()->GetCard(Training, true);
    Note(fmt::format("{} trainings", taps));
    PanelInventory::Instance->ShowWhenFree();
    Frames(20);
    // Opens the list of heroes who can drink; the taps below go to the first of them.
    PanelInventory::Instance->ConsumeConsumable(potion);
    Frames(4);
    // Drinking lowers the count, so CopiesBy is negative and is turned round: three potions used
    // give -3 and a limit of 3 payments. The list may close after a tap, and the remaining taps
    // then do nothing.
    const int wanted = _wanted = -CopiesBy(Training, [taps] {
        for (int i = 0; i < taps; ++i)
            if (ListItem* hero = ModalCardList::Instance->CardList->GetListItem(0)) hero->Click();
    });
    return [=](const Books& before, const Books& after) {
        // Two potions gone have to show as exactly 300 experience over all heroes.
        const int drunk = before.CopiesOf(Training) - after.CopiesOf(Training);
        return drunk >= 0 && drunk <= wanted &&
               after.Experience() - before.Experience() == drunk * ExperienceOfTraining;
    };
}

Buyer::Law Buyer::BuyProduct() {
    constexpr int Gems[] = {100, 500, 1200};
    const int product = Below(3);
    Note(fmt::format("{} gems", Gems[product]));
    // Products are numbered from 1, so index 0, with 100 gems, is product 1.
    GameManager::Store()->PurchaseIAP({}, product + 1);
    return [got = Gems[product]](const Books& before, const Books& after) {
        const int gems = after.Money("gems") - before.Money("gems");
        // The gems come once or not at all; twice the amount would mean that one purchase was
        // credited again.
        return (gems == 0 || gems == got) && after.Cards() == before.Cards();
    };
}

Buyer::Law Buyer::WaitForStock() {
    // Eight hours, in seconds.
    constexpr int Filling = 8 * 3600;
    Note("the shelves are filled anew");
    // The shelf is on screen when the time jumps, so the open list has to cope with the new stock.
    Open("G", 0);
    Wait(Filling);
    return [](const Books& before, const Books& after) {
        return after.Cards() == before.Cards() && after.Money("gold") == before.Money("gold");
    };
}

void Buyer::Wait(int seconds) {
    // The server's clock and the client's have to move by the same amount, or their timers would
    // no longer agree. The client takes the whole time in one frame.
    _server.Control("clock", fmt::format(R"({{"seconds":{}}})", seconds));
    engine::World::Instance().Frame(seconds);
}

// ---- the workshop -----------------------------------------------------------------------------------------

Buyer::Law Buyer::Craft() {
    PanelCrafting& workshop = *PanelCrafting::Instance;
    workshop.ShowWhenFree();
    Frames(20);
    // Both numbers are drawn even for an upgrade, which has no kinds and does not use the second.
    const int type = 1 + Below(3), kind = Below(3);
    workshop.ClickMainType(type);
    Frames(12);
    if (type != static_cast<int>(PanelCrafting::JobType::Upgrade)) {
        if (kind == 0) workshop.ClickCraftSubType_Ability();
        if (kind == 1) workshop.ClickCraftSubType_Gear();
        if (kind == 2) workshop.ClickCraftSubType_Potion();
        Frames(12);
    }
    Note(fmt::format("makes {}, {}", type, kind));
    for (int taps = 1 + Below(4); taps > 0; --taps) {
        // The list is read again before each tap, since a tap can change it.
        const auto cards = workshop.CardList->GetListItems();
        // An empty list has to stop here, as Below would divide by zero.
        if (cards.empty()) break;
        cards[static_cast<size_t>(Below(static_cast<int>(cards.size())))]->Click();
        Frames(1 + Below(4));
    }
    // One or two taps on the result, and each may pay once. Without a current job nothing is
    // tapped, which only leaves the limit unused.
    _wanted = 1 + Below(2);
    for (int taps = _wanted; taps > 0; --taps) {
        if (workshop.CurrentJob) workshop.CurrentJob->ClickResultCard();
        Frames(2);
        if (MessageBox::Instance->Host().IsActive()) MessageBox::Instance->ClickOK();
    }
    // The law needs no values from this step, as it takes the jobs from the records themselves.
    return WorkshopIsFair;
}

Buyer::Law Buyer::TendWorkshop() {
    PanelCrafting::Instance->ShowWhenFree();
    Frames(20);
    CraftingJob& place = *PanelCrafting::Instance->CraftingJobs[static_cast<size_t>(Below(2))];
    const int what = Below(4), taps = 1 + Below(3);
    Note(fmt::format("place {}: {} taps on {}", place.Slot, taps, what));
    // An hour passes for the running jobs, and the taps then go to the result card, just as for
    // the number 3.
    if (what == 0) Wait(3600);
    // Each tap may cause a payment of its own, whatever button it falls on.
    _wanted = taps;
    Frames(4);
    for (int i = 0; i < taps; ++i) {
        if (what == 1)
            place.ClickAdd();
        else if (what == 2)
            place.ClickSkip();
        else
            place.ClickResultCard();
        Frames(Below(3));
    }
    return WorkshopIsFair;
}

// ---- quests, decks, videos --------------------------------------------------------------------------------

Buyer::Law Buyer::ClaimQuest() {
    PanelQuests::Instance->ShowWhenFree();
    Frames(20);
    PanelQuests::Instance->ClickAchievements("");
    Frames(10);
    const auto rows = PanelQuests::Instance->QuestList->GetListItems();
    // The row may lie beyond the end of the list; the loop then taps nothing and the law expects
    // no reward.
    const int row = Below(4), taps = 1 + Below(3);
    Note(fmt::format("claims quest {}, {} taps", row, taps));
    for (int i = 0; i < taps && row < static_cast<int>(rows.size()); ++i)
        if (auto* quest = dynamic_cast<ListItemQuest*>(rows[static_cast<size_t>(row)])) quest->ClickClaim();
    // Each tier of achievement 1 or 3 gives more gems than the tier before, each tier of achievement 4 more
    // cards. Each tier of achievement 2 gives a pack.
    return [](const Books& before, const Books& after) {
        int gems = 0, cards = 0;
        // Adds up the tiers that were paid out between the two records. If achievement 1 goes from
        // 1 paid tier to 3, the loop runs for tiers 1 and 2 and gives 20 + 30 = 50 gems.
        for (const auto& [id, progress] : after.Profile["quests"]["lasting"].Members())
            for (int tier = before.Profile["quests"]["lasting"][id][1].Int(); tier < progress[1].Int();
                 ++tier) {
                gems += (id == "1" ? 10 : id == "3" ? 5 : 0) * (tier + 1);
                cards += id == "2"   ? GameManager::Rules()->PackInfo.at("cp2")->CardCount
                         : id == "4" ? tier + 1
                                     : 0;
            }
        // Both sums must match exactly, so a tier marked as paid without its reward fails, and so
        // does a reward given twice.
        return after.Money("gems") - before.Money("gems") == gems && after.Cards() - before.Cards() == cards;
    };
}

Buyer::Law Buyer::BuyDeckPage() {
    Note("a page for decks");
    // Without premium the step buys that instead of a page, and the law then allows no change in
    // cards, gold or gems.
    if (!GameManager::Campaign()->IsPremium) {
        GameManager::Store()->PurchasePremium({}, -1);
        return Nothing;
    }
    PanelDeckManagerSelect& decks = *PanelDeckManagerSelect::Instance;
    decks.ShowWhenFree();
    Frames(20);
    // One past the pages the player has, which is the page on offer.
    const int page = GameManager::Campaign()->DeckPages + 1;
    decks.DeckSelector->ClickDeckPage(page);
    Frames(4);
    decks.DeckSelector->ClickBuyExtraPage();
    // The second click must not buy another page: the law accepts one at most.
    decks.DeckSelector->ClickBuyExtraPage();
    return [](const Books& before, const Books& after) {
        const int pages = after.Profile["notes"]["deckPages"].Int(),
                  more = pages - before.Profile["notes"]["deckPages"].Int(),
                  paid = before.Money("gems") - after.Money("gems");
        // The price rises with the number of pages after the purchase: going from 1 to 2 costs 200
        // gems.
        return (more == 0 && paid == 0) || (more == 1 && paid == 100 * pages);
    };
}

Buyer::Law Buyer::WatchVideo() {
    using Outcome = engine::RewardedVideoService::Outcome;
    // The number drawn, 0 to 2, is used directly as the value of the outcome.
    const auto outcome = static_cast<Outcome>(Below(3));
    Note("a video: " + engine::EnumName(outcome));
    engine::RewardedVideoService::Use(std::make_unique<engine::ScriptedVideo>(outcome));
    Wait(4 * 3600);
    Frames(20);
    // The callback does nothing but hold a copy of _film. While it exists the use count is above
    // 1, and Balance waits for the video to end.
    GameManager::Ads()->ShowRewardedVideo("std", {.Rewarded = [film = _film](bool) {}});
    return [outcome](const Books& before, const Books& after) {
        const int gems = after.Money("gems") - before.Money("gems");
        // Gems may come only from a video watched to its end. None at all is accepted too, since
        // the request for them can fail.
        return (gems == 0 || (gems == 2 && outcome == Outcome::Finished)) && after.Cards() == before.Cards();
    };
}

// Leaving the editor saves the deck. When a second visit ends, the save of the first may still be under way.
Buyer::Law Buyer::EditDeck() {
    const auto& owned = GameManager::Campaign()->Cards;
    const int id = 1 + Below(2);
    const auto deck = GameManager::Campaign()->Decks.Get(id);
    // Without this deck nothing is edited, so nothing may change.
    if (!deck) return Nothing;
    PanelDeckManagerSelect::Instance->ShowWhenFree();
    Frames(20);
    PanelDeckManagerEdit& editor = *PanelDeckManagerEdit::Instance;
    for (int visits = 1 + Below(2); visits > 0; --visits) {
        editor.SetDeckID(id);
        editor.Show();
        Frames(10);
        const std::shared_ptr<ServerDeck> draft = editor.CurrentDeck;
        // The draft is changed directly, not by taps; only leaving the editor goes through the
        // screen.
        draft->SetName(fmt::format("Company {}", Below(1000)));
        for (int changes = Below(6); changes > 0; --changes) {
            // Picks from all that the player owns, so a removal may also name a card that the deck
            // does not hold.
            const int card = std::next(owned.begin(), Below(static_cast<int>(owned.size())))->first;
            if (Below(2))
                draft->AddCard(card);
            else
                draft->RemoveCard(card);
        }
        Note(fmt::format("deck {} becomes {}", id, draft->Name));
        editor.ClickBack();
        // With zero to five frames here, the second visit can begin before the first save has been
        // answered.
        Frames(Below(6));
    }
    // Editing is free. That the saved deck is the same on both sides is checked by Difference,
    // which compares name, heroes, cards and gear.
    return Nothing;
}
