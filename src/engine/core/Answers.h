#pragma once
#include <memory>

// Answers that the client awaits, such as a server's. They take real time: a script that runs the client's
// clock faster waits for them first.
namespace engine::Answers {

// An answer counts as awaited while the returned pointer lives, but for ten seconds at most. Callable from
// every thread.
std::shared_ptr<void> Await();

bool AreUnderWay();
void WaitForAll();

}  // namespace engine::Answers
