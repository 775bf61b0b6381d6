#pragma once
#include "engine/core/Ref.h"
#include "engine/core/Routine.h"

#include <memory>
#include <vector>

namespace engine {

// Resumes all routines in the order of their start. Part of the frame loop.
class Scheduler {
  public:
    static Scheduler& Instance();

    // Without an owner the routine belongs to the scheduler. The first step runs in here.
    RoutineHandle Start(Routine routine, const Referable* owner, bool whileActive);
    void StopAllOf(const Component& owner);

    void Step();       // the frame's routine step
    void DropEnded();  // with all that they hold, while their owners' memory is still there
    void AfterDraw();  // whoever waits for the drawn picture
    void Clear();

  private:
    struct Task;
    using TaskPointer = std::shared_ptr<Task>;

    void Resume(const TaskPointer& task);
    bool IsReady(const Task& task) const;
    void Finish(const TaskPointer& task);

    std::vector<TaskPointer> _tasks{};
};

}  // namespace engine
