// Products for real money. The platform's store for desktop computers takes play money; its receipts name the
// product and the order.
#include "base/Calendar.h"
#include "base/Secrets.h"
#include "play/Claims.h"
#include "play/Daily.h"
#include "play/Packs.h"
#include "play/Request.h"
#include "play/Store.h"
#include "play/World.h"

#include <algorithm>
#include <utility>

namespace {

using Calendar::Day, Calendar::Hour;

constexpr const char* PackOfProducts = "cp";

bool IsOften(const Json& product) { return product["c"].Int() == 1; }

// Seconds until the daily gems end. Clients round them down to whole days. At any hour of the day this gives
// the number of days on which the player still gets gems.
std::int64_t DailyGemsLeft(const Request& request) {
    const std::int64_t days = Daily::PaymentsLeft(request);
    return days == 0 ? 0 : days * Day.Length + Day.Left(request.Now) - 1;
}

bool CanBuy(const Request& request, const Json& product) {
    const std::string type = product["t"].Text();
    if (type == "premium" && request.Player.Notes.IsPremium) return false;
    if (type == "gemsTime" && DailyGemsLeft(request) > 0) return false;
    return IsOften(product) || !request.Player.HasBought(product["idGP"].Text());
}

// Some products are on sale for some hours at a time: the seconds left, or 0 while the product is away.
std::int64_t SecondsLeft(const Request& request, const Json& product) {
    const Json& hours = product["hours"];
    const Calendar::Span span{hours.At(1).Int() * Hour};
    return std::max<std::int64_t>(hours.At(0).Int() * Hour - span.Passed(request.Now), 0);
}

bool IsSold(const Request& request, const Json& product) {
    return !product.Has("hours") || SecondsLeft(request, product) > 0;
}

// Deletes the oldest order if there are 20. Settled and open orders are counted apart: the receipt of an open
// one may come much later, from a device on which another player has signed in.
void DropOldest(Json& orders, bool isSettled) {
    constexpr std::ptrdiff_t Most = 20;
    const auto isOne = [&](const Json::Member& order) { return order.Value.IsList() == isSettled; };
    const Json::Members& all = std::as_const(orders).AsMembers();
    if (std::ranges::count_if(all, isOne) >= Most)
        orders.Remove(std::string(std::ranges::find_if(all, isOne)->Key));
}

}  // namespace

Json Store::Products(const Request& request) const {
    Json products{{"OWN", {{"a", Json::ListOf(request.Player.Notes.Bought)}}}};
    for (const auto& [group, sold] : _authored["products"].AsMembers()) {
        if (!sold.IsList()) {
            // The premium account is not offered to a player who has it.
            if (sold["t"].Text() != "premium" || CanBuy(request, sold))
                products[group] = Offer(request, sold);
            continue;
        }
        products[group] = Json::List();
        for (const Json& product : sold.AsItems())
            if (IsSold(request, product)) products[group].Add(Offer(request, product));
    }
    return products;
}

Json Store::Offer(const Request& request, const Json& product) const {
    const Json& goods = product["is"];
    Json told = product;
    told["cb"] = int(CanBuy(request, product));
    told["gems"] = goods["gems"].Int() + goods["gemsDay"].Int() * goods["days"].Int();
    if (goods.Has("card")) told["is"]["card"] = _cards.Record(int(goods["card"].Int()), {1});
    const bool isRunning = product["t"].Text() == "gemsTime" && DailyGemsLeft(request) > 0;
    if (isRunning)
        told["exp"] = DailyGemsLeft(request);
    else if (product.Has("hours"))
        told["exp"] = SecondsLeft(request, product);
    told.Remove("hours");
    return told;
}

Json Store::Product(int id, const std::string& vendorID) const {
    for (const auto& [group, sold] : _authored["products"].AsMembers())
        for (const Json& product : sold.IsList() ? sold.AsItems() : Json::Items{sold})
            if (product["ID"].Int() == id || product["idGP"].Text() == vendorID) return product;
    return {};
}

Json Store::Sell(Request& request) const {
    if (request.Text("action") != "req") return Validate(request);
    const Json product = Product(request.Int("prodid"), {});
    if (product.IsNull() || !IsSold(request, product)) throw Refusal("IAP", "This is no longer sold.");
    if (!CanBuy(request, product)) throw Refusal("IAP", "You have bought this already.");
    const std::string order = RandomHex(8);
    Json& orders = request.Player.Notes.Orders;
    for (const bool isSettled : {false, true}) DropOldest(orders, isSettled);
    orders[order] = product["idGP"];
    return {{"order",
             {{"ID", order},
              {"prodID", product["ID"]},
              {"st", "Active"},
              {"vendID", product["idGP"]},
              {"dpl", order}}}};
}

// A settled order keeps its lines of text, for a player who asks again after a lost reply. "complete" ends a
// purchase for good: only the player who made the order is told so, since others play on the same device.
Json Store::Validate(Request& request) const {
    Json& orders = request.Player.Notes.Orders;
    const std::string receipt = request.Call.FormText("receipt"), vendor = request.Text("productid");
    const std::string order = receipt.substr(receipt.rfind(':') + 1);
    if (!orders.Has(order) || receipt != "desk:" + vendor + ":" + order) return {{"orderValidated", 0}};
    if (orders[order].IsList())
        return {{"orderValidated", 0}, {"rejectAction", "complete"}, {"orderMsgs", orders[order]}};
    if (orders[order].Text() != vendor) return {{"orderValidated", 0}};
    if (request.Player.HasBought(vendor)) return {{"orderValidated", 0}, {"rejectAction", "complete"}};
    const Json product = Product(0, vendor);
    const Json lines = HandOver(request, product);
    orders[order] = lines;
    Json reply{{"orderValidated", 1}, {"orderMsgs", lines}};
    if (!IsOften(product)) {
        request.Player.Notes.Bought.push_back(vendor);
        // Clients don't ask again about products that they own, so the lines are also kept for a message.
        for (const Json& line : lines.AsItems()) request.Player.Notes.Purchase.push_back(line.Text());
        request.Player.Notes.DealtAt = request.Now;
    }
    if (product["t"].Text() != "gems") reply["update"]["store"]["full"] = Section(request);
    return reply;
}

// Gives the goods to the player. Returns a line of text for each.
Json Store::HandOver(Request& request, const Json& product) const {
    Profile& player = request.Player;
    const Json& goods = product["is"];
    Json lines = Json::List();
    if (const std::int64_t gems = goods["gems"].Int(); gems > 0) {
        player.AddMoney("gems", int(gems));
        lines.Add("You have received " + std::to_string(gems) + " gems.");
    }
    if (const std::int64_t days = goods["days"].Int(); days > 0) {
        player.Notes.DailyGems.Left = Daily::PaymentsLeft(request) + days;
        player.Notes.DailyGems.Gems = int(goods["gemsDay"].Int());
        lines.Add("You get " + goods["gemsDay"].Text() + " gems on each of the next " + std::to_string(days) +
                  " days.");
    }
    if (const std::int64_t packs = goods["pack"].Int(); packs > 0) {
        std::size_t cards = 0;
        for (std::int64_t i = 0; i < packs; ++i) cards += Packs::Open(request, PackOfProducts).Size();
        // No other notice of these cards is needed: the order keeps its lines.
        lines.Add("You have received " + std::to_string(cards) + " cards: " + Packs::TakeDealt(player) + ".");
    }
    if (const int card = int(goods["card"].Int()); card > 0) {
        player.AddCards(card, 1);
        lines.Add("You have received this: " + _cards.Find(card)->Values["name"].Text() + ".");
    }
    if (product["t"].Text() == "premium") {
        player.Notes.IsPremium = true;
        player.HasNews = true;
        lines.Add("Your account is a premium account now.");
        // The premium account unlocks the card of the last battle. If the player has left that battle's
        // summary, a line tells him so.
        const bool isBeforeIt = request.Call.Has("gid");
        const int battle = isBeforeIt ? request.Int("gid") : player.Spoils.Battle;
        const Json card = Claims::LockedCard(player, battle);
        if (Claims::OpenCard(request, battle) && !isBeforeIt) {
            Packs::NoteDealt(request, card);
            lines.Add("You have received this: " + Packs::TakeDealt(player) + ".");
        }
    }
    return lines;
}
