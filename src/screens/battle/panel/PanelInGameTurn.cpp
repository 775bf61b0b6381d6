#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/look/CardConfig.h"
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBox.h"
#include "gui/buttons/GUIButton.h"
#include "gui/elements/UIFader.h"
#include "screens/battle/panel/PanelInGame.h"
#include "state/battles/ServerGameUser.h"

#include <algorithm>

// The end of the turn, and the counters of the battle.

constexpr const char* EndTurnTitle = "End Turn?";

// ---- End Turn ---------------------------------------------------------------------------------------------

void PanelInGame::RefreshEndTurnButton(bool enabled) {
    const bool isMyTurn = _game && _game->Status == GameStatus::Active && _game->IsMyTurn();
    LevelManager::Heroes heroes;
    if (LevelManager::Instance) heroes = LevelManager::Instance->PlayerHeroes();
    _endTurnReady = isMyTurn && std::ranges::all_of(heroes, &GameHero::IsTurnDone);
    const bool usable = enabled && isMyTurn;
    _endTurnEnabled = enabled;
    ButtonEndTurn->TargetGraphic->SetColor(_endTurnReady ? engine::Color::White() : CornerButtonGlowColor);
    ButtonEndTurn->SetEnabled(usable, false);
    ButtonEndTurnImage->SetColor(engine::Color::White().WithAlpha(usable ? 1 : 0.6F));
    for (const Part& glow : GlowEndTurn) glow->SetActive(_endTurnReady);
    ShowHandLimit(usable);
}

// Warns while the player can still play cards that he would have to discard.
void PanelInGame::ShowHandLimit(bool show) {
    const auto user = show ? _game->CurrentUser() : nullptr;
    const int32_t cards = LevelManager::Instance ? LevelManager::Instance->Table.HandSize() : 0;
    ShowLine(HandLimit, user && cards > user->HandMaxSize
                            ? std::to_string(cards) + " cards in hand:\nyou keep only " +
                                  std::to_string(user->HandMaxSize)
                            : "");
}

void PanelInGame::RotateEndTurn(bool rotate) {
    if (auto* animator = ButtonEndTurnImage->Host().Get<engine::Animator>())
        animator->SetBool("Rotate", rotate);
}

void PanelInGame::ClickEndTurn() {
    RefreshEndTurnButton(false);
    if (_endTurnReady) return DoEndTurn();
    MessageBox::Instance->Show(
        EndTurnTitle, "Your heroes still have actions available.\nAre you sure you wish to end your turn?",
        true, [this] { DoEndTurn(); }, [this] { RefreshEndTurnButton(true); });
}

void PanelInGame::EndPlay() {
    _isOver = true;
    ShowClickToContinue(false);  // a wait that ended without a tap may have left this text
    InterfacePanel->Fade(0, 0.5F, 0, true);
    if (!MessageBox::Instance) return;
    for (const char* question : {EndTurnTitle, "Attack?"}) MessageBox::Instance->TakeBack(question);
}

void PanelInGame::DoEndTurn() {
    if (LevelManager::Instance) LevelManager::Instance->EndTurn();
    RefreshEndTurnButton(false);  // closing open cards may have enabled it again
    for (const Part& glow : GlowEndTurn) glow->SetActive(false);
}

void PanelInGame::ClickMoveConfirm() {
    if (LevelManager::Instance) LevelManager::Instance->Choice.ConfirmTile();
}

// ---- counters ---------------------------------------------------------------------------------------------

void PanelInGame::ShowLine(const LabelPart& label, const std::string& text) {
    label->SetText(text);
    label->Host().Parent()->SetActive(!text.empty());
}

void PanelInGame::RefreshUserGamesData() {
    RefreshConsumableCards();
    const auto game = BattleBoard::Instance().Game();
    const auto player = game ? game->CurrentUser() : nullptr;
    const auto opponents = game ? game->Opponents() : RecordList<ServerGameUser>();
    const int32_t cards = opponents.empty() ? 0 : opponents.front()->HandSize;
    PlayerDeckSize->SetText(std::to_string(player ? player->DeckSize : 0));
    PlayerDiscardSize->SetText(std::to_string(player ? player->DiscardSize : 0));
    ShowLine(OpponentHandCount, cards > 0 ? std::to_string(cards) : "");
    int32_t place = 0;
    for (engine::Object* back : OpponentCards->Children()) back->SetActive(place++ < cards);
}

void PanelInGame::RefreshGameObjective() { ShowLine(GameObjective, _game ? _game->Objective : ""); }

void PanelInGame::OnTimerEachSecond() {
    constexpr float ShownFrom = 180;
    if (!_game || !_game->Expire) return;
    const float left = _game->Expire->Remaining();
    ShowLine(GameTimerLabel, left >= ShownFrom ? ""
                             : left <= 0       ? "00:00"
                                         : Util::SecondsToString(left, 10, ":", Util::TimeStringUnit::None));
}

void PanelInGame::RefreshPluginWaves() {
    PluginWavesContainer->SetActive(_game && _game->PluginWavesCurrent >= 1);
    if (!PluginWavesContainer->IsActive()) return;
    PluginWavesLabelWaveCurrent->SetText(std::to_string(_game->PluginWavesCurrent));
    const auto& circles = CardConfig::Instance->TimerCircles;  // the first circle is for two rounds
    const int32_t turns = _game->PluginWavesTurnsPer;
    if (turns < 2 || turns - 2 >= static_cast<int32_t>(circles.size())) return;
    for (const ImagePart& circle : {PluginWavesTimeCircleBack, PluginWavesTimeCircleFront})
        circle->SetSprite(circles[static_cast<size_t>(turns - 2)]);
    const int32_t rounds = (_game->PluginWavesTurnNext - _game->Turn) / 2;  // a round is a turn of each side
    PluginWavesTimeCircleFront->SetFillAmount(static_cast<float>(rounds) / static_cast<float>(turns));
    PluginWavesMoreNextTurn->SetActive(_game->PluginWavesMoreNextTurn);
}
