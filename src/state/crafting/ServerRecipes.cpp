/*
 * Reads the server's page about crafting and answers from it what a card is made of and what
 * taking it apart gives. UpdateFromJSON first hands the page's cards to the campaign, then reads
 * costs, times and recipes, and last the example packs. GetCardRecipe and GetDismantleAmount look
 * up amounts by rarity through OfRarity, so a short or missing list counts as 0 instead of
 * failing. Ingredients other than gold are the campaign's own card records, so without a campaign
 * GetCardRecipe leaves them out.
 */
#include "state/crafting/ServerRecipes.h"

#include "foundation/text/Util.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/upward/Records.h"

#include <algorithm>

namespace {

// All other data wait for the page of recipes, so a broken list must not stop its reading.
RecordList<ServerCard> ReadBaseData(ServerCampaign& campaign, const engine::Json& cards) {
    RecordList<ServerCard> updated;
    engine::Guard("the workshop's cards", [&] { updated = campaign.UpdateCardsBaseData(cards); });
    return updated;
}

}  // namespace

void ServerRecipe::UpdateFromJSON(const engine::Json& node, const JSONOptions&) {
    CardID = node["ID"].Int();
    // A repeated reading must not append to the old ingredients. Both lists grow together, so one
    // index gives a card and its number.
    CardInIDs.clear();
    CardInNumbers.clear();
    for (const engine::Json& pair : node["in"].Elements()) {
        CardInIDs.push_back(pair[0].Int());
        CardInNumbers.push_back(pair[1].Int());
    }
}

int32_t ServerRecipes::OfRarity(const ByRarity& list, int32_t rarity) {
    // The range is tested before the cast, which would turn -1 into a huge index. With {10, 20,
    // 40}, rarity 2 gives 40, while 3 and -1 give 0.
    return rarity < 0 || rarity >= static_cast<int32_t>(list.size()) ? 0 : list[static_cast<size_t>(rarity)];
}

void ServerRecipes::UpdateFromJSON(const engine::Json& page) {
    // Groups that the new page lacks disappear. Without a campaign the table stays empty, but
    // costs and recipes are still read.
    CraftingCards.clear();
    if (ServerCampaign* campaign = Records::Campaign()) {
        for (const auto& [group, cards] : page["cards"].Members()) {
            RecordList<ServerCard>& list = CraftingCards[std::string(group)];
            list = ReadBaseData(*campaign, cards);
            for (const auto& card : list) card->Craftable = true;
        }
        // Resources update the campaign's records too, but are not marked as craftable here.
        ReadBaseData(*campaign, page["resources"]);
    }
    ReadAbilityCosts(page["rules"]);
    engine::Guard("the recipes", [&] { JSONSerializable::UpdateFromJSON(Recipes, page["recipes"]); });
    CardsPack = JSONSerializable::ListFromJSON<ServerCard>(page["pack"]);
    CardsPackEq = JSONSerializable::ListFromJSON<ServerCard>(page["eqCache"]);
    Util::Shuffle(CardsPack);
    Util::Shuffle(CardsPackEq);
}

void ServerRecipes::ReadAbilityCosts(const engine::Json& rules) {
    const engine::Json ability = rules["ability"], equipment = rules["equip"], potion = rules["potion"];
    const auto list = [](const engine::Json& node) { return JSONHelper::MakeIntListFromJSON(node); };
    BaseCardAbility = _baseAbility = ability["basecard"].Int();
    BaseCardEquipment = _baseEquipment = equipment["basecard"].Int();
    BaseCardPotion = potion["basecard"].Int();
    BaseCardPotionHeal = potion["potion_heal"].Int();

    _classCards.clear();
    for (const HeroClass hero : engine::EnumValues<HeroClass>()) {
        std::string name = engine::EnumName(hero);
        // The page names the classes in small letters. std::tolower needs an unsigned value, since
        // a negative char would be undefined.
        std::ranges::transform(name, name.begin(), [](unsigned char letter) { return std::tolower(letter); });
        // An id below 1 gets no entry, so GetCardRecipe adds no class card for that class.
        if (const int32_t card = ability["classcard"][name].Int(); card >= 1) _classCards[hero] = card;
    }
    _powerCards.clear();
    int32_t rarity = 0;
    for (const engine::Json& card : ability["powercard"].Elements()) {
        // The place in the list is the rarity, so an entry without a card still counts: [0, 0, 57]
        // stores 57 under rarity 2.
        if (card.Int() > 0) _powerCards[rarity] = card.Int();
        ++rarity;
    }
    _abilityBaseCardsCost = list(ability["basecost"]);
    _abilityClassCardsCost = list(ability["classcost"]);
    _abilityPowerCardCost = list(ability["powercost"]);
    _eqCraftGoldCost = list(equipment["goldcost"]);
    _abilityBaseCardsDismantle = list(rules["dismantle"]["ability"]);
    _eqBaseCardsDismantle = list(rules["dismantle"]["equip"]);
    TimeToCraftDismantle = rules["dismantle"]["time"].Int();
    TimeToCraftUpgrade = list(rules["upgrade"]["time"]);
    TimeToCraftAbility = list(ability["time"]);
    TimeToCraftEquipment = list(equipment["time"]);
    TimeToCraftPotion = list(potion["time"]);
}

RecordList<ServerCard> ServerRecipes::GetCardRecipe(const ServerCard& card) const {
    RecordList<ServerCard> needed;
    const auto add = [&](int32_t id, int32_t number) {
        const ServerCampaign* campaign = Records::Campaign();
        const std::shared_ptr<ServerCard> part = campaign ? campaign->GetCard(id, false) : nullptr;
        if (!part) return;
        part->NumberRequired = number;
        needed.push_back(part);
    };
    // Abilities are priced by rarity from the rules and need no entry in Recipes. Another card
    // without an entry gets an empty list, even without gold.
    if (card.Type == ServerCard::CardType::Ability) {
        add(_baseAbility, OfRarity(_abilityBaseCardsCost, card.Rarity));
        if (const auto part = _classCards.find(card.Class); part != _classCards.end())
            add(part->second, OfRarity(_abilityClassCardsCost, card.Rarity));
        if (const auto part = _powerCards.find(card.Rarity); part != _powerCards.end())
            add(part->second, OfRarity(_abilityPowerCardCost, card.Rarity));
    } else if (const auto recipe = Recipes.Get(card.CardID)) {
        if (card.MainType == CardMainType::Equipment) {
            // Gold is a new record at every call, so its number survives later calls, unlike those
            // of the shared parts.
            const auto gold = std::make_shared<ServerCard>(ServerCard::CardType::Gold);
            gold->MainType = CardMainType::Money;
            gold->SubType = CardSubType::Gold;
            gold->NumberRequired = gold->TextNumberValue = OfRarity(_eqCraftGoldCost, card.Rarity);
            needed.push_back(gold);
        }
        for (size_t i = 0; i < recipe->CardInIDs.size(); ++i)
            add(recipe->CardInIDs[i], recipe->CardInNumbers[i]);
    }
    // Equal numbers keep the order in which they were added: base 5, class 20, power 5 becomes
    // class, base, power.
    std::ranges::stable_sort(
        needed, [](const auto& a, const auto& b) { return a->NumberRequired > b->NumberRequired; });
    return needed;
}

int32_t ServerRecipes::GetDismantleAmount(const ServerCard* card) const {
    if (!card) return 0;
    // A card's own amount goes before the tables by rarity. Without it, kinds other than abilities
    // and equipment give 0.
    if (card->DismantleCustomAmount > 0) return card->DismantleCustomAmount;
    if (card->MainType == CardMainType::Ability) return OfRarity(_abilityBaseCardsDismantle, card->Rarity);
    if (card->MainType == CardMainType::Equipment) return OfRarity(_eqBaseCardsDismantle, card->Rarity);
    return 0;
}
