// A short run for every build: replies as the local server sends them, changed here and there by chance.
//     fuzz_readers [SECONDS] [SEED]
#ifdef QUILLVANE_CHECKED
#include <sanitizer/common_interface_defs.h>
#endif
#include <unistd.h>

#include <chrono>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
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

std::string Read(const char* name) {
    std::ostringstream text;
    text << std::ifstream(std::string(SOURCE_DIR "/tests/fuzz/seeds/") + name).rdbuf();
    return text.str();
}

// Another value in place of one: what stays JSON gets deepest.
void ChangeValue(std::string& text) {
    static const std::vector<std::string> Values{
        "-1",    "0",         "2147483648",    "-2147483648", "1e30",       "null",
        "{}",    "[]",        "\"\"",          "\"|\"",       "\"-1|9|9\"", "true",
        "[1,2]", "\"a=1;b\"", "\"999999999\"", "{\"ID\":1}",  "[null]",     "\"\\n<s>\""};
    const size_t start = text.find_first_of(":[,", Any(text.size()));
    if (start == std::string::npos) return;
    size_t end = start + 1;
    bool inText = false;
    for (; end < text.size(); ++end) {
        if (text[end] == '"') inText = !inText;
        if (!inText && std::string_view(",}]{[").find(text[end]) != std::string_view::npos) break;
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

}  // namespace

int main(int count, char** arguments) {
    const int seconds = count > 1 ? std::atoi(arguments[1]) : 10;
    const unsigned seed = count > 2 ? unsigned(std::atoi(arguments[2])) : std::random_device()();
    chance.seed(seed);
    std::printf("seed %u\n", seed);
    std::fflush(stdout);
#ifdef QUILLVANE_CHECKED
    __sanitizer_set_report_fd(reinterpret_cast<void*>(static_cast<intptr_t>(::dup(STDERR_FILENO))));
#endif
    // The log would be most of the work.
    if (!std::freopen("/dev/null", "w", stderr)) return 1;
    const std::vector<std::string> seeds{Read("reply.json"), Read("record.txt")};
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
    long runs = 0;
    for (; std::chrono::steady_clock::now() < end; ++runs) {
        std::string text = seeds[Any(seeds.size())];
        const bool staysJson = Any(4) != 0;
        for (size_t changes = 1 + Any(6); changes > 0; --changes)
            staysJson ? ChangeValue(text) : Change(text, seeds[Any(seeds.size())]);
        LLVMFuzzerTestOneInput(reinterpret_cast<const uint8_t*>(text.data()), text.size());
    }
    std::printf("%ld texts read\n", runs);
    return 0;
}
