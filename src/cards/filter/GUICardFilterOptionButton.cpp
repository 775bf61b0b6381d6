/*
 * A tap flips the selection and tells the owner, but leaves the colours alone. The owner has to
 * set them from the callback, since they depend on whether other buttons are selected.
 */
#include "cards/filter/GUICardFilterOptionButton.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

#include <map>

AUTHORED(GUICardFilterOptionButton, Component, Background, Text, ColorDefaultBack, ColorDefaultText,
         ColorActiveBack, ColorActiveText, ColorInactiveBack, ColorInactiveText, Click);

void GUICardFilterOptionButton::Init(CardFilterType filterType, std::function<void()> changed) {
    static const std::map<CardFilterType, std::string> nameTags = {
        {CardFilterType::ElementDamage, "Element Dmg"}, {CardFilterType::ElementResist, "Element Resist"}};
    FilterType = filterType;
    _callbackOnChange = std::move(changed);
    const auto own = nameTags.find(filterType);
    // ElementDamage reads "Element Dmg", while a tag outside the map shows its enum name as it
    // stands.
    Text->SetText(own == nameTags.end() ? engine::EnumName(filterType) : own->second);
    SetStateDefault();
}

void GUICardFilterOptionButton::Click() {
    IsSelected = !IsSelected;
    if (_callbackOnChange) _callbackOnChange();
}

void GUICardFilterOptionButton::SetColors(const engine::Color& text, const engine::Color& back) {
    Text->SetColor(text);
    Background->SetColor(back);
}
