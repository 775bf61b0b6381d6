// Changes replies, records, templates and files of bundles at random, and passes them to the code that reads
// them, for 10 seconds unless told otherwise. The tests run this program; scripts/fuzz searches for longer.
//     fuzz_readers [SECONDS] [SEED]
#include "support/Seals.h"

#include <chrono>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <random>
#include <sstream>
#include <string>
#include <string_view>
#include <vector>

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size);

namespace {

std::mt19937 chance;

size_t Any(size_t count) { return count ? chance() % count : 0; }

std::string Read(const std::string& name) {
    std::ostringstream text;
    text << std::ifstream(SOURCE_DIR "/tests/" + name).rdbuf();
    return text.str();
}

// Replaces one value. The text mostly remains JSON, so that more code reads it. It can break if a comma,
// colon or bracket inside a string is taken for the start or end of a value.
void ChangeValue(std::string& text) {
    static const std::vector<std::string> Values{
        "-1",    "0",         "2147483648",    "-2147483648", "1e30",       "null",
        "{}",    "[]",        "\"\"",          "\"|\"",       "\"-1|9|9\"", "true",
        "[1,2]", "\"a=1;b\"", "\"999999999\"", "{\"ID\":1}",  "[null]",     "\"\\n<s>\""};
    size_t start = text.find_first_of(":[,", Any(text.size()));
    if (start == std::string::npos) return;
    size_t end = start + 1;
    bool inText = false;
    for (; end < text.size(); ++end) {
        if (text[end] == '"') inText = !inText;
        if (inText) continue;
        if (text[end] == ':') start = end;  // what came before was a key
        if (std::string_view(",}]{[").find(text[end]) != std::string_view::npos) break;
    }
    if (end < text.size() && text[end] != '{' && text[end] != '[')
        text.replace(start + 1, end - start - 1, Values[Any(Values.size())]);
}

void Change(std::string& text, const std::string& other) {
    static const std::vector<std::string> Odd{"-1",
                                              "2147483648",
                                              "1e99",
                                              "null",
                                              "{}",
                                              "[]",
                                              "|",
                                              "\"\"",
                                              ",",
                                              ":",
                                              "0",
                                              "NaN",
                                              "\\n",
                                              "\xF0\x9F",
                                              "=",
                                              "<s>",
                                              "99999999999999999999"};
    const size_t place = Any(text.size()), length = Any(12);
    switch (Any(5)) {
        case 0:
            text.erase(place, length);
            break;
        case 1:
            text.insert(place, Odd[Any(Odd.size())]);
            break;
        case 2:
            text.replace(place, length, Odd[Any(Odd.size())]);
            break;
        case 3:
            if (!text.empty()) text[place] = static_cast<char>(chance());
            break;
        default:
            text.insert(place, other.substr(Any(other.size()), 40));
    }
}

// Changes the JSON text in a model's file and corrects the lengths around it.
void ChangeModel(std::string& bytes) {
    constexpr size_t lengthAt = 12, start = 20;
    uint32_t length = 0;
    std::memcpy(&length, &bytes[lengthAt], sizeof length);
    std::string text = bytes.substr(start, length);
    ChangeValue(text);
    text.resize((text.size() + 3) / 4 * 4, ' ');
    bytes.replace(start, length, text);
    const auto changed = static_cast<uint32_t>(text.size()), whole = static_cast<uint32_t>(bytes.size());
    std::memcpy(&bytes[lengthAt], &changed, sizeof changed);
    std::memcpy(&bytes[8], &whole, sizeof whole);
}

void ChangeFile(std::string& bytes) {
    const bool isModel = bytes.starts_with("glTF");
    for (size_t changes = 1 + Any(4); changes > 0; --changes) {
        if (isModel && Any(3) != 0)
            ChangeModel(bytes);
        else  // after the first bytes, which say what kind of file it is
            bytes[4 + Any(bytes.size() - 4)] = static_cast<char>(Any(2) != 0 ? chance() : chance() % 3 - 1);
    }
    if (bytes.starts_with("OggS")) SealPages(bytes);
    if (bytes.starts_with("\x89PNG")) SealChunks(bytes);
}

}  // namespace

int main(int count, char** arguments) {
    const int seconds = count > 1 ? std::atoi(arguments[1]) : 10;
    const unsigned seed = count > 2 ? unsigned(std::atoi(arguments[2])) : std::random_device()();
    chance.seed(seed);
    std::printf("seed %u\n", seed);
    std::fflush(stdout);
    // Writing the log would take most of the time. The sanitizers write to the descriptor itself, which stays
    // open.
    stderr = std::fopen("/dev/null", "w");
    if (!stderr) return 1;
    const std::vector<std::string> seeds{Read("fuzz/seeds/reply.json"), Read("fuzz/seeds/record.txt"),
                                         Read("fuzz/seeds/template.xml")};
    const std::vector<std::string> files{Read("fuzz/seeds/picture.png"), Read("fuzz/seeds/picture.jpg"),
                                         Read("fuzz/seeds/model.glb"), Read("assets/sounds/long_tone.ogg")};
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
    long runs = 0;
    for (; std::chrono::steady_clock::now() < end; ++runs) {
        const bool isFile = Any(2) != 0;
        std::string text = isFile ? files[Any(files.size())] : seeds[Any(seeds.size())];
        const bool staysJson = Any(4) != 0;
        if (isFile)
            ChangeFile(text);
        else
            for (size_t changes = 1 + Any(6); changes > 0; --changes)
                staysJson ? ChangeValue(text) : Change(text, seeds[Any(seeds.size())]);
        LLVMFuzzerTestOneInput(reinterpret_cast<const uint8_t*>(text.data()), text.size());
    }
    std::printf("%ld texts read\n", runs);
    return 0;
}
