/*
 * Hands a fixed number of places to requests, by rows of waiting callers: the lowest row goes
 * first, and within a row its front. A Turn takes a free place or waits; its end notes the
 * processor time spent under its names and passes the place on. That noted work, which fades with
 * time, decides the row of later requests. One mutex guards all of this state.
 */
#include "base/Turns.h"

#include <algorithm>
#include <cmath>
#include <ctime>
#include <utility>

namespace {

constexpr double HalfForgotten = 1;  // seconds after which work counts half

// Seconds of processor time that this thread has used.
double Worked() {
    timespec time{};
    ::clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

}  // namespace

std::size_t Turns::InLine() const {
    const std::lock_guard lock(_mutex);
    std::size_t waiting = 0;
    for (const auto& [number, row] : _rows) waiting += row.size();
    return waiting;
}

Turns::Turn::Turn(Turns& turns, std::vector<std::string> names) : _turns(turns), _names(std::move(names)) {
    std::unique_lock lock(_turns._mutex);
    if (_turns._free > 0)
        --_turns._free;
    else
        _turns.Wait(lock, _names);
    // The clock counts this thread's work alone, so a Turn must end on the thread that began it.
    _before = Worked();
}

Turns::Turn::~Turn() {
    const std::lock_guard lock(_turns._mutex);
    _turns.Note(_names, Worked() - _before);
    _turns.CallNext();
}

void Turns::Turn::BelongsTo(std::vector<std::string> names) {
    std::unique_lock lock(_turns._mutex);
    _names = std::move(names);
    StepBack(lock);
}

void Turns::Turn::LetOthersGo() {
    std::unique_lock lock(_turns._mutex);
    const double worked = Worked();
    _turns.Note(_names, worked - std::exchange(_before, worked));
    StepBack(lock);
}

void Turns::Turn::StepBack(std::unique_lock<std::mutex>& lock) {
    if (_turns._rows.empty() || _turns._rows.begin()->first >= _turns.RowOf(_names)) return;
    // The place is given away before waiting: with a single place, nobody could otherwise call
    // this caller back.
    _turns.CallNext();
    _turns.Wait(lock, _names);
}

std::size_t Turns::RowOf(const std::vector<std::string>& names) const {
    const Clock::time_point now = Clock::now();
    return std::size_t(
        std::ranges::count_if(names, [&](const std::string& name) { return Lately(name, now) > _much; }));
}

void Turns::Wait(std::unique_lock<std::mutex>& lock, const std::vector<std::string>& names) {
    Waiting self{names};
    _rows[RowOf(names)].push_back(&self);
    self.Called.wait(lock, [&] { return self.IsCalled; });
}

void Turns::CallNext() {
    while (!_rows.empty()) {
        const auto first = _rows.begin();
        const std::size_t row = first->first;
        Waiting& next = *first->second.front();
        first->second.pop_front();
        if (first->second.empty()) _rows.erase(first);
        if (const std::size_t now = RowOf(next.Names);
            now > row) {  // the caller's other requests have caused much work since
            // The row rises with each such move and cannot exceed the number of the caller's
            // names, so the loop ends.
            _rows[now].push_back(&next);
            continue;
        }
        next.IsCalled = true;
        // Notified under the lock, as `next` lives on the waiting thread's stack and is gone once
        // Wait returns.
        next.Called.notify_one();
        return;
    }
    // Reached only with nobody in line. Otherwise the place passes straight to the next caller,
    // and no newcomer can take it in between.
    ++_free;
}

double Turns::Lately(const std::string& name, Clock::time_point now) const {
    const auto use = _uses.find(name);
    if (use == _uses.end()) return 0;
    const std::chrono::duration<double> ago = now - use->second.Noted;
    // 4 seconds of work noted 2 seconds ago count as 4 * 2^-2 = 1.
    return use->second.Seconds * std::exp2(-ago.count() / HalfForgotten);
}

void Turns::Note(const std::vector<std::string>& names, double seconds) {
    constexpr std::chrono::seconds Forgotten{10};
    const Clock::time_point now = Clock::now();
    for (const std::string& name : names) _uses[name] = {Lately(name, now) + seconds, now};
    if (now < _nextLook) return;
    _nextLook = now + Forgotten;
    std::erase_if(_uses, [&](const auto& use) { return use.second.Noted + Forgotten < now; });
}
