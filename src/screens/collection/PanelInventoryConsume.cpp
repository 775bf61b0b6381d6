/*
 * Uses up potions and plays back what they do for a hero. A potion with the "hero" mod opens a
 * list of heroes; others go straight to the request. The reply to a hero's potion updates the
 * number of copies, then Train stores any won cards in levelUpCards and starts PlayTraining, which
 * counts up the bars. Replies and animations may outlast the panel, the list or the widget, so the
 * callbacks test their references before using them.
 */
#include "cards/filter/ModalCardList.h"
#include "cards/hookins/HookInHero.h"
#include "cards/widget/GUICard.h"
#include "engine/ui/Label.h"
#include "foundation/look/GameConfig.h"
#include "foundation/sound/SoundConfig.h"
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBox.h"
#include "gui/boxes/PopupAnimText.h"
#include "gui/counters/GUILevelBar.h"
#include "net/connector/VaneConnector.h"
#include "screens/collection/PanelInventory.h"
#include "screens/shared/PanelRewardOverlay.h"
#include "state/campaign/ConsumeConsumable.h"
#include "state/cards/HeroCard.h"
#include "state/cards/ServerHero.h"
#include "state/crafting/ServerRecipes.h"
#include "state/hub/GameManager.h"

#include <utility>

using Quillvane::GameManager;

namespace {

constexpr float Volume = 0.8F;
// Heights above the middle of the hero's card. They differ, so that the texts don't overlap.
constexpr float HeightOfRenown = -84, HeightOfLevelUp = 160, HeightOfRenownUp = 330;
// Seconds until the texts are gone: then the won cards are shown.
constexpr float WordsTime = 1.5F;
constexpr double RenownDelay = 0.5;  // seconds by which the renown bar starts after the experience bar

// Without recipes this is false: the potion is then offered as training, and the check for wounds
// is passed over.
bool IsForInjuries(const ServerCard& card) {
    const ServerRecipes* recipes = GameManager::Recipes();
    return recipes && card.CardID == recipes->BaseCardPotionHeal;
}

// The list of heroes stays open after the last copy is used, so the player may tap once more.
void TellThatNoneIsLeft(const ServerCard& card, const char* where) {
    engine::LogInfo(where);
    MessageBox::Instance->Show(card.Name, "You have none left.", true);
}

std::string ConsumeModalCardsText(const ServerCard& card) {
    return "<line-height=100><size=+20><smallcaps>" + card.Name + " (x " + std::to_string(card.Number) +
           "):</smallcaps></size>\n" + card.Text;
}

// Shows a text at the card's middle or `height` above it, over the list of heroes, which takes it along when
// it closes.
void PopUp(const engine::Ref<engine::Object>& source, const GUICard& card, const std::string& text,
           float height = 0) {
    if (!source) return;
    engine::Object& shown = engine::Copy(*source, &ModalCardList::Instance->Host());
    shown.Transform().SetLocalScale(1);
    shown.Transform().SetPosition(card.Host().Transform().Position());
    // Added after SetPosition, so that the height counts from the card's middle; in the other
    // order the position would overwrite it. At -84 the renown text lies below the middle, at 160
    // the level text lies above it.
    shown.Rect()->SetAnchoredPosition(shown.Rect()->AnchoredPosition() + glm::vec2(0, height));
    shown.Get<PopupAnimText>()->Init(text, "");
}

// Null if the list is closed, or if the widget shows another hero by now.
HookInHero* HookInOf(const engine::Ref<GUICard>& card, const ServerCard& hero) {
    // Compares addresses, not hero IDs: the widget must still hold the very card object that the
    // caller started with.
    if (!card || card->Card.get() != &hero) return nullptr;
    auto* hookIn = card->GetHookIn<HookInHero>();
    return hookIn && hookIn->Host().IsActiveInTree() ? hookIn : nullptr;
}

}  // namespace

void PanelInventory::ConsumeConsumable(const CardPointer& card) {
    if (card->Number < 1) return TellThatNoneIsLeft(*card, "NO CONSUMABLE AVAILABLE");
    if (!card->HasMod("hero")) {
        const auto done = [self = engine::Ref(*this)](VanePackage&) {
            if (self) self->ConsumeSuccess();
        };
        // The leading :: picks the free function; without it the name would mean this method.
        return ::ConsumeConsumable(card->CardID, done);
    }
    // Remembered for ShowCopiesLeft. If the player has opened the list for another potion before a
    // reply comes, the late reply must not replace that potion's text.
    _consumable = card;
    ModalCardList::Offer offer;
    offer.Cards = MakeHeroCards();
    offer.Title = IsForInjuries(*card) ? "Heal Hero" : "Train Hero";
    offer.Text = ConsumeModalCardsText(*card);
    offer.CardSelected = [this, card](GUICard* hero) {
        if (hero) ConsumableOnHero(card, *hero);
    };
    offer.RefreshCard = [this](ListItem& item) { MarkInjuries(item); };
    offer.NoCardsMessage = "There are no available heroes.";
    ModalCardList::Instance->ShowClickSingleCard(offer);
}

void PanelInventory::ConsumableOnHero(const CardPointer& consumable, GUICard& card) {
    if (consumable->Number < 1)
        return TellThatNoneIsLeft(*consumable, "SELECT HERO CARD: No consumable cards left");
    const auto hero = std::dynamic_pointer_cast<HeroCard>(card.Card);
    if (!hero) return;
    engine::LogInfo("SELECT HERO CARD " + hero->Name);
    // Refused before any request is sent, so the potion isn't spent on a hero without wounds.
    if (IsForInjuries(*consumable) && hero->Hero->Injuries == 0)
        return MessageBox::Instance->Show(
            consumable->Name, hero->Name + " has no wounds. Keep the potion for a hero who has some.", true);
    if (HookInHero* hookIn = HookInOf(card, *hero)) hookIn->StartGlow();
    // Passed twice below, with reply.Error telling the outcomes apart. The glow goes on and the
    // number of copies is redrawn either way, since a refusal may give the copy back. Only a reply
    // without an error trains the hero.
    const auto answered = [self = engine::Ref(*this), shown = engine::Ref(card), hero,
                           consumable](VanePackage& reply) {
        if (HookInHero* hookIn = HookInOf(shown, *hero)) hookIn->ContinueGlow();
        if (reply.Error) VaneConnector::ShowError(reply);
        if (!self) return;
        self->ShowCopiesLeft(*consumable);
        if (!reply.Error) self->Train(shown, hero, reply.ResponseJSON["heroXP"]);
    };
    ::ConsumeConsumable(consumable->CardID, answered, answered, hero->Hero->HeroID);
}

void PanelInventory::ConsumeSuccess() const { CardList->RefreshItems(); }

void PanelInventory::ShowCopiesLeft(const ServerCard& consumable) const {
    ConsumeSuccess();
    if (_consumable.get() == &consumable)
        ModalCardList::Instance->LabelText->SetText(ConsumeModalCardsText(consumable));
}

// ---- what a hero learns -----------------------------------------------------------------------------------

void PanelInventory::Train(const engine::Ref<GUICard>& card, const HeroPointer& hero,
                           const engine::Json& learned) {
    if (!learned) return;
    if (learned.Has("levelcards")) {
        const CardPointers won = JSONSerializable::ListFromJSON<ServerCard>(learned["levelcards"]);
        // Appended, not replaced: a second potion for the same hero may be answered before the
        // first one's cards are shown.
        CardPointers& waiting = levelUpCards[hero->Hero->HeroID];
        waiting.insert(waiting.end(), won.begin(), won.end());
        engine::LogInfo("LEVELCARDS LOADED: " + std::to_string(won.size()));
    }
    std::vector<Gain> gains;
    // Experience goes first, so that renown comes second in PlayTraining and waits for
    // RenownDelay. If only "xp2" came, renown is first and starts at once. The values are a start
    // and a gain: [120, 50] makes the bar count from 120 to 170 under the text "+50".
    for (const bool isRenown : {false, true})
        if (const engine::Json gain = learned[isRenown ? "xp2" : "xp"])
            gains.push_back({isRenown, gain[0].Int(), gain[1].Int()});
    StartRoutine(PlayTraining(card, hero, std::move(gains)));
}

// The parameters are taken by value because the routine lives on across its waits after Train has
// returned; references to Train's locals would dangle.
engine::Routine PanelInventory::PlayTraining(engine::Ref<GUICard> card, HeroPointer hero,
                                             std::vector<Gain> gains) {
    for (size_t i = 0; i < gains.size(); ++i) {
        if (i > 0) co_await engine::Seconds(RenownDelay);
        HookInHero* hookIn = HookInOf(card, *hero);
        if (!hookIn) break;
        Count(*card, *hookIn, gains[i]);
    }
    // The bars only count while they are visible. If the list was closed early, the won cards are shown here.
    co_await engine::Until([card, shown = hero.get()] { return !HookInOf(card, *shown); });
    // Shows nothing if a finished bar has already taken the cards.
    ShowWonCards(hero->Hero->HeroID, {}, 0);
}

void PanelInventory::ShowWonCards(int32_t hero, const engine::Ref<engine::Object>& origin, double delay) {
    // Takes the cards out and leaves an empty list. Both bars and PlayTraining may come here for
    // the same training: the first gets the cards, and later ones return at the next line.
    const CardPointers won = std::exchange(levelUpCards[hero], {});
    if (won.empty()) return;
    // Run by the overlay, which also lies over the next screen: the player may have left the inventory by
    // then.
    PanelRewardOverlay::Instance->CallLater(delay, [won, origin] {
        PanelRewardOverlay& overlay = *PanelRewardOverlay::Instance;
        // The origin is tested when the delay is over, not when the call was made. The list may
        // have closed in between, and then the cards come from the overlay itself.
        overlay.ShowCards(won, origin && origin->IsActiveInTree() ? *origin : overlay.Host());
    });
}

void PanelInventory::Count(GUICard& card, const HookInHero& hookIn, const Gain& gain) {
    const auto finished = [self = engine::Ref(*this), shown = engine::Ref(card)] {
        if (self && shown) self->ConsumeOnHeroFinished(*shown);
    };
    const auto risen = [shown = engine::Ref(card), isRenown = gain.IsRenown](int) {
        if (shown) isRenown ? ConsumeOnHeroRenownUp(*shown) : ConsumeOnHeroLevelUp(*shown);
    };
    (gain.IsRenown ? hookIn.SliderRenown : hookIn.SliderXP)
        ->Count(gain.Before, gain.Before + gain.Won, finished, risen);
    const GameConfig& look = *GameConfig::Instance;
    PopUp(gain.IsRenown ? look.PopupRenown : look.PopupXP, card, "+" + Util::ToGUI(gain.Won),
          gain.IsRenown ? HeightOfRenown : 0);
    SoundConfig::Play(&SoundConfig::XPSound, Volume);
}

void PanelInventory::ConsumeOnHeroLevelUp(const GUICard& card) {
    engine::LogInfo("LEVEL UP!");
    PopUp(GameConfig::Instance->PopupLevelUp, card, "Level\nUp!", HeightOfLevelUp);
    SoundConfig::Play(&SoundConfig::LevelUpSound, Volume);
}

void PanelInventory::ConsumeOnHeroRenownUp(const GUICard& card) {
    engine::LogInfo("RENOWN UP!");
    PopUp(GameConfig::Instance->PopupLevelUp, card, "Renown\nIncrease!", HeightOfRenownUp);
    SoundConfig::Play(&SoundConfig::LevelUpSound, Volume);
}

void PanelInventory::ConsumeOnHeroFinished(GUICard& card) {
    const auto hero = std::dynamic_pointer_cast<HeroCard>(card.Card);
    if (!hero) return;
    ShowWonCards(hero->Hero->HeroID, card.Host(), WordsTime);
    if (HookInHero* hookIn = HookInOf(card, *hero)) hookIn->ShowStrength();
    card.SetGlowing(false);
}
