#pragma once
#include "gui/elements/GUIElement.h"
#include "gui/elements/IGUIModalScreen.h"
#include "state/codes/CardCodes.h"

#include <functional>
#include <vector>

class GUICardFilterOptionButton;

// A box in which the player chooses tags. Lists then show only cards that have one of these tags.
class ModalCardFilterBox : public GUIElement, public IGUIModalScreen {
  public:
    static engine::Ref<ModalCardFilterBox> Instance;

    // ---- set in the scene ----
    engine::Ref<engine::Object> FilterContainer{};
    engine::Ref<engine::Object> FilterOptionTemplate{};  // has a GUICardFilterOptionButton
    int Columns = 5;
    std::vector<engine::Ref<engine::Object>>
        FilterActiveMarkers{};  // marks on other screens, shown while tags are chosen

    std::vector<CardFilterType> CurrentFilters{};  // the tags that were chosen when the box last closed

    void Show(std::function<void()> changed);  // `changed` is called if the box closes with another choice
    void ClickClose() { Hide(); }
    void ClickReset();
    void RefreshFilters();
    void RefreshFilterMarkers();

    void OnSubmit() override {}
    void OnBack() override { Hide(); }
    void DoAwake() override;
    void OnHide() override;

  private:
    void AddOption(CardFilterType tag, int place, int count);

    std::vector<engine::Ref<GUICardFilterOptionButton>> _filters{};
    std::function<void()> _onCloseCallback{};
};
