#include "base/Turns.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr double HalfForgotten = 1, Much = 0.1;  // seconds

}  // namespace

Turns::Turn::Turn(Turns& turns) : _turns(turns) {
    std::unique_lock lock(_turns._mutex);
    if (_turns._free > 0)
        --_turns._free;
    else
        _turns.Wait(lock, 0);
    _since = Clock::now();
}

Turns::Turn::~Turn() {
    const std::lock_guard lock(_turns._mutex);
    _turns.Note(_names, _since);
    _turns.CallNext();
}

void Turns::Turn::BelongsTo(std::vector<std::string> names) {
    std::unique_lock lock(_turns._mutex);
    _names = std::move(names);
    const auto row = std::size_t(std::ranges::count_if(
        _names, [&](const std::string& name) { return _turns.Lately(name, Clock::now()) > Much; }));
    if (_turns._rows.empty() || _turns._rows.begin()->first >= row) return;
    _turns.CallNext();
    _turns.Wait(lock, row);
    _since = Clock::now();
}

void Turns::Wait(std::unique_lock<std::mutex>& lock, std::size_t row) {
    Waiting self;
    _rows[row].push_back(&self);
    self.Called.wait(lock, [&] { return self.IsCalled; });
}

void Turns::CallNext() {
    if (_rows.empty()) {
        ++_free;
        return;
    }
    const auto row = _rows.begin();
    Waiting& next = *row->second.front();
    row->second.pop_front();
    if (row->second.empty()) _rows.erase(row);
    next.IsCalled = true;
    next.Called.notify_one();
}

double Turns::Lately(const std::string& name, Clock::time_point now) const {
    const auto use = _uses.find(name);
    if (use == _uses.end()) return 0;
    const std::chrono::duration<double> ago = now - use->second.Noted;
    return use->second.Seconds * std::exp2(-ago.count() / HalfForgotten);
}

void Turns::Note(const std::vector<std::string>& names, Clock::time_point since) {
    constexpr std::chrono::seconds Forgotten{10};
    const Clock::time_point now = Clock::now();
    const std::chrono::duration<double> taken = now - since;
    for (const std::string& name : names) _uses[name] = {Lately(name, now) + taken.count(), now};
    if (now < _nextLook) return;
    _nextLook = now + Forgotten;
    std::erase_if(_uses, [&](const auto& use) { return use.second.Noted + Forgotten < now; });
}
