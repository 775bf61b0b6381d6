#pragma once
#include "gui/elements/GUIElement.h"
#include "gui/elements/IGUIModalScreen.h"
#include "state/codes/CardCodes.h"

#include <functional>
#include <vector>

class GUICardFilterOptionButton;

// The player chooses tags of cards; lists then show the cards that carry any of them.
class ModalCardFilterBox : public GUIElement, public IGUIModalScreen {
  public:
    static engine::Ref<ModalCardFilterBox> Instance;

    // ---- set in the scene ----
    engine::Ref<engine::Object> FilterContainer{};
    engine::Ref<engine::Object> FilterOptionTemplate{};  // a GUICardFilterOptionButton
    int Columns = 5;
    std::vector<engine::Ref<engine::Object>>
        FilterActiveMarkers{};  // on other screens, while tags are chosen

    std::vector<CardFilterType> CurrentFilters{};  // as of the last time that the box closed

    void Show(std::function<void()> changed);  // called when the box closes with another choice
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
