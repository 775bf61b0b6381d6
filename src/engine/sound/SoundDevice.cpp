/*
 * Plays sounds through OpenAL, on the default output or, without one, on a loopback device that is
 * rendered by the clock. One Device owns the output and knows the living voices by plain pointers.
 * A short sound is decoded into one buffer that its voices share, while a long one is streamed
 * through a few small buffers that Feed has to refill. When the output changes, the old sources
 * and buffers are given up and each voice decides in GoOn whether to start again. Step drives the
 * loopback and the search for an output.
 */
#define AL_ALEXT_PROTOTYPES
#include "engine/sound/SoundDevice.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundReader.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>
#ifdef __linux__
#include <sys/mman.h>
#include <unistd.h>
#endif

namespace engine {
namespace {

// Open asks the loopback device for this rate and PlayUnheard counts with it. They have to agree,
// or unheard sounds would run too fast or too slow.
constexpr int Rate = 44100;
// Four pieces of a quarter of a second keep up to one second decoded ahead at normal pitch. A
// frame that takes longer lets the source run dry, and Feed has to start it again.
constexpr int PieceCount = 4;
constexpr double PieceSeconds = 0.25;
// A mono sound is split between both speakers. This factor makes it as loud as the same sound in stereo.
constexpr float OneForBoth = 1.675f;

constexpr double PauseOfAsking = 5;  // seconds between two searches for an output while there is none

bool isGone = false;  // at the end of the program sounds may outlive the device

#ifdef __linux__
// Lets the system move the game to another output, such as headphones, or one chosen in the system's
// settings. The library allows this only by a file, which has to be named before there are other threads.
[[maybe_unused]] const bool maybeMoved = [] {
    constexpr std::string_view Settings = "[pulse]\nallow-moves = true\n";
    // The library opens the file by its path under /proc/self/fd, so the descriptor stays open.
    // The last 0 of setenv leaves a value alone that was set from outside.
    const int file = memfd_create("sound", MFD_CLOEXEC);
    return file >= 0 && write(file, Settings.data(), Settings.size()) > 0 &&
           setenv("ALSOFT_CONF", ("/proc/self/fd/" + std::to_string(file)).c_str(), 0) == 0;
}();
#endif

class Device {
  public:
    static Device& Instance() {
        static Device device;
        return device;
    }
    ~Device() {
        // Voices and sounds destroyed after this point check the flag and keep away from the
        // device.
        isGone = true;
        Close();
    }

    bool IsOpen() {
        // The opening is tried once. If it fails, _opened stays true and later calls return false
        // without another try.
        if (!_opened) Open(Output());
        return _context != nullptr;
    }

    // Opens an output again when the sound server has ended, or when an output without a server is gone. All
    // other changes of the output are up to the system.
    void Follow(double seconds) {
        // A program that hasn't had a real output yet doesn't search for one here; it takes Reopen
        // to do that.
        if (!_wasHeard) return;
        _untilAsked -= seconds;
        // While unheard it waits for the pause to pass, otherwise it goes on only if the output
        // was lost.
        if (_silent ? _untilAsked > 0 : IsConnected()) return;
        // An output lost within 5 seconds of the last search isn't replaced at once: the sounds go
        // unheard first, and the next search follows after the pause.
        ALCdevice* output = _untilAsked > 0 ? nullptr : Output();
        _untilAsked = PauseOfAsking;
        // When a search finds nothing while sounds are already unheard, they are left running
        // instead of being moved for no gain.
        if (output || !_silent) MoveTo(output);
    }
    void Reopen() { MoveTo(Output()); }

    void PlayUnheard(double seconds) {
        if (!_silent || !_context) return;
        // Plays a second at most, however long the client was suspended.
        _due = std::min(_due + seconds * Rate, 1.0 * Rate);
        // Whole samples are played and the fraction is kept for the next frame. A frame of 1/144
        // second is worth 306.25 samples: 306 are played and 0.25 stays in _due.
        const auto count = static_cast<size_t>(_due);
        _due -= static_cast<double>(count);
        if (count == 0) return;
        // Two floats for each moment, matching the stereo float format that Open asks for.
        _samples.resize(count * 2);
        alcRenderSamplesSOFT(_device, _samples.data(), static_cast<ALCsizei>(count));
        double sum = 0;
        for (const float sample : _samples) sum += static_cast<double>(sample) * sample;
        // The root of the mean square, so a steady 0.5 gives 0.5.
        Loudness = static_cast<float>(std::sqrt(sum / static_cast<double>(_samples.size())));
    }

    void SetPaused(bool paused) {
        // Remembered even without a context, so that Open can pause an output that comes later.
        // The loopback device needs no pause, as it moves on only when PlayUnheard renders.
        _paused = paused;
        if (!_context || _silent) return;
        paused ? alcDevicePauseSOFT(_device) : alcDeviceResumeSOFT(_device);
    }

    bool WantsSilence = false;
    float Loudness = 0;
    // A voice enters itself when it is made and leaves in its destructor, so these pointers stay
    // valid.
    std::vector<Voice*> Voices{};
    std::unordered_map<const Sound*, ALuint> Buffers{};  // decoded short sounds

  private:
    ALCdevice* Output() const { return WantsSilence ? nullptr : alcOpenDevice(nullptr); }
    void MoveTo(ALCdevice* output) {
        // The order matters. The old buffer numbers mean nothing to a new device, so they are
        // forgotten before the voices go on and decode their sounds again.
        Close();
        Buffers.clear();
        Open(output);
        for (Voice* voice : Voices) voice->GoOn();
    }
    bool IsConnected() const {
        ALCint connected = ALC_TRUE;
        alcGetIntegerv(_device, ALC_CONNECTED, 1, &connected);
        return connected == ALC_TRUE;
    }
    void Close() {
        // A context must not be current when it is destroyed, and it has to be gone before its
        // device is closed.
        alcMakeContextCurrent(nullptr);
        if (_context) alcDestroyContext(_context);
        if (_device) alcCloseDevice(_device);
        _context = nullptr;
        _device = nullptr;
    }
    // Without an output sounds are played unheard.
    void Open(ALCdevice* output) {
        _opened = true;
        _device = output;
        _silent = !output;
        // Many sounds at once are turned down together and never clip.
        const ALCint heard[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
        // A loopback device has no format of its own, so the context has to name channels, sample
        // type and rate.
        const ALCint unheard[] = {ALC_OUTPUT_LIMITER_SOFT,
                                  ALC_TRUE,
                                  ALC_FORMAT_CHANNELS_SOFT,
                                  ALC_STEREO_SOFT,
                                  ALC_FORMAT_TYPE_SOFT,
                                  ALC_FLOAT_SOFT,
                                  ALC_FREQUENCY,
                                  Rate,
                                  0};
        if (_silent) {
            if (!WantsSilence) LogInfo("There is no sound device");
            _device = alcLoopbackOpenDeviceSOFT(nullptr);
        }
        if (_device) _context = alcCreateContext(_device, _silent ? unheard : heard);
        // An output that opens but gives no context is closed and replaced by the loopback device.
        // The second call has _silent set, so it can't come here again.
        if (!_context && !_silent) {
            alcCloseDevice(_device);
            return Open(nullptr);
        }
        if (!_context) return LogError("Sound can't be played at all");
        _wasHeard |= !_silent;
        if (_paused) SetPaused(true);  // a new output starts paused while the client is in the background
        // The distance model belongs to the current context, so it is set after this.
        alcMakeContextCurrent(_context);
        // With the library's default distances a mono sound 4 units away has a quarter of its
        // gain, and one nearer than 1 unit gets no louder.
        alDistanceModel(AL_INVERSE_DISTANCE_CLAMPED);
    }

    ALCdevice* _device = nullptr;
    ALCcontext* _context = nullptr;
    std::vector<float> _samples{};
    double _due = 0, _untilAsked = 0;
    bool _opened = false, _silent = false, _wasHeard = false, _paused = false;
};

ALenum FormatOf(const Sound& sound) { return sound.Channels() == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16; }

void Send(unsigned buffer, const Sound& sound, const std::vector<int16_t>& samples) {
    // The library copies the samples, so the caller may reuse its vector at once. The size is in
    // bytes.
    alBufferData(buffer, FormatOf(sound), samples.data(),
                 static_cast<ALsizei>(samples.size() * sizeof(int16_t)), sound.Rate());
}

}  // namespace

// Only sets a wish, which is read when an output is next opened.
void SoundDevice::UseSilence() { Device::Instance().WantsSilence = true; }
void SoundDevice::SetPaused(bool paused) { Device::Instance().SetPaused(paused); }
float SoundDevice::Loudness() { return Device::Instance().Loudness; }
void SoundDevice::Reopen() { Device::Instance().Reopen(); }
void SoundDevice::Step() {
    Device::Instance().PlayUnheard(Clock::UnscaledDelta());
    Device::Instance().Follow(Clock::UnscaledDelta());
}

// Called by the sound's destructor. A voice shares ownership of its sound and deletes its source
// first, so no source uses the buffer by now. Long sounds have no entry here.
void SoundDevice::Forget(const Sound& sound) {
    if (isGone) return;
    auto& buffers = Device::Instance().Buffers;
    const auto found = buffers.find(&sound);
    if (found == buffers.end()) return;
    alDeleteBuffers(1, &found->second);
    buffers.erase(found);
}

// ---- voices -----------------------------------------------------------------------------------------------

struct Voice::Pieces {
    // The reader keeps a reference to the file's bytes. Voice declares _sound before _pieces, so
    // the sound outlives the reader.
    explicit Pieces(const Sound& sound) : Reader(sound.File()) {}
    SoundReader Reader;
    std::array<ALuint, PieceCount> Buffers{};
    std::vector<int16_t> Samples{};
    bool IsOver = false;
};

Voice::Voice(std::shared_ptr<Sound> sound, bool loops) : _sound(std::move(sound)), _loops(loops) {
    Device::Instance().Voices.push_back(this);
    // Has to come before Open, which chooses between streaming and a shared buffer by _pieces.
    if (_sound->IsLong()) _pieces = std::make_unique<Pieces>(*_sound);
    Open();
}

void Voice::Open() {
    if (!Device::Instance().IsOpen()) return;
    // Clears an older error, so that the check below speaks only of the new source.
    alGetError();
    alGenSources(1, &_source);
    if (alGetError() != AL_NO_ERROR) {
        _source = 0;  // too many sounds at once: this one is left out
        return;
    }
    // Places are given relative to the listener, who therefore never has to be moved.
    alSourcei(_source, AL_SOURCE_RELATIVE, AL_TRUE);
    // The library's default limit of 1 would cut off the factor for mono sounds.
    alSourcef(_source, AL_MAX_GAIN, OneForBoth);
    alSourcef(_source, AL_GAIN, 0);  // silent until SetGain
    if (_pieces) {
        alGenBuffers(PieceCount, _pieces->Buffers.data());
        for (const ALuint buffer : _pieces->Buffers) Fill(buffer);
    } else {
        // A new entry starts at 0, which means not decoded yet. The first voice of a sound fills
        // it and later ones reuse it.
        ALuint& buffer = Device::Instance().Buffers[_sound.get()];
        if (buffer == 0) {
            alGenBuffers(1, &buffer);
            Send(buffer, *_sound, _sound->Samples());
        }
        alSourcei(_source, AL_BUFFER, static_cast<ALint>(buffer));
        alSourcei(_source, AL_LOOPING, _loops ? AL_TRUE : AL_FALSE);
    }
}

void Voice::GoOn() {
    // The old source went with its context, so its number is dropped, not deleted. Short sounds
    // without a loop stay at 0 and count as finished. A long one goes on where the decoder stands,
    // so pieces that were queued but not yet heard are skipped. The gain is 0 again until the next
    // SetGain.
    const bool isMissed = std::exchange(_source, 0) != 0 && (_loops || _pieces);
    if (!isMissed) return;
    Open();
    Start();
}

Voice::~Voice() {
    if (isGone) return;
    std::erase(Device::Instance().Voices, this);
    if (_source == 0) return;
    // Buffers can't be deleted while a source holds them, so the source is stopped, emptied and
    // deleted first. The shared buffer of a short sound stays with the device.
    alSourceStop(_source);
    alSourcei(_source, AL_BUFFER, 0);
    alDeleteSources(1, &_source);
    if (_pieces) alDeleteBuffers(PieceCount, _pieces->Buffers.data());
}

void Voice::Start() {
    if (_source) alSourcePlay(_source);
}
void Voice::SetGain(float gain) {
    const float share = _sound->Channels() == 1 ? OneForBoth : 1;
    if (_source) alSourcef(_source, AL_GAIN, std::max(gain, 0.0f) * share);
}
void Voice::SetPitch(float pitch) {
    // The library takes only a pitch above 0, so 0 and less become a hundredth of the normal
    // speed.
    if (_source) alSourcef(_source, AL_PITCH, std::max(pitch, 0.01f));
}
void Voice::SetPlace(glm::vec3 place) {
    // The library's space is right-handed.
    if (_source) alSource3f(_source, AL_POSITION, place.x, place.y, -place.z);
}
void Voice::SetLoops(bool loops) {
    _loops = loops;
    // A streamed sound loops by rewinding in Fill. This setting would repeat the few queued pieces
    // instead.
    if (_source && !_pieces) alSourcei(_source, AL_LOOPING, loops ? AL_TRUE : AL_FALSE);
}

bool Voice::IsPlaying() const {
    if (!_source) return false;
    if (_loops) return true;
    ALint state = AL_STOPPED;
    alGetSourcei(_source, AL_SOURCE_STATE, &state);
    // A stream that ran dry in a long frame is stopped but not over, and counts as playing because
    // Feed starts it again.
    return state == AL_PLAYING || (_pieces && !_pieces->IsOver);
}

void Voice::Fill(unsigned buffer) {
    // At 44100 in stereo this is 11025 * 2 = 22050 samples.
    const auto size =
        static_cast<size_t>(PieceSeconds * _sound->Rate()) * static_cast<size_t>(_sound->Channels());
    std::vector<int16_t>& samples = _pieces->Samples;
    samples.resize(size);
    size_t filled = _pieces->Reader.Read(samples.data(), size);
    // A looping sound continues from its beginning within the same piece, so the seam has no gap.
    // Reading nothing right after a rewind ends the loop, which would otherwise never finish.
    while (filled < size && _loops) {
        _pieces->Reader.Rewind();
        const size_t more = _pieces->Reader.Read(samples.data() + filled, size - filled);
        if (more == 0) break;
        filled += more;
    }
    // A piece that isn't full is the last one.
    _pieces->IsOver = filled < size;
    if (filled == 0) return;
    samples.resize(filled);
    Send(buffer, *_sound, samples);
    alSourceQueueBuffers(_source, 1, &buffer);
}

void Voice::Feed() {
    if (!_source || !_pieces) return;
    ALint played = 0;
    alGetSourcei(_source, AL_BUFFERS_PROCESSED, &played);
    for (; played > 0; --played) {
        ALuint buffer = 0;
        alSourceUnqueueBuffers(_source, 1, &buffer);
        // Asks for _loops too, so that a sound whose loop is switched on during its last pieces
        // goes on.
        if (!_pieces->IsOver || _loops) Fill(buffer);
    }
    // Asked after the refilling, so that new pieces count. A source that hasn't been started yet
    // is in another state, AL_INITIAL, so Feed can't start it before its gain is set.
    ALint state = AL_STOPPED, queued = 0;
    alGetSourcei(_source, AL_SOURCE_STATE, &state);
    alGetSourcei(_source, AL_BUFFERS_QUEUED, &queued);
    // After a long frame, the source has played all its pieces and stopped: starts it again.
    if (state == AL_STOPPED && queued > 0) alSourcePlay(_source);
}

}  // namespace engine
