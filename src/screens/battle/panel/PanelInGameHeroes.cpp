#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/camera/LevelCamera.h"
#include "battle/scene/tiles/HoverGUI.h"
#include "cards/hand/GUICardListPlayerHand.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "foundation/sound/SoundConfig.h"
#include "screens/battle/panel/PanelInGame.h"
#include "screens/shared/HeroStatsPanel.h"
#include "state/cards/ServerCard.h"

#include <fmt/format.h>

#include <algorithm>

// The panel of the selected hero, and the buttons that select the next one.

namespace {

template <class Wanted>
LevelManager::Heroes NearestFirst(const engine::Object* from, Wanted wanted) {
    LevelManager::Heroes heroes;
    if (LevelManager::Instance) heroes = LevelManager::Instance->GetHeroes();
    std::erase_if(heroes, [&](const GameHero* hero) { return !wanted(*hero); });
    if (!from) return heroes;
    const auto distance = [at = from->Transform().Position()](const GameHero* hero) {
        return glm::distance(at, hero->Host().Transform().Position());
    };
    std::ranges::stable_sort(heroes, {}, distance);
    return heroes;
}

void SelectAndShow(GameHero& hero, BoardView::Reason why) {
    hero.Select();
    BoardView::Instance().ShowHero(why, hero);
}

// 1 if the card works from the tile that the player looks at, -1 if not, 0 if the tile doesn't matter.
int32_t StatusOnShownTile(const ServerCard& card) {
    const TileManager* tiles = LevelManager::Instance ? LevelManager::Instance->TileManager.Get() : nullptr;
    return tiles && tiles->HoverGUI ? tiles->HoverGUI->SpecialRuleCardStatus(card.CardID) : 0;
}

std::string DescribeEffect(const ServerCard& card) {
    std::string line = card.NameShort();
    if (card.Markers >= 1) line += fmt::format(" ({})", card.Markers);
    const int32_t now = card.Inactive || card.Exhausted ? -1 : 1;
    const int32_t there = StatusOnShownTile(card);
    const bool changes = there != 0 && there != now;
    if (!changes && now == 1) return line + "\n";
    const char* color = !changes ? "<#777777>" : there == 1 ? "<#06A900FF>" : "<#BC0000FF>";
    return color + line + "</color>\n";
}

bool LiesOn(const ServerCard& card, const GameHero& hero) {
    return card.InPlayTargetID == hero.HeroID ||
           (card.InPlayTargetUserID >= 1 && card.InPlayTargetUserID == hero.UserID);
}

}  // namespace

// ---- the selected hero ------------------------------------------------------------------------------------

void PanelInGame::UpdateSelectInfo(bool newSelection, GameHero* hero) {
    GameUnit* subject = hero ? hero : GameUnit::Selected.Get();
    if (auto* shown = dynamic_cast<GameHero*>(subject)) {
        if (newSelection)
            SoundConfig::Play(shown->IsEnemy() ? &SoundConfig::SelectEnemy : &SoundConfig::SelectHero);
        ShowHero(*shown);
    } else if (!subject) {
        HideSelectPanel();
        FilterHand(nullptr);
        RefreshConsumableCards();
    }
    OnHeroSelectionChanged.Raise();
}

void PanelInGame::ShowHero(GameHero& hero) {
    FilterHand(&hero);
    SelectInfoPanel->SetHero(hero);
    SelectInfoPanel->AttackFade(hero.IsAlly() && hero.AttacksLeft() == 0);
    SelectInfoPanel->ShowDetails(!hero.IsNeutral());
    SelectInfoPanel->Host().SetActive(true);
    RefreshConsumableCards();
    ShowEffectsOn(hero);
}

// Lists the cards that lie on the hero, unless the open hero info shows them.
void PanelInGame::ShowEffectsOn(const GameHero& hero) {
    std::string text;
    if (GUIScreen::CurrentActiveScreen() != PanelHeroInfo.Get()) {
        Cards cards = BattleBoard::Instance().CardsInPlay();
        std::erase_if(cards, [&](const auto& card) { return !LiesOn(*card, hero); });
        std::ranges::stable_sort(
            cards, [](const auto& a, const auto& b) { return ServerCard::CompareByType(*a, *b) < 0; });
        for (const auto& card : cards) text += DescribeEffect(*card);
    }
    ShowLine(SelectedEffects, text);
    engine::Layout::Now(*SelectedEffects->Host().Parent());  // BoardView keeps the hero clear of this text
}

void PanelInGame::FilterHand(GameHero* hero) {
    PlayerCardList->FilterHero = hero;
    PlayerCardList->FilterCards();
}

void PanelInGame::HideSelectPanel() {
    SelectInfoPanel->Host().SetActive(false);
    ShowLine(SelectedEffects, {});
}

void PanelInGame::ClickHeroInfo(GameHero* hero) {
    if (LevelManager::Instance && !LevelManager::Instance->Choice.TurnFromCards()) return;
    HeroOfInfo = hero;
    PanelHeroInfo->Show();
}

// ---- the speaker of a dialogue ----------------------------------------------------------------------------

void PanelInGame::ShowSelectForTalk(GameHero& hero) {
    SelectInfoPanel->SetHero(hero);
    ShowSpeaker();
}

void PanelInGame::ShowSelectForTalk(const std::string& name, HeroClass heroClass,
                                    const std::string& portrait) {
    SelectInfoPanel->SetHero(name, heroClass, portrait);
    ShowSpeaker();
}

void PanelInGame::ShowSpeaker() {
    SelectInfoPanel->ShowDetails(false);
    SelectInfoPanel->Host().SetActive(true);
    ShowLine(SelectedEffects, {});
}

// ---- going to the next hero -------------------------------------------------------------------------------

void PanelInGame::SelectNearestHero() {
    if (GameUnit::Selected) return GameUnit::Selected->Select();
    const LevelManager* board = LevelManager::Instance.Get();
    if (!board || !board->CameraTarget) return;
    const auto heroes = NearestFirst(&board->CameraTarget->Host(),
                                     [](const GameHero& hero) { return hero.Life() >= 1 && hero.IsAlly(); });
    if (!heroes.empty()) SelectAndShow(*heroes.front(), BoardView::Reason::OrdersAwaited);
}

void PanelInGame::ClickNextHero(bool enemy) {
    // Puts away the cards of the hero selected so far. While one of them is being played, he stays selected.
    if (LevelManager::Instance && !LevelManager::Instance->Choice.TurnFromCards()) return;
    const auto counts = [enemy](const GameHero& hero) {
        return hero.Life() > 0 && hero.IsEnemy() == enemy && !hero.IsNeutral() && !hero.Hidden;
    };
    const auto heroes = NearestFirst(NextHeroFarCorner.Get(), counts);
    if (heroes.empty()) return;
    const auto current = std::ranges::find(heroes, GameUnit::SelectedHero());
    const bool hasNext = current != heroes.end() && std::next(current) != heroes.end();
    SelectAndShow(hasNext ? **std::next(current) : *heroes.front(), BoardView::Reason::HeroChosen);
}
