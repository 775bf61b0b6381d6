#pragma once
#include <functional>
#include <glm/vec3.hpp>
#include <vector>

class GameHero;
namespace engine {
class Object;
}

// Shows the player who acts, before he does. Without a camera all goes on at once.
namespace ActionCamera {

void MoveTo(glm::vec3 point, std::function<void()> arrived, float speed = 0.5F);  // part of its own
void GoTo(glm::vec3 point);                       // also if it is near; nobody waits for it
void Show(const std::vector<glm::vec3>& places);  // beside what covers the screen, wherever else it goes
void ShowSpeaker(const engine::Object& speaker);
// In a fast battle the hero does not wait until the camera has arrived.
void MoveToHero(const GameHero& hero, std::function<void()> arrived);
void Follow(const GameHero& hero);
void Leave(const GameHero& hero);  // nothing while it follows somebody else

}  // namespace ActionCamera
