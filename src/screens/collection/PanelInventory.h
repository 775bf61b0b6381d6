#pragma once
#include "gui/screens/GUIScreen.h"
#include "state/codes/CardCodes.h"

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

namespace engine {
class Json;
}
class GUICard;
class HeroCard;
class HookInHero;
class ListItem;
class ScrollInfinite;
class ServerCard;

// The player's cards, one kind at a time. Here he also uses potions that work outside of battles.
//
// Its source files: PanelInventory (kinds and cards), PanelInventoryConsume (potions, and what heroes learn
// from them).
class PanelInventory : public GUIScreen {
  public:
    using Part = engine::Ref<engine::Object>;
    using CardPointer = std::shared_ptr<ServerCard>;
    using CardPointers = std::vector<CardPointer>;
    static engine::Ref<PanelInventory> Instance;

    // ---- set in the layout; each button has a child "Glow", which marks what is shown ----
    engine::Ref<ScrollInfinite> CardList{};  // with a ScrollListFilter
    Part ButtonAbility{}, ButtonConsumable{}, ButtonCraft{}, ButtonEquipment{}, ButtonHero{}, ButtonQuest{},
        ButtonWar{};
    Part PanelButtonsConsumable{}, ButtonConsumableMisc{}, ButtonConsumablePotion{};
    Part PanelButtonsWar{}, ButtonWarLevel{}, ButtonWarBanner{}, ButtonWarAlly{}, ButtonWarLandmark{};
    Part InjuriesHookInTemplate{};  // marks the injuries on each hero's card

    std::map<int32_t, CardPointers> levelUpCards{};  // by hero: cards that his new levels have brought, not
                                                     // shown yet

    void ShowCards(CardMainType mainType, CardSubType subType);

    // ---- buttons ----
    void ShowCardsAbility() { ShowCards(CardMainType::Ability, CardSubType::Ability); }
    void ShowCardsConsumable();  // shows the potions for battles if the player has no others
    void ShowCardsConsumableMisc() { ShowCards(CardMainType::Consumable, CardSubType::Misc); }
    void ShowCardsConsumablePotions() { ShowCards(CardMainType::Consumable, CardSubType::Heal); }
    void ShowCardsEquipment() { ShowCards(CardMainType::Equipment, CardSubType::NA); }
    void ShowCardsHero() { ShowCards(CardMainType::Hero, CardSubType::NA); }
    void ShowCardsCraft() { ShowCards(CardMainType::Resource, CardSubType::Craft); }
    void ShowCardsQuest() { ShowCards(CardMainType::Resource, CardSubType::Quest); }
    void ShowCardsWar() { ShowCardsWarLevel(); }
    void ShowCardsWarLevel() { ShowCards(CardMainType::War, CardSubType::Level); }
    void ShowCardsWarBanner() { ShowCards(CardMainType::War, CardSubType::Banner); }
    void ShowCardsWarAlly() { ShowCards(CardMainType::War, CardSubType::Ally); }
    void ShowCardsWarLandmark() { ShowCards(CardMainType::War, CardSubType::Landmark); }

    void ClickCard(ListItem& item);
    void UpdateCardInfo(ListItem& item);

    void OnAwake() override;
    void OnShow(bool wasVisible) override;
    void AllModalClosed() override;

    // ---- potions (PanelInventoryConsume.cpp) ----
    void ConsumeConsumable(const CardPointer& card);
    void ConsumableOnHero(const CardPointer& consumable, GUICard& card);

  private:
    using HeroPointer = std::shared_ptr<HeroCard>;
    struct Gain {
        bool IsRenown = false;
        int32_t Before = 0, Won = 0;
    };

    void RefreshButtons();
    void SetFilter(const CardPointers& cards, bool isNew);
    CardPointers MakeList() const;
    static CardPointers MakeHeroCards();
    void MarkInjuries(ListItem& item) const;

    void ConsumeSuccess() const;
    void ShowCopiesLeft(const ServerCard& consumable) const;
    void Train(const engine::Ref<GUICard>& card, const HeroPointer& hero, const engine::Json& learned);
    engine::Routine PlayTraining(engine::Ref<GUICard> card, HeroPointer hero, std::vector<Gain> gains);
    void Count(GUICard& card, const HookInHero& hookIn, const Gain& gain);
    static void ConsumeOnHeroLevelUp(const GUICard& card);
    static void ConsumeOnHeroRenownUp(const GUICard& card);
    void ConsumeOnHeroFinished(GUICard& card);
    // Shows the cards that the hero's new levels have brought, once. They fly out of `origin`.
    void ShowWonCards(int32_t hero, const engine::Ref<engine::Object>& origin, double delay);

    CardMainType _currentMainType = CardMainType::NA;  // NA until the first show
    CardSubType _currentSubType = CardSubType::NA;
    CardPointer _consumable{};  // the potion for which the list of heroes was last opened
};
