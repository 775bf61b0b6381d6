/*
 * Makes the echoes of a room with a network of eight delay lines that feed each other. The dry
 * sound is delayed, smeared by Diffuse and fed into the lines. Each sample, all lines are read and
 * damped first, then their mix is written back together with the new input. The result is longer
 * than the dry sound, to hold the fading echoes.
 */
#include "sounds/kit/Reverb.h"

#include <array>
#include <cmath>
#include <numbers>

namespace sound {

namespace {

constexpr int Lines = 8;

// A ring in which _at marks the oldest sample, the one that Put overwrites next. So a value must
// be read before Put is called.
class Delay {
  public:
    explicit Delay(size_t size) : _line(size) {}
    float Last() const { return _line[_at]; }
    // The value `back` samples after the oldest one, also between two samples. The reverb moves this place
    // slowly, so that echoes do not ring like a pipe.
    float Near(double back) const {
        const double place = double(_at) + back;
        const size_t whole = size_t(place);
        const float part = float(place - double(whole));
        return _line[whole % _line.size()] * (1 - part) + _line[(whole + 1) % _line.size()] * part;
    }
    void Put(float x) {
        _line[_at] = x;
        if (++_at == _line.size()) _at = 0;
    }

  private:
    Samples _line;
    size_t _at = 0;
};

// Smears a click into a dense cloud and leaves the spectrum as it is.
void Diffuse(Samples& samples, size_t length, float amount) {
    Delay line(length);
    for (float& x : samples) {
        const float old = line.Last(), in = x - amount * old;
        line.Put(in);
        x = old + amount * in;
    }
}

struct Line {
    Delay Echo;
    double Damped = 0, Keep = 0, KeepTop = 0, Soften = 0, Wander = 0;
};

}  // namespace

Stereo Reverberate(const Stereo& dry, const Room& room) {
    // After 1.1 times Ring the echoes are down by about 66 dB.
    const size_t delay = SamplesIn(room.Delay), size = dry.Size() + SamplesIn(room.Ring * 1.1) + delay;
    Samples left(size), right(size);
    for (size_t i = 0; i < dry.Size(); ++i) {
        left[i + delay] = dry.Left[i];
        right[i + delay] = dry.Right[i];
    }
    for (const size_t length : {142u, 379u, 107u, 277u}) Diffuse(left, length, 0.62f);
    // Other lengths than on the left make the two sides differ, which sounds wide.
    for (const size_t length : {151u, 367u, 113u, 269u}) Diffuse(right, length, 0.62f);

    std::vector<Line> lines;
    for (const int length : {1433, 1601, 1867, 2053, 2251, 2399, 2617, 2797}) {
        const double samples = length * room.Size;
        Line line{Delay(size_t(samples))};
        // Loss per pass, so that 60 dB are gone after Ring seconds. With 1433 samples and 1.8 s it
        // is about 0.88.
        line.Keep = std::pow(10, -3 * samples / (room.Ring * Rate));
        // Used on top of Keep, this gives the high part the third power of Keep: three times the
        // fall in dB.
        line.KeepTop = line.Keep * line.Keep;
        line.Soften = 1 - std::exp(-2 * std::numbers::pi * room.Bright / Rate);
        line.Wander = double(lines.size()) * 0.9;
        lines.push_back(std::move(line));
    }

    Stereo wet;
    wet.Resize(size);
    std::array<double, Lines> echo{};
    for (size_t i = 0; i < size; ++i) {
        double sum = 0;
        for (int n = 0; n < Lines; ++n) {
            Line& line = lines[size_t(n)];
            // Moves between 1 and 11 samples, at another speed in each line.
            const double wander = 6 + 5 * std::sin(line.Wander + double(i) * (0.00007 + 0.000011 * n));
            const double x = line.Echo.Near(wander);
            line.Damped += line.Soften * (x - line.Damped);
            echo[size_t(n)] = line.Keep * (line.Damped + line.KeepTop * (x - line.Damped));
            sum += echo[size_t(n)];
        }
        // Taking this share from every line mixes them without changing their total energy, so
        // only Keep and KeepTop set how the echoes die away.
        const double shared = sum * 2 / Lines;
        for (int n = 0; n < Lines; ++n)
            lines[size_t(n)].Echo.Put(float((n % 2 ? right[i] : left[i]) + echo[size_t(n)] - shared));
        wet.Left[i] = float(0.35 * (echo[0] - echo[2] + echo[4] - echo[6] + 0.5 * (echo[1] + echo[5])));
        wet.Right[i] = float(0.35 * (echo[1] - echo[3] + echo[5] - echo[7] + 0.5 * (echo[2] + echo[6])));
    }
    return wet;
}

}  // namespace sound
