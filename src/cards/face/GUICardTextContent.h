#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "gui/text/TextLabelZQ.h"

#include <glm/vec2.hpp>
#include <string>

// One arrangement of a card's texts: a title and the rules below it. A face uses one of several arrangements.
// Each looks as it was authored, unless the face changes it.
class GUICardTextContent : public engine::Component {
  public:
    engine::Ref<engine::Label> Title{};
    engine::Ref<TextLabelZQ> Title2{};  // takes the title where there is one
    engine::Ref<engine::Label> Text{};

    void SetText(const std::string& text);  // with the authored distance of its paragraphs
    void Show(const std::string& title, const std::string& text);
    void Restore();  // the authored look and place of both

    void OnCreated() override { Remember(); }

  private:
    // What faces change of a label.
    struct Look {
        engine::Color Color{};
        std::shared_ptr<engine::Material> Material{};
        bool HasGradient = false;
        glm::vec2 AnchorMin{0}, AnchorMax{0};
    };
    static Look LookOf(const engine::Label& label);
    static void PutBack(const Look& look, engine::Label& label);
    void Remember();  // before the first face changes anything

    bool _isRemembered = false;
    Look _title{}, _text{};
    float _initialParagraphSpacing = 0;
};
