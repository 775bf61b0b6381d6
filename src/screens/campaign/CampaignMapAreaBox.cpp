/*
 * Fills the box for one area and keeps it current while it is visible. OnShow reads the
 * challenges, picks challenge and deck, then calls ShowArea, which writes what comes from the area
 * itself and ends in Refresh for what also depends on challenge and time. Clan news repeats
 * ShowArea, and each second only the timer part is redone. All the methods work on the shared
 * Area, AreaTimer and current selection, so Area must be set before the box is shown.
 */
#include "screens/campaign/CampaignMapAreaBox.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/look/CardConfig.h"
#include "foundation/look/EffectConfig.h"
#include "foundation/look/GameConfig.h"
#include "foundation/sound/SoundConfig.h"
#include "foundation/text/Util.h"
#include "foundation/text/UtilString.h"
#include "gui/buttons/GUIButton.h"
#include "screens/shared/DeckSelector.h"
#include "screens/shared/Neighbours.h"
#include "screens/shared/Offers.h"
#include "state/campaign/ServerArea.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerCard.h"
#include "state/clan/ServerClan.h"
#include "state/clan/ServerClanArea.h"
#include "state/hub/GameManager.h"
#include "state/rules/ChallengeMode.h"
#include "state/rules/ServerRules.h"
#include "state/upward/GameView.h"

// ClickDeck and ClickRewardCard are not listed because code binds them: the first in OnStart, the
// second when ShowRewardCard makes a card.
AUTHORED(CampaignMapAreaBox, GUIScreen, TitleBanner, TextBackground, Title, Subtitle, Text, LabelBelowHint,
         LabelExplored, TimerLabel, LabelLevelTitle, LabelLevel, LabelDeckSize, RelicLabel, LabelWay,
         PanelExtraHard, PanelPillaged, QuestPanel, RelicPanel, EnterButton, PanelEntry, LabelEntryAttempts,
         LabelEntryGemCost, RestrictionPanel, RestrictionImage, RestrictionCardTitle, RestrictionCounter,
         PanelRank, LabelRank, LabelRankScore, ClanAttacksPanel, ButtonClanScoreDetails, PanelClanCompleted,
         LabelAttacks, LabelAttacksTimer, ProgressLabel, ProgressSlider, RewardPanel, RewardClassPanel,
         RewardsClaimed, RewardCardAnchors, LabelOtherRewards, ChallengeButtonsContainer, ChallengeButtons,
         ChallengeButtonGlows, ChallengeButtonCompleted, DeckPanel, DeckSelector, DeckSelectText,
         ClickChallenge, ClickClassReward, ClickRelicReward, ClickRankBadge, ClickClanQuestInfo,
         ClickClanScoreDetails, ClickEnter);

using Quillvane::GameManager;
using AreaType = ServerArea::AreaType;

engine::Ref<CampaignMapAreaBox> CampaignMapAreaBox::Instance;

namespace {

// Switches the label's parent rather than the label, so whatever else sits in that parent appears
// and disappears with it. The label's object must therefore have a parent.
void ShowParent(const engine::Ref<engine::Label>& label, bool show) {
    label->Host().Parent()->SetActive(show);
}

}  // namespace

// An object that fails to become the instance stops here and collects no labels. The labels are
// gathered once, and ShowEntry later writes the same words into each of them.
void CampaignMapAreaBox::OnAwake() {
    if (!engine::BecomeInstance(*this)) return;
    for (engine::Label* label : EnterButton->Host().GetAllBelow<engine::Label>(engine::Parts::All))
        _enterButtonLabels.emplace_back(*label);
}

void CampaignMapAreaBox::OnStart() {
    DeckSelector->Init([this](DeckSelectItem& entry) { ClickDeck(entry); });
    GameManager::Campaign()->ClanUpdated.Add(this, &CampaignMapAreaBox::OnNews);
}

// Calls ShowArea and not OnShow, so the player's challenge and deck stay selected when clan data
// changes. News that comes while the box is hidden is dropped, since OnShow reads everything
// again.
void CampaignMapAreaBox::OnNews() {
    if (Area && IsVisible()) ShowArea();
}

void CampaignMapAreaBox::OnTimerEachSecond() {
    if (Area && IsVisible()) RefreshTimer();
}

// Reads Area without a test, so callers need one set. The result is null for an area of another
// type and for a player without a clan, which means that a record also proves that there is a
// clan.
std::shared_ptr<ServerClanArea> CampaignMapAreaBox::ClanArea() const {
    const auto clan = GameManager::Campaign()->Clan;
    return Area->Type == AreaType::Clan && clan ? clan->Areas.Get(Area->AreaID) : nullptr;
}

// ---- an area ----------------------------------------------------------------------------------------------

void CampaignMapAreaBox::OnShow(bool wasVisible) {
    engine::Check(Area != nullptr, "The area box shows no area");
    SoundConfig::Play(&SoundConfig::ButtonClick);
    // The ID is kept as text because the list of modes is replaced on the next line. The old
    // selection can then be found again by ID among the new objects.
    const std::string chosen = _selectedChallenge ? _selectedChallenge->ID : "";
    _challengeModes = Area->GetChallengeModes();
    const int32_t current = Area->GetCurrentChallengeIndex();
    // A negative index means that the present run has no challenge. Otherwise it indexes the list
    // just read, so both must come from the same state of the area.
    _originalChallenge = current < 0 ? nullptr : _challengeModes[static_cast<size_t>(current)];
    _selectedChallenge = _originalChallenge;
    if (wasVisible) {  // back from the choice of a deck: the player's challenge stays selected
        const auto mode = std::ranges::find(_challengeModes, chosen, &ChallengeMode::ID);
        _selectedChallenge = mode == _challengeModes.end() ? nullptr : *mode;
    }
    // The first valid deck is preselected at each showing, even after a return from the list of
    // decks. Without a valid deck the ID is -1.
    const auto decks = GameManager::Campaign()->ValidDecks();
    _selectedDeck = decks.empty() ? -1 : decks.front()->DeckID;
    ShowArea();
}

// The order matters. AreaTimer first gets the area's own deadline or null, ShowClanProgress may
// replace it with the clan's deadline, and Refresh at the end reads the result to show or hide the
// timer.
void CampaignMapAreaBox::ShowArea() {
    AreaTimer = Area->IsTimedSingleArea() ? Area->ExpireTimer : nullptr;
    ShowKind();
    ShowClanProgress();
    ShowEntry();
    ShowRequiredCard();
    Refresh();
}

void CampaignMapAreaBox::ShowKind() {
    const bool isMain = Area->Type == AreaType::Main, isClan = Area->Type == AreaType::Clan;
    const GameConfig& look = *GameConfig::Instance;
    Title->SetText(Area->Name);
    TitleBanner->SetSprite(isMain ? look.TitleBannerGold : look.TitleBanner);
    TextBackground->SetSprite(CardConfig::Of(CardConfig::Instance->CardBackground, isMain ? 2 : 0));

    const bool isComing = Area->HasProperty("coming");
    // The explored share is shown only for areas that are open, permanent and not a clan's.
    ShowParent(LabelExplored, !isClan && !isComing && !Area->IsTimedSingleArea());
    LabelExplored->SetText(std::to_string(Area->Explored) + "%");
    ShowParent(LabelLevel, !isComing);
    ShowParent(LabelDeckSize, Area->DeckSizeMin > 0);
    LabelDeckSize->SetText(std::to_string(Area->DeckSizeMin) + "+");
    PanelExtraHard->SetActive(Area->HasProperty("extrahard"));
    PanelPillaged->SetActive(Area->PillageTimer && Area->PillageTimer->Remaining() > 0);
    PanelRank->SetActive(Area->RankingEvent != nullptr);

    ChallengeButtonsContainer->SetActive(!_challengeModes.empty());
    // Marks beyond the number of modes are switched off. With two modes and four marks, marks 0
    // and 1 follow Completed while 2 and 3 are hidden.
    for (size_t i = 0; i < ChallengeButtonCompleted.size(); ++i)
        ChallengeButtonCompleted[i]->SetActive(i < _challengeModes.size() && _challengeModes[i]->Completed);
}

// The two panels are switched off before the early return, so nothing from a clan area shown
// earlier remains when the box moves on to another type.
void CampaignMapAreaBox::ShowClanProgress() {
    const bool isClan = Area->Type == AreaType::Clan;
    ProgressSlider->Host().SetActive(isClan);
    PanelClanCompleted->SetActive(false);
    ButtonClanScoreDetails->SetActive(false);
    if (!isClan) return;
    const auto clan = GameManager::Campaign()->Clan;
    // The purge comes before ClanArea looks up the record, so the lookup sees the purged list.
    if (clan) clan->PurgeClanAreas();
    // These values stand when the clan has no record of the quest: progress is 0 and the total
    // comes from the area. A record replaces both, as its total may differ from the area's.
    int32_t life = 0, total = Area->LifeTotal;
    if (const auto record = ClanArea()) {
        life = record->Life;
        total = record->LifeTotal;
        AreaTimer = record->DeadlineTimer;
        // The clan can't be null here, because ClanArea returns a record only if there is one.
        ButtonClanScoreDetails->SetActive(clan->HasPermission("participation") && life > 0);
    }
    // At 120 of 500 the panel shows, and at 500 of 500 it is hidden. The separate test for 0
    // matters when the total is 0 too, where "less than" alone would hide it.
    PanelClanCompleted->SetActive(!Area->HasCompleted && (life == 0 || life < total));
    ProgressSlider->SetRange(0, static_cast<float>(total));
    ProgressSlider->SetValue(static_cast<float>(life));
    ProgressLabel->SetText(fmt::format("{} / {}", life, total));
}

void CampaignMapAreaBox::ShowEntry() {
    const bool isComing = Area->HasProperty("coming");
    EnterButton->Host().Parent()->SetActive(!isComing);
    std::string words = isComing ? "Locked" : "Enter";
    // The order counts from 0 and the label from 1, so order 2 reads "Level 3". At order 0 the
    // button keeps "Enter".
    if (!isComing && Area->IsOngoing && Area->CurrentLevelOrder > 0)
        words = "Level " + std::to_string(Area->CurrentLevelOrder + 1);
    for (const auto& label : _enterButtonLabels) label->SetText(words);

    // A negative value means that there is no limit or no price. Each half hides by itself, and
    // the panel goes when both are negative.
    const bool isCounted = Area->AttemptsMax >= 0, costsGems = Area->CostToEnterGems >= 0;
    PanelEntry->SetActive(isCounted || costsGems);
    ShowParent(LabelEntryAttempts, isCounted);
    // Used-up attempts turn the text red: 2 / 3 stays plain, while 3 / 3 gets the colour tag in
    // front.
    LabelEntryAttempts->SetText(fmt::format("{}{} / {}",
                                            Area->AttemptsDone < Area->AttemptsMax ? "" : "<#900>",
                                            Area->AttemptsDone, Area->AttemptsMax));
    ShowParent(LabelEntryGemCost, costsGems);
    LabelEntryGemCost->SetText(Util::ToGUI(Area->CostToEnterGems));
}

void CampaignMapAreaBox::ShowRequiredCard() {
    // The requirement appears only once the area has started. Before that the card is treated as
    // absent and the panel is hidden.
    const auto card = Area->HasStarted ? Area->RequiredCards : nullptr;
    RestrictionPanel->SetActive(card != nullptr);
    if (!card) return;
    RestrictionImage->SetSprite(EffectConfig::GetEquipmentSprite(card->Image));
    RestrictionCardTitle->SetText(card->Name);
    // The area's own flag decides on "Done". The count of owned cards only feeds the counter shown
    // until then.
    RestrictionCounter->SetText(Area->IsRequirementMet
                                    ? "Done"
                                    : UtilString::RequirementCounter(
                                          GameManager::Campaign()->GetCardCount(card->CardID), card->Number));
}

// ---- details ----------------------------------------------------------------------------------------------

void CampaignMapAreaBox::ClickRankBadge() {
    engine::LogInfo("CLICK RANKS");
    if (Area->RankingEvent) Offers::Instance().ShowRanking(Area->RankingEvent);
}

void CampaignMapAreaBox::ClickClanQuestInfo() { GameView::Instance().ShowHelp(HelpTrigger::ClanQuest); }

void CampaignMapAreaBox::ClickClanScoreDetails() {
    const auto clan = GameManager::Campaign()->Clan;
    // The permission is tested again because the button's visibility dates from the last ShowArea,
    // and the clan may have changed since.
    if (clan && clan->HasPermission("participation"))
        Neighbours::Instance().ShowClanScores(Neighbours::ClanEffort::Area, std::to_string(Area->AreaID),
                                              Area->Name);
}
