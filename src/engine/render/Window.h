#pragma once
#include "engine/core/RectTransform.h"
#include "engine/data/EnumNames.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Sum.h"

#include <glm/vec2.hpp>
#include <memory>
#include <optional>
#include <string>

namespace engine {

class RenderTarget;

struct WindowOptions {
    std::string Title = "Quillvane";
    glm::ivec2 Size{1280, 720};
    bool Headless = false;  // draws off screen, without a display
    float LeastShape = 0;  // width to height: in a narrower window black bars lie above and below the picture
};

// When the window draws: only when Read is called, when the picture has changed, or in each frame.
enum class Painting { Asked, Changes, Always };
ENUM_NAMES(Painting, Asked, Changes, Always)

// The one window and the picture in it. Without a display it draws off screen, and only for Read unless
// SetPainting says otherwise. Without graphics it draws nothing, after a line in the log, and the rest of the
// client works.
class Window {
  public:
    static Window& Instance();

    void Open(const WindowOptions& options);
    void Close();
    bool IsOpen() const { return _window != nullptr || _headless; }
    bool CanDraw() const;

    glm::ivec2 Size() const { return _size; }  // in pixels: the same as Screen::Size()
    void SetSize(glm::ivec2 pixels);
    // Covers the whole display, in `resolution` if one is given, or gives the window its old size back.
    void SetFullScreen(bool full, glm::ivec2 resolution = {0, 0});
    bool IsFullScreen() const { return _full; }
    void SetFrameLimit(int framesPerSecond) { _limit = framesPerSecond; }  // 30 or 60
    void SetSmoothEdges(bool smooth);
    // 0 to 3: below 2, edges are not smoothed. Shaders ignore the level: they use the keyword FANCY_STUFF_ON.
    void SetQuality(int level) { SetSmoothEdges(level >= 2); }

    // Converts a point of the system's window (y down) to our pixels (y up).
    glm::vec2 ToPixels(glm::vec2 windowPoint) const;
    Rect ToWindow(const Rect& pixels) const;  // the reverse: `Min` is the upper left corner
    void SystemResized();                     // called after the size of the window has changed
    // Draws the next frame even if nothing has changed: the system may have lost the last picture.
    void Uncover() { _shown.reset(); }
    void ContextLost();
    // While the window is hidden, ten frames a second run and nothing is drawn.
    void SetHidden(bool hidden);
    void KeepAwake();  // keeps the display on while the game is visible
    void Vanish();     // hides the window for good; frames go on without being drawn
    void SetPainting(Painting painting) { _painting = painting; }  // Open sets Changes, or Asked if headless

    void DrawFrame();  // called in every frame; `Painting` decides whether it draws
    void EndFrame();   // shows the picture, and waits as long as the frame limit says
    // Draws the current picture and returns it. All pixels are transparent if nothing can be drawn.
    Bitmap Read();
    bool SavePng(const std::string& file);

    int DrawnFrames() const { return _drawnFrames; }
    Bitmap ReadShown() const;  // what was drawn last; only valid off screen

  private:
    Window();
    ~Window();
    void Resize(glm::ivec2 pixels);
    glm::ivec2 WithinShape(glm::ivec2 pixels) const;
    Rect PlaceIn(glm::vec2 window) const;  // where the picture lies in the window

    void* _window = nullptr;
    void* _context = nullptr;
    std::unique_ptr<RenderTarget> _picture;
    glm::ivec2 _size{1280, 720};
    glm::ivec2 _sizeBefore{1280, 720};  // the size that the window gets back after full screen
    bool _filledDesk = false;
    int _limit = 60, _drawnFrames = 0;
    float _leastShape = 0;
    double _nextFrame = 0;
    std::optional<Sum> _shown{};  // checksum of the shown picture; none if that is not known
    Painting _painting = Painting::Asked;
    bool _headless = false, _full = false, _smooth = true, _hidden = false, _swaps = false;
};

}  // namespace engine
