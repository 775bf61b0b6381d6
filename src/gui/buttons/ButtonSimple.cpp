#include "gui/buttons/ButtonSimple.h"

#include "engine/authored/Registry.h"

AUTHORED(ButtonSimple, Component, Label, ClickButton);

void ButtonSimple::Init(const std::string& label, std::function<void()> clickFunction) {
    if (Label) Label->SetText(label);
    _clickFunction = std::move(clickFunction);
}

void ButtonSimple::ClickButton() {
    if (const auto click = _clickFunction) click();  // a copy: the click may give the button another one
}
