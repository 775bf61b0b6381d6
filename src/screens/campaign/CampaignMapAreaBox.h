#pragma once
#include "foundation/records/JSONSerializable.h"
#include "gui/screens/GUIScreen.h"

#include <memory>
#include <string>
#include <vector>

class ChallengeMode;
class DeckSelectItem;
class DeckSelector;
class GUIButton;
class GUICard;
class ListItem;
class ServerArea;
class ServerCard;
class ServerClanArea;
class Timer;
namespace engine {
class Image;
class Label;
class Slider;
}  // namespace engine

// Describes an area of the map, offers its challenges, and leads into its next battle. Set Area before you
// show it.
class CampaignMapAreaBox : public GUIScreen {
  public:
    using Part = engine::Ref<engine::Object>;
    using ImagePart = engine::Ref<engine::Image>;
    using LabelPart = engine::Ref<engine::Label>;
    static engine::Ref<CampaignMapAreaBox> Instance;

    std::shared_ptr<ServerArea> Area{};
    std::shared_ptr<Timer> AreaTimer{};  // until the area or the clan quest closes; null: no deadline

    // ---- set in the layout; most labels are hidden with their parents ----
    ImagePart TitleBanner{}, TextBackground{};
    LabelPart Title{}, Subtitle{}, Text{}, LabelBelowHint{}, LabelExplored{}, LabelDeckSize{}, TimerLabel{};
    LabelPart LabelLevelTitle{}, LabelLevel{}, RelicLabel{}, LabelWay{};
    Part PanelExtraHard{}, PanelPillaged{}, QuestPanel{}, RelicPanel{};
    engine::Ref<GUIButton> EnterButton{};
    Part PanelEntry{};
    LabelPart LabelEntryAttempts{}, LabelEntryGemCost{};
    Part RestrictionPanel{};  // names the card that the area requires
    ImagePart RestrictionImage{};
    LabelPart RestrictionCardTitle{}, RestrictionCounter{};
    Part PanelRank{};
    LabelPart LabelRank{}, LabelRankScore{};
    Part ClanAttacksPanel{}, ButtonClanScoreDetails{};
    Part PanelClanCompleted{};  // shown while neither the player nor the clan has completed the quest
    LabelPart LabelAttacks{}, LabelAttacksTimer{}, ProgressLabel{};
    engine::Ref<engine::Slider> ProgressSlider{};
    Part RewardPanel{}, RewardClassPanel{};  // RewardClassPanel has a child for each card
    Part RewardsClaimed{};
    std::vector<Part> RewardCardAnchors{};
    LabelPart LabelOtherRewards{};  // how many more rewards there are
    Part ChallengeButtonsContainer{};
    std::vector<engine::Ref<GUIButton>> ChallengeButtons{};
    std::vector<Part> ChallengeButtonGlows{}, ChallengeButtonCompleted{};  // one of each for every button
    engine::Ref<GUIScreen> DeckPanel{};
    engine::Ref<::DeckSelector> DeckSelector{};
    LabelPart DeckSelectText{};

    std::vector<engine::Ref<GUICard>> RewardCards{};  // made when they are first shown

    void ClickChallenge(int id);
    void ClickRewardCard(ListItem& item);
    void ClickClassReward(int place);
    void ClickRelicReward();
    void ClickRankBadge();
    void ClickClanQuestInfo();
    void ClickClanScoreDetails();

    // ---- the way into a battle (CampaignMapAreaBoxEnter.cpp) ----
    void ClickEnter(bool promptOK);
    void ClickDeck(const DeckSelectItem& entry);
    void EnterArea();

    void OnAwake() override;
    void OnStart() override;
    void OnShow(bool wasVisible) override;
    void OnTimerEachSecond() override;
    void OnNews() override;

  private:
    using Challenge = std::shared_ptr<ChallengeMode>;

    void ShowArea();  // reads the area's newest data
    void ShowKind();
    void ShowClanProgress();
    void ShowEntry();
    void ShowRequiredCard();
    std::shared_ptr<ServerClanArea> ClanArea() const;  // the progress of the player's clan, or none

    // CampaignMapAreaBoxRefresh.cpp: what depends on the challenge and on time
    void Refresh();
    void RefreshChallenges();
    void RefreshLevel();
    void RefreshTimer();
    void RefreshAttacks();
    void RefreshRank();
    // Whether the player has won a battle of his present run through the area. Until the run ends, he can
    // choose no other challenge: he can only switch off the challenge of the run, and on again.
    bool IsLockedIn() const;
    bool MayEnter() const;
    std::string SubtitleText() const;
    std::string Description() const;

    // CampaignMapAreaBoxRewards.cpp
    RecordList<ServerCard> Rewards() const;
    void ShowRewards();
    void ShowRewardCard(size_t place, const std::shared_ptr<ServerCard>& card, int total);
    void ShowClassRewards();

    // CampaignMapAreaBoxEnter.cpp
    bool MayBeginForClan() const;  // if not, a box says why, unless rations are lacking

    std::vector<LabelPart> _enterButtonLabels{};
    RecordList<ChallengeMode> _challengeModes{};
    // The challenge of the present run through the area, and the choice for the next battle; null: none.
    Challenge _originalChallenge{}, _selectedChallenge{};
    int32_t _selectedDeck = -1;
};
