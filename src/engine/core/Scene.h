#pragma once
#include <memory>
#include <string>

namespace engine {
struct Node;
}

namespace engine::Scenes {

// Replaces the scene by assets/scenes/<name>.xml at the end of this frame.
void Load(std::string name);
const std::string& Current();

// A scene that is read while the old one goes on. Nothing is created before Activate, and progress stops at
// 0.9 until then.
class Loading {
  public:
    explicit Loading(std::string name) : _name(std::move(name)) {}
    float Progress() const;
    bool IsDone() const { return _done; }
    void Activate();

  private:
    friend std::shared_ptr<Loading> LoadInBackground(std::string name);
    static void Enter(const std::shared_ptr<Loading>& loading, const std::shared_ptr<Node>& file);
    std::string _name;
    float _progress = 0;
    bool _activated = false, _done = false;
};
std::shared_ptr<Loading> LoadInBackground(std::string name);

}  // namespace engine::Scenes
