#pragma once
#include "engine/core/Ref.h"

#include <string>

class ModelDisplay;
class ServerHero;
namespace engine {
class Button;
class Image;
class Object;
}  // namespace engine

// A hero's idle model over a widget, with a shadow behind it that serves as the button's graphic.
struct HeroFigure {
    static constexpr float DimBrightness = 0.3F;  // of a hero who can't be chosen, or is being replaced

    engine::Ref<ModelDisplay> Model{};
    engine::Ref<engine::Image> Shadow{};

    struct Look {
        const engine::Object* Shadow = nullptr;  // a template
        float Scale = 1;
        std::string Tag{};  // all figures with this tag are shown and hidden together
    };
    // Without a hero there is only the shadow.
    void Show(const ServerHero* hero, engine::Object& over, engine::Button& button, const Look& look);
    void Remove();
    void TweenBrightness(float brightness) const;  // does nothing without a hero
};
