#include "sounds/music/Voicing.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <stdexcept>

namespace sound {

namespace {

using Spelling = std::vector<int>;

std::vector<Spelling> AllSpellings(const Chord& chord, int low, int high, int tones) {
    std::vector<Spelling> all;
    Spelling now;
    const std::function<void(int)> add = [&](int from) {
        if (int(now.size()) == tones) {
            std::vector<int> classes;
            for (const int pitch : now) classes.push_back(pitch % 12);
            size_t missing = 0;
            for (const int tone : chord.Tones) missing += !std::count(classes.begin(), classes.end(), tone);
            if (missing <= chord.Tones.size() - std::min(chord.Tones.size(), size_t(tones)))
                all.push_back(now);
            return;
        }
        for (int pitch = from; pitch <= high; ++pitch) {
            if (!now.empty() && pitch - now.back() > 12) return;
            if (!std::count(chord.Tones.begin(), chord.Tones.end(), pitch % 12)) continue;
            now.push_back(pitch);
            add(pitch + 2);
            now.pop_back();
        }
    };
    add(low);
    if (all.empty()) throw std::runtime_error("no room for " + chord.Name);
    return all;
}

double Cost(const Spelling& spelling, int low, int high) {
    double middle = 0;
    for (const int pitch : spelling) middle += pitch / double(spelling.size());
    return std::abs(middle - (low + high) / 2.0) * 0.5;
}

double Way(const Spelling& from, const Spelling& to) {
    double cost = 0;
    for (size_t a = 0; a < from.size(); ++a) {
        const int move = to[a] - from[a];
        cost += std::abs(move) + (std::abs(move) > 4 ? 3 : 0);
        for (size_t b = a + 1; b < from.size(); ++b) {
            const int before = (from[b] - from[a]) % 12, after = (to[b] - to[a]) % 12;
            if (before == after && (after == 0 || after == 7) && move && move == to[b] - from[b]) cost += 25;
        }
    }
    return cost;
}

}  // namespace

std::vector<Spelling> SpellChords(const std::vector<Chord>& chords, int low, int high, int tones) {
    struct Step {
        Spelling Tones{};
        double Cost = 0;
        size_t Before = 0;
    };
    std::vector<std::vector<Step>> steps;
    for (const Chord& chord : chords) {
        std::vector<Step> now;
        for (Spelling& spelling : AllSpellings(chord, low, high, tones)) {
            Step step{std::move(spelling), 0, 0};
            if (!steps.empty()) {
                double best = 1e9;
                for (size_t i = 0; i < steps.back().size(); ++i) {
                    const double cost = steps.back()[i].Cost + Way(steps.back()[i].Tones, step.Tones);
                    if (cost < best) best = cost, step.Before = i;
                }
                step.Cost = best;
            }
            step.Cost += Cost(step.Tones, low, high);
            now.push_back(std::move(step));
        }
        steps.push_back(std::move(now));
    }
    std::vector<Spelling> spelled(steps.size());
    size_t at = 0;
    for (size_t i = steps.size(); i-- > 0;) {
        if (i + 1 == steps.size())
            for (size_t n = 0; n < steps[i].size(); ++n)
                if (steps[i][n].Cost < steps[i][at].Cost) at = n;
        spelled[i] = steps[i][at].Tones;
        at = steps[i][at].Before;
    }
    return spelled;
}

int BassOf(const Chord& chord, int low) { return low + ((chord.Bass - low) % 12 + 12) % 12; }

}  // namespace sound
