#pragma once
#include "cards/lists/GUICardList.h"
#include "engine/core/Color.h"
#include "engine/core/Event.h"
#include "engine/sound/Sound.h"
#include "foundation/records/JSONSerializable.h"

class GUIButton;
class GUILookAndStretch;
class ServerCard;
namespace engine {
class Image;
class Label;
}  // namespace engine

// Shows large cards over the board: to play one, to choose which to discard, or only to look at them. Give
// the cards with SetList, then call Show.
class GUICardListDisplay : public GUICardList {
  public:
    enum class DisplayTypeOption { Info, Cast, Discard, Replay, Facedown, Trigger };
    using DiscardSelected = std::function<void(const RecordList<ServerCard>&)>;
    using SoundPointer = std::shared_ptr<engine::Sound>;

    engine::Event<> DisplayShow{}, DisplayHide{};

    // ---- set in the template ----
    engine::Ref<engine::Image> TitleBack{}, CardLabelBack{};  // strips over and under the cards
    engine::Ref<engine::Label> TitleText{}, CardLabel{};
    engine::Ref<engine::Label> DiscardReason{};  // hidden together with its parent
    engine::Ref<engine::Object> DiscardVeil{};   // covers the board during the choice
    engine::Ref<GUIButton> SubmitButton{};
    engine::Ref<engine::Object> TooltipContainer{}, TooltipTemplate{};
    engine::Ref<GUILookAndStretch> GlowLines{};  // lines from the cards to the unit that they are about
    engine::Color TextColorMessage{}, TextColorError{}, BackColorMessage{}, BackColorWarning{};
    float AvoidHeroCardDistance = 0;  // distance that the cards keep from that unit
    engine::Ref<engine::Object> MessageKillTrigger{}, MessageCardActive{}, MessageDeathCondition{};
    SoundPointer SoundGlowLine{}, SoundKillTrigger{}, SoundCardActive{}, SoundDeathCondition{};

    DisplayTypeOption DisplayType = DisplayTypeOption::Info;

    void Show(DisplayTypeOption displayType, const std::string& text = {});
    // Lets the player choose `discardNumber` cards; -1: any number.
    void ShowDiscard(int discardNumber, DiscardSelected submitCallback, const std::string& reason = {});
    void Hide() override;
    bool Visible() const;         // false if the display is hidden, or after DisableInteraction
    GUICard* CardToCast() const;  // the only card here, if the selected hero may play it; else null
    // For a second tap on the place where these cards were opened: plays the card if it is the only one here
    // and may be played. Returns whether it was.
    bool TapAgain(const RecordList<ServerCard>& opened);
    size_t MeaningOfNextTap() const;            // a number for the card that the next tap would play
    void DisableInteraction();                  // makes Visible() false until the next Show
    void ShowMessage(const std::string& text);  // why no card here can be played
    void HideText();
    void ClickSubmitButton();

    // Shows how this card is cast, then hides, and calls `done`. If the cast is not `complete`, since the
    // player still has to choose something, the title hides at once. Returns false and does nothing if the
    // card is not here.
    bool CastCard(const std::shared_ptr<ServerCard>& card, bool complete, std::function<void()> done);

    // ---- beside the board ----
    void MoveToShowTarget(const engine::Object* target);  // null: back to the middle
    // Places the display this far to the right of its usual place; below 0: to the left.
    void StepAside(float way);
    void DisplayGlowLines(engine::Object* target, const std::string& color = {});
    void HideGlowLines();
    void PlayKillTrigger();
    void PlayCardActive();
    void PlayDeathCondition();

    void DoAwake() override;
    void FilterCards() override;
    void OnClickCard(GUICard& card) override;

  protected:
    std::optional<float> SpacingFor(size_t count) const override;

  private:
    void PrepareCards();
    void ShowCards();
    void LayInTwoRows();
    void SetHeight(float height);
    void ShowTitle(const std::string& text);
    void ShowTooltips();
    void HideTooltips();
    void HideBanners();
    void SetTakesTaps(bool takes);
    void RefreshSubmitButton();

    bool _interactable = false;
    float _height = 0;  // height of the display with one row of cards
    int _showing = 0;   // counts calls of Show, so that the end of a cast does not hide cards shown later
    DiscardSelected _discardSubmitCallback{};
};
ENUM_NAMES(GUICardListDisplay::DisplayTypeOption, Info, Cast, Discard, Replay, Facedown, Trigger)
