/*
 * Builds a grid of tag buttons and turns the selected ones into the current filters when the box
 * closes. While it is open, taps and a reset change only the buttons; CurrentFilters keeps the
 * earlier choice until OnHide compares it with the new one. The callback given to Show runs only
 * if the two differ.
 */
#include "cards/filter/ModalCardFilterBox.h"

#include "cards/filter/GUICardFilterOptionButton.h"
#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/data/Unicode.h"
#include "gui/screens/GUIRoot.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"

#include <algorithm>
#include <set>
#include <utility>

AUTHORED(ModalCardFilterBox, GUIElement, FilterContainer, FilterOptionTemplate, Columns, FilterActiveMarkers,
         ClickClose, ClickReset);

engine::Ref<ModalCardFilterBox> ModalCardFilterBox::Instance;

void ModalCardFilterBox::DoAwake() {
    if (!engine::BecomeInstance(*this)) return;
    Host().SetActive(false);
    for (engine::Object* old : FilterContainer->Children()) engine::Destroy(*old);

    const std::set<CardFilterType> excluded = {CardFilterType::ElementWeak};
    std::vector<CardFilterType> tags;
    for (const CardFilterType tag : engine::EnumValues<CardFilterType>())
        if (!excluded.contains(tag)) tags.push_back(tag);
    // Sorted by enum name in lower case, not by caption: ElementDamage is placed by that name
    // although its button reads "Element Dmg".
    std::ranges::sort(tags, {}, [](CardFilterType tag) { return engine::ToLower(engine::EnumName(tag)); });
    for (size_t i = 0; i < tags.size(); ++i)
        AddOption(tags[i], static_cast<int>(i), static_cast<int>(tags.size()));
    RefreshFilterMarkers();
}

// Adds a button for a tag. The buttons fill rows from the top.
void ModalCardFilterBox::AddOption(CardFilterType tag, int place, int count) {
    engine::Object& option = engine::Copy(*FilterOptionTemplate, FilterContainer.Get());
    option.SetName(engine::EnumName(tag));
    // The row count is rounded up, so that a partly filled last row has room too: 12 tags in 5
    // columns make (12 + 4) / 5 = 3 rows, and a cell is 0.2 wide and 1/3 high.
    const glm::vec2 cell(1.f / Columns, 1.f / ((count + Columns - 1) / Columns));
    // The corner is the lower left one, measured from the bottom: with 3 rows, place 7 lies in
    // column 2 of row 1, at x = 0.4 and y = 1 - 2/3 = 1/3.
    const glm::vec2 corner(cell.x * (place % Columns), 1 - cell.y * (place / Columns + 1));
    option.Rect()->SetAnchors(corner, corner + cell);
    auto* button = option.Get<GUICardFilterOptionButton>();
    button->Init(tag, [this] { RefreshFilters(); });
    _filters.emplace_back(button);
}

void ModalCardFilterBox::Show(std::function<void()> changed) {
    _onCloseCallback = std::move(changed);
    GUIRoot::Instance->RegisterModalScreen(*this);
    Host().SetActive(true);
    if (const ServerCampaign* campaign = Quillvane::GameManager::Campaign())
        for (const auto& [id, card] : campaign->Cards) card->InitFilterTags();
    RefreshFilters();
}

void ModalCardFilterBox::RefreshFilters() {
    engine::LogInfo("REFRESH FILTERS");
    const bool isAnyChosen =
        std::ranges::any_of(_filters, [](const auto& option) { return option->IsSelected; });
    for (const auto& option : _filters) {
        if (!isAnyChosen)
            option->SetStateDefault();
        else if (option->IsSelected)
            option->SetStateActive();
        else
            option->SetStateInActive();
    }
}

void ModalCardFilterBox::ClickReset() {
    for (const auto& option : _filters) option->Unselect();
    RefreshFilters();
}

void ModalCardFilterBox::RefreshFilterMarkers() {
    for (const auto& marker : FilterActiveMarkers)
        if (marker) marker->SetActive(!CurrentFilters.empty());
}

void ModalCardFilterBox::OnHide() {
    std::vector<CardFilterType> chosen;
    for (const auto& option : _filters)
        if (option->IsSelected) chosen.push_back(option->FilterType);
    // The buttons keep one order, so the same choice gives the same vector, whatever the order of
    // the taps.
    const bool hasChanged = std::exchange(CurrentFilters, chosen) != chosen;
    RefreshFilterMarkers();
    // Taken out before the call, so that a callback which shows the box again can leave a new one
    // that is not lost.
    const auto changed = std::exchange(_onCloseCallback, {});
    if (hasChanged && changed) changed();
}
