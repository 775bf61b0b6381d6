/*
 * Fills the box that previews what a crate or pack may hold. Show checks the card and starts the
 * Open routine, which a frame later clears what the last visit left and picks one of three
 * layouts: a crate with a slot for each group of its contents, a crate drawn like a pack, or a
 * pack from the rules with its rates. The layouts share the same scene objects, so they rely on
 * HideAll having run and switch on only what they need. Closing the box stops the routine and
 * destroys the slots.
 */
#include "screens/campaign/ModalCrateContent.h"

#include "cards/lists/GUICardRotator.h"
#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "foundation/look/CardConfig.h"
#include "foundation/look/EffectConfig.h"
#include "foundation/records/HashFunction.h"
#include "foundation/sound/AudioUtil.h"
#include "foundation/text/UtilString.h"
#include "screens/campaign/CampaignMapAreaBox.h"
#include "state/campaign/ServerArea.h"
#include "state/cards/ServerCardCrate.h"
#include "state/crafting/ServerRecipes.h"
#include "state/hub/GameManager.h"
#include "state/rules/PackInfo.h"
#include "state/rules/ServerRules.h"

#include <algorithm>

AUTHORED(ModalCrateContent, GUIElement, SoundShow, SlotTemplate, SlotsContainer, TitleLabel, TitleImage,
         Message, Background, TitlePackLabel, SubTitlePackLabel, MessagePack, MessagePackCustom,
         CardListRotate, RatesInfoLabel, RatesLabels, OnBack);

engine::Ref<ModalCrateContent> ModalCrateContent::Instance;

namespace {

constexpr float CardWidth = 310, MostTiltOfCard = 4;
constexpr int32_t TiltSeed = 237239, TiltsOfSlot = 25;
constexpr size_t MostInOneRow = 6;

// An empty text hides the label's parent.
void ShowBox(const engine::Ref<engine::Label>& label, const std::string& text) {
    label->SetText(text);
    label->Host().Parent()->SetActive(!text.empty());
}

// Looks the pack up by the card's Text, or by "cp" if that is empty. Null means that there are no
// rules or that they list no such pack.
std::shared_ptr<PackInfo> PackOf(const ServerCard& card) {
    const ServerRules* rules = Quillvane::GameManager::Rules();
    if (!rules) return nullptr;
    const auto found = rules->PackInfo.find(card.Text.empty() ? "cp" : card.Text);
    return found == rules->PackInfo.end() ? nullptr : found->second;
}

// Whether the player is looking at the reward of a clan quest.
bool IsRewardOfClan() {
    const CampaignMapAreaBox* box = CampaignMapAreaBox::Instance.Get();
    return box && box->IsVisible() && box->Area && box->Area->Type == ServerArea::AreaType::Clan;
}

// A multiplier above 1 wins over the number of cards: 3 gives "Get 3 from:" even for a single
// card. With a multiplier of 1, two cards give "One of:" and one card gives no title, the case in
// which AddSlot hides it.
std::string SlotTitle(const ServerCardCrate& crate, size_t cards) {
    if (crate.SlotMultiplier > 1) return "Get " + std::to_string(crate.SlotMultiplier) + " from:";
    return cards > 1 ? "One of:" : "";
}

// Such as "Guaranteed Rare every 15 packs, Epic every 60 packs."
std::string Streaks(const PackInfo& pack) {
    std::string streaks;
    for (const auto& [rarity, packs] : pack.Streaks) {
        // A rarity that the enum does not know is left out of the sentence. The first known one
        // still gets "Guaranteed", because the text is empty until then.
        const auto known = engine::EnumFromText(rarity, RarityType::None);
        if (known == RarityType::None) continue;
        streaks += (streaks.empty() ? "Guaranteed " : ", ") + engine::EnumName(known) + " every " +
                   std::to_string(packs) + " packs";
    }
    // No streaks means no full stop either, so that ShowBox gets an empty text and hides the box.
    return streaks.empty() ? "" : streaks + ".";
}

// Writes the number of copies and the odds below the card.
void ShowAmount(const GUICard& widget) {
    const ServerCard& card = *widget.Card;
    const bool isSingle = card.NumberString.empty() || card.NumberString == "1";
    // One copy without odds leaves the label as the card set it up.
    if (isSingle && card.Odds <= 0) return;
    engine::Label& label = *widget.NumberDeck;
    // Money keeps the label's own text and layout; only the odds are added to it.
    if (card.MainType != CardMainType::Money) {
        label.Host().Rect()->SetPivot({0.5F, 1});
        label.Host().Transform().SetLocalPosition({0, -372.9F, 0});
        label.SetAutoSize(false);
        label.SetFontSize(96);
        // A single copy gets a blank first line, so the odds stand on the second line, as they do
        // below a number.
        label.SetText(isSingle ? " " : card.NumberString);
        label.SetAcross(engine::TextAcross::Center);
        label.SetDown(engine::TextDown::Top);
        label.SetLineSpacing(-20.6F);
        label.Host().SetActive(true);
    }
    if (card.Odds > 0) label.SetText(label.Text() + fmt::format("\n<size=-50><#B0A89C>{}%", card.Odds));
}

void AddCard(engine::Object& row, const std::shared_ptr<ServerCard>& card, float tilt) {
    GUICard& widget = *GUICard::InstantiateCardOnObjectAndInit(*CardConfig::Instance->CardTemplateBase, row,
                                                               CardWidth, card, 0, {}, {});
    widget.SetWidth(CardWidth);
    widget.ButtonEnabled(false);
    widget.Content->Transform().SetAngles({0, 0, tilt});
    ShowAmount(widget);
}

// Shrinks the widget until it fits into its parent.
void FitIntoParent(engine::Object& widget) {
    // The slots were added just now, so the sizes read below need a fresh layout.
    engine::Layout::Now(widget);
    const glm::vec2 room = widget.Parent()->Rect()->Size(), size = widget.Rect()->Size();
    if (size.x <= 0 || size.y <= 0) return;
    // A widget of 1600 x 500 in a room of 1200 x 600 gives 0.75 and 1.2, so it is scaled to 0.75.
    // The 1 in the list keeps a small widget from growing.
    widget.Transform().SetLocalScale(std::min({1.0F, room.x / size.x, room.y / size.y}));
}

}  // namespace

void ModalCrateContent::Show(const CardPointer& card) {
    AudioUtil::PlayClip2D(SoundShow, 1);
    // Open dereferences the same lookup, so a card without a listed pack must not get past this
    // line. Crates carry their own contents and need no pack.
    if (card->Type != ServerCard::CardType::Crate && !PackOf(*card)) return;
    // Show may be called again before the last Open has run; only the newest card may fill the
    // box.
    _opening.Stop();
    _opening = engine::StartRoutineFor(*this, Open(card));
}

// Takes the pointer by value: the routine goes on after its caller has returned, and a reference
// could dangle by then.
engine::Routine ModalCrateContent::Open(CardPointer card) {
    co_await engine::NextFrame();  // until the tap that opens the box is over
    Host().SetActive(true);
    FadeIn(true);
    HideAll();
    // Null if a card of type Crate is not a ServerCardCrate; ShowCrate then shows the name and
    // picture, but no slots.
    const auto* crate = dynamic_cast<const ServerCardCrate*>(card.get());
    if (card->Type != ServerCard::CardType::Crate)
        ShowPack(*PackOf(*card));
    else if (crate && crate->ShowAsPack)
        ShowAsPack(*crate);
    else
        ShowCrate(*card, crate);
}

// Clears the parts of all three layouts, since a pack may follow a crate.
void ModalCrateContent::HideAll() {
    for (const Part& part : {SlotsContainer, Background}) part->SetActive(false);
    for (const LabelPart& label :
         {TitleLabel, TitlePackLabel, MessagePack, MessagePackCustom, RatesInfoLabel})
        label->Host().Parent()->SetActive(false);
    TitleImage->Host().SetActive(false);
    CardListRotate->Host().SetActive(false);
    Message->Host().SetActive(false);
}

void ModalCrateContent::OnBack() {
    engine::LogInfo("MODAL CRATE CONTENT BACK");
    Hide();
}

void ModalCrateContent::OnHide() {
    // Open switches the box on after its wait, so a routine left running could bring a closed box
    // back.
    _opening.Stop();
    for (engine::Object* slot : SlotsContainer->Children()) engine::Destroy(*slot);
}

// ---- a crate ----------------------------------------------------------------------------------------------

void ModalCrateContent::ShowCrate(const ServerCard& card, const ServerCardCrate* crate) {
    // OnHide clears the slots too, but Show may be called for another crate while the box is still
    // open.
    for (engine::Object* slot : SlotsContainer->Children()) engine::Destroy(*slot);
    SlotsContainer->SetActive(true);
    ShowBox(TitleLabel, card.Name);
    TitleImage->SetSprite(EffectConfig::GetEquipmentSprite(card.Image));
    TitleImage->Host().SetActive(true);
    Message->Host().SetActive(IsRewardOfClan());
    Message->SetText(
        "Co-operate with your clan to fill the Victory Bar and all participating clan members will receive "
        "this Quest Reward!");
    if (!crate) return;
    for (size_t slot = 0; slot < crate->Contents.size(); ++slot) AddSlot(*crate, static_cast<int32_t>(slot));
    FitIntoParent(*SlotsContainer);
}

void ModalCrateContent::AddSlot(const ServerCardCrate& crate, int32_t slot) {
    RecordList<ServerCard> cards = crate.Contents[static_cast<size_t>(slot)];
    // The sort is stable, so cards of equal rarity keep the order in which the crate lists them.
    std::ranges::stable_sort(
        cards, [](const auto& a, const auto& b) { return ServerCard::CompareByRarity(*a, *b) < 0; });
    engine::Object& box = engine::Copy(*SlotTemplate, SlotsContainer.Get());
    engine::Object& title = *box.Find("CrateBackImage/Title");
    title.SetActive(crate.SlotMultiplier > 1 || cards.size() > 1);
    title.Get<engine::Label>()->SetText(SlotTitle(crate, cards.size()));
    if (slot == 0) box.Find("CrateBackImage/Plus")->SetActive(false);

    // The tilts come from a hash with a fixed seed, so a card looks the same on each visit. Slots
    // are 25 numbers apart: card 3 of slot 2 uses number 53.
    static const XXHash tilts(TiltSeed);
    // Up to six cards share one row. Above that the upper row takes the odd card: 7 are split into
    // 4 and 3.
    const size_t upper = cards.size() > MostInOneRow ? (cards.size() + 1) / 2 : cards.size();
    engine::Object& lowerRow = *box.Find("LowerCards");
    lowerRow.SetActive(upper < cards.size());
    for (size_t i = 0; i < cards.size(); ++i)
        AddCard(i < upper ? *box.Find("Cards") : lowerRow, cards[i],
                tilts.Range(-MostTiltOfCard, MostTiltOfCard, TiltsOfSlot * slot + static_cast<int32_t>(i)));
}

// ---- a pack -----------------------------------------------------------------------------------------------

void ModalCrateContent::ShowPackTitle(const std::string& title, const std::string& subtitle) {
    TitlePackLabel->Host().Parent()->SetActive(true);
    TitlePackLabel->SetText(title);
    SubTitlePackLabel->SetText(subtitle);
    Background->SetActive(true);
    CardListRotate->Host().SetActive(true);
}

// The multiplier serves as the number of cards in the pack. Only the first group of contents is
// shown, and without any group the rotator gets an empty list, as front() needs at least one.
void ModalCrateContent::ShowAsPack(const ServerCardCrate& crate) {
    const int32_t cards = crate.SlotMultiplier;
    ShowPackTitle(crate.Name, std::to_string(cards) + UtilString::Plural(" Card", cards));
    ShowBox(MessagePackCustom, crate.Message);
    CardListRotate->SetCards(crate.Contents.empty() ? RecordList<ServerCard>() : crate.Contents.front());
}

void ModalCrateContent::ShowPack(const PackInfo& pack) {
    const bool isOfAbilities = pack.CardType == CardMainType::Ability;
    ShowPackTitle(pack.Name, std::to_string(pack.CardCount) +
                                 UtilString::Plural(isOfAbilities ? " Card" : " Item", pack.CardCount));
    RatesInfoLabel->Host().Parent()->SetActive(true);
    // With a single card there is no best one to speak of. Only the label goes, as its parent
    // holds the rates too.
    RatesInfoLabel->Host().SetActive(pack.CardCount > 1);
    RatesInfoLabel->SetText("Best card:");
    for (size_t i = 0; i < RatesLabels.size(); ++i) {
        // The rates are keyed by text that counts from 1, so label 0 reads "1". A missing key
        // hides the label's grandparent.
        const std::string row = std::to_string(i + 1);
        RatesLabels[i]->Host().Parent()->Parent()->SetActive(pack.Rates.Has(row));
        if (pack.Rates.Has(row)) RatesLabels[i]->SetText(pack.Rates.Get(row) + "%");
    }
    // The pack's own text wins over the streaks; if both are empty, the box for the message is
    // hidden.
    ShowBox(MessagePack, pack.Text.empty() ? Streaks(pack) : pack.Text);
    const ServerRecipes* recipes = Quillvane::GameManager::Recipes();
    if (!recipes) return;
    CardListRotate->SetCards(isOfAbilities ? recipes->CardsPack : recipes->CardsPackEq);
}
