#include "engine/input/Keyboard.h"

#include "engine/render/Window.h"

#include <SDL.h>

#include <cmath>

namespace engine {
namespace {

Rect place;
std::string composed;

bool IsThere() { return SDL_WasInit(SDL_INIT_VIDEO) != 0; }

}  // namespace

void Keyboard::Show(bool show) {
    if (!IsThere()) return;
    if (show)
        SDL_StartTextInput();
    else
        SDL_StopTextInput();
}

void Keyboard::SetPlace(const Rect& pixels) {
    if (pixels == place) return;
    place = pixels;
    if (!IsThere()) return;
    const Rect window = Window::Instance().ToWindow(pixels);
    const auto whole = [](float length) { return static_cast<int>(std::lround(length)); };
    const SDL_Rect rect{whole(window.Min.x), whole(window.Min.y), whole(window.Size.x), whole(window.Size.y)};
    SDL_SetTextInputRect(&rect);
}

const Rect& Keyboard::Place() { return place; }

void Keyboard::Compose(const std::string& text) { composed = text; }

const std::string& Keyboard::Composed() { return composed; }

void Keyboard::EndComposing() {
    if (composed.empty()) return;
    composed.clear();
    if (IsThere()) SDL_ClearComposition();
}

std::string Keyboard::Clipboard() {
    char* text = IsThere() ? SDL_GetClipboardText() : nullptr;
    std::string copied = text ? text : "";
    SDL_free(text);
    return copied;
}

void Keyboard::SetClipboard(const std::string& text) {
    if (IsThere()) SDL_SetClipboardText(text.c_str());
}

}  // namespace engine
