/*
 * Turns JSON reward entries into cards. CreateCardsFromRewards hands its entries one by one to
 * CreateCardFromReward, which lets CardOfKind build a card according to "t" and then lays the
 * entry's optional fields over it. An entry of an unknown kind becomes null, and the list keeps
 * that null, so the place of a card equals the place of its entry. Reading a "merchant" entry also
 * changes shared state, since its stock goes to Records.
 */
#include "state/cards/HeroCard.h"
#include "state/cards/ServerCardCrate.h"
#include "state/upward/Records.h"

using CardType = ServerCard::CardType;

namespace {

std::shared_ptr<ServerCard> Money(CardType type, int32_t amount) {
    auto card = std::make_shared<ServerCard>(type);
    card->TextNumberValue = amount;
    return card;
}

std::shared_ptr<ServerCard> RandomCard(const engine::Json& kind) {
    const std::string_view type = kind["t"].View();
    if (type == "gear") {
        auto card = std::make_shared<ServerCard>(CardType::EquipmentOther);
        card->MainType = CardMainType::Equipment;
        card->Class = HeroClass::All;
        card->Rarity = kind["r"].Int();
        card->Text = "Random piece of <b>" + engine::EnumName(static_cast<RarityType>(card->Rarity)) +
                     "</b> equipment.";
        card->Image = "random";
        return card;
    }
    if (type == "classGem") {
        auto card = std::make_shared<ServerCard>(CardType::ResourceCraft);
        card->MainType = CardMainType::Resource;
        card->SubType = CardSubType::Craft;
        card->Image = "randomGem";
        return card;
    }
    // Kinds other than the two above still give a card, so a "random" reward is never null.
    return Money(CardType::Gold, 666);
}

std::shared_ptr<ServerCard> CardOfKind(const engine::Json& reward) {
    const std::string_view kind = reward["t"].View();
    const engine::Json content = reward["d"];
    const int32_t amount = reward["v"].Int();
    if (kind == "card") return std::make_shared<ServerCard>(content);
    if (kind == "hero") return std::make_shared<HeroCard>(content);
    if (kind == "random") return RandomCard(content);
    if (kind == "gold") return Money(CardType::Gold, amount);
    if (kind == "goldw") return Money(CardType::WarToken, amount);
    if (kind == "gems") {
        auto card = Money(CardType::Gems, amount);
        card->Name = "Pouch of Gems";
        return card;
    }
    if (kind == "crate") {
        const auto crate = std::make_shared<ServerCardCrate>(CardType::Crate);
        crate->ReadJSON(content);
        return crate;
    }
    if (kind == "pack") {
        auto pack = std::make_shared<ServerCard>(CardType::Pack);
        pack->Text = reward["tt"].TextOr("");
        return pack;
    }
    if (kind == "merchant") {
        // The returned card carries none of this stock, so it has to be handed on here. Without
        // Records it is dropped, and the card is made all the same.
        if (Records::Instance && reward.Has("s")) Records::Instance->HandOnStock(reward["s"]);
        return std::make_shared<ServerCard>(CardType::Merchant);
    }
    return nullptr;
}

}  // namespace

std::shared_ptr<ServerCard> ServerCard::CreateCardFromReward(const engine::Json& reward) {
    std::shared_ptr<ServerCard> card = CardOfKind(reward);
    if (!card) return nullptr;
    if (reward.Has("a")) card->Number = reward["a"].Int();
    // Applied after the card is built, so "n" wins over the amount from "v": gold with "v" 50 and
    // "n" 80 ends with a TextNumberValue of 80.
    if (reward.Has("n")) {
        card->TextNumberValue = reward["n"].Int();
        card->NumberString = reward["n"].TextOr("");
    }
    // A price is a pair: a text at place 0 and a whole number at place 1.
    if (const engine::Json price = reward["c"]) card->UpdatePrice(price[0].View(), price[1].Int());
    if (reward.Has("o")) card->Odds = reward["o"].Float();
    if (reward.Has("rCard")) card->ReplaceCard = std::make_shared<ServerCard>(reward["rCard"]);
    return card;
}

RecordList<ServerCard> ServerCard::CreateCardsFromRewards(const engine::Json& rewards) {
    RecordList<ServerCard> cards;
    for (const engine::Json& reward : rewards) cards.push_back(CreateCardFromReward(reward));
    return cards;
}
