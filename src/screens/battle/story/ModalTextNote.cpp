/*
 * Shows a titled note page by page and calls back once the player is done. Show starts at the
 * first page; ShowStyle then picks background and fonts, and Refresh fills in the page, its
 * buttons and the footer. Show reads Style and Align, so both must be set before it.
 */
#include "screens/battle/story/ModalTextNote.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/render/Material.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"

#include <utility>

AUTHORED(ModalTextNote, GUIElement, Title, Text, Footer, ButtonPagePrev, ButtonPageNext, BackParchment,
         BackStone, FontTitle, FontParchment, FontStone, FontGlow, TitleColorDefault, ClickPage, ClickDone);

engine::Ref<ModalTextNote> ModalTextNote::Instance;

void ModalTextNote::DoAwake() {
    if (engine::BecomeInstance(*this)) Host().SetActive(false);
}

void ModalTextNote::Show(const std::string& title, std::vector<std::string> pages, Callback callbackDone) {
    Host().SetActive(true);
    _callbackDone = std::move(callbackDone);
    _pages = std::move(pages);
    // Refresh reads the page at _pageCurrent, so there must be at least one. An empty list becomes
    // one blank page.
    if (_pages.empty()) _pages.emplace_back();
    _pageCurrent = 0;
    Title->SetText(title);
    ShowStyle();
    Refresh();
}

void ModalTextNote::ShowStyle() {
    const bool glow = Style == "glow", stone = Style == "stone";
    // Glowing text has neither background.
    BackParchment->SetActive(!glow && !stone);
    BackStone->SetActive(stone);
    Title->SetMaterial(glow ? FontGlow : FontTitle);
    Title->SetColor(glow ? engine::Color::White() : TitleColorDefault);
    Text->SetMaterial(glow ? FontGlow : stone ? FontStone : FontParchment);
    Text->SetDown(engine::TextDown::Midline);
    Text->SetAcross(Align == "center" ? engine::TextAcross::Center : engine::TextAcross::Left);
}

void ModalTextNote::Refresh() {
    const auto count = static_cast<int32_t>(_pages.size());
    const std::string& page = _pages[static_cast<size_t>(_pageCurrent)];
    Text->SetText(Align == "center" ? page : "<line-indent=5%>" + page);
    for (engine::Object* part : {&ButtonPagePrev->Host(), &ButtonPageNext->Host(), &Footer->Host()})
        part->SetActive(count > 1);
    ButtonPagePrev->SetInteractable(_pageCurrent > 0);
    ButtonPageNext->SetInteractable(_pageCurrent < count - 1);
    // Pages count from 0 but are shown from 1: with five pages, a _pageCurrent of 2 reads "3 / 5".
    Footer->SetText(std::to_string(_pageCurrent + 1) + " / " + std::to_string(count));
}

void ModalTextNote::ClickPage(int32_t direction) {
    const int32_t page = _pageCurrent + direction;
    // A step past either end is ignored. With three pages, going on from page 2 gives 3 and
    // changes nothing.
    if (page < 0 || page >= static_cast<int32_t>(_pages.size())) return;
    _pageCurrent = page;
    Refresh();
}

void ModalTextNote::ClickDone() {
    // OnHide empties the member, so the callback is saved first. It runs after Hide and may
    // therefore show another note.
    const Callback done = std::exchange(_callbackDone, nullptr);
    Hide();
    if (done) done();
}
