/*
 * Loads sounds and keeps them in memory in one of two forms: the bytes of an .ogg file, or
 * finished samples. An empty _file marks the second form, and Samples gives the same kind of
 * result for both. Both factories count the sound and the destructor takes it off again, so
 * CountSounds is right as long as new sounds are made through them.
 */
#include "engine/sound/Sound.h"

#include "engine/core/AssetCache.h"
#include "engine/core/Log.h"
#include "engine/sound/SoundDevice.h"
#include "engine/sound/SoundReader.h"

namespace engine {
namespace {

size_t inMemory = 0;

// Memory is taken for the length that a file claims, so its values must be possible. Sounds of more than two
// channels would have to be mixed first.
bool IsSound(const SoundReader& reader) {
    // IsOpen has to be asked first, because the other questions need the decoder that a failed
    // reader no longer has. A negative length is an error code of the library.
    return reader.IsOpen() && reader.Channels() <= 2 && reader.Rate() >= 8000 && reader.Rate() <= 192000 &&
           reader.Length() >= 0;
}

}  // namespace

std::shared_ptr<Sound> Sound::Load(std::string_view name) {
    static AssetCache<Sound> known(Forget::WhenUnused);
    // The replacement is a tenth of a second of silence: 4410 samples at 44100 a second.
    return known.Get(
        name, [&] { return Read(name); }, [&] { return Of(std::vector<int16_t>(4410), 1, 44100); });
}

std::shared_ptr<Sound> Sound::Read(std::string_view name) {
    std::optional<std::string> file = ReadAsset(std::string(name) + ".ogg");
    if (!file) {
        LogError("There is no sound " + std::string(name));
        return nullptr;
    }
    const SoundReader reader(*file);
    if (!IsSound(reader)) {
        LogError("The sound " + std::string(name) + " can't be read");
        return nullptr;
    }
    std::shared_ptr<Sound> sound(new Sound());
    ++inMemory;
    sound->_name = std::string(name);
    sound->_channels = reader.Channels();
    sound->_rate = reader.Rate();
    sound->_length = static_cast<float>(reader.Length());
    // The reader refers to these bytes, so they are moved away only after the last question to it.
    sound->_file = std::move(*file);
    return sound;
}

std::shared_ptr<Sound> Sound::Of(std::vector<int16_t> samples, int channels, int rate) {
    std::shared_ptr<Sound> sound(new Sound());
    ++inMemory;
    sound->_channels = channels;
    sound->_rate = rate;
    // The samples of all channels are counted together, so 88200 of them in stereo at 44100 last
    // one second. Channels and rate must be above 0.
    sound->_length = static_cast<float>(samples.size()) / static_cast<float>(channels * rate);
    sound->_samples = std::move(samples);
    return sound;
}

std::vector<int16_t> Sound::Samples() const {
    if (_file.empty()) return _samples;
    SoundReader reader(_file);
    // The 1 makes up for the fraction that the cast cuts off. Two seconds in stereo at 44100 take
    // room for 88201 * 2 samples, and the resize then keeps what was really decoded.
    std::vector<int16_t> samples(static_cast<size_t>(reader.Length() * _rate + 1) *
                                 static_cast<size_t>(_channels));
    samples.resize(reader.Read(samples.data(), samples.size()));
    return samples;
}

Sound::~Sound() {
    --inMemory;
    // The device finds its buffers by the sound's address. Left there, the buffer would be played
    // for a later sound at the same address.
    SoundDevice::Forget(*this);
}

size_t SoundDevice::CountSounds() { return inMemory; }

}  // namespace engine
