/*
 * Sets up a board on which a test can lay obstacles and resize units, then check tiles and paths.
 * SetUp builds on the base fixture: it hands the tile manager its two templates before Init, gives
 * it the board's own maps of units and obstacles, and then adds the hero. Tests change those maps
 * through the helpers, and Finder builds a path search from what stands on the board at that
 * moment.
 */
#pragma once
#include "BoardTest.h"
#include "battle/scene/level/GameObstacle.h"
#include "battle/scene/tiles/HoverGUI.h"
#include "battle/scene/tiles/PathFinding.h"
#include "engine/authored/Loader.h"
#include "engine/scene/Collider.h"

// A board of 9 by 9 tiles, empty but for a hero of the player in its middle.
class TilesTest : public BoardTest {
  protected:
    void SetUp() override {
        BoardTest::SetUp();
        Board->Host().Add<engine::BoxCollider>();
        Grid = &*Board->TileManager;
        Grid->TileTemplate = *Tile;
        Grid->HoverGUITemplate = *Hover;
        Grid->Init({{0, 0}, {9, 9}}, 9, 9, Board->_gameUnitsMap, Board->_obstacles);
        Hero = &AddHero(1, 55, {4, 4});
    }
    void AddObstacles(const std::vector<Coordinate>& tiles, bool blocksSight = true) {
        auto& obstacle = engine::Object::Create("Rock", &Board->Host()).Add<GameObstacle>();
        obstacle.Positions = tiles;
        obstacle.BlockLOS = blocksSight;
        for (const Coordinate& tile : tiles) Board->_obstacles.Set(tile, obstacle);
    }
    void SetSize(GameHero& hero, const Coordinate& size) {
        hero.SetSize(size);
        // The size is set before the move, so that the board places the unit with its new size.
        Board->MoveGameUnit(hero);
    }
    // Removes everything but the hero, and resets his size.
    void ClearBoard() {
        Board->_obstacles.Clear();
        for (GameHero* hero : Board->GetHeroes())
            if (hero != Hero) Board->DestroyGameHero(hero->HeroID, true, {});
        SetSize(*Hero, {1, 1});
    }
    // Each call replaces the board's path finder, so a reference from an earlier call is dead
    // afterwards. Call it again after AddObstacles or ClearBoard, since the obstacles are gathered
    // here.
    PathFinding& Finder() {
        PathFinding::Obstacles obstacles;
        for (const auto& [tile, obstacle] : Board->_obstacles) obstacles.push_back(obstacle);
        Board->PathFinding =
            std::make_unique<PathFinding>(BoundingBox({0, 0}, {9, 9}), 9, 9, obstacles, Board->_gameUnitsMap);
        return *Board->PathFinding;
    }
    static std::unique_ptr<engine::Object> Template(const std::string& text) {
        return engine::MakeTemplate(engine::ParseNode("<template>" + text + "</template>", "test.xml"));
    }

    // Both templates are made with the fixture, so they exist before SetUp hands them to the grid.
    std::unique_ptr<engine::Object> Tile =
        Template("<object name=\"Tile\"><OverlayTile/><SpriteRenderer/></object>");
    std::unique_ptr<engine::Object> Hover = Template(
        "<object name=\"Hover\"><HoverGUI IndicatorArrow=\"Marker\" RendererArrow=\"Arrow\" "
        "RendererCrosshair=\"Cross\"/>"
        "<object name=\"Marker\"><Indicator MainIndicator=\"Arrow\"/>"
        "<object name=\"Arrow\"><SpriteRenderer/></object><object name=\"Cross\"><SpriteRenderer/></object>"
        "</object></object>");
    TileManager* Grid = nullptr;
    GameHero* Hero = nullptr;
};
