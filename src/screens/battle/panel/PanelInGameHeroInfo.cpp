#include "screens/battle/panel/PanelInGameHeroInfo.h"

#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/camera/LevelCamera.h"
#include "cards/lists/GUICardList.h"
#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/core/Part.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "foundation/sound/SoundConfig.h"
#include "foundation/text/Util.h"
#include "screens/battle/panel/PanelInGame.h"
#include "screens/shared/HeroStatsPanel.h"
#include "screens/shared/ModalCardDisplay.h"
#include "state/cards/ServerCard.h"

#include <algorithm>
#include <utility>

AUTHORED(PanelInGameHeroInfo, GUIScreen, Title, SubTitle, EffectCardList, TeamCardList, NoEffectsMessage);

namespace {

template <class Wanted>
RecordList<ServerCard> CardsInPlay(Wanted wanted) {
    RecordList<ServerCard> cards = BattleBoard::Instance().CardsInPlay();
    std::erase_if(cards, [&](const auto& card) { return !wanted(*card); });
    std::ranges::stable_sort(
        cards, [](const auto& a, const auto& b) { return ServerCard::CompareByType(*a, *b) < 0; });
    return cards;
}

// If there is no room for all cards, they overlap.
void ShowRow(GUICardList& list, const RecordList<ServerCard>& cards) {
    constexpr float Between = 10;
    list.SetList(MakeListObjects(cards));
    if (cards.size() < 2) return;
    const float room = list.Host().Rect()->Size().x, count = static_cast<float>(cards.size());
    const float fitting = (room - count * list.ItemPreferredWidth) / (count - 1);
    list.Host().Get<engine::LayoutGroup>()->SetSpacing(std::min(Between, fitting));
}

void ShowBoardClearly(bool clear) {
    const LevelManager* board = LevelManager::Instance.Get();
    if (!board || !board->CameraTarget) return;
    board->CameraTarget->ShowGUI(clear);
    board->CameraTarget->Blur(!clear);
}

}  // namespace

void PanelInGameHeroInfo::OnStart() {
    for (const auto& list : {EffectCardList, TeamCardList})
        list->ClickCallback = [](ListItem& item) {
            if (const auto* card = dynamic_cast<GUICard*>(&item))
                ModalCardDisplay::Instance->Show(card->Card);
        };
}

void PanelInGameHeroInfo::OnShow(bool) {
    ShowBoardClearly(false);
    _wait = PanelInGame::Instance->ModalEnable([this] { ClickBack(); }, 0);
    SoundConfig::Play(&SoundConfig::ButtonClick);
    GameHero* hero = PanelInGame::Instance->HeroOfInfo.Get();
    if (!hero) hero = GameUnit::SelectedHero();
    if (hero) ShowHero(*hero);
    PanelInGame::Instance->UpdateSelectInfo(false);
    engine::Layout::NowAll();
}

void PanelInGameHeroInfo::ShowHero(GameHero& hero) {
    Title->SetText(Util::ToRichText(hero.Name, "25"));
    const std::string level = hero.IsPlayerCharacter ? "Level " + std::to_string(hero.Level) + " " : "";
    SubTitle->SetText(hero.Class == HeroClass::None ? level : level + engine::EnumName(hero.Class));

    const auto effects = CardsInPlay([&](const auto& card) { return card.InPlayTargetID == hero.HeroID; });
    const auto team = CardsInPlay([&](const auto& card) {
        return card.InPlayTargetUserID >= 1 && card.InPlayTargetUserID == hero.UserID;
    });
    TeamCardList->Host().Parent()->SetActive(!team.empty());
    engine::Layout::NowAll();  // so that the rows know their width
    ShowRow(*TeamCardList, team);
    ShowRow(*EffectCardList, effects);
    EffectCardList->Host().SetActive(!effects.empty());
    NoEffectsMessage->SetActive(effects.empty());
    for (const GUICard* card : EffectCardList->GetCards())
        card->CardGlowStatic->Host().SetActive(card->Card->Exhausted || card->Card->Inactive);

    auto& stats = engine::Part<HeroStatsPanel>(Host());
    stats.SetHero(hero);
    stats.Refresh();
}

// Closes when a newer wait gets the taps: the player could no longer close this screen himself.
void PanelInGameHeroInfo::OnFrame() {
    if (_wait != 0 && _wait != PanelInGame::Instance->CurrentWait()) ClickBack();
}

// Also called when the battle is left, even if this screen has never shown.
void PanelInGameHeroInfo::OnHide(bool) {
    const int32_t wait = std::exchange(_wait, 0);
    if (wait == 0) return;
    EffectCardList->Clear();
    TeamCardList->Clear();
    ShowBoardClearly(true);
    PanelInGame::Instance->ModalDisable(wait);
    PanelInGame::Instance->UpdateSelectInfo(false);
}
