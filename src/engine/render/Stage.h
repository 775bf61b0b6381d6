#pragma once
#include "engine/render/Bitmap.h"
#include "engine/render/CameraView.h"
#include "engine/render/DrawList.h"

#include <functional>
#include <memory>
#include <vector>

namespace engine {

class RenderTarget;

// Something that the cameras draw, from EnterStage until LeaveStage.
class Drawable {
  public:
    virtual ~Drawable();
    // Called for each camera before a picture is drawn, and also in frames whose picture turns out to be
    // unchanged. Add what this camera shows, by its layers or by IsScreen. A component checks first whether
    // it is alive.
    virtual void Draw(DrawList& list) = 0;

  protected:
    void EnterStage();
    void LeaveStage();

  private:
    friend class Stage;
    int _place = -1;
};

// Something that looks at the stage: a camera.
class Viewer {
  public:
    virtual ~Viewer();
    // `pixels`: the size of the picture to draw. Target(): that picture; null: the screen.
    virtual CameraView View(glm::vec2 pixels) const = 0;
    virtual RenderTarget* Target() const { return nullptr; }
    virtual bool IsLooking() const { return true; }

  protected:
    void StartViewing();
    void StopViewing();

  private:
    bool _viewing = false;
};

// Holds everything that can be drawn, and draws it.
class Stage {
  public:
    static Stage& Instance();

    // Draws the whole picture: every viewer in its order, then the screen itself.
    void DrawScreen(RenderTarget& target);
    // The lists that DrawScreen draws one over the other. Draws the cameras with a target of their own first,
    // since the lists show their pictures.
    std::vector<DrawList> SeeScreen(glm::vec2 pixels);
    // Draws one view into a target at once, with all that has been set so far. Works for a camera that is
    // switched off.
    void DrawView(CameraView view, RenderTarget& target);

    const std::vector<Viewer*>& Viewers() const { return _viewers; }

    // Adds work that runs before anything is drawn, such as layout: pictures taken in the middle of a frame
    // then show what was just set. It has to be quick when nothing has changed.
    void BeforeDrawing(std::function<void()> settle) { _settle.push_back(std::move(settle)); }

    Atmosphere Air{};

  private:
    friend class Drawable;
    friend class Viewer;
    Stage() = default;
    void Settle();
    DrawList See(const CameraView& view) const;

    std::vector<Drawable*> _drawables{};  // null where one has left; closed up before drawing
    std::vector<Viewer*> _viewers{};
    std::vector<std::function<void()>> _settle{};
};

}  // namespace engine
