// Questions, shops, and cards to choose from.
#include "battle/story/Scene.h"

void Scene::Ask(Json element, Stage& stage) {
    element["bid"] = ++_questions;
    _question = std::move(element);
    stage.Show(*_question);
}

std::optional<std::string> Scene::WhyNot(const Answer& answer, const Traveller&) const {
    if (!_question || (*_question)["bid"].Int() != answer.Question) return "This question is no longer open.";
    return {};
}

void Scene::Take(const Answer&, Battle&, Stage&, Traveller&) { _question.reset(); }
