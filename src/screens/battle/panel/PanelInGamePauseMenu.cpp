#include "screens/battle/panel/PanelInGamePauseMenu.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/camera/LevelCamera.h"
#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/ui/Label.h"
#include "foundation/look/GameConfig.h"
#include "foundation/sound/SoundConfig.h"
#include "foundation/text/Util.h"
#include "foundation/text/UtilString.h"
#include "gui/boxes/MessageBox.h"
#include "gui/buttons/GUIButton.h"
#include "gui/elements/UIFader.h"
#include "gui/screens/GUIElementHidden.h"
#include "gui/screens/GUIRoot.h"
#include "screens/battle/panel/PanelInGame.h"
#include "screens/shared/Neighbours.h"
#include "state/battles/ServerGameUser.h"
#include "state/campaign/ServerArea.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"
#include "state/player/GameOptions.h"
#include "state/rules/ChallengeMode.h"

AUTHORED(PanelInGamePauseMenu, GUIScreen, Contents, MenuOptions, TextAreaName, TextLevelName,
         ContainerChallenge, ChallengeSkull, TextChallenge, ContainerWar, TextWarOpponent, ButtonWarOpponent,
         TimeLabel, GlowResign, ButtonResign, FadeInTime, FadeDelay, ClickOptions, ClickResign,
         ClickWarOpponent);

engine::Ref<PanelInGamePauseMenu> PanelInGamePauseMenu::Instance;

namespace {

constexpr float SecondsADay = 86400;
constexpr const char* ResignTitle = "Resign?";

void ShowLine(const engine::Ref<engine::Label>& label, const std::string& text) {
    label->Host().SetActive(!text.empty());
    label->SetText(text);
}

std::string AreaName(int32_t areaID) {
    const ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    const auto area = campaign && areaID >= 0 ? campaign->GetArea(areaID) : nullptr;
    return area ? area->Name : "";
}

std::string ResignText(const ServerGame& battle) {
    const std::string question = "Are you certain you wish to resign?";
    if (battle.TestGame) return question;
    if (battle.Type == GameType::Campaign)
        return question + " All progress in the current encounter will be lost.";
    if (battle.Type == GameType::Duel)
        return question + "\nThe raid will count as a loss and you will lose war standing.";
    return "RESIGN PLACEHOLDER TEXT";
}

void HoldBattle(bool hold) {
    LevelManager& board = *LevelManager::Instance;
    board.Pause(hold);
    if (board.CameraTarget) {
        board.CameraTarget->Blur(hold);
        if (hold) board.CameraTarget->EnableGUICam(false);  // LevelManager::RefreshGUI enables it again
    }
    if (MusicManager::Instance) MusicManager::Instance->SetMixerAmbienceEnabled(!hold);
}

}  // namespace

void PanelInGamePauseMenu::OnAwake() { engine::BecomeInstance(*this); }

void PanelInGamePauseMenu::OnShow(bool) {
    _canAutoHide = true;
    for (const auto& part : {GlowResign, ContainerChallenge, ContainerWar}) part->SetActive(false);
    SoundConfig::Play(&SoundConfig::ButtonClick);
    if (const auto battle = BattleBoard::Instance().Game()) ShowBattle(*battle);
    HoldBattle(true);
    // Passing messages would still show after the pause.
    if (PanelInGame::Instance) PanelInGame::Instance->Toasts.ClearPassing();
    Contents->SetOpacity(0);  // a fader that is opaque already would not fade in
    Contents->Fade(FadeDelay, FadeInTime, 0, 1, true);
    OnTimerEachSecond();
}

void PanelInGamePauseMenu::ShowBattle(const ServerGame& battle) {
    ShowLine(TextAreaName, AreaName(battle.AreaID));
    ShowLine(TextLevelName, UtilString::InsertTextInString(battle.Name, "\n  "));
    if (battle.ChallengeMode) {
        ContainerChallenge->SetActive(true);
        TextChallenge->SetText(battle.ChallengeMode->Title);
        ChallengeSkull->SetActive(battle.ChallengeMode->ID != "eli");
    } else if (battle.Type == GameType::Duel) {
        const auto opponents = battle.Opponents();
        ContainerWar->SetActive(!opponents.empty());
        if (!opponents.empty()) TextWarOpponent->SetText(Util::Foreign(opponents.front()->Name));
        ButtonWarOpponent->SetInteractable(Neighbours::Instance().HasProfiles());
    }
}

// Also called when the player has left the battle from this menu.
void PanelInGamePauseMenu::OnHide(bool wasVisible) {
    GUIRoot::Instance->InputEnabled(true);
    if (MessageBox::Instance) MessageBox::Instance->TakeBack(ResignTitle);
    Contents->Host().SetActive(true);
    if (wasVisible) SoundConfig::Play(&SoundConfig::ButtonClick);
    if (!LevelManager::Instance) return;
    for (GameHero* hero : LevelManager::Instance->GetHeroes()) hero->UpdateHudColor(false);
    HoldBattle(false);
    if (GameOptions::Instance) GameOptions::Instance->SaveSettings(true);
}

void PanelInGamePauseMenu::OnTimerEachSecond() {
    const auto battle = BattleBoard::Instance().Game();
    if (!battle) return;
    ButtonResign->SetInteractable(LevelManager::Instance->Link.MayBeGivenUp());
    engine::Object& holder = *TimeLabel->Host().Parent();
    const float left = battle->Expire ? battle->Expire->Remaining() : SecondsADay + 1;
    holder.SetActive(left <= SecondsADay);
    if (left > SecondsADay) return;
    TimeLabel->SetText(left > 0 ? Util::SecondsToString(left, 10, ":", Util::TimeStringUnit::None) : "Done");
    if (left <= 0 && IsVisible() && std::exchange(_canAutoHide, false)) Hide();
}

void PanelInGamePauseMenu::ClickOptions() {
    GUIElementHidden::Visit(GameConfig::Instance->HiddenOptionsGUI, *MenuOptions);
}

// ---- resigning

void PanelInGamePauseMenu::ClickResign() {
    const auto battle = BattleBoard::Instance().Game();
    if (!battle) return;
    Contents->Host().SetActive(false);  // the menu would stick out behind the question
    MessageBox::Instance->Show(
        ResignTitle, ResignText(*battle), true, [this] { ResignConfirm(); },
        [this] { Contents->Host().SetActive(true); });
}

void PanelInGamePauseMenu::ResignConfirm() {
    Contents->Host().SetActive(true);
    GUIRoot::Instance->InputEnabled(false);
    GlowResign->SetActive(true);
    Quillvane::GameManager::Instance->Battles.CancelGame([self = engine::Ref(*this)] {
        if (self) self->ResignFailed();
    });
}

void PanelInGamePauseMenu::ResignFailed() {
    GUIRoot::Instance->InputEnabled(true);
    GlowResign->SetActive(false);
}

void PanelInGamePauseMenu::ClickWarOpponent() {
    const auto battle = BattleBoard::Instance().Game();
    if (!battle || battle->Type != GameType::Duel) return;
    const auto opponents = battle->Opponents();
    if (!opponents.empty())
        Neighbours::Instance().ShowProfile(opponents.front()->RealUserID, opponents.front()->Name);
}
