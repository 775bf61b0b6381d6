/*
 * Turns the server's description of a product for real money into fields, asks the platform for
 * its price and makes cards of it for display. UpdateFromJSON serves both new products and partial
 * updates. Prices aren't stored here: each question goes through ServerStore to its Purchaser, and
 * gets "?" or -1 while either is missing or the platform doesn't know the product.
 */
#include "state/store/ServerIAPProduct.h"

#include "foundation/text/Util.h"
#include "foundation/text/UtilString.h"
#include "foundation/time/Timer.h"
#include "state/store/Purchaser.h"
#include "state/store/ServerStore.h"
#include "state/upward/Records.h"

namespace {

const Purchaser* Platform() {
    const ServerStore* store = Records::Store();
    return store ? store->Purchaser.Get() : nullptr;
}

}  // namespace

void ServerIAPProduct::UpdateFromJSON(const engine::Json& node, const JSONOptions&) {
    // An update of a known product may leave out what has not changed, except "cb" and "c".
    const auto read = [&](const char* key, auto& field, auto value) {
        // A missing key leaves the field as it was, which is what lets a partial update keep the
        // rest.
        if (node.Has(key)) field = value(node[key]);
    };
    const auto text = [](const engine::Json& told) { return told.TextOr(""); };
    read("ID", ProductID, [](const engine::Json& told) { return told.Int(); });
    read("name", Name, [](const engine::Json& told) { return UtilString::WithLineBreaks(told.View()); });
    read("t", TypeIAP, text);
    read("i", Image, text);
    read("p", RealPrice, [](const engine::Json& told) { return told.Float(); });
    read("idGP", VendorID, text);
    read("is", ItemsJSON, [](const engine::Json& told) { return told; });
    // Read without asking whether the keys are there, so each update sets both flags anew.
    CanBuy = node["cb"].Int() == 1;
    Consumable = node["c"].Int() == 1;
    // A new timer replaces the old one; whoever still holds the old pointer doesn't see the new
    // time.
    if (node.Has("exp")) ExpireTimer = std::make_shared<Timer>(node["exp"].Float());
    if (node.Has("img")) ImageRemote = node["img"].TextOr("");
    if (node.Has("gems")) GemsTotal = node["gems"].Int();
    if (node.Has("xtr")) Extra = node["xtr"].Int();
    // Must follow the reading of the type and the items. It uses the fields, not the node, so it
    // also works when an update has left one of them out. ServerStore sorts the gem products by
    // this number.
    if (TypeIAP == "gems" && ItemsJSON.Has("gems")) TextNumberValue = ItemsJSON["gems"].Int();
}

// A product without a timer, or with one that was never started, isn't over.
bool ServerIAPProduct::IsOver() const {
    if (TypeIAP == "gemsTime") return false;  // its timer tells how long it brings gems
    return ExpireTimer && ExpireTimer->IsStarted() && !ExpireTimer->IsRunning();
}

std::string ServerIAPProduct::PriceString() const {
    return UtilString::FormatPrice(Platform() ? Platform()->ProductPrice(VendorID) : "?");
}
double ServerIAPProduct::PriceDecimal() const {
    return Platform() ? Platform()->ProductPriceFloat(VendorID) : -1;
}

// Makes a new card at each call, so changes to it don't reach the product. For "gems" the amount
// replaces the product's name and also serves as the sorting key.
std::shared_ptr<ServerCard> ServerIAPProduct::GetAsServerCard() const {
    auto card = std::make_shared<ServerCard>(CardType::Gems);
    card->CardID = ProductID;
    card->Name = Name;
    card->Image = Image;
    if (TypeIAP == "gems" && ItemsJSON.Has("gems")) {
        card->TextNumberValue = ItemsJSON["gems"].Int();
        card->Name = "<size=+15>" + Util::ToGUI(card->TextNumberValue) + "</size>\n<size=-15>Gems";
    }
    if (TypeIAP == "gemsTime") card->Text = Util::ToGUI(ItemsJSON["gemsDay"].Int()) + "\n<size=-50>/ Day";
    return card;
}

// Keeps the order of the products. The list must hold no null pointers.
RecordList<ServerCard> ServerIAPProduct::ListToCards(const RecordList<ServerIAPProduct>& products) {
    RecordList<ServerCard> cards;
    for (const auto& product : products) cards.push_back(product->GetAsServerCard());
    return cards;
}
