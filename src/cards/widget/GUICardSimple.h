#pragma once
#include "engine/ui/Label.h"
#include "gui/elements/GUIElement.h"

#include <memory>

class ServerCard;

// A card as two texts: its name, and how many the player owns.
class GUICardSimple : public GUIElement {
  public:
    engine::Ref<engine::Label> Title{}, Number{};
    std::shared_ptr<ServerCard> Card{};

    void SetCard(std::shared_ptr<ServerCard> card);
};
