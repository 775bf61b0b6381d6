/*
 * Keeps two lists: components with a function that hands over their changes, and components that
 * can say whether a message is under way. TellAll hands over at once, while TellSoon does so
 * through a routine that each further call starts afresh. Entries hold references, so those of
 * ended components are passed over.
 */
#include "engine/core/Untold.h"

#include "engine/core/Clock.h"
#include "engine/core/Component.h"
#include "engine/core/Log.h"
#include "engine/core/Scheduler.h"

#include <algorithm>

namespace engine::Untold {
namespace {

constexpr double Pause = 1;  // seconds after the last tap until changes are handed over

struct Holder {
    Ref<Component> Owner{};
    std::function<void()> Tell{};
    RoutineHandle Later{};
};
struct Messenger {
    Ref<Component> Owner{};
    std::function<bool()> IsUnderWay{};
};

std::vector<Holder>& All() {
    static std::vector<Holder> all;
    return all;
}
std::vector<Messenger>& Messengers() {
    static std::vector<Messenger> all;
    return all;
}

template <class Entry>
void Add(std::vector<Entry>& list, Entry entry) {
    // Entries of ended components are dropped here, so the lists do not grow with each scene.
    std::erase_if(list, [](const Entry& one) { return !one.Owner; });
    list.push_back(std::move(entry));
}

void Tell(const Ref<Component>& owner, const std::function<void()>& tell) {
    if (owner) Guard("telling what was held back", tell);
}

// Takes its parameters by value: they must outlive the wait, which the caller's variables may not.
Routine TellLater(Ref<Component> owner, std::function<void()> tell) {
    co_await RealSeconds(Pause);
    Tell(owner, tell);
}

}  // namespace

void Keep(Component& holder, std::function<void()> tell) {
    Add(All(), {.Owner = Ref(holder), .Tell = std::move(tell)});
}

std::vector<const Component*> Holders() {
    std::vector<const Component*> holders;
    for (const Holder& one : All())
        if (one.Owner) holders.push_back(one.Owner.Get());
    return holders;
}

void TellAll() {
    // Telling one holder may add others: goes through a copy of the list.
    const std::vector<Holder> all = All();
    // Stops the timers first, or the same changes would be handed over again after the pause.
    for (Holder& holder : All()) holder.Later.Stop();
    for (const Holder& holder : all) Tell(holder.Owner, holder.Tell);
}

void TellSoon(Component& holder) {
    for (Holder& one : All()) {
        if (!(one.Owner == &holder)) continue;
        // Restarts the wait: taps at 0 and 0.6 seconds lead to one call at about 1.6.
        one.Later.Stop();
        one.Later = StartRoutineFor(holder, TellLater(one.Owner, one.Tell));
    }
}

void WaitFor(Component& messenger, std::function<bool()> isUnderWay) {
    Add(Messengers(), {Ref(messenger), std::move(isUnderWay)});
}

bool IsUnderWay() {
    return std::ranges::any_of(Messengers(),
                               [](const Messenger& one) { return one.Owner && one.IsUnderWay(); });
}

}  // namespace engine::Untold
