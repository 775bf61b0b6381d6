#pragma once
#include "foundation/records/JSONSerializable.h"
#include "state/codes/CardCodes.h"

#include <map>

class ServerCard;

// How one card is made of others.
class ServerRecipe : public IJSONSerializable {
  public:
    void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) override;
    int32_t CardID = 0;
    std::vector<int32_t> CardInIDs{}, CardInNumbers{};
};

// What can be crafted, of what, how long it takes, and what a card gives when it is taken apart.
class ServerRecipes {
  public:
    void UpdateFromJSON(const engine::Json& page);

    // The ingredients, the largest number first. They are shared records: copy what you keep, since the next
    // call writes other numbers into them.
    RecordList<ServerCard> GetCardRecipe(const ServerCard& card) const;
    int32_t GetDismantleAmount(const ServerCard* card) const;

    using ByRarity = std::vector<int32_t>;
    int32_t TimeToCraftDismantle = 0;  // seconds
    ByRarity TimeToCraftUpgrade{}, TimeToCraftAbility{}, TimeToCraftEquipment{}, TimeToCraftPotion{};
    int32_t BaseCardAbility = 0, BaseCardEquipment = 0, BaseCardPotion = 0, BaseCardPotionHeal = 0;
    RecordTable<ServerCard> Cards{};
    std::map<std::string, RecordList<ServerCard>, std::less<>> CraftingCards{};  // by group, such as "global"
    RecordTable<ServerRecipe> Recipes{};
    RecordList<ServerCard> CardsPack{}, CardsPackEq{};  // example cards for the dialog about a pack

    static int32_t OfRarity(const ByRarity& list, int32_t rarity);  // 0 beyond the list

  private:
    void ReadAbilityCosts(const engine::Json& rules);

    int32_t _baseAbility = -1, _baseEquipment = -1;
    std::map<HeroClass, int32_t> _classCards{};
    std::map<int32_t, int32_t> _powerCards{};  // card ids, by rarity
    ByRarity _abilityBaseCardsCost{}, _abilityClassCardsCost{}, _abilityPowerCardCost{}, _eqCraftGoldCost{};
    ByRarity _abilityBaseCardsDismantle{}, _eqBaseCardsDismantle{};
};
