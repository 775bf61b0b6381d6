#include "engine/app/Loop.h"

#include "engine/app/Driver.h"
#include "engine/app/Engine.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Screen.h"
#include "engine/core/Untold.h"
#include "engine/core/World.h"
#include "engine/data/Preferences.h"
#include "engine/input/Input.h"
#include "engine/input/Keyboard.h"
#include "engine/render/Window.h"
#include "engine/sound/SoundDevice.h"

#include <SDL.h>

#include <map>
#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace engine {
namespace {

constexpr double LongestStep = 0.1;  // seconds: the longest step of the game's movements in one frame
constexpr double LongestEnd = 4;     // most seconds that a closed client runs on, to send the last orders
// A closed client ends after this many frames in a row in which no request is under way: an answer may cause
// another request in a later frame.
constexpr int QuietFrames = 3;

bool running = false;
bool suspended = false;
bool slept = false;  // the client was suspended at some time since the last frame

Key KeyOf(const SDL_Keysym& pressed) {
    static const std::map<SDL_Keycode, Key> keys{{SDLK_ESCAPE, Key::Escape},
                                                 {SDLK_AC_BACK, Key::Escape},
                                                 {SDLK_SPACE, Key::Space},
                                                 {SDLK_RETURN, Key::Enter},
                                                 {SDLK_KP_ENTER, Key::Enter},
                                                 {SDLK_BACKSPACE, Key::Backspace},
                                                 {SDLK_DELETE, Key::Delete},
                                                 {SDLK_LEFT, Key::Left},
                                                 {SDLK_RIGHT, Key::Right},
                                                 {SDLK_UP, Key::Up},
                                                 {SDLK_DOWN, Key::Down},
                                                 {SDLK_HOME, Key::Home},
                                                 {SDLK_END, Key::End},
                                                 {SDLK_TAB, Key::Tab},
                                                 {SDLK_LCTRL, Key::LeftControl},
                                                 {SDLK_RCTRL, Key::LeftControl},
                                                 {SDLK_LSHIFT, Key::LeftShift},
                                                 {SDLK_F9, Key::F9},
                                                 {SDLK_a, Key::A},
                                                 {SDLK_c, Key::C},
                                                 {SDLK_g, Key::G},
                                                 {SDLK_r, Key::R},
                                                 {SDLK_v, Key::V},
                                                 {SDLK_x, Key::X}};
    // On a keyboard with other letters, such as Greek ones, shortcuts are the keys at the same places.
    const bool isOtherLetter = pressed.sym > 0x7f && (pressed.sym & SDLK_SCANCODE_MASK) == 0 &&
                               pressed.scancode >= SDL_SCANCODE_A && pressed.scancode <= SDL_SCANCODE_Z;
    const auto found = keys.find(isOtherLetter ? SDLK_a + (pressed.scancode - SDL_SCANCODE_A) : pressed.sym);
    return found == keys.end() ? Key::None : found->second;
}

void Suspend(bool away) {
    if (away == suspended) return;
    suspended = away;
    slept = true;
    if (away) Input::CancelAll();
    Window::Instance().SetHidden(away);
    World::Instance().TellPaused(away);
    // The system may end a suspended client without notice.
    if (away) DevicePreferences().Save();
}

void HandleWindow(uint8_t event) {
    Window::Instance().Uncover();
    if (event == SDL_WINDOWEVENT_SIZE_CHANGED) Window::Instance().SystemResized();
    // A minimised window goes on playing its sound.
    if (event == SDL_WINDOWEVENT_MINIMIZED) Suspend(true);
    if (event == SDL_WINDOWEVENT_RESTORED) Suspend(false);
    // Another window would get the release of a held finger or key.
    if (event == SDL_WINDOWEVENT_FOCUS_LOST) Input::CancelAll();
}

void Handle(const SDL_Event& event) {
    const auto touch = [](InputEvent::Kind what, int x, int y) {
        Input::Feed({.What = what, .Position = Window::Instance().ToPixels({x, y})});
    };
    switch (event.type) {
        case SDL_QUIT:
            Quit();
            break;
        // SDL reports touches as mouse events, too.
        case SDL_MOUSEBUTTONDOWN:
            if (event.button.button == SDL_BUTTON_LEFT)
                touch(InputEvent::Kind::Press, event.button.x, event.button.y);
            break;
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT)
                touch(InputEvent::Kind::Release, event.button.x, event.button.y);
            break;
        case SDL_MOUSEMOTION:
            touch(InputEvent::Kind::Move, event.motion.x, event.motion.y);
            break;
        case SDL_KEYDOWN:
            // Some systems also report the keys that only choose among composed letters.
            if (!Keyboard::Composed().empty()) break;
            Input::Feed({.What = InputEvent::Kind::KeyDown, .Key = KeyOf(event.key.keysym)});
            break;
        case SDL_KEYUP:
            Input::Feed({.What = InputEvent::Kind::KeyUp, .Key = KeyOf(event.key.keysym)});
            break;
        case SDL_TEXTEDITING:
            Keyboard::Compose(event.edit.text);
            break;
        case SDL_TEXTEDITING_EXT:
            Keyboard::Compose(event.editExt.text);
            SDL_free(event.editExt.text);
            break;
        case SDL_TEXTINPUT:
            Keyboard::Compose("");
            Input::Feed({.What = InputEvent::Kind::Text, .Text = event.text.text});
            break;
        case SDL_APP_WILLENTERBACKGROUND:
            SoundDevice::SetPaused(true);
            Suspend(true);
            break;
        case SDL_APP_DIDENTERFOREGROUND:
            SoundDevice::SetPaused(false);
            Suspend(false);
            break;
        case SDL_RENDER_DEVICE_RESET:
            Window::Instance().ContextLost();
            break;
        case SDL_WINDOWEVENT:
            HandleWindow(event.window.event);
            break;
        default:
            break;
    }
}

// Suspends the client, then runs it until the server has got all that the player did, for 4 seconds at most.
void TellBeforeEnd() {
    SoundDevice::SetPaused(true);
    Suspend(true);
    Window::Instance().Vanish();
    const double start = Clock::DeviceSeconds();
    double last = start;
    for (int quiet = 0; quiet < QuietFrames && last < start + LongestEnd;) {
        const double now = Clock::DeviceSeconds();
        World::Instance().Frame(now - std::exchange(last, now), 0);
        Window::Instance().EndFrame();
        Untold::TellAll();
        quiet = Untold::IsUnderWay() ? 0 : quiet + 1;
    }
}

// Blocks of memory from 512 KB, mostly pictures, are mapped on their own: they go back to the system as soon
// as they are freed.
void KeepMemorySmall() {
#ifdef __GLIBC__
    constexpr int Large = 1 << 19, Spare = 1 << 23;
    ::mallopt(M_MMAP_THRESHOLD, Large);
    ::mallopt(M_TRIM_THRESHOLD, Spare);
#endif
}

}  // namespace

void Quit() { running = false; }

void RunLoop(const LoopOptions& options) {
    KeepMemorySmall();
    Window& window = Window::Instance();
    window.Open({"Quillvane", options.Size, options.Headless, options.LeastShape});
    Keyboard::Show(false);  // text input begins only when a text field is selected
    if (options.Headless) SoundDevice::UseSilence();
    if (options.Dpi > 0) Screen::Set(Screen::Size(), options.Dpi);
    if (options.Drive) Driver::Start();
    running = true;
    Clock::Reset(Clock::DeviceUtc());
    double last = Clock::DeviceSeconds();
    while (running) {
        for (SDL_Event event; SDL_PollEvent(&event) != 0;) Handle(event);
        const double now = Clock::DeviceSeconds();
        const double passed = now - std::exchange(last, now);
        const double step = std::min(passed, LongestStep);
        // In a suspension, real time passes but game time stands still. If a frame takes longer than 0.1
        // seconds, the rest counts for dates and UnscaledTime only.
        if (!slept) Clock::Miss(passed - step);
        World::Instance().Frame(slept ? passed : step, suspended ? 0 : step);
        slept = suspended;
        if (Driver::Skip()) last = Clock::DeviceSeconds();  // the time that the skip took does not count
        window.EndFrame();
    }
    TellBeforeEnd();
    World::Instance().TellQuit();
    DevicePreferences().Save();
    ResetEngine();
    window.Close();
}

}  // namespace engine
