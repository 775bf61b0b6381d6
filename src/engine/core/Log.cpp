/*
 * Writes log lines to standard error at once and passes them to the listeners on the main thread.
 * Lines of other threads wait in a queue until DeliverLog takes them. The file also puts its own
 * __cxa_throw before that of the C++ runtime: a throw leaves its call stack in thread-local
 * storage, where LogException finds it.
 */
#include "engine/core/Log.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#include <cstdio>
#include <map>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

namespace {

constexpr int MaxFrames = 24;
// Each thread has its own stack here, and the next throw on that thread overwrites it.
thread_local void* lastFrames[MaxFrames];
thread_local int lastFrameCount = 0;

std::string FrameName(void* address) {
    Dl_info info{};
    if (!dladdr(address, &info) || !info.dli_sname) return {};
    int status = 0;
    // __cxa_demangle allocates its result with malloc, so it has to be released with free.
    std::unique_ptr<char, decltype(&std::free)> name(
        abi::__cxa_demangle(info.dli_sname, nullptr, nullptr, &status), &std::free);
    return status == 0 && name ? name.get() : info.dli_sname;
}

std::string LastTrace() {
    std::string trace;
    // Frame 0 is __cxa_throw itself and is left out.
    for (int i = 1; i < lastFrameCount; ++i) {
        const std::string name = FrameName(lastFrames[i]);
        if (!name.empty()) trace += "  at " + name + "\n";
    }
    return trace;
}

}  // namespace

// Every throw comes here first: keeps the call stack for the log, since a caught exception has none.
// GCC and Clang declare the second argument of this function differently.
#ifdef __clang__
using ThrownType = std::type_info*;
#else
using ThrownType = void*;
#endif
extern "C" void __cxa_throw(void* object, ThrownType type, void (*destructor)(void*)) {
    using Throw = void (*)(void*, ThrownType, void (*)(void*));
    // RTLD_NEXT finds the definition that follows this one in the search order; a plain call by
    // name would end up here again.
    static const auto original = reinterpret_cast<Throw>(dlsym(RTLD_NEXT, "__cxa_throw"));
    lastFrameCount = backtrace(lastFrames, MaxFrames);
    original(object, type, destructor);
    __builtin_unreachable();
}

namespace engine {
namespace {

struct Listener {
    LogListener Call{};
    bool IsHearing = false;
};
struct LogState {
    std::mutex Lock{};
    std::thread::id Main = std::this_thread::get_id();
    std::vector<LogLine> Waiting{};
    std::map<int, std::shared_ptr<Listener>> Listeners{};
    int NextNumber = 1;
};
LogState& State() {
    static LogState state;
    return state;
}
// Made before main(), since LogState notes the thread that makes it as the main thread.
[[maybe_unused]] const LogState& early = State();

void Hear(const LogLine& line) {
    // Works on a copy, since a listener may add or remove listeners while it runs. The shared
    // pointers keep a listener alive that removes itself.
    const auto listeners = State().Listeners;
    for (const auto& [number, listener] : listeners) {
        // A listener that logs does not get its own line, which would never end; the others do.
        if (listener->IsHearing || !State().Listeners.contains(number)) continue;
        listener->IsHearing = true;
        // If the listener throws, Guard logs that, which leads back into Hear. IsHearing is still
        // set then, so the faulty listener is not called for its own exception.
        Guard("a log listener", [&] { listener->Call(line); });
        listener->IsHearing = false;
    }
}

void Write(LogLine line) {
    static constexpr const char* Names[] = {"info", "warning", "error", "exception"};
    LogState& state = State();
    {
        // The lock ends with this block, before Hear: a listener that logs comes back to Write and
        // would otherwise wait for a lock that its own thread holds.
        const std::lock_guard guard(state.Lock);
        std::fprintf(stderr, "[%s] %s\n%s", Names[static_cast<int>(line.Kind)], line.Text.c_str(),
                     line.Trace.c_str());
        if (std::this_thread::get_id() != state.Main) {
            state.Waiting.push_back(std::move(line));
            return;
        }
    }
    Hear(line);
}

}  // namespace

void LogInfo(std::string_view text) { Write({LogKind::Info, std::string(text)}); }
void LogWarning(std::string_view text) { Write({LogKind::Warning, std::string(text)}); }
void LogError(std::string_view text) { Write({LogKind::Error, std::string(text)}); }

void LogException(const std::exception& fault, std::string_view where) {
    std::string text = fault.what();
    if (!where.empty()) text += " (in " + std::string(where) + ")";
    Write({LogKind::Exception, std::move(text), LastTrace()});
}

int AddLogListener(LogListener listener) {
    LogState& state = State();
    state.Listeners[state.NextNumber] = std::make_shared<Listener>(Listener{std::move(listener)});
    return state.NextNumber++;
}

void RemoveLogListener(int number) { State().Listeners.erase(number); }

void DeliverLog() {
    std::vector<LogLine> lines;
    {
        const std::lock_guard guard(State().Lock);
        // The swap keeps the lock short and lets listeners log freely. Lines that other threads
        // add during the delivery wait for the next call.
        lines.swap(State().Waiting);
    }
    for (const LogLine& line : lines) Hear(line);
}

void Fail(std::string_view what) { throw Fault(std::string(what)); }

}  // namespace engine
