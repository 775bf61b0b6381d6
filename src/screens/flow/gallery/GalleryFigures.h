#pragma once
#include "engine/core/Component.h"

#include <functional>
#include <set>
#include <string>
#include <vector>

class GameHero;
namespace engine {
class Camera;
class Label;
}  // namespace engine

// Shows any unit of the content on any board, with a button for each order that its animator takes and for
// each option of the board.
class GalleryFigures : public engine::Component {
  public:
    engine::Ref<engine::Object> ButtonTemplate{};
    std::vector<engine::Ref<engine::Object>> Orders{};  // columns of buttons
    engine::Ref<engine::Object> Options{};
    engine::Ref<engine::Label> UnitName{}, BoardName{};
    engine::Ref<engine::Label> Told{};  // the last order, and whether the unit has called back
    engine::Ref<engine::Camera> Eye{};
    std::vector<float> Distances{20};  // from the camera to the unit; NextDistance goes through them

    void NextUnit();
    void NextBoard();
    void NextDistance();

    void OnCreated() override;
    void OnFrame() override;

  private:
    void EnterUnit();
    void Order(size_t index);
    void ShowBoard();
    void ShowOptions();
    void AddButton(engine::Object& list, const std::string& text, std::function<void()> click);

    std::vector<std::string> _units{}, _boards{};
    size_t _unit = 0, _board = 0, _distance = 0;
    std::vector<std::string> _options{};  // the options that the board has
    std::set<std::string> _chosen{};
    engine::Ref<GameHero> _figure{};
    engine::Ref<engine::Object> _level{};
};
