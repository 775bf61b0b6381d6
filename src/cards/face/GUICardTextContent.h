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
    engine::Ref<TextLabelZQ> Title2{};  // if set, shows the title in place of `Title`
    engine::Ref<engine::Label> Text{};

    void SetText(const std::string& text);  // sets the rules, with the authored distance between paragraphs
    void Show(const std::string& title, const std::string& text);
    void Restore();  // restores the authored look and place of title and rules

    void OnCreated() override { Remember(); }

  private:
    // The values of a label that faces may change.
    struct Look {
        engine::Color Color{};
        std::shared_ptr<engine::Material> Material{};
        bool HasGradient = false;
        glm::vec2 AnchorMin{0}, AnchorMax{0};
    };
    static Look LookOf(const engine::Label& label);
    static void PutBack(const Look& look, engine::Label& label);
    void Remember();  // stores the authored values before a face changes them

    bool _isRemembered = false;
    Look _title{}, _text{};
    float _initialParagraphSpacing = 0;
};
