/*
 * Owns the system window, its OpenGL ES context and the picture that the stage is drawn into. Open
 * builds these in that order and Close takes them down in reverse; if a step fails, the game goes
 * on without drawing. DrawFrame draws when the checksum of the views has changed or Painting is
 * Always, and EndFrame then swaps the buffers and waits for the frame limit. The picture, not the
 * window, sets the size of the Screen: PlaceIn fits one into the other, and ToPixels and ToWindow
 * convert by it.
 */
#include "engine/render/Window.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Screen.h"
#include "engine/core/World.h"
#include "engine/render/RenderTarget.h"
#include "engine/render/Stage.h"
#include "engine/render/gl/Context.h"
#include "engine/render/gl/Painter.h"

#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <fstream>
#include <glm/glm.hpp>
#include <thread>

namespace engine {
namespace {

constexpr int SmoothSamples = 4;
constexpr double HiddenStep = 0.1;  // seconds from frame to frame while the window is hidden

// Making this constant adds DrawFrame to the draw step of the World while the program starts.
[[maybe_unused]] const bool drawsEachFrame = [] {
    World::Instance().AddToStep(FrameStep::Draw, [] { Window::Instance().DrawFrame(); });
    return true;
}();

SDL_Window* AsWindow(void* window) { return static_cast<SDL_Window*>(window); }

}  // namespace

Window& Window::Instance() {
    static Window window;
    return window;
}

Window::Window() {
    // A new screen size also resizes the picture.
    Screen::Changed().Add([this] { Resize(Screen::Size()); });
}
Window::~Window() = default;

void Window::Open(const WindowOptions& options) {
    Close();
    _leastShape = options.LeastShape;
    _size = _sizeBefore = WithinShape(glm::max(options.Size, glm::ivec2(1)));
    _headless = options.Headless;
    Screen::Set(_size, Screen::Dpi());
    if (options.Headless) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    // Sets _headless so that IsOpen stays true, while CanDraw is false for want of a context.
    const auto giveUp = [this](const std::string& what) {
        LogError("Nothing can be drawn: " + what + ": " + SDL_GetError());
        _headless = true;
    };
    // The system shows the list of possible characters, and sends the whole text that is being composed.
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return giveUp("no video");
    if (!_headless && std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen") {
        LogWarning("There is no display: nobody sees the game, pictures are drawn off screen");
        _headless = true;
    }
    // These attributes count only for windows made after them, so they come before
    // SDL_CreateWindow.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    const Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    _window = SDL_CreateWindow(options.Title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, _size.x,
                               _size.y, flags);
    if (!_window) return giveUp("no window");
    _context = SDL_GL_CreateContext(AsWindow(_window));
    if (!_context) return giveUp("no OpenGL ES 3.0");
    // SDL_GL_CreateContext has made the context current, which glGetString in SetContext needs.
    gl::SetContext(true);
    _picture = std::make_unique<RenderTarget>(_size.x, _size.y, _smooth ? SmoothSamples : 1);
    if (!_headless) {
        SDL_GL_SetSwapInterval(1);
        // On a display with high density the window may have more pixels than were asked for; the
        // picture takes the real number.
        SystemResized();
    }
    _painting = _headless ? Painting::Asked : Painting::Changes;
    _hidden = false;
    Uncover();
    LogInfo("Drawing with " + std::string(reinterpret_cast<const char*>(glGetString(GL_RENDERER))) +
            (_headless ? ", off screen" : ""));
}

void Window::Close() {
    // The picture goes while its context still exists. From SetContext(false) on, Context() is 0
    // and Painter draws nothing.
    _picture.reset();
    gl::SetContext(false);
    if (_context) SDL_GL_DeleteContext(_context);
    if (_window) SDL_DestroyWindow(AsWindow(_window));
    if (_window || _headless) SDL_QuitSubSystem(SDL_INIT_VIDEO);
    _context = _window = nullptr;
    _headless = false;
}

bool Window::CanDraw() const { return _context != nullptr; }

void Window::Resize(glm::ivec2 pixels) {
    _size = glm::max(pixels, glm::ivec2(1));
    if (_picture) _picture->Resize(_size);
}

// Limits only the height: with a least shape of 1.25, 1000 x 1000 pixels become 1000 x 800, while
// 1000 x 600 stays as it is. 0 or less sets no limit.
glm::ivec2 Window::WithinShape(glm::ivec2 pixels) const {
    if (_leastShape <= 0) return pixels;
    return {pixels.x, std::min(pixels.y, int(std::lround(float(pixels.x) / _leastShape)))};
}

// Scales by the smaller factor, so that the whole picture fits, and centres it. A picture of 1000
// x 800 in a window of 1000 x 1000 has the factors 1 and 1.25: it keeps its size and begins at (0,
// 100).
Rect Window::PlaceIn(glm::vec2 window) const {
    const glm::vec2 factors = glm::max(window, glm::vec2(1)) / glm::vec2(_size);
    const glm::vec2 size = glm::vec2(_size) * std::min(factors.x, factors.y);
    return {glm::floor((window - size) / 2.f), size};
}

void Window::SetSize(glm::ivec2 pixels) {
    Resize(pixels);
    // In full screen the system window keeps its size, and PlaceIn scales the new picture into it.
    if (_window && !_headless && !_full) SDL_SetWindowSize(AsWindow(_window), _size.x, _size.y);
    Screen::Set(_size, Screen::Dpi());
}

void Window::SystemResized() {
    if (!_window || _headless) return;
    glm::ivec2 pixels{0, 0};
    SDL_GL_GetDrawableSize(AsWindow(_window), &pixels.x, &pixels.y);
    Resize(WithinShape(pixels));
    Screen::Set(_size, Screen::Dpi());
}

void Window::SetFullScreen(bool full, glm::ivec2 resolution) {
    const bool changes = full != std::exchange(_full, full);
    if (!_window || _headless) return;
    SDL_Window* window = AsWindow(_window);
    // Only the step from window to full screen saves the old size: a second call with another
    // resolution would save the size of the full screen instead.
    if (full && changes) {
        _filledDesk = (SDL_GetWindowFlags(window) & SDL_WINDOW_MAXIMIZED) != 0;
        if (!_filledDesk) SDL_GetWindowSize(window, &_sizeBefore.x, &_sizeBefore.y);
    }
    SDL_DisplayMode wanted{0, resolution.x, resolution.y, 0, nullptr}, mode{};
    // Without a resolution, or if the display has no mode for it, the mode of the desktop stays.
    const bool hasMode = resolution != glm::ivec2(0) &&
                         SDL_GetClosestDisplayMode(SDL_GetWindowDisplayIndex(window), &wanted, &mode);
    if (hasMode) SDL_SetWindowDisplayMode(window, &mode);
    const Uint32 way = hasMode ? SDL_WINDOW_FULLSCREEN : SDL_WINDOW_FULLSCREEN_DESKTOP;
    if (SDL_SetWindowFullscreen(window, full ? way : 0) != 0)
        LogWarning(std::string("No full screen: ") + SDL_GetError());
    if (!full && changes) {
        SDL_SetWindowSize(window, _sizeBefore.x, _sizeBefore.y);
        if (_filledDesk) SDL_MaximizeWindow(window);
    }
    SystemResized();
}

void Window::SetSmoothEdges(bool smooth) {
    _smooth = smooth;
    if (_picture) _picture->SetSamples(smooth ? SmoothSamples : 1);
}

// Takes off the bars, scales to the picture and turns y over. With a picture of 1000 x 800 in a
// window of 1000 x 1000, (500, 100) becomes (500, 0) and then (500, 800), the upper edge. Points
// on the bars land outside the picture.
glm::vec2 Window::ToPixels(glm::vec2 windowPoint) const {
    glm::ivec2 window = _size;
    if (_window && !_headless) SDL_GetWindowSize(AsWindow(_window), &window.x, &window.y);
    const Rect shown = PlaceIn(window);
    const glm::vec2 point = (windowPoint - shown.Min) * glm::vec2(_size) / shown.Size;
    return {point.x, static_cast<float>(_size.y) - point.y};
}

Rect Window::ToWindow(const Rect& pixels) const {
    glm::ivec2 window = _size;
    if (_window && !_headless) SDL_GetWindowSize(AsWindow(_window), &window.x, &window.y);
    const Rect shown = PlaceIn(window);
    const glm::vec2 scale = shown.Size / glm::vec2(_size);
    // The upper edge, Max().y, gives the smaller y in the window, because y runs down there.
    const glm::vec2 corner(pixels.Min.x, static_cast<float>(_size.y) - pixels.Max().y);
    return {shown.Min + corner * scale, pixels.Size * scale};
}

void Window::DrawFrame() {
    if (!CanDraw() || _hidden || _painting == Painting::Asked) return;
    glm::ivec2 window = _size;
    if (!_headless) SDL_GL_GetDrawableSize(AsWindow(_window), &window.x, &window.y);
    const std::vector<DrawList> lists = Stage::Instance().SeeScreen(_size);
    Sum sum = Painter::SumOf(lists, *_picture);
    const Rect place = PlaceIn(window);
    // The window's size counts too: the bars may change while the picture stays the same.
    sum.Add(window);
    if (_shown == sum && _painting == Painting::Changes) return;
    Painter::Instance().Show(lists, *_picture, place);
    _shown = sum;
    _swaps = true;
    ++_drawnFrames;
}

void Window::EndFrame() {
    // Without a new drawing there is no swap, since the content of the back buffer is undefined
    // after the last one.
    if (std::exchange(_swaps, false)) SDL_GL_SwapWindow(AsWindow(_window));
    // At a limit of 60 the step is about 0.0167 s. If a frame was due at 10.0 but ends at 10.5,
    // the next is due at 10.5, not at 10.0167.
    const double step = _hidden ? HiddenStep : 1.0 / _limit, now = Clock::DeviceSeconds();
    if (now < _nextFrame) std::this_thread::sleep_for(std::chrono::duration<double>(_nextFrame - now));
    // After a hitch, frames don't hurry to catch up.
    _nextFrame = std::max(_nextFrame + step, now);
}

void Window::SetHidden(bool hidden) {
    _hidden = hidden;
    hidden ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver();
    Uncover();
}

void Window::KeepAwake() {
    if (!_hidden) SDL_DisableScreenSaver();
}

void Window::Vanish() {
    // A hidden window would run only ten frames a second: this keeps the full rate, and Asked
    // stops the drawing.
    _hidden = false;
    _painting = Painting::Asked;
    if (_window && !_headless) SDL_HideWindow(AsWindow(_window));
}

void Window::ContextLost() {
    // Gives the context a new number, so that holders of names make them again at their next
    // Renew.
    if (CanDraw()) gl::SetContext(true);
}

Bitmap Window::ReadShown() const {
    Bitmap pixels(_size.x, _size.y);
    if (!CanDraw()) return pixels;
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glReadPixels(0, 0, _size.x, _size.y, GL_RGBA, GL_UNSIGNED_BYTE, pixels.Row(0));
    return pixels;
}

Bitmap Window::Read() {
    if (!CanDraw()) return Bitmap(_size.x, _size.y);
    // Draws the stage again: Show may have put the last view straight into the window, so _picture
    // may lack it.
    Stage::Instance().DrawScreen(*_picture);
    return _picture->Read();
}

bool Window::SavePng(const std::string& file) {
    const std::string bytes = Read().EncodePng();
    std::ofstream stream(file, std::ios::binary);
    stream.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    // Closing writes out what is still buffered, so that the test below also sees a failure there.
    stream.close();
    if (!stream) LogError("The picture cannot be written to " + file);
    return static_cast<bool>(stream);
}

}  // namespace engine
