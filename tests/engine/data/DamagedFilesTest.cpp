/*
 * Feeds damaged or excessive pictures, models, sounds and templates to the loaders and checks how
 * each is refused. The helpers build the bytes in memory, and the one test serves them through a
 * temporary asset source, loads them by kind and counts the log lines. Good files of each kind go
 * through the same path, which shows that the helpers produce loadable data and that a refusal
 * comes from the damage.
 */
#include "engine/authored/Node.h"
#include "engine/core/AssetFiles.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Model.h"
#include "engine/render/Texture.h"
#include "engine/sound/Sound.h"
#include "support/ExpectedLog.h"
#include "support/Seals.h"

#include <gtest/gtest.h>
#include <jpeglib.h>

#include <cstdio>
#include <cstring>
#include <vector>

namespace {

using namespace engine;

std::string Repeat(std::string_view part, size_t count) {
    std::string text;
    for (size_t i = 0; i < count; ++i) text += part;
    return text;
}

// ---- pictures ---------------------------------------------------------------------------------------------

// A JPEG whose tables list 1020 symbols, though a table has room for 256.
std::string JpegWithLongTables() {
    // The two length bytes count themselves and come high byte first: 65 bytes of content give 67,
    // written as 0 and 67.
    const auto segment = [](char kind, const std::string& content) {
        const size_t size = content.size() + 2;
        return std::string{'\xff', kind, static_cast<char>(size >> 8), static_cast<char>(size)} + content;
    };
    // Sixteen counts, one for each code length: four of them are 255, and 4 * 255 = 1020 symbols
    // follow.
    const auto table = [&](char number) {
        const std::string counts = std::string(8, '\0') + std::string(4, '\xff') + std::string(4, '\0');
        return segment('\xc4', number + counts + std::string(1020, '\0'));
    };
    using namespace std::string_literals;
    // The s suffix keeps the zero bytes inside these literals; without it a string would end at
    // the first one.
    return "\xff\xd8" + segment('\xdb', '\0' + std::string(64, '\1')) +
           segment('\xc0', "\x08\0\x40\0\x40\1\1\x11\0"s) + table('\0') + table('\x10') +
           segment('\xda', "\1\1\0\0\x3f\0"s) + Repeat("\xff\0"s, 400) + "\xff\xd9";
}

// A grey picture in this many scans: after the first, each holds a single coefficient.
std::string JpegOfScans(int scans, unsigned side = 8) {
    jpeg_compress_struct file{};
    jpeg_error_mgr errors{};
    file.err = jpeg_std_error(&errors);
    jpeg_create_compress(&file);
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    jpeg_mem_dest(&file, &bytes, &size);
    file.image_width = file.image_height = side;
    file.input_components = 3;
    file.in_color_space = JCS_RGB;
    jpeg_set_defaults(&file);
    std::vector<jpeg_scan_info> script{{3, {0, 1, 2}, 0, 0, 0, 0}};
    // The components take turns while the coefficient climbs every third scan: i = 1 gives
    // component 1, coefficient 1, and i = 89 gives component 2, coefficient 30. Coefficients end
    // at 63, so more than 189 scans would make an invalid script.
    for (int i = 1; i < scans; ++i) script.push_back({1, {i % 3}, 1 + i / 3, 1 + i / 3, 0, 0});
    // The library keeps this pointer, so the script must stay alive and unchanged until
    // compression ends.
    file.scan_info = script.data();
    file.num_scans = static_cast<int>(script.size());
    jpeg_start_compress(&file, TRUE);
    std::vector<unsigned char> row(size_t{side} * 3, 128);
    JSAMPROW rows = row.data();
    for (unsigned y = 0; y < side; ++y) jpeg_write_scanlines(&file, &rows, 1);
    // The address and size of the finished picture are settled here, so they are read only
    // afterwards. The buffer belongs to the caller, and destroying the compressor does not free
    // it.
    jpeg_finish_compress(&file);
    std::string picture(reinterpret_cast<const char*>(bytes), size);
    jpeg_destroy_compress(&file);
    std::free(bytes);
    return picture;
}

// Flips the lowest bit of one byte and keeps the length; the place must lie within the bytes.
std::string Changed(std::string bytes, size_t place) {
    bytes[place] = static_cast<char>(bytes[place] ^ 1);
    return bytes;
}

// ---- models -----------------------------------------------------------------------------------------------

std::string Glb(std::string text, std::string binary = {}) {
    // Callers pass the members of the JSON object without its braces. Spaces pad the text to a
    // multiple of four, as the format demands: 61 bytes become 64.
    text = R"({"asset":{"version":"2.0"},)" + text + "}";
    text.resize((text.size() + 3) / 4 * 4, ' ');
    const auto number = [](size_t value) {
        const auto small = static_cast<uint32_t>(value);
        return std::string(reinterpret_cast<const char*>(&small), sizeof small);
    };
    // The explicit length of 4 keeps the zero that ends the chunk's type. The binary part is not
    // padded here, so callers must pass a multiple of four bytes, as 68 and 400000 are.
    if (!binary.empty()) binary = number(binary.size()) + std::string("BIN\0", 4) + binary;
    // The 20 is the file header of 12 bytes plus the 8 in front of the JSON; the binary part
    // already includes its own 8.
    return "glTF" + number(2) + number(20 + text.size() + binary.size()) + number(text.size()) + "JSON" +
           text + binary;
}

// Each node has the next as its child and the last has none: a length of 3 gives nodes 0 to 1 to
// 2.
std::string ChainOfNodes(int length) {
    std::string nodes;
    for (int i = 1; i < length; ++i) nodes += R"({"children":[)" + std::to_string(i) + "]},";
    return Glb(R"("nodes":[)" + nodes + "{}]");
}

// A file with the corners of a triangle, and the times and positions of two keyframes. `text` is the JSON of
// the meshes, skins and clips that use them.
std::string GlbWith(const std::string& text) {
    // Seventeen floats make 68 bytes: 36 for three corners, 8 for the times 0 and 1, and 24 for
    // the positions (0, 0, 0) and (9, 9, 9). The offsets and lengths in the JSON below must follow
    // any change here.
    const float numbers[]{0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 1, 0, 0, 0, 9, 9, 9};
    return Glb(R"("buffers":[{"byteLength":68}],"bufferViews":[{"buffer":0,"byteLength":36},
        {"buffer":0,"byteOffset":36,"byteLength":8},{"buffer":0,"byteOffset":44,"byteLength":24}],
        "accessors":[{"bufferView":0,"componentType":5126,"count":3,"type":"VEC3"},
        {"bufferView":1,"componentType":5126,"count":2,"type":"SCALAR"},
        {"bufferView":2,"componentType":5126,"count":2,"type":"VEC3"}],)" +
                   text,
               std::string(reinterpret_cast<const char*>(numbers), sizeof numbers));
}

// ---- sounds -----------------------------------------------------------------------------------------------

std::string SoundOfRate(uint32_t rate) {
    std::string file = ReadAsset("sounds/long_tone.ogg").value();
    // In a Vorbis header the name is followed by four bytes of version and one of channels, so the
    // rate starts 6 + 4 + 1 = 11 bytes after the "v".
    std::memcpy(&file[file.find("vorbis") + 11], &rate, sizeof rate);
    // Ogg pages carry checksums, which the new rate makes stale; without new ones the file could
    // be refused for the wrong reason.
    SealPages(file);
    return file;
}

TEST(DamagedFilesTest, ADamagedFileLogsOneLineButADamagedTemplateThrows) {
    // Nodes 1 and 2 are each other's child, so a walk along parents or children never ends. The
    // trailing comma lets skins or animations follow.
    constexpr auto ring = R"("nodes":[{},{"children":[2]},{"children":[1]}],)";
    struct Case {
        const char* What;
        const char* Kind;
        std::string Bytes;
        bool IsGood = false;
    };
    // Several cases sit on both sides of a limit, such as 4096 and 4097 pixels. The reused numbers
    // show how a small file can ask for much: ten primitives over 400000 values make 4000000.
    for (const Case& c : std::vector<Case>{
             {"a picture", "png", Bitmap(4096, 1).EncodePng(), true},
             {"a picture that is too wide", "png", Bitmap(4097, 1).EncodePng()},
             {"a picture that is too high", "png", Bitmap(1, 4097).EncodePng()},
             {"a cut picture", "png", Bitmap(9, 9).EncodePng().substr(0, 60)},
             {"a picture with a changed byte", "png", Changed(Bitmap(9, 9).EncodePng(), 60)},
             {"no picture", "png", "GIF"},
             {"a JPEG", "jpg", JpegOfScans(90), true},
             {"a JPEG of endless scans", "jpg", JpegOfScans(110)},
             {"a large JPEG", "jpg", JpegOfScans(1, 4097)},
             {"a cut JPEG", "jpg", JpegOfScans(90).substr(0, 900)},
             {"a JPEG with long tables", "jpg", JpegWithLongTables()},
             {"a model", "glb", ChainOfNodes(64), true},
             {"a long chain of nodes", "glb", ChainOfNodes(9000)},
             {"more nodes than any model has", "glb", Glb(R"("nodes":[{})" + Repeat(",{}", 10000) + "]")},
             {"notes within notes", "glb",
              Glb(R"("nodes":[{}],"extras":)" + std::string(60000, '[') + std::string(60000, ']'))},
             {"a skin whose matrices are single numbers", "glb",
              GlbWith(R"("nodes":[{}],"skins":[{"joints":[0],"inverseBindMatrices":1}])")},
             {"a ring that is a joint", "glb", GlbWith(ring + std::string(R"("skins":[{"joints":[1]}])"))},
             {"a ring that a clip moves", "glb",
              GlbWith(ring + std::string(R"("animations":[{"samplers":[{"input":1,"output":2}],
                  "channels":[{"sampler":0,"target":{"node":1,"path":"translation"}}]}])"))},
             {"numbers that are used again and again", "glb",
              Glb(R"("buffers":[{"byteLength":400000}],"bufferViews":[{"buffer":0,"byteLength":400000}],
                  "accessors":[{"bufferView":0,"componentType":5121,"count":400000,"type":"SCALAR"}],
                  "meshes":[{"primitives":[{"attributes":{"POSITION":0}})" +
                      Repeat(R"(,{"attributes":{"POSITION":0}})", 9) + "]}]",
                  std::string(400000, '\0'))},
             {"a sound", "ogg", SoundOfRate(22050), true},
             {"a sound of a thousand million values a second", "ogg", SoundOfRate(1000000000)},
             {"a sound of one value a second", "ogg", SoundOfRate(1)},
             {"a template", "xml", Repeat("<widget>", 256) + Repeat("</widget>", 256), true},
             {"a deep template", "xml", Repeat("<widget>", 60000) + Repeat("</widget>", 60000)},
         }) {
        // Answers only to the name of this case's kind. It refers to the case, so it has to be
        // removed before the loop moves on.
        const int source = AddAssetSource([&](std::string_view path) {
            return path == std::string("damaged.") + c.Kind ? std::optional(c.Bytes) : std::nullopt;
        });
        ExpectedLog::Lines().clear();
        // Kind is a plain character pointer, so one side becomes a string to compare the text and
        // not the addresses.
        if (c.Kind == std::string("ogg"))
            Sound::Load("damaged");
        else if (c.Kind == std::string("glb"))
            Model::Load("damaged");
        else if (c.Kind != std::string("xml"))
            Texture::Load("damaged");
        else if (c.IsGood)
            ReadNode("damaged.xml");
        else
            EXPECT_THROW(ReadNode("damaged.xml"), AuthoredError);
        RemoveAssetSource(source);
        // Bad templates throw instead of logging, so they are expected to leave the log empty,
        // just like good files.
        const bool tells = !c.IsGood && c.Kind != std::string("xml");
        EXPECT_EQ(ExpectedLog::Lines().size(), tells ? 1u : 0u) << c.What;
        // A single log entry could still spread over several lines, so line breaks are ruled out
        // too.
        EXPECT_EQ(ExpectedLog::Count("\n"), 0) << c.What;
    }
}

}  // namespace
