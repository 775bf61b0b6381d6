#include "engine/ui/Signpost.h"

#include "engine/input/Input.h"

#include <vector>

namespace engine {

namespace {

std::vector<const Signpost*> signs;

}  // namespace

void Signpost::Stand() { signs.push_back(this); }

void Signpost::Leave() { std::erase(signs, this); }

void Signposts::Follow() {
    const glm::vec2 finger = Input::FirstTouch().Position;
    for (const Signpost* sign : signs)
        if (const std::optional<glm::vec2> meant = sign->PlaceMeant(finger)) return Input::CountAt(*meant);
}

void Signposts::Clear() { signs.clear(); }

}  // namespace engine
