#define PCRE2_CODE_UNIT_WIDTH 8
#include "engine/data/Pattern.h"

#include "engine/core/Log.h"
#include "engine/data/Unicode.h"

#include <fmt/format.h>
#include <pcre2.h>

namespace engine {
namespace {

constexpr uint32_t Options = PCRE2_UTF | PCRE2_UCP | PCRE2_DOLLAR_ENDONLY | PCRE2_MATCH_INVALID_UTF;

std::string ErrorText(int error) {
    char text[256] = {};
    pcre2_get_error_message(error, reinterpret_cast<PCRE2_UCHAR*>(text), sizeof text);
    return text;
}

size_t NextCharacter(std::string_view text, size_t offset) {
    if (offset >= text.size()) return offset + 1;
    std::string_view rest = text.substr(offset);
    TakeCharacter(rest);
    return text.size() - rest.size();
}

std::string FillIn(std::string_view replacement, const PatternMatch& match) {
    std::string result;
    for (size_t i = 0; i < replacement.size(); ++i) {
        const char next = i + 1 < replacement.size() ? replacement[i + 1] : '\0';
        if (replacement[i] == '$' && next >= '0' && next <= '9') {
            result += match[next - '0'];
            ++i;
        } else {
            result += replacement[i];
        }
    }
    return result;
}

}  // namespace

Pattern::Pattern(std::string_view expression) {
    const std::unique_ptr<pcre2_compile_context, decltype(&pcre2_compile_context_free)> context(
        pcre2_compile_context_create(nullptr), pcre2_compile_context_free);
    pcre2_set_newline(context.get(), PCRE2_NEWLINE_LF);
    int error = 0;
    size_t offset = 0;
    pcre2_code* code = pcre2_compile(reinterpret_cast<PCRE2_SPTR>(expression.data()), expression.size(),
                                     Options, &error, &offset, context.get());
    if (!code) Fail(fmt::format("pattern {} at {}: {}", expression, offset, ErrorText(error)));
    _code = {code, pcre2_code_free};
}

std::optional<PatternMatch> Pattern::Find(std::string_view text, size_t start) const {
    if (start > text.size()) return {};
    const std::unique_ptr<pcre2_match_data, decltype(&pcre2_match_data_free)> data(
        pcre2_match_data_create_from_pattern(_code.get(), nullptr), pcre2_match_data_free);
    const int groups = pcre2_match(_code.get(), reinterpret_cast<PCRE2_SPTR>(text.data()), text.size(), start,
                                   0, data.get(), nullptr);
    if (groups < 0) {
        if (groups != PCRE2_ERROR_NOMATCH) LogWarning("a pattern gave up: " + ErrorText(groups));
        return {};
    }
    const size_t* ends = pcre2_get_ovector_pointer(data.get());
    PatternMatch match;
    match._start = ends[0];
    for (size_t i = 0; i < static_cast<size_t>(groups); ++i) {
        const bool tookPart = ends[i * 2] != PCRE2_UNSET;
        match._groups.push_back(tookPart ? text.substr(ends[i * 2], ends[i * 2 + 1] - ends[i * 2]) : "");
    }
    return match;
}

std::vector<PatternMatch> Pattern::FindAll(std::string_view text) const {
    std::vector<PatternMatch> matches;
    size_t start = 0;
    while (true) {
        const auto match = Find(text, start);
        if (!match) return matches;
        // An empty match would be found for ever: go on behind the next character.
        const size_t end = match->End();
        start = end == match->Start() ? NextCharacter(text, end) : end;
        matches.push_back(*match);
    }
}

std::string Pattern::Replace(std::string_view text, std::string_view replacement) const {
    return Replace(text, [&](const PatternMatch& match) { return FillIn(replacement, match); });
}

std::string Pattern::Replace(std::string_view text,
                             const std::function<std::string(const PatternMatch&)>& replacement) const {
    std::string result;
    size_t done = 0;
    for (const PatternMatch& match : FindAll(text)) {
        result += text.substr(done, match.Start() - done);
        result += replacement(match);
        done = match.End();
    }
    result += text.substr(done);
    return result;
}

}  // namespace engine
