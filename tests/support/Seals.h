/*
 * Recomputes checksums in place after a test has altered a PNG or Ogg file, so that readers get as
 * far as the altered data. Both functions walk the file by its own length fields and stop at a
 * part that reaches past the end.
 */
#pragma once
#include <zlib.h>

#include <cstdint>
#include <string>

// Renews the checksums of files that a test has changed: without them, readers stop at once.

// The chunks of a PNG.
inline void SealChunks(std::string& file) {
    // Around its data a chunk has 4 bytes each of length, type and checksum.
    constexpr size_t signature = 8, around = 12;
    const auto* bytes = reinterpret_cast<const Bytef*>(file.data());
    for (size_t chunk = signature; chunk + around <= file.size();) {
        size_t length = 0;
        for (size_t i = 0; i < 4; ++i) length = length << 8 | bytes[chunk + i];
        if (length > file.size() - chunk - around) return;
        // The sum covers type and data, but not the length.
        const auto sum = crc32_z(0, bytes + chunk + 4, length + 4);
        for (size_t i = 0; i < 4; ++i) file[chunk + 8 + length + i] = static_cast<char>(sum >> (24 - 8 * i));
        chunk += length + around;
    }
}

// The pages of an Ogg file.
inline void SealPages(std::string& file) {
    constexpr size_t header = 27, sumAt = 22, segmentsAt = 26;
    const auto byte = [&file](size_t at) -> uint32_t { return static_cast<unsigned char>(file[at]); };
    for (size_t page = file.find("OggS"); page != std::string::npos && page + header <= file.size();) {
        // Two segments of 255 and 10 bytes end the page at 27 + 2 + 265 = 294.
        size_t end = page + header + byte(page + segmentsAt);
        for (size_t i = page + header, last = end; i < last && i < file.size(); ++i) end += byte(i);
        if (end > file.size()) return;
        // The sum is defined over a page whose own checksum field is zero.
        file.replace(page + sumAt, 4, 4, '\0');
        uint32_t sum = 0;
        for (size_t i = page; i < end; ++i) {
            sum ^= byte(i) << 24;
            // Ogg shifts the highest bit out first, unlike zlib's crc32, which therefore cannot be
            // used here.
            for (int bit = 0; bit < 8; ++bit) sum = sum << 1 ^ (sum >> 31 != 0 ? 0x04c11db7u : 0);
        }
        for (size_t i = 0; i < 4; ++i) file[page + sumAt + i] = static_cast<char>(sum >> (8 * i) & 255u);
        page = file.find("OggS", end);
    }
}
