#pragma once
#include <memory>

// What others, such as a server, are about to answer. They need real time for it. Code that moves the
// client's clock on faster than time passes lets them come first, however busy the machine is.
namespace engine::Answers {

// One is under way as long as what this gives lives, but for ten seconds at most. Callable from every thread.
std::shared_ptr<void> Await();

bool AreUnderWay();
void WaitForAll();

}  // namespace engine::Answers
