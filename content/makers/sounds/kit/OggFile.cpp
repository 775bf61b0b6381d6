/*
 * Turns samples into the bytes of an Ogg Vorbis file and back, all in memory. EncodeOgg sends the
 * headers first, then the sound in pieces, and last the mark of its end; after each piece
 * Encoder::Drain moves finished pages into the result. DecodeOgg lets the library pull its input
 * through Read and collects the samples by channel.
 */
#include "sounds/kit/OggFile.h"

#include <vorbis/vorbisenc.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cstring>
#include <stdexcept>

namespace sound {

namespace {

void Put(std::string& bytes, const ogg_page& page) {
    bytes.append(reinterpret_cast<const char*>(page.header), size_t(page.header_len));
    bytes.append(reinterpret_cast<const char*>(page.body), size_t(page.body_len));
}

// Owns the library's structures for one stream. They are set up in the order in which they depend
// on each other and cleared in reverse. State keeps a pointer to Info, so the encoder must not be
// copied.
struct Encoder {
    vorbis_info Info{};
    vorbis_comment Comment{};
    vorbis_dsp_state State{};
    vorbis_block Block{};
    ogg_stream_state Stream{};

    Encoder(int channels, double quality) {
        vorbis_info_init(&Info);
        if (vorbis_encode_init_vbr(&Info, channels, Rate, float(quality)))
            throw std::runtime_error("the sound encoder refuses its settings");
        vorbis_comment_init(&Comment);
        vorbis_analysis_init(&State, &Info);
        vorbis_block_init(&State, &Block);
        // Programs tell chained streams apart by this number; each of our files holds one stream.
        ogg_stream_init(&Stream, 1);
    }
    ~Encoder() {
        ogg_stream_clear(&Stream);
        vorbis_block_clear(&Block);
        vorbis_dsp_clear(&State);
        vorbis_comment_clear(&Comment);
        vorbis_info_clear(&Info);
    }
    Encoder(const Encoder&) = delete;
    Encoder& operator=(const Encoder&) = delete;

    // Takes all blocks that are ready through analysis and bitrate control into packets, and
    // packets into pages. A page comes out only when it is full enough; the rest waits in Stream
    // for a later call or the final flush.
    void Drain(std::string& bytes) {
        ogg_packet packet;
        ogg_page page;
        while (vorbis_analysis_blockout(&State, &Block) == 1) {
            vorbis_analysis(&Block, nullptr);
            vorbis_bitrate_addblock(&Block);
            while (vorbis_bitrate_flushpacket(&State, &packet)) {
                ogg_stream_packetin(&Stream, &packet);
                while (ogg_stream_pageout(&Stream, &page)) Put(bytes, page);
            }
        }
    }
};

struct Bytes {
    // Only a reference: the string must outlive the decoding.
    const std::string& All;
    size_t At = 0;
};

size_t Read(void* into, size_t size, size_t count, void* source) {
    Bytes& bytes = *static_cast<Bytes*>(source);
    // At the end this is 0, which tells the library that the file is over.
    const size_t length = std::min(size * count, bytes.All.size() - bytes.At);
    std::memcpy(into, bytes.All.data() + bytes.At, length);
    bytes.At += length;
    return length / size;
}

}  // namespace

std::string EncodeOgg(const std::vector<const Samples*>& channels, double quality) {
    Encoder encoder(int(channels.size()), quality);
    std::string bytes;
    ogg_packet head, comment, books;
    vorbis_analysis_headerout(&encoder.State, &encoder.Comment, &head, &comment, &books);
    for (ogg_packet* packet : {&head, &comment, &books}) ogg_stream_packetin(&encoder.Stream, packet);
    // Flushing ends the header pages here, because the format wants the sound to begin on a new
    // page.
    ogg_page page;
    while (ogg_stream_flush(&encoder.Stream, &page)) Put(bytes, page);

    // The first channel sets the length; the others must have at least as many samples.
    const size_t size = channels[0]->size();
    for (size_t start = 0; start < size; start += 4096) {
        const size_t count = std::min<size_t>(4096, size - start);
        // The buffer belongs to the encoder, which learns from the call after the copy how much
        // was filled.
        float** buffer = vorbis_analysis_buffer(&encoder.State, int(count));
        for (size_t n = 0; n < channels.size(); ++n)
            std::copy_n(channels[n]->data() + start, count, buffer[n]);
        vorbis_analysis_wrote(&encoder.State, int(count));
        encoder.Drain(bytes);
    }
    // Zero samples mark the end of the stream, so the encoder gives out the blocks it still holds.
    vorbis_analysis_wrote(&encoder.State, 0);
    encoder.Drain(bytes);
    while (ogg_stream_flush(&encoder.Stream, &page)) Put(bytes, page);
    return bytes;
}

std::vector<Samples> DecodeOgg(const std::string& bytes) {
    Bytes source{bytes};
    OggVorbis_File file;
    // Without functions to seek, close or tell, the bytes are read once from front to back.
    if (ov_open_callbacks(&source, &file, nullptr, 0, {Read, nullptr, nullptr, nullptr}))
        throw std::runtime_error("no Ogg Vorbis file");
    const vorbis_info* info = ov_info(&file, -1);
    std::vector<Samples> channels(size_t(info->channels));
    // Copied now, since info is no longer valid after ov_clear.
    const long rate = info->rate;
    float** part = nullptr;
    int place = 0;
    long count = 0;
    while ((count = ov_read_float(&file, &part, 4096, &place)) > 0)
        for (size_t n = 0; n < channels.size(); ++n)
            channels[n].insert(channels[n].end(), part[n], part[n] + count);
    ov_clear(&file);
    // Checked only after ov_clear, so that an error does not leak the decoder. A negative count
    // means that reading failed.
    if (count < 0 || rate != Rate) throw std::runtime_error("a damaged sound, or one of another rate");
    return channels;
}

}  // namespace sound
