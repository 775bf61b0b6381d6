#pragma once
#include <memory>
#include <string>

namespace engine {
class Building;
}

namespace engine::Scenes {

// Replaces the scene by assets/scenes/<name>.xml at the end of this frame.
void Load(std::string name);
const std::string& Current();  // name of the scene; empty before the first

// A scene that is read, with its pictures and sounds, while the old one goes on: a little in each frame.
// Its objects enter the scene only after Activate. Progress is 0.9 once the scene's file is read, and 1 once
// the objects have entered.
class Loading {
  public:
    explicit Loading(std::string name);
    ~Loading();
    float Progress() const;
    bool IsDone() const { return _done; }
    void Activate();

  private:
    friend std::shared_ptr<Loading> LoadInBackground(std::string name);
    static void Enter(const std::shared_ptr<Loading>& loading);
    void Prepare() const;

    std::string _name;
    std::unique_ptr<Building> _building;
    float _progress = 0;
    bool _activated = false, _done = false;
};
std::shared_ptr<Loading> LoadInBackground(std::string name);

}  // namespace engine::Scenes
