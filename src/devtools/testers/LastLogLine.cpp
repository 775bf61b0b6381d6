/*
 * Listens to the log from creation to destruction. A line that starts with one of the Beginnings
 * replaces the label's text, cut to a fixed length; other lines leave the last match in place.
 */
#include "devtools/testers/LastLogLine.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Label.h"

#include <algorithm>

AUTHORED(LastLogLine, Component, Beginnings);

namespace {

constexpr size_t MostCharacters = 600;  // longer lines are cut here, but not in the log

}  // namespace

void LastLogLine::OnCreated() {
    _listener = engine::AddLogListener([this](const engine::LogLine& line) {
        const auto begins = [&](const std::string& beginning) { return line.Text.starts_with(beginning); };
        // With no Beginnings, no line matches and the label never changes.
        if (std::ranges::any_of(Beginnings, begins))
            Host().Get<engine::Label>()->SetText(engine::Substring(line.Text, 0, MostCharacters));
    });
}

// The listener holds a pointer to this component, so it must go before the component does.
void LastLogLine::OnDestroyed() { engine::RemoveLogListener(_listener); }
