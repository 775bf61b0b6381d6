#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "foundation/tiles/BoundingBox.h"
#include "foundation/tiles/Coordinate.h"

#include <glm/vec3.hpp>
#include <optional>
#include <string>

class GameHero;
class TileIcon;
class XXHash;
namespace engine {
class JsonWriter;
struct Ray;
}  // namespace engine

// Something that stands on tiles of the board, such as a hero. The board puts units there, moves them and
// takes them away.
class GameUnit : public engine::Component {
  public:
    // ---- the selected unit ----
    static engine::Ref<GameUnit> Selected;
    static GameHero* SelectedHero();  // none if the selected unit is no hero
    static void ClearSelection();
    void Select();  // also notifies a unit that is selected already
    void Unselect();
    bool IsSelected() const { return Selected == this; }

    // ---- set on each model ----
    std::string Name{}, Note{};  // the model's name, and a note about the model
    engine::Ref<engine::Object> Anchor{}, SpeechTransform{};

    // The part of the unit that turns, and carries the ring and the numbers.
    engine::Object& GetAnchor() const { return Anchor ? *Anchor : Host(); }
    engine::Object& SpeechPosition() const { return SpeechTransform ? *SpeechTransform : Host(); }
    glm::vec3 Middle() const;  // halfway up the figure: a tap there means the unit

    // ---- the unit's place ----
    const Coordinate& Pos() const { return _pos; }  // the covered tile with the lowest numbers
    void SetPos(const Coordinate& pos);
    const Coordinate& Size() const { return _size; }
    void SetSize(const Coordinate& size);
    const ::BoundingBox& BoundBox() const { return _boundBox; }  // the tiles that the unit covers
    void SetPosition(int32_t x, int32_t y);                      // like SetPos, but also tells the board
    virtual bool IsOnPos(const Coordinate& pos) const { return _boundBox.IsPointInside(pos); }
    bool IsAdjacent(const GameUnit& other) const { return _boundBox.Adjacent(other._boundBox); }

    int32_t Facing = 0;                  // a number of TileDirections
    std::optional<Coordinate> TmpPos{};  // the tile that a shot can reach, set by GetPossibleRangedTargets
    glm::vec3 ScreenPos{0};              // in the camera's view: x and y from 0 to 1, z is the depth
    engine::Ref<TileIcon> Crosshair{};   // made when the crosshair is first shown
    bool IsMarked() const;               // whether the crosshair shows
    void SetGlow(bool glow);             // lights the crosshair
    // The distance along the ray to the unit's figure; none if the ray misses it.
    std::optional<float> Cast(const engine::Ray& ray) const;

    // ---- what derived classes decide ----
    virtual int32_t UniqueID() const { return 0; }
    virtual bool BlockMovement() const { return true; }
    virtual bool BlockLOS() const { return false; }
    virtual void MakeMeshVariance(int32_t seed);  // chooses the unit's look, the same on every device
    virtual bool PlayCardAllowed() const { return false; }
    virtual void UpdateHudColor(bool /*hideCircle*/) {}
    virtual void ShowCrosshair(bool /*show*/) {}

    void ToJSON(engine::JsonWriter& into) const;  // for the upload of models

    void OnCreated() override;
    void OnFrame() override;

  protected:
    virtual void DoAwake() {}
    virtual void OnSelect() {}
    virtual void OnUnselect() {}
    static XXHash BattleHash(int32_t seed);  // random values that differ from battle to battle

  private:
    Coordinate _pos{}, _size{1, 1};
    ::BoundingBox _boundBox{_pos, _size};
};
