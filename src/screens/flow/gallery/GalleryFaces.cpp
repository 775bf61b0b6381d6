/*
 * Shows cards of many kinds in a list, and the chosen one in several sizes. The first showing
 * waits for the content and then asks the server for its standard cards. Fill adds the kinds made
 * here and builds _cards, which the buttons then work on. The list, the boxes and the large cards
 * share the same card objects, so a change to a card has to be followed by drawing it again.
 */
#include "screens/flow/gallery/GalleryFaces.h"

#include "cards/filter/ModalCardFilterBox.h"
#include "cards/filter/ModalCardList.h"
#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/net/Http.h"
#include "engine/ui/Label.h"
#include "foundation/look/CardConfig.h"
#include "gui/lists/ScrollInfinite.h"
#include "net/connector/VaneConnector.h"
#include "screens/flow/gallery/GalleryContent.h"
#include "state/cards/HeroCard.h"
#include "state/store/ServerIAPProduct.h"

#include <fmt/format.h>

#include <algorithm>

AUTHORED(GalleryFaces, GUIScreen, List, Places, Answer, SwitchUpgraded, PickCard, CastCard, ChooseTags);

namespace {

// Kinds that are not in the catalogue: rewards, states and empty places.
struct Kind {
    DetailedCardType Type;
    const char* Name = "";
    const char* Text = "";
    const char* Image = "";
    CardSubType SubType = CardSubType::NA;
    // MakeCard puts Amount into TextNumberValue. Number is 1 unless a row says otherwise, as the
    // second empty equipment does with 0.
    int Amount = 0, Number = 1;
};
using enum DetailedCardType;
// The values go by position, so a row that needs only an amount still has to fill the texts and
// the subtype before it.
constexpr Kind Kinds[] = {
    {Gems, "Pouch of Gems", "", "", CardSubType::NA, 120},
    {Gold, "", "", "", CardSubType::NA, 800},
    {GoldCounter},
    {WarToken, "", "", "", CardSubType::NA, 40},
    {Merchant},
    {Crate, "Iron-bound Crate", "", "crate_iron"},
    {Pack, "", "cp"},
    {Pack, "", "cp2"},
    {Pack, "", "eq"},
    {Pack, "", "eqx5"},
    {AbilityUpgrade, "Second Breath", "Move 3 more tiles this turn.", "default", CardSubType::Ability},
    {Revenge, "Last Word", "Hit whoever hit you.", "default", CardSubType::Revenge},
    {Special, "Burning", "Takes fire damage at the end of its turn.", "default", CardSubType::Special},
    {Innate, "Born to It", "+1 damage with the first attack of each turn."},
    {WarEffect, "Siege Weather", "All heroes lose 1 move while it rains."},
    {Text, "", "No card yet"},
    {EquipmentEmpty, "", "Weapon"},
    {EquipmentEmpty, "", "Armor", "", CardSubType::NA, 0, 0},
    {WarAlly},
    {WarBanner},
    {WarLandmark},
    {WarLevel},
};
// These are raw strings: the \n in a name reaches the JSON parser as two characters, and the
// parser makes the line break.
constexpr const char* Products[] = {
    R"({"ID":1,"name":"Pouch of Gems","t":"gems","i":"gems_pouch","is":{"gems":100}})",
    R"({"ID":2,"name":"Thirty Days\nof Gems","t":"gemsTime","i":"gems_chest","is":{"gems":300,"gemsDay":20}})",
    R"({"ID":3,"name":"Premium","t":"premium","i":"promotion"})",
    R"({"ID":4,"name":"Climber's Chest","t":"progress","i":"gems_hoard"})",
    R"({"ID":5,"name":"Wayfarer's Pack","t":"starter","i":"starter"})",
};

std::shared_ptr<ServerCard> MakeCard(const Kind& kind) {
    auto card = std::make_shared<ServerCard>(kind.Type);
    card->Name = kind.Name;
    card->Text = kind.Text;
    card->Image = kind.Image;
    card->SubType = kind.SubType;
    // The type is tested before the subtype, because the innate and war rows have no subtype and
    // would otherwise end as NA. "Burning" becomes an ability through its subtype, while the crate
    // stays NA.
    card->MainType = kind.Type == Innate               ? CardMainType::Innate
                     : kind.Type == WarEffect          ? CardMainType::War
                     : kind.SubType != CardSubType::NA ? CardMainType::Ability
                                                       : CardMainType::NA;
    card->Class = HeroClass::All;
    card->TextNumberValue = kind.Amount;
    card->Number = kind.Number;
    return card;
}

void AddOtherKinds(RecordList<ServerCard>& cards) {
    for (const char* hero : {"archer", "fighter", "mage", "priest", "rogue"}) {
        // Doubled braces stand for single ones in the result, and {0} puts the hero's name in
        // twice, as "m" and as "hc".
        auto card = std::make_shared<HeroCard>(engine::Json::Parse(fmt::format(
            R"({{"ID":11,"n":"Osric Vane","ns":"Osric","m":"{0}","hc":"{0}","l":3,"stats":"140|10|2|3|2|14|0|3|3|2"}})",
            hero)));
        cards.push_back(std::move(card));
    }
    for (const Kind& kind : Kinds) cards.push_back(MakeCard(kind));
    for (const char* product : Products)
        cards.push_back(std::make_shared<ServerIAPProduct>(engine::Json::Parse(product)));
}

}  // namespace

void GalleryFaces::OnShowPre() {
    // The flag is set before the waiting starts, so showing the screen again meanwhile does not
    // ask or fill a second time.
    if (std::exchange(_asked, true)) return;
    List->ClickItemHandler = [this](ListItem& item) { ShowLarge(item.BackingObject.As<ServerCard>()); };
    WhenContentIsLoaded(*this, [this] { LoadCatalogue(); });
}

void GalleryFaces::LoadCatalogue() {
    engine::HttpRequest request;
    request.Url = VaneConnector::OverrideAddress + "/data/rules.json";
    // The reply may come after the screen is gone, so the callback holds a Ref and tests it before
    // use.
    engine::HttpClient::Shared().Send(
        std::move(request), [self = engine::Ref(this)](engine::HttpReply& reply) {
            if (!self) return;
            if (reply.IsSuccess())
                ServerCard::ReadStandardCards(engine::Json::Parse(reply.Body)["cards_std"]);
            else
                self->Answer->SetText("The game server doesn't answer: its cards are missing.");
            // Runs after a failure too, so the kinds made here show even without the server.
            self->Fill();
        });
}

void GalleryFaces::Fill() {
    for (const auto& [id, card] : ServerCard::StandardCards) {
        // Copies each card, so that the switches set on this screen do not change the shared
        // catalogue.
        _cards.push_back(std::make_shared<ServerCard>(*card, true));
        _cards.back()->NumberUpgraded = 1;
    }
    AddOtherKinds(_cards);
    List->SetList(MakeListObjects(_cards));
    // The list is never empty here, because AddOtherKinds adds its cards even when the catalogue
    // has none.
    ShowLarge(_cards.front());
}

void GalleryFaces::SwitchUpgraded() {
    _upgraded = !_upgraded;
    // The flag alone draws nothing, so the list and the large cards are both drawn again below,
    // the large ones with the card they already hold.
    for (const auto& card : _cards) card->ShowUpgradedIfAny = _upgraded;
    List->ReloadAllItems();
    for (const auto& card : _large) card->SetDisplayObject(card->Card, 0, 0);
}

void GalleryFaces::PickCard() {
    ModalCardList::Instance->ShowSelectSingleCard(
        {.Cards = _cards,
         .Title = "Choose a card",
         .Text = "It shows in all sizes then.",
         .CardSelected = [this](GUICard* card) { ShowLarge(card->Card); }});
}

void GalleryFaces::CastCard() {
    ModalCardList& box = *ModalCardList::Instance;
    // Offers the first three cards, or fewer if there are fewer. Before Fill has run, both ends of
    // the range are the same and the box gets none.
    box.ShowCastSingleCard({.Cards = {_cards.begin(), _cards.begin() + std::min<long>(3, std::ssize(_cards))},
                            .Title = "Cast a card",
                            .CardSelected = [this](GUICard* card) { ShowLarge(card->Card); }});
    // Changes the box that is already open, so it has to follow the call that shows it.
    box.EnableLowerPanel("Only one of them can be cast.", "The others come again.", "Cast none", true);
}

void GalleryFaces::ChooseTags() {
    ModalCardFilterBox::Instance->Show([this] {
        const auto& tags = ModalCardFilterBox::Instance->CurrentFilters;
        RecordList<ServerCard> cards;
        // Starts from the full list each time, so taking a tag away brings its cards back.
        for (const auto& card : _cards) {
            // The tags have to be worked out before the question below.
            card->InitFilterTags();
            // One matching tag is enough: with two chosen, a card that has either is listed.
            // Without a tag, the whole list shows.
            if (tags.empty() ||
                std::ranges::any_of(tags, [&](auto tag) { return card->HasCardFilterTag(tag); }))
                cards.push_back(card);
        }
        List->SetList(MakeListObjects(cards));
    });
}

void GalleryFaces::ShowLarge(const std::shared_ptr<ServerCard>& card) {
    // The large cards are made on the first call, one for each place and as wide as it. Later
    // calls only give them another card.
    if (_large.empty())
        for (const auto& place : Places)
            _large.emplace_back(GUICard::InstantiateCardOnObjectAndInit(
                *CardConfig::Instance->CardTemplateBase, *place, place->Rect()->Size().x, card, 0, {}, {}));
    for (const auto& shown : _large) shown->SetDisplayObject(card, 0, 0);
}
