/*
 * Decides by fingerprints which files have to be made, and remembers them in a ledger. The
 * constructor reads the ledger, Add registers jobs, Run makes the outdated ones in parallel, and
 * SweepOld deletes what no Add call asked for. SweepOld therefore has to come after all Add calls.
 */
#include "common/Workshop.h"

#include "common/Canvas.h"
#include "common/Parallel.h"

#include <fstream>
#include <mutex>
#include <stdexcept>

namespace art {

namespace {

uint64_t Fingerprint(const std::string& text, uint64_t start = 14695981039346656037u) {
    for (const char c : text) start = (start ^ uint8_t(c)) * 1099511628211u;
    return start;
}

}  // namespace

Workshop::Workshop(std::filesystem::path ledger, const std::string& all)
    : _ledger(std::move(ledger)), _all(Fingerprint(all)) {
    std::ifstream in(_ledger);
    uint64_t recipe = 0;
    // A line is the fingerprint in hex, one space, which ignore() skips, and the path up to the
    // line's end, so paths may contain spaces.
    for (std::string file; in >> std::hex >> recipe && in.ignore() && std::getline(in, file);)
        if (std::filesystem::path(file).is_relative())
            _made[(_ledger.parent_path() / file).string()] = recipe;
}

void Workshop::Add(std::filesystem::path file, const std::string& recipe, std::function<std::string()> make) {
    // The hash goes on from that of `all`, so a change there alters every fingerprint.
    const uint64_t print = Fingerprint(recipe, _all);
    if (!_wanted.emplace(file.string(), print).second)
        throw std::runtime_error("made twice: " + file.string());
    _jobs.push_back({std::move(file), print, std::move(make)});
}

bool Workshop::Run() {
    std::vector<const Job*> open;
    for (const Job& job : _jobs) {
        const auto made = _made.find(job.File.string());
        if (made == _made.end() || made->second != job.Recipe || !std::filesystem::exists(job.File))
            open.push_back(&job);
    }
    std::mutex mutex;
    std::string failures;
    InParallel(open.size(), [&](size_t i) {
        try {
            // Making and writing happen outside the lock, so that jobs run side by side. The
            // fingerprint is recorded only after the write, so a failed job is tried again in the
            // next build.
            WriteIfChanged(open[i]->File, open[i]->Make());
            const std::lock_guard lock(mutex);
            _made[open[i]->File.string()] = open[i]->Recipe;
        } catch (const std::exception& error) {
            const std::lock_guard lock(mutex);
            failures += "\n  " + open[i]->File.string() + ": " + error.what();
        }
    });
    _jobs.clear();
    // Written after failures too: the next build does not repeat the files that were made.
    Write();
    if (!failures.empty()) throw std::runtime_error("not made:" + failures);
    return !open.empty();
}

void Workshop::SweepOld() {
    for (auto made = _made.begin(); made != _made.end();) {
        if (_wanted.count(made->first)) {
            ++made;
        } else {
            std::filesystem::remove(made->first);
            made = _made.erase(made);
        }
    }
    Write();
}

void Workshop::Write() const {
    std::string text;
    for (const auto& [file, recipe] : _made) {
        char number[20];
        std::snprintf(number, sizeof number, "%016llx ", static_cast<unsigned long long>(recipe));
        text +=
            number + std::filesystem::path(file).lexically_relative(_ledger.parent_path()).string() + "\n";
    }
    WriteIfChanged(_ledger, text);
}

}  // namespace art
