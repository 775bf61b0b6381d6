#include "packer/Zip.h"

#include <zlib.h>

#include <stdexcept>

namespace {

constexpr uint16_t Version = 20, Deflated = 8, Utf8Names = 0x0800;
constexpr uint32_t FirstDay = 0x00210000;  // 1 January 1980

void Put(std::string& to, uint64_t value, int bytes) {
    for (int i = 0; i < bytes; ++i) to += static_cast<char>(value >> (8 * i) & 255u);
}

std::string Deflate(std::string_view bytes) {
    z_stream stream{};
    if (deflateInit2(&stream, 6, Z_DEFLATED, -MAX_WBITS, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::runtime_error("no compression");
    std::string packed(deflateBound(&stream, bytes.size()), '\0');
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = static_cast<uInt>(bytes.size());
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = static_cast<uInt>(packed.size());
    const int result = deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    if (result != Z_STREAM_END) throw std::runtime_error("compression failed");
    return packed;
}

}  // namespace

void Zip::Add(std::string_view name, std::string_view bytes) {
    const std::string small = Deflate(bytes);
    // Music hardly gets smaller: it would only take longer to load.
    const bool isSmaller = small.size() < bytes.size() && !name.ends_with(".ogg");
    const std::string_view stored = isSmaller ? std::string_view(small) : bytes;
    const auto crc = static_cast<uint32_t>(
        crc32(0, reinterpret_cast<const Bytef*>(bytes.data()), static_cast<uInt>(bytes.size())));
    const auto start = static_cast<uint32_t>(_files.size());
    const auto describe = [&](std::string& to) {
        Put(to, Version, 2);
        Put(to, Utf8Names, 2);
        Put(to, isSmaller ? Deflated : 0, 2);
        Put(to, FirstDay, 4);
        Put(to, crc, 4);
        Put(to, static_cast<uint32_t>(stored.size()), 4);
        Put(to, static_cast<uint32_t>(bytes.size()), 4);
        Put(to, static_cast<uint32_t>(name.size()), 2);
        Put(to, 0, 2);
    };
    Put(_files, 0x04034b50, 4);
    describe(_files);
    _files += name;
    _files += stored;
    Put(_directory, 0x02014b50, 4);
    Put(_directory, Version, 2);
    describe(_directory);
    Put(_directory, 0, 6);  // no comment, first disk, no attributes
    Put(_directory, 0, 4);
    Put(_directory, start, 4);
    _directory += name;
    ++_count;
}

std::string Zip::Finish() {
    std::string file = _files + _directory;
    Put(file, 0x06054b50, 4);
    Put(file, 0, 4);
    Put(file, _count, 2);
    Put(file, _count, 2);
    Put(file, static_cast<uint32_t>(_directory.size()), 4);
    Put(file, static_cast<uint32_t>(_files.size()), 4);
    Put(file, 0, 2);
    return file;
}
