#pragma once
#include "battle/figures/units/TileIcon.h"
#include "battle/scene/camera/LevelCamera.h"
#include "battle/scene/tiles/PathFinding.h"
#include "cards/hand/GUICardListPlayerHand.h"
#include "cards/widget/GUICard.h"
#include "gui/follow/GUIFollowTarget.h"
#include "screens/battle/PanelTest.h"
#include "screens/flow/tutorials/TutorialHint.h"
#include "state/battles/ServerGameUser.h"
#include "state/campaign/ServerCampaign.h"
#include "state/player/GameOptions.h"

#include <string>
#include <vector>

// A battle with a tutorial's tag. The player's hero has the ID 1, the enemy 2. Neither has any moves
// or attacks left until the test gives it some.
class TutorialTest : public PanelTest {
  protected:
    std::string Panel() const override {
        return R"(<use template="screens/flow/tutorials/BattleTutorials"><PanelInGame NextHeroFarCorner="FarCorner"/>
                      <widget name="Help"><Tutorial TutorialCardInfo="CardInfo"/><GameOptions/></widget>
                  </use>)";
    }
    void Begin(const std::string& tag) {
        Game->Tags.insert(tag);
        Board->TileManager->TileTemplate = *Tile;
        Board->TileManager->Init({{0, 0}, {9, 9}}, 0, 0, Board->_gameUnitsMap, Board->_obstacles);
        Board->PathFinding = std::make_unique<PathFinding>(BoundingBox({0, 0}, {40, 40}), 40, 40,
                                                           PathFinding::Obstacles(), Board->_gameUnitsMap);
        Hero = AddHero(1, 55, {1, 1});
        Hero->IsPlayerCharacter = true;
        Hero->UpdateStat(Stat::Move, 3);
        Foe = AddHero(2, 900, {2, 1});
        for (GameHero* unit : {Hero.Get(), Foe.Get()})
            unit->Crosshair = engine::Object::Create("Crosshair").Add<TileIcon>();
        Show();
        EndBatch();
    }
    void EndBatch() {
        Play(R"({"t":"a"})");
        Frames(8);
    }
    void AddCamera() {
        auto objects = engine::Build(engine::ParseNode(
            R"(<scene><use template="battle/scene/camera/LevelCamera"/></scene>)", "test.xml"));
        Board->CameraTarget = objects[0]->Get<LevelCamera>();
        engine::Prototype::Enter(std::move(objects), nullptr, true);
        Board->CameraTarget->SetCameraZone({0, 0, 0}, {90, 90}, true);
    }
    // What the hero has left to do in his turn.
    void SetLeft(int32_t moves, int32_t attacks) {
        Hero->UpdateStat(Stat::MovesLeft, moves);
        Hero->UpdateStat(Stat::AttacksLeft, attacks);
        Hero->TargetsMelee.clear();
        if (attacks > 0) Hero->TargetsMelee.emplace_back(Foe);
        Game->GameUpdated.Raise();
    }
    GUICard& AddCard(int32_t id, const std::string& name, ServerCard::AttackType attack) {
        const auto card = MakeCard(id);
        card->Name = name;
        card->Attack = attack;
        Board->Table.AddCardToHand(card);
        Frames(5);
        return *ThePanel->PlayerCardList->GetCards().back();
    }
    // The pointers, notes and signs that the player sees, in the order of the layout.
    std::string Shown() {
        Frames(3);
        std::string names;
        for (const auto* hint : ThePanel->TutorialIngameContainer->GetAllBelow<GUIFollowTarget>())
            names += hint->Host().Name() + " ";
        return names;
    }

    std::unique_ptr<engine::Object> Tile = engine::MakeTemplate(engine::ParseNode(
        "<template><object><OverlayTile/><SpriteRenderer/></object></template>", "test.xml"));
    // The pointers, each with its words: "HintEndTurn: End your turn".
    std::vector<std::string> Asked() {
        Frames(3);
        std::vector<std::string> asked;
        for (const auto* hint : ThePanel->TutorialIngameContainer->GetAllBelow<TutorialHint>())
            if (hint->Arrow && hint->Host().Name() != "HintHeroBaseDamage")
                asked.push_back(hint->Host().Name() + ": " + hint->Words->GetBelow<engine::Label>()->Text());
        return asked;
    }
    // The player may use `potions` of the healing potions that he owns, and each hero may use one this turn.
    std::shared_ptr<ServerCard> GivePotions(int32_t potions) {
        Game->CurrentUser()->Consumables.Set("heal", potions);
        const auto potion = MakeCard(77);
        potion->MainType = CardMainType::Consumable;
        potion->SubType = CardSubType::Heal;
        potion->Target = ServerCard::TargetType::Ally;
        potion->Number = 3;
        Campaign->Cards.Set(77, potion);
        for (GameHero* hero : Board->PlayerHeroes()) hero->UpdateStat(Stat::PotionsLeftInTurn, 1);
        return potion;
    }

    engine::Ref<GameHero> Hero{}, Foe{};
};
