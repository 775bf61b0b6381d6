// The parts of the area box that depend on the chosen challenge and on time.
#include "engine/core/Part.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "foundation/text/UtilString.h"
#include "gui/buttons/GUIButton.h"
#include "gui/elements/ColorGroup.h"
#include "screens/campaign/CampaignMapAreaBox.h"
#include "state/campaign/ServerArea.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/cards/ServerHero.h"
#include "state/clan/ServerClanArea.h"
#include "state/hub/GameManager.h"
#include "state/quests/ServerQuests.h"
#include "state/rules/ChallengeMode.h"

using Quillvane::GameManager;
using AreaType = ServerArea::AreaType;

namespace {

constexpr const char* Elite = "eli";  // the challenge that changes nothing but the enemies' strength

constexpr const char* NoClan =
    "Cooperate with fellow Clan members to defeat Clan Quests and earn valuable rewards!\n\n"
    "<#CC3333><size=+5><b>You must be part of a Clan to enter this area!</b></size>";

std::string Paragraphs(const std::string& text) {
    return text.empty() ? text : UtilString::CapitalParagraphs(text, 20, 10);
}

std::string Duration(float seconds) {
    return Util::SecondsToString(seconds, 10, ":", Util::TimeStringUnit::None);
}

// Side areas leave the switch and are told apart by their properties. "Gauntlet" is tested first,
// so a gauntlet with a deadline is not called a timed quest.
std::string KindOf(const ServerArea& area) {
    switch (area.Type) {
        case AreaType::Main:
            return "Main Quest";
        case AreaType::Clan:
            return "Clan Quest";
        case AreaType::Expedition:
            return "Expedition";
        case AreaType::Side:
            break;
    }
    if (area.HasProperty("gauntlet")) return "Gauntlet";
    return area.IsTimedSingleArea() ? "Timed Quest" : "Side Quest";
}

// Without heroes the result is 0, which fails any required level above 0.
int32_t BestHeroLevel() {
    int32_t best = 0;
    for (const auto& [id, hero] : GameManager::Campaign()->Heroes) best = std::max(best, hero->Level);
    return best;
}

}  // namespace

// Runs after each change of the challenge and at the end of ShowArea. RefreshTimer must stay last,
// because it may disable the enter button that MayEnter has just enabled.
void CampaignMapAreaBox::Refresh() {
    RefreshChallenges();
    const ServerQuests* quests = GameManager::Quests();
    QuestPanel->SetActive(quests && quests->MarkAreas.contains(Area->AreaID));
    // The panel can be active only if quests is not null, so the pointer needs no second test
    // inside.
    if (QuestPanel->IsActive())
        engine::Part<engine::Label>(*QuestPanel)
            .SetText(quests->MarkDailyAreas.contains(Area->AreaID) ? "Daily\nQuest" : "Quest");
    Subtitle->SetText(SubtitleText());
    Text->SetText(Description());
    RefreshLevel();
    ClanAttacksPanel->SetActive(Area->Type == AreaType::Clan);
    // A selected challenge hides the timer. A clan area shows it even without a deadline, since
    // RefreshTimer then writes the general time limit.
    TimerLabel->Host().Parent()->SetActive(!_selectedChallenge &&
                                           (AreaTimer || Area->Type == AreaType::Clan));
    ShowRewards();
    EnterButton->SetEnabled(MayEnter(), false);
    // "Play again" is for a completed area with no battle won in a present run. After the first
    // win of a new run it reads "Next battle" again.
    LabelWay->SetText(Area->HasCompleted && !IsLockedIn() ? "Play again" : "Next battle");
    RefreshTimer();
}

// Decides only whether the button is enabled. Gems, clan permissions and the deck are left to
// ClickEnter, which can explain a refusal or offer a way on.
bool CampaignMapAreaBox::MayEnter() const {
    ServerCampaign& campaign = *GameManager::Campaign();
    if (Area->HasProperty("coming") || BestHeroLevel() < Area->RequiredLevel()) return false;
    if (Area->AttemptsMax > 0 && Area->AttemptsDone >= Area->AttemptsMax) return false;
    if (Area->Type == AreaType::Clan) {
        const auto record = ClanArea();
        // A clan quest is beaten once its progress reaches the total, as at 500 of 500. Without a
        // record it counts as not beaten.
        const bool isBeaten = record && record->Life >= record->LifeTotal;
        if (!campaign.Clan || isBeaten || campaign.TimePointsClan.Points() < Area->ClanCost) return false;
    }
    // Challenges can be selected and read about in any area, but entered only in one that is
    // completed.
    return !_selectedChallenge || Area->HasCompleted;
}

// ---- challenges -------------------------------------------------------------------------------------------

bool CampaignMapAreaBox::IsLockedIn() const { return Area->IsOngoing && Area->CurrentCombatWon > 0; }

// The id is the button's place in the list of modes, and ids outside the list are ignored. A click
// on the selected challenge deselects it, which is how the player returns to normal difficulty.
void CampaignMapAreaBox::ClickChallenge(int id) {
    if (id < 0 || static_cast<size_t>(id) >= _challengeModes.size()) return;
    const Challenge& clicked = _challengeModes[static_cast<size_t>(id)];
    // Challenges are compared as pointers here and below. This works because OnShow takes both the
    // original and the selected one from the same list as the buttons.
    if (IsLockedIn() && clicked != _originalChallenge) return;
    _selectedChallenge = clicked == _selectedChallenge ? nullptr : clicked;
    Refresh();
}

void CampaignMapAreaBox::RefreshChallenges() {
    // There may be more buttons than modes. A surplus button gets a null mode and is hidden with
    // its parent. Glows are read at the same index, so that list must be at least as long as the
    // buttons.
    for (size_t i = 0; i < ChallengeButtons.size(); ++i) {
        const Challenge mode = i < _challengeModes.size() ? _challengeModes[i] : nullptr;
        ChallengeButtons[i]->Host().Parent()->SetActive(mode != nullptr);
        ChallengeButtons[i]->SetInteractable(!IsLockedIn() || mode == _originalChallenge);
        ChallengeButtonGlows[i]->SetActive(mode && mode == _selectedChallenge);
    }
    // The hint tells how to deselect the selected challenge. It shows if the player has won a battle of this
    // run, or if the area is not completed: he can't enter such an area with a challenge.
    LabelBelowHint->Host().Parent()->SetActive(_selectedChallenge && (IsLockedIn() || !Area->HasCompleted));
    LabelBelowHint->SetText(
        "Changed your mind on Challenge Mode? You can change back to normal mode by tapping the challenge "
        "icon.");
}

// ---- texts ------------------------------------------------------------------------------------------------

std::string CampaignMapAreaBox::SubtitleText() const {
    if (_selectedChallenge)
        return fmt::format("<size=-10>Challenge</size>\n<smallcaps>- {} -</smallcaps>",
                           _selectedChallenge->Title);
    std::string tale;
    // Without a required hero the first line stays empty but its line break remains, which keeps
    // the kind of area on the second line.
    if (Area->RequiredHeroID > 0)
        tale = "<size=-10>" + UtilString::AddPossesiveS(Area->RequiredHeroName) + " Tale</size>";
    return fmt::format("{}\n<smallcaps>- {} -</smallcaps>", tale, KindOf(*Area));
}

std::string CampaignMapAreaBox::Description() const {
    if (_selectedChallenge) {
        std::string text = Paragraphs(_selectedChallenge->Desc) + "\n";
        // The elite challenge gets no extra sentence, as tough enemies are all it consists of.
        if (_selectedChallenge->ID != Elite) text += "Enemies are tough elites with upgraded cards.";
        return text + (Area->HasCompleted
                           ? "\n<b>Complete the Challenges to earn extra Gold and XP!</b>"
                           : "\n<#CC3333><size=+5><b>Defeat the Area to unlock Challenge modes!</b></size>");
    }
    // A player without a clan reads the invitation in place of the clan area's own description.
    const bool lacksClan = Area->Type == AreaType::Clan && !GameManager::Campaign()->Clan;
    return Paragraphs(lacksClan ? NoClan : Area->Description);
}

void CampaignMapAreaBox::RefreshLevel() {
    // The challenge raises only the level shown for a completed area: difficulty 12 with a
    // challenge of 3 reads 15. Before completion the label shows the required level, without the
    // extra.
    const int32_t extra = _selectedChallenge ? _selectedChallenge->Level : 0;
    LabelLevelTitle->SetText(Area->HasCompleted ? "Level" : "Lvl Req");
    LabelLevel->SetText(
        std::to_string(Area->HasCompleted ? Area->DifficultyLevel + extra : Area->RequiredLevel()));
    // Colour 1 marks a best hero below the required level, the same comparison by which MayEnter
    // refuses entry.
    LabelLevel->Host().Parent()->Get<ColorGroup>()->SetColor(BestHeroLevel() < Area->RequiredLevel() ? 1 : 0);
}

// ---- each second ------------------------------------------------------------------------------------------

void CampaignMapAreaBox::RefreshTimer() {
    // No timer, a stopped one and an expired one all give 0, so the texts below need a single
    // test.
    const float left = AreaTimer && AreaTimer->IsRunning() ? AreaTimer->Remaining() : 0;
    const auto below = [](const char* title, const std::string& text) {
        return fmt::format("{}\n<#D2C7B8FF><size=+10>{}", title, text);
    };
    // A clan area without time left shows the full limit, while another area is called closed. If
    // there is no timer and no clan area, the label keeps its old text, as Refresh has hidden it.
    if (Area->Type == AreaType::Clan)
        TimerLabel->SetText(left > 0 ? below("Reset in", Duration(left))
                                     : "Time Limit\n <#D2C7B8FF><size=+10>7 days");
    else if (AreaTimer)
        TimerLabel->SetText(left > 0 ? below("Closes in", Duration(left)) : below("Area is", "Closed"));
    // This only ever disables, so an area that closes while the box is open can no longer be
    // entered. Enabling is left to Refresh.
    if (Area->IsTimedSingleArea() && left <= 0) EnterButton->SetEnabled(false, false);
    RefreshAttacks();
    if (Area->RankingEvent) RefreshRank();
}

// Runs for areas of every type, though Refresh shows the panel only for clan areas.
void CampaignMapAreaBox::RefreshAttacks() {
    TimeResource& attacks = GameManager::Campaign()->TimePointsClan;
    const int32_t points = attacks.Points(), most = attacks.PointsMax;
    const bool isShort = points < Area->ClanCost;
    const auto inColor = [&](const std::string& text) {
        return isShort ? "<#900>" + text + "</color>" : text;
    };
    LabelAttacks->SetText(inColor(fmt::format("{}/{}", points, most)));
    std::string cost = "Cost: " + Util::ToGUI(Area->ClanCost);
    // The countdown to the next point appears only below the maximum. inColor closes its tag, so
    // the red of a cost that can't be paid doesn't run into the countdown.
    if (points != most) cost = inColor(cost) + "\n<#D2C7B8FF><size=-5>" + Duration(attacks.Remaining());
    LabelAttacksTimer->SetText(std::move(cost));
}

// RankingEvent must not be null, which RefreshTimer tests first. A rank counts only together with
// a score: rank 4 with score 0 still reads "Not Ranked".
void CampaignMapAreaBox::RefreshRank() {
    const ServerQuestEvent& ranking = *Area->RankingEvent;
    const bool isRanked = ranking.RankShow >= 1 && ranking.ScoreTotal >= 1;
    LabelRank->SetText(isRanked ? "#" + std::to_string(ranking.RankShow) : "Not\nRanked");
    LabelRankScore->Host().SetActive(isRanked);
    LabelRankScore->SetText("<sprite name=\"melee\" color=#FFD636FF>" + std::to_string(ranking.ScoreTotal));
}
