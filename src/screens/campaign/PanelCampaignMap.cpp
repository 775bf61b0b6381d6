/*
 * Runs the screen in front of the map: it passes taps on to MapManager, shows the current story
 * goal and decides which box opens without a tap. OnShow and the timer both go through
 * OnShowModalMessage, which gives way to an open box. ShowModalMessage then reveals new areas,
 * calling itself again after each reveal, and at last tries the server's letter, offers, reminders
 * and hints in a fixed order until one opens. Two pieces of state steer this: _interactable blocks
 * taps during a reveal, and _fromScreen holds where the player came from.
 */
#include "screens/campaign/PanelCampaignMap.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/data/Random.h"
#include "engine/ui/Label.h"
#include "foundation/device/PanelDB.h"
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBox.h"
#include "gui/screens/GUIRoot.h"
#include "screens/campaign/CampaignMapAreaBox.h"
#include "screens/campaign/MapManager.h"
#include "screens/shared/Letter.h"
#include "screens/shared/Offers.h"
#include "state/campaign/ServerArea.h"
#include "state/campaign/ServerCampaign.h"
#include "state/crafting/ServerRecipes.h"
#include "state/hub/GameManager.h"
#include "state/player/GameUserData.h"
#include "state/quests/ServerQuests.h"
#include "state/store/ServerStore.h"

AUTHORED(PanelCampaignMap, GUIScreen, StoryGoalLabel, QuestsScreen, CraftPotions, GoldShop, ClickStoryGoal);

engine::Ref<PanelCampaignMap> PanelCampaignMap::Instance;
using Quillvane::GameManager;

namespace {

// Both limits still count as a match: 9 berries with 4 potions allow the hint, 8 berries or 5
// potions rule it out.
constexpr int ManyBerries = 9, FewPotions = 4;
constexpr int MuchGold = 1000, LastGoldHint = 14;
constexpr int HintPause = 11;  // a hint is left out 7 to 11 times before it comes again

// Whether a hint may come again. Counts how often it was due.
bool MayHint(const char* counter) {
    // The value from before the increase decides. A counter of 11 passes whatever is drawn, while
    // 5 cannot, since 5 + 5 is still below 11. Each call counts, also one that answers no, so
    // callers must ask this last, after their other conditions.
    const int32_t passed = GameUserData::Instance->GetCounter(counter);
    GameUserData::Instance->IncreaseCounter(counter, 1);
    return passed == -1 || passed + engine::Random::Int(0, 5) >= HintPause;
}

// The server's message about an area, if there is one. It is shown on the map.
std::optional<GameManager::Message> LetterOfArea() {
    return GameManager::Instance ? GameManager::Instance->Messages.GetMessage("area") : std::nullopt;
}

struct Hint {
    std::string Title{}, Text{}, OK{}, Type{};
    std::function<void()> Agreed{};
};
// The lambda holds its own reference to the screen, because it runs long after this function has
// returned. It does not test the screen for null, so callers check that first.
std::function<void()> Opens(const engine::Ref<GUIScreen>& screen) {
    return [screen] { screen->ShowFromHere(); };
}
// Members must call this as ::Show, because inside the class the plain name finds
// PanelCampaignMap::Show.
void Show(const Hint& hint) {
    MessageBox::Instance->Show(hint.Title, hint.Text, false, hint.Agreed, {},
                               {.Back = MessageBox::BackType::Parchment,
                                .Type = hint.Type,
                                .ShowCancelButton = true,
                                .OKButtonLabel = hint.OK,
                                .CancelButtonLabel = "Later"});
}

}  // namespace

void PanelCampaignMap::OnAwake() { engine::BecomeInstance(*this); }

void PanelCampaignMap::Show(const std::string& fromScreen) {
    // Stored before the screen is shown, since OnShow can lead to ShowModalMessage, which reads
    // it. It keeps its value until the next Show, so a box that opens later in the visit is still
    // chosen by it.
    _fromScreen = fromScreen;
    GUIScreen::Show();
}

void PanelCampaignMap::OnShow(bool wasVisible) {
    // Boxes and reveals start only on a real arrival. The story goal is refreshed in either case.
    if (!wasVisible) {
        _interactable = true;  // a reveal may have been cut short
        CampaignMapAreaBox::Instance->Hide();
        OnShowModalMessage();
    }
    RefreshStoryGoal();
}

void PanelCampaignMap::OnSceneHide() { MapManager::Instance->Hide(); }

void PanelCampaignMap::RefreshStoryGoal() {
    const ServerArea* next = nullptr;
    // Chooses the uncompleted area with a goal that has the highest ProgressOrder. With orders 3,
    // 7 and 7 it takes the first 7 it meets, because a later one must be strictly greater.
    for (const auto& [id, area] : GameManager::Campaign()->Areas)
        if (!area->HasCompleted && !area->StoryGoal.empty() &&
            (!next || area->ProgressOrder > next->ProgressOrder))
            next = area.get();
    StoryGoalLabel->Host().Parent()->SetActive(next != nullptr);
    if (!next) return;
    _goalArea = next->AreaID;
    std::string goal;  // text behind a '|' is a smaller line
    for (const std::string_view line : Util::Split(next->StoryGoal, '|'))
        Util::AddWithSeparator(goal, line, "\n<size=-10>");
    StoryGoalLabel->SetText(goal);
}

void PanelCampaignMap::ClickStoryGoal() {
    // _goalArea was set by RefreshStoryGoal together with the text, so the tap leads to the area
    // whose goal is on the label.
    if (_interactable) MapManager::Instance->GoTo(_goalArea);
}

// ---- taps, for the map ------------------------------------------------------------------------------------

void PanelCampaignMap::DoClick() {
    // Here and in the two methods below, input is dropped while a reveal runs, so that the player
    // does not move the map under it.
    if (_interactable) MapManager::Instance->DoClick();
}
void PanelCampaignMap::DoHoldDown() {
    if (_interactable) MapManager::Instance->DoHoldDown();
}
void PanelCampaignMap::StopHoldDown() {
    if (_interactable) MapManager::Instance->StopHoldDown();
}

// ---- boxes that open without a tap ------------------------------------------------------------------------

void PanelCampaignMap::OnTimerEachSecond() {
    if (!IsVisible() || !MapManager::Instance) return;
    MapManager::Instance->ShowOpened();
    // New areas stay hidden until they are revealed, and while a box is open none is revealed.
    const bool hasNews = MapManager::Instance->AreasToReveal() || LetterOfArea();
    // Without the test of _interactable, a tick during a reveal could start a second one. News
    // that has to wait for a box is found again by a later tick.
    if (_interactable && hasNews && !CampaignMapAreaBox::Instance->IsVisible()) OnShowModalMessage();
}

void PanelCampaignMap::OnShowModalMessage() {
    // A refused request is not queued. The timer asks again for areas and letters, but not for
    // offers or hints alone.
    if (IsVisible() && !GUIRoot::Instance->HasActiveModalScreens()) ShowModalMessage();
}

void PanelCampaignMap::ShowModalMessage() {
    if (MapManager::Instance->AreasToReveal()) {
        _interactable = false;
        // The callback comes back to the top, so areas that became new meanwhile are revealed as
        // well before any box opens.
        MapManager::Instance->RevealAreas([this] { ShowModalMessage(); });
        return;
    }
    PanelDB::AddLine("map", "showModal: fromScreen=" + _fromScreen);
    _interactable = true;
    if (const auto letter = LetterOfArea()) return ShowLetter(*letter);
    const bool won = _fromScreen == "win";
    // Each call returns true if it opened something, and || stops there, which keeps it to one
    // box. The order is therefore the priority, and a hint that is not reached does not advance
    // its counter.
    if (ShowOffer() || ShowQuestReminder() || (won && Offers::Instance().AskForRating()) || ShowPotionHint())
        return;
    if (won) ShowGoldHint();
}

bool PanelCampaignMap::ShowOffer() {
    ServerStore& store = *GameManager::Store();
    // A product for after a win is tried wherever the player came from. If there is none, or it is
    // not shown, arrival from the menu gives the map's own product a chance.
    if (const auto product = store.GetProductAfterWin(); product && Offers::Instance().ShowProduct(product))
        return true;
    if (_fromScreen != "main") return false;
    const auto product = store.GetProductInterstitial("map");
    return product && Offers::Instance().ShowProduct(product);
}

bool PanelCampaignMap::ShowQuestReminder() {
    const ServerQuests& quests = *GameManager::Quests();
    if (quests.DailyRenewed && Offers::Instance().ShowDailyQuest()) return true;
    if (_fromScreen != "win" || !quests.CanClaimDaily || !QuestsScreen) return false;
    ::Show({.Title = "Daily Quest",
            .Text = "You have completed your daily quest!\nMake sure to claim your well-earned rewards!",
            .OK = "Claim",
            .Agreed = Opens(QuestsScreen)});
    return true;
}

bool PanelCampaignMap::ShowPotionHint() {
    const ServerRecipes& recipes = *GameManager::Recipes();
    const ServerCampaign& campaign = *GameManager::Campaign();
    // Without a listener, agreeing would do nothing, so the hint is left out. MayHint stands last
    // so that its counter moves only when the hint would otherwise fit.
    if (!CraftPotions.HasListeners() || campaign.GetCardCount(recipes.BaseCardPotion) < ManyBerries ||
        campaign.GetCardCount(recipes.BaseCardPotionHeal) > FewPotions || !MayHint("msg_craftpot"))
        return false;
    // MayHint has already counted this call, so the counter is set back to 0 and the pause starts
    // anew.
    GameUserData::Instance->SetCounter("msg_craftpot", 0);
    ::Show({.Title = "Potions",
            .Text = "You have amassed great amounts of Munder Berries!\n"
                    "You should consider crafting them into potions.",
            .OK = "Craft",
            .Agreed = [this] { CraftPotions.Raise(); }});
    return true;
}

bool PanelCampaignMap::ShowGoldHint() {
    const ServerCampaign& campaign = *GameManager::Campaign();
    // 1000 gold at progress 14 still qualifies; 999 gold or progress 15 does not.
    if (!GoldShop || campaign.Gold < MuchGold || campaign.CampaignProgress > LastGoldHint ||
        !MayHint("msg_gold"))
        return false;
    GameUserData::Instance->SetCounter("msg_gold", 0);
    ::Show({.Title = "Spend the loot!",
            .Text =
                "You have amassed an impressive amount of gold!\nSpending those shiny coins on extra cards "
                "could lighten your load and make your heroes more powerful!",
            .OK = "Shop",
            .Type = "gold",
            .Agreed = Opens(GoldShop)});
    return true;
}
