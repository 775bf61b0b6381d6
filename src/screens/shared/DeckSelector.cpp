#include "screens/shared/DeckSelector.h"

#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/core/Prototype.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/records/HashFunction.h"
#include "foundation/sound/SoundConfig.h"
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBox.h"
#include "gui/counters/InfoBarCampaign.h"
#include "gui/elements/Switch.h"
#include "gui/follow/GUILookAndStretch.h"
#include "gui/screens/GUIScreen.h"
#include "screens/shared/DeckSelectDragPage.h"
#include "screens/shared/DeckSelectItem.h"
#include "screens/shared/Offers.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/hub/GameManager.h"
#include "state/rules/ServerRules.h"

#include <algorithm>

AUTHORED(DeckSelector, Component, ManageEnabled, DisableSaving, OnlyValidActive, ShowIconNA, AllowBuyPage,
         RequireClass, DeckSelectTemplate, Columns, EntrySize, Animator, SoundChangePage, ButtonPageLeft,
         ButtonPageRight, AreaDragLeft, AreaDragRight, PageIndicator, PageIndicatorActive,
         PageIndicatorInactive, PanelBuyExtraPage, ButtonBuyExtraPageGems, PanelHelpText, DragArrow,
         DragArrowCircle, DragArrowAnchorLeft, DragArrowAnchorRight, ClickDeckPage, ClickBuyExtraPage);

using Quillvane::GameManager;

int DeckSelector::_currentDeckPage = 0;

namespace {

constexpr int32_t TiltSeed = 85456;

const std::vector<int32_t>& PagePrices() { return GameManager::Rules()->DeckPagesCost; }

}  // namespace

// ---- the entries ------------------------------------------------------------------------------------------

void DeckSelector::Init(DeckCallback clickDeck) {
    _clickDeckCallback = std::move(clickDeck);
    GameManager::Campaign()->ServerDeckUpdated.Remove(this);
    GameManager::Campaign()->ServerDeckUpdated.Add(this, [this] {
        if (Host().IsActiveInTree()) UpdateDecks();
    });
    EndManaging();
    Decks.clear();
    for (engine::Object* child : Host().Children()) engine::Destroy(*child);

    const XXHash hash(TiltSeed);
    const int rows = (DecksOfAPage + Columns - 1) / Columns;
    for (int i = 0; i < DecksOfAPage; ++i) {
        engine::Object& made = engine::Copy(DeckSelectTemplate->Host(), &Host(), engine::Keep::Local);
        const glm::vec2 fromMiddle(static_cast<float>(i % Columns) - static_cast<float>(Columns - 1) / 2,
                                   static_cast<float>(rows - 1) / 2 - static_cast<float>(i / Columns));
        made.Rect()->SetAnchoredPosition(fromMiddle * EntrySize);
        DeckSelectItem& entry = *made.Get<DeckSelectItem>();
        entry.ParentDeckSelector = *this;
        entry.Init(hash, i + 1, [this](DeckSelectItem& clicked) { _clickDeckCallback(clicked); });
        entry.FormatForBigSelect();
        Decks.emplace_back(entry);
    }
}

void DeckSelector::UpdateDecks() {
    RefreshDeckPageButtons();
    int32_t deckID = DecksOfAPage * _currentDeckPage;
    for (const auto& entry : Decks) FillEntry(*entry, ++deckID);
    if (_deleteMode) EnableDeletemode(true);  // marks the decks that can be cleared now
}

void DeckSelector::FillEntry(DeckSelectItem& entry, int32_t deckID) {
    const ServerCampaign& campaign = *GameManager::Campaign();
    const bool locked = deckID > campaign.DecksAvailable;
    const auto deck = locked ? nullptr : campaign.Decks.Get(deckID);
    entry.ShowIconNA = ShowIconNA;
    entry.Active = !OnlyValidActive || (deck && Qualifies(*deck));
    if (deck && DisableSaving && deck->Saving) entry.Active = false;
    entry.SetDeck(deck, deckID, locked);
}

bool DeckSelector::Qualifies(const ServerDeck& deck) const {
    const auto has = [&deck](HeroClass hero) { return deck.Classes.Has(hero); };
    return deck.Valid && deck.HeroReqLevel() >= RequireLevel &&
           (RequireHeroID <= 0 || deck.HasHero(RequireHeroID)) &&
           (MostHeroes < 1 || std::ssize(deck.Heroes) <= MostHeroes) &&
           std::ranges::all_of(RequireClass, has) && std::ranges::none_of(RequireNoClass, has) &&
           (RequireDeckSize < 1 || deck.CardCount >= RequireDeckSize);
}

// ---- the pages --------------------------------------------------------------------------------------------

void DeckSelector::ClickDeckPage(int pageMod) {
    _currentDeckPage += pageMod;
    if (Animator) {
        Animator->SetTrigger("Shake");
        SoundConfig::PlayGUISound({{.SoundClip = SoundChangePage, .Volume = 0.6F}});
    }
    UpdateDecks();
    AnchorDragArrow();
}

void DeckSelector::RefreshDeckPageButtons() {
    const ServerCampaign& campaign = *GameManager::Campaign();
    const int prices = static_cast<int>(PagePrices().size());
    const bool buyable = AllowBuyPage && campaign.DeckPages < prices;
    const int last = campaign.IsPremium ? std::min(campaign.DeckPages + (AllowBuyPage ? 1 : 0), prices) : 0;
    _currentDeckPage = std::clamp(_currentDeckPage, 0, std::max(last, 0));

    engine::LogInfo(fmt::format("DRAG LEFT: cur={} max={} allow={}", _currentDeckPage, last, buyable));
    Switch(ButtonPageLeft, _currentDeckPage > 0);
    Switch(ButtonPageRight, _currentDeckPage < last);
    if (AreaDragLeft) AreaDragLeft->CanBeDragged = _currentDeckPage > 0;
    if (AreaDragRight)  // no deck is dragged onto a page that is for sale
        AreaDragRight->CanBeDragged = _currentDeckPage < last - (buyable ? 1 : 0);
    ShowPageDots(last);
    ShowPurchase();
}

void DeckSelector::ShowPageDots(int last) {
    if (!PageIndicator) return;
    PageIndicator->SetActive(last > 0);
    int page = -1;  // the first picture is the indicator's own
    for (engine::Image* dot : PageIndicator->GetAllBelow<engine::Image>(engine::Parts::All)) {
        if (page >= 0) {
            dot->Host().SetActive(page <= last);
            dot->SetColor(page == _currentDeckPage ? PageIndicatorActive : PageIndicatorInactive);
        }
        ++page;
    }
}

// ---- a page for sale --------------------------------------------------------------------------------------

void DeckSelector::ShowPurchase() {
    if (!PanelBuyExtraPage) return;
    const bool forSale = _currentDeckPage > GameManager::Campaign()->DeckPages;
    PanelBuyExtraPage->SetActive(forSale);
    Switch(PanelHelpText, !forSale);
    if (forSale)
        ButtonBuyExtraPageGems->SetText(
            Util::ToGUI(PagePrices().at(static_cast<size_t>(_currentDeckPage) - 1)));
    // UpdateDecks also runs while another screen shows, which decides itself about the bar.
    if (!InfoBarCampaign::Instance || Host().GetAbove<GUIScreen>() != GUIScreen::CurrentActiveScreen())
        return;
    if (forSale)
        InfoBarCampaign::Instance->Show();
    else
        InfoBarCampaign::Instance->Hide();
}

void DeckSelector::ClickBuyExtraPage() {
    const ServerCampaign& campaign = *GameManager::Campaign();
    if (_currentDeckPage <= campaign.DeckPages) return;
    const int32_t price = PagePrices().at(static_cast<size_t>(_currentDeckPage) - 1);
    if (campaign.Gold2 < price) {
        if (!Offers::Instance().SellGems(price - campaign.Gold2))
            MessageBox::Instance->Show("Short on Gems!", "You cannot afford to buy this page.", true);
        return;
    }
    const PackagePointer package = VanePackage::Make("play", OrderKind::Payment);
    package->AddValue("a", "deck");
    package->AddValue("deckAction", "buyPage");
    package->AddShownPrice(price);
    package->SyncLockKey = "buyDeckPage";
    package->CallbackSuccess = [self = engine::Ref(*this)](VanePackage&) {
        if (self) self->PageBought();
    };
    GameManager::Instance->Payments.Send(package);
}

void DeckSelector::PageBought() {
    UpdateDecks();
    if (InfoBarCampaign::Instance) InfoBarCampaign::Instance->UpdateCounters();
}
