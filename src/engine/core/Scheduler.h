#pragma once
#include "engine/core/Routine.h"

#include <memory>
#include <vector>

namespace engine {

// Resumes all routines in the order of their start; one that waits for another goes on as soon as that has
// ended. Part of the frame loop.
class Scheduler {
  public:
    static Scheduler& Instance();

    // Runs the routine up to its first wait.
    RoutineHandle Start(Routine routine, const Owner& owner, bool whileActive);
    void StopAllOf(const Component& owner);  // stops what the component's own StartRoutine has started
    void StopInactive();
    void StopBelow(const Object& top);

    size_t Count() const { return _tasks.size(); }

    void Step();       // the frame's routine step
    void DropEnded();  // frees ended routines before the memory of their owners is freed
    void AfterDraw();  // resumes routines that wait for the drawn picture
    void Clear();

  private:
    using Task = RoutineTask;
    using TaskPointer = std::shared_ptr<Task>;

    void Resume(const TaskPointer& task);
    bool IsReady(const Task& task) const;
    void Finish(const TaskPointer& task);
    template <class Condition>
    void StopIf(const Condition& condition);

    std::vector<TaskPointer> _tasks{};
};

}  // namespace engine
