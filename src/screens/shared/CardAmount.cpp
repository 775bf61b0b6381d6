#include "screens/shared/CardAmount.h"

#include "cards/widget/GUICard.h"
#include "engine/ui/Label.h"

void ShowCardAmount(const GUICard& card, int32_t number) {
    engine::Label& label = *card.NumberDeck;
    label.Host().SetActive(number > 1);
    label.SetText("x " + std::to_string(number));
    label.SetAcross(engine::TextAcross::Center);
    label.SetDown(engine::TextDown::Bottom);
}
