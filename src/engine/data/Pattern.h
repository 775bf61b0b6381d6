#pragma once
#include <cstddef>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct pcre2_real_code_8;

namespace engine {

// A place where a pattern was found. Its texts are views into the searched text.
class PatternMatch {
  public:
    // Group 0 is the whole match. A group that took no part is empty.
    std::string_view operator[](size_t group) const { return group < _groups.size() ? _groups[group] : ""; }
    size_t Start() const { return _start; }  // in bytes
    size_t End() const { return _start + _groups[0].size(); }

  private:
    friend class Pattern;
    size_t _start = 0;
    std::vector<std::string_view> _groups{};
};

// A regular expression, compiled once; keep it in a static. Case counts, "." stops at line feeds, "^" and "$"
// are the ends of the whole text, classes such as \w know every script. Bad bytes in a text match nothing.
class Pattern {
  public:
    enum class Of { Characters, Bytes };  // Bytes: faster; any byte matches, \w is ASCII
    explicit Pattern(std::string_view expression, Of kind = Of::Characters);

    bool IsIn(std::string_view text) const { return Find(text).has_value(); }
    std::optional<PatternMatch> Find(std::string_view text, size_t start = 0) const;
    std::vector<PatternMatch> FindAll(std::string_view text) const;

    // Every match becomes the replacement, in which "$0" is the match and "$1" to "$9" are its groups.
    std::string Replace(std::string_view text, std::string_view replacement) const;
    std::string Replace(std::string_view text,
                        const std::function<std::string(const PatternMatch&)>& replacement) const;
    // Like Replace, but returns no text if the search needed too many steps and gave up before the end: the
    // text could still hold matches.
    std::optional<std::string> ReplaceAll(std::string_view text, std::string_view replacement) const;

  private:
    enum class Result { Found, Nothing, GaveUp };
    Result Search(std::string_view text, size_t start, PatternMatch& match) const;
    // ForEach and ReplaceInto return false when the search gave up.
    bool ForEach(std::string_view text, const std::function<void(const PatternMatch&)>& found) const;
    bool ReplaceInto(std::string& result, std::string_view text,
                     const std::function<std::string(const PatternMatch&)>& replacement) const;

    std::shared_ptr<const pcre2_real_code_8> _code;
};

}  // namespace engine
