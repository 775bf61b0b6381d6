#include "battle/actions/stage/ActionNarrateAnimate.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/level/LevelTemplate.h"
#include "engine/core/Surely.h"

BATTLE_ACTION("na", ActionNarrateAnimate);

void ActionNarrateAnimate::DoReadJSON(const engine::Json& element) {
    for (const engine::Json& animation : element["a"].Elements()) {
        const std::string text = animation.TextOr("");
        if (const size_t colon = text.find(':'); colon != std::string::npos)
            _animations.push_back({text.substr(0, colon), text.substr(colon + 1)});
    }
}

void ActionNarrateAnimate::OnPerform(bool) {
    const auto& board = LevelManager::Instance->GameBoard;
    if (!board || _animations.empty()) return ActionCompleted();
    _animationCount = _animations.size();
    const auto done = [this] {
        if (--_animationCount == 0) ActionCompleted();
    };
    for (const AnimData& animation : _animations)
        board->PlayAnimation(animation.ObjectName, animation.AnimationName, engine::Surely(*this, done));
}
