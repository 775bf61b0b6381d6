#pragma once
#include "engine/core/Ref.h"
#include "state/codes/CardCodes.h"

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

class DeckSelectItem;
class GUICard;
class ListItem;
class ServerCard;
namespace engine {
class Object;
}

// The player's keep as the war screen shows it: its deck, its battlefield, and the cards that defend it.
class WarKeep {
  public:
    // What the keep needs of its screen. The widgets are set in the layout.
    class Screen {
      public:
        virtual ~Screen() = default;
        virtual void ClickDefenseDeck() = 0;  // lets the player choose the deck
        engine::Ref<DeckSelectItem> DefenseDeckTemplate{};
        engine::Ref<engine::Object> DefenseDeckAnchor{}, AnchorWarCardLevel{};
        std::vector<engine::Ref<engine::Object>> AnchorWarCardMods{};  // a battlefield may have fewer places
        engine::Ref<engine::Object> ShadowBottom{};  // shown if the battlefield has several places
    };
    explicit WarKeep(Screen& screen) : _screen(screen) {}

    void Show();     // makes the widgets when it is called first
    void Refresh();  // does nothing before the first `Show`

  private:
    using CardPointer = std::shared_ptr<ServerCard>;
    void MakeWidgets();
    void RefreshDefenseDeck();
    void RefreshDefenseCards(bool animate);
    CardPointer CardOrEmpty(int32_t cardID, DetailedCardType type) const;
    bool ShowDefenseCard(GUICard& widget, const CardPointer& card, int slot, bool animate) const;
    void ClickCardWarLevel();
    void ClickCardWarMod(int slot);
    void SelectNewWarLevel(const GUICard& card);
    void SelectNewWarMod(int slot, const GUICard& card);
    static void UpdateWarModCardInfo(int slot, ListItem& item);
    bool TryClaimDefenseBonus(GUICard& defenseCard);

    Screen& _screen;
    std::map<DetailedCardType, CardPointer> _emptyCards{};  // shown in empty places
    engine::Ref<DeckSelectItem> _deck{};
    engine::Ref<GUICard> _level{};
    std::vector<engine::Ref<GUICard>> _mods{};
};
