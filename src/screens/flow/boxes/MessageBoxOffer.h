#pragma once
#include "engine/sound/Sound.h"
#include "gui/elements/GUIElement.h"
#include "gui/elements/IGUIModalScreen.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

class ServerIAPOrder;
class ServerIAPProduct;
namespace engine {
class Image;
class Json;
class Label;
class Material;
}  // namespace engine

// Shows a product for real money, on a page for its kind, before the player buys it.
//
// Its source files: MessageBoxOffer (opening, buying, closing), MessageBoxOfferPages.
class MessageBoxOffer : public GUIElement, public IGUIModalScreen {
  public:
    using Callback = std::function<void()>;
    using Part = engine::Ref<engine::Object>;
    using LabelPart = engine::Ref<engine::Label>;
    using ImagePart = engine::Ref<engine::Image>;
    static engine::Ref<MessageBoxOffer> Instance;

    // ---- set in the layout ----
    ImagePart TitleBanner{};
    LabelPart Title{}, Note{}, Price{};
    LabelPart TimeLabel{}, StarLabel{};  // to hide one, hide its parent
    Part PanelButtonDoNotShowAgain{};
    Part PanelPremium{}, PanelStarter{}, PanelGemsTime{}, PanelCustom{};  // pages; bundles use PanelStarter
    Part StarterImageGems{}, StarterImageSplatter{}, PanelStarterCardAnchor{};
    ImagePart StarterBackImage{}, StarterPackGlow{};
    LabelPart StarterRightPackCount{}, StarterRightSubTitle{}, GemsTimeMainLabel{};
    std::vector<Part> PackImages{};
    std::vector<ImagePart> Gobelins{};
    std::shared_ptr<engine::Sound> SoundShow{};

    std::shared_ptr<ServerIAPProduct> ProductDisplayed{};  // none while the box is closed

    // Returns false for a product without a page; `bought` is then never called. `interstitial`: the box
    // opens by itself, so it has a button "do not show again".
    bool ShowProduct(const std::shared_ptr<ServerIAPProduct>& product, Callback bought, bool interstitial);
    void ShowPremium(Callback bought);
    void ClickBuy();
    void ClickDoNotShowAgain();
    void ClickCancel() { Hide(); }

    void OnSubmit() override {}
    void OnBack() override;
    void DoAwake() override;
    void DoStart() override;
    void OnHide() override;
    void OnEnabled() override;
    void OnDisabled() override;

  private:
    void Offer(const std::shared_ptr<ServerIAPProduct>& product, Callback bought);
    void RefreshTime();
    void Bought(const ServerIAPOrder* order);

    bool ShowPage();
    void ResetPage();
    void SetTitle(const std::string& title, const std::shared_ptr<engine::Material>& font);
    void ShowStar(const std::string& text);
    void ShowPremiumPage();
    void ShowCardAndPacks();
    void ShowStarterPage();
    void ShowProgressPage();
    void ShowGemsTimePage();

    Callback _buyCallback{};
};
