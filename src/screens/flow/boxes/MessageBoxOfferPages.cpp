// The pages of the offer box, one for each kind of product.
#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "content/AssetBundleManager.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/look/CardConfig.h"
#include "foundation/look/GameConfig.h"
#include "foundation/scene/UtilScene.h"
#include "foundation/text/Util.h"
#include "screens/flow/boxes/MessageBoxOffer.h"
#include "state/store/ServerIAPProduct.h"

#include <fmt/format.h>

namespace {

// CardWidth is the width passed for the card that ShowCardAndPacks builds, and FloatSpeed goes
// into the same call.
constexpr float CardWidth = 500, FloatSpeed = 0.1F;
constexpr int CardsOfAPack = 5;

}  // namespace

bool MessageBoxOffer::ShowPage() {
    const std::string& kind = ProductDisplayed->TypeIAP;
    const auto page = kind == "premium"    ? &MessageBoxOffer::ShowPremiumPage
                      : kind == "starter"  ? &MessageBoxOffer::ShowStarterPage
                      : kind == "progress" ? &MessageBoxOffer::ShowProgressPage
                      : kind == "gemsTime" ? &MessageBoxOffer::ShowGemsTimePage
                                           : nullptr;
    // An unknown kind leaves before ResetPage, so the box keeps its former contents when the
    // caller gets false.
    if (!page) return false;
    ResetPage();
    (this->*page)();
    return true;
}

// The page methods mostly switch parts on, so whatever one of them shows or recolours must be put
// back here. Otherwise it would still be there when another kind of product is shown.
void MessageBoxOffer::ResetPage() {
    for (const Part& part : {PanelPremium, PanelStarter, PanelGemsTime, PanelCustom,
                             PanelButtonDoNotShowAgain, StarterImageGems, StarterImageSplatter})
        part->SetActive(false);
    // The parent of each label is switched, so whatever else lies under that parent goes with the
    // text. ShowStar turns the same parent on again.
    for (const LabelPart& label : {TimeLabel, StarLabel}) label->Host().Parent()->SetActive(false);
    Note->Host().SetActive(false);
    StarterBackImage->Host().SetActive(false);
    TitleBanner->SetSprite(GameConfig::Instance->TitleBanner);
    StarterPackGlow->SetColor(engine::Color::White());
    // ShowCardAndPacks builds a new card each time, so without this the cards of earlier offers
    // would pile up in the anchor.
    Util::DestroyChildren(PanelStarterCardAnchor.Get());
    for (const ImagePart& image : Gobelins) image->SetOn(false);
}

void MessageBoxOffer::SetTitle(const std::string& title, const std::shared_ptr<engine::Material>& font) {
    Title->SetText(title);
    Title->SetMaterial(font);
}

void MessageBoxOffer::ShowStar(const std::string& text) {
    StarLabel->SetText(text);
    StarLabel->Host().Parent()->SetActive(true);
}

void MessageBoxOffer::ShowPremiumPage() {
    TitleBanner->SetSprite(GameConfig::Instance->TitleBannerGold);
    for (const ImagePart& image : Gobelins) image->SetOn(true);
    PanelPremium->SetActive(true);
    SetTitle("Premium Account", GameConfig::Instance->TitleFontPresetGold);
}

// ---- packs with a card ------------------------------------------------------------------------------------

void MessageBoxOffer::ShowCardAndPacks() {
    const engine::Json& items = ProductDisplayed->ItemsJSON;
    PanelStarter->SetActive(true);
    // The card is optional. Without one the anchor stays empty, as ResetPage left it.
    if (items.Has("card")) {
        const auto card = std::make_shared<ServerCard>(items["card"]);
        GUICard* shown = GUICard::InstantiateCardOnObjectAndInit(*CardConfig::Instance->CardTemplateBase,
                                                                 *PanelStarterCardAnchor, CardWidth, card,
                                                                 FloatSpeed, {}, {});
        if (auto* animator = shown->CardAnimator->Host().Get<engine::Animator>()) animator->SetOn(false);
        shown->ButtonEnabled(false);
    }
    const int32_t packs = items["pack"].Int();
    // With 2 packs, images 0 and 1 are on and the rest are off; a count beyond the list lights
    // them all. The cast keeps the comparison signed, so a negative count hides every image
    // instead of turning into a huge one.
    for (size_t i = 0; i < PackImages.size(); ++i) PackImages[i]->SetActive(static_cast<int32_t>(i) < packs);
    StarterRightPackCount->SetText(Util::ToGUI(packs));
    // Each pack counts for five cards, one of them rare or better: 3 packs read "15 cards, 3 rare
    // or better guaranteed".
    Note->SetText(fmt::format("{} cards, {} rare or\nbetter guaranteed", CardsOfAPack * packs, packs));
    Note->Host().SetActive(true);
}

void MessageBoxOffer::ShowStarterPage() {
    // Comes first because it opens the panel and fills the parts that the starter and progress
    // pages share; the lines after it add what differs.
    ShowCardAndPacks();
    SetTitle("Starter Pack", GameConfig::Instance->TitleFontPresetSilver);
    StarterRightSubTitle->SetText("+ Unique\nRare Weapon");
    StarterImageSplatter->SetActive(true);
}

void MessageBoxOffer::ShowProgressPage() {
    ShowCardAndPacks();
    SetTitle("<size=-45><#B2A387FF>- Bundle -</color>\n</size><#EADEC8FF>" + ProductDisplayed->Name,
             GameConfig::Instance->TitleFontPreset);
    ShowStar("Unique\nItem!");
    // ResetPage leaves this text alone, so it is emptied here. Otherwise a bundle without gems
    // could still show the words of the starter page.
    StarterRightSubTitle->SetText("");
    if (const engine::Json gems = ProductDisplayed->ItemsJSON["gems"]) {
        StarterImageGems->SetActive(true);
        StarterRightSubTitle->SetText("<size=+25>+ " + Util::ToGUI(gems.Int()) + "</size>\n    gems!");
        // This tint stays until ResetPage makes the glow white again.
        StarterPackGlow->SetColor({1, 0.35F, 0.35F});
    }
    const std::string& image = ProductDisplayed->Image;
    // A product without an image name asks for no picture. The null sprite then hides the
    // background below, as it does when GetImage finds nothing.
    const auto back = image.empty() ? nullptr : AssetBundleManager::GetImage("IAPImages/" + image);
    StarterBackImage->SetSprite(back);
    StarterBackImage->Host().SetActive(back != nullptr);
}

// ---- daily gems -------------------------------------------------------------------------------------------

void MessageBoxOffer::ShowGemsTimePage() {
    const engine::Json& items = ProductDisplayed->ItemsJSON;
    // A missing key gives "?", so the sentence below stays whole, as in "for ? days".
    const auto amount = [&](const char* key) {
        return items.Has(key) ? Util::ToGUI(items[key].Int()) : std::string("?");
    };
    PanelGemsTime->SetActive(true);
    SetTitle("Daily Gems", GameConfig::Instance->TitleFontPreset);
    // With gems 500, gemsDay 100 and days 30 the last line reads "Get 500 NOW + 100 gems every day
    // for 30 days." Without "gems" the part up to the plus sign drops out. The total comes from
    // the product itself and is not worked out from these numbers.
    GemsTimeMainLabel->SetText(
        fmt::format("<size=+50>{}</size>\nGems Total!\n<size=-30>\nGet {}{} gems every day for {} days.",
                    ProductDisplayed->GemsTotal, items.Has("gems") ? amount("gems") + " NOW + " : "",
                    amount("gemsDay"), amount("days")));
    ShowStar("<size=+20>Great\nValue!");
}
