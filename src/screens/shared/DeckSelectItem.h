#pragma once
#include "engine/core/Color.h"
#include "engine/core/Component.h"
#include "gui/screens/DelayedTap.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

class DeckSelector;
class GUIButton;
class HashFunction;
class InjuryPanelDeck;
class ServerDeck;
namespace engine {
class Image;
class Label;
}  // namespace engine

// One deck to pick: its heroes as three cards, its name and its level. Belongs to a selector, or stands
// alone.
class DeckSelectItem : public engine::Component, public DelayedTap {
  public:
    using Part = engine::Ref<engine::Object>;
    using LabelPart = engine::Ref<engine::Label>;
    using ImagePart = engine::Ref<engine::Image>;
    using Callback = std::function<void(DeckSelectItem&)>;

    int32_t DeckID = 0;
    std::shared_ptr<ServerDeck> Deck{};  // the saved record; none in an empty or a locked place
    bool Locked = false;                 // a place for a deck that the player has yet to buy
    bool Active = false;                 // the deck is shown bright, and can be tapped
    bool ShowIconNA = false;             // marks a deck of three heroes that can't be picked
    engine::Ref<DeckSelector> ParentDeckSelector{};

    // ---- set in the layout ----
    Part Content{};
    LabelPart DeckLabel{}, LevelLabel{}, StarsLabel{};
    Part LockedIcon{};
    std::vector<Part> CardAnchors{};  // here and below: one for each hero
    std::vector<ImagePart> CardImages{}, HeroImages{};
    engine::Ref<::InjuryPanelDeck> InjuryPanelDeck{};
    Part Glow{}, StarImage{}, Warning{}, IconDefenseDeck{}, IconNA{};
    engine::Ref<GUIButton> Button{}, DeleteButton{};
    engine::Color CardNeutralColor{};  // colour of a card without a hero

    // The hash tilts the cards of a deck in the same way each time.
    void Init(const HashFunction& hash, int32_t deckID, Callback clickDeck);
    void SetDeck(std::shared_ptr<ServerDeck> deck, int32_t deckID, bool locked);
    void Refresh();
    void FormatForBigSelect();
    bool CanBeCleared() const;
    void EnableDeleteMode(bool on);  // shows a bin on this deck if it can be cleared
    bool IsSaving() const;           // changes made while saving would be overwritten by the answer

    // ---- taps, long presses and drags ----
    void Click();
    void OnPressDown();
    void OnPointerEnter();
    void OnPointerLeave();
    void OnBeginDrag();
    void OnEndDrag();
    void OnClickDelete();

    void OnFrame() override;
    void OnDisabled() override { DropTap(); }
    void DropTap() override;

  private:
    void ShowSigns();
    void ShowWords(const ServerDeck& shown);
    void ShowCards(const ServerDeck* shown);
    bool ShowsInjuries() const;

    std::vector<glm::vec3> _cardAngles{};  // the angles of the cards in the layout
    bool _allowClick = false;
    float _pressDownTimer = -1;
    Callback _clickDeckCallback{};
};
