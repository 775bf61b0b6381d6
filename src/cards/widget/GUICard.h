#pragma once
#include "cards/face/CardFaceParts.h"
#include "engine/core/Pool.h"
#include "gui/lists/ListItem.h"
#include "gui/lists/ScrollInfinite.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class CardGlowManager;
class CardPlayer;
class GUIButton;
class GUICardAnimator;
class HookIn;
class ServerCard;
namespace engine {
class CanvasGroup;
class Material;
struct PointerEvent;
}  // namespace engine

// Shows a card, wherever the game shows cards. Lists take it from the pool and bind it again and again.
//
// Its source files: GUICard (binding, looks, details, hook-ins), GUICardFace (what its record shows),
// GUICardMarkers (pips, the timer, counts), GUICardPlay (whether a hero may play it), GUICardReuse (lists and
// the pool), GUICardReward.
class GUICard : public ListItem, public CardFaceParts, public SlidesIn, public engine::HearsPool {
  public:
    using CardPointer = std::shared_ptr<ServerCard>;

    // ---- set in the template: what lies over the face ----
    ImagePart CardShade{}, CardGlowStatic{}, TimerCircle{}, CostCustomContainer{};
    LabelPart CostCustom{};  // what the card costs now
    // Numbers of copies: those that are not upgraded, those that are, and those in a deck.
    LabelPart NumberTotalReg{}, NumberTotalUpg{}, NumberDeck{};
    Part NumberDeckShadow{}, NumberArrowsPanel{},
        NumberDeckPositionDeck{};  // place of NumberDeck in lists of a deck
    ImagePart IconUpgradeNumber{}, StarImage{}, PlusImage{};
    Part MarkerPanel{}, InfoButton{}, CardBackside{}, ParticleContainer{};
    Part PanelHookIn{};  // holds hook-ins and flares
    engine::Ref<CardGlowManager> GlowManager{};
    engine::Ref<GUICardAnimator> CardAnimator{};
    engine::Ref<GUIButton> Button{};
    std::vector<Part> DespawnDisable{};
    std::vector<engine::Ref<engine::CanvasGroup>> DespawnCanvasGroups{};
    Part AnchorTop{}, AnchorMana{}, AnchorColor{}, AnchorAttackType{}, AnchorAttackDamage{},
        AnchorNumber{};  // places to which hints point

    std::shared_ptr<engine::Material> FaceMaterial{};  // of a finished face: a shade leaves its texts light

    // ---- set in the template or by screens ----
    bool ShowUpgradedIfAny = false, HideInfoButton = false;
    bool ForceShowUpgradedIfAny = false;  // set by the card's record
    bool DisplayDeckInfo = false;
    bool EnableClickInfo = true;  // a tap may open the box of a hero, crate or pack
    engine::Ref<HookIn> Price{};
    CardPointer Card{};  // the shown record; to show another one, bind the widget to it

    static GUICard* InstantiateCardOnObject(const engine::Object& source, engine::Object& parent,
                                            float cardWidth);
    // The new widget is bound to `card` unless that is null, and floats unless the speed is 0.
    static GUICard* InstantiateCardOnObjectAndInit(const engine::Object& source, engine::Object& parent,
                                                   float cardWidth, const CardPointer& card, float floatSpeed,
                                                   Function click, Function refresh);
    // For lists: each card is tilted a little, in the same place always the same way.
    static void Adjust_Minimal(ListItem& item, int itemIndex, int itemCount);
    static void Adjust_LongList(ListItem& item, int itemIndex, int itemCount);

    // ---- looks ----
    bool IsUpgraded() const;
    bool Glowing() const { return _glowing; }
    void SetGlowing(bool glowing);  // the change shows at the end of the frame
    void Glow();                    // shows the glow now
    void ButtonEnabled(bool enabled);
    void SetWidth(float width);
    void SetDisableColor(const engine::Color& color);
    void SetShadeColor(const engine::Color& color);  // white: no shade
    // Shows how many copies the player owns, or the number in `useNumberFromCard`.
    void UpdateCardNumber(bool show, bool showIfZero, const ServerCard* useNumberFromCard = nullptr);
    // Adds or removes one pip after the other, then changes the record.
    void UpdateMarkersAnimate(int newValue);
    void PlayParticles(std::string_view name);
    // Counts won money up on the currency bar. Gold waits `delay` seconds, and counts up on the card, too.
    void AwardAsReward(float delay);
    void UpdateCounter(int gold);

    // Returns whether the hero may play the card; if not, `message` says why. Without a hero, or with
    // `forceDisable`, `message` stays as it is. Also updates the badge with the actual cost.
    bool CanPlay(CardPlayer* hero, bool forceDisable, std::string& message);
    // Why an attack card of this hero would strike no unit, as far as the client can tell; else empty.
    static std::string WhyInVain(const ServerCard& card, const CardPlayer& hero);
    // Why the hero may not play the card; empty if he may.
    static std::string WhyNotPlayed(const ServerCard& card, const CardPlayer& hero);

    // ---- details ----
    void ClickInfo() { TryClickInfo(); }
    // Opens the box of a hero, crate or pack. Returns false for other cards, or if EnableClickInfo is false.
    bool TryClickInfo();
    void ShowCardDetails();
    void OnPressDown();
    void OnPressUp();
    void OnPointerLeave() { OnPressUp(); }
    void OnPointerDown(const engine::PointerEvent&) { OnPressDown(); }
    void OnPointerUp(const engine::PointerEvent&) { OnPressUp(); }
    void OnPointerExit(const engine::PointerEvent&) { OnPressUp(); }

    // ---- hook-ins, by the name of their template ----
    HookIn* GetHookIn(std::string_view name) const;
    template <class T>
    T* GetHookIn() const {
        return PanelHookIn ? PanelHookIn->GetBelow<T>() : nullptr;
    }
    void RegisterHookIn(const std::string& name, HookIn& hookIn);
    void ClearHookIns();

    // ---- as an item of a list ----
    void OnSelectChange(bool selected) override;
    void OnEnabledChange(bool enabled) override;
    void DoSetDisplayObject(const ListObject& object, int totalCount) override;
    void RefreshDisplayObject() override;
    void RefreshDynamicValues() override;
    int GetID() const override;
    bool OnlyLeadsOn() const override;  // true for a card that lies face down: a tap can only turn it over
    void ResetToStartState() override;
    void ResetOnSpawn() override;
    void Remove() override;
    void Click() override;

    void SetController(std::shared_ptr<engine::Controller> controller) override;
    void SetDisabledColor(const engine::Color& color) override { SetDisableColor(color); }
    void ResetSlide() override;
    void SlideIn(std::function<void()> done) override;

    void OnSpawned();
    void OnDespawned();
    void OnHandedOut() override { OnSpawned(); }
    void OnTakenBack() override { OnDespawned(); }
    void OnFrame() override;
    void OnLateFrame() override;

  private:
    using FontMaterial = std::shared_ptr<engine::Material>;
    struct BadgeLook {
        engine::Color Text{}, Back{};
        FontMaterial Font{};
    };

    void ShowFace();  // shows the record's face: a finished picture, or built from parts
    SpritePointer FinishedFace();
    void ShadeParts(const engine::Color& color);
    void HideExtras();
    void AddOwnHookIns();
    void TellHookIns(const std::function<void(HookIn&)>& tell);

    engine::Object* TimerFrame() const;  // the object that holds the timer's two pictures
    void ShowMarkers();
    void ShowTimer();
    engine::Routine DoUpdateMarkersAnimate(int newValue);
    void ShowMarkerGlow(const engine::Object& pip, bool gained);

    void ShowActualCost(bool keepsTint);
    void DoAnimateCounterFromZero();
    void MakeFresh();

    std::map<std::string, engine::Ref<HookIn>, std::less<>> _hookIns{};
    std::optional<BadgeLook> _badgeLook{};  // the authored look of the badge, stored when it is first shaded
    engine::RoutineHandle _markers{};
    float _longPress = -1;  // seconds until a press opens the details; below 0: no press
    bool _glowing = false, _glowingChanged = false;
};
