// When a scene begins, and what is kept of it.
#include "battle/story/Scene.h"

Scene::Scene(const Level& level) : _level(level) {}

Scene::Scene(const Level& level, const Json& saved)
    : _level(level),
      _questions(int(saved["questions"].Int())),
      _wave(int(saved["wave"].Int())),
      _outcome(Outcome(saved["outcome"].Int())) {
    if (saved.Has("question")) _question = saved["question"];
}

Json Scene::Save() const {
    Json saved{{"questions", _questions}, {"wave", _wave}, {"outcome", int(_outcome)}};
    if (_question) saved["question"] = *_question;
    return saved;
}

bool Scene::Play(Battle& battle, Stage& stage, Traveller& traveller) {
    while (!_question && !_next.empty()) {
        const Json step = std::move(_next.back());
        _next.pop_back();
        Do(step, battle, stage, traveller);
    }
    return !_question;
}

Json Scene::Load() const { return Json::Object(); }
