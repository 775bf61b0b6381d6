#include "screens/shared/BuyButton.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

AUTHORED(BuyButton, Component, Banner, Text, TextRedColor, BannerRedColor);

void BuyButton::OnCreated() { _bannerColor = Banner->Color(); }

// With a gradient over it, the text would not look red.
void BuyButton::SetRed(bool red) {
    Banner->SetColor(red ? BannerRedColor : _bannerColor);
    if (red) Text->SetColor(TextRedColor);
    Text->SetHasGradient(!red);
}
