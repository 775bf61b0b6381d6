/*
 * Runs a merchant's shop that stays open over several actions. The first action opens the window;
 * a later one finds it open, enables it again and reports the confirmed purchase with the new
 * stock. The window's callbacks go through the static `Current`, which `OnPerform` sets, so they
 * reach the latest action. `OnContinue` marks an action as answered, and that mark decides whether
 * its end hides the window.
 */
#include "battle/actions/story/ActionNarrateShop.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/scene/LevelManager.h"
#include "engine/core/Surely.h"
#include "state/cards/ServerCard.h"

BATTLE_ACTION("ns", ActionNarrateShop);

engine::Ref<ActionNarrateShop> ActionNarrateShop::Current;

// ---- reading the merchant's stock -------------------------------------------------------------------------

void ActionNarrateShop::DoReadJSON(const engine::Json& element) {
    _blockID = element["bid"].Int();
    _buySlot = element["bs"].Int();
    // Leaving is allowed if `cl` is absent; if it is there, only 1 allows it.
    _canLeave = !element.Has("cl") || element["cl"].Int() == 1;
    _shop.Title = element["ttl"].TextOr("");
    _shop.Subtitle = element["stl"].TextOr("");
    _shop.Text = element["txt"].TextOr("");
    if (element["p"].View() == "CARD") {
        _shop.PayCardID = element["pc"].Int();
        _shop.PayCardImage = element["pci"].TextOr("");
    }
    const std::string error = element["perr"].TextOr("");
    // Splits at the first colon: "Too poor:Come back later" has it at 8, which gives the title
    // "Too poor" and the message "Come back later". Without a colon, `find` returns npos, `min`
    // turns that into the length, and the whole text becomes the title.
    const size_t colon = std::min(error.find(':'), error.size());
    _shop.PayCardErrorTitle = error.substr(0, colon);
    if (colon < error.size()) _shop.PayCardErrorMessage = error.substr(colon + 1);
    ReadCards(element);
}

void ActionNarrateShop::ReadCards(const engine::Json& element) {
    _shop.Offered = JSONSerializable::ListFromJSON<ServerCard>(element["cs"], {"shortIDs"});
    int32_t slot = 0;
    for (const auto& card : _shop.Offered) {
        // Numbers the offers by their place in the list, from 0, so two offers of the same card
        // still differ. The amounts below are looked up by `CardID`, so such offers share one.
        card->UniqueID = slot++;
        if (const engine::Json amount = element["bas"][std::to_string(card->CardID)])
            card->SetPurchaseAmountPerBuy(amount.Int());
    }
}

// ---- the open shop ----------------------------------------------------------------------------------------

void ActionNarrateShop::OnPerform(bool) {
    // Comes before the question, because a shop opened by an earlier action must now report to
    // this one.
    Current = this;
    if (!BattleBoxes::Instance().IsShopOpen()) return CallLater(0.5, &ActionNarrateShop::AskWhatToBuy);
    AskWhatToBuy();
    // Slot 0 is a valid purchase, hence the comparison with 0. A shop that was not open yet has
    // returned above and confirms nothing.
    if (_buySlot >= 0) BattleBoxes::Instance().ShopBought(_buySlot, _shop.Offered);
}

void ActionNarrateShop::AskWhatToBuy() {
    _choice.Ask([this] { ShowShop(); }, {.Banner = "Combat Action Failed"});
}

// Can run repeatedly for one shop: the window is built only if none is open, but the buttons are
// enabled each time, which ends the lock that `Buy` sets.
void ActionNarrateShop::ShowShop() {
    BattleBoxes& boxes = BattleBoxes::Instance();
    if (!boxes.IsShopOpen()) {
        // The shop outlives this action, so its callbacks go to `Current`, the action that plays by then. If
        // the shop closes without an answer, it opens again: only the player's own "done" leaves it.
        BattleBoxes::Shop shop = _shop;
        shop.Buy = [](const BattleBoxes::Purchase& purchase) {
            if (Current) Current->Buy(purchase);
        };
        const auto forgotten = engine::Surely(*LevelManager::Instance, [] {
            if (Current) Current->_choice.AskAgain();
        });
        // The callback never calls `forgotten`; it only holds it, so that it lives as long as the
        // callback does.
        shop.Done = [forgotten] {
            if (Current) Current->Leave();
        };
        boxes.ShowShop(shop);
    }
    boxes.EnableShop(true, _canLeave);
}

// ---- the player's answers ---------------------------------------------------------------------------------

PlayerChoice::Parameters ActionNarrateShop::Answer() const {
    return {{"t", "ns"}, {"blockid", std::to_string(_blockID)}};
}

void ActionNarrateShop::Buy(const BattleBoxes::Purchase& purchase) {
    PlayerChoice::Parameters answer = Answer();
    answer.Set("s", std::to_string(purchase.Slot));
    answer.Set("id", std::to_string(purchase.Card->CardID));
    // A single card is sent without `number`; a purchase of 3 adds "3".
    if (purchase.Number > 1) answer.Set("number", std::to_string(purchase.Number));
    const auto undo = [purchase](VanePackage& reply) {
        BattleBoxes::Instance().ShopRefused(purchase, reply);
    };
    // Locks both buying and leaving while the answer is under way, but only if `Send` returns
    // true; otherwise the shop stays usable.
    if (_choice.Send(answer, {.Undo = undo})) BattleBoxes::Instance().EnableShop(false, false);
}

void ActionNarrateShop::Leave() {
    PlayerChoice::Parameters answer = Answer();
    answer.Set("d", "1");
    _choice.Send(answer);
}

void ActionNarrateShop::OnContinue(bool) {
    // Must be set before the completion, because `OnEnded` reads it to decide whether the shop
    // stays.
    _answered = true;
    ActionCompleted();
}

// Keeps the shop open after a purchase: the next action brings the new stock.
void ActionNarrateShop::OnEnded() {
    if (!_answered) BattleBoxes::Instance().HideShop();
}

// Closes the shop if no further action has brought new stock.
void ActionNarrateShop::OnDestroyed() {
    if (!Current) BattleBoxes::Instance().HideShop();
}
