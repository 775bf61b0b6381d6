/*
 * Copies a mode's texts and level from JSON and leaves Completed untouched.
 */
#include "state/rules/ChallengeMode.h"

void ChallengeMode::UpdateFromJSON(const engine::Json& node, const JSONOptions&) {
    ID = node["ID"].TextOr("");
    Title = node["title"].TextOr("");
    Desc = node["desc"].TextOr("");
    Level = node["l"].Int();
}
