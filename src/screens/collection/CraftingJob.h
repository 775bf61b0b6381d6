#pragma once
#include "engine/core/Color.h"
#include "engine/core/Object.h"
#include "engine/sound/Sound.h"
#include "gui/elements/GUIElement.h"
#include "net/package/VanePackage.h"
#include "state/crafting/ServerCraftingJob.h"

#include <vector>

class GUIButton;
class GUICard;
class GUICounter;
class ListItem;
class ModelDisplay;
class UIFader;
namespace engine {
class Image;
class Label;
class ParticlePlayer;
}  // namespace engine

// A place of the workshop: the cards that go in, the card that comes out, and the time between. A tap on the
// result begins the job, or claims what is finished.
//
// Its source files: CraftingJob (what the player lays in and takes out), CraftingJobCards and
// CraftingJobTimer (how it looks), CraftingJobRequests (beginning, claiming, skipping, and making more of the
// same).
class CraftingJob : public GUIElement {
  public:
    using Part = engine::Ref<engine::Object>;
    using LabelPart = engine::Ref<engine::Label>;
    using Clip = std::shared_ptr<engine::Sound>;
    using Record = ::ServerCraftingJob;
    static constexpr int32_t CopiesToUpgrade = 3;

    // ---- set in the layout ----
    int32_t Slot = 0;                     // 0 is open to all players; the others need a premium account
    Part CardTemplate{}, NameTemplate{};  // a card; the panel with the name of a card that goes in
    std::vector<Part> AnchorPoints{};
    // How many copies of each card the player has and the recipe needs, such as "3 / 2", or only the second
    // number. To hide a label, hide its parent.
    std::vector<LabelPart> AnchorPointLabel{};
    Part AnchorResultCard{};
    LabelPart LabelMassSelect{};  // how many cards are chosen, if more than three; hidden with its parent
    engine::Ref<engine::Image> Banner{};
    LabelPart BannerLabel{};
    engine::Ref<engine::Object> BannerBegin{};  // says that a tap begins the work
    engine::Color BannerColorUnavailable{}, TextColorUnavailable{}, CardActiveColor{};
    LabelPart TimerLabel{}, TimerNumberLabel{};
    engine::Ref<UIFader> TimerCircle{};
    engine::Ref<engine::Image> TimerImage{};
    Part TimerSpark{};
    engine::Ref<GUIButton> SkipButton{}, AddButton{};
    LabelPart SkipGemCostLabel{};
    engine::Ref<GUICounter> ResultNumberLabel{};
    Part ImageLock{};  // may be missing
    Part FireEffect{}, FireEffectAnchor{};
    bool ReverseFireEffect = false;
    Clip AddCardSound{}, RemoveCardSound{}, StartCraftingSound{}, DoneCraftingSound{};

    std::shared_ptr<Record> ServerCraftingJob() const;  // null until the server has sent the jobs
    bool IsIdle() const;
    bool IsLocked() const;  // true for slots above 0 without a premium account
    bool IsFree() const { return IsIdle() && !IsLocked(); }

    // ---- called by the screen ----
    void OnShow();  // drops cards of a job that has not begun
    void SetCraftType(Record::JobType type);
    void ClickListCard(ListItem& item);
    void DismantleSelectAuto();
    int32_t GetCardsUsed(int32_t card) const;
    void RefreshOnMainScreenChange() { RefreshResultCardExtras(); }
    void RefreshChoice();  // after a change of the player's cards: checks again which ones are missing
    void RefreshTimers();

    // ---- taps ----
    void ClickInCard(int place);
    void ClickResultCard();
    void ClickSkip();
    void ClickAdd();  // taps less than 5 seconds apart are sent as one request

    void DoStart() override;
    void OnNews() override;
    void OnFrame() override;

  private:
    static constexpr int AllParts = 10;  // for Util::SecondsToString: shows all units of the time

    using JobStatus = Record::JobStatus;
    using JobType = Record::JobType;
    void MakeCards();
    void TakeRecipe();
    void PopIn(size_t places);
    void CraftingJobUpdated(Record& job, int32_t slot, JobStatus before, bool changed, bool first);

    void RefreshCards();
    void ShowInput(size_t place, const Record& job, int32_t spare);
    void ShowResult(const Record& job);
    void ShowYield(const Record& job);
    void ShowBanner(const Record& job);
    void EnableInCards(JobStatus status);

    void RefreshResultCardExtras();
    void RefreshEffects(bool instant);
    void RefreshRing(const Record& job);
    void AddFire();
    void ShowSkip(const Record& job);

    // ---- requests ----
    std::string LockKey() const { return "craftSlot" + std::to_string(Slot); }
    PackagePointer MakeRequest(const char* action, void (CraftingJob::*received)(VanePackage&));
    void StartCrafting(bool skipConfirm);
    bool UsesWhatIsUpgraded(const Record& job) const;
    void ClickClaim();
    bool AllowSkip() const;
    engine::Routine DoIncreaseTargetNumber();
    void SendRaises();
    void TakeBackRaises();
    void ReadJob(const VanePackage& reply) const;
    void StartCraftingReceived(VanePackage& reply);
    void ClaimReceived(VanePackage& reply);
    void ClaimReceivedDone();
    void SkipReceived(VanePackage& reply);
    void IncreaseReceived(VanePackage& reply);
    void CraftingReceivedError(VanePackage& package);
    void RefreshScreen(bool animate);

    static std::shared_ptr<ServerCard> EmptySlotCard;
    std::shared_ptr<ServerCard> ResultSlotCard{};
    std::vector<engine::Ref<GUICard>> _cardsIn{};
    engine::Ref<GUICard> _resultCard{};
    engine::Ref<ModelDisplay> _fireEffect{};
    engine::Ref<engine::ParticlePlayer> _fireEffectParticles{};
    int32_t _skipCost = -1;                         // gems, as last shown
    double _lastUserAction = 0;                     // unscaled time in seconds
    float _addNumberTimer = 0;                      // seconds until the taps on "more" are sent
    double _latestRaise = 0;                        // unscaled time by which the taps on "more" must
                                                    // be sent: 5 seconds before the job ends
    PackagePointer _increaseTargetNumberPackage{};  // collects the taps on "more" until they are sent;
                                                    // null if there are none
    engine::RoutineHandle _addingNumber{};
    bool _claimShines = false;  // the claimed card is still visible
};
