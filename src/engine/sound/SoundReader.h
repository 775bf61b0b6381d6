#pragma once
#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>

namespace engine {

// Decodes a Vorbis file piece by piece. The file's bytes have to live as long as the reader.
class SoundReader {
  public:
    explicit SoundReader(const std::string& file);
    ~SoundReader();
    SoundReader(const SoundReader&) = delete;
    SoundReader& operator=(const SoundReader&) = delete;

    bool IsOpen() const { return _decoder != nullptr; }
    int Channels() const;
    int Rate() const;
    double Length() const;                        // seconds
    size_t Read(int16_t* samples, size_t count);  // samples of all channels; fewer than `count` at the end
    void Rewind();

  private:
    struct Decoder;
    std::unique_ptr<Decoder> _decoder;
};

}  // namespace engine
