#pragma once
#include "cards/CardPlayer.h"
#include "cards/CardTable.h"
#include "cards/hand/GUICardListDisplay.h"
#include "gui/screens/GUIScreen.h"

class GUICardListDiscard;
class GUICardListPlayerHand;

// A hand of cards on a table without a battle. Cards move as in a battle, and a tapped one can be played by a
// mage.
class GalleryHand : public GUIScreen, public CardTable, public CardPlayer {
  public:
    engine::Ref<GUICardListPlayerHand> Hand{};
    engine::Ref<GUICardListDisplay> Display{};
    engine::Ref<GUICardListDiscard> Discards{};
    engine::Ref<engine::Object> TapCatcher{}, Glimmers{};

    void Deal(int count);
    void Draw();
    void Leave();  // removes the middle card
    void Play();
    void Place();
    void Turn();
    void Discard();
    void IntoDeck();
    void EnemyDiscards();
    void Choose();  // asks the player for two cards to discard
    void Tap();

    // ---- the table ----
    int32_t HandSize() const override { return static_cast<int32_t>(_hand.size()); }
    CardPlayer* SelectedHero() const override { return const_cast<GalleryHand*>(this); }
    void PlayCard(const CardPointer& card) override;
    void RemoveCardFromHand(int32_t cardID) override;
    int32_t ModalEnable(std::function<void()> tapped, float seconds) override;
    void ModalDisable(int32_t wait) override;
    void DisplayCards(const RecordList<ServerCard>& cards) override;
    GUICardListDisplay* DisplayCardsInfo(const std::string& title,
                                         const RecordList<ServerCard>& cards) override;
    engine::Object* GlimmerPlace() override { return Glimmers.Get(); }

    // ---- the mage ----
    State ForCards() const override;
    bool HasEffect(HeroEffect) const override { return false; }
    int32_t GetEffect(HeroEffect) const override { return -1; }
    bool HasRealCard(int32_t) const override { return false; }

    void OnAwake() override;
    void OnShowPre() override;
    void OnDestroyed() override;

  private:
    CardPointer MakeCard();
    RecordList<ServerCard> Some(size_t count) const;  // cards from the middle of the hand
    GUICardAnimator* Lay(GUICardListDisplay::DisplayTypeOption how, const std::string& title,
                         const CardPointer& card);
    void ReplayDiscard(size_t count, bool own, bool blue);
    engine::Routine TapAfter(float seconds);
    engine::Routine DrawCard(CardPointer card);

    RecordList<ServerCard> _hand{};
    int _made = 0;
    bool _asked = false;
    std::function<void()> _tapped{};
    int32_t _wait = 0;
    engine::RoutineHandle _timer{}, _drawing{};
};
