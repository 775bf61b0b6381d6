#pragma once

// Answers to a test script's questions about the player's possessions, to compare them with the server's
// records.
namespace PlayerQuestions {

void Answer();  // registers the answers

}  // namespace PlayerQuestions
