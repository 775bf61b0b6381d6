#pragma once

// What a script asks the driver about the battle that it plays.
namespace BattleQuestions {

void Answer();  // from now on

}  // namespace BattleQuestions
