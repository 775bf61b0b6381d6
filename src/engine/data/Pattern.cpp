// Compiles regular expressions with PCRE2 and runs them over UTF-8 text or plain bytes. The
// constructor compiles once; each search then goes through Search, which fills a match with views
// into the text. ForEach repeats Search from match to match, and finding all and replacing build
// on it. A search that gives up is kept apart from one that finds nothing. The width must be
// defined before pcre2.h is included, because it selects the functions for 8-bit units.
#define PCRE2_CODE_UNIT_WIDTH 8
#include "engine/data/Pattern.h"

#include "engine/core/Log.h"
#include "engine/data/Unicode.h"

#include <fmt/format.h>
#include <pcre2.h>

namespace engine {
namespace {

// The last flag lets a search pass over broken UTF-8; without it PCRE2 would answer such a text
// with an error.
constexpr uint32_t ForCharacters = PCRE2_UTF | PCRE2_UCP | PCRE2_MATCH_INVALID_UTF;

std::string ErrorText(int error) {
    char text[256] = {};
    pcre2_get_error_message(error, reinterpret_cast<PCRE2_UCHAR*>(text), sizeof text);
    return text;
}

// Steps over a whole character, so that a search does not start inside one: from 0 in "é" it goes
// to 2. At the end of the text it returns an offset beyond the size, for which Search finds
// nothing.
size_t NextCharacter(std::string_view text, size_t offset) {
    if (offset >= text.size()) return offset + 1;
    std::string_view rest = text.substr(offset);
    TakeCharacter(rest);
    return text.size() - rest.size();
}

// Reads one digit after "$": "$12" is group 1 followed by "2". A "$" before anything else stays as
// it is.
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

Pattern::Pattern(std::string_view expression, Of kind) {
    const std::unique_ptr<pcre2_compile_context, decltype(&pcre2_compile_context_free)> context(
        pcre2_compile_context_create(nullptr), pcre2_compile_context_free);
    // Otherwise the line end that "." stops at would depend on how PCRE2 was built.
    pcre2_set_newline(context.get(), PCRE2_NEWLINE_LF);
    int error = 0;
    size_t offset = 0;
    // PCRE2_DOLLAR_ENDONLY keeps "$" from matching before a final line feed: "a$" is not found in
    // "a\n".
    const uint32_t options = PCRE2_DOLLAR_ENDONLY | (kind == Of::Characters ? ForCharacters : 0);
    pcre2_code* code = pcre2_compile(reinterpret_cast<PCRE2_SPTR>(expression.data()), expression.size(),
                                     options, &error, &offset, context.get());
    if (!code) Fail(fmt::format("pattern {} at {}: {}", expression, offset, ErrorText(error)));
    // Copies of a pattern share the compiled code; the last one frees it.
    _code = {code, pcre2_code_free};
}

std::optional<PatternMatch> Pattern::Find(std::string_view text, size_t start) const {
    PatternMatch match;
    if (Search(text, start, match) != Result::Found) return {};
    return match;
}

Pattern::Result Pattern::Search(std::string_view text, size_t start, PatternMatch& match) const {
    // PCRE2 reports such a start as an error, which would count as giving up. ForEach ends this
    // way after an empty match at the end of the text.
    if (start > text.size()) return Result::Nothing;
    const std::unique_ptr<pcre2_match_data, decltype(&pcre2_match_data_free)> data(
        pcre2_match_data_create_from_pattern(_code.get(), nullptr), pcre2_match_data_free);
    // Gets the whole text and an offset, not a shortened text, so that "^" and lookbehinds still
    // see what comes before the start.
    const int groups = pcre2_match(_code.get(), reinterpret_cast<PCRE2_SPTR>(text.data()), text.size(), start,
                                   0, data.get(), nullptr);
    if (groups == PCRE2_ERROR_NOMATCH) return Result::Nothing;
    if (groups < 0) {
        LogWarning("a pattern gave up: " + ErrorText(groups));
        return Result::GaveUp;
    }
    const size_t* ends = pcre2_get_ovector_pointer(data.get());
    match._start = ends[0];
    match._groups.clear();
    // PCRE2 returns the number of the last group that took part, plus one. For "(a)|(b)", the text
    // "a" gives 2 and group 2 is not stored; "b" gives 3, with group 1 unset.
    for (size_t i = 0; i < static_cast<size_t>(groups); ++i) {
        const bool tookPart = ends[i * 2] != PCRE2_UNSET;
        match._groups.push_back(tookPart ? text.substr(ends[i * 2], ends[i * 2 + 1] - ends[i * 2]) : "");
    }
    return Result::Found;
}

// With "x*" in "axb" it reports an empty match at 0, "x" at 1, and empty matches at 2 and 3.
bool Pattern::ForEach(std::string_view text, const std::function<void(const PatternMatch&)>& found) const {
    PatternMatch match;
    size_t start = 0;
    Result result = Result::Nothing;
    while ((result = Search(text, start, match)) == Result::Found) {
        // An empty match would be found for ever: go on behind the next character.
        const size_t end = match.End();
        start = end == match.Start() ? NextCharacter(text, end) : end;
        found(match);
    }
    return result != Result::GaveUp;
}

std::vector<PatternMatch> Pattern::FindAll(std::string_view text) const {
    std::vector<PatternMatch> matches;
    ForEach(text, [&](const PatternMatch& match) { matches.push_back(match); });
    return matches;
}

// Appends to the result: before each match the text since the last one, then the replacement, and
// at the end the rest. After giving up, that rest is copied unsearched.
bool Pattern::ReplaceInto(std::string& result, std::string_view text,
                          const std::function<std::string(const PatternMatch&)>& replacement) const {
    size_t done = 0;
    const bool isWhole = ForEach(text, [&](const PatternMatch& match) {
        result += text.substr(done, match.Start() - done);
        result += replacement(match);
        done = match.End();
    });
    result += text.substr(done);
    return isWhole;
}

std::string Pattern::Replace(std::string_view text,
                             const std::function<std::string(const PatternMatch&)>& replacement) const {
    std::string result;
    ReplaceInto(result, text, replacement);
    return result;
}

std::string Pattern::Replace(std::string_view text, std::string_view replacement) const {
    return Replace(text, [&](const PatternMatch& match) { return FillIn(replacement, match); });
}

std::optional<std::string> Pattern::ReplaceAll(std::string_view text, std::string_view replacement) const {
    std::string result;
    const auto fillIn = [&](const PatternMatch& match) { return FillIn(replacement, match); };
    // Drops the partly replaced text, which Replace would return.
    if (!ReplaceInto(result, text, fillIn)) return {};
    return result;
}

}  // namespace engine
