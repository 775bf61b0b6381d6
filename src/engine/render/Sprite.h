#pragma once
#include "engine/core/RectTransform.h"

#include <functional>
#include <glm/vec4.hpp>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

class Bitmap;
class Texture;

// A picture to show: a rectangle of a texture, borders that keep their size when it is stretched, and a
// pivot.
class Sprite {
  public:
    // The asset <name>.png or .jpg; borders and the like are in the file parts.xml beside it. Small
    // ones share an atlas. Read once and shared. A placeholder and a line in the log if the file is missing
    // or damaged.
    static std::shared_ptr<Sprite> Load(std::string_view name);
    // A sprite that shows a whole texture, with its pivot in the middle.
    static std::shared_ptr<Sprite> Of(std::shared_ptr<Texture> texture);
    // Puts a small picture into the shared atlas; a large one gets a texture of its own. With `again`, its
    // pixels leave the main memory once the graphics card has them.
    static std::shared_ptr<Sprite> Pack(const Bitmap& picture, std::string name = {},
                                        const std::function<Bitmap()>& again = {});
    // Makes a picture known under a name, so that files can use it.
    static void Name(std::string_view name, std::shared_ptr<Sprite> sprite);
    static void HandOverOne();  // brings a loaded picture to the graphics card before something shows it

    glm::vec2 Size() const { return Area.Size; }
    glm::vec2 UvMin() const;
    glm::vec2 UvMax() const;

    std::string Title{};  // the sprite's name in files and in the log
    std::shared_ptr<Texture> Picture{};
    Rect Area{};                   // pixels of the texture, from its bottom left
    glm::vec4 Border{0, 0, 0, 0};  // left, bottom, right, top, in pixels
    glm::vec2 Pivot{0.5f, 0.5f};
    float PixelsPerUnit = 100;  // pixels of the picture for one unit of the world
    bool Tiled = false;         // the middle repeats instead of being stretched
};

}  // namespace engine
