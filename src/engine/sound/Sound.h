#pragma once
#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A sound. Those up to 6 seconds are decoded when they are first played, longer ones while they play.
class Sound {
  public:
    // The asset <name>.ogg, read once and shared. Silence and a line in the log if it is missing or damaged.
    static std::shared_ptr<Sound> Load(std::string_view name);
    static std::shared_ptr<Sound> Of(std::vector<int16_t> samples, int channels, int rate);
    ~Sound();

    const std::string& Name() const { return _name; }
    float Length() const { return _length; }  // seconds
    int Channels() const { return _channels; }
    int Rate() const { return _rate; }
    bool IsLong() const { return !_file.empty() && _length > 6; }

    // The bytes of the .ogg file; empty for a sound that was made of samples.
    const std::string& File() const { return _file; }
    std::vector<int16_t> Samples() const;  // decoded at each call: the device keeps its own copy

  private:
    Sound() = default;
    static std::shared_ptr<Sound> Read(std::string_view name);

    std::string _name{}, _file{};
    std::vector<int16_t> _samples{};
    int _channels = 1, _rate = 44100;
    float _length = 0;
};

}  // namespace engine
