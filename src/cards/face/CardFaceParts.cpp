#include "cards/face/CardFaceParts.h"

void CardFaceParts::SetCurrentTextContent(GUICardTextContent* texts) {
    for (const Texts& each : {TextStandard, TextEquipment, TextGoldCard, TextGoldCounterCard, TextLevel,
                              TextText, TextTextOnly, TextProduct, TextHero, TextFullImage})
        if (each) each->Host().SetActive(each == texts);
    _currentTextContent = texts;
}
