/*
 * Lets the vorbisfile library decode an .ogg file that lies in memory, by giving it callbacks that
 * read and seek in a string. If the file can't be opened the decoder is dropped and IsOpen is
 * false; the other methods may then not be called, as they use the decoder unchecked. Read and
 * Rewind share one position in the stream.
 */
#include "engine/sound/SoundReader.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cstring>

namespace engine {

// The library keeps this object's address as its source, so it lives on the heap and stays in
// place.
struct SoundReader::Decoder {
    explicit Decoder(const std::string& bytes) : File(bytes) {}
    const std::string& File;
    size_t At = 0;
    OggVorbis_File Stream{};
};

namespace {

// A template because Decoder is private to SoundReader: the constructor may name it, a free
// function may not.
template <class Decoder>
ov_callbacks Callbacks() {
    ov_callbacks callbacks{};
    callbacks.read_func = [](void* to, size_t size, size_t count, void* source) {
        auto& decoder = *static_cast<Decoder*>(source);
        // At never exceeds the size, so this can't wrap around. At the end it gives 0 bytes, which
        // the library takes as the end of the file.
        const size_t bytes = std::min(size * count, decoder.File.size() - decoder.At);
        std::memcpy(to, decoder.File.data() + decoder.At, bytes);
        decoder.At += bytes;
        return size == 0 ? 0 : bytes / size;
    };
    callbacks.seek_func = [](void* source, ogg_int64_t offset, int whence) {
        auto& decoder = *static_cast<Decoder*>(source);
        const auto size = static_cast<ogg_int64_t>(decoder.File.size());
        const ogg_int64_t base = whence == SEEK_SET   ? 0
                                 : whence == SEEK_CUR ? static_cast<ogg_int64_t>(decoder.At)
                                                      : size;
        // Refuses places outside the file, which keeps At between 0 and the size as reading needs
        // it.
        if (base + offset < 0 || base + offset > size) return -1;
        decoder.At = static_cast<size_t>(base + offset);
        return 0;
    };
    callbacks.tell_func = [](void* source) { return static_cast<long>(static_cast<Decoder*>(source)->At); };
    return callbacks;
}

}  // namespace

SoundReader::SoundReader(const std::string& file) : _decoder(std::make_unique<Decoder>(file)) {
    // The library clears the stream itself when opening fails, so ov_clear isn't needed then.
    if (ov_open_callbacks(_decoder.get(), &_decoder->Stream, nullptr, 0, Callbacks<Decoder>()) != 0)
        _decoder.reset();
}

SoundReader::~SoundReader() {
    if (_decoder) ov_clear(&_decoder->Stream);
}

int SoundReader::Channels() const { return ov_info(&_decoder->Stream, -1)->channels; }
int SoundReader::Rate() const { return static_cast<int>(ov_info(&_decoder->Stream, -1)->rate); }
double SoundReader::Length() const { return ov_time_total(&_decoder->Stream, -1); }
void SoundReader::Rewind() { ov_pcm_seek(&_decoder->Stream, 0); }

size_t SoundReader::Read(int16_t* samples, size_t count) {
    size_t done = 0;
    // The library hands out a small part per call, so it is asked until the buffer is full. The
    // arguments 0, 2 and 1 ask for little-endian, 16 bits and signed.
    while (done < count) {
        int section = 0;
        const long bytes = ov_read(&_decoder->Stream, reinterpret_cast<char*>(samples + done),
                                   static_cast<int>((count - done) * sizeof(int16_t)), 0, 2, 1, &section);
        if (bytes == OV_HOLE) continue;  // a damaged piece is left out
        // 0 is the end of the stream, and other errors end the reading too.
        if (bytes <= 0) break;
        done += static_cast<size_t>(bytes) / sizeof(int16_t);
    }
    return done;
}

}  // namespace engine
