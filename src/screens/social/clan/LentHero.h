#pragma once
#include "engine/core/Ref.h"

#include <cstdint>
#include <memory>

class GUICard;
class GUILevelBar;
class ServerCard;
class ServerHero;
namespace engine {
class Label;
class Object;
}  // namespace engine

// The hero that the player lends to the other members of his clan, and the renown that the hero earns.
class LentHero {
  public:
    // What the hero's card needs of its screen. The widgets are set in the layout.
    class Screen {
      public:
        virtual ~Screen() = default;
        virtual void RefreshClanMain() = 0;  // also calls `Refresh`
        engine::Ref<engine::Label> ClanSupportCardLabel{};
        engine::Ref<engine::Object> ClanSupportCardAnchor{};
    };
    explicit LentHero(Screen& screen) : _screen(screen) {}

    void Refresh();
    void Click();  // claims the renown that waits, or lends another hero

  private:
    void ShowCard(const std::shared_ptr<ServerCard>& card);
    void Choose();
    void ClaimRenown();
    void GiveRenownBack(ServerHero* hero, int32_t renown, uint32_t edition);
    GUILevelBar* RenownBar() const;  // none until a lent hero's card is shown

    Screen& _screen;
    engine::Ref<GUICard> _card{};
    bool _renownRefused = false;  // the last claim was refused, as the hero has all renown already
};
