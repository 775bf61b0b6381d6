#pragma once
#include "engine/core/Color.h"
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

#include <vector>

class ServerCard;

// A card as one row: a bar in the colour of its class, with its name, its cost and how many there are.
class CardMini : public engine::Component {
  public:
    using Part = engine::Ref<engine::Object>;

    engine::Ref<engine::Image> Background{};
    Part ManaIcon{}, SwordIcon{}, ShieldIcon{};
    engine::Ref<engine::Label> ManaLabel{};
    Part AttackIcon{};
    engine::Ref<engine::Label> NameLabel{}, NumberLabel{};
    std::vector<engine::Ref<engine::Image>> Stars{};
    engine::Color ColorEmpty{};

    void SetCard(const ServerCard& card, int number);
    void SetEmpty();

  private:
    struct Shown {
        bool Name = false, Mana = false, Sword = false, Shield = false, Attack = false, Number = false;
    };
    void Show(const Shown& shown);
};
