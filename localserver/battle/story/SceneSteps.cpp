// The steps of a scene: what only shows, and what changes something.
#include "battle/story/Scene.h"

void Scene::Do(const Json& step, Battle&, Stage& stage, Traveller&) {
    if (step.Has("t")) stage.Show(step);
}
