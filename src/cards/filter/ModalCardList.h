#pragma once
#include "engine/core/Routine.h"
#include "gui/boxes/FadingBox.h"
#include "gui/lists/ScrollInfinite.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

class GUICard;
class GUIScreen;
class ServerCard;
namespace engine {
class Label;
}

// A box in which the player picks one of many cards.
class ModalCardList : public FadingBox {
  public:
    struct Offer {
        std::vector<std::shared_ptr<ServerCard>> Cards{};
        std::string Title{}, Text{};
        std::function<void(GUICard*)> CardSelected{};
        // `RefreshCard` is called at each refresh, `InitializeCard` each time that the list is built.
        ListItem::Function RefreshCard{}, InitializeCard{};
        ::AdjustItemFunction AdjustCard{};  // called after each card was tilted
        std::string NoCardsMessage{};       // empty: DefaultNoCardsMessage
        std::string Note{};                 // shown below the cards
    };
    static engine::Ref<ModalCardList> Instance;

    // ---- set in the scene ----
    engine::Ref<ScrollInfinite> CardList{};
    engine::Ref<UIFader> ContentFader{};
    engine::Ref<engine::Label> LabelTitle{}, LabelText{}, LabelMessage{}, LabelNote{}, LabelSkipButton{};
    // Panels below the cards, of which one shows at most.
    engine::Ref<engine::Object> ContainerClan{}, ContainerNoClan{};
    engine::Ref<engine::Label> ClanTextLeft{}, ClanTextRight{};
    engine::Ref<engine::Object> SkipButton{};         // goes on without a card
    engine::Ref<engine::Object> AnimateCardAnchor{};  // the parent of this object takes all touches
    engine::Ref<GUIScreen> ClanScreen{};
    std::string DefaultNoCardsMessage{};

    bool AllowScreenClickCancel = true;
    // To be set after a show, which clears both.
    std::function<void()> ClickCancelCallback{};
    std::function<void()> ClickFindClanCallback{};  // called before the clan screen is shown

    // The first pick closes the box.
    void ShowSelectSingleCard(const Offer& offer) { Show(offer, Mode::Select); }
    // The box stays open after a pick.
    void ShowClickSingleCard(const Offer& offer) { Show(offer, Mode::Click); }
    // The first tap on a card enlarges the card, a second tap on the same card picks it: the card is cast
    // over the list, `CardSelected` is called when the cast begins, and the box closes when the cast ends.
    void ShowCastSingleCard(const Offer& offer) { Show(offer, Mode::Cast); }

    // To be called after a show. The player can then leave only by the panel's buttons.
    void EnableClanPanel(bool inClan);
    void EnableLowerPanel(const std::string& textLeft, const std::string& textRight,
                          const std::string& cancelButtonText, bool allowSkip);

    void ClickCard(ListItem& item);
    void ClickScreen();
    void ClickFindClan();
    void ClickCancelClan();
    void OnBack() override { ClickScreen(); }
    bool HearsBack() const override { return AllowScreenClickCancel; }
    void Hide() override;
    void DoAwake() override;

  private:
    enum class Mode { Select, Click, Cast };
    void Show(const Offer& offer, Mode mode);
    void ResetDisplay();
    void TieToButtons();
    void ShowLowerPanel(const std::string& left, const std::string& right, const std::string& skip);
    bool IsDone() const { return _picked || IsLeaving(); }
    void Read(const GUICard& card);
    void ShowWhetherRead(GUICard& card) const;
    void Cast(GUICard& card);
    engine::Routine PlayCast(engine::Ref<GUICard> card, engine::Ref<GUICard> copy);

    Mode _mode = Mode::Select;
    std::shared_ptr<ServerCard> _read{};  // the card that is shown enlarged
    bool _picked = false;                 // a card is being cast: other taps are ignored
    std::function<void(GUICard*)> _selectSingleCardCallback{};
    // The texts that the template gives to `ClanTextLeft`, `ClanTextRight` and `LabelSkipButton`.
    std::string _ownTextLeft{}, _ownTextRight{}, _ownTextSkip{};
};
