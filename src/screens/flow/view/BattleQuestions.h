#pragma once

// Answers to a test script's questions about the running battle.
namespace BattleQuestions {

void Answer();  // registers the answers

}  // namespace BattleQuestions
