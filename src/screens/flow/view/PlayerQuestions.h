#pragma once

// What a script asks the driver about what the player owns, to compare it with the server's books.
namespace PlayerQuestions {

void Answer();  // from now on

}  // namespace PlayerQuestions
