#pragma once
#include "cards/filter/ScrollListFilterBase.h"
#include "engine/sound/AudioSource.h"
#include "gui/screens/GUIScreen.h"
#include "state/crafting/ServerCraftingJob.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class CraftingJob;
class GUICounter;
class ListItem;
class ScrollInfinite;
class ScrollListFilter;
class ServerCard;
namespace engine {
class Label;
}

// The workshop. The player makes cards by recipes, takes spare ones apart, or upgrades a card with spare
// copies. He first chooses one of the three, then taps cards in a list, which go to a free place of the
// workshop.
//
// Its source files: PanelCrafting (the screens and the places), PanelCraftingList (the cards on offer).
class PanelCrafting : public GUIScreen {
  public:
    using Part = engine::Ref<engine::Object>;
    using JobType = ServerCraftingJob::JobType;
    using CardPointers = std::vector<std::shared_ptr<ServerCard>>;
    static engine::Ref<PanelCrafting> Instance;

    // ---- set in the layout ----
    engine::Ref<engine::Label> TitleLabel{};  // its parent is the title's ribbon
    engine::Ref<engine::Label> LabelMessage{};
    engine::Ref<engine::AudioSource> WorkingSound{};
    engine::Ref<GUIScreen> ScreenMainSelect{}, ScreenSubSelect{}, ScreenCardList{};
    engine::Ref<ScrollInfinite> CardList{};
    Part CraftingJobsContainer{};
    std::vector<engine::Ref<CraftingJob>> CraftingJobs{};
    Part CreateTypeSelect{};  // a button for each type of cards, with a MarkerCardType
    Part ButtonDismantleSelectAuto{};
    engine::Ref<GUICounter> CounterDust{};

    engine::Ref<CraftingJob> CurrentJob{};  // the job that the last chosen cards went to; or none
    bool CanCraftMultipleType = false;      // several copies of a listed card can be made at once
    JobType CurrentMainType() const { return _currentType; }

    // ---- buttons ----
    void ShowPotions();  // opens the potions; back leads to where the player was
    void ClickMainType(int type);
    void ClickSubType(const std::string& category) { _currentCreateType = category; }
    void ClickCraftType_Upgrade();
    void ClickCraftSubType_Ability();
    void ClickCraftSubType_Potion();
    void ClickCraftSubType_Gear();
    void ClickCraftSubType_Misc(const std::string& category);
    void ClickDismantleSelectAuto();

    // ---- called by the list and the places ----
    void UpdateCardList();  // reads the cards of the current choice again
    void RefreshCards();    // refreshes how many copies are left
    void ClickCard(ListItem& item);
    void UpdateCardInfo(ListItem& item);
    void RefreshCounters(bool animate);
    void RefreshCardCounts();
    void RefreshAudio();
    void ShowJobs();  // centres the places again if none of them is free

    void OnAwake() override;
    void OnStart() override;
    void OnShow(bool wasVisible) override;
    void OnHide(bool wasVisible) override;
    void OnChildShow(GUIScreen& child) override;
    void OnTimerEachSecond() override;
    void OnNews() override;

  private:
    enum class Classes { All, OfCards, None };  // the classes that the filter offers
    using Order = ScrollListFilterBase::SortOption;
    struct Offer {
        CardPointers Cards{};
        Classes Filter = Classes::All;
        std::optional<Order> Sort{};  // none: keeps the player's order
    };
    ScrollListFilter& Filter() const;
    CardPointers OwnedCards(const std::function<bool(const ServerCard&)>& wanted) const;
    CardPointers CardsToCraft(const std::string& category) const;
    CardPointers CardsToDismantle(const std::string& category) const;
    CardPointers CardsToUpgrade() const;
    void OfferCards(const Offer& offer);
    void OfferNothing();
    void OpenPotions();
    void OfferSpares(bool offer);
    void SetCards(const CardPointers& cards);
    void CraftTypeChanged();

    void RefreshCraftJobs();
    void RefreshCraftJobsOnFilterChange();
    void RefreshTitle();
    void OnHideCardScreen();
    bool SwitchToFirstEmptyJob();  // false if no place is free, or none is known yet: the player is told
    float RoomBesideJobs() const;
    void MoveCraftJobContainer(float x);
    void SlideJobs(float x, float seconds);

    JobType _currentType = JobType::None;
    std::string _currentCreateType{};  // a group of the recipes, or a main type of cards in small letters
    bool _opensWithPotions = false, _offersSpares = false;
    engine::Ref<GUIScreen> _openedFrom{};
};
