#pragma once

// Answers to a test script's questions: what the player owns, to compare it with the server's records, and
// which components can hold changes that the client has not sent yet.
namespace PlayerQuestions {

void Answer();  // registers the answers

}  // namespace PlayerQuestions
